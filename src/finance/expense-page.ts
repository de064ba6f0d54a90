/** The page for forms about expenses: claims with their lines and shares, applications, and the approval of both. */
import { type Component, markRaw } from 'vue';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf, lastNamed } from '@/document/form-fields';
import { fixedDecimals, leadingNumber } from '@/document/numbers';
import type { Tick } from '@/fields/tick-control';
import { t } from '@/shell/language';
import type { Cell, Field, FieldOption, PageDocument, ToolButton } from '@/shell/page-document';
import { ApprovedAmount } from './approved-amount';
import { addField, CardBuilder, type CardForm } from '@/editor/card-builder';
import { type CardStyles, cardStyles, generalCards, processCards } from '@/editor/card-lists';
import { buildExpenseCards, isAmount } from './expense-cards';
import { lineButtonTitle, tapLineButton } from './claim-lines';
import ClaimHead from './ClaimHead.vue';
import DetailLines from '@/editor/DetailList.vue';
import { EditorPage } from '@/editor/editor-page';
import ExpenseCard from './ExpenseCard.vue';
import { cardEvents } from '@/editor/field-events';
import { editorRules } from '@/editor/field-rules';
import { type FieldRule, type FormPlace, isTitled } from '@/editor/form-place';
import { changeKinds, openPaymentDetails } from './payment-details';
import PaymentHead from './PaymentHead.vue';
import { type FootButton, saveMarked } from '@/editor/save-buttons';
import { Sum } from '@/editor/sum';

export { default as ExpenseView } from './ExpenseView.vue';

declare global {
  interface FormHooks {
    /** The sum of all lines: 0 for their amounts, with the currency, and 1 for the number of invoices. */
    BxDetailListSum?(kind: 0 | 1): string | number;
    /** An amount with a comma at each thousand. */
    numberWithCommas?(amount: string): string;
  }
}

const isClaim = ({ qvml }: FormPlace['page']) =>
  Boolean(qvml.url?.includes('Reimbursement/DetailInfoAdd.ashx'));
const isClaimHead = ({ page, group }: FormPlace) => group.dbname === 'base' && isClaim(page);

/** Lists of older documents, which are known by their kinds. */
const OLDER_CLAIMS = 'bill.listinfo.hidden.paybxlist';
const OLDER_LOANS = 'bill.list.hidden.payjk';
const olderLists = [OLDER_CLAIMS, OLDER_LOANS];
const isOlderList = ({ field: { type, uitype = '', dbname } }: FormPlace) =>
  (type === 'listview' && olderLists.includes(uitype)) || (uitype === 'listview' && dbname === 'bxlist');

/** A payment is confirmed in two steps. */
const FIRST_STEP = 'MobilePayBackSureAddFirst.ashx';
const SECOND_STEP = 'MobilePayBackSureAddSecond.ashx';
const isAt = ({ qvml }: FormPlace['page'], ...pages: string[]) =>
  pages.some((page) => qvml.url?.includes(page));

/** What a payment is for was told on the page before. */
const isPaymentHead = ({ page, group }: FormPlace) => group.dbname === 'base' && isAt(page, SECOND_STEP);

/** Server pages on whose cards all that is only read stands among the fields. */
const withoutLines = [
  'MobilePayBackSureAdvanceList.ashx',
  'MobilePayBackSurePayoutList.ashx',
  SECOND_STEP,
  'MobilePayBackSureBatchAdd',
  'Reimbursement/PaySharing',
];

class PaymentCards extends CardBuilder {
  protected override placeLine(card: DetailCard, field: CardField, row: Cell[]): void {
    if (withoutLines.some((page) => this.form.url.includes(page))) addField(card, field);
    else super.placeLine(card, field, row);
  }
}

/** Lists of payments are cards wherever they stand. */
const paymentLists = ['Bankin2', 'bankout2', 'payBackSureList'];

const fieldRules: FieldRule[] = markRaw([
  { applies: isPaymentHead, view: PaymentHead },
  { applies: (place) => isClaimHead(place) && place.index === 0, view: ClaimHead },
  { applies: isClaimHead },
  { applies: isOlderList, view: DetailLines },
  ...editorRules,
]);

