/**
 * The page on which a bill is read: its state, and what can be done on it. Private scripts read and change this root by
 * name; the rules behind each member are in the module of its topic.
 */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import { statusClass } from '@/cards/status-tags';
import { approvalSteps } from '@/frame/approval-steps';
import type { ApproverChoice } from '@/frame/approver-layer';
import { showFormPanel } from '@/frame/approver-panel';
import type { ApproverRecord } from '@/frame/approvers';
import type { Dialog } from '@/frame/message-dialog';
import type { PhoneNumber } from '@/frame/phone-layer';
import type { Tool } from '@/frame/tools';
import type { BillRecord, Field, Group, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { addToContract, confirmApprover, runTool, tapTool, toggleMore } from './bill-commands';
import { noteBudgets } from './budget-notes';
import { fieldText, type ReadField, type TextRow } from './field-text';
import { fileRecords, type FileRecord, isPictureName, openFile } from './files';
import { followScroll, jumpTo } from './group-jumps';
import { detailHooks } from './hooks';
import { type LinkRecord, detailsAddress, openLink, openMore, phoneNumber, planRoute } from './links';
import { changeTab, refresh, showDocument } from './page-start';
import { answerPhaseQuestion } from './phase-buttons';
import { productCards } from './product-cards';
import { replyCards } from './replies';
import { pageMarkup, replyMarkup } from './server-markup';
import { openStage, tapStage } from './stages';
import { stampPicture } from './stamps';
import { stageEntries, workRows } from './work-records';

/** A group that the user can jump to. */
export interface GroupEntry {
  caption: string;
  id: string;
}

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

  /** The user has jumped to a group, and not scrolled since. */
  scrollByNav = false;

  /** 1 while all fields are shown. */
  setmoreStatus: 0 | 1 = 0;
  /** The stamp of the approval; 0 for none. */
  wState = 0;
  /** What the goods of an application are for. */
  wUseType = '';
  /** The state of a production order, which stands beside its title. */
  baseGroupTitleStatus = { title: '', status: '', statusClassname: '', isCombinationRow: false };
  languageType = 'cn';
  /** A labourer reports on a task; that is all there is to do. */
  isLabor = false;
  /** The server, as the paths of pictures are put behind it. */
  hosturl = '';

  approveData: PageDocument | null = null;
  commitDataUrl = '';
  layerData: ApproverRecord = {};
  showSpLayer = false;
  showTelLayer = false;

  pageReady(document: PageDocument) {
    showDocument(this, document);
  }
  billdoReresh() {
    return refresh(this);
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
  loadInternationalWord(word: string) {
    return window.loadInternationalWord(word);
  }
  loadChineseWord(word: string) {
    return window.loadChineseWord(word);
  }

  // What is shown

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
  dealProductMx(field?: Field, caption?: string) {
    return productCards(this, field, caption);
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
    return openLink(link);
  }
  viewDetails(url: string) {
    return openLink({ url: detailsAddress(url, this.hosturl) });
  }
  toHandleUrl(url?: string, title?: string) {
    return tapStage(this, url, title);
  }
  toMorePage(button: ToolButton) {
    return openMore(button);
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
    planRoute(field, this.bill.groups);
  }

  // Commands

  topBarClick(tool?: Tool) {
    if (tool) tapTool(this, tool);
  }
  sure() {
    if (answerPhaseQuestion('1')) return undefined;
    return this.stageStartUrl ? openStage(this, this.stageStartUrl) : runTool(this);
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
    return confirmApprover(this, choice);
  }
  addToContract(button: ToolButton) {
    return addToContract(button);
  }
  setMore() {
    return toggleMore(this);
  }
}
