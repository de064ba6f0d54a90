/** Goods scanned against the open orders of a supplier, over the camera. */
import { reactive } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { fixedDecimals } from '@/document/numbers';
import { rowKey } from '@/document/row-key';
import { isEmpty } from '@/document/values';
import type { ScanScript } from '@/editor/editor-script';
import { lineChoice, OfferedQuantity } from '@/editor/line-choice';
import ScanBar from '@/editor/ScanBar.vue';
import { columnReader } from '@/editor/same-lines';
import { scanInto, ScanList, scanLists, type ScannedRow } from '@/editor/scan-list';
import { scanTask } from '@/editor/scan-posts';
import { scanPlaces, totalOf } from '@/editor/scan-quantity';
import { quantityIn } from '@/editor/goods-count';
import { formHeader } from '@/fields/form';
import { holdPage } from '@/shell/leaving';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { type OrderedLine, orderedLines } from './ordered-lines';

type Total = string | number | undefined;

class ReceiptScan extends ScanList {
  readonly key = 'orderDetailId';
  readonly Quantity = OfferedQuantity;
  /** The line that was scanned last. It goes with the next code, and so does what was made of its quantity. */
  private product: OrderedLine | undefined;
  /** The latest quantity of each line. */
  private readonly quantities = new Map<string, Cell>();
  /** The user has changed a quantity since the server added them up. */
  private isChanged = false;

  get codeValues(): Record<string, string> {
    return { ...super.codeValues, ...this.productValues };
  }

  private get productValues(): Record<string, string> {
    const { product, quantity } = this;
    return product ? ({ ...product, Num: String(quantity?.taken ?? '') } as Record<string, string>) : {};
  }

  /** The total also counts the lines that the form has had before the scan. */
  countLines(): void {
    for (const { list, rows } of scanLists()) {
      const idOf = columnReader(list!, this.key);
      const quantityOf = quantityIn(list!.headers);
      for (const row of rows.filter(Boolean)) {
        this.quantities.set(idOf?.(row) || rowKey(row), quantityOf(row));
      }
    }
  }

  /** A line that is scanned again keeps its quantity. */
  protected async takeBack(): Promise<void> {
    this.refreshForm();
  }

  take(product: OrderedLine, total: Total, count: Total): void {
    const { orderDetailId, ptitle, UnitName } = product;
    const Num = isEmpty(product.Num) ? product.Num : (scanPlaces(product.Num) ?? undefined);
    const isOrdered = !isEmpty(orderDetailId);
    this.product = { ...product, Num };
    if (isOrdered) this.keep([this.product]);
    this.isChanged = false;
    const num1 = isOrdered ? fixedDecimals(Number(total) || 0, Number(formHeader().numberbit) || 0) : total;
    this.add(
      { num1, listcount: Number(count) || 0 },
      { ...product, title: ptitle, num1: Num, unitname: UnitName },
    );
  }

  keep(lines: OrderedLine[]): void {
    for (const { orderDetailId, Num } of lines) this.quantities.set(String(orderDetailId), Num);
  }

  /** The list has the columns of the form, whose names the server's record knows. */
  protected merge(row: ScannedRow): void {
    super.merge(this.product ?? row);
  }

  setQuantity(quantity: Cell): void {
    super.setQuantity(quantity);
    this.isChanged = true;
    const { orderDetailId } = this.product ?? {};
    if (!isEmpty(orderDetailId)) this.quantities.set(String(orderDetailId), quantity);
  }

  get total(): string | number {
    return (this.isChanged ? totalOf(this.quantities.values()) : this.summary.num1) ?? '';
  }

  lastValues(): BillValues {
    const values = Bill.NetVerGetBillCBParams().set('scanType', '0').set('priceAfterTax', '0');
    for (const [name, value] of Object.entries(this.productValues)) values.set(name, value);
    return values;
  }

  /** Where nothing was scanned, there is nothing to store. */
  async finish(): Promise<void> {
    if (this.line || this.isBusy) return super.finish();
    window.scanOverlay?.back();
  }
}

export function receiptScan(): ScanScript {
  const scan = reactive(new ReceiptScan()) as ReceiptScan;
  const choice = lineChoice<OrderedLine>(orderedLines);
  const { hooks } = scanInto(scan);
  /** Of lines that may have been taken, the form looks for itself. */
  const send = (post: () => Promise<void>) =>
    holdPage(scanTask(post)).catch((failure) => {
      if (failure instanceof Error) scan.refreshForm();
      throw failure;
    });

  return {
    hooks: {
      ...hooks,
      /** The bar is there before anything is scanned. */
      loadScript() {
        scan.summary = { num1: '0.00', listcount: 0 };
        scan.countLines();
        window.scanOverlay!.draw(ScanBar, { list: scan });
      },
      checkBoxSelect: (isTicked) => choice.tickAll(isTicked),
      confirmSelect: () =>
        void choice.confirm(window.getvirurl(windowDocument()?.url), send, {
          taken: (lines) => scan.keep(lines),
        }),
    },
    commands: {
      AddScanfItem(lines?: OrderedLine[] | null, product?: OrderedLine | null, total?: Total, count?: Total) {
        if (Array.isArray(lines) && lines.length) return choice.ask(lines);
        if (Array.isArray(lines)) choice.close();
        if (product) scan.take(product, total, count);
      },
    },
  };
}
