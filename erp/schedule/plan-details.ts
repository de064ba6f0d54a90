/** Plans to read, with the commands that their owner has for them, and the reviews of his superior. */
import type { Field, Group, ToolButton } from '../../src/shell/page-document.ts';
import { now } from '../company/dates.ts';
import { older } from '../finance/older-forms.ts';
import { form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { levels, ownPlan } from './plan-forms.ts';
import {
  deleteAddress,
  folder,
  periods,
  type Plan,
  plansOf,
  type Review,
  reviewAddress,
  statusOf,
} from './plans.ts';

const planIn = (request: PageRequest): Plan =>
  request.named(plansOf(request.company)) ?? refuse('该计划已被删除');

/** A line to read: the client knows some by their captions. */
const line = (id: string, caption: string, text: string): Field => ({ id, caption, text, visible: true });

const group = (caption: string, ...fields: Field[]): Group => ({ caption, visible: true, fields });

/** A table with one row. */
const table = (id: string, url: string, row?: (string | number)[]): Field => ({
  id,
  source: {
    type: 'table',
    table: { cols: [{ id: 'ord' }, { id: 'title' }], rows: row ? [row] : [], layout: { url, fields: [] } },
  },
});

const reviewLines = ({ author, time, text }: Review): Field[] => [
  line('intro', '评定内容', text),
  line('date', '评定时间', time),
  line('name', '评定人', author.name),
  line('post', '职务', author.post),
];

function dayGroups(plan: Plan): Group[] {
  const { customer } = plan;
  const address = '../sysn/view/sales/customer/CustomerContent.ashx?ord={@ord}';
  return [
    group(
      '基本信息',
      line('author', '指派人员', plan.author.name),
      line('owner', '执行人员', plan.owner.name),
      line('date1', '开始时间', plan.start),
      line('date2', '截止时间', plan.end),
      line('level', '重要级别', levels[plan.level - 1]!),
      line('post', '职务', plan.owner.post),
      line('status', '完成状态', statusOf(plan)),
    ),
    group('计划内容', line('intro', '计划内容', plan.text)),
    group('完成情况', table('result', '', plan.result ? [plan.result] : undefined)),
    group('当天总结', line('summary', '当天总结', plan.summary)),
    ...(customer ? [group('关联客户', table('customer', address, [customer.id, customer.title]))] : []),
    ...(plan.reviews.length ? [group('领导评定', ...plan.reviews.flatMap(reviewLines))] : []),
  ];
}

/** Reviews as rows: who, when, and what. */
const reviewTable = ({ reviews }: Plan): Field => ({
  id: 'reviews',
  type: 'listview',
  source: {
    type: 'table',
    table: {
      cols: ['name', 'date', 'intro'].map((id) => ({ id })),
      rows: reviews.map(({ author, time, text }) => [author.name, time, text]),
      layout: {
        fields: [{ text: '{@name}' }, { text: '{@date}' }, { caption: '评定内容', text: '{@intro}' }],
      },
    },
  },
});

const longerGroups = (plan: Plan): Group[] => [
  group(
    '基本信息',
    line('date1', '开始日期', plan.start),
    line('date2', '截止日期', plan.end),
    line('owner', '执行人员', plan.owner.name),
    line('status', '完成状态', statusOf(plan)),
  ),
  group('计划内容', { ...line('intro', '', plan.text), type: 'webbox' }),
  ...(plan.reviews.length ? [group('领导评定', reviewTable(plan))] : []),
];

const titles = ['日计划详情', '周计划详情', '月计划详情', '年计划详情'];

const details: Page = (request) => {
  const plan = planIn(request);
  const isDay = plan.period === periods.day;
  const edit = `${folder}${isDay ? 'add' : 'add_week_month'}.asp?ord=${plan.id}`;
  const review = reviewAddress(plan, request.company);
  const tools: ToolButton[] = review
    ? [{ caption: '点评', url: review }]
    : [
        { caption: '修改', url: edit },
        { caption: '删除', url: deleteAddress(plan, request.company), remark: '确定要删除该计划吗？' },
      ];
  return older(
    form(request, {
      id: `sysa_mobilephoneofficemanageplan${isDay ? 'add' : 'add_week_month'}_bill`,
      uitype: 'bill.plan.content',
      title: titles[plan.period]!,
      tools,
      groups: isDay ? dayGroups(plan) : longerGroups(plan),
    }),
  );
};

const deletion: Page = (request) => {
  const plan = ownPlan(request);
  const plans = plansOf(request.company);
  plans.splice(plans.indexOf(plan), 1);
  return message(request, '删除成功', { target: 'close' });
};

const templates = ['完成得很好', '请补充数据', '下次提前沟通'];

const review: Page = (request) => {
  const plan = planIn(request);
  const { company, command } = request;
  const address = reviewAddress(plan, company) || refuse('不能点评自己的计划');
  if (command === '__sys_dosave') {
    const text = request.text('intro') || refuse('请填写点评内容');
    plan.reviews.unshift({ author: company.user, time: now(), text });
    return message(request, '保存成功', { wait: 200 });
  }
  return older(
    form(request, {
      title: '计划点评',
      tools: [{ title: '保存', url: `${address}&__msgid=__sys_dosave` }],
      groups: [
        field.group('review', '', [
          field.lines('intro', '点评内容', '', { source: { options: field.choices(templates) } }),
        ]),
      ],
    }),
  );
};

export const pages: Pages = {
  [`sysa/${folder}content.asp`]: details,
  [`sysa/${folder}delete.asp`]: deletion,
  [`sysa/${folder}review.asp`]: review,
};

export const english = {
  日计划详情: 'Day plan details',
  周计划详情: 'Week plan details',
  月计划详情: 'Month plan details',
  年计划详情: 'Year plan details',
  指派人员: 'Assigned by',
  完成状态: 'Status',
  待完成: 'To do',
  已延误: 'Delayed',
  截止日期: 'Ends on',
  关联客户: 'Customer',
  领导评定: 'Reviews',
  评定内容: 'Review',
  评定时间: 'Reviewed on',
  评定人: 'Reviewed by',
  推荐模版: 'Templates',
  请输入内容: 'Write something',
  内容不能为空: 'There is nothing written',
  保存失败: 'It could not be saved',
  '确定要删除该计划吗？': 'Delete this plan?',
  分: 'min',
  周日: 'Sun',
  周一: 'Mon',
  周二: 'Tue',
  周三: 'Wed',
  周四: 'Thu',
  周五: 'Fri',
  周六: 'Sat',
};
