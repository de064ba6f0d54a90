/**
 * The page on which a contract's money is split into instalments: by the contract, each with its amount and its day, or
 * by the progress of the work, each with its share.
 */
import { markRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { type DetailList, registerList } from '@/document/detail-list';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { evaluate, unknownName } from '@/document/expressions';
import { cellChanges, titlesInCell } from '@/document/field-cards';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fixedDecimals, leadingNumber, withoutThousands } from '@/document/numbers';
import { addField, CardBuilder } from '@/editor/card-builder';
import { withDecimals } from '@/editor/card-columns';
import { type CardStyles, generalCards, linesNamed } from '@/editor/card-lists';
import { addCards } from '@/editor/detail-cards';
import { EditorPage } from '@/editor/editor-page';
import type { Choice } from '@/editor/field-answers';
import { editorKinds } from '@/editor/field-kinds';
import { Sum } from '@/editor/sum';
import { timeOf } from '@/fields/date-picker';
import { kindsWithout } from '@/fields/field-kinds';
import { longDay } from '@/shell/date-text';
import { t } from '@/shell/language';
import { tryLiteral } from '@/shell/literals';
import type { Cell, Field, FieldOption, Group, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import InstalmentHead from './InstalmentHead.vue';
import InstalmentsTitle from './InstalmentsTitle.vue';
import { type PickedRow, takePicked, takeTemplate } from './payback-choices';

declare global {
  interface FormHooks {
    /** Makes the cards of the instalments by progress. */
    showProgressList?(list: Field): void;
  }
}

const BY_CONTRACT = 1;
const YEARLY = 1;

/**
 * Sets what a column says of the parts of its field, such as its options. An expression counts for one column at a time;
 * of lists with a single option, that one is chosen.
 */
function setParts(field: CardField, column: string, cell: Cell, chooses = false): void {
  for (const { n, v } of field.dynattributes ?? []) {
    const [attribute = '', part] = n.split('.');
    let isNamed = false;
    const bind = (name: string) => {
      isNamed ||= name === column;
      return name === column ? (cell as string) : unknownName(name);
    };
    const result = part && evaluate(v, bind, undefined);
    if (!part || !isNamed || result === undefined) continue;
    const value = tryLiteral<FieldOption[]>(result) ?? result;
    const members = field as Partial<Record<string, object>>;
    members[attribute] = { ...members[attribute], [part]: value };
    if (chooses && Array.isArray(value) && value.length === 1) field.value = value[0]!.v;
  }
}

class InstalmentCards extends CardBuilder {
  protected override names = [];
  protected override quantities = [];
  protected override pictures = [];
  /** Instalments by the contract show all their columns, also what is only read. */
  private readonly showsAll = this.columns.headers.some(({ dbname }) => dbname === 'PayPlanMoney');

  protected override place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    if (this.showsAll) {
      Object.assign(field, cellChanges(field, row[place]));
      field.text = titlesInCell(row[place]).join() || field.text;
    }
    for (const { dbname = '' } of this.columns.headers)
      setParts(field, dbname, this.columns.cell(row, dbname));
    if (!this.showsAll && field.dbtype === 'datetime' && field.type !== 'hidden') field.uitype = 'datetime';
    if (!this.showsAll && field.uitype === 'ratebitbox')
      field.value = withDecimals(field.value, windowDocument()?.header.ratebit);
    const isLocked = this.isLocked(field, row);
    if (isLocked) field.display = 'disedit';
    // An instalment is called by its place.
    if (field.dbname === 'Inx') return undefined;
    return isLocked || this.showsAll ? addField(card, field) : super.place(card, field, row, place);
  }

  /** A task that was given out keeps what it was given to, and quantities that have lines follow from these. */
  private isLocked({ dbname = '' }: CardField, row: Cell[]): boolean {
    const held = (name: string) => Number(plainCell(this.columns.cell(row, name)));
    if (['HgNum', 'BfNum'].includes(dbname)) return held('IsMxShow') === 1;
    return ['WFPAID', 'Cateid', 'MachineID'].includes(dbname) && held('TaskID') > 1;
  }
}

