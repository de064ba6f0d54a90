/**
 * The document editor: its state, and what can be done on it. Private scripts read and change this root by name;
 * the rules behind each member are in the module of its topic.
 */
import { markRaw, toRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import type { CommitLayer } from '@/document/commit-layer';
import { type DetailList, listOfCard, listOfField, registerList, shownList } from '@/document/detail-list';
import { type CardField, type DetailCard, findDetailList } from '@/document/detail-rows';
import { rowKey } from '@/document/row-key';
import type { BottomTools } from '@/document/sales-discount';
import { takeIntoForm } from '@/document/seen-choices';
import type { Tick } from '@/fields/tick-control';
import { approvalSteps } from '@/frame/approval-steps';
import type { ApproverChoice } from '@/frame/approver-layer';
import { postFormApprover, showFormPanel } from '@/frame/approver-panel';
import type { ApproverRecord } from '@/frame/approvers';
import type { Dialog } from '@/frame/message-dialog';
import type { TopBarRecord } from '@/frame/top-bar';
import type {
  BillRecord,
  CallbackRecord,
  Cell,
  ColumnHeader,
  Field,
  FieldOption,
  Group,
  GroupLayout,
  PageDocument,
  ToolButton,
} from '@/shell/page-document';
import { pageLanguage, t } from '@/shell/language';
import { currentWindow } from '@/shell/surface';
import type { Answers } from './answers';
import {
  type AmountColumns,
  amountList,
  columnsSummed,
  updateBottomAmount,
  updateTotals,
} from './bottom-totals';
import { toggleParts } from './card';
import {
  type Choice,
  type PickedAddress,
  takeAddress,
  takeChoice,
  takeKeepers,
  takeSupplier,
  takeUser,
} from './field-answers';
import { askAboutCell, type PickedForCell, takeIntoRow, tellOfChoices } from './cell-answers';
import { CardBuilder, type CardForm, PlainCards } from './card-builder';
import { cardStyles, isKnownList } from './card-lists';
import { keepCards, updateCells } from './detail-cards';
import { isEditableLink, isLink, openDetails, openLink } from './detail-links';
import { formEvents } from './field-events';
import { editorKinds, fieldKind } from './field-kinds';
import { editorRules } from './field-rules';
import { type FormPlace, isTitled } from './form-place';
import { arrangeGroups, takeLayout, takeWholeAnswer } from './form-renewal';
import { groupButtonIcon, tapGroupButton } from './group-buttons';
import { endInput } from './input-end';
import {
  createRoot,
  hideColumns,
  hideSentTitle,
  indexFields,
  listenToEquipment,
  showDocument,
} from './page-start';
import {
  type AddRecord,
  addByHand,
  addByScan,
  listenForRows,
  openContracts,
  openInvoices,
  openParts,
  openProducts,
  openSelection,
} from './row-adding';
import {
  askToDelete,
  askToDeleteBlock,
  askToDeleteRow,
  cancelDelete,
  deleteChosen,
  deletedRow,
  deletedRows,
  deleteSelection,
  type PendingDelete,
  sureDelete,
} from './row-deleting';
import { editRow } from './row-editing';
import { newRowSheet } from './row-sheet';
import { selectAll, selectRow, writeSelection } from './row-selection';
import { findSaveTool, hasOwnSave, type FootButton, runTool, saveAndContinue } from './save-buttons';
import { computeUnit } from './unit-formula';

/** Components of the page that scripts and rules call by name. */
export interface PageRefs {
  dialog?: Dialog;
  tipsDialog?: Dialog;
  commitLayer?: { $refs: { dialog2?: Dialog } };
}

export class EditorPage implements PageRoot {
  /** "listview" for documents of the current server interface, else "source". */
  pageType = '';
  qvml = {} as PageDocument;
  /** What the page shows and posts: the document's own record. */
  bill: BillRecord = {};
  /** The result of the last business card that was scanned. */
  cardObj: string | null = null;
  topbar: TopBarRecord & { topbarTitle: string; tools: ToolButton[] } = { topbarTitle: '', tools: [] };
  /** Which component shows a field, and what stands in the place of those that no component shows alone. */
  reflect = editorKinds;
  kindOf = fieldKind;
  fieldRules = editorRules;
  /** What fields tell the page, and the members that hear it. */
  formEvents: Record<string, string> = formEvents;
  /** How the lists of cards look, by the names of their fields. */
  cardStyles = cardStyles;
  /** Makes the cards of rows. */
  CardBuilder: typeof CardBuilder = PlainCards;
  $refs = markRaw<PageRefs>({});
  /** Where pictures and links of the server lie. */
  hosturl = '';
  fromtype?: string;
  editCbName = '';
  /** The window message with which pages answer on which rows are picked. */
  cbName = '';

  /** The detail list of the form. */
  readonly details = registerList(this, {
    cards: 'detailList',
    field: 'lvwData',
    ticks: 'selectDi',
  });
  declare detailList: DetailCard[];
  declare lvwData: Field;
  declare selectDi: number[];
  isEditModel = false;
  /** While cards can be ticked, a bar at the foot ticks or deletes several at once. */
  readonly hasEditBar: boolean = true;
  /** While cards can be ticked, only the ticked ones are posted. */
  isNeedEditList = false;
  /** Only they are posted at all: the server has the others as it sent them. */
  tellsOnlyTicked = false;
  clearsSerials = false;
  /** The position of the card that was touched last. */
  editDetailIndex = 0;
  /** The row that was opened last on a page of its own: others may come and go above it. */
  opened = { place: -1, key: '' };
  /** Whether what such a page answers is for this form, where the page itself doesn't say so. */
  answers: Answers | undefined = undefined;
  /** The card that was brought into view last. */
  shownCard: { position: number } | undefined = undefined;
  /** The card whose buttons are uncovered. */
  openCard: DetailCard['timeStamp'] | undefined;
  /** Rows to choose from, where a scan on a terminal may mean several. */
  sheet = newRowSheet();
  delateDetailsItem: PendingDelete = { item: {}, index: 0, type: 0 };
  isSuportSideslip = true;
  isHideDelete = false;
  isHideEdit = false;
  /** The group "DetailInfo" has an edit button of the page's own. */
  isSelfEditBtn = false;
  /** The form shows several detail lists. */
  isManyMX = false;
  /** Codes are scanned into the form, which differs in a few details then. */
  isScanWindow = false;
  /** Serial numbers can be edited on stocktaking pages. */
  isEdit = true;

  /** The choice of approvers that an answer asks for. */
  layerData: ApproverRecord = {};
  newApproversDatas: Field[] = [];
  showSpLayer = false;
  approveData: PageDocument | null = null;
  commitDataUrl = '';
  commitLayerData: CommitLayer = { show: false, headers: {}, isShowBottomMoney: true, body: { fields: [] } };
  /** A sheet was opened after a save: questions are asked inside it. */
  isLayerDialog = false;
  isShowBottomCommitMoney = true;

  hasCfmBtn = false;
  cfmBtnText = '';
  bottomTools: BottomTools = { info: {}, btns: [] };
  isBottomDoubleBtns = false;

  /** The private script may take the new cells that a choice brings to the lines. */
  scriptTakesCells = true;
  /** When an answer changes single cells, only the cards of their rows are left, and no row is added. */
  showsOnlyChanged = false;
  /** Of the fields that an answer brings anew, only those count that it marks as updated. */
  takesOnlyUpdated = false;
  /** A choice doesn't change which groups the form has, nor which are seen. */
  keepsGroups = false;
  /** What is chosen in one field may fill others. */
  choicesFillForm = false;
  /** A choice that comes anew holds its value, also where no default says so. */
  keepsNewChoices = false;
  /** Addresses have been chosen, so their fields hide. */
  hasAddress = false;
  hasShipAddress = false;
  /** The page is one for the care of equipment, or an andon report. */
  isMesCare = false;
  isAndengInsert = false;
  /** A strip under the top bar. */
  isCaiwuTitle = false;
  caiWuObj: { title: string; value: string | number } = { title: '', value: '' };
  isClearMarginBottom = false;
  isShowPayShareTitle = true;

  /** A bill is approved here: it is read, and a decision is written. */
  get isApproval(): boolean {
    return isTitled(this, '审批执行');
  }
  /** The choice of a person brings the lines anew. */
  get linesFollowUser(): boolean {
    return false;
  }
  /** Codes are scanned with a button that floats over the form. */
  get hasScanButton(): boolean {
    return this.isAndengInsert;
  }

  // The page and its frame

  /** The steps of the start, in the order of this page. The private script is there, and no document yet. */
  start(document: PageDocument) {
    const { bill = {} } = document.body;
    window.allFieldsIndex = indexFields(bill.groups ?? []);
    hideColumns(bill.groups ?? []);
    hideSentTitle(bill);
    this.created();
    window.loadScript?.();
    this.pageReady(document);
    window.dealListview?.(this, this.bill.groups ?? []);
    window.LoadZdyInfo?.();
    listenToEquipment(this);
  }
  created() {
    createRoot(this);
  }
  pageReady(document: PageDocument) {
    showDocument(this, document);
  }
  topBarClick(_tool?: ToolButton): unknown {
    return window.getIntoScanfPage(toRaw(this.qvml));
  }
  backConfirm() {
    window.backConfirm?.();
  }
  returnLastPage() {
    currentWindow()?.close();
  }
  billTipsHelpClick(buttons: ToolButton[]) {
    const [button] = buttons;
    if (buttons.length === 1) this.$refs.tipsDialog?.creatDialog({ content: button!.remark });
  }
  mesBtnEvent({ dbname = '' }: ToolButton) {
    runTool(dbname);
  }
  /** What the names of pictures with words in them begin with; empty in Chinese. */
  getLanguageType() {
    const language = pageLanguage();
    return language === 'cn' ? '' : `${language}-`;
  }
  loadInternationalWord(word: string) {
    return window.loadInternationalWord(word);
  }
  loadChineseWord(word: string) {
    return window.loadChineseWord(word);
  }

  // Saving

  /** Buttons in the place of the big one. */
  get footButtons(): FootButton[] | undefined {
    if (!this.isBottomDoubleBtns) return undefined;
    return [
      { text: t('继续添加'), run: () => this.cfmBtnEventNext(), isSecondary: true },
      { text: t('生成单据'), run: () => this.cfmBtnEvent() },
    ];
  }
  /** The big button. */
  get saveButtons(): FootButton[] {
    if (!this.hasCfmBtn || hasOwnSave(this)) return [];
    return [{ text: this.cfmBtnText, run: () => this.cfmBtnEvent() }];
  }
  checkCfmBtn() {
    findSaveTool(this);
  }
  cfmBtnEvent() {
    runTool('bill.dosave');
  }
  cfmBtnEventNext() {
    saveAndContinue(this, 'bill.dosave.next');
  }
  saveAndNext() {
    saveAndContinue(this);
  }
  panelCallback(answer: PageDocument, url: string) {
    showFormPanel(this, answer, url);
  }
  /** What a choice of the form hides or shows: the second group. */
  shareChange({ n }: FieldOption) {
    const group = this.bill.groups?.[1];
    if (group) group.visible = n === t('是');
  }
  confirmSp(choice: ApproverChoice) {
    this.confirmClick(choice);
  }
  confirmClick(choice: ApproverChoice) {
    return postFormApprover(this, choice);
  }

  // Fields

  listCallback(choice: Choice, goesOn?: unknown) {
    return takeChoice(this, choice, goesOn);
  }
  supcallback() {
    return takeSupplier(this);
  }
  applyCallback(choice: Choice) {
    return takeUser(this, choice);
  }
  addressCallback(address: PickedAddress) {
    return takeAddress(this, address);
  }
  kuoutperson(keepers: Cell) {
    takeKeepers(this, keepers);
  }
  /** A tick in a list of options. Forms about payments ask the server what follows from it. */
  checkOptionChange(option: Tick, _field: Field, _options: Tick[]): unknown {
    window.selectIndex = option.v;
    return undefined;
  }
  /** The button of a field that stands for more than it shows. The payer is changed on the page before. */
  editPayDetail(field: Field): unknown {
    if (field.dbname === 'CompanyName') this.returnLastPage();
    return undefined;
  }
  /** A choice has brought these groups: whether the page takes them in a way of its own. */
  takeNewGroups(_groups: Group[]): boolean {
    return false;
  }
  updateBillDatasToDatas(answer: PageDocument) {
    takeIntoForm(() => keepCards(this, () => takeWholeAnswer(this, answer)));
  }
  checkIsUpdateGruops(answer: PageDocument) {
    if (!this.keepsGroups) arrangeGroups(this, answer);
  }
  updateBillDatasUi(layouts: GroupLayout[], script?: string) {
    takeLayout(this, layouts, script);
  }
  dealCommUnitAttr() {
    computeUnit(this);
  }
  gongxuCallback(field: Field) {
    return tellOfChoices(this, field);
  }
  lwvCallback(cell: Field) {
    return askAboutCell(this, cell);
  }
  /** New cells of one row. Only reports of work get any. */
  dealLvwDetailData(_changes: CallbackRecord, _row: number) {}
  listGongxuCallback(picked: PickedForCell) {
    takeIntoRow(this, picked);
  }
  mxFildCallbackFun(choice: Choice, position: number) {
    if (window.mxFildCallback) window.mxFildCallback(choice, position);
    else if (choice.callback) window.mxFeildChangeCallback(choice as Field, position);
  }
  changeFeildCallback(field: Field, position: number) {
    window.changeCallback?.(field, position);
  }
  listYanShouMXCallback(answer: unknown) {
    window.mxCallback?.(answer);
  }
  selectcar(answer: unknown) {
    window.selectCarData?.(answer);
  }
  inputfocuschange(field: Field) {
    window.changeCallbackEvent?.(field);
  }
  inputtextendResult(field: Field, position?: number, row?: number) {
    window.inputtextendResult?.(field, position, row);
  }

  // Totals

  sumvUpdate(field?: Field, position?: number, row?: number) {
    updateTotals(this, field, position, row);
  }
  updateProduct(field?: Field, position?: number) {
    endInput(this, field, position);
  }
  /** The columns that the amount in the bottom bar is computed from, given the one that the server has it sum. */
  amountColumns(summed: string): AmountColumns | undefined {
    return columnsSummed(summed);
  }
  dealBottomBtns() {
    updateBottomAmount(this);
  }

  // What the page shows to read

  getPageListView() {
    return amountList(this);
  }
  dealRecodeList(group: Group) {
    return approvalSteps(this, group);
  }
  dealFieldLink(cell: CardField, row = 0) {
    return isLink(this, cell, row);
  }
  toOtherPage(cell: CardField, row = 0) {
    return openLink(this, cell, row);
  }
  dealFieldLinkSpecial(cell: CardField, row: number) {
    return isEditableLink(this, cell, row);
  }
  dealSpecialLink(cell: CardField, row: number) {
    if (this.dealFieldLinkSpecial(cell, row)) window.dealSpecialLink?.(cell, row);
  }
  openDetails(card: DetailCard, _position: number) {
    return openDetails(this, card);
  }
  radioDoFieldCallBack(field: Field, index?: number) {
    window.radioDoFieldCallBack?.(field, index);
  }

  // Adding detail rows

  registerProCb(name?: string) {
    listenForRows(this, name);
  }
  toAddProduct() {
    return openProducts(this);
  }
  sdAdd(record?: AddRecord) {
    return addByHand(this, record);
  }
  sdSelect(record: AddRecord) {
    return openSelection(this, record);
  }
  invoiceAdd() {
    return openInvoices(this);
  }
  scanAdd() {
    return addByScan(this);
  }
  htAdd() {
    return openContracts(this);
  }
  bjAdd() {
    return openParts(this);
  }

  // Detail rows

  /** Whether a field is a list that is drawn as cards, whatever the server says of it. */
  hasCards(place: FormPlace): boolean {
    return isKnownList(place);
  }
  /** The list whose rows hold the ticks, where the ticked rows are the choice that is saved. */
  get tickedList(): string | undefined {
    return undefined;
  }
  /** The button that saves this choice. Some forms keep all rows: then none can be deleted beside it. */
  get choiceButton(): { text: string; keepsRows?: boolean } | undefined {
    return undefined;
  }
  /** The only block of a list may be deleted, too. */
  get mayBeEmpty(): boolean {
    return false;
  }
  contractAndExpand(card: DetailCard) {
    toggleParts(listOfCard(this, card), card);
  }
  /** The field that holds the rows of a list, among groups that the server has sent. */
  linesIn(groups: Group[] = [], list: DetailList, rule: 'shown' | 'synced'): Field | undefined {
    if (list !== this.details) return undefined;
    const first = groups[0]?.fields?.[0];
    return findDetailList(groups, rule) ?? (rule === 'synced' && first?.listview ? first : undefined);
  }
  /** Takes the new cells that the script of an answer names, or the rows that it adds with them. */
  takeCells(script: string, adds: boolean) {
    updateCells(this, script, adds);
  }
  /** The cards of a list whose columns are laid out in a way of their own; nothing for any other. */
  ownCards(_field: Field, _form: CardForm): DetailCard[] | undefined {
    return undefined;
  }
  /** The list that codes go into. */
  get scannedList(): DetailList {
    return this.details;
  }
  /** The lists that the user sees. Most pages show one at a time. */
  get visibleLists(): DetailList[] {
    return [shownList(this)];
  }
  /** The cards of a list that the user sees. */
  shownCards(list: DetailList): readonly DetailCard[] {
    return list.cards;
  }
  /** Takes the ticks that came with the rows of a list, given its cards from before. Most forms have none. */
  takeTicks(_list: DetailList, _before: DetailCard[]) {}
  /** What the server learns of the form when it makes the page of the row at a place. */
  valuesWithRow(_place: number): BillValues {
    return new Map();
  }
  /** Whether that page gets a column as the card holds it. Of the others it gets all that their cells carry. */
  takesFromCard({ uitype }: ColumnHeader): boolean {
    return uitype === 'selectbox';
  }
  /** The server page that makes it, given that of the form. */
  lineAddress(url: string): string {
    return url;
  }
  /** Notes where a row stands for which a page of its own opens. */
  noteOpened(place: number) {
    const row = this.details.rows[place];
    this.opened = { place, key: row ? rowKey(row) : '' };
    this.answers?.expect();
  }
  /** Where the row stands by now that such a page names by its place. */
  placeNow(place: number): number {
    return place === this.opened.place ? this.details.place(this.opened.key) : place;
  }
  toEdit(card: DetailCard, _position: number, _again?: unknown): Promise<void> | void {
    return editRow(this, listOfCard(this, card), card);
  }
  setEditDetailIndex(position: number) {
    this.editDetailIndex = position;
  }
  hideDetailInfoBox() {
    this.openCard = undefined;
  }
  btnEditFun() {
    window.isEditModelIng = this.isEditModel = !this.isEditModel;
  }
  billGbtnClick(button?: ToolButton) {
    return tapGroupButton(this, button);
  }
  mxCmdbuttonsIcon(button: ToolButton) {
    return groupButtonIcon(button);
  }
  changeSelDi(position: number, list = shownList(this)) {
    selectRow(this, list, position);
  }
  /** Whether all cards that the user sees are ticked. */
  get allPdCheck(): boolean {
    return shownList(this).areAllTicked;
  }
  set allPdCheck(areTicked: boolean) {
    shownList(this).areAllTicked = areTicked;
  }
  checkAllPd(isWanted: boolean, list = shownList(this)) {
    selectAll(this, list, isWanted);
  }
  syncRowsChecked() {
    writeSelection(this);
  }
  deletePd(card: DetailCard, position: number) {
    askToDelete(this, listOfCard(this, card), card, position);
  }
  deleteCarItem(position: number) {
    askToDeleteRow(this, shownList(this), position);
  }
  deleteitem(cell: Field & { deleteindex?: number }) {
    askToDeleteBlock(this, listOfField(this, cell, cell.deleteindex), cell);
  }
  deleteDetail() {
    deleteChosen(this);
  }
  editDeleteDetail() {
    deleteSelection(this, shownList(this));
  }
  sureDelete() {
    return sureDelete(this);
  }
  cancelDelete() {
    cancelDelete();
  }
  getDeleteParams(place: number, list = shownList(this)) {
    return deletedRow(list, place);
  }
  getDeleteParamsSelect() {
    return deletedRows(shownList(this));
  }
}
