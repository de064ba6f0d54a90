/** A day as forms and lists write it, counted from today. */
export function day(offset: number): string {
  const date = new Date();
  // Local time, which "sv" writes as forms do.
  date.setDate(date.getDate() + offset);
  return date.toLocaleDateString('sv');
}

/** This month, as titles name it. */
export const month = () => `${Number(day(0).slice(5, 7))}月`;

/** This minute. */
export const now = () => new Date().toLocaleString('sv').slice(0, 16);

/** How many days there are until a date; less than 0 when it has passed. */
export const daysUntil = (date: string): number =>
  Math.round((Date.parse(date) - Date.parse(day(0))) / 86_400_000);
