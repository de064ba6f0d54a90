/**
 * Products scanned into a stock-in form. The total counts what was scanned here, and a medical device may take two
 * codes: what the first one says goes to the server with the second.
 */
import type { BillValues } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { type ScannedRow, ScanList, type ScanSummary } from '@/editor/scan-list';
import { totalOf } from '@/editor/scan-quantity';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { deviceMembers } from './device-codes';

interface StockSummary extends ScanSummary {
  /** The product, its name and unit. */
  id?: string | number;
  cptitle?: string;
  unitname?: string;
  /** Asks for another code. */
  msg?: string;
  /** Present when the summary names fields of the document. */
  DiText?: string;
}

const notStored =
  'childrefreshEventbox ScanfButtonBG CkPageType title sort1 ck rkbh ismore intro setmore handlemenuButton priceAfterTax';

export class StockInScan extends ScanList {
  get codeValues() {
    return { company: '0', invoiceType: '0' };
  }
  declare summary: StockSummary;
  /** The latest quantity of each product. */
  private readonly quantities = new Map<string, Cell>();

  constructor(
    readonly page: string | undefined = undefined,
    readonly finishText = '扫描完毕',
  ) {
    super();
  }

  add(summary: StockSummary, row?: ScannedRow): void {
    const { id, cptitle: title = '', unitname, msg } = summary;
    if (id !== undefined) this.quantities.set(String(id), isEmpty(row?.num1) ? summary.num1 : row!.num1);
    if (msg) ui.toast(msg);
    if (msg && !title) return;
    if (summary.DiText !== undefined) keepDevice(summary);
    if (msg) {
      this.line = { title };
      this.quantity = undefined;
      return;
    }
    super.add(summary, row);
    if (row) this.line = { ...row, title, unitname };
  }

  setQuantity(quantity: Cell): void {
    super.setQuantity(quantity);
    this.quantities.set(String(this.summary.id), quantity);
  }

  get total(): string | number {
    return totalOf(this.quantities.values());
  }

  get amount(): undefined {
    return undefined;
  }

  lastValues(): BillValues {
    const values = Bill.NetVerGetBillCBParams();
    for (const name of notStored.split(' ')) values.delete(name);
    return values.set('scanType', '0').set('num1', this.quantity?.taken);
  }
}

function keepDevice(summary: StockSummary): void {
  const known = summary as Record<string, string | number | undefined>;
  for (const field of fieldsOf(windowDocument()?.body.bill?.groups)) {
    const { dbname = '' } = field;
    if (dbname in known) field.value = known[dbname];
    else if (deviceMembers.some((member) => member === dbname)) field.value = '';
  }
}
