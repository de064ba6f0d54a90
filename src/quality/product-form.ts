/**
 * The page on which the inspections of one product are entered: how much of it was looked at in each, and whether that
 * passed. Together they make up the quantity of the product.
 */
import { markRaw, toRaw } from 'vue';
import type { DetailCard } from '@/document/detail-rows';
import { fieldsOf } from '@/document/form-fields';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { isSet } from '@/document/values';
import { createBuilder } from '@/editor/detail-cards';
import type { FieldEvents } from '@/editor/field-events';
import { isNamed } from '@/editor/form-place';
import type { FootButton } from '@/editor/save-buttons';
import { SmallForm } from '@/editor/small-form';
import { Sum } from '@/editor/sum';
import { openSerialPage } from '@/fields/serial-numbers';
import type { ApproverChoice } from '@/frame/approver-layer';
import { runScript } from '@/frame/reply-steps';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { cardKinds } from './field-kinds';
import { whatIsMissing } from './field-problems';
import { followsScript, type InspectionSave, saveByButton, saveInspection } from './inspection-save';
import { followInput, numbersFollow } from './inspection-sums';
import { declaresPage, openNextPage } from './next-page';
import { inspectedOn, isAsked, ProductCards } from './product-cards';
import ProductCardList from './ProductCardList.vue';

const events = { inputtextchange: 'inputChange', openpage: 'openPage' } satisfies FieldEvents<ProductForm>;
const rules = markRaw([{ applies: isNamed('QcInfoDetailsListView'), view: ProductCardList }]);

export class ProductForm extends SmallForm {
  override reflect = cardKinds;
  override fieldRules = rules;
  override formEvents = events;
  override CardBuilder = ProductCards;

  /** The private script finds the inspections there. */
  override start(document: PageDocument) {
    this.created();
    this.pageReady(document);
    window.loadScript?.();
  }
  override created() {
    super.created();
    // Nothing of this form concerns the server before it is saved.
    Bill.doFieldCallBack = () => {};
    numbersFollow(() => this.head);
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    // Only the inspections have a title.
    this.bill.groups?.forEach((group, place) => {
      if (place === 1) group.caption ||= group.title || t('质检明细');
      group.ui = { ...group.ui, titlebarvisible: place === 1 ? 1 : 0 };
    });
    const field = fieldsOf(this.bill.groups).find(({ uitype }) => uitype === 'listview');
    if (!field?.listview) return;
    this.details.field = field;
    this.details.show(this.cardsFrom(0));
  }
  /** Makes the cards of the rows from a place on. */
  private cardsFrom(place: number): DetailCard[] {
    const { list, rows } = this.details;
    const cards = createBuilder(this, list!).build(toRaw(rows).slice(place), place);
    for (const card of cards) card.timeStamp = card.rowKey!;
    return cards;
  }

  // Quantities

  /** What the form says of the product as a whole. */
  private get head(): Field[] {
    return this.bill.groups?.[0]?.fields ?? [];
  }
  /** How much all inspections have looked at; no number while one of them lacks it. */
  get qualityNumber(): number {
    const sum = new Sum();
    for (const card of this.detailList) sum.add(inspectedOn(card));
    return sum.value;
  }
  get nextText(): string {
    const { qualityNumber: total } = this;
    const written = Number.isNaN(total) ? '' : `(${fixedDecimals(total, this.qvml.header.numberbit)})`;
    return t('下一步') + written;
  }
  inputChange(field: Field) {
    followInput(field);
  }

  // Inspections

