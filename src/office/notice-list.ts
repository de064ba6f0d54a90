/** The notice board: what the company tells its employees, and what of it the user hasn't read yet. */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import { plainEnvelope } from '@/frame/plain-envelope';
import { questionDialog } from '@/frame/second-confirmation';
import type { Tool } from '@/frame/tools';
import type { FilterMap } from '@/list/filter-records';
import { ListPage } from '@/list/list-page';
import { fetchOlderFilter } from '@/list/report';
import type { ListRequest } from '@/list/report-query';
import { searchEvent } from '@/list/search-bar';
import { markOrder, type SortOption, type SortSettings } from '@/list/sort-options';
import { openServerPage } from '@/shell/server-pages';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import { renewOn } from '@/shell/refresh';
import { belowHost, DELETION, isUnread, noticeEnvelope, ordOf } from './notice';
import { keepBars, listenForKeyword, narrow, type NarrowedList, renew } from './narrowing';
import NoticeCard from './NoticeCard.vue';
import { type ReadersSheetMethods, showReaders } from './people';

const NOTICE = 'mobilephone/officemanage/notice/add.asp';

const [ALL, UNREAD] = [0, 1];

export class NoticeList extends ListPage implements NarrowedList {
  cardRules = { listview: [], source: [] };
  cardView = markRaw(NoticeCard);
  searchEventName = searchEvent;
  takesCodes = false;
  /** The tab, and what is there to be read under it. */
  type = ALL;
  /** The notice whose buttons are uncovered. */
  openCard = '';
  readers?: ReadersSheetMethods;
  private toDelete = '';
  /** The last keyword or filter is on its way to the server. */
  private narrowing?: Promise<void>;
  restoreBars = (): void => {};

  get isSearch(): boolean {
    return true;
  }
  /** Its own tabs stand over the cards. */
  get tabs(): { caption: string }[] {
    return [];
  }
  get shown(): ListCard[] {
    return this.type === UNREAD ? this.list.filter(isUnread) : this.list;
  }

  listen(): void {
    listenForKeyword(this);
    renewOn('onRefreshMessage', () => void this.pullUp());
  }

  pageReady(document: ListPage['qvml']): void {
    super.pageReady(document);
    void this.getConditions();
  }

  /** The first of several tools adds a notice. */
  dealTools([add, ...others]: Tool[]): Tool[] {
    return add && others.length ? [add] : [];
  }

  /** The options stand there in pairs, and are named by the second one. */
  dealSortData({ sortoptions = [] }: SortSettings): SortOption[] {
    return sortoptions.flatMap((first, place): SortOption[] => {
      if (place % 2) return [];
      const second = sortoptions[place + 1];
      const name = window.convertLangSort((second ?? first).n.slice(1));
      return [{ name, val: [String(first.v), second && String(second.v)], selVal: '' }];
    });
  }

  // What is asked for

  listRequest(conditions: Record<string, unknown>, pageindex: number): ListRequest {
    const envelope = plainEnvelope({ ...conditions, pageindex }, 'report', 'init', 'refresh');
    return { url: this.qvml.url ?? '', envelope };
  }

  /** A keyword and a filter are only named once: the server keeps them for the requests that follow. */
  getQueryCondition(): Record<string, unknown> {
    return { _rpt_sort: this.sortData.sortVal };
  }

  getConditions(): Promise<void> {
    return fetchOlderFilter(this, this.groups[0]?.url);
  }

  search(searchKey: string): Promise<void> {
    return (this.narrowing = narrow(this, searchKey, '', { searchKey }));
  }
  conditionChange(map: FilterMap): Promise<void> {
    // The number of the page stands before the conditions.
    return (this.narrowing = narrow(this, '', map, { pageindex: 1, ...map }));
  }
  /** Requests that name neither wait for this: then the server has them, or the bars say that it hasn't. */
  private async narrowed(): Promise<void> {
    await this.narrowing;
    // Where no notices have ever come, the bars still say what could be tried again.
    if (this.loadState === 'failed') this.searchData.val = this.sortData.conditionVal = '';
  }
  async pullUp(): Promise<void> {
    await this.narrowed();
    return super.pullUp();
  }
  async sortChange(order = ''): Promise<void> {
    await this.narrowed();
    this.sortData.sortVal = order;
    markOrder(this.sortData.sorts, order);
    return renew(this);
  }

  clearFilter(): Promise<void> {
    this.$refs.sortbar?.reset();
    return this.search('');
  }

  /** An answer without rows empties the list. */
  getList(): void | Promise<void> {
    this.list = [];
    this.noteBars();
    return super.getList();
  }

  private noteBars(): void {
    const restore = keepBars(this);
    const { sortVal } = this.sortData;
    this.restoreBars = () => {
      restore();
      // Further notices are asked for in the order of those that are there.
      this.sortData.sortVal = sortVal;
      markOrder(this.sortData.sorts, sortVal);
    };
  }

  switchType(type: number): void {
    this.type = type;
    this.openCard = '';
    this.$refs.scrollArea?.scollTop();
  }

  // What is done with a notice

  async itemclick({ sourceData: { url } }: ListCard): Promise<void> {
    const envelope = plainEnvelope({ mainlist: '', __RealDomJSON: '' }, 'report', 'init');
    if (url) await openServerPage(belowHost(url), envelope);
  }

  onEdit(card: ListCard): Promise<void> {
    this.openCard = '';
    return openServerPage(belowHost(`${NOTICE}?ord=${ordOf(card)}`), noticeEnvelope());
  }

  onDelete(card: ListCard): void {
    this.toDelete = ordOf(card);
    this.$refs.dialog?.creatDialog(questionDialog(`${t(DELETION)}?`));
  }

  async sure(): Promise<void> {
    this.openCard = '';
    const address = belowHost(`${NOTICE}?__msgid=delete&ord=${this.toDelete}`);
    await holdPage(openServerPage(address, noticeEnvelope()));
    await this.pullUp();
  }

  async btnClick(card: ListCard): Promise<void> {
    // The user has been told of a failure by then.
    await showReaders(this.readers, 'notice', ordOf(card), t('公告查看')).catch(console.warn);
  }
}