const instalments = {
  ...generalCards,
  buttons: ['delete'],
  face: markRaw(InstalmentHead),
  hasFields: true,
  events: {
    inputtextchange: 'sumvUpdate',
    inputtextend: 'sumvUpdate',
    applytypecallback: 'listPercentCallback',
  },
} as const;

const kinds = kindsWithout(
  editorKinds,
  'autosnbox',
  'datetimebox',
  'lvwindexcol',
  'carouselbox',
  'sign',
  'Buttons',
  'ScanfButtonCL',
  'ScanfButtonSB',
  'bill.action.searchaddress({@address},3,{@lng},{@lat})',
);

export class PaybackPlan extends EditorPage {
  override reflect = kinds;
  override cardStyles: CardStyles = {
    paybacklist: {
      ...instalments,
      list: (page) => (page as PaybackPlan).amounts,
      events: { ...instalments.events, listcallback: 'listCallback' },
      top: markRaw(InstalmentsTitle),
      add: ['新增期次', 'add'],
    },
    paybacklist2: { ...instalments, add: ['新增期次', 'addRows'] },
  };
  override CardBuilder = InstalmentCards;
  override formEvents = {
    listcallback: 'listCallback',
    applytypecallback: 'listGongxuCallback',
    planstagetypechange: 'planStageTypeChange',
  };

  /** The instalments by the contract; those by progress are the form's own list. */
  readonly amounts = registerList(this, {});
  showType = BY_CONTRACT;
  /** What is split, and what is left of it. */
  PayFPMoney: Cell = 0;
  SurpluspayFPMoney: Cell = 0;
  /** The days that a new instalment by progress may take. */
  FKDays: Cell = 0;
  /** What the shares come to, in percent. */
  percentPrice = '0';
  /** The work order that was chosen last. */
  WAID: Cell = 0;

  constructor() {
    super();
    // Private scripts of this page know the list by the name under which those of other forms know its field.
    Object.defineProperty(this, 'lvwData', {
      get(this: PaybackPlan) {
        return this.details.list;
      },
      set() {},
    });
  }

  get currentList(): DetailList {
    return this.showType === BY_CONTRACT ? this.amounts : this.details;
  }
  override get visibleLists() {
    return [this.amounts, this.details];
  }
  override linesIn(groups: Group[] = [], list: DetailList) {
    return linesNamed(this, groups, list);
  }

  // By these names, private scripts know the instalments by the contract: their list and its rows, and the fields of each.
  get lvw() {
    return this.amounts.list;
  }
  get billRows() {
    return this.amounts.rows;
  }
  get billList(): CardField[][] {
    return this.amounts.cards.map(({ details }) => details);
  }

  override start(document: PageDocument) {
    super.start(document);
    this.showProgress();
  }
  /** A private script may have cards of its own for the instalments by progress. */
  showProgress() {
    if (this.details.list) window.showProgressList?.(this.details.field);
  }
  override pageReady(document: PageDocument) {
    const fields = fieldsOf(document.body.bill?.groups);
    const valueOf = (name: string) => withoutThousands(fieldNamed(fields, name)?.value) ?? 0;
    const way = fieldNamed(fields, 'PlanStageType');
    this.showType = !way || Number(way.value) === BY_CONTRACT ? BY_CONTRACT : 2;
    this.PayFPMoney = valueOf('PayFPMoney');
    this.SurpluspayFPMoney = valueOf('SurpluspayFPMoney');
    this.FKDays = valueOf('FKDays');
    super.pageReady(document);
    this.topbar.privateBtnEvent = true;
  }

  /** The plan is worked out here: changes of its fields don't concern the server. */
  takeEvent(): boolean {
    return false;
  }

  planStageTypeChange({ v }: FieldOption) {
    this.showType = Number(v);
    for (const group of this.bill.groups ?? []) {
      if (group.dbname === 'group1') group.visible = this.showType === BY_CONTRACT;
      if (group.dbname === 'group2') group.visible = this.showType !== BY_CONTRACT;
    }
    this.sumvUpdate();
  }

