/** Days and moments as servers write them. */
const two = (part: number) => String(part).padStart(2, '0');

/** "2024-06-03". */
export const longDay = (date: Date) =>
  [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');

/** "2024-6-3". */
export const shortDay = (date: Date) => [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-');

/** To the second: "2024-06-03 08:09:10". */
export const timeText = (time: Date) =>
  `${longDay(time)} ${[time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':')}`;
