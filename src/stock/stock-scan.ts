/**
 * Products scanned into a form of the warehouse. The total counts what was scanned here, and a medical device may take
 * two codes: what the first one says goes to the server with the second.
 */
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { type ScannedRow, ScanList, type ScanSummary } from '@/editor/scan-list';
import { scanPlaces, totalOf } from '@/editor/scan-quantity';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { deviceMembers } from './device-codes';

export interface StockSummary extends ScanSummary {
  /** The product, its name and unit. New lines have a number of their own. */
  id?: string | number;
  InsertId?: string | number;
  cptitle?: string;
  unitname?: string;
  /** Asks for another code. */
  msg?: string;
  /** Present when the summary names fields of the document. */
  DiText?: string;
  /** "1" when the device is complete. */
  clean?: string | number;
}

export class StockScan extends ScanList {
  declare summary: StockSummary;
  readonly hasPlainNames = true;
  /** Devices have two codes. */
  readonly takesDevices: boolean = true;
  /** The latest quantity of each product. */
  private readonly quantities = new Map<string, Cell>();

  get codeValues() {
    return { company: '0', invoiceType: '0' };
  }

  add(summary: StockSummary, row?: ScannedRow): void {
    const { cptitle: title = '', unitname } = summary;
    const msg = this.takesDevices && summary.msg;
    const product = productOf(summary);
    if (product !== undefined) {
      this.quantities.set(String(product), isEmpty(row?.num1) ? summary.num1 : scanPlaces(row!.num1));
    }
    if (msg) ui.toast(msg);
    if (msg && !title) return;
    if (this.takesDevices && this.tellsOfDevice(summary)) keepDevice(summary);
    if (msg) {
      this.line = { title };
      this.quantity = undefined;
      return;
    }
    super.add(summary, row);
    if (row) this.line = { ...row, title, unitname };
  }

  /** Whether a summary changes what is known of a device. One that only refuses the second code doesn't. */
  protected tellsOfDevice({ DiText, clean }: StockSummary): boolean {
    return DiText !== undefined || String(clean) === '1';
  }

  setQuantity(quantity: Cell): void {
    super.setQuantity(quantity);
    this.quantities.set(String(productOf(this.summary)), quantity);
  }

  get total(): string | number {
    return totalOf(this.quantities.values());
  }

  get amount(): undefined {
    return undefined;
  }
}

const productOf = ({ id, InsertId }: StockSummary) => id ?? InsertId;

function keepDevice(summary: StockSummary): void {
  const known = summary as Record<string, string | number | undefined>;
  for (const field of fieldsOf(windowDocument()?.body.bill?.groups)) {
    const { dbname = '' } = field;
    if (dbname in known) field.value = known[dbname];
    else if (deviceMembers.some((member) => member === dbname)) field.value = '';
  }
}
