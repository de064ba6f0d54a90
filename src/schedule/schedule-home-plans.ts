/** The plans under the calendar: for which days they are asked, and what the rows of the answer say. */
import { longDay, shortDay } from '@/shell/date-text';
import { t } from '@/shell/language';
import type { PeriodKind, PeriodResult, WeekList } from './calendar';
import { addDays, cellDay, type DayCell, monthTitle, yearLabel } from './calendar-dates';
import { planStatus, type PlanStatus } from './plan-status';

/** A plan in the list. */
export interface ShownPlan {
  /** What it says of its time, or of its period. */
  label: string;
  /** What stands over it; nothing when it begins with the one before. */
  head: string;
  /** What the card is called. */
  title: string;
  text: string;
  /** A plan without one is only an entry in the course of the day. */
  status?: PlanStatus;
  /** Where it opens, and where it is deleted, below the host URL. */
  url: string;
  deleteUrl: string;
  /** The place of its week or month in the calendar. */
  place?: number;
}

/** The first day, and the one after the last. */
export interface DayRange {
  date1_0: string;
  date1_1: string;
}

const range = (from: Date, to: Date, write = shortDay): DayRange => ({
  date1_0: write(from),
  date1_1: write(to),
});

/** The days for which plans are asked: for weeks those of the whole month, for months those of the year. */
export function periodRange(kind: PeriodKind, period: PeriodResult): DayRange {
  const { year, month = 0, days = 1, name = '' } = partsOf(period);
  if (kind === 'day') return { date1_0: name, date1_1: shortDay(new Date(year, month, days + 1)) };
  if (kind === 'week') return range(new Date(year, month, 1), new Date(year, month + 1, 1));
  return range(new Date(year, 0, 1), new Date(year + 1, 0, 1), kind === 'year' ? longDay : shortDay);
}

const partsOf = (period: PeriodResult): { year: number; month?: number; days?: number; name?: string } =>
  typeof period === 'number' ? { year: period } : period;

/** The days that the calendar shows of a month. */
export function gridRange(grid: DayCell[][]): DayRange {
  const cells = grid.flat();
  const [year, month, day] = cellDay(cells[cells.length - 1]!)
    .split('-')
    .map(Number) as [number, number, number];
  return { date1_0: cellDay(cells[0]!), date1_1: shortDay(addDays(new Date(year, month - 1, day), 1)) };
}

/** The server tells the columns apart by their places. */
const columns = {
  day: { status: 1, text: 3, url: 14, deleteUrl: 15 },
  other: { status: 6, text: 2, url: 13, deleteUrl: -1 },
};

const titles: Partial<Record<PeriodKind, string>> = {
  week: '本周目标',
  month: '本月目标',
  year: '本年目标',
};

const textAt = (row: readonly unknown[], place: number) => String(row[place] ?? '');

/** Cuts "2024-06-03 09:00—2024-06-03 10:00" and the like. */
const startOf = (time: string) => time.split('—')[0]!;

/** What the rows say of a day, or of another period. */
export function readPlans(
  rows: readonly (readonly unknown[])[],
  kind: PeriodKind,
  period: PeriodResult,
  weeks: WeekList['list'],
): ShownPlan[] {
  const places = columns[kind === 'day' ? 'day' : 'other'];
  let before = '';
  return rows.map((row) => {
    const { label, place } = labels[kind](textAt(row, 0), partsOf(period), weeks);
    const head = kind === 'day' ? startOf(label).split(' ').pop()! : label;
    const title = titles[kind];
    const isSame = !title && head === before;
    before = head;
    return {
      label,
      head: isSame ? '' : head,
      title: title ? t(title) : label,
      text: textAt(row, places.text),
      status: planStatus(textAt(row, places.status)),
      url: textAt(row, places.url),
      deleteUrl: textAt(row, places.deleteUrl),
      place,
    };
  });
}

type Label = (
  time: string,
  period: ReturnType<typeof partsOf>,
  weeks: WeekList['list'],
) => Pick<ShownPlan, 'label' | 'place'>;

const labels: Record<PeriodKind, Label> = {
  /** A plan within one day needs no date. */
  day(time) {
    const [, hours, more] = time.split(' ');
    return { label: hours && more === undefined ? hours : time };
  },
  week(time, { year, month = 0 }, weeks) {
    const place = weeks.findIndex(({ start_date }) => start_date === startOf(time));
    const week = weeks[place];
    if (!week) return { label: time };
    const days = [week.start_date, week.end_date].map((date) => date.slice(5).replace('-', '.'));
    return { label: `${monthTitle(year, month + 1)} ${week.name} (${days.join('-')})`, place };
  },
  month(time, { year }) {
    const [, month = ''] = time.split('-');
    return { label: monthTitle(year, month), place: Number(month) - 1 };
  },
  year: (time) => ({ label: yearLabel(time.split('-')[0]!) }),
};
