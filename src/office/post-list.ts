/** The list of what colleagues have posted, with the latest comments on each. */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import type { ListAnswer } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { OlderList } from '@/finance/older-list';
import { plainEnvelope } from '@/frame/plain-envelope';
import type { FilterMap } from '@/list/filter-records';
import { load } from '@/list/list-data';
import type { ListRequest } from '@/list/report-query';
import type { SortOption, SortSettings } from '@/list/sort-options';
import { refuseAnswer } from '@/own-pages/service';
import { openServerPage } from '@/shell/server-pages';
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import { listenForKeyword, narrow, ORDER, renew, showNarrowing } from './narrowing';
import { PostSheets } from './post-sheets';
import PostCard from './PostCard.vue';
import { cellText, fetchThreads, opening, sendComment, type Thread } from './posts';

/** How many comments a card shows. */
const COMMENTS = 5;
const noOrder = (): SortOption => ({ name: '', val: ['0', '0'], selVal: '' });

export class PostList extends OlderList {
  cardRules = { listview: [], source: [] };
  cardView = markRaw(PostCard);
  rpt_sort: string | number = -2;
  /** What has been said of the posts, by their numbers. */
  threads: Record<string, Thread> = {};
  readonly sheets = new PostSheets(true);
  private isReplying = false;

  /** There are two of them, whatever the server has. */
  dealSortData(settings: SortSettings): SortOption[] {
    return [...super.dealSortData(settings), noOrder(), noOrder()].slice(0, 2);
  }

  listen(): void {
    listenForKeyword(this);
    renewOn('onRefreshMessage', () => void load(this, this.pageIndex, this.startConditions()));
  }

  // What is asked for

  /** Only a keyword or a filter that has just been entered narrows the list. */
  startConditions(): Record<string, unknown> {
    return { [ORDER]: this.rpt_sort };
  }
  listRequest(conditions: Record<string, unknown>, pageindex: number): ListRequest {
    const envelope = plainEnvelope({ pageindex, ...conditions }, 'report', 'init', 'refresh');
    return { url: this.searchUrl, envelope };
  }
  async getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    await super.getListData(conditions, number);
    this.sheets.replyBox?.hideComment();
  }
  /** An order is that of all posts, and those that are looked for come in the server's own. */
  showQuery(): void {
    showNarrowing(this, this.shownBy);
    super.showQuery();
  }
  sortChange(order = ''): Promise<void> {
    this.rpt_sort = order;
    return renew(this, this.startConditions());
  }
  search(searchKey: string): Promise<void> {
    return narrow(this, { searchKey });
  }
  conditionChange(map: FilterMap): Promise<void> {
    return narrow(this, map);
  }
  clearFilter(): Promise<void> {
    this.$refs.sortbar?.reset();
    return this.search('');
  }
  /** Further posts are asked for like the first ones. */
  pullDown(): Promise<void> {
    return load(this, this.pageIndex + 1, this.shownBy);
  }

  /** Posts are shown together with their comments. */
  async readAnswer(answer: ListAnswer): Promise<ListAnswer> {
    const table = (answer as PageDocument).body?.source?.table ?? refuseAnswer(answer);
    const place = (table.cols ??= []).findIndex(({ id }) => id === 'ord');
    const ids = (table.rows ??= []).map((row) => textOf(row[place]));
    if (!ids.length) return answer;
    const threads = await fetchThreads(
      { ords: JSON.stringify(ids), pagecount: COMMENTS },
      { loadingAnim: 0, unguarded: true },
    );
    ids.forEach((ord, at) => (this.threads[ord] = { ord, comments: threads[at]?.comments }));
    return answer;
  }

  // What can be done with a post

  async liClick({ sourceData: { url } }: ListCard): Promise<void> {
    if (url) await openServerPage(`${storedHostUrl()}/${url}`, opening('report'));
  }

  comment(card: ListCard): void {
    this.sheets.openReply(cellText(card, 'ord'), t('请输入评论内容'));
  }

  async reply(text: string): Promise<void> {
    const box = this.sheets.replyBox;
    if (!box || this.isReplying) return;
    const ord = box.index;
    this.isReplying = true;
    try {
      await holdPage(sendComment(ord, text));
      box.clear(text);
      box.hideComment();
      const [thread] = await fetchThreads({ pagecount: COMMENTS, ords: `[${ord}]` });
      if (thread) this.threads[thread.ord] = thread;
    } catch (failure) {
      // The user has been told. A reply that hasn't arrived still stands in the box.
      console.warn(failure);
    } finally {
      this.isReplying = false;
    }
  }
}
