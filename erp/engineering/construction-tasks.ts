/** What construction workers have to do: their tasks, which they start and finish on the cards. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { recordToRead } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { inMarkup } from '../framework/language.ts';
import { type Column, type List, listPage } from '../framework/list.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { withButtons } from '../framework/row-steps.ts';

const folder = 'sysn/view/sales/pages/engineeringprojects/construction/';

export interface Task {
  id: number;
  title: string;
  project: string;
  person: string;
  start: string;
  work: number;
  unit: string;
  people: number;
  progress: number;
  state: string;
}

const plan: [title: string, work: number, unit: string, people: number, progress: number][] = [
  ['电缆桥架安装', 120, '米', 4, 45],
  ['照明回路敷设', 260.5, '米', 3, 0],
  ['接地网焊接', 32, '处', 2, 0],
  ['空压机基础浇筑', 18, '立方米', 5, 100],
  ['配电箱安装', 14, '台', 2, 70],
  ['冷却水管保温', 85, '米', 3, 20],
  ['风管吊装', 46, '米', 4, 0],
];

export const states = ['未开始', '进行中', '已完成'];
const stateOf = (progress: number) => states[progress ? (progress < 100 ? 1 : 2) : 0]!;

export const tasks = records(({ staff, projects }: Company) =>
  plan.map(([title, work, unit, people, progress], place): Task => ({
    id: place + 1,
    title,
    project: projects[place % projects.length]!.title,
    person: staff[place + 6]!.name,
    start: day(progress ? -Math.ceil(progress / 6) : place + 2),
    work,
    unit,
    people,
    progress,
    state: stateOf(progress),
  })),
);

const cell = (
  dbname: string,
  value: Column<Task>['value'],
  caption?: string,
  more: Column<Task>['more'] = {},
): Column<Task> => ({ dbname, value, caption, more });

export const columns = (buttons: Column<Task>['value']): Column<Task>[] => [
  cell('title', ({ title }) => title, '主题'),
  cell('ApprovalStatus', ({ state }) => state, '状态'),
  cell('project', ({ project }) => project, '项目名称'),
  cell('start', ({ start }) => start, '开始日期'),
  cell('Workload', ({ work }) => work, '工作量', { unit: '@unit', dbtype: 'number' }),
  cell('Manpower', ({ people }) => people, '用工', { unit: '人', dbtype: 'zero', uitype: 'intbox' }),
  cell('progress', ({ progress }) => `${progress}%`, '执行进度'),
  cell('op', buttons, '操作'),
  cell('LeaderName', ({ person }) => person),
  cell('unit', ({ unit }) => unit),
  cell('step', ({ state }) => states.indexOf(state)),
  cell('id', ({ id }) => id),
];

const search = ({ title, project }: Task) => [title, project];

/** Tasks that are started and finished on their cards. */
export const taskList = (list: Pick<List<Task>, 'title' | 'rows' | 'filters' | 'tabs' | 'tools'>): Page =>
  withButtons(
    listPage<Task>({
      search,
      columns: columns(
        // These buttons are shown as they come.
        (_, request) =>
          `button:[${inMarkup(request, '启动')},@step==0][${inMarkup(request, '完成')},@step==1]`,
      ),
      link: 'ConstructionTaskDetails.ashx?ord={@id}',
      ...list,
    }),
    {
      rows: tasks,
      steps: {
        启动: ['未开始', '进行中'],
        完成: ['进行中', '已完成', '完成后不能再修改，是否继续？'],
      },
      done: (task) => void (task.progress = task.state === '已完成' ? 100 : 5),
    },
  );

export const allTasks = taskList({
  title: '施工任务',
  rows: ({ company }) => tasks(company),
  filters: [
    {
      dbname: 'ConstructionStatus',
      title: '执行状态',
      value: ({ state }) => states.indexOf(state) + 1,
      options: field.choices(states),
    },
  ],
});

const planList = listPage<Task>({
  title: '施工计划',
  rows: ({ company }) => tasks(company),
  search,
  columns: columns(() => 'button:[启动,@step==0]'),
  link: 'ConstructionTaskDetails.ashx?ord={@id}',
});

const details = formPage({
  open(request) {
    const task = request.named(tasks(request.company)) ?? refuse('该任务已被删除');
    const { id, title, project, person, start, work, unit, progress, state } = task;
    return recordToRead('施工任务详情', id, [
      field.text('title', '主题', title),
      field.text('project', '项目名称', project),
      field.text('person', '负责人', person),
      field.text('start', '开始日期', start),
      field.text('work', '工作量', `${work} ${unit}`),
      field.text('progress', '执行进度', `${progress}%`),
      field.text('state', '状态', state),
    ]);
  },
});

export const pages: Pages = {
  [`${folder}ConstructionPlanList.ashx`]: withButtons(planList, {
    rows: tasks,
    steps: { 启动: ['未开始', '进行中', '启动后将通知负责人，是否继续？'] },
    done: (task) => void (task.progress = 5),
  }),
  [`${folder}ConstructionTaskDetails.ashx`]: details,
};

export const entries: Entry[] = [
  { title: '施工计划', ico: 'schedule', subject: 'site', url: `${folder}ConstructionPlanList.ashx` },
  {
    title: '施工任务',
    ico: 'task',
    subject: 'site',
    url: `${folder}ConstructionMobileTaskList.ashx?ConstructionStatus=2`,
  },
];

export const english = {
  施工计划: 'Construction plans',
  '启动后将通知负责人，是否继续？': 'Whoever is responsible will be told. Go on?',
  施工任务: 'Construction tasks',
  施工任务详情: 'Task details',
  开始日期: 'Starts on',
  工作量: 'Work',
  用工: 'Workers',
  人: 'people',
  进行中: 'under way',
  完成成功: 'Finished',
  // The client asks with the label of the button.
  '确定要Start该阶段吗？': 'Start this task?',
  '确定要completed该阶段吗？': 'Is this task completed?',
};
