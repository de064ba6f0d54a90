/** Dates as the pages of plans write them. */
import { t } from '@/shell/language';

const weekdays = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'];

/** Chrome reads dates with hyphens alone as those of another time zone. */
const dateOf = (text: string) => new Date(text.replace(/-/g, '/'));

export const getWeekTime = (date: string): string => {
  const weekday = weekdays[dateOf(date).getDay()];
  return weekday ? t(weekday) : '';
};

/** How long it is from one time to another, in days, hours and minutes. */
export function getDiffTime(later: string, earlier: string): string {
  const minutes = Math.trunc((dateOf(later).getTime() - dateOf(earlier).getTime()) / 60_000);
  if (Number.isNaN(minutes)) return '';
  // Adding 0 makes 0 of -0.
  const parts = [minutes / 1440, (minutes / 60) % 24, minutes % 60].map((part) => Math.trunc(part) + 0);
  return parts.map((part, place) => `${part}${t(['天', '小时', '分'][place]!)}`).join('');
}

/** The week of a month that a day lies in. Weeks begin on Monday; a month that begins on a Sunday has a week 0. */
function getMonthWeek(year: number, month: number, day: number) {
  const date = new Date(year, month - 1, day);
  const weekday = date.getDay() || 7;
  return {
    getYear: date.getFullYear(),
    getMonth: date.getMonth() + 1,
    getWeek: Math.ceil((date.getDate() + 6 - weekday) / 7),
  };
}

/** The week, month or year of a plan in words; the title of its page says which of them it is. */
export function periodLine(title: string, date: string): string {
  const [year = '', month = '', day = ''] = date.split(' ')[0]!.split(/[-/]/);
  if (!year) return '';
  if (title === t('年计划详情')) return `${year}${t('年')}`;
  if (title === t('月计划详情')) return `${year}${t('年')} ${month}${t('月')}`;
  if (title !== t('周计划详情')) return '';

  const [y, m, d] = [Number(year), Number(month), Number(day)];
  const weekday = new Date(y, m - 1, d).getDay();
  const [monday, friday] = [1, 5].map((wanted) => {
    const date = new Date(y, m - 1, d + wanted - weekday);
    return `${date.getMonth() + 1}.${date.getDate()}`;
  });
  const { getYear, getMonth, getWeek } = getMonthWeek(y, m, d);
  return `${getYear}${t('年')} ${getMonth}${t('月')} ${t('第')}${getWeek}${t('周')}（${monday}-${friday}）`;
}
