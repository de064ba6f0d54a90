/** What the user has earned, month by month. */
import { day } from '../company/dates.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

/**
 * Wages are computed and not stored: a request gets its rows built anew from their places, counted
 * back from today. The list page and the page of one month both take them from the same function,
 * so the id in a link finds the same row again. What was paid is worked out from the other amounts
 * in both places, so the total can't drift from its parts.
 */
interface Wage {
  id: number;
  month: string;
  base: number;
  bonus: number;
  overtime: number;
  deducted: number;
}

const MONTHS = 6;

/** The last one first. */
const wages = (): Wage[] =>
  Array.from({ length: MONTHS }, (_, place) => ({
    id: place + 1,
    month: day(-30 * (place + 1)).slice(0, 7),
    base: 8600,
    bonus: 1200 + (place % 3) * 350,
    overtime: (place % 2) * 412.5,
    deducted: 1463.2,
  }));

/**
 * The row at place 1 has a bonus of 1200 + 350 = 1550 and overtime of 412.5, so it pays 8600 +
 * 1550 + 412.5 - 1463.2 = 9099.3.
 */
const paid = ({ base, bonus, overtime, deducted }: Wage) => base + bonus + overtime - deducted;

const folder = 'sysn/view/hrm/';

const wageList = listPage<Wage>({
  title: '我的工资',
  rows: wages,
  search: ({ month }) => [month],
  columns: [
    { dbname: 'month', caption: '工资月份', value: ({ month }) => month },
    { dbname: 'paid', caption: '实发工资', value: paid },
    { dbname: 'base', caption: '基本工资', value: ({ base }) => base },
    { dbname: 'bonus', caption: '绩效奖金', value: ({ bonus }) => bonus },
    { dbname: 'overtime', caption: '加班费', value: ({ overtime }) => overtime },
    { dbname: 'deducted', caption: '扣款', value: ({ deducted }) => deducted },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'HrWageDetail.ashx?ord={@ord}',
});

/**
 * A request that names none of the rows is refused, so the fields below can rely on a wage.
 */
const wageDetail = formPage({
  open(request) {
    const wage = request.named(wages()) ?? refuse('没有该月的工资');
    return recordToRead('工资详情', wage.id, [
      field.text('month', '工资月份', wage.month),
      field.text('name', '姓名', request.company.user.name),
      field.money('paid', '实发工资', paid(wage)),
      field.money('base', '基本工资', wage.base),
      field.money('bonus', '绩效奖金', wage.bonus),
      field.money('overtime', '加班费', wage.overtime),
      field.money('deducted', '扣款', wage.deducted),
    ]);
  },
});

export const pages: Pages = {
  [`${folder}HrWagesList.ashx`]: wageList,
  [`${folder}HrWageDetail.ashx`]: wageDetail,
};

export const entries: Entry[] = [{ title: '我的工资', ico: 'finance', url: `${folder}HrWagesList.ashx` }];

export const english = {
  我的工资: 'My wages',
  工资详情: 'Wages of a month',
  工资月份: 'Month',
  基本工资: 'Basic wages',
  绩效奖金: 'Bonus',
  加班费: 'Overtime',
  扣款: 'Deductions',
  实发工资: 'Paid',
  没有该月的工资: 'There are no wages for this month',
};
