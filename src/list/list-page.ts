/**
 * The list page: its state, and what can be done on it. Private scripts read and change this root by name; the rules
 * behind each member are in the module of its topic.
 */
import { markRaw } from 'vue';
import type { CardItem, ListCard } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { ListAnswer } from '@/cards/list-script';
import { forgetQuestion } from '@/cards/row-buttons';
import { overdueMark, pictureAddress } from '@/cards/pictures';
import { tableInCard } from '@/cards/row-cards';
import { statusClass } from '@/cards/status-tags';
import type { BottomTools } from '@/document/sales-discount';
import { isSet } from '@/document/values';
import type { ApproverChoice } from '@/frame/approver-layer';
import { postListApprover, showListPanel } from '@/frame/approver-panel';
import type { ApproverRecord } from '@/frame/approvers';
import type { Dialog, DialogOptions } from '@/frame/message-dialog';
import type { ScrollAreaMethods } from '@/frame/scroll-area';
import type { Tool } from '@/frame/tools';
import type { TopBarRecord } from '@/frame/top-bar';
import { leavePage } from '@/shell/leaving';
import type { ListView, PageDocument, Paging, SourceRecord } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { answerDialog, tapButton } from './card-buttons';
import { tapCard } from './card-taps';
import { answerWithTicked, confirmProducts } from './choosing';
import { type ExpenseButton, expenseButtons, tapExpenseButton } from './expense-bar';
import { askToDeleteFolder, deleteFolder, editFolder, type PendingFolder } from './invoice-folders';
import type { FilterMap, FilterRecord } from './filter-records';
import { askForRows, buildCards, loadAnew, loadFurther, refreshList } from './list-data';
import { clearFilter, filterBy, filterNotes, searchFor, sortBy } from './list-search';
import { changeCategory, changeTab, openTab, shownTabs } from './list-tabs';
import { listenToPages } from './page-messages';
import { showReport } from './page-start';
import {
  fetchCategories,
  fetchFilterFields,
  type ProductCategory,
  type Report,
  type ReportTab,
  shownTools,
} from './report';
import { reportRules, type ReportRules } from './report-cards';
import {
  type ListRequest,
  listRequest,
  queryConditions,
  type QueryProfile,
  reportQuery,
} from './report-query';
import { type SearchRecord, searchEvent } from './search-bar';
import type { SortBarMethods } from './sort-bar';
import { type OrderFields, type SortOption, sortingOf, type SortSettings } from './sort-options';
import { renewStatusFilter } from './status-filter';
import { followTick, toggleCard } from './ticks';
import { chooseUnit, openUnits, type UnitItem } from './unit-choice';

/** The bar under a choice of products: how many there are, their price, and the button that ends it. */
interface ProductBar {
  proInfo?: { nums: number | string; price?: number | string };
  btn?: { caption?: string };
}

/** How the list is sorted and filtered. Filters are texts as they are posted; those of older lists are records. */
interface SortData {
  sorts: SortOption[];
  sortVal: string;
  /** The order that the report came with. */
  startVal: string;
  condition: FilterRecord[];
  conditionVal: string | Record<string, unknown>;
  /** What a private script has filtered the list by, after a scan. */
  scanned?: string;
  /** The filter that each tab keeps. */
  [kept: `conditionVal${number}`]: string | Record<string, unknown> | undefined;
}

/** Components of the page that scripts and rules call by name. */
export interface ListRefs {
  sortbar?: SortBarMethods;
  scrollArea?: ScrollAreaMethods;
  dialog?: Dialog & DialogOptions;
  deleteDialog?: Dialog;
}

