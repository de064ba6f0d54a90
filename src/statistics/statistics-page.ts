/** A statistic whose views stand under tabs, each a chart of periods or a ranking. */
import { nextTick } from 'vue';
import type { FilterMap } from '@/list/filter-records';
import { Loading } from '@/own-pages/loading';
import { checkSession } from '@/own-pages/session';
import { withParameter } from '@/shell/addresses';
import { latest } from '@/shell/latest';
import type { PageDocument, Paging } from '@/shell/page-document';
import { readBars, readTable, type StatisticAnswer, type StatisticTable } from './answers';
import { DAY, WEEK } from './bar-charts';
import { totalText } from './number-text';
import {
  type GroupTab,
  type RankingEntry,
  type RankingSettings,
  splitRanking,
  WITH_GROUPS,
  WITHOUT_GROUPS,
} from './ranking';
import { type Condition, listPage, parameters, serverPage } from './records-behind';
import { noBars, Statistic, type StatisticTab, tabsOf } from './statistic';

export type ChosenTab = StatisticTab & { index: number };

export type RankingKind = '6' | '7' | '8';

/** What is ranked, by the kind of the view. */
const figures: Record<RankingKind, string> = { 6: '毛利', 7: '周转天数', 8: '紧急度' };

const noPages = (): Paging => ({ pagecount: 0, pageindex: 1, pagesize: 0, recordcount: 0 });

export abstract class StatisticsPage extends Statistic {
  /** The view that is shown: its kind, or the place of its tab. */
  isDb?: string | number;
  /** The server page of the chart. */
  urlDD = '';
  /** The host has been asked to log the user out. */
  isNoLogin = false;

  // The chart

  /** The period of a column: 1 a day, 2 a week, 3 a month, 4 a year. */
  types = DAY;
  chartObj = noBars();
  totalNum = '';
  dates = '';
  unit = '';
  chartLoading = new Loading();

  // The ranking

  /** The tab whose server page the ranking comes from. */
  parmobj: StatisticTab = { caption: '' };
  /** The last page that has come. */
  pageIndex = 1;
  /** How many rows have come. */
  private rowCount = 0;
  dataArr: RankingEntry[] = [];
  topArr: RankingEntry[] = [];
  downArr: RankingEntry[] = [];
  objQIta = {} as RankingSettings;
  /** The server page that lists the records behind an entry. */
  listUrl = '';
  listLoading = new Loading();
  /** Counts the rankings that were begun. What was asked for an earlier one isn't shown any more. */
  private ranking = 0;

  private readonly askChart = latest();
  private readonly askList = latest();

  /** What the current tab shows; nothing before the page has begun. */
  abstract get view(): 'chart' | 'ranking' | undefined;

  get showsTabs(): boolean {
    return this.tabs.length > 0;
  }

  /** The ranking comes whole, and isn't loaded anew. */
  get isWhole(): boolean {
    return false;
  }

  /** Asks for what a tab shows. */
  abstract tabClickData(tab: StatisticTab): Promise<void>;

  /** Loads a page of the ranking; the first one replaces what is there. */
  protected abstract loadRanking(page: number): Promise<void>;

  get hasmore(): boolean {
    return this.pageIndex < (this.objQIta.page?.pagecount ?? 0);
  }

  protected begin(): void {
    const [first] = this.tabs;
    if (first) this.parmobj = first;
    this.urlDD = serverPage(first?.url);
    this.objQIta = this.firstSettings();
    this.isDb = this.viewKey({ ...this.parmobj, index: 0 });
    this.loadFirst();
  }

  protected loadFirst(): void {
    void this.getContions(this.url);
    void this.typeClick(DAY);
  }

  protected firstSettings(): RankingSettings {
    return {
      ...WITH_GROUPS,
      tabZuArr: [],
      isTypeMon: false,
      tyoeMon: '',
      isTypeDate: false,
      typeDate: '',
      isHeader: false,
      header: ['排名', '名称', '毛利'].map((text) => this.word(text)),
      isProgbar: false,
      rankName: this.word('排行榜'),
      page: noPages(),
    };
  }

  /** Sets the ranking up for a kind that has no group tabs. */
  protected setKind(kind: RankingKind, { period = '', name = '' }: Partial<StatisticTable> = {}): void {
    const isTurnover = kind === '7';
    Object.assign(this.objQIta, {
      ...WITHOUT_GROUPS,
      isHeader: true,
      header: ['排名', '名称', figures[kind]].map((text) => this.word(text)),
      isTypeMon: false,
      isTypeDate: isTurnover,
      typeDate: period,
      isProgbar: isTurnover,
      rankName: isTurnover ? `${name}TOP${this.rowCount}` : this.word('排行榜'),
    } satisfies Partial<RankingSettings>);
  }

  // Tabs

  tablineCur(tab: ChosenTab): void {
    this.turn += 1;
    this.tabIndex = tab.index;
    this.isDb = this.viewKey(tab);
    this.parmobj = tab;
    this.listUrl = '';
    this.paramsPOP = [];
    this.orgdata = null;
    this.emptyRanking();
    void this.tabClickData(tab).catch(console.warn);
    void this.getContions(serverPage(tab.url));
    void nextTick(() => {
      if (this.loadsChart) void this.typeClick(DAY);
    });
  }

  /** Whether a chart is loaded once a tab has been chosen. */
  protected get loadsChart(): boolean {
    return this.view === 'chart';
  }

