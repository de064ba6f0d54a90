/** The first view of the schedule home: the calendar, and the user's plans for what is chosen in it. */
import { markRaw, nextTick } from 'vue';
import type { Dialog } from '@/frame/message-dialog';
import { onTap } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { Loading } from '@/own-pages/loading';
import { readService, refuseAnswer } from '@/own-pages/service';
import { checkSession } from '@/own-pages/session';
import { postChange } from '@/shell/consent';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { holdPage } from '@/shell/leaving';
import type { DocumentHeader, PageDocument } from '@/shell/page-document';
import type { RequestOptions } from '@/shell/requests';
import type {
  CalendarMethods,
  DayMark,
  MonthResult,
  PeriodKind,
  PeriodResult,
  WeekList,
  WeekResult,
} from './calendar';
import type { DayCell } from './calendar-dates';
import { ReviewPage } from './review-page';
import { type DayRange, gridRange, periodRange, readPlans, type ShownPlan } from './schedule-home-plans';

/** Where the plans of a period come from: an entry of the page's document. */
export interface PeriodEntry {
  caption: string;
  /** A server page below the host URL. */
  url: string;
}

/** In the order of those entries. */
const kinds: PeriodKind[] = ['day', 'week', 'month', 'year'];

/** After the user has picked a week or a month, the list scrolls there by itself, in ms. */
const SCROLLS = 1000;

interface HomeRefs {
  calendar?: CalendarMethods;
  planList?: HTMLElement;
  dialog?: Dialog;
}

export abstract class CalendarView extends ReviewPage {
  $refs = markRaw<HomeRefs>({});
  /** The host has been asked to log the user out. */
  isNoLogin = false;
  protected periods: PeriodEntry[] = [];

  /** What the calendar has reported last: the entry and the kind of the period, the period, and the month with a day. */
  parmobj: PeriodEntry = { caption: '', url: '' };
  protected kind: PeriodKind = 'day';
  curDateobj?: PeriodResult;
  arryue?: DayCell[][];
  weekObj: WeekList = { list: [], currWeek: 0 };

  /** Nothing while the plans of another period are on their way. */
  orgdata: ShownPlan[] | null = null;
  plansLoading = new Loading();
  startarr: DayMark[] = [];
  /** Where the boxes of weeks or months begin in the list. */
  gTop: { top: number; id: string; idx: number }[] = [];

  private readonly askDots = latest();
  private asked = 0;
  /** The calendar marks what the list has scrolled to. */
  private follows = true;
  private following?: ReturnType<typeof setTimeout>;
  /** The plan that the user is asked about. */
  private doomed?: ShownPlan;

  // Questions to the server

  check<Answer extends { header?: DocumentHeader }>(answer: Answer): Answer {
    return checkSession(this, answer);
  }

  /** Asks for something that the page shows. */
  protected async request<Answer extends object = PageDocument>(
    url: string,
    body: string,
    options?: RequestOptions,
  ): Promise<Answer> {
    return this.check(await readService<Answer>(url, body, { ...options, unguarded: true }));
  }

  /** Opens what a server page answers. */
  open(url: string, body: string): Promise<void> | void {
    return onTap(async () => {
      // The user has been told of a failure by then.
      const question = readService<PageDocument>(url, body).then((given) => this.check(given));
      const answer = await question.catch(console.warn);
      if (answer) await ui.CQVMLPageHandle(answer, url);
    });
  }

  // Plans

  changedate(period: PeriodResult, kind: PeriodKind, grid?: DayCell[][]): void {
    this.arryue = grid;
    this.curDateobj = period;
    this.tablineCur(this.periods[kinds.indexOf(kind)], period, kind);
  }

  tablineCur(entry: PeriodEntry | undefined, period: PeriodResult, kind: PeriodKind): void {
    if (!entry) return;
    this.parmobj = entry;
    this.kind = kind;
    this.orgdata = null;
    this.loadPlans(period);
  }

  /** Loads what the calendar shows. The plans that are there stay until then. */
  protected loadPlans(period = this.curDateobj): void {
    if (period === undefined) return;
    void this.plansLoading.run(() => {
      const plans = this.dataFet(this.parmobj, period, this.kind);
      if (this.kind === 'day' && this.arryue)
        this.datayue(this.parmobj, period, this.kind, this.arryue).catch(console.warn);
      return plans;
    });
  }