const face = markRaw(ExpenseCard) as Component;
const lines = { ...generalCards, face };
const approved = { ...lines, buttons: [] };
const amounts = {
  ...generalCards,
  buttons: [],
  events: { ...cardEvents, inputtextchange: 'sumvUpdateBXsp' },
};
/** Amounts may have another type than money. */
const isMoney = ({ dbtype, title }: CardField) => dbtype === 'money' || isAmount(title);

const expenseStyles = {
  ...cardStyles,
  // The buttons above a list. Its own style counts for its cards.
  ScanfButtonBG: generalCards,
  BxDetailList: lines,
  paysqList: lines,
  appPaylist: approved,
  BxApproveDetailList: approved,
  bxlist: amounts,
  [OLDER_CLAIMS]: amounts,
  [OLDER_LOANS]: amounts,
  DirectMoneyGroupList: { ...processCards, add: ['添加账户', 'listAddCountDetail'] },
  DetailSharingList: {
    ...generalCards,
    buttons: [],
    isForm: true,
    heading: (page, card) => (card.isFirstInGroup ? (page as ExpensePage).getSectionValue(card) : ''),
  },
} as CardStyles;

const chosen = ['#3480FF', 'white'];
const other = ['white', '#3480FF'];

export class ExpensePage extends EditorPage {
  override fieldRules = fieldRules;
  override cardStyles = expenseStyles;
  override CardBuilder = PaymentCards;

