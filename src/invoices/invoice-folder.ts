/**
 * The page on which an employee keeps invoices: they are photographed into it, filed in folders, ticked across these, and
 * claimed together.
 */
import { markRaw } from 'vue';
import { withoutNoise, withThousands } from '@/document/numbers';
import { loadAnew } from '@/list/list-data';
import { ListPage } from '@/list/list-page';
import type { ProductCategory, Report } from '@/list/report';
import { type Condition, reportQuery } from '@/list/report-query';
import type { Carried, FieldOption, PageDocument } from '@/shell/page-document';
import { claimInvoices } from './batch-claim';
import { openNotePage, readInvoice, takePicture } from './capture';
import type { Capture } from './capture-kinds';
import {
  amountOf,
  idOf,
  type InvoiceCard,
  invoiceRules,
  isInvoice,
  isOpen,
  moneyText,
} from './invoice-cards';
import InvoiceCardView from './InvoiceCard.vue';

declare global {
  interface Window {
    /** Goes back to the claims. */
    toBaoxiaoDan?(): void;
    /** Shows what can be added. */
    toAddTicket?(): void;
  }
}

type Folder = ProductCategory & FieldOption;

const toFolder = (option: FieldOption): Folder => ({ ...option, text: option.n, value: String(option.v) });

const FOLDER = 'ListFolder';

export class InvoiceFolder extends ListPage {
  override queryProfile = {
    ...reportQuery,
    keyword: (v: unknown): Condition => ({ n: 'searchKey', v, t: 'none' }),
    beside: (): Condition[] => [{ n: FOLDER, v: this.listFolderId, t: 'none' }],
  };
  override cardRules = { listview: invoiceRules, source: [] };
  override cardView = markRaw(InvoiceCardView);
  override takesCodes = false;

  // The folders, beside the list
  declare productCategoryList: Folder[];
  override selectPosition = 0;
  listFolderId = '';

  // What can be added
  /** The names of what the user may do. */
  showTypeList: string[] = [];
  ticketTypeList: FieldOption[] = [];
  isShowDiaog = false;
  /** The kind of invoice is chosen, of which a picture has been taken. */
  showOptions = false;
  optionImgId: string | number = 0;
  fromType: Capture | -1 = -1;

  /** The ticked invoices with their amounts, in the order of the ticks. Not all of them are in the list. */
  private readonly ticked = new Map<unknown, number>();

  override get tabs(): [] {
    return [];
  }
  override get hasCategories(): boolean {
    return this.isNeedShowLeftBar;
  }

  override listen(): void {
    super.listen();
    app.addMessageEvent<FieldOption[] | null>(FOLDER, (folders) => this.takeFolders(folders ?? []));
    app.addMessageEvent<string>('ListFolderDeleted', (id) => this.dropFolder(id));
    app.addMessageEvent<string | number>('dealDialogMessage', (kind) => {
      if (['0', '1'].includes(String(kind))) takePicture(this, Number(kind) as Capture);
    });
  }

  override pageReady(document: PageDocument): void {
    if ((document as PageDocument & Carried).isShowDiaog) this.isShowDiaog = true;
    void this.getProductCategory(document.body.report as Report);
    super.pageReady(document);
  }

  /** The fields to search in hold what the page offers: the folders, the kinds of invoices, and what may be added. */
  override async getProductCategory({ searchs }: Report = this.report): Promise<void> {
    if (!searchs) return;
    const [folders, kinds, additions] = searchs.map(({ source }) => source && (source.options ?? []));
    if (folders) this.takeFolders(folders);
    if (kinds) this.ticketTypeList = kinds;
    this.showTypeList = (additions ?? []).map(({ n }) => n);
  }

  // Folders

  private takeFolders(folders: FieldOption[]): void {
    this.productCategoryList = folders.map(toFolder);
    if (this.pCActiveIndex > folders.length) void this.changeProductCategory(undefined, 0);
  }

