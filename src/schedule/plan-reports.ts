/** The reports of all plans of a kind, with those that wait for the user's review under a tab of their own. */
import type { CardItem, ListCard, RowTable } from '@/cards/card';
import type { CardRule, Placing } from '@/cards/card-rules';
import { button, filledLine, status, textIn } from '@/cards/card-steps';
import type { ListAnswer } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { heldClass, type StatusWords } from '@/cards/status-tags';
import type { FilterMap } from '@/list/filter-records';
import { load, loadAnew, refreshFound } from '@/list/list-data';
import { ListPage } from '@/list/list-page';
import { filterNotes, showAskedBy } from '@/list/list-search';
import { fetchFilterFields, type Report, type ReportTab, takeConditions } from '@/list/report';
import { reportRules } from '@/list/report-cards';
import { plainQuery } from '@/list/report-query';
import { searchEvent } from '@/list/search-bar';
import { type OrderFields, type SortOption, sortingOf, type SortSettings } from '@/list/sort-options';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { ScheduleHome } from './schedule-home';
import type { TimeEntry } from './schedule-home-views';

/** The column for the kind of a plan, which the server leaves to the client. */
const KIND = 'yyds';

/** What each report calls its plans, and where its rows hold the address of a plan's review. */
const reports: Record<string, { kind: string; review: number } | undefined> = {
  rb: { kind: '日计划', review: 13 },
  zb: { kind: '周计划', review: 12 },
  yb: { kind: '月计划', review: 12 },
  nb: { kind: '年计划', review: 12 },
};

const states: StatusWords['held'] = [
  ['success', ['已完成']],
  ['noneed', ['无需']],
  ['failed', ['未', '拒绝', '已延误']],
  ['ing', ['待', '中']],
];

interface HomeDocument extends PageDocument {
  /** The keyword for the reports can be scanned. */
  hasScanf?: boolean;
}

/** What the calendar's page does for its reports. */
type Home = Pick<ScheduleHome, 'check' | 'open' | 'btnDialog'>;

export class PlanReports extends ListPage {
  override pageType = 'source';
  override queryProfile = { ...plainQuery, pageName: 'pageIndex' };
  override cardRules = { ...reportRules, source: this.rules() };
  override refusals = ['false', '_none'];
  override searchEventName = searchEvent;
  /** What the list was last narrowed and sorted by. */
  asearchObj: Record<string, unknown> = {};
  /** The report that is shown, and its server page. */
  private time?: TimeEntry;
  private reportUrl = '';

  constructor(private readonly home: Home) {
    super();
  }

  override get isSearch(): boolean {
    return true;
  }

  /** Another report is on its way. */
  begin(): void {
    this.groupIndex = 0;
    this.list = [];
    this.loadState = 'waiting';
  }

  /** Shows a report. */
  async pageListData({ body }: PageDocument, url: string, time: TimeEntry): Promise<void> {
    const report = (body.report ?? {}) as Report;
    this.time = time;
    this.reportUrl = url;
    this.qvml = windowDocument()!;
    this.groups = [
      { caption: t('全部'), url: time.url },
      { caption: t('待点评'), url: `${time.url}&IsMyProcess=1` },
    ];
    this.report = { ...report, group: this.groups };
    this.dealTools(report.tools ?? []);
    this.sortData.condition = [];
    takeConditions(this, report);
    this.searchData = { val: '', readonly: true, canScan: Boolean((this.qvml as HomeDocument).hasScanf) };
    await loadAnew(this, {});
  }

  override async getConditions(): Promise<void> {
    await fetchFilterFields(this, this.reportUrl);
  }

  /** The list begins in the server's own order. */
  override dealSortData(data: SortSettings | OrderFields, kind: 'sorts' | 'orderfields'): SortOption[] {
    return sortingOf(data, kind).sorts.map((option) => ({ ...option, selVal: '' }));
  }

  // Cards

