/** A day as forms and lists write it, counted from today. */
export function day(offset: number): string {
  const date = new Date();
  // Local time, which "sv" writes as forms do.
  date.setDate(date.getDate() + offset);
  return date.toLocaleDateString('sv');
}