  addDetials() {
    const [first] = this.details.rows;
    if (!first) return;
    const { cards } = this.details;
    this.details.append([first]);
    const [card] = this.cardsFrom(this.details.rows.length - 1);
    for (const field of card!.details) field.value = field.text = field.uitype === 'radioboxs' ? 1 : '';
    const [label] = card!.infos.pInfos;
    if (label) label.value = label.defvalue = `${t('质检明细')}${cards.length + 1}`;
    this.details.show([...toRaw(cards), card!]);
  }
  async deleteItem(card: DetailCard) {
    if (await agrees(t('确定要删除吗？'))) this.details.remove([card]);
  }
  override billGbtnClick() {
    this.isEditModel = !this.isEditModel;
    this.details.tickAll(false);
  }
  override deleteDetail() {
    const { details } = this;
    const ticked = details.cards.filter((_, position) => details.ticks.includes(position));
    // A further inspection is made from one that is there.
    const isAll = ticked.length > 0 && ticked.length === details.cards.length;
    if (isAll) ui.toast(t('就剩一条数据，不能删除'));
    details.remove(isAll ? ticked.slice(1) : ticked);
    details.tickAll(false);
  }
  /** The serial numbers of an inspection: as many as it has looked at. */
  openPage(field: Field, cbName: string) {
    const card = this.detailList.find(({ details }) => details.some((one) => toRaw(one) === toRaw(field)));
    const num = (card && inspectedOn(card)) || 0;
    openSerialPage('serial', this.qvml, { value: field.value ?? '', num, cbName, isCheck: true });
  }

  // Saving

  override get footButtons(): FootButton[] {
    return [
      { text: t('上一步'), run: () => this.returnLastPage(), isSecondary: true },
      { text: this.nextText, run: () => void this.next() },
    ];
  }
  private get saving(): InspectionSave {
    return { values: () => this.values(), follow: followsScript((script) => this.tuKuApply(script)) };
  }
  next() {
    this.approveData = null;
    return saveInspection(this.saving);
  }
  private values() {
    const quantity = this.head.find(({ dbname }) => dbname === 'recnum' || dbname === 'Recnum');
    if (readNumber(quantity?.value) !== this.qualityNumber) {
      ui.toast(t('明细质检数量不等于本次质检数量，请检查'));
      return undefined;
    }
    this.listviewDataUpdate();
    return maySave(this) ? Bill.NetVerGetBillCBParams() : undefined;
  }
  /** What the cards hold goes into their rows, also where it was emptied. */
  listviewDataUpdate() {
    for (const card of this.details.rawCards()) {
      const line = this.details.line(card);
      for (const { dbname = '', value } of [...card.infos.pInfos, ...card.details]) line?.set(dbname, value);
    }
  }
  commitBillVeriffields(): boolean {
    if (this.qvml.body.model !== 'bill') return true;
    const groups = (this.bill.groups ?? []).filter(({ visible }) => isSet(visible));
    const inHead = groups.map(({ fields }) =>
      fields.filter(({ uitype, visible }) => uitype !== 'listview' && isSet(visible)).map(whatIsMissing),
    );
    const onCards = this.detailList.map((card) =>
      card.details
        .filter((field) => isAsked(card, field))
        .map((field) => whatIsMissing(field) || tooLittle(field)),
    );
    const problem = lastOfFirst(inHead, onCards);
    if (problem) ui.toast(problem);
    return !problem;
  }
  private async tuKuApply(script: string) {
    const isNext = declaresPage(script);
    if (isNext) await openNextPage(script);
    app.sendMessage('onRefreshMessage');
    if (!isNext) runScript(script);
  }

  /** A panel of the top bar asks for approvers, too. */
  override confirmSp(choice: ApproverChoice) {
    return this.approveData ? super.confirmSp(choice) : saveByButton(this.saving, choice);
  }
}

const tooLittle = ({ uitype, title, notnull, value }: Field): string => {
  const isNothing = /^\d+.?\d*$/.test(String(value)) && !(parseFloat(String(value)) > 0);
  return isSet(notnull) && uitype !== 'radioboxs' && isNothing ? `${title}${t('不可低于下限:下限为')}0` : '';
};

/** Of the first group with problems, and then of the first card, the last problem is told. */
function lastOfFirst(...parts: string[][][]): string | undefined {
  const problems: string[] = [];
  for (const part of parts) {
    for (const found of part) {
      problems.push(...found.filter(Boolean));
      if (problems.length) break;
    }
  }
  return problems.pop();
}