  /** A folder has been deleted on the page that manages them. */
  private dropFolder(id: string): void {
    const place = this.productCategoryList.findIndex(({ value }) => value === String(id));
    if (place < 0) return;
    this.productCategoryList.splice(place, 1);
    if (place + 1 === this.pCActiveIndex) void this.changeProductCategory(undefined, 0);
    else if (place < this.pCActiveIndex) this.selectPosition = this.pCActiveIndex -= 1;
  }

  /** Shows all that is in a folder, or in any. A keyword and a filter end with that. */
  override changeProductCategory(folder: Folder | undefined, position: number): Promise<void> {
    this.pCActiveIndex = this.selectPosition = position;
    this.listFolderId = String(folder?.v ?? '');
    this.sortData.conditionVal = JSON.stringify([{ n: FOLDER, t: 'array', v: this.listFolderId }]);
    this.keepKeyword('');
    this.$refs.sortbar?.reset();
    return loadAnew(this, {});
  }

  private keepKeyword(keyword: string): void {
    this.setSearchKey(keyword);
    this.searchData.val = keyword;
  }

  /** A keyword is looked for in the folder that is open. */
  override search(keyword: string): Promise<void> {
    this.clearSort();
    this.keepKeyword(keyword);
    return loadAnew(this);
  }

  // Ticks

  /** The cards to see. While some are ticked, only those that can be. */
  get shownCards(): InvoiceCard[] {
    return this.list.filter(this.showListCheck ? isOpen : isInvoice);
  }
  get checkList(): InvoiceCard[] {
    return this.list.filter(isOpen);
  }
  get currentListLength(): number {
    return this.checkList.filter(({ checked }) => checked).length;
  }
  get areAllTicked(): boolean {
    return this.checkList.length > 0 && this.currentListLength === this.checkList.length;
  }
  get selectList(): unknown[] {
    return [...this.ticked.keys()];
  }
  get totalMoney(): string {
    return moneyText(withoutNoise([...this.ticked.values()].reduce((sum, amount) => sum + amount, 0)));
  }
  get qianfenweiMoney(): string {
    return this.numberWithCommas(this.totalMoney);
  }
  numberWithCommas(amount: string): string {
    return withThousands(amount);
  }

  override async getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    await super.getListData(conditions, number);
    for (const card of this.list as InvoiceCard[]) {
      card.id = idOf(card);
      // It has been claimed meanwhile.
      if (!isOpen(card)) this.ticked.delete(card.id);
      card.checked = this.ticked.has(card.id);
    }
  }

  private tick(cards: InvoiceCard[], isWanted: boolean): void {
    for (const card of cards) {
      if (Boolean(card.checked) === isWanted) continue;
      card.checked = isWanted;
      if (isWanted) this.ticked.set(card.id, amountOf(card));
      else this.ticked.delete(card.id);
    }
  }
  override checkClick(card: InvoiceCard): void {
    this.tick([card], !card.checked);
  }
  selectAllData(): void {
    if (!this.isListShown) return;
    this.tick(this.checkList, this.currentListLength !== this.checkList.length);
  }
  /** Invoices are ticked, or looked at. */
  switchTicking(): void {
    for (const card of this.list) card.checked = false;
    this.ticked.clear();
    this.showListCheck = !this.showListCheck;
  }
  shenhe(): Promise<void> | void {
    return claimInvoices(this.selectList);
  }

  // Additions

  checkIsShow(name: string): boolean {
    return this.showTypeList.includes(name);
  }
  /** Adds a folder (0), shows all folders (1), or adds an invoice: by photo (2), from the album (3) or by hand (4). */
  dealDialogMessage(entry: number): Promise<void> | void {
    if (entry === 2 || entry === 3) return takePicture(this, (entry - 2) as Capture);
    return openNotePage(this, entry);
  }
  select(kind: FieldOption): Promise<void> | void {
    return readInvoice(this, kind);
  }
  changeStatus(): void {
    this.showOptions = false;
  }
  hideSingleBar(): void {
    this.isShowDiaog = false;
  }
}
