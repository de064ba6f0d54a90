/**
 * The page on which the part of a result that passed, or that failed, is split up: by batch, grade and serial numbers,
 * and what failed also by reason. The page of the result gets the parts; nothing goes to the server from here.
 */
import { fixedDecimals, leadingNumber } from '@/document/numbers';
import { serialNumberSet } from '@/document/card-writer';
import { fieldNamed } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import type { FieldEvents } from '@/editor/field-events';
import { SmallForm } from '@/editor/small-form';
import { Sum } from '@/editor/sum';
import { valuesIn } from '@/fields/options';
import { openSerialPage } from '@/fields/serial-numbers';
import { agrees } from '@/shell/dialogs';
import { parseJson } from '@/shell/json';
import { phrase, t } from '@/shell/language';
import type { BillRecord, Field, FieldSource, Group, PageDocument } from '@/shell/page-document';
import { splitKinds } from './field-kinds';

type Value = Field['value'];

/** What the page is told, as a member of the bill that it opens with. */
export interface SplitRequest {
  /** 1 for what passed, 0 for what failed. */
  type: 1 | 0;
  /** How much there is to split. */
  num: number;
  productid: Value;
  unit: Value;
  unitname: string;
  /** The decimals of quantities. */
  numbit?: number;
  failopinion: FieldSource;
  spresult: FieldSource;
  qcrank: FieldSource;
  /** The parts from before, as text. */
  okorfailjson: string;
  /** What the quantity is called. */
  title?: string;
  /** The window message for the answer. */
  cbName: string;
}

/** One part, as the server stores it. */
export interface SplitEntry extends Partial<Record<string, unknown>> {
  NumQC?: Value;
  /** The serial numbers: a record, and in what is stored its text. */
  Xlh?: unknown;
}

type SplitBill = BillRecord & { JSONData?: SplitRequest };

/** A part on the screen: a group of fields like those of a form. */
export interface SplitCard extends Group {
  /** No other part on the page has it. */
  key: string;
  /** One part always stays. */
  isDelete: boolean;
}

const events = { inputtextchange: 'updateNumber', openpage: 'openPage' } satisfies FieldEvents<ResultSplit>;

const field = (
  dbname: string,
  label: string,
  uitype: string,
  value: unknown,
  more?: Partial<Field>,
): Field => ({
  dbname,
  title: t(label),
  uitype,
  value: (value ?? '') as Value,
  visible: true,
  display: 'editable',
  ...more,
});

const quantityOf = ({ fields }: Group): Value => fieldNamed(fields, 'number')?.value;
const sumOf = (cards: readonly Group[]): number => {
  const sum = new Sum();
  for (const card of cards) sum.add(leadingNumber(quantityOf(card)) || 0);
  return sum.value;
};

export class ResultSplit extends SmallForm {
  override reflect = splitKinds;
  override formEvents = events;
  /** How much the parts have together. */
  total = '';
  /** For the next key. */
  private made = 0;

  override created() {
    super.created();
    Bill.doFieldCallBack = () => {};
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    const { title, okorfailjson = '' } = this.request;
    this.topbar.privateBtnEvent = true;
    if (title) window.document.title = this.topbar.topbarTitle = `${title}-${t('编辑')}`;
    const stored = parseJson<SplitEntry[]>(okorfailjson);
    const entries = stored?.length ? stored : [{ NumQC: this.request.num }];
    // The parts are the groups of this page, which leaves those of the result alone.
    this.bill = { ...this.bill, groups: [] };
    if (title) for (const entry of entries) this.addPart(entry);
    this.updateNumber();
  }
  override topBarClick() {
    return this.save();
  }
  private get request(): Partial<SplitRequest> {
    return (this.qvml.body.bill as SplitBill | undefined)?.JSONData ?? {};
  }
  get cards(): SplitCard[] {
    return (this.bill.groups ?? []) as SplitCard[];
  }

  // The parts

