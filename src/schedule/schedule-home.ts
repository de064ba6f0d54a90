/** The page on which every employee's day begins: plans by the calendar, by urgency, and as reports. */
import { loadLate } from '@/fields/late-scripts';
import { plainEnvelope } from '@/frame/plain-envelope';
import type { TopBarRecord } from '@/frame/top-bar';
import type { SearchAnswer } from '@/list/search-bar';
import { Loading } from '@/own-pages/loading';
import { refuseAnswer } from '@/own-pages/service';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { leavePage } from '@/shell/leaving';
import { stored } from '@/shell/native';
import type { Field, PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import { windowDocument } from '@/shell/surface';
import { dayResult } from './calendar';
import type { PlanReports } from './plan-reports';
import type { PeriodEntry } from './schedule-home-calendar';
import { QuadrantView } from './schedule-home-quadrants';
import {
  type Choice,
  storeChoice,
  storedChoice,
  type TimeEntry,
  type ViewEntry,
  viewEntries,
} from './schedule-home-views';

const folder = 'mobilephone/officemanage/plan/';
const longer = (sort: number) => `${folder}add_week_month.asp?sort=${sort}`;

/** The forms for new plans, by the period in the calendar and by the report. */
const forms: Record<string, string> = {
  day: `${folder}add.asp`,
  week: longer(1),
  month: longer(2),
  year: longer(3),
  rb: `${folder}add.asp`,
  zb: longer(1),
  yb: longer(2),
  nb: longer(3),
};

export class ScheduleHome extends QuadrantView {
  topbar: TopBarRecord = { topbarTitle: '', tools: [], needConfirm: true };
  /** The host is ready. */
  isReady = false;
  views: ViewEntry[] = [];
  /** What is shown. */
  choice: Choice = { view: { id: 'rc', name: '', list: [] } };
  /** The view whose times the menu lists. */
  curObj?: ViewEntry;
  /** The menu is open. */
  isDilog = false;
  /** There once a report has come. */
  reports?: PlanReports;
  reportLoading = new Loading();
  private readonly askReport = latest();

  onPageLoad(): void {
    const home = windowDocument()?.body.home as { groups?: { fields: Field[] }[] } | undefined;
    const entries = home?.groups?.[0]?.fields[0]?.source?.icoview;
    this.periods = (entries as PeriodEntry[] | null | undefined) ?? [];
    if (!this.periods.length) ui.toast(t('访问不太顺畅，请稍后再试'));
    this.listen();
    this.views = viewEntries();
    this.topbar.topbarTitle = t('日程');
    this.showStored();
    if (!stored('viewCurObj')) storeChoice(this.choice);
    this.isReady = true;
    if (this.time) void this.paramData(this.time);
  }

  private listen(): void {
    app.addMessageEvent<SearchAnswer | null>('onSearchkeyChange', (answer) => {
      void this.reports?.search(answer?.keywords ?? '');
    });
    renewOn('onRefreshMessage', () => this.reports?.renew());
    renewOn('refreshPlan', () => this.refuseDataPlan());
  }

  private showStored(): void {
    this.choice = storedChoice(this.views);
    this.curObj = this.choice.view;
  }

  protected get time(): TimeEntry | undefined {
    return this.choice.time;
  }
  /** What the menu marks: the view that was tapped last, and what is shown. */
  get curent(): string {
    return this.curObj?.id ?? 'rc';
  }
  get subcur(): string {
    return this.time?.id ?? '';
  }

  backGo(): void {
    void leavePage();
  }

  // The menu

  rightbtn(): void {
    this.isDilog = !this.isDilog;
  }

  /** A view has been tapped. Only the calendar has no times to choose from. */
  overType(view: ViewEntry): void {
    this.curObj = view;
    if (!view.list.length) this.show({ view });
  }

  suboverType(time: TimeEntry): void {
    this.reports?.begin();
    this.show({ view: this.curObj!, time });
  }

  private show(choice: Choice): void {
    this.choice = choice;
    storeChoice(choice);
    this.topbar.topbarTitle = t('日程');
    this.isDilog = false;
    if (choice.time) void this.paramData(choice.time);
    else this.showToday();
  }

  /** The calendar goes back to today, and stays with days, weeks, months or years. */
  private showToday(): void {
    const { calendar } = this.$refs;
    const today = new Date();
    if (!calendar) return;
    calendar.setYearMonth(today);
    calendar.getResult(today);
    if (this.kind === 'week') calendar.getWeekInfo(today);
    if (this.kind !== 'day') return this.changedate(dayResult(today), this.kind);
    calendar.isWeekDay = true;
    calendar.selectDateTime({ date: today });
  }

  /** Loads what a time of a view stands for. */
  async paramData(time: TimeEntry): Promise<void> {
    this.topbar.topbarTitle = t('日程');
    if (time.parents === 'sxx') this.siData(time);
    else await this.reportLoading.run(() => this.loadReport(time));
  }

  private loadReport(time: TimeEntry): Promise<void> {
    const url = `${info.hosturl}/${time.url}`;
    const question = this.request(url, plainEnvelope({ ClientHostUrl: `${info.hosturl}/` }, 'home'));
    return this.askReport(question, (answer) => this.pageListData(answer, url, time));
  }

  async pageListData(answer: PageDocument, url: string, time: TimeEntry): Promise<void> {
    const { report } = answer.body ?? {};
    if (!report) refuseAnswer(answer);
    const { PlanReports } = await loadLate(() => import('./plan-reports'));
    // The user may have gone on meanwhile.
    if (time.id !== this.subcur) return;
    this.reports ??= new PlanReports(this);
    this.topbar.topbarTitle = report.caption ?? '';
    document.title = report.caption || report.title || '';
    await this.reports.pageListData(answer, url, time);
  }

  // What the user does

  addRC(): Promise<void> | void {
    return this.open(
      `${info.hosturl}/${forms[this.subcur || this.kind]}`,
      plainEnvelope({ ClientHostUrl: `${info.hosturl}/` }, 'home'),
    );
  }

  refuseDataPlan(): void {
    this.showStored();
    if (this.time) void this.paramData(this.time);
    else this.loadPlans();
  }

  protected get reviewAddress(): string {
    return `${this.delObj.url}&__msgid=__sys_dosave`;
  }

  /** The form is still on its way, or hasn't come: it is asked for once more. */
  protected override reviewIsMissing(): void {
    this.suffix = t('数据正在加载中，亲稍后~');
    void this.btnDialog(this.delObj);
  }

  protected isReviewSaved(answer: PageDocument): boolean {
    return Boolean(this.check(answer));
  }
}