export class ListPage implements CardHost {
  qvml = {} as PageDocument;
  report: Report = {};
  /** "listview", or "source" for a report of the older server interface. */
  pageType = '';
  queryProfile: QueryProfile = reportQuery;
  /** How rows become cards; without rules only the private script makes cards. */
  cardRules: ReportRules | undefined = reportRules;
  cardView: CardHost['cardView'] = undefined;
  hidesButtons = false;
  /** A code that was scanned on the page for keywords is searched for as one. */
  takesCodes = true;
  /** A keyword is looked for among the rows that the filter has left; or only one that is spoken into the bar. */
  keepsFilter: boolean | 'spoken' = false;
  /** A filter narrows down what the keyword has found. */
  keepsKeyword = false;
  /** What the cell with the right to open a row holds where the user lacks it. */
  refusals = ['false', '_none', '0'];
  /** The list comes anew also when another page is told to. */
  refreshesForAll = false;
  /** When another page has the list refreshed, it repeats what its first rows were last asked for by. */
  repeatsQuery = false;
  /** What the server knows the page as, when it is to describe it anew. */
  ownModel = 'home';
  $refs = markRaw<ListRefs>({});

  topbar: TopBarRecord = { topbarTitle: '', tools: [] };
  groups: ReportTab[] = [];
  groupIndex = 0;
  /** The document of the current tab is there, if it has one of its own. */
  isTabOpen = true;
  /** The order that was tapped before that was there. */
  tappedOrder: string | undefined = undefined;
  /** Where the document of the second tab comes from. */
  groupUrl2 = '';

  // What is asked for

  /** 0 for a keyword, 1 for a filter. */
  SearchMode: 0 | 1 = 0;
  isScanSearch = false;
  /** The scanned code has already opened the one row that it found. */
  isScanJump = false;
  scanSearchText = '';
  searchData: SearchRecord = { val: '', readonly: true, canScan: false };
  /** The message with which the page for keywords answers. */
  searchEventName = `${searchEvent}_event_${Number(Math.random().toFixed(6)) * 60000}`;
  /** The keyword of the first tab, and that of all others. */
  searchCache = { key1: '', key2: '' };
  /** The name under which the order is posted. */
  sortkey = '';
  /** The user has chosen the order, and not the server. */
  isSorted = false;
  sortData: SortData = { sorts: [], sortVal: '', startVal: '', condition: [], conditionVal: '' };
  hasComplexSearch = false;
  /** Values of the page that opened the list, which go with every request. */
  upPageParams: Record<string, unknown> = {};
  NotExis = '';
  /** The statuses to choose from over the first tab. */
  productStatus: { n: string; v: string | number; select: boolean }[] = [];

  // The rows

  /** What the first ones were asked for with: the conditions, and whether as a search or as a filter. */
  shownBy: Record<string, unknown> = {};
  shownMode: ListPage['SearchMode'] = 0;
  /** The tab that they belong to. */
  shownTab = 0;
  /** The conditions of the last request for first ones, which may have failed. */
  askedBy: Record<string, unknown> = {};
  listview = {} as ListView;
  source: SourceRecord = {};
  /** The last page that is there. */
  pageIndex = 1;
  page: Paging = { pagecount: 0, pageindex: 1, pagesize: 0, recordcount: 0 };
  list: ListCard[] = [];
  loadState: 'waiting' | 'failed' | 'there' = 'waiting';
  /** The cards are those that the user has asked for: no others are on their way, or have failed to come. */
  get isListShown(): boolean {
    return this.loadState === 'there';
  }

  // What the list is there for

  /** "callback", "selectProCb" or "selectBjCb" for lists to choose from. */
  model = '';
  cbName = '';
  selectProCb = '';
  send2server: 'price' | 'contract' | false = false;
  fromId = '';
  isAddProduct = false;
  isAddProductNotClass = false;
  isProductManage = false;
  isLabor = false;
  isFromPaigong = false;
  isFromProductStatus = false;

  // Ticks

  selectNum = 0;
  isMultiSelect = false;
  /** Cards are ticked for a review, or for the page that opened the list. */
  showListCheck = false;
  showListItemCheck = false;
  cfmBtnEventText = '';

