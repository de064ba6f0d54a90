/**
 * The schedule of the user: his plans by days, weeks, months and years, and by how urgent they are.
 * `/?open=sysa/mobilephone/officemanage/plan/schedule.asp` opens it. Next month has 500 plans.
 */
import { answer } from '../framework/answers.ts';
import { pageOf } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { day } from '../company/dates.ts';
import { deleteAddress, periods, type Plan, planAddress, plansOf, spanOf, statusOf } from './plans.ts';

const folder = 'mobilephone/officemanage/plan/';

const home: Page = (request) =>
  answer(request, {
    model: 'home',
    action: 'init',
    home: {
      groups: [
        {
          fields: [
            {
              source: {
                icoview: ['日', '周', '月', '年'].map((caption, period) => ({
                  caption,
                  url: `${folder}calendar.asp?sort=${period}`,
                })),
              },
            },
          ],
        },
      ],
    },
  });

const ownPlans = ({ company }: PageRequest, period: Plan['period']) =>
  plansOf(company).filter((plan) => plan.owner === company.user && plan.period === period);

/** "2024-06-07 09:00—10:00"; the second day is left out where it is the first. */
export const timeOf = ({ start, end }: Plan) => {
  const isSameDay = end.includes(' ') && start.split(' ')[0] === end.split(' ')[0];
  return `${start}—${isSameDay ? end.split(' ')[1] : end}`;
};

/** The client writes days with one digit or two. */
const dayIn = (request: PageRequest, name: string) =>
  request
    .text(name)
    .split('-')
    .map((part) => part.padStart(2, '0'))
    .join('-');

/** A row whose cells the client knows by their places. */
export const rowOf = (length: number, cells: Record<number, string>) =>
  Array.from({ length }, (_, place) => cells[place] ?? '');

/** The plans that begin between two days, or reach into them. */
const calendar: Page = (request) => {
  const period = Number(request.query.get('sort')) as Plan['period'];
  const [from, to] = [dayIn(request, 'date1_0'), dayIn(request, 'date1_1')];
  const isDay = period === periods.day;
  const rows = ownPlans(request, period)
    .filter(({ start, end }) => start < to && end >= from)
    .map((plan) =>
      isDay
        ? rowOf(16, {
            0: timeOf(plan),
            1: statusOf(plan),
            3: plan.text,
            14: planAddress(plan),
            15: deleteAddress(plan, request.company),
          })
        : rowOf(14, { 0: timeOf(plan), 2: plan.text, 6: statusOf(plan), 13: planAddress(plan) }),
    );
  const page = pageOf(rows.length, 1, request.number('pageSize') || 20);
  const table = { cols: [], rows: rows.slice(0, page.pagesize), page };
  return answer(request, { model: 'plans', source: { type: 'table', table } });
};

const quadrant: Page = (request) => {
  const period = periods[request.text('time') as keyof typeof periods];
  const span = spanOf(period, day(0));
  return ownPlans(request, periods.day)
    .filter(({ level }) => level === request.number('level'))
    .filter(({ start, end }) => start.slice(0, 10) <= span.end && end.slice(0, 10) >= span.start)
    .slice(0, request.number('pageCount'))
    .map((plan) => ({ intro: plan.text, status: statusOf(plan), dates: timeOf(plan) }));
};

export const pages: Pages = {
  [`sysa/${folder}schedule.asp`]: home,
  [`sysa/${folder}calendar.asp`]: calendar,
  'sysn/json/officeManage/plan/ListOfPlan.ashx': quadrant,
};

export const entries: Entry[] = [{ title: '日程管理', ico: 'schedule', url: `sysa/${folder}schedule.asp` }];

export const english = {
  日程管理: 'Schedule',
  日: 'Day',
  周: 'Week',
  月: 'Month',
  年: 'Year',
  上一个: 'Before',
  下一个: 'Next',
  四象限: 'Priorities',
  列表: 'Reports',
  今天: 'Today',
  本周: 'This week',
  本月: 'This month',
  日报: 'Days',
  周报: 'Weeks',
  月报: 'Months',
  年报: 'Years',
  按视图: 'View',
  按时间: 'Time',
  第一周: 'Week 1',
  第二周: 'Week 2',
  第三周: 'Week 3',
  第四周: 'Week 4',
  第五周: 'Week 5',
  待完成: 'To do',
  已完成: 'Done',
  本周目标: 'Goal of the week',
  本月目标: 'Goal of the month',
  本年目标: 'Goal of the year',
  今天没有任务: 'Nothing planned',
  '放松心情，愉快的一天～': 'Have a nice day',
  当前日程内容不可修改: "This plan can't be changed",
  确定删除当前日程内容吗: 'Delete this plan',
  暂无内容: 'Nothing here',
};
