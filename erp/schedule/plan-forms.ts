/**
 * Writing a plan: `/?open=sysa/mobilephone/officemanage/plan/add.asp` is the form for a day, `add_week_month.asp?sort=1`
 * beside it that for a week; 2 is a month, 3 a year.
 */
import type { Field } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { Employee } from '../company/staff.ts';
import { type Form, form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { older } from '../finance/older-forms.ts';
import type { Entry } from '../home/home.ts';
import { folder, type Period, periods, type Plan, plansOf, spanOf } from './plans.ts';

/**
 * The command the submit button posts; planForm writes it into the button's address and compares
 * request.command with it, so both sides share this one text.
 */
const SAVE = '__sys_dosave';
/**
 * Placed by the number of the period, 0 to 3, as in periods. Any other number finds no name, on
 * which planForm refuses to show a form.
 */
const names = ['日', '周', '月', '年'];
/**
 * In the order of a plan's level, 1 to 4, so the first stands for level 1. Another order would
 * give stored plans a different meaning.
 */
export const levels = ['不重要不紧急', '不重要紧急', '重要不紧急', '重要且紧急'];

/** The plan in the address of the page, if the user may change it. */
export function ownPlan(request: PageRequest): Plan {
  // Without a plan the request has to end here, since the next line reads its owner.
  const plan = request.named(plansOf(request.company)) ?? refuse('该计划已被删除');
  // Compares the employee objects themselves, not their ids. An owner stored as a copy would be
  // refused his own plan.
  return plan.owner === request.company.user ? plan : refuse('只能修改自己的计划');
}

/** New plans are numbered from 1001. */
const newPlan = ({ company }: PageRequest, period: Period): Plan => ({
  id: Math.max(1000, ...plansOf(company).map(({ id }) => id)) + 1,
  period,
  owner: company.user,
  author: company.user,
  start: '',
  end: '',
  text: '',
  level: 3,
  isDone: false,
  result: '',
  summary: '',
  reviews: [],
});

/** Takes what was entered; a new plan goes where its time puts it. */
function keep({ company }: PageRequest, plan: Plan, entered: Partial<Plan>) {
  // Works on the very list that plansOf hands out: both the push and the sort change it in place.
  const plans = plansOf(company);
  // Overwrites only what the form asks for. A week plan therefore keeps its level and reviews, as
  // longerForm returns neither.
  Object.assign(plan, entered);
  // A new plan joins the list only when it is saved, so a form that is opened and left leaves
  // nothing behind.
  if (!plans.includes(plan)) plans.push(plan);
  // The times are padded with zeros, so their order as text is that of time. Sorting is needed
  // after a change too, as the start may have moved.
  plans.sort((one, other) => one.start.localeCompare(other.start));
}

/** The form of a plan, which posts to its own page. */
function planForm(
  periodIn: (request: PageRequest) => Period,
  fields: (request: PageRequest, plan: Plan, isNew: boolean) => Field[],
  entered: (request: PageRequest, period: Period) => Partial<Plan>,
  more: Omit<Form, 'title' | 'groups'>,
): Page {
  // Serves both the showing and the saving: the submit button comes back to this function with
  // SAVE as the command.
  return (request) => {
    const isNew = !request.query.has('ord');
    // Runs again on saving, so the owner is checked a second time and a new plan gets its number
    // only then.
    const plan = isNew ? newPlan(request, periodIn(request)) : ownPlan(request);
    if (request.command === SAVE) {
      // Comes before keep, so that a refused form leaves the plan as it was.
      if (!request.text('intro')) refuse('请填写计划内容');
      // The entered values are worked out before keep starts; a refusal over a date therefore
      // changes nothing either.
      keep(request, plan, entered(request, plan.period));
      return message(request, '保存成功', { target: 'close' });
    }
    const title = `${names[plan.period] ?? refuse('该页面不存在')}计划${isNew ? '添加' : '修改'}`;
    const address = request.path.replace('sysa/', '');
    // Carries the sort or the ord along, so that the post takes the same branch as the showing
    // did: sort=1 makes a new week plan again, ord=1001 finds that plan again.
    const url = `${address}?${isNew ? `sort=${plan.period}` : `ord=${plan.id}`}&__msgid=${SAVE}`;
    const groups = [field.group('base', '', fields(request, plan, isNew))];
    return older(form(request, { ...more, title, tools: [{ title: '提交', url }], groups }));
  };
}

/** The user's colleagues, if he leads them. */
const team = ({ user, buyers }: PageRequest['company']): Employee[] => (buyers[0] === user ? buyers : [user]);

const minute = { typejson: JSON.stringify({ dateui: 'dateMinute' }) };
/**
 * The values match Number(plan.isDone) when the form is shown, and the comparison with 1 when it
 * is saved.
 */
const ends = [
  { n: '已完成', v: 1 },
  { n: '未完成', v: 0 },
];

/**
 * A new plan isn't asked how it went: these three fields appear only on a change.
 */
const dayForm = planForm(
  () => periods.day,
  ({ company }, plan, isNew) => [
    field.formatted('intro', '计划内容', plan.text),
    field.select(
      'cateid',
      '执行人员',
      plan.owner.id,
      field.options(team(company).map(({ id, name }) => ({ id, title: name }))),
    ),
    field.date('date1', '开始时间', plan.start || `${day(0)} 09:00`, minute),
    field.date('date2', '截止时间', plan.end || `${day(0)} 10:00`, minute),
    field.select('level', '重要级别', plan.level, field.choices(levels)),
    ...(isNew
      ? []
      : [
          field.select('complete', '完成情况', Number(plan.isDone), ends),
          field.lines('result', '完成说明', plan.result),
          field.lines('summary', '当天总结', plan.summary),
        ]),
  ],
  (request) => {
    const [start, end] = [request.text('date1'), request.text('date2')];
    // Times compare as text. An empty end sorts before any start, so it is refused as well; equal
    // times pass.
    if (!start || start > end) refuse('开始时间不能晚于截止时间');
    // The chosen employee comes back as his id behind two bars, and is looked up in the team
    // again. A leader who hands a plan to a colleague can't change it afterwards, as ownPlan goes
    // by the owner.
    return {
      start,
      end,
      text: request.text('intro'),
      owner: team(request.company).find(({ id }) => `||${id}` === request.text('cateid')),
      level: request.number('level') as Plan['level'],
      isDone: request.number('complete') === 1,
      result: request.text('result'),
      summary: request.text('summary'),
    };
  },
  { id: 'sysa_mobilephoneofficemanageplanadd_bill', uitype: 'bill.plan.add' },
);

/**
 * One form for three periods. Any day in the span will do: for a week, 2024-06-05 is stored as
 * 2024-06-03 to 2024-06-09. On a change the first day is offered, which leads to the same span.
 */
const longerForm = planForm(
  ({ query }) => Number(query.get('sort')) as Period,
  (_, plan) => [
    field.date('date1', `${names[plan.period]}计划日期`, plan.start || day(0)),
    field.lines('intro', '计划内容', plan.text),
    field.select('complete', '完成情况', Number(plan.isDone), ends),
  ],
  (request, period) => ({
    ...spanOf(period, request.text('date1') || refuse('请选择日期')),
    text: request.text('intro'),
    isDone: request.number('complete') === 1,
  }),
  { id: 'sysa_mobilephoneofficemanageplanadd_week_month_bill', uitype: 'bill.plan.add_week_month' },
);

const root = `sysa/${folder}`;

export const pages: Pages = {
  [`${root}add.asp`]: dayForm,
  [`${root}add_week_month.asp`]: longerForm,
};

export const entries: Entry[] = [
  { title: '日计划添加', ico: 'draft', url: `${root}add.asp` },
  { title: '周计划添加', ico: 'task', url: `${root}add_week_month.asp?sort=1` },
  { title: '月计划添加', ico: 'project', url: `${root}add_week_month.asp?sort=2` },
  { title: '年计划添加', ico: 'analysis', url: `${root}add_week_month.asp?sort=3` },
];

/**
 * The titles that planForm puts together stand here whole, for each period with both endings.
 */
export const english = {
  日计划: 'Day plan',
  日计划添加: 'New day plan',
  周计划添加: 'New week plan',
  月计划添加: 'New month plan',
  年计划添加: 'New year plan',
  日计划修改: 'Change day plan',
  周计划修改: 'Change week plan',
  月计划修改: 'Change month plan',
  年计划修改: 'Change year plan',
  周计划日期: 'Day of the week',
  月计划日期: 'Day of the month',
  年计划日期: 'Day of the year',
  计划内容: 'Plan',
  执行人员: 'Assignee',
  截止时间: 'End',
  重要级别: 'Importance',
  完成情况: 'How far it came',
  完成说明: 'Note on it',
  当天总结: 'Summary of the day',
  不重要不紧急: 'Neither important nor urgent',
  不重要紧急: 'Urgent, not important',
  重要不紧急: 'Important, not urgent',
  重要且紧急: 'Important and urgent',
  未完成: 'Not completed',
  提交: 'Submit',
  请填写计划内容: 'Say what is planned',
  开始时间不能晚于截止时间: 'It has to begin before it ends',
};
