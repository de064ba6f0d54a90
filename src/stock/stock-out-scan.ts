/** Products scanned into forms on which goods go out. Some are counted in another unit, too. */
import type { BillValues } from '@/document/bill-values';
import { withoutThousands } from '@/document/numbers';
import type { ScannedRow } from '@/editor/scan-list';
import { ScanQuantity } from '@/editor/scan-quantity';
import type { Cell } from '@/shell/page-document';
import { tellQuantity } from './scanned-quantity';
import { assistQuantity } from './stock-out-lines';
import { StockScan, type StockSummary } from './stock-scan';

interface UnitSummary extends StockSummary {
  /** "True" when the product has another unit, and when its quantity in that can be changed. */
  isOpAssistUnit?: string;
  isOpenAssistUnitConversion?: string;
  assistunitname?: string;
  assistunit?: string | number;
  /** How many of the other unit make one of the first. */
  bl?: string | number;
}

/** An application: the server takes changed quantities with the next code, and the form those changed after the last. */
export class ApplicationScan extends StockScan {
  readonly page = 'MobileKuoutScan.ashx?fromtype=kuoutbill';
  readonly finishText = '扫码完毕';
  readonly takesDevices = false;
  readonly storesAtEnd = false;
  private isChanged = false;

  add(summary: StockSummary, row?: ScannedRow): void {
    super.add(summary, row);
    this.isChanged = false;
  }

  setQuantity(quantity: Cell): void {
    super.setQuantity(quantity);
    this.isChanged = true;
  }

  protected tellOfEnd(): void {
    super.tellOfEnd();
    if (this.isChanged) tellQuantity({ id: this.line?.id, quantity: this.quantity?.taken });
  }

  get count(): undefined {
    return undefined;
  }
}

export class StockOutScan extends StockScan {
  declare summary: UnitSummary;
  readonly endsByScript = true;
  /** The quantity in the other unit. */
  assist: ScanQuantity | undefined = undefined;

  constructor(readonly page: string | undefined = undefined) {
    super();
  }

  add(summary: UnitSummary, row?: ScannedRow): void {
    this.assist = undefined;
    super.add(summary, row);
    const { isOpAssistUnit, assistunitname, num1 } = summary;
    if (!this.quantity || isOpAssistUnit !== 'True' || !assistunitname) return;
    this.assist = new ScanQuantity('', (quantity) => this.setCell('assistnum', quantity));
    this.follow(this.quantity.taken ?? num1);
  }

  /** Whatever asks for another code says all that it knows. */
  protected tellsOfDevice(summary: UnitSummary): boolean {
    return Boolean(summary.msg) || super.tellsOfDevice(summary);
  }

  setQuantity(quantity: Cell): void {
    super.setQuantity(quantity);
    this.follow(quantity);
  }

  private follow(quantity: Cell): void {
    this.assist?.accept(assistQuantity(quantity, Number(withoutThousands(this.summary.bl)) || 1));
  }

  get isAssistFixed(): boolean {
    return this.summary.isOpenAssistUnitConversion !== 'True';
  }
}

/** The form shows what was scanned once all of it is stored, or the user has gone back. */
export class DispatchScan extends StockOutScan {
  readonly tellsEachLine = false;
  private hasNews = false;

  get isAhead(): boolean {
    return super.isAhead || this.hasNews;
  }

  protected post(code: string): Promise<void> {
    this.hasNews = true;
    return super.post(code);
  }

  refreshForm(): void {
    this.hasNews = false;
    super.refreshForm();
  }

  lastValues(): BillValues {
    const { assist, summary } = this;
    return super
      .lastValues()
      .set('assistnum', assist?.taken)
      .set('assistunit', assist && summary.assistunit);
  }
}