  private async askRows({ url }: PeriodEntry, values: object): Promise<unknown[][]> {
    const envelope = plainEnvelope({ pageIndex: 1, ...values }, 'report', 'init', 'refresh');
    const answer = await this.request(`${info.hosturl}/${url}&IsSelf=1`, envelope, { loadingAnim: 0 });
    const table = answer.body?.source?.table;
    return table ? (table.rows ?? []) : refuseAnswer(answer);
  }

  private askDays(entry: PeriodEntry, range: DayRange): Promise<unknown[][]> {
    return this.askRows(entry, { pageSize: 1000, ...range });
  }

  /** A day is also called "days", as the calendar keeps it for all pages when it starts. */
  async dataFet(entry: PeriodEntry, period: PeriodResult, wanted: PeriodKind | 'days'): Promise<void> {
    const kind = wanted === 'days' ? 'day' : wanted;
    const mine = (this.asked += 1);
    const range = periodRange(kind, period);
    const rows = await (kind === 'day' ? this.askDays(entry, range) : this.askRows(entry, range));
    // The user has chosen something else by now.
    if (mine !== this.asked) return;
    this.orgdata = markRaw(readPlans(rows, kind, period, this.weekObj.list));
    await nextTick();
    if (kind === 'week' || kind === 'month') this.measure();
  }

  /** Marks the days that have plans, in the whole month that the calendar shows. */
  datayue(entry: PeriodEntry, _period: PeriodResult, _kind: PeriodKind, grid: DayCell[][]): Promise<void> {
    return this.askDots(this.askDays(entry, gridRange(grid)), (rows) => {
      this.startarr = markRaw(
        rows.map(([time, status]) => ({
          date1: String(time).split(' ')[0]!.split('-').map(Number).join('-'),
          status: String(status),
        })),
      );
    });
  }

  // The list and the calendar follow each other

  weeklist(weeks: WeekList): void {
    this.weekObj = weeks;
  }

  private measure(): void {
    const boxes = Array.from(this.$refs.planList?.children ?? []) as HTMLElement[];
    this.gTop = (this.orgdata ?? []).flatMap(({ place }, at) => {
      const box = boxes[at];
      return place === undefined || !box ? [] : [{ top: box.offsetTop, id: box.id, idx: place }];
    });
    if (this.gTop[0]) this.mark(this.gTop[0].idx);
  }

  private mark(place: number): void {
    const { calendar } = this.$refs;
    if (calendar && this.kind === 'week') calendar.weekInfo.currWeek = place;
    if (calendar && this.kind === 'month') calendar.monthInfo.currMonth = place;
  }

  /** A week or a month has been picked. */
  changejson({ name, month }: WeekResult | MonthResult, kind: 'week' | 'month'): void {
    const place = kind === 'week' ? this.weekObj.list.findIndex((week) => week.name === name) : month;
    const box = this.orgdata && this.gTop.find(({ idx }) => idx === place);
    if (!box) return;
    this.follows = false;
    clearTimeout(this.following);
    this.following = setTimeout(() => (this.follows = true), SCROLLS);
    this.$refs.planList?.scrollTo({ top: box.top, behavior: 'smooth' });
  }

  pageScroll(): void {
    if (!this.follows || (this.kind !== 'week' && this.kind !== 'month')) return;
    const { scrollTop } = this.$refs.planList!;
    const passed = this.gTop.filter(({ top }) => top < scrollTop);
    if (passed.length) this.mark(passed[passed.length - 1]!.idx);
  }

  // What is done with a plan

  editList({ url }: ShownPlan): Promise<void> | void {
    if (url) return this.open(`${info.hosturl}/${url}`, plainEnvelope({}, 'report', 'init'));
    this.doomed = undefined;
    return this.$refs.dialog?.creatDialog({ content: t('当前日程内容不可修改') });
  }

  rcdelBtn(plan: ShownPlan): void {
    this.doomed = plan;
    this.$refs.dialog?.creatDialog({ content: `${t('确定删除当前日程内容吗')}?`, cancelButton: true });
  }

  /** The user agrees to what the dialog says. */
  sure(): Promise<void> | void {
    const { doomed } = this;
    this.doomed = undefined;
    return doomed && onTap(() => holdPage(this.delete(doomed)).catch(console.warn));
  }

  private async delete({ deleteUrl }: ShownPlan): Promise<void> {
    const answer = await postChange(`${info.hosturl}/${deleteUrl}`, plainEnvelope({}, 'bill', 'init'));
    if (answer) this.check(answer);
    this.refuseDataPlan();
  }

  /** Loads anew what is shown. */
  abstract refuseDataPlan(): void;
}
