/** Products scanned into a quotation, an offer or a sales project. Each is shown with its price. */
import { isEmpty } from '@/document/values';
import { ScanList, type ScannedRow, type ScanSummary } from '@/editor/scan-list';
import { ScanQuantity } from '@/editor/scan-quantity';
import { formHeader } from '@/fields/form';
import type { Value } from '@/fields/number-input';
import { customerInAddress } from './customer-scan';

const hasPlaces = () => Boolean(Number(formHeader().numberbit));

/** A price with its decimals, where the document has any for amounts. */
function priceText(price: string | number | undefined): string | number | undefined {
  const { moneybit, pricebit } = formHeader();
  const places = Number(moneybit) ? pricebit?.comm : undefined;
  return isEmpty(price) || places === undefined ? price : Bill.FormatNumber(price, places);
}

/** The whole pieces are shown and changed. Until somebody does, the line keeps its fraction. */
class WholeQuantity extends ScanQuantity {
  private isEntered = false;

  constructor(...given: ConstructorParameters<typeof ScanQuantity>) {
    super(...given);
    if (hasPlaces()) this.datas.value = this.datas.text = Bill.FormatNumber(this.taken, 0);
  }

  override step(by: 1 | -1): void {
    if (!this.isEntered) this.taken = this.datas.value;
    super.step(by);
  }

  override accept(value: Value): void {
    if (!isEmpty(value)) this.isEntered = true;
    super.accept(value);
  }

  override ended(): void {
    if (this.isEntered) super.ended();
  }
}

export class QuotationScan extends ScanList {
  override readonly codePage = 'PriceMobileBillScan.ashx?fromtype=pricebill&company=&invoiceType=0';
  override readonly Quantity = WholeQuantity;

  override get codeValues(): Record<string, string> {
    const values = Bill.NetVerGetBillCBParams();
    const valueOf = (name: string) => String(values.get(name) || '0');
    return { company: valueOf('company'), invoiceType: valueOf('invoiceType') };
  }

  override get price() {
    return priceText(this.line?.priceAfterTax);
  }
}

export class ProjectScan extends ScanList {
  override get price() {
    return priceText(this.line?.price1);
  }

  /** The list keeps the quantity as the server has written it. */
  override add(summary: ScanSummary, row?: ScannedRow): void {
    const places = formHeader().numberbit;
    const num1 = row && hasPlaces() ? Bill.FormatNumber(row.num1, places!) : row?.num1;
    super.add(summary, row && { ...row, num1 });
    if (row) this.setCell('num1', row.num1);
  }
}

/** Over the camera lies the page of an offer itself. */
export class OfferScan extends ScanList {
  override readonly tellsEachLine = false;

  override get codeValues() {
    return customerInAddress();
  }

  override get amount(): undefined {
    return undefined;
  }

  /** A product may come without a line. */
  override add(summary: ScanSummary & ScannedRow, row?: ScannedRow): void {
    super.add(summary, row);
    if (row || !summary.title) return;
    this.line = summary;
    this.quantity = new this.Quantity(summary.num1, () => {});
  }
}
