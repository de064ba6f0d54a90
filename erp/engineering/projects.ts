/** Projects with their phases, which are started and finished where they are read. */
import type { Phase, Project } from '../company/projects.ts';
import { call, callWith, run } from '../framework/answers.ts';
import { listToRead, recordToRead } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/sales/pages/engineeringproject/project/';

const approvers: Record<number, string> = { 2: '周经理' };

const projectList = listPage<Project>({
  title: '工程项目',
  rows: ({ company }) => company.projects,
  search: ({ title, address }) => [title, address],
  columns: [
    { dbname: 'Title', caption: '主题', value: ({ title }) => title, more: { statusformathtml: '@mark' } },
    { dbname: 'Charge', caption: '负责人', value: ({ phases }) => phases[0]!.person.name },
    {
      dbname: 'Status',
      caption: '状态',
      value: ({ phases }) => (phases.some(({ progress }) => progress) ? '执行中' : '未启动'),
    },
    { dbname: 'address', caption: '地址', value: ({ address }) => address },
    { dbname: 'Approver', caption: '当前审批人', value: ({ id }) => approvers[id] ?? '' },
    {
      dbname: 'btnCol',
      caption: '操作',
      value: ({ id }) => JSON.stringify([{ Name: '项目阶段', Url: `ProjectStageList.ashx?ord=${id}` }]),
    },
    { dbname: 'mark', value: ({ id }) => (id === 1 ? ' <span style="color:#c33">重点</span>' : '') },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'ProjectDetails.ashx?ord={@ord}',
});

const stateOf = ({ progress }: Phase) => (progress ? (progress < 100 ? '执行中' : '已完成') : '未启动');
const actions: Record<string, string[]> = { 未启动: ['启动'], 执行中: ['汇报', '完成'], 已完成: [] };
const buttonsOf = (phase: Phase) => actions[stateOf(phase)]!.map((label) => `[${label}]`).join('');

const column = (dbname: string, title: string, cell: (phase: Phase) => string | number, more = {}) => ({
  header: { dbname, title, ...more },
  cell,
  shown: Boolean(title),
});

const columns = [
  column('Id', '', ({ id }) => id),
  column('ParentID', '', ({ parent }) => parent),
  column('PhaseName', '阶段名称', ({ name }) => name),
  column('ExecutorName', '执行人', ({ person }) => person.name),
  column('EstimatedConstruction', '预计工期', ({ days }) => days, { unit: '天' }),
  column('EstimatedStartTime', '预计时间', ({ start }) => start),
  column('ExecutionProgress', '执行进度', ({ progress }) => `${progress}%`),
  column('ProjectPhaseStatus', '执行状态', stateOf),
  column('btnCol', '操作', buttonsOf),
  column('MobileButton', '', buttonsOf),
];

const projectOf = (request: PageRequest) =>
  request.named(request.company.projects) ?? refuse('该项目已被删除');

const projectDetails = formPage({
  open(request) {
    const { id, title, address, phases } = projectOf(request);
    return {
      title: '项目详情',
      uistate: 'details',
      value: id,
      groups: [
        field.group('base', '基本信息', [
          field.text('title', '项目名称', title),
          field.text('address', '地址', address, { uitype: 'bill.action.searchaddress({@address},3,0,0)' }),
        ]),
        field.group('projectStage', '项目阶段', [listToRead('phases', columns, phases)]),
      ],
    };
  },
  held: projectOf,
  deleteLine: changePhase,
});

function changePhase(request: PageRequest, { id, phases }: Project) {
  const phase = phases.find(({ id }) => id === request.number('keyfieldvalue'));
  const action = request.text('buttontext');
  if (!phase || !actions[stateOf(phase)]!.includes(action)) return refuse('该阶段已处理');
  if (action === '汇报') {
    const address = `../../../../../..//${folder}ProjectStageReportAdd.ashx?ord=${id}&phase=${phase.id}`;
    return run(request, callWith('app.OpenUrl', address));
  }
  if (action === '完成') request.confirm('完成后不能再修改，是否继续？');
  phase.progress = action === '完成' ? 100 : 10;
  return run(request, call('ui.toast', `${action}成功`), call('app.RefreshPage', 'window'));
}

const phaseList = listPage<Phase>({
  title: '项目阶段',
  rows: (request) => projectOf(request).phases,
  search: ({ name }) => [name],
  columns: [
    { dbname: 'Id', value: ({ id }) => id },
    { dbname: 'ParentID', value: ({ parent }) => parent },
    { dbname: 'PhaseName', caption: '阶段名称', value: ({ name }) => name },
    { dbname: 'ExecutorName', caption: '执行人', value: ({ person }) => person.name },
    { dbname: 'ProjectName', caption: '项目名称', value: (_, request) => projectOf(request).title },
    { dbname: 'ProjectPhaseStatus', caption: '执行状态', value: stateOf },
    { dbname: 'EstimatedStartTime', caption: '预计时间', value: ({ start }) => start },
    { dbname: 'EstimatedConstruction', caption: '预计工期', value: ({ days }) => days, more: { unit: '天' } },
    { dbname: 'During', caption: '执行进度', value: () => '' },
    { dbname: 'btnCol', caption: '操作', value: (phase) => `button:${buttonsOf(phase)}` },
    { dbname: 'ExecutionProgress', value: ({ progress }) => `${progress}%` },
    {
      dbname: 'LinkUrl',
      value: ({ id }, request) => `${folder}StageDetails.ashx?ord=${projectOf(request).id}&phase=${id}`,
    },
  ],
});

const phaseDetails = formPage({
  open(request) {
    const project = projectOf(request);
    const phase = request.named(project.phases, 'phase') ?? refuse('该阶段已被删除');
    return recordToRead('阶段详情', phase.id, [
      field.text('project', '项目名称', project.title),
      field.text('name', '阶段名称', phase.name),
      field.text('person', '执行人', phase.person.name),
      field.text('start', '预计时间', phase.start),
      field.text('days', '预计工期', `${phase.days} 天`),
      field.text('progress', '执行进度', `${phase.progress}%`),
    ]);
  },
});

export const pages: Pages = {
  [`${folder}ProjectStageList.ashx`]: (request) =>
    request.command === 'sys.listview.handlebtnclick'
      ? changePhase(request, projectOf(request))
      : phaseList(request),
  [`${folder}StageDetails.ashx`]: phaseDetails,
  [`${folder}ProjectsEngineeringList.ashx`]: projectList,
  [`${folder}ProjectDetails.ashx`]: projectDetails,
};

export const entries: Entry[] = [
  {
    title: '工程项目',
    ico: 'project',
    url: 'sysn/view/sales/pages/engineeringproject/project/ProjectsEngineeringList.ashx',
    count: ({ projects }) => projects.length,
    unit: '个',
  },
];

export const english = {
  项目详情: 'Project details',
  阶段详情: 'Phase details',
  阶段名称: 'Phase',
  项目名称: 'Project',
  预计工期: 'Duration',
  预计时间: 'Planned for',
  执行进度: 'Progress',
  未启动: 'Not started',
  重点: 'Key project',
  '完成后不能再修改，是否继续？': 'This can’t be changed afterwards. Go on?',
};
