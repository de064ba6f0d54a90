/**
 * The applications of the user, and those that wait for a decision. `/?open=sysn/view/attendance/attendancemanage/` and
 * `MyApply.ashx` or `ApplyManagement.ashx` open them.
 */
import type { Column } from '../framework/list.ts';
import { addButton, listPage } from '../framework/list.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { type Application, applications, daysOf, kinds } from './requests.ts';

export const folder = 'sysn/view/attendance/attendancemanage/';

const kindOf = ({ kind }: Application) => kinds.find(({ id }) => id === kind)!.title;
const weekday = (date: string) => `星期${'日一二三四五六'[new Date(`${date}T00:00`).getDay()]}`;

const daysText = (one: Application, { session }: PageRequest) =>
  `${daysOf(one)}${session.isChinese ? '天' : ' d'}`;

/** A tap on any line opens the application. */
const more = { mobileui: { linkurl: 'AddApply.ashx?view=details&ord={@ID}' } };

/** The client knows some columns by their places among those that are shown. */
const columns: Column<Application>[] = [
  { dbname: 'Photos', caption: '头像', value: () => '' },
  { dbname: 'Week', caption: '星期', value: ({ start }) => weekday(start) },
  { dbname: 'ApplyUser', caption: '申请人', value: ({ by }) => by.name, more },
  { dbname: 'ApplyType', caption: '申请类型', value: kindOf },
  { dbname: 'StartDate', caption: '日期', value: ({ start }) => start, more },
  { dbname: 'Whenlong', caption: '时长', value: daysText, more },
  { dbname: 'Reason', caption: '事由', value: ({ reason }) => reason, more },
  { dbname: 'Status', caption: '状态', value: ({ state }) => state },
  { dbname: 'ID', value: ({ id }) => id },
];

const approval: Column<Application>[] = [
  {
    dbname: 'Approve',
    caption: '审批',
    value: () => '',
    more: {
      mobileui: {
        linkurl: `/${folder}AddApply.ashx?__sys_msgid=sdk_sys_ApproveCallBack&ord={@ID}`,
      },
    },
  },
  { dbname: 'ApproveURL', value: ({ state }) => Number(state === '待审批') },
];

const common = {
  search: ({ by, reason }: Application) => [by.name, reason],
  filters: [
    {
      dbname: 'Kind',
      title: '申请类型',
      value: ({ kind }: Application) => kind,
      options: kinds.map(({ id, title }) => ({ n: title, v: id })),
    },
    { dbname: 'Start', title: '开始日期', value: ({ start }: Application) => start, range: 'dates' as const },
  ],
  sort: ['StartDate'],
};

export const pages: Pages = {
  [`${folder}MyApply.ashx`]: listPage<Application>({
    ...common,
    title: '申请记录',
    rows: ({ company }) => applications(company).filter(({ by }) => by === company.user),
    columns,
    tools: [addButton('AddApply.ashx')],
  }),
  [`${folder}ApplyManagement.ashx`]: listPage<Application>({
    ...common,
    title: '待审批事项',
    rows: ({ company, query }) =>
      applications(company).filter(({ state }) => (state === '待审批') === !query.has('done')),
    columns: [...columns, ...approval],
    tabs: () => [
      { title: '待审批', url: 'ApplyManagement.ashx' },
      { title: '已审批', url: 'ApplyManagement.ashx?done=1' },
    ],
  }),
};

export const entries: Entry[] = [
  { title: '申请记录', ico: 'purchase-order', url: `${folder}MyApply.ashx` },
  {
    title: '待审批事项',
    ico: 'approval',
    url: `${folder}ApplyManagement.ashx`,
    count: (company) => applications(company).filter(({ state }) => state === '待审批').length,
    unit: '条',
  },
];
