/** The days, weeks and months that a calendar shows. */
import { longDay } from '@/shell/date-text';
import { pageLanguage, t } from '@/shell/language';

/** A day on the screen. */
export interface DayCell {
  /** -1 for a day of the month before the one that is shown, 1 for one of the month after it. */
  type: -1 | 0 | 1;
  date: Date;
  fullYear: number;
  /** From 1. */
  month: number;
  /** Its number; the first of a month may stand there by the month's name. */
  day: number | string;
}

/** A week of a month, from a Monday to a Sunday: "2024-06-03". */
export interface Week {
  name: string;
  start_date: string;
  end_date: string;
}

/** Days, months and years further on, or back. */
export const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

/** The first of a month so many months away. */
export const firstOfMonth = (date: Date, months = 0) =>
  new Date(date.getFullYear(), date.getMonth() + months, 1);

/** The day of a cell: "2024-6-3". */
export const cellDay = ({ fullYear, month, day }: Omit<DayCell, 'date' | 'type'>) =>
  [fullYear, month, typeof day === 'number' ? day : 1].join('-');

const isEnglish = () => pageLanguage() === 'en';

const englishMonths = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ');

/** The name of a month, counted from 0. */
export const monthLabel = (month: number) => (isEnglish() ? englishMonths[month]! : `${month + 1}月`);
export const yearLabel = (year: number | string) => (isEnglish() ? String(year) : `${year}${t('年')}`);

/** A month of a year, written with one digit or two. */
export const monthTitle = (year: number, month: number | string) =>
  isEnglish() ? `${monthLabel(Number(month) - 1)} ${year}` : `${yearLabel(year)}${month}${t('月')}`;

/** From Sunday on. */
export const weekdays = () => Array.from(isEnglish() ? 'SMTWTFS' : '日一二三四五六');

function cellOf(date: Date, type: DayCell['type'], isNamed = true): DayCell {
  const [month, day] = [date.getMonth(), date.getDate()];
  return {
    type,
    date,
    fullYear: date.getFullYear(),
    month: month + 1,
    day: isNamed && day === 1 ? monthLabel(month) : day,
  };
}

const rowFrom = (sunday: Date, cell: (date: Date) => DayCell) =>
  Array.from({ length: 7 }, (_, day) => cell(addDays(sunday, day)));

export const sundayBefore = (date: Date) => addDays(date, -date.getDay());

/** The week of a date, from Sunday on. */
export const weekRow = (date: Date): DayCell[] => rowFrom(sundayBefore(date), (day) => cellOf(day, 0));

/** The month of a date in six weeks, however many it needs. Those behind its last day have numbers alone. */
export function monthGrid(date: Date): DayCell[][] {
  const first = firstOfMonth(date);
  const next = firstOfMonth(date, 1);
  return Array.from({ length: 6 }, (_, week) => {
    const sunday = addDays(sundayBefore(first), week * 7);
    return rowFrom(sunday, (day) => cellOf(day, day < first ? -1 : day < next ? 0 : 1, sunday < next));
  });
}

const weekNames = ['第一周', '第二周', '第三周', '第四周', '第五周'];

/** The weeks of a date's month. That of its first day counts when at least three of its days lie in the month. */
export function monthWeeks(date: Date): Week[] {
  const first = firstOfMonth(date);
  const sinceMonday = (first.getDay() + 6) % 7;
  const start = addDays(first, sinceMonday > 4 ? 7 - sinceMonday : -sinceMonday);
  return weekNames
    .map((name, week) => ({ name, monday: addDays(start, week * 7) }))
    .filter(({ monday }) => monday < firstOfMonth(date, 1))
    .map(({ name, monday }) => ({
      name: t(name),
      start_date: longDay(monday),
      end_date: longDay(addDays(monday, 6)),
    }));
}
