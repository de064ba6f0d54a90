/** The periods of the attendance board. Each ends today. Its service knows dates in the forms in which they stand here. */
const twoDigits = (number: number) => String(number).padStart(2, '0');

/** Without leading zeros. */
export const dateText = (date: Date) => `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;

const monthOf = (date: Date) => `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}`;

function mondayOf(today: Date): Date {
  const monday = new Date(today);
  monday.setDate(today.getDate() - ((today.getDay() + 6) % 7));
  return monday;
}

/** Where the current day, week, month and year begin. */
const starts: ((today: Date) => string)[] = [
  dateText,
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
  endV: dateText(today),
});
