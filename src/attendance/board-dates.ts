/** The periods of the attendance board. Each ends today. Its service knows dates in the forms in which they stand here. */
import { longDay, shortDay } from '@/shell/date-text';

/** "2024-06". */
const monthOf = (date: Date) => longDay(date).slice(0, 7);

function mondayOf(today: Date): Date {
  const monday = new Date(today);
  monday.setDate(today.getDate() - ((today.getDay() + 6) % 7));
  return monday;
}

/** Where the current day, week, month and year begin. */
const starts: ((today: Date) => string)[] = [
  shortDay,
  (today) => `${monthOf(mondayOf(today))}-${mondayOf(today).getDate()}`,
  (today) => `${monthOf(today)}-01`,
  (today) => `${today.getFullYear()}-01-01`,
];

export interface DateRange {
  startV: string;
  endV: string;
}

export const rangeOf = (period: number, today = new Date()): DateRange => ({
  startV: starts[period]!(today),
  endV: shortDay(today),
});
