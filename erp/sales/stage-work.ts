/**
 * A sales project goes through stages. The work of each is started, executed and audited:
 * `/?open=sysn/view/sale/chance/ProcNodeList.ashx` lists what waits to be done.
 */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Project } from '../company/sales.ts';
import type { Employee } from '../company/staff.ts';
import { changes, message, saveButton } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage, placed } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

const states = ['待启动', '执行中', '待审核', '已完成'] as const;
type State = (typeof states)[number];
const actions: Record<State, string> = { 待启动: '启动', 执行中: '执行', 待审核: '审核', 已完成: '' };

interface Work {
  id: number;
  title: string;
  project: Project;
  person: Employee;
  start: string;
  end: string;
  state: State;
  /** In percent. */
  done: number;
  note: string;
}

const steps = ['需求调研', '方案编写', '商务洽谈'];

const works = records(({ sales }: Company) =>
  sales.projects.slice(0, 8).flatMap((project, age) =>
    steps.map((title, place): Work => {
      const state = states[(age + 3 - place) % states.length]!;
      return {
        id: age * steps.length + place + 1,
        title,
        project,
        person: project.keeper ?? project.customer.keeper,
        start: day(place * 5 - age * 2),
        end: day(place * 5 - age * 2 + 4),
        state,
        done: state === '待启动' ? 0 : state === '执行中' ? 40 : 100,
        note: '',
      };
    }),
  ),
);

const workOf = ({ company }: PageRequest, wanted: number): Work =>
  works(company).find(({ id }) => id === wanted) ?? refuse('该工作已被删除');
const openedWork = (request: PageRequest) => workOf(request, Number(request.query.get('ord')));

const plannedDates = ({ start, end }: Work, { session }: PageRequest) =>
  `${session.isChinese ? '计划时间： ' : ''}${start} ~ ${end}`;

const rows = listPage<Work>({
  title: '待办阶段工作',
  rows: ({ company }) => works(company).filter(({ state }) => state !== '已完成'),
  search: ({ title, project }) => [title, project.title],
  link: 'ProcNode.ashx?ord=@LogID&jhtype=2',
  columns: placed<Work>({
    0: { dbname: 'title', caption: '工作主题', value: ({ title }) => title },
    1: { dbname: 'project', caption: '项目', value: ({ project }) => project.title },
    2: { dbname: 'person', caption: '执行人', value: ({ person }) => person.name },
    3: { dbname: 'dates', caption: '计划日期', value: plannedDates },
    4: { dbname: 'state', caption: '状态', value: ({ state }) => state },
    5: {
      dbname: 'done',
      caption: '完成进度',
      value: ({ done }) => done / 100,
      more: { uitype: 'progressbar' },
    },
    6: { dbname: 'action', caption: '操作', value: ({ state }) => actions[state] },
    7: { dbname: 'logid', value: ({ id }) => id },
  }),
});

const list: Page = (request) => {
  if (request.command !== 'InitLog') return rows(request);
  const work = workOf(request, request.number('logid'));
  if (work.state !== '待启动') return refuse('该工作已启动');
  work.state = '执行中';
  return message(request, '启动成功');
};

const executed = [
  { n: '执行中', v: 1 },
  { n: '执行完毕', v: 2 },
];
const audited = [
  { n: '同意', v: 1 },
  { n: '退回', v: 2 },
];

function groupsOf({ title, project, done, note }: Work, kind: string | null, status: number) {
  const isOpen = kind === '0';
  return [
    field.group('base', '基本信息', [
      field.text('title', '工作主题', title, readonly),
      field.text('project', '项目', project.title, readonly),
      field.composite('execstatusbar', '执行状态', [
        field.select('Status', '', status, executed, isOpen ? tells('StatusChange') : readonly),
        field.number('execValue', '', done, isOpen ? { min: 0, max: 99, unit: '%' } : readonly),
      ]),
      field.lines('note', '执行说明', note, isOpen ? {} : readonly),
      ...(kind === '1' ? [field.select('result', '审核结果', '', audited, required)] : []),
    ]),
  ];
}

const kindOf = ({ query }: PageRequest) => query.get('jhtype');

const work = formPage<Work>({
  open(request) {
    const held = openedWork(request);
    const kind = kindOf(request);
    return {
      title: '阶段工作',
      groups: groupsOf(held, kind, held.done === 100 ? 2 : 1),
      tools: kind === '2' ? [] : [saveButton()],
    };
  },
  held: openedWork,
  changed(request, held) {
    const entered = { ...held, done: request.number('execValue') };
    return changes(groupsOf(entered, kindOf(request), request.number('Status')), ['execstatusbar']);
  },
  save(request, held) {
    if (kindOf(request) === '1') {
      if (held.state !== '待审核') refuse('该工作已审核');
      const isPassed = request.number('result') === 1;
      Object.assign(held, isPassed ? { state: '已完成' } : { state: '执行中', done: 90 });
      return '审核成功';
    }
    if (held.state !== '执行中') refuse('该工作已执行完毕');
    const isDone = request.number('Status') === 2;
    held.done = isDone ? 100 : request.number('execValue');
    held.note = request.text('note');
    if (isDone) held.state = '待审核';
    return '保存成功';
  },
});

const folder = 'sysn/view/sale/chance/';

export const pages: Pages = { [`${folder}ProcNodeList.ashx`]: list, [`${folder}ProcNode.ashx`]: work };

export const entries: Entry[] = [{ title: '待办阶段工作', ico: 'task', url: `${folder}ProcNodeList.ashx` }];

export const english = {
  待办阶段工作: 'Project stages',
  工作主题: 'Subject',
  完成进度: 'Done',
  执行说明: 'What was done',
  待启动: 'Not started',
  执行: 'Execute',
  执行完毕: 'Finished',
  阶段工作: 'Work on a stage',
  '确定启动此工作？': 'Start this work?',
};
