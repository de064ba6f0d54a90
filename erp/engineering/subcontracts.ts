/** What others do for projects, and the list in which projects of all kinds are looked up. */
import type { Project } from '../company/sales.ts';
import { places } from '../framework/answers.ts';
import { inMarkup } from '../framework/language.ts';
import { listPage } from '../framework/list.ts';
import type { Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { columns, type Task, tasks } from './construction-tasks.ts';
import { withButtons } from '../framework/row-steps.ts';

const folder = 'sysn/view/sales/pages/EngineeringProjects/';

const subcontracts = listPage<Task>({
  title: '项目分包',
  rows: ({ company }) => tasks(company),
  search: ({ title, project }) => [title, project],
  columns: columns((_, request) => `button:[${inMarkup(request, '启动')},@step==0]`).map((column) =>
    column.dbname === 'ApprovalStatus' ? { ...column, dbname: 'AcceptanceStatus' } : column,
  ),
  link: '../../construction/ConstructionTaskDetails.ashx?ord={@id}',
});

const projects = listPage<Project>({
  title: '项目查询',
  rows: ({ company }) => company.sales.projects,
  search: ({ title, code }) => [title, code],
  columns: [
    { dbname: 'Title', caption: '主题', value: ({ title }) => title },
    { dbname: 'CateName', caption: '负责人', value: ({ keeper }) => keeper?.name ?? '' },
    { dbname: 'ApproveStatusName', caption: '状态', value: ({ stage }) => stage },
    { dbname: 'Customer', caption: '客户', value: ({ customer }) => customer.title },
    {
      dbname: 'ContractSum',
      caption: '项目金额',
      value: ({ amount }) => amount,
      places: places.money,
      front: 'sign',
    },
    { dbname: 'StartProject', caption: '开始日期', value: ({ date }) => `${date} 09:00:00` },
    { dbname: 'sign', value: () => '¥' },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

export const pages: Pages = {
  [`${folder}ProjectSubcontract/SubcontractList.ashx`]: withButtons(subcontracts, {
    rows: tasks,
    steps: { 启动: ['未开始', '进行中', '启动后将通知负责人，是否继续？'] },
    done: (task) => void (task.progress = 5),
  }),
  [`${folder}Projects/ProjectOrChance.ashx`]: projects,
};

export const entries: Entry[] = [
  { title: '项目分包', ico: 'supplier', url: `${folder}ProjectSubcontract/SubcontractList.ashx` },
  { title: '项目查询', ico: 'analysis', url: `${folder}Projects/ProjectOrChance.ashx` },
];

export const english = { 项目分包: 'Subcontracts', 项目查询: 'Find a project', 项目金额: 'Sum' };