  private addPart(entry: SplitEntry) {
    const key = `key${this.made++}`;
    const card = { key, id: key, visible: true, isDelete: this.cards.length > 0, title: this.request.title };
    this.bill.groups!.push({ ...card, fields: this.fieldsFor(entry, key) } as SplitCard);
  }
  private fieldsFor(entry: SplitEntry, id: string): Field[] {
    const { type, title, unitname, failopinion, spresult, qcrank } = this.request;
    const serials = parseJson<{ SerialNumbers?: string }>(entry.Xlh)?.SerialNumbers;
    const reasons = [
      field('reason', '不合格原因', 'checkboxs', entry.FailOpinion, { source: failopinion }),
      field('result', '处理结果', 'selectbox', entry.SpResult, { source: spresult }),
    ];
    return [
      field('number', '', 'numberbox', entry.NumQC ?? '0', { title, notnull: true, unit: unitname }),
      ...(type === 0 ? reasons : []),
      field('serial', '序列号', 'linkboxdata', serials, { id, display: 'readonly' }),
      field('batchNumer', '批号', 'textbox', entry.Ph),
      field('createDate', '生产日期', 'date', entry.Datesc, { type: 'date' }),
      field('visibleDate', '有效日期', 'date', entry.Dateyx, { type: 'date' }),
      field('leval', '质检等级', 'selectbox', entry.QCRank, { source: qcrank }),
      field('reMark', '备注', 'textarea', entry.SpRemark, { maxl: 200 }),
    ];
  }
  addDetials() {
    this.addPart({});
    this.updateNumber();
  }
  async deleteItem({ key }: SplitCard) {
    if (!(await agrees(t('确定要删除吗？')))) return;
    this.bill.groups = this.cards.filter((card) => card.key !== key);
    this.updateNumber();
  }
  updateNumber() {
    const sum = fixedDecimals(sumOf(this.cards), this.qvml.header.numberbit);
    this.total = `${phrase(this.request.title, t('数量'))}${t('：')}${sum}`;
  }
  /** The serial numbers of a part: as many as its quantity says. */
  openPage({ id, value }: Field, cbName: string) {
    const card = this.cards.find(({ key }) => key === id);
    if (card) openSerialPage('serial', this.qvml, { value, num: quantityOf(card), cbName, isCheck: true });
  }

  // The answer

  save() {
    const problem = this.partProblem() ?? this.sumProblem() ?? this.serialProblem();
    if (problem) return ui.toast(problem);
    const entries = this.cards.map((card, place) => this.entryOf(card, place));
    app.sendMessage(this.request.cbName ?? '', entries);
    return ui.close();
  }
  private partProblem(): string | undefined {
    const quantities = this.cards.map(quantityOf);
    const place = quantities.findIndex((value) => !(Number(value) > 0));
    if (place < 0) return undefined;
    const isMissing = isEmpty(quantities[place]);
    return isMissing ? phrase(this.request.title, t('不可为空')) : t('存在明细小于等于0，请排查');
  }
  private sumProblem(): string | undefined {
    const { title, num = 0 } = this.request;
    if (sumOf(this.cards) === Number(num)) return undefined;
    return phrase(t('本页'), title, t('数量合计不等于产品'), title, t('数量'));
  }
  private serialProblem(): string | undefined {
    for (const card of this.cards) {
      const { length } = valuesIn(fieldNamed(card.fields, 'serial')?.value);
      const quantity = quantityOf(card);
      if (!length || length === Number(quantity)) continue;
      return `${t('存在序列号个数')}【${length}】${t('和数量')}【${quantity}】${t('不相等')}`;
    }
    return undefined;
  }
  private entryOf({ fields }: SplitCard, place: number): SplitEntry {
    const { type, productid, unit, numbit } = this.request;
    const held = (name: string, member: 'value' | 'text' = 'value') =>
      fieldNamed(fields, name)?.[member] ?? '';
    return {
      NumQC: fixedDecimals(Number(held('number')), numbit),
      Id: place,
      ProductID: productid,
      Unit: unit,
      caigouQC: 0,
      Xlh: parseJson(serialNumberSet(held('serial'))),
      Ph: held('batchNumer'),
      Datesc: held('createDate'),
      Dateyx: held('visibleDate'),
      QCRank: held('leval'),
      QCRankText: held('leval', 'text'),
      SpRemark: held('reMark'),
      ...(type === 0 && {
        FailOpinion: held('reason'),
        FailOpinionText: held('reason', 'text'),
        SpResult: held('result'),
        SpResultText: held('result', 'text'),
      }),
    };
  }
}
