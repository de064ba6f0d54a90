/**
 * What the employees plan for days, weeks, months and years. Next month holds 500 plans of the user: the stock is
 * counted, rack by rack.
 */
import type { Company } from '../company/company.ts';
import { day, now } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import type { Employee } from '../company/staff.ts';
import { records } from '../framework/records.ts';

/** The numbers are those of the older server pages. */
export const periods = { day: 0, week: 1, month: 2, year: 3 } as const;
export type Period = (typeof periods)[keyof typeof periods];

export interface Review {
  author: Employee;
  /** "2024-06-07 17:30". */
  time: string;
  text: string;
}

export interface Plan {
  id: number;
  period: Period;
  /** Who carries it out, and who has said so. */
  owner: Employee;
  author: Employee;
  /** "2024-06-07 09:00"; for longer periods the first and the last day, "2024-06-03". */
  start: string;
  end: string;
  /** As markup. */
  text: string;
  /** From 1, neither important nor urgent, over urgent and important, to 4, both. */
  level: 1 | 2 | 3 | 4;
  isDone: boolean;
  /** How far it came, and what the day was like. */
  result: string;
  summary: string;
  customer?: Partner;
  reviews: Review[];
}

/** The oldest first. */
export const plansOf = records(createPlans);

export function statusOf({ isDone, end }: Plan): '已完成' | '待完成' | '已延误' {
  if (isDone) return '已完成';
  return end < now().slice(0, end.length) ? '已延误' : '待完成';
}

/** From the root of the older server pages. */
export const folder = 'mobilephone/officemanage/plan/';

export const planAddress = ({ id }: Plan) => `${folder}content.asp?ord=${id}`;
/** Colleagues review a plan, and its owner may change it. */
export const reviewAddress = ({ id, owner }: Plan, { user }: Company) =>
  owner === user ? '' : `${folder}review.asp?ord=${id}`;
export const deleteAddress = ({ id, owner }: Plan, { user }: Company) =>
  owner === user ? `${folder}delete.asp?ord=${id}` : '';

// The plans to begin with

const dayOf = (year: number, month: number, date: number) =>
  new Date(year, month, date).toLocaleDateString('sv');

/** The first and the last day of the week, month or year that a day lies in, or of one so many later. */
export function spanOf(period: Period, date: string, later = 0): Pick<Plan, 'start' | 'end'> {
  const [year, month, day] = date.split('-').map(Number) as [number, number, number];
  const monday = day - ((new Date(year, month - 1, day).getDay() + 6) % 7) + later * 7;
  const spans = {
    [periods.day]: [dayOf(year, month - 1, day + later), dayOf(year, month - 1, day + later)],
    [periods.week]: [dayOf(year, month - 1, monday), dayOf(year, month - 1, monday + 6)],
    [periods.month]: [dayOf(year, month - 1 + later, 1), dayOf(year, month + later, 0)],
    [periods.year]: [dayOf(year + later, 0, 1), dayOf(year + later, 11, 31)],
  };
  const [start, end] = spans[period] as [string, string];
  return { start, end };
}

const clock = (minutes: number) =>
  [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');

const dayPlans: [start: string, end: string, text: string, level: Plan['level']][] = [
  ['09:00', '09:30', '部门晨会', 2],
  ['09:00', '11:00', '核对本周到货计划，<b>缺料先催</b>', 4],
  ['14:00', '15:30', '与供应商确认下季度价格', 3],
  ['16:30', '17:00', '整理采购合同归档', 1],
  ['10:00', '11:30', '走访新供应商的生产现场', 3],
];
/** With how many there are from before. */
const longerPlans: [period: Period, texts: string[], count: number][] = [
  [
    periods.week,
    ['完成到货核对，跟进三家延期供应商', '比较紧固件报价，确定两家备选', '清理超过60天未到货的订单'],
    8,
  ],
  [periods.month, ['采购成本下降2%', '完成供应商季度评分', '常用物料安全库存重新核定'], 6],
  [periods.year, ['采购成本控制在预算以内，合格供应商增加到50家'], 2],
];

const EMPLOYEES = 4;
const RACK_PLANS = 500;

function createPlans({ buyers, customers, user }: Company): Plan[] {
  const plans: Omit<Plan, 'id'>[] = [];
  const manager = buyers[0]!;
  const add = (plan: Pick<Plan, 'period' | 'owner' | 'start' | 'end' | 'text'> & Partial<Plan>) => {
    const { owner, isDone = false, end } = plan;
    const isReviewed = isDone && owner !== manager && end < day(-3);
    const review = { author: manager, time: `${end.slice(0, 10)} 17:30`, text: '完成得很好' };
    const reviews = isReviewed ? [review] : [];
    plans.push({ author: owner, level: 2, isDone, result: '', summary: '', reviews, ...plan });
  };

  // These have the numbers 1 and 2.
  for (const owner of [user, buyers[1]!]) {
    add({
      period: periods.day,
      owner,
      start: `${day(0)} 13:00`,
      end: `${day(1)} 12:00`,
      text: '参加行业展会，收集新材料样册',
      level: 3,
    });
  }
  for (const [place, owner] of buyers.slice(0, EMPLOYEES).entries()) {
    for (let offset = -21; offset <= 7; offset += 1) {
      const date = day(offset);
      if ([0, 6].includes(new Date(`${date}T00:00`).getDay()) && offset) continue;
      // Today has one of each, so that there is something to see.
      const own = offset ? dayPlans.filter((_, at) => (offset + at + place + 99) % 3 === 0) : dayPlans;
      for (const [at, [start, end, text, level]] of own.entries()) {
        const isDone = offset < 0 ? (offset + at) % 5 !== 0 : !offset && at === 0;
        add({
          period: periods.day,
          owner,
          author: at % 3 ? owner : manager,
          start: `${date} ${start}`,
          end: `${date} ${end}`,
          text,
          level,
          isDone,
          result: isDone ? '已按计划完成' : '',
          summary: isDone ? '进展顺利，资料已放入部门文件夹' : '',
          customer: at % 2 ? customers[at + place] : undefined,
        });
      }
    }
    for (const [period, texts, count] of longerPlans) {
      for (let later = -count; later <= 1; later += 1) {
        const text = texts[(later + place + count) % texts.length]!;
        add({ period, owner, text, isDone: later < -1, ...spanOf(period, day(0), later) });
      }
    }
  }
  const next = spanOf(periods.month, day(0), 1);
  const counted = Array.from({ length: Number(next.end.slice(-2)) }, (_, place) =>
    next.start.replace(/\d+$/, String(place + 1).padStart(2, '0')),
  );
  for (let rack = 0; rack < RACK_PLANS; rack += 1) {
    const date = counted[rack % counted.length]!;
    const start = 8 * 60 + Math.floor(rack / counted.length) * 30;
    add({
      period: periods.day,
      owner: user,
      start: `${date} ${clock(start)}`,
      end: `${date} ${clock(start + 30)}`,
      text: `盘点${String.fromCharCode(65 + (rack % 8))}区${Math.floor(rack / 8) + 1}号货架`,
      level: 1,
    });
  }
  const numbered = plans.map((plan, place): Plan => ({ id: place + 1, ...plan }));
  return numbered.toSorted((one, other) => one.start.localeCompare(other.start));
}
