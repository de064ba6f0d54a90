/**
 * The first page of site workers: their tasks, by how far they are, and their reports under a second tab. At its foot lies
 * the way to what concerns the worker himself.
 */
import { watch } from 'vue';
import type { Step } from '@/cards/card-rules';
import { laborStatus } from '@/cards/status-tags';
import { runScript } from '@/frame/reply-steps';
import { loadAnew } from '@/list/list-data';
import { ListPage } from '@/list/list-page';
import { renewTab } from '@/list/list-tabs';
import type { Report, ReportTab } from '@/list/report';
import { plainTables, reportRules } from '@/list/report-cards';
import { endScanSearch, plainQuery, type QueryProfile } from '@/list/report-query';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { MyLabor } from './my-labor';

/** The first number in its text counts the tasks that have the status. */
interface StatusLabel {
  n: string;
  v: number;
}

const STATUS = 'ConstructionStatus';

const laborQuery: QueryProfile = {
  ...plainQuery,
  conditionsIn: (_, { groupIndex, labelValue }: LaborHome) =>
    groupIndex === 0 ? [{ n: STATUS, t: 'selectvalue', v: labelValue }] : [],
};

/** In tables of the older interface, a caption is a text or names a column, but never both. */
const wholeCaption: Step = ({ item, field }) => {
  if (/^(?!\{@\w+\}$).*\{@/.test(field?.caption ?? '')) item.caption = '';
};

/** How long the labels count as new, in ms. */
const FRESH = 2000;

export class LaborHome extends ListPage {
  queryProfile = laborQuery;
  cardRules = { ...reportRules, source: [[{}, wholeCaption] as const, ...plainTables] };
  refreshesForAll = true;
  ownModel = 'bill';
  testStatus = laborStatus;

  /** "home" or "my". */
  activeTabBar = 'home';
  myLabor = new MyLabor();
  labelValue = 2;
  labelList: StatusLabel[] = [
    { n: '未开始', v: 1 },
    { n: '进行中', v: 2 },
    { n: '已完成', v: 3 },
    { n: '全部', v: 0 },
  ];
  /** The labels may be asked for again when they don't fit the list. */
  autoRefresh = true;

  get tabBarList() {
    return [
      { name: 'home', text: t('首页'), icon: 'wap-home-o' },
      { name: 'my', text: t('我的'), icon: 'manager-o' },
    ];
  }

  get filtersInSearch(): boolean {
    return this.sortData.condition.length > 0;
  }

  get rowBase(): string | undefined {
    return this.groupIndex === 1 ? this.groupUrl2 : undefined;
  }

  listen(): void {
    app.addMessageEvent<string>('mes', runScript);
    super.listen();
    watch(
      () => this.labelValue,
      () => {
        endScanSearch(this);
        void loadAnew(this);
      },
    );
    // A report has been handed in. Only a new value is told: one that still stands there would hide the next.
    localStorage.removeItem('refresh');
    window.addEventListener('storage', ({ key, newValue }) => {
      if (key !== 'refresh' || newValue !== 'true') return;
      localStorage.setItem('refresh', 'false');
      this.renew();
    });
    Object.assign(this.$refs, { myLabor: this.myLabor });
    this.myLabor.start();
  }

  pageReady(document: PageDocument): void {
    const report = (document.body.report ?? {}) as Report;
    this.keepTabs(report);
    const { listview } = report;
    if (listview) listview.viewstate ||= windowDocument()?.body.report?.listview?.viewstate;
    const [, status] = report.searchs ?? [];
    const labels = status?.dbname === STATUS ? status.source?.options : undefined;
    if (this.groupIndex === 0 && labels) {
      this.labelList = labels.map(({ n, v }) => ({ n: String(n), v: Number(v) }));
    }
    super.pageReady(document);
  }

  /** The document of a tab describes that tab alone; the others stay as the page came with them. */
  private keepTabs(report: Report): void {
    if (this.groups.length) {
      const name = [report, this.report].some(({ group }) => group?.length) ? 'group' : 'sstabs';
      const own = report[name]?.[this.groupIndex];
      report[name] = this.groups.map((tab, place) => (place === this.groupIndex && own) || tab);
    } else {
      // Each tab may lie in a folder of its own.
      for (const tab of report.sstabs ?? []) if (tab.url) tab.url = window.getvirurl(tab.url);
    }
  }

  async getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    await super.getListData(conditions, number);
    if (!this.autoRefresh) {
      // The labels have just come anew, and with them these rows.
      setTimeout(() => (this.autoRefresh = true), FRESH);
    } else if (!this.countsFit()) {
      this.autoRefresh = false;
      this.renew();
    }
  }

  /** Whether the label counts as many tasks as there are. Of a search or a filter it knows nothing. */
  private countsFit(): boolean {
    if (this.groupIndex !== 0 || this.loadState !== 'there') return true;
    if (this.isScanSearch || this.getSearchKey() || this.filterNotes.length) return true;
    const label = this.labelList.find(({ v }) => v === this.labelValue);
    const [count] = /\d+/.exec(label?.n ?? '') ?? [];
    return count === undefined || Number(count) === Number(this.page.recordcount);
  }

  /** Brings the current tab and the worker's own page up to date. */
  private renew(): void {
    void renewTab(this);
    void this.myLabor.getData();
  }

  listTabChange(tab: ReportTab | undefined, index: number, force = false) {
    return force && index === this.groupIndex ? renewTab(this) : super.listTabChange(tab, index);
  }

  tabBarClickHandler({ name }: { name: string }): void {
    this.activeTabBar = name;
  }
  adSearchClickHandler(): void {
    this.$refs.sortbar?.openCondition();
  }
}
