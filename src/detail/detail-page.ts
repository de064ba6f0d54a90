/**
 * The page on which a bill is read: its state, and what can be done on it. Private scripts read and change this root by
 * name; the rules behind each member are in the module of its topic.
 */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import { statusClass } from '@/cards/status-tags';
import { fileKinds } from '@/fields/file-kinds';
import { pageMarkup, replyMarkup } from '@/fields/server-markup';
import { approvalSteps } from '@/frame/approval-steps';
import type { ApproverChoice } from '@/frame/approver-layer';
import { showFormPanel } from '@/frame/approver-panel';
import type { ApproverRecord } from '@/frame/approvers';
import type { Dialog } from '@/frame/message-dialog';
import type { PhoneNumber } from '@/frame/phone-layer';
import { openMore } from '@/frame/server-links';
import type { Tool } from '@/frame/tools';
import type { BillRecord, Field, Group, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { addToContract, checkProduct, confirmApprover, runTool, tapTool, toggleMore } from './bill-commands';
import { noteBudgets } from './budget-notes';
import { fieldText, type ReadField, type TextRow } from './field-text';
import { fileRecords, type FileRecord, isPictureName, openFile } from './files';
import { contentTop, followScroll, type GroupEntry, groupTops, jumpTo } from './group-jumps';
import { hasTitle, isListViewGroup, isProductGroup } from './group-kinds';
import { detailHooks } from './hooks';
import { barWidth, firstNumber, leadsOn } from './line-forms';
import { type LinkRecord, openDetails, openLink, phoneNumber, planRoute, type Route, routeOf } from './links';
import { changeTab, noStatus, refreshTabs, showDocument } from './page-start';
import { answerPhaseQuestion } from './phase-buttons';
import { productCards, type RowRange } from './product-cards';
import { replyCards } from './replies';
import { openStage, tapStage } from './stages';
import { stampPicture } from './stamps';
import { isTopTable, topTable } from './top-table';
import { stageEntries, workRows } from './work-records';

/** What scripts and rules reach by name. */
export interface DetailRefs {
  dialog?: Dialog;
  moreDialog?: Dialog;
  phoneLayer?: { creatTellayer(record: PhoneNumber): void };
}

export class DetailPage implements CardHost {
  $refs = markRaw<DetailRefs>({});
  /** "listview" for a document of the current server interface, "source" for one of the older. */
  pageType = '';
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  /** The list whose cards were made last. */
  listview?: ListView = undefined;
  /** The phases of a project, as they were shown last. */
  phaseList?: ListView = undefined;
  /** A stage of a project that starts when the user agrees. */
  stageStartUrl = '';
  /** Each group has cards of its own. */
  list: ListCard[] = [];

  topbar = { topbarTitle: '', tools: [] as Tool[] };
  /** The button that adds the product to a contract. */
  bottomBar: ToolButton[] = [];
  /** The tool that waits for the user's consent. */
  curData?: Tool = undefined;
  deleteInfo: NonNullable<PageRoot['deleteInfo']> = {};

  billNavs: GroupEntry[] = [];
  activeGI = 0;
  /** The tabs of a page that traces a product, each with the address of its document. */
  groups: Field[] = [];
  groupIndex = 0;
  /** The tab whose document is there: that of the current one may still be on its way. */
  shownTab = 0;

  /** The user has jumped to a group, and not scrolled since. */
  scrollByNav = false;
  /** How far the page is scrolled where each group begins. */
  get gTop() {
    return groupTops(this);
  }

  /** 1 while all fields are shown. */
  setmoreStatus: 0 | 1 = 0;
  /** The stamp of the approval; 0 for none. */
  wState = 0;
  /** What the goods of an application are for. */
  wUseType = '';
  /** The state of a production order, which stands beside its title. */
  baseGroupTitleStatus = noStatus();
  languageType = 'cn';
  /** A labourer reports on a task; that is all there is to do. */
  isLabor = false;
  /** The server, as the paths of pictures are put behind it. */
  hosturl = '';
  /** The kinds of files, by the endings of their names. */
  filetype = Object.assign({}, ...Array.from(fileKinds, ([ending, kind]) => ({ [ending]: kind })));

  approveData: PageDocument | null = null;
  commitDataUrl = '';
  layerData: ApproverRecord = {};
  showSpLayer = false;
  showTelLayer = false;

  pageReady(document: PageDocument) {
    showDocument(this, document);
  }
  billdoReresh() {
    return refreshTabs(this);
  }
  listTabChange(tab: Field, index: number) {
    return changeTab(this, tab, index);
  }
  scrollToGroup(_entry: GroupEntry, index: number) {
    jumpTo(this, index);
  }
  pageScroll() {
    followScroll(this);
  }
  pageTouchMove() {
    this.scrollByNav = false;
  }
  getContentTop(entries: GroupEntry[], tabs: Field[]) {
    return contentTop(entries, tabs);
  }
  /** The top bar closes the page without asking. */
  backConfirm() {}
  loadInternationalWord(word: string) {
    return window.loadInternationalWord(word);
  }
  loadChineseWord(word: string) {
    return window.loadChineseWord(word);
  }

  // What is shown

  isShowGroupTitle(group: Group) {
    return hasTitle(group);
  }
  isProductGroup(group: Group) {
    return isProductGroup(group);
  }
  isListViewGroup(group: Group) {
    return isListViewGroup(group);
  }
  dealFieldLink(field: Field) {
    return leadsOn(field);
  }
  getFieldText(field: Field) {
    return firstNumber(field);
  }
  getProgressValue(value: unknown) {
    return barWidth(value);
  }
  getCaigouBudgetData() {
    return noteBudgets(this);
  }
  dealFieldText(field: ReadField, text?: unknown, row?: TextRow['row'], index?: TextRow['index']) {
    return fieldText(field, text, { row, index });
  }
  countStyle({ ui }: ReadField) {
    return ui?.forecolor ? { color: ui.forecolor } : {};
  }
  testStatus(status: string) {
    return statusClass(status);
  }
  imgReflect(state: number) {
    return stampPicture(state, this.languageType);
  }
  /** The cards of a list, or those of some of its rows. */
  dealProductMx(field?: Field, caption?: string, rows?: RowRange) {
    return productCards(this, field, caption, rows);
  }
  dealPhase(field?: Field) {
    return detailHooks().dealPhaseDetails?.(field) ?? [];
  }
  dealRecodeList(group: Group) {
    return approvalSteps(this, group);
  }
  dealReplyMx(field?: Field) {
    return replyCards(this, field);
  }
  dealHandle(fields: Field[]) {
    return stageEntries(fields);
  }
  dealHandleGzjl(group: Group) {
    return workRows(group);
  }
  listviewShowtop(group: Group) {
    return isTopTable(group);
  }
  addlistviewShowtop(field?: Field) {
    return topTable(field);
  }
  dealHtmlValueFromServer(text?: string) {
    return pageMarkup(text);
  }
  dealReplyHtmlValueFromServer(text?: string) {
    return replyMarkup(text);
  }
  dealFilesDatas(source?: string | Field) {
    return fileRecords(source);
  }
  isPictrue(name?: string) {
    return isPictureName(name);
  }

  // Taps

  liClick({ sourceData }: ListCard) {
    return this.toOtherPage(sourceData);
  }
  toOtherPage(link: LinkRecord) {
    return link.isMore ? this.viewDetails(link.url ?? '') : openLink(link);
  }
  viewDetails(url: string) {
    return openDetails(url, this.hosturl);
  }
  toHandleUrl(url?: string, title?: string) {
    return tapStage(this, url, title);
  }
  toHandleStageExecution(url: string) {
    return openStage(this, url);
  }
  toMorePage(button: ToolButton) {
    return openMore(button);
  }
  showFileFun(tap: Event) {
    detailHooks().previewFile?.(tap);
  }
  showFileFunNative(file: FileRecord) {
    openFile(file);
  }
  showMoreUDI(content: string) {
    this.$refs.moreDialog?.creatDialog({ content });
  }
  telAction(field: Field) {
    const number = phoneNumber(field);
    if (!number) return;
    this.$refs.phoneLayer?.creatTellayer(number);
    this.showTelLayer = true;
  }
  toSearchaddress(field: Field) {
    const route = routeOf(field, this.bill.groups);
    if (route) this.searchaddress(...route);
  }
  searchaddress(...route: Route) {
    planRoute(route);
  }

  // Commands

  topBarClick(tool?: Tool) {
    if (tool) tapTool(this, tool);
  }
  sure() {
    if (answerPhaseQuestion('1')) return undefined;
    return this.stageStartUrl ? this.toHandleStageExecution(this.stageStartUrl) : runTool(this);
  }
  cancel() {
    if (answerPhaseQuestion('0')) return;
    this.curData = undefined;
    this.stageStartUrl = '';
  }
  panelCallback(answer: PageDocument, url = '') {
    showFormPanel(this, answer, url);
  }
  confirmSp(choice: ApproverChoice) {
    return this.confirmClick(choice);
  }
  confirmClick(choice: ApproverChoice) {
    return confirmApprover(this, choice);
  }
  checkProduct() {
    return checkProduct(this);
  }
  /** The only tool of a labourer stands at the foot of the page. */
  laborReportClickHandler() {
    document.querySelector<HTMLElement>('#top-btns button')?.click();
  }
  addToContract(button: ToolButton) {
    return addToContract(button);
  }
  setMore() {
    return toggleMore(this);
  }
}
