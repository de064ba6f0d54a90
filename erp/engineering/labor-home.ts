/** The home of site workers: their tasks by how far they are, the work they have reported, and a page about each of them. */
import type { Company } from '../company/company.ts';
import { answer, call, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { inMarkup } from '../framework/language.ts';
import { addButton } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { allTasks, states, type Task, taskList, tasks } from './construction-tasks.ts';
import { reportedWork, workReports } from './site-lists.ts';

const folder = 'sysn/view/sales/pages/engineeringprojects/';
const taskPage = 'construction/ConstructionMobileTaskList.ashx';
/** Phones learn it when the worker logs in. */
export const workerPage = `${folder}labor/MyLabor.ashx`;

const STATUS = 'ConstructionStatus';

/** 1 for the first of the states; 0 stands for all of them. */
const withStatus = (company: Company, status: number): Task[] =>
  tasks(company).filter(({ state }) => !status || states.indexOf(state) === status - 1);

const askedStatus = (request: PageRequest) =>
  request.json<{ n: string; v: number }[]>('__SearchDatas')?.find(({ n }) => n === STATUS)?.v;

const list = taskList({
  title: '首页',
  rows: (request) => withStatus(request.company, Number(askedStatus(request) ?? 0)),
  filters: [{ dbname: 'person', title: '负责人', value: ({ person }) => person }],
  tabs: () => [
    { title: '施工任务', url: 'ConstructionMobileTaskList.ashx?home=1' },
    { title: '施工汇报', url: '../../../construction/ConstructionReportList.ashx' },
  ],
  tools: [addButton('../../../construction/ConstructionReport.ashx')],
});

/** The labels say how many tasks there are. */
const withLabels = (request: PageRequest): ReturnType<Page> => {
  const shown = list(request);
  const report = typeof shown === 'object' && 'body' in shown ? shown.body.report : undefined;
  const label = (state: string, v: number) => ({
    n: `${inMarkup(request, state)} ${withStatus(request.company, v).length}`,
    v,
  });
  const options = [label('进行中', 2), label('未开始', 1), label('已完成', 3), label('全部', 0)];
  (report?.searchs as object[] | undefined)?.push({ dbname: STATUS, source: { options } });
  return shown;
};

const reviewTicked: Page = (request) => {
  const keys = request.json<unknown[]>('__SelectKeyValues') ?? [];
  const chosen = reportedWork(request.company).filter(
    ({ id, state }) => keys.map(Number).includes(id) && state === '待审批',
  );
  if (!chosen.length) return run(request, call('ui.toast', '请选择待审批的汇报'));
  for (const report of chosen) report.state = '审批通过';
  return run(request, call('ui.toast', '审核成功'), call('app.RefreshPage', 'window'));
};

/** Whatever is tapped on the home comes to its page, also on the cards of reports. */
const home: Page = (request) => {
  if (request.command === 'ReportBatchHandle') return reviewTicked(request);
  const row = request.json<object>('currrowdata') ?? {};
  return 'ReportTitle' in row ? workReports(request) : withLabels(request);
};

const worker: Page = (request) => {
  const { company } = request;
  const [me] = company.staff;
  const counts = states.map((state, place) => {
    const status = place + 1;
    const callback = `url:../${taskPage}?${STATUS}=${status}`;
    return {
      ...field.text(`cnt${status}`, state, '', { autocomplete: { barevent: { callback } } }),
      defvalue: withStatus(company, status).length,
    };
  });
  return answer(request, {
    model: 'home',
    bill: {
      groups: [
        field.group('base', '', [
          { dbname: 'Name', defvalue: me!.name },
          { dbname: 'mobile', defvalue: me!.phone },
        ]),
        field.group('todaycomplete', '任务情况', counts),
      ],
    },
  });
};

export const pages: Pages = {
  [folder + taskPage]: (request) => (request.query.has('home') ? home : allTasks)(request),
  [workerPage]: worker,
};

export const entries: Entry[] = [
  { title: '施工人员首页', ico: 'home', subject: 'site', url: `${folder}${taskPage}?home=1` },
];

export const english = {
  施工人员首页: 'Home of site workers',
  任务情况: 'Tasks',
  我的: 'Me',
  关于: 'About',
  退出登录: 'Log out',
};
