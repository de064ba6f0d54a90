/**
 * Checking purchased goods over the camera. Each code brings a product, for which the inspector enters what was looked
 * at and what passed; the next code, or the end of the scan, hands that in.
 */
import { reactive } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { titleHolds } from '@/document/titles';
import { isEmpty } from '@/document/values';
import type { ScanScript } from '@/editor/editor-script';
import { scanInto, ScanList } from '@/editor/scan-list';
import type { ScanOverlay } from '@/editor/scan-overlay';
import { ScanQuantity } from '@/editor/scan-quantity';
import { formHeader } from '@/fields/form';
import type { Value } from '@/fields/number-input';
import type { FieldOption, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { sumsAfter } from './inspection-sums';
import QualityPanel from './QualityPanel.vue';

/** A product as the server knows it. */
export interface CheckedProduct extends Partial<Record<string, string | number>> {
  /** "1" when the product belongs to nothing that the form is for: the form saves it by itself. */
  type?: string | number;
  title?: string;
  unitname?: string;
}

/** Looked at, taken as a sample, the share of that in percent, passed and failed. */
export const countNames = ['Recnum', 'NumQC', 'QTRate', 'OkNum', 'FailNum'] as const;
export type CountName = (typeof countNames)[number];

const titles: Record<CountName, string> = {
  Recnum: '质检数量',
  NumQC: '抽检数量',
  QTRate: '质检率',
  OkNum: '合格',
  FailNum: '不合格',
};

const written = (name: CountName, value: unknown) => {
  const { numberbit = 0, ratebit = 0 } = formHeader();
  return Bill.FormatNumber(value as number, name === 'QTRate' ? ratebit : numberbit);
};

class Count extends ScanQuantity {
  constructor(
    private readonly name: CountName,
    value: Value,
    changed: () => void,
  ) {
    super(value, changed);
    const isRate = name === 'QTRate';
    Object.assign(this.datas, { title: titles[name], dbtype: isRate ? 'ratebit' : 'number' });
    // Rates have decimals of their own.
    if (isRate) this.taken = this.datas.value = value;
  }

  /** A negative count is taken as it was typed. */
  take(text: string): string | undefined {
    return this.takeNumber(text);
  }

  /** The other counts follow also from one that is emptied: it counts as 0. */
  accept(value: Value): void {
    super.accept(value);
    if (isEmpty(value)) this.write(value);
  }

  /** Who has only looked into a count leaves all as it came. */
  format(): void {
    if (this.wasTyped) super.format();
    else this.restore();
  }

  finished(value: Value): Value {
    return written(this.name, Number(value) || 0);
  }
}

/** What may be done with the goods: the options of a column in the sixth field. */
function handlings(): FieldOption[] {
  const list = windowDocument()?.body.bill?.groups?.[0]?.fields?.[5]?.listview;
  return list?.headers?.find(({ dbname }) => dbname === 'SpResult')?.source?.options ?? [];
}

export class QualityCheck extends ScanList {
  product: CheckedProduct | undefined = undefined;
  counts: Record<CountName, Count> | undefined = undefined;
  hasPassed = false;
  handling: FieldOption | undefined = undefined;
  readonly handlings = handlings();
  /** Only a part of the goods is looked at. */
  readonly isSample = Number((windowDocument() as { QTMode?: unknown } | undefined)?.QTMode) === 1;
  /** The form hears of it. */
  private last: CheckedProduct | undefined = undefined;

  get shown(): CountName[] {
    return countNames.filter((name) => this.isSample || !['NumQC', 'QTRate'].includes(name));
  }

  take(product: CheckedProduct): void {
    this.last = product;
    if (String(product.type) === '1') {
      // While another code waits, the scan goes on.
      if (this.codes.pending > 1) this.refreshForm();
      else void this.finish();
      return;
    }
    const count = (name: CountName) => new Count(name, product[name], () => this.workOut(name));
    this.product = product;
    this.counts = {
      Recnum: count('Recnum'),
      NumQC: count('NumQC'),
      QTRate: count('QTRate'),
      OkNum: count('OkNum'),
      FailNum: count('FailNum'),
    };
    this.hasPassed = Number(product.QcResult) === 1;
    this.handling = isEmpty(product.SpResult)
      ? undefined
      : this.handlings.find(({ v }) => Number(v) === Number(product.SpResult));
    this.refreshForm();
  }

  private workOut(changed: CountName): void {
    const { counts } = this;
    if (!counts) return;
    const numbers = { Recnum: 0, NumQC: 0, QTRate: 0, OkNum: 0, FailNum: 0, OKRate: 0, FailRate: 0 };
    for (const name of countNames) numbers[name] = Number(counts[name].datas.value) || 0;
    const { numberbit: places = 0, ratebit: ratePlaces = 0 } = formHeader();
    const results = sumsAfter(changed, numbers, { isSample: this.isSample, places, ratePlaces });
    // On this page, a share of nothing isn't shown.
    if (!numbers.Recnum && results.QTRate !== undefined) results.QTRate = '';
    for (const name of countNames) {
      const value = results[name];
      if (value === undefined) continue;
      Object.assign(counts[name].datas, { value, text: value, currentValue: value });
      counts[name].taken = value;
    }
  }

  /** What was entered for the product on the screen. */
  private get entries(): Record<string, string> {
    const { product, counts } = this;
    if (!product || !counts) return {};
    const entries: Record<string, string> = {};
    for (const name of ['id', 'productID', 'Unit', 'unitname']) entries[name] = String(product[name] ?? '');
    for (const name of countNames) entries[name] = String(counts[name].datas.value ?? '');
    entries.QcResult = this.hasPassed ? '1' : '0';
    entries.SpResult = String(this.handling?.v ?? '');
    return entries;
  }

  get codeValues(): Record<string, string> {
    const { product } = this;
    return {
      ...super.codeValues,
      ...this.entries,
      ...(product && { TaskMXId: String(product.TaskMXId ?? '') }),
    };
  }

  lastValues(): BillValues {
    const values = Bill.NetVerGetBillCBParams();
    for (const [name, value] of Object.entries(this.entries)) values.set(name, value);
    return values;
  }

  refreshForm(): void {
    const { cbName } = windowDocument() ?? {};
    if (cbName) app.sendMessage(cbName, this.last);
  }
}

export function qualityScan(): ScanScript {
  const check = reactive(new QualityCheck()) as QualityCheck;
  return {
    hooks: {
      ...scanInto(check).hooks,
      loadScript() {
        window.scanOverlay!.hasFoot = false;
      },
    },
    commands: {
      AddScanfItem(product?: CheckedProduct | null) {
        if (product) check.take(product);
        if (!check.product) return;
        window.scanOverlay!.hasFoot = true;
        window.scanOverlay!.draw(QualityPanel, { check });
      },
    },
  };
}

const forAnySource = { hint: '请扫描采购单/质检任务码/产品码' };

/** The scan that finds what a check is for. The answer tells the form; nothing is shown here. */
function sourceScan(arrange: (page: ScanOverlay, document: Partial<PageDocument>) => void): ScanScript {
  const list = new ScanList();
  return {
    hooks: {
      ...scanInto(list).hooks,
      loadScript: () => arrange(window.scanOverlay!, windowDocument() ?? {}),
    },
    commands: { closeScan: () => list.finish() },
  };
}

export const qualitySourceScan = () =>
  sourceScan((page, { url = '' }) => {
    page.hasFoot = false;
    if (/[?&]fromtype=sy(?:&|$)/.test(url)) {
      Object.assign(page, forAnySource, { dialogTitle: '请输入条码' });
    } else page.hasManualEntry = false;
  });

/** On some pages, the title says what is scanned. */
export const titledSourceScan = () =>
  sourceScan((page, { body }) => {
    if (titleHolds(body?.bill?.ui?.title, '扫码质检')) Object.assign(page, forAnySource, { hasFoot: false });
  });
