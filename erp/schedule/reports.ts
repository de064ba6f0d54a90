/** The plans of all employees, as their manager goes through them: by day, week, month and year. */
import type { LayoutField } from '../../src/cards/card.ts';
import type { Field, SourceTable } from '../../src/shell/page-document.ts';
import { answer, form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { pageOf, searched } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import { rowOf, timeOf } from './home.ts';
import { periods, type Plan, planAddress, plansOf, reviewAddress, statusOf } from './plans.ts';

/**
 * Placed by the number of the period. An address without a sort counts as 0 and lists the days.
 */
const captions = ['日计划列表', '周计划列表', '月计划列表', '年计划列表'];

/** Which column is which. The review stands at another place for days, and the client adds a column of its own. */
const columns = ['time', 'name', 'text', 'status', 'reviews', 'url'];
const places = (period: number) =>
  period === periods.day ? { review: 13, length: 20 } : { review: 12, length: 19 };

/**
 * Each name in braces is the id of a column that tableOf writes, so renaming one in columns means
 * changing it here too.
 */
const fields: LayoutField[] = [
  { text: '{@text}' },
  { caption: '执行人员', text: '{@name}' },
  { caption: '计划时间', text: '{@time}' },
  { caption: '完成状态', text: '{@status}' },
  { caption: '领导评定', text: '{@reviews}' },
];

/** The server writes the layout of a card once, and its rows by place. */
function tableOf(request: PageRequest, period: number, plans: Plan[]): SourceTable {
  const { review, length } = places(period);
  // Spreading the array gives the keys 0 to 5, and the review joins them at 13 or 12. Places left
  // without a name get one from their number, such as c6.
  const names = rowOf(length, { ...columns, [review]: 'review' });
  return {
    cols: names.map((id, place) => ({ id: id || `c${place}`, dbtype: 'string' })),
    rows: plans.map((plan) =>
      rowOf(length, {
        0: timeOf(plan),
        1: plan.owner.name,
        2: plan.text.replace(/<[^>]*>/g, ''),
        3: statusOf(plan),
        4: plan.reviews.map(({ text }) => text).join('；') || '暂无',
        5: planAddress(plan),
        [review]: reviewAddress(plan, request.company),
      }),
    ),
    layout: { url: '{@url}', fields },
  };
}

/**
 * The keys are those offered as orderfields in report, and come back in the sort key.
 */
const orders: Record<string, (plan: Plan) => string> = {
  time: ({ start }) => start,
  name: ({ owner }) => owner.name,
};

function found(request: PageRequest, period: number): Plan[] {
  const { company, query } = request;
  // "+name" gives "+" and "name". Without a match both stay open: the column falls back to time
  // and the order to descending, so the newest come first.
  const [, direction, column = 'time'] = /^([+-])(\w+)$/.exec(request.text('__SortKey')) ?? [];
  // A column that can't be sorted by is treated as time.
  const key = orders[column] ?? orders.time!;
  const order = direction === '+' ? 1 : -1;
  // Ids joined by commas. An empty text would split into one empty name that no owner has;
  // dropping it lets an empty choice mean everyone.
  const names = request.text('owner').split(',').filter(Boolean);
  const status = request.text('status');
  // Every condition has to hold, and one left empty lets all plans through. IsMyProcess=1 keeps
  // what waits for the user's review: reviewAddress is empty for his own plans, and the plan must
  // be done and have no review yet.
  const plans = plansOf(company).filter(
    (plan) =>
      plan.period === period &&
      (!names.length || names.includes(String(plan.owner.id))) &&
      (!status || statusOf(plan) === status) &&
      (query.get('IsMyProcess') !== '1' ||
        (reviewAddress(plan, company) && plan.isDone && !plan.reviews.length)),
  );
  return searched(plans, ({ text, owner }) => [text, owner.name], [request.text('searchKey')]).toSorted(
    (one, other) => order * key(one).localeCompare(key(other)),
  );
}

const shown = (kind: string, name: string, title: string, options: { n: string; v: string | number }[]) =>
  field.field(kind, name, title, '', { source: { options } });

/**
 * What is chosen here comes back as owner and status, which found compares with the owner's id and
 * with the words of statusOf.
 */
const conditions = ({ company }: PageRequest): Field[] => {
  // The set holds employee objects, so each owner is offered once however many plans he has.
  const owners = [...new Set(plansOf(company).map(({ owner }) => owner))];
  return [
    shown(
      'checkboxs',
      'owner',
      '执行人员',
      owners.map(({ id, name }) => ({ n: name, v: id })),
    ),
    shown(
      'selectbox',
      'status',
      '完成状态',
      ['已完成', '待完成', '已延误'].map((n) => ({ n, v: n })),
    ),
  ];
};

/**
 * One address gives three answers: the search form, the frame of the list with its sort fields,
 * and the rows.
 */
const report: Page = (request) => {
  const period = Number(request.query.get('sort'));
  const title = captions[period]!;
  // Spelled with a capital I, unlike the __msgid of the plan forms; names in a query are told
  // apart by case.
  if (request.query.get('__msgId') === 'adsearch')
    return form(request, { title: '高级检索', groups: [{ fields: conditions(request) }] });
  // Any command other than refresh gets the frame alone, with no rows in it.
  if (request.command !== 'refresh') {
    const report = {
      title,
      caption: title,
      tools: [{ caption: '高级检索' }],
      orderfields: { time: '计划时间', name: '执行人员', __defaultsortkey: '-time' },
    };
    return answer(request, { model: 'report', action: 'init', report });
  }
  // All matches are needed before the page is cut out, as pageOf works from their number.
  const plans = found(request, period);
  const page = pageOf(plans.length, request.number('pageIndex'));
  // Pages count from 1: with ten rows to a page, the third starts at 20.
  const start = (page.pageindex! - 1) * page.pagesize!;
  const table = { ...tableOf(request, period, plans.slice(start, start + page.pagesize!)), page };
  return answer(request, { model: 'report', source: { type: 'table', table } });
};

export const pages: Pages = { 'sysa/mobilephone/officemanage/plan/list.asp': report };

export const english = {
  日计划列表: 'Plans of days',
  周计划列表: 'Plans of weeks',
  月计划列表: 'Plans of months',
  年计划列表: 'Plans of years',
  周计划: 'Week',
  月计划: 'Month',
  年计划: 'Year',
  全部: 'All',
  待点评: 'To review',
  计划点评: 'Review of the plan',
  请输入评定内容: 'What do you think of it?',
  计划时间: 'Time',
  完成状态: 'Status',
  领导评定: 'Reviews',
  暂无: 'None',
};
