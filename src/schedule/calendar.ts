/** A calendar in which a day, a week, a month or a year is chosen. It tells its page of every choice. */
import { nextTick } from 'vue';
import { longDay, shortDay } from '@/shell/date-text';
import { store } from '@/shell/native';
import { addDays, type DayCell, firstOfMonth, monthGrid, monthWeeks, type Week } from './calendar-dates';

/** What is chosen in the calendar. */
export type Mode = 'days' | 'weeks' | 'months' | 'years';
export type PeriodKind = 'day' | 'week' | 'month' | 'year';

/** In results months count from 0. */
interface DayResult {
  year: number;
  month: number;
  days: number;
  /** "2024-06-03". */
  name: string;
  dateObj: Date;
}
export type WeekResult = Week & { year: number; month: number };
export interface MonthResult {
  /** From 1, as a text. */
  name: string;
  month: number;
  year: number;
}
export type PeriodResult = DayResult | WeekResult | MonthResult | number;

export interface WeekList {
  list: Week[];
  currWeek: number;
}

/** The events for the page. */
export type CalendarEvents = {
  /** Another period is shown; with a day comes the month that the calendar shows. */
  changedate: [period: PeriodResult, kind: PeriodKind, grid?: DayCell[][]];
  /** A week or a month is marked. */
  changejson: [period: WeekResult | MonthResult, kind: 'week' | 'month'];
  weeklist: [weeks: WeekList];
};

/** A day with a plan: "2024-6-3", and how far the plan is, in the user's language. */
export interface DayMark {
  date1: string;
  status: string;
}

/** What pages call and set of the calendar. */
export type CalendarMethods = Pick<
  Calendar,
  | 'isWeekDay'
  | 'weekInfo'
  | 'monthInfo'
  | 'setYearMonth'
  | 'selectDateTime'
  | 'generateMonth'
  | 'getResult'
  | 'getWeekInfo'
>;

type Emit = <Event extends keyof CalendarEvents>(event: Event, ...args: CalendarEvents[Event]) => void;

const partsOf = (date: Date) => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
});

export const dayResult = (date: Date): DayResult => ({
  year: date.getFullYear(),
  month: date.getMonth(),
  days: date.getDate(),
  name: longDay(date),
  dateObj: date,
});

/** Pages read there what the calendar shows. */
const keep = (kind: PeriodKind | 'days') => store('curType', kind);

export class Calendar {
  mode: Mode = 'days';
  /** A single week is shown of the days. */
  isWeekDay = true;
  /** What is shown lies around this day, and arrows and swipes start from it. */
  reference: Date;
  /** The day in the head of the calendar. */
  shown: ReturnType<typeof partsOf>;
  /** "2024-6-3". */
  selected = '';
  weekInfo: WeekList = { list: [], currWeek: 0 };
  monthInfo = {
    list: Array.from({ length: 12 }, (_, month) => ({ name: String(month + 1), month })),
    currMonth: new Date().getMonth(),
  };
  /** Steps forward less those back. */
  steps = 0;

  constructor(
    private readonly emit: Emit,
    date = new Date(),
  ) {
    this.reference = date;
    this.shown = partsOf(date);
  }

  /** Today is chosen at the start. */
  start(): void {
    this.showToday();
    this.selectDateTime({ date: new Date() });
    keep('days');
  }

  // What pages call

  setYearMonth(date: Date): void {
    this.shown = partsOf(date);
  }

  /** Shows the month of a date. */
  generateMonth(date: Date): void {
    this.reference = date;
  }

  /** Shows the week of a date. */
  getResult(date: Date): void {
    this.reference = date;
  }

  /** Lists the weeks of a date's month. */
  getWeekInfo(date: Date): void {
    this.weekInfo = { list: monthWeeks(date), currWeek: 0 };
    this.emit('weeklist', this.weekInfo);
  }

  selectDateTime({ date, type = 0 }: Pick<DayCell, 'date'> & Partial<DayCell>): void {
    this.selected = shortDay(date);
    if (type) this.move(type);
    this.setYearMonth(date);
    this.emit('changedate', dayResult(date), 'day', monthGrid(this.reference));
    keep('day');
  }

  // What the user does

  private showToday(): void {
    this.reference = new Date();
    this.setYearMonth(this.reference);
  }

  async choose(mode: Mode): Promise<void> {
    this.mode = mode;
    this.isWeekDay = true;
    this.showToday();
    if (mode === 'days') this.selectDateTime({ date: this.reference });
    if (mode === 'weeks') this.showWeeks();
    if (mode === 'years') this.showYear();
    if (mode !== 'months') return;
    // The months have to be there before one of them is marked.
    await nextTick();
    this.showMonth();
  }

  /** Shows the whole month, or the week alone. */
  toggle(): void {
    this.isWeekDay = !this.isWeekDay;
    this.showToday();
    this.selectDateTime({ date: this.reference });
  }

  /** Goes to what comes next, or before. */
  step(way: -1 | 1): void {
    if (this.mode === 'days' && this.isWeekDay) {
      this.steps += way;
      this.reference = addDays(this.reference, way * 7);
    } else {
      this.move(this.mode === 'days' || this.mode === 'weeks' ? way : way * 12);
    }
    this.setYearMonth(this.reference);
    if (this.mode === 'weeks') this.showWeeks();
    if (this.mode === 'months') this.showMonth();
    if (this.mode === 'years') this.showYear();
  }

  private move(months: number): void {
    this.steps += Math.sign(months);
    this.reference = firstOfMonth(this.reference, months);
  }

  pickWeek(place: number): void {
    this.weekInfo.currWeek = place;
    const { year, month } = this.shown;
    this.emit('changejson', { ...this.weekInfo.list[place]!, year, month: month - 1 }, 'week');
    keep('week');
  }

  pickMonth(month: number): void {
    this.monthInfo.currMonth = month;
    this.emit('changejson', this.monthResult(), 'month');
    keep('month');
  }

  private showWeeks(): void {
    this.getWeekInfo(this.reference);
    this.pickWeek(0);
    const { year, month } = this.shown;
    this.emit('changedate', { ...this.weekInfo.list[0]!, year, month: month - 1 }, 'week');
  }

  private showMonth(): void {
    this.pickMonth(new Date().getMonth());
    this.emit('changedate', this.monthResult(), 'month');
  }

  private showYear(): void {
    this.emit('changedate', this.shown.year, 'year');
    keep('year');
  }

  private monthResult(): MonthResult {
    const { list, currMonth } = this.monthInfo;
    return { ...list[currMonth]!, year: this.shown.year };
  }
}
