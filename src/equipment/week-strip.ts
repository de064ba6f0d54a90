/** The choice of a day for which vehicles are looked up: from the days of a week, or from the host's calendar. */
import { addDays, sundayBefore } from '@/schedule/calendar-dates';
import { longDay } from '@/shell/date-text';
import { t } from '@/shell/language';

/** The least time between two taps, in ms. */
const PAUSE = 1000;

const dateOf = (day: string) => new Date(`${day.replace(/-/g, '/')} 00:00`);

export interface WeekDay {
  /** "2024-06-03". */
  value: string;
  /** "03". */
  text: string;
}

export class WeekStrip {
  /** The chosen day. */
  today: string;
  /** How often the user has gone on by a week, less how often back. */
  steps = 0;
  private sunday: Date;
  private lastClickTime = 0;

  constructor(
    /** The page's record of the day. */
    private readonly datas: { value: string },
    private readonly tell: () => void,
  ) {
    this.today = datas.value || longDay(new Date());
    this.sunday = sundayBefore(dateOf(this.today));
  }

  /** The shown week, or the one before or after it. */
  week(side = 0): WeekDay[] {
    return Array.from({ length: 7 }, (_, place) => {
      const value = longDay(addDays(this.sunday, side * 7 + place));
      return { value, text: value.slice(-2) };
    });
  }

  /** The month in which most of the shown week lies, from 0. */
  get month(): number {
    return addDays(this.sunday, 3).getMonth();
  }

  turn(way: -1 | 1): void {
    this.sunday = addDays(this.sunday, way * 7);
    this.steps += way;
  }

  selectDate(day: string): void {
    const now = Date.now();
    if (now - this.lastClickTime < PAUSE) return ui.toast(t('正在加载车辆数据，请勿频繁点击查询'));
    this.lastClickTime = now;
    return this.choose(day);
  }

  openDateBox(): void {
    const value = dateOf(this.today).getTime();
    const request = { type: 'yyyy-MM-dd', title: t('选择日期'), value, start: '', end: '' } as const;
    window.nativeDate.selectDate(request, (day) => this.choose(day));
  }

  private choose(day: string): void {
    this.today = this.datas.value = day;
    this.sunday = sundayBefore(dateOf(day));
    this.tell();
  }
}