  override listGongxuCallback(choice: Choice) {
    return takeTemplate(this, choice);
  }
  override listCallback(picked: PickedRow) {
    return takePicked(this, picked);
  }
  /** A choice in an instalment may decide what can be chosen in its other fields. */
  listPercentCallback({ dbname = '', value }: Field, position: number) {
    for (const field of this.currentList.cards[position]?.details ?? []) setParts(field, dbname, value, true);
  }

  // Sums

  override sumvUpdate(field?: Field, position?: number) {
    if (this.showType !== BY_CONTRACT) return this.sumvUpdatePercent();
    if (field) window.handleFieldFormul?.(field, position);
    return this.sumAmounts();
  }

  private sumAmounts(): void {
    const places = Number(this.qvml.header.moneybit) || undefined;
    const written = (value: number) => (places ? fixedDecimals(value, places) : String(value));
    const total = new Sum();
    for (const { dbtype, value } of this.amounts.cards.flatMap(({ details }) => details)) {
      if (dbtype === 'money') total.add(leadingNumber(value) || 0);
    }
    const amount = Math.max(0, total.value);
    this.bottomTools.info.price = total.value < 0 ? '' : written(amount);
    this.SurpluspayFPMoney = written(Number(this.PayFPMoney) - amount);
    for (const field of fieldsOf(this.bill.groups)) {
      if (field.dbname === 'SurpluspayFPMoney') field.value = field.text = this.SurpluspayFPMoney;
    }
  }

  private get shares(): CardField[] {
    const fields = this.details.cards.flatMap(({ details }) => details);
    return fields.filter(({ dbname }) => dbname === 'PaybackRatio');
  }

  sumvUpdatePercent(): void {
    const { numberbit, ratebit = Bill.dot.ratebit } = this.qvml.header;
    const { shares } = this;
    for (const share of shares) if (Number(share.value)) share.hint = '';
    this.percentPrice = shares.reduce(
      (sum, { value }) => fixedDecimals(Number(sum) + (Number(value) || 0), ratebit),
      fixedDecimals(0, numberbit),
    );
  }

  // Instalments

  /** The next instalment by the contract takes all that is left. */
  add(): void {
    const left = Number(this.SurpluspayFPMoney);
    if (!(left > 0)) return ui.toast(t('当前不存在需要分配的金额，无法增加新的回款期次！'));
    this.addInstalment(this.amounts, {
      Id: 0,
      Contract: 0,
      Inx: String(this.amounts.cards.length + 1),
      PayPlanMoney: this.SurpluspayFPMoney,
      PayPercentage: (left / Number(this.PayFPMoney)) * 100,
      PlanDate: this.nextDay(),
    });
  }

  /** What was typed in the others is kept. */
  addInstalment(list: DetailList, values: Record<string, Cell>): void {
    list.writeCards();
    addCards(this, list, [(list.list?.headers ?? []).map(({ dbname = '' }) => values[dbname] ?? '')]);
  }

  /** A month or a year after the last instalment. */
  private nextDay(): string {
    const card = this.amounts.cards[this.amounts.cards.length - 1];
    const last = card && timeOf(this.amounts.line(card)?.get('PlanDate'));
    const date = last ? new Date(last) : new Date();
    const step = this.bill.groups?.[1]?.fields[0]?.value;
    if (last && Number(step) === YEARLY) date.setFullYear(date.getFullYear() + 1);
    else if (last) date.setMonth(date.getMonth() + 1);
    return longDay(date);
  }

  /** The server learns of it with the plan. */
  deleteInstalment(): void {
    const { card, list } = this.delateDetailsItem;
    if (card && list) list.remove([list.current(card) ?? card]);
    this.sumvUpdate();
  }

  // Saving

  override topBarClick() {
    this.save();
  }

  save(): void {
    window.btmToolsBtnEvent({});
  }

  /** Whether the shares of a plan by progress are complete. The user sees what is missing. */
  checkShares(): boolean {
    if (this.showType === BY_CONTRACT) return true;
    if (Number(this.percentPrice) !== 100) {
      ui.toast(t('百分比合计必须等于100'));
      return false;
    }
    const { shares } = this;
    for (const share of shares) share.hint = Number(share.value) ? '' : t('请输入0-100之间数值');
    const position = shares.findIndex(({ hint }) => hint);
    if (position >= 0) this.shownCard = { position };
    return position < 0;
  }
}