  /** The kind of payee, which a switch in the title of its group shows. */
  payeeTypeFie: Field = {};
  payeeTypeStyle = { fBgcolor: '#3480FF', fColor: 'white', sBgcolor: 'white', sColor: '#3480FF' };
  /** The switch takes another press. */
  isAllowed = true;
  /** The head of the claim is saved as it stands, to be edited. */
  isBxBaseClick = false;
  /** The buttons of a line that belongs to a run of several, and its place there: 1 first, 2 between, 3 last. */
  bxCmdBtns: ToolButton[] = [];
  isBxDoubleBtns = false;
  bxBtnType = 0;
  isBxFirst = false;
  readonly approvedAmount = new ApprovedAmount();

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    if (window.dealBxData && String(this.payeeTypeFie.value) === '1' && this.payee) this.showPayee(false);
  }

  /** Claims and applications show their lists in ways of their own. */
  override hasCards(place: FormPlace) {
    if (isTitled(this, '费用报销添加', '费用报销修改', '费用申请修改', '费用申请添加')) return false;
    return paymentLists.includes(place.field.dbname ?? '') || super.hasCards(place);
  }
  override get tickedList() {
    return window.dealBxData ? 'BxDetailList' : super.tickedList;
  }
  override get choiceButton() {
    const isClaim = isTitled(this, '费用报销修改', '费用报销添加');
    return isClaim ? { text: '确定', keepsRows: true } : super.choiceButton;
  }
  override get mayBeEmpty() {
    return isAt(this, FIRST_STEP, SECOND_STEP);
  }
  override ownCards(field: Field, { pageTitle, cardCount }: CardForm) {
    return buildExpenseCards(field, pageTitle, cardCount);
  }

  // The head of a claim

  getBaseValue(name: string, kind: 0 | 1): Field['value'] {
    const sum = { Money: 0, Num: 1 }[name] as 0 | 1 | undefined;
    if (kind === 1 && sum !== undefined && window.BxDetailListSum) return window.BxDetailListSum(sum);
    const field = this.lastField(name);
    return (kind ? field?.value : field?.title) ?? '';
  }
  bxBaseEdit() {
    this.isBxBaseClick = true;
    saveMarked(this, 'isBaseEdit');
    this.isBxBaseClick = false;
  }
  private lastField(name: string): Field | undefined {
    return lastNamed(fieldsOf(this.bill.groups), name);
  }

  // Who is paid

  get payee(): Field | undefined {
    const group = this.bill.groups?.find(({ dbname }) => dbname === 'PaybackInfo');
    return fieldNamed(group?.fields, 'PayeeType');
  }
  /** The two kinds of payee, where the user can choose. */
  get payeeOptions(): FieldOption[] {
    const { source, display } = this.payeeTypeFie;
    return isClaim(this) && source && display !== 'hidden' ? (source.options ?? []).slice(0, 2) : [];
  }
  payeeTypeFieClick() {
    if (!this.isAllowed) return;
    this.isAllowed = false;
    setTimeout(() => (this.isAllowed = true), 1000);
    const { payee } = this;
    if (payee) {
      payee.value = String(payee.value) === '0' ? '1' : '0';
      this.showPayee(payee.value === '0');
    }
    const event = eventName(this.payeeTypeFie);
    if (event) Bill.doFieldCallBack(event);
  }
  private showPayee(isFirst: boolean) {
    const [[fBgcolor, fColor], [sBgcolor, sColor]] = isFirst ? [chosen, other] : [other, chosen];
    Object.assign(this.payeeTypeStyle, { fBgcolor, fColor, sBgcolor, sColor });
  }

  // What a payment consists of

  override async checkOptionChange(option: Tick, field: Field, options: Tick[]) {
    super.checkOptionChange(option, field, options);
    await changeKinds(option, field, options);
  }
  override async editPayDetail(field: Field) {
    super.editPayDetail(field);
    await openPaymentDetails(this, field);
  }

  // Lines and shares

  getMxMoneyValue({ infos }: DetailCard, index: number): string {
    const amount = String(infos.pInfos[index]?.value ?? '');
    return `${this.lastField('Money')?.fronttext ?? ''} ${window.numberWithCommas?.(amount) ?? amount}`;
  }
  getSectionValue({ details, dotTotalAmount }: DetailCard): string {
    const sort = lastNamed(details, 'Sort')?.value ?? '';
    return `${sort}(${t('合计')}:${dotTotalAmount ?? ''})`;
  }
  /** Scripts that share costs out are told the position of a card as that of its row, too. */
  override sumvUpdate(field?: Field, position?: number, row = position) {
    super.sumvUpdate(field, position, row);
  }
  getBxBtnTitleWithIndex(index: number) {
    return lineButtonTitle(this, index);
  }
  bxBtnEvent(index: number) {
    return tapLineButton(this, index);
  }
  override get footButtons(): FootButton[] | undefined {
    if (isAt(this, SECOND_STEP)) {
      return [
        { text: t('上一步'), run: () => this.returnLastPage(), isSecondary: true },
        ...this.saveButtons,
      ];
    }
    if (isAt(this, 'InvoiceAdd.ashx') && isTitled(this, '发票添加')) {
      return [
        { text: t('保存并继续'), run: () => this.saveAndNext(), isSecondary: true },
        { text: t('保存'), run: () => this.cfmBtnEvent() },
      ];
    }
    if (this.isBottomDoubleBtns || !this.isBxDoubleBtns) return super.footButtons;
    return [0, 1].map((index) => ({
      text: this.getBxBtnTitleWithIndex(index),
      run: () => void this.bxBtnEvent(index),
      isSecondary: !index,
    }));
  }
  override cfmBtnEvent() {
    if (window.dealBxBtnData && this.bxBtnType === 1) void this.bxBtnEvent(1);
    else super.cfmBtnEvent();
  }

  // Amounts that are approved

  editMoney(field: CardField, position: number) {
    this.approvedAmount.open(field, position);
  }
  validateEdit() {
    this.approvedAmount.check();
  }
  formatEdit() {
    this.approvedAmount.leave();
  }
  editDialogSure() {
    this.approvedAmount.confirm(this);
  }
  editDialogCancel() {
    this.approvedAmount.isOpen = false;
  }
  sumvUpdateBXsp(field?: Field) {
    if (field) window.inputCallback?.(this, field);
    if (!this.detailList.length) return;
    const sum = new Sum();
    for (const { details } of this.detailList) {
      for (const { value } of details.filter(isMoney)) sum.add(leadingNumber(value) || 0);
    }
    const total = sum.value < 0 ? '' : fixedDecimals(sum.value, this.qvml.header.moneybit);
    const totals = fieldsOf(this.bill.groups).filter(({ id }) => id === '@__sp_money');
    // Some inputs show the text, and an empty value would be posted as that.
    for (const one of totals) one.value = one.text = total;
  }
}