  // Bars, sheets and dialogs

  isNeedShowLeftBar = true;
  productCategoryList: ProductCategory[] = [];
  pCActiveIndex = 0;
  /** The category with the picture of an open folder, where they are folders. */
  selectPosition: number | undefined = undefined;
  idProductClass = '';
  bottomBtns: ProductBar = {};
  bottomTools: BottomTools = { info: {}, btns: [] };
  productList: unknown[] = [];
  layerData: ApproverRecord = {};
  showSpLayer = false;
  approveData: PageDocument | null = null;
  delateDetailsItem: PendingFolder = { item: {}, index: 0 };
  showUnitList = false;
  productUnitData: UnitItem | null = null;
  bxBtnTools = expenseButtons();
  isShowBxBtn = false;
  isAddScan = false;
  /** The page for keywords may scan, and takes the code whole. */
  isSupportScanToSearch = false;

  // Looks

  tableClass = '';
  classEn = '';
  languageType = 'cn';
  scale = 1;
  processMargin = 0;

  get hasmore(): boolean {
    return this.pageIndex < Number(this.page?.pagecount);
  }
  /** The bars that a private script shows or hides, whatever there is. */
  private readonly bars: { isSearch?: boolean; isSort?: boolean } = {};

  /** There is something to search in, and something to sort or filter by. */
  get isSearch(): boolean {
    const { searchs, search } = this.report;
    return this.bars.isSearch ?? (searchs ? searchs.length > 0 : isSet(search));
  }
  set isSearch(isShown: boolean) {
    this.bars.isSearch = isShown;
  }
  get isSort(): boolean {
    const { sorts, condition } = this.sortData;
    return this.bars.isSort ?? (sorts.length > 0 || condition.length > 0);
  }
  set isSort(isShown: boolean) {
    this.bars.isSort = isShown;
  }

  /** The button of the filter stands in the search bar. */
  get filtersInSearch(): boolean {
    return this.isLabor;
  }

  get hasSortBar(): boolean {
    return !this.filtersInSearch || this.sortData.sorts.length > 0;
  }

  /** What the addresses of rows start from, where that isn't the page's own address. */
  get rowBase(): string | undefined {
    return undefined;
  }

  /** Categories stand beside the list. */
  get hasCategories(): boolean {
    return this.isNeedShowLeftBar && this.productCategoryList.length > 0;
  }

  /** The tabs that are shown. */
  get tabs(): { caption: string }[] {
    return shownTabs(this);
  }

  get canTick(): boolean {
    return this.showListItemCheck || this.showListCheck || this.isMultiSelect;
  }

  /** Listens to other pages. */
  listen() {
    listenToPages(this);
  }
  pageReady(document: PageDocument) {
    showReport(this, document);
  }
  back() {
    currentWindow()?.close();
  }
  loadInternationalWord(word: string) {
    return window.loadInternationalWord(word);
  }
  loadChineseWord(word: string) {
    return window.loadChineseWord(word);
  }

  // The query

