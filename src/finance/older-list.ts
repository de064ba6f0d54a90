/** The list page for finance reports of the oldest server pages, which get nothing but what they ask for. */
import type { ListCard } from '@/cards/card';
import type { Step } from '@/cards/card-rules';
import { captionedAtLeast, plainLine, title } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { type Command, isBusy, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { nothingCame, opensPage, tells } from '@/frame/reply-steps';
import type { Tool } from '@/frame/tools';
import { askForRows, load, loadAnew } from '@/list/list-data';
import { ListPage } from '@/list/list-page';
import { listenForSearch } from '@/list/page-messages';
import { fetchOlderFilter } from '@/list/report';
import type { ReportRules } from '@/list/report-cards';
import { type ListRequest, plainQuery } from '@/list/report-query';
import { searchEvent } from '@/list/search-bar';
import { markOrder, type SortOption, type SortSettings } from '@/list/sort-options';
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Group } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';

/** The cells of all columns that the item names. */
const joined: Step = ({ item, field, cell }) => {
  const names = field?.text?.match(/\w+/g) ?? [];
  item.text = names.map((name) => `${textOf(cell(name))} `).join('');
  item.url = undefined;
};

const below = (path = '') => `${storedHostUrl()}/${path}`;

const command = (path: string, model: string): Command => ({
  url: below(path),
  envelope: plainEnvelope({}, model, 'init'),
  button: {},
});

/** What is known of a record stands in the second group of its overview. */
type Overview = Group & { bar?: { url?: string } };

export class OlderList extends ListPage {
  queryProfile = { ...plainQuery, tabDocuments: [] };
  cardRules: ReportRules = {
    listview: [],
    source: [
      [{ column: ['title', 'name', 'paytype'] }, title],
      [{}, joined, captionedAtLeast('使用日期'), plainLine],
    ] as const,
  };
  searchEventName = searchEvent;
  takesCodes = false;

  get isSearch(): boolean {
    return true;
  }

  protected get searchUrl(): string {
    return below(this.groups[this.groupIndex]?.url);
  }

  listen(): void {
    listenForSearch(this);
    renewOn('onRefreshMessage', () => void load(this, this.pageIndex, this.startConditions()));
  }

  /** The first tool adds a record. */
  dealTools([add]: Tool[]): Tool[] {
    return add ? [{ ...add, title: t('添加'), ico: 'add', cmdkey: '_url', url: below(add.url) }] : [];
  }

  /** The options stand there in pairs: a rising order, and the same one falling. */
  dealSortData({ sortoptions = [] }: SortSettings): SortOption[] {
    return sortoptions.flatMap(({ n, v }, place): SortOption[] => {
      const falling = place % 2 ? undefined : sortoptions[place + 1];
      if (!falling) return [];
      return [{ name: window.convertLangSort(n), val: [String(v), String(falling.v)], selVal: '' }];
    });
  }

  // What is asked for

  /** The filter in force, or else the keyword. */
  getQueryCondition(): Record<string, unknown> {
    const { conditionVal } = this.sortData;
    return conditionVal && typeof conditionVal === 'object'
      ? conditionVal
      : { searchKey: this.getSearchKey() };
  }
  startConditions(): Record<string, unknown> {
    const conditions = this.getQueryCondition();
    return conditions.searchKey === '' ? {} : conditions;
  }

  listRequest(conditions: Record<string, unknown>, number: number): ListRequest {
    // At first, the page has no number.
    const pageindex = this.source.table ? number : '';
    const envelope = plainEnvelope({ pageindex, ...conditions }, 'report', 'init', 'refresh');
    return { url: this.searchUrl, envelope };
  }

  /** A later page goes behind those that are there. Any other takes their place. */
  async getListData(conditions?: Record<string, unknown>, number = 1): Promise<void> {
    await askForRows(this, conditions, number, number > this.pageIndex);
    if (!this.sortData.condition.length) void this.getConditions();
  }

  getConditions(): Promise<void> {
    return fetchOlderFilter(this, this.groups[this.groupIndex]?.url);
  }

  /** Only this request names the order. */
  sortChange(order = ''): Promise<void> {
    this.sortData.sortVal = order;
    return loadAnew(this, { _rpt_sort: order, ...this.startConditions() });
  }

  showQuery(): void {
    markOrder(this.sortData.sorts, String(this.shownBy._rpt_sort ?? ''));
  }

  /** At its top, the list goes back by a page. */
  pullUp(): Promise<void> {
    return load(this, Math.max(1, this.pageIndex - 1), this.startConditions());
  }
  pullDown(): Promise<void> {
    return load(this, this.pageIndex + 1, this.startConditions());
  }

  // Cards

  /** The overview of a record names the page that shows all of it. */
  async liClick({ headers, sourceData: { url } }: ListCard): Promise<void> {
    if (!headers.length || !url || isBusy()) return;
    await runCommand(command(url, 'report'), [
      nothingCame,
      async ({ document }) => {
        const [, details] = (document.body?.bill?.groups ?? []) as Overview[];
        const next = details?.bar?.url;
        if (next) await runCommand(command(next, 'bill'), [nothingCame, tells, opensPage]);
        else ui.toast(t('访问不太顺畅，请稍后再试'));
      },
    ]);
  }
}