  /** The table gets a column for the kind of its plans. */
  override readAnswer(answer: ListAnswer): ListAnswer {
    const { body } = this.home.check(answer as PageDocument);
    const table = body?.source?.table as RowTable | undefined;
    if (!table) return answer;
    const { cols = [], layout = {} } = table;
    let place = cols.findIndex(({ id }) => id === KIND);
    if (place < 0) {
      place = cols.length;
      table.cols = [...cols, { id: KIND, dbtype: 'string' }];
      table.layout = {
        ...layout,
        fields: [...(layout.fields ?? []), { type: 'label', text: `{@${KIND}}` }],
      };
    }
    for (const row of table.rows ?? []) row[place] = t(reports[this.time!.id]!.kind);
    return answer;
  }

  private rules(): CardRule[] {
    return [
      [{ template: `{@${KIND}}` }, (placing) => this.offerReview(placing)],
      [{ when: ({ item }) => item.url && item.text && !item.caption }, button],
      [
        { when: ({ item, card }) => !item.caption && item.text && card.headers.length < 2 },
        // The kind comes last, and stands first.
        ({ card, item }) => card.headers.unshift(item) > 0,
      ],
      [{ caption: '状态', when: ({ item }) => !textIn(item).includes('|') }, status],
      [{}, filledLine],
    ];
  }

  /** A plan that the user may review has no other button. */
  private offerReview({ card }: Placing): void {
    const url = textOf(card.sourceData.row[reports[this.time!.id]!.review]);
    if (url) card.buttons = [{ text: t('点评'), url }];
  }

  override testStatus(text: string): string {
    return heldClass(text, states);
  }

  override liClick({ sourceData: { url, hasPower } }: ListCard): unknown {
    if (this.refusals.includes(String(hasPower))) return ui.toast(t('无详情查看权限'));
    return url && this.openRow(url);
  }

  private openRow(url: string): unknown {
    const { model, action } = this.qvml.body;
    return this.home.open(window.getvirurl(url), window.getParams({}, model, action));
  }

  /** A button opens the review of a plan, a text with a caption what it names. */
  override toOtherPage(item: CardItem): unknown {
    return item.caption ? this.openRow(item.url!) : this.home.btnDialog({ url: item.url });
  }

  // What is asked for

  /** Asks for the list by all that narrows it. */
  private narrow(filter: Record<string, unknown>): Promise<void> {
    const { sortkey, sortData, searchData } = this;
    const order = sortkey ? { [sortkey]: sortData.sortVal } : {};
    this.asearchObj = { ...filter, ...order, searchKey: searchData.val };
    return loadAnew(this, this.asearchObj);
  }

  override search(keyword: string): Promise<void> {
    this.searchData.val = keyword;
    return this.narrow(this.asearchObj);
  }

  override sortChange(order = ''): Promise<void> {
    this.sortData.sortVal = order;
    return this.narrow(this.asearchObj);
  }

  override conditionChange(map: FilterMap): Promise<void> {
    return this.narrow(map);
  }

  /** A tab is asked for without the keyword and the order. */
  override showQuery(): void {
    showAskedBy(this);
  }

  /** Says what the rows that are there were filtered by. */
  override get filterNotes() {
    const { condition } = this.sortData;
    return filterNotes({ sortData: { condition, conditionVal: this.shownBy } });
  }

  override clearFilter(): Promise<void> {
    this.$refs.sortbar?.reset();
    return this.narrow({});
  }

  override listTabChange(_tab: ReportTab | undefined, index: number): Promise<void> {
    this.groupIndex = index;
    return loadAnew(this, {});
  }

  /** The rows as the server has them by now. */
  renew(): Promise<void> {
    return load(this, 1, {});
  }

  override pullUp(): Promise<void> {
    return refreshFound(this);
  }

  override clearSort(): void {
    for (const option of this.sortData.sorts) option.selVal = '';
  }

  /** More of the same list, whatever the user has typed or chosen since. */
  override pullDown(): Promise<void> {
    return load(this, this.pageIndex + 1, { searchKey: '', ...this.shownBy });
  }
}