  listRequest(conditions: Record<string, unknown>, number: number): ListRequest {
    return listRequest(this, conditions, number);
  }
  /**
   * What the list takes of an answer, which it may change or refuse. It may also ask for more that the cards need: until
   * that is there, the list stays as it was.
   */
  readAnswer(answer: ListAnswer): ListAnswer | Promise<ListAnswer> {
    return answer;
  }
  /** The first page is also asked for as 0. */
  getListData(conditions?: Record<string, unknown>, number?: number) {
    return askForRows(this, conditions, number || 1);
  }
  getQueryCondition() {
    return queryConditions(this);
  }
  /** The conditions with which the page opens, and those behind a filter or a change elsewhere. */
  startConditions(): Record<string, unknown> {
    return this.getQueryCondition();
  }
  setSearchKey(keyword: string) {
    this.searchCache[this.groupIndex === 0 ? 'key1' : 'key2'] = keyword;
  }
  getSearchKey() {
    return this.searchCache[this.groupIndex === 0 ? 'key1' : 'key2'];
  }
  clearSort() {
    this.SearchMode = 0;
  }
  dealTools(tools: Tool[]) {
    return shownTools(this, tools);
  }
  dealSortData(data: SortSettings | OrderFields, kind: 'sorts' | 'orderfields') {
    const { sorts, sortVal } = sortingOf(data, kind);
    this.sortData.startVal = this.sortData.sortVal = sortVal;
    return sorts;
  }
  getConditions() {
    return fetchFilterFields(this);
  }
  getProductCategory() {
    return fetchCategories(this);
  }
  getProductStatus(kind: '0' | '1') {
    renewStatusFilter(this, kind);
  }
  search(keyword: string) {
    return searchFor(this, keyword);
  }
  /** The place is that of the chosen option. */
  sortChange(order?: string, _place?: number) {
    return sortBy(this, order);
  }
  conditionChange(map: FilterMap) {
    return filterBy(this, map);
  }
  /**
   * First rows have come. Where a request may leave out the keyword or the order, the bars now have to say what these
   * rows were asked for by.
   */
  showQuery(): void {}
  /** What the list is filtered by, in words. */
  get filterNotes() {
    return filterNotes(this);
  }
  clearFilter() {
    return clearFilter(this);
  }
  listTabChange(_tab: ReportTab | undefined, index: number) {
    return changeTab(this, index);
  }
  openTab() {
    return openTab(this);
  }
  changeProductCategory(category: ProductCategory | undefined, index: number) {
    return changeCategory(this, category, index);
  }
  /** For private scripts that change what is asked for. */
  loadAnew(conditions: Record<string, unknown>) {
    return loadAnew(this, conditions);
  }
  pullUp() {
    return refreshList(this);
  }
  pullDown() {
    return loadFurther(this);
  }

  // Cards

  /** Ends when the cards are there. */
  getList(): void | Promise<void> {
    buildCards(this);
  }
  testStatus(status: string): string {
    return statusClass(status);
  }
  getAvatar(path?: string) {
    return pictureAddress(path);
  }
  addlistviewShowtop(field: Parameters<typeof tableInCard>[0]) {
    return tableInCard(field) ?? {};
  }
  getYQMark() {
    return overdueMark();
  }

  liClick(card: ListCard, _line?: CardItem): unknown {
    return tapCard(this, card);
  }
  checkClick(card: ListCard) {
    toggleCard(this, card);
  }
  updateListChecked(card: ListCard) {
    followTick(this, card);
  }
  toOtherPage(button: CardItem): unknown {
    return tapButton(this, button);
  }
  sure() {
    return answerDialog(this);
  }
  cancel() {
    forgetQuestion();
  }

  // Approvers

  panelCallback(answer: PageDocument) {
    showListPanel(this, answer);
  }
  confirmSp(choice: ApproverChoice) {
    return this.confirmClick(choice);
  }
  confirmClick(choice: ApproverChoice) {
    return postListApprover(this, choice);
  }

  // Folders of invoices

  editItem(item: CardItem) {
    return editFolder(this, item);
  }
  deleteItem(item: CardItem, index: number) {
    askToDeleteFolder(this, item, index);
  }
  sureDelete() {
    return deleteFolder(this);
  }

  // Bars and sheets

  bxBtnClick(button: ExpenseButton) {
    return tapExpenseButton(this, button);
  }
  openUnitList(item: CardItem, li: number, fi: number, items: CardItem[]) {
    openUnits(this, item, li, fi, items);
  }
  selectUnit(unit: string, name: string) {
    return chooseUnit(this, unit, name);
  }
  selectProConfirm() {
    void leavePage(() => confirmProducts(this));
  }
  cfmBtnEvent() {
    answerWithTicked(this);
  }
}
