/**
 * Writes a moment in local time, with each part after the year padded to two digits.
 */
const two = (part: number) => String(part).padStart(2, '0');

/** A moment to the second, as "2024-05-07 08:09:10". */
export function timeText(time: Date): string {
  // Months count from 0, so May is 4 and needs the 1 added to become "05".
  const day = [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())];
  return `${day.join('-')} ${[time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':')}`;
}