  protected viewKey(tab: ChosenTab): StatisticsPage['isDb'] {
    return tab.index;
  }

  /** The server is told of a tab with a chart before that is loaded. */
  protected async openChart({ url }: StatisticTab, period: number): Promise<void> {
    const address = withParameter(serverPage(url), `stype=${period}`);
    const load = this.inTurn(() => void this.typeClick(this.types));
    load(await this.ask(address, 'chart.bar', { datas: [] }));
  }

  // The chart

  protected get chartUrl(): string {
    return this.urlDD;
  }

  typeClick(period: number): Promise<void> {
    this.dropFilter();
    this.types = period;
    return this.dataFeath(period);
  }

  protected askPeriod(period: number): Promise<StatisticAnswer> {
    return this.ask(withParameter(this.chartUrl, `stype=${period}`), 'chart.bar');
  }

  /** Loads the chart of a period. */
  dataFeath(period: number): Promise<void> {
    return this.chartLoading.run(() =>
      this.askChart(
        this.askPeriod(period).then(readTable),
        this.inTurn((table) => this.showChart(table, period)),
      ),
    );
  }

  protected showChart(table: StatisticTable, period: number): void {
    const bars = readBars(table, period === WEEK ? this.word('周') : '');
    this.orgdata = table.rows;
    this.unit = table.unit ?? this.unit;
    this.totalNum = totalText(bars.ydata);
    this.dates = table.period;
    this.chartObj = bars;
  }

  // The ranking

  protected emptyRanking(): void {
    this.ranking += 1;
    this.pageIndex = 1;
    this.dataArr = this.topArr = this.downArr = [];
    // There is nothing more to ask for before the first page has come.
    this.objQIta.page = noPages();
  }

  /** One of several rankings under a tab has been chosen. */
  typezu(tab: GroupTab): Promise<void> {
    this.parmobj = tab;
    this.emptyRanking();
    this.orgdata = null;
    this.dropFilter();
    return this.loadRanking(1);
  }

  /** Takes the rankings under a tab, and shows the first. */
  protected openGroups(answer: PageDocument): void {
    this.objQIta.tabZuArr = tabsOf(answer).map((group, place) => ({ ...group, type: place + 1 }));
    const [first] = this.objQIta.tabZuArr;
    if (first) void this.typezu(first);
  }

  protected askGroups(url: string, action: string, datas: Condition[]): Promise<void> {
    return this.listLoading.run(async () => {
      const open = this.inTurn((answer: StatisticAnswer) => this.openGroups(answer as PageDocument));
      open(await this.ask(url, action, { datas, cmdkey: '' }));
    });
  }

  /** Puts the number of a page among the conditions, where it stays. */
  protected setPage(page: number): void {
    const entry = { id: 'pageIndex', val: page };
    const isThere = this.paramsPOP.some(({ id }) => id === entry.id);
    this.paramsPOP = isThere
      ? this.paramsPOP.map((one) => (one.id === entry.id ? entry : one))
      : [...this.paramsPOP, entry];
  }

  /** Loads entries, and adds them to those of the pages before. */
  protected loadEntries(
    page: number,
    url: string,
    action: string,
    read: (table: StatisticTable) => RankingEntry[],
  ): Promise<void> {
    const { ranking, paramsPOP: datas } = this;
    return this.listLoading.run(async () => {
      const answer = this.ask(url, action, { datas }).then((given) => readTable(checkSession(this, given)));
      await this.askList(answer, (table) => {
        if (ranking !== this.ranking) return;
        this.unit = table.unit ?? this.unit;
        this.rowCount = table.rows.length + (page > 1 ? this.rowCount : 0);
        const entries = read(table);
        this.pageIndex = page;
        this.objQIta.page = table.page;
        this.dataArr = page > 1 ? [...this.dataArr, ...entries] : entries;
        [this.topArr, this.downArr] = splitRanking(this.dataArr);
      });
    });
  }

  /** Takes the server page that lists the records behind the entries. */
  protected takeListUrl({ url }: StatisticTable): void {
    this.listUrl = url || this.listUrl;
  }

  async pullupon(): Promise<void> {
    if (!this.isWhole) await this.loadRanking(1);
  }

  pulldownon(): Promise<void> {
    const hasBegun = Boolean(this.objQIta.page?.pagecount);
    return this.loadRanking(hasBegun ? this.pageIndex + 1 : 1);
  }

  /** Opens the records behind an entry. */
  listobjBtn({ tdate1, tdate2 }: RankingEntry): void {
    if (!this.listUrl) return;
    const period = tdate1 === undefined ? '' : parameters(Object.entries({ tdate1, tdate2 }));
    void listPage(this.listUrl, period, this.paramsPOP);
  }

  // Conditions

  /** What is shown next is not narrowed, and the filter sheet begins anew. What is being set there without a filter stays. */
  private dropFilter(): void {
    const isNarrowed = this.paramsPOP.some(({ id }) => id !== 'pageIndex');
    this.paramsPOP = [];
    if (isNarrowed) this.sortData.condition = [...this.sortData.condition];
  }

  conditionChange(map: FilterMap): void {
    this.emptyRanking();
    super.conditionChange(map);
  }

  protected search(): void {
    if (this.view === 'chart') void this.dataFeath(this.types);
    else if (this.view) void this.loadRanking(1);
  }
}
