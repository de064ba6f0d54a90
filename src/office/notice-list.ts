/** The notice board: what the company tells its employees, and what of it the user hasn't read yet. */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import { plainEnvelope } from '@/frame/plain-envelope';
import { questionDialog } from '@/frame/second-confirmation';
import type { Tool } from '@/frame/tools';
import type { FilterMap } from '@/list/filter-records';
import { ListPage } from '@/list/list-page';
import { quietPost } from '@/list/quiet-post';
import { fetchOlderFilter } from '@/list/report';
import type { ListRequest } from '@/list/report-query';
import { searchEvent } from '@/list/search-bar';
import { markOrder, type SortOption, type SortSettings } from '@/list/sort-options';
import { openServerPage } from '@/shell/server-pages';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import { renewOn } from '@/shell/refresh';
import { belowHost, DELETION, isUnread, noticeEnvelope, ordOf } from './notice';
import {
  type Conditions,
  isFilter,
  keepRows,
  listenForKeyword,
  narrow,
  ORDER,
  renew,
  showNarrowing,
} from './narrowing';
import NoticeCard from './NoticeCard.vue';
import { type ReadersSheetMethods, showReaders } from './people';

const NOTICE = 'mobilephone/officemanage/notice/add.asp';

const [ALL, UNREAD] = [0, 1];

/** What a request names. The server keeps the other one from before. */
type Named = 'order' | 'search';

export class NoticeList extends ListPage {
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
  /** What the notices that are there were narrowed by. Like their order, the server keeps it for the requests to come. */
  private narrowedBy: Conditions = { searchKey: '' };
  /** The end of all requests so far, by what they name. */
  private readonly ends: Record<Named, Promise<unknown>> = {
    order: Promise.resolve(),
    search: Promise.resolve(),
  };
  /** What was named last when an answer got lost: the server may keep another one than that of the notices here. */
  private lost?: Named;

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
    // The number of the page stands before the conditions of a filter.
    const values = isFilter(conditions) ? { pageindex, ...conditions } : { ...conditions, pageindex };
    const envelope = plainEnvelope(values, 'report', 'init', 'refresh');
    return { url: this.qvml.url ?? '', envelope };
  }

  /** A keyword and a filter are only named once: the server keeps them for the requests that follow. */
  getQueryCondition(): Record<string, unknown> {
    return { [ORDER]: this.sortData.sortVal };
  }

  getConditions(): Promise<void> {
    return fetchOlderFilter(this, this.groups[0]?.url);
  }

  search(searchKey: string): Promise<void> {
    return this.lookFor({ searchKey });
  }
  conditionChange(map: FilterMap): Promise<void> {
    return this.lookFor(map);
  }
  /** The bars say at once what the user looks for, also while that has to wait. */
  private lookFor(conditions: Conditions): Promise<void> {
    showNarrowing(this, conditions);
    return this.ask('search', () => narrow(this, conditions));
  }
  sortChange(order = ''): Promise<void> {
    return this.ask('order', () => renew(this, { [ORDER]: order }));
  }
  pullUp(): Promise<void> {
    return this.ask('order', () => super.pullUp());
  }
  /** Nothing has to wait for further notices. */
  async pullDown(): Promise<void> {
    let further: Promise<void> | undefined;
    await this.ask('order', async () => void (further = super.pullDown()));
    return further;
  }

  /**
   * The server answers by an order and a search, and each request names one of them. So it goes out when those that
   * name the other one have been answered. Of those that name the same, the last counts.
   */
  private ask(names: Named, task: () => Promise<void>): Promise<void> {
    const { ends } = this;
    const kept = names === 'order' ? 'search' : 'order';
    const end = ends[kept].then(async () => {
      if (this.lost === kept && !(await this.remind())) return;
      await task();
      this.lost = this.askedBy === this.shownBy ? undefined : names;
    });
    ends[names] = Promise.all([ends[names], end]);
    return end;
  }

  /** Tells the server again what it may have otherwise. */
  private async remind(): Promise<boolean> {
    const conditions = this.lost === 'order' ? this.getQueryCondition() : this.narrowedBy;
    const { url, envelope } = this.listRequest(conditions, 1);
    try {
      await quietPost(url, envelope);
      this.askedBy = this.shownBy;
      return true;
    } catch (failure) {
      // The user has been told.
      console.warn(failure);
      keepRows(this);
      this.$refs.scrollArea?.loadEnd();
      return false;
    }
  }

  showQuery(): void {
    const { shownBy, sortData } = this;
    if (ORDER in shownBy) sortData.sortVal = String(shownBy[ORDER]);
    else this.narrowedBy = shownBy;
    showNarrowing(this, this.narrowedBy);
    markOrder(sortData.sorts, sortData.sortVal);
  }

  clearFilter(): Promise<void> {
    this.$refs.sortbar?.reset();
    return this.search('');
  }

  /** An answer without rows empties the list. */
  getList(): void | Promise<void> {
    this.list = [];
    return super.getList();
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
