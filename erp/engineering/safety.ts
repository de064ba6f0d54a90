/** Constructions are checked for their safety, item by item. */
import { day } from '../company/dates.ts';
import type { Project } from '../company/projects.ts';
import type { Employee } from '../company/staff.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { type CheckItem, itemGroup, pickersIn, readItems } from './check-items.ts';
import { withButtons } from '../framework/row-steps.ts';

const folder = 'sysn/view/sales/pages/EngineeringProjects/Construction/';
const list = { dbname: 'SecurityCheckList', title: '检查明细', result: 'CheckItemResult', type: 'CheckType' };

interface Check {
  id: number;
  title: string;
  project: Project;
  person: Employee;
  date: string;
  /** 1 for a check of single tasks. */
  type: number;
  state: string;
  items: CheckItem[];
}

const wiring: CheckItem[] = [
  { id: 1, title: '配电箱上锁', isPassed: true, mending: '' },
  { id: 2, title: '漏电保护器动作', isPassed: false, mending: '更换2号箱的漏电保护器', isDone: true },
  { id: 3, title: '电缆架空敷设', isPassed: false, mending: '东侧通道的电缆改为架空敷设' },
];

const checks = records(({ projects, staff }): Check[] =>
  ['临时用电检查', '高处作业检查', '消防检查'].map((title, place) => ({
    id: place + 1,
    title,
    project: projects[place % projects.length]!,
    person: staff[place + 2]!,
    date: day(-place * 4),
    type: 2,
    state: place % 2 ? '审批通过' : '待审批',
    items: place ? [{ id: 1, title: '现场检查', isPassed: true, mending: '' }] : wiring,
  })),
);

const checkOf = (request: PageRequest) => request.named(checks(request.company)) ?? refuse('该记录已被删除');

const checkList = listPage<Check>({
  title: '安全检查',
  tools: [addButton('SecurityCheckAdd.ashx')],
  rows: ({ company }) => checks(company),
  search: ({ title, project }) => [title, project.title],
  link: `${folder}SecurityCheckAdd.ashx?ord={@ID}`,
  columns: [
    { dbname: 'Title', caption: '主题', value: ({ title }) => title },
    { dbname: 'CateName', caption: '负责人', value: ({ person }) => person.name },
    { dbname: 'ApprovalStatus', caption: '状态', value: ({ state }) => state },
    { dbname: 'Project', caption: '工程项目', value: ({ project }) => project.title },
    { dbname: 'Date', caption: '日期', value: ({ date }) => date },
    { dbname: 'op', caption: '操作', value: () => 'button:[查看,@ID>0][审核,@isOpen]' },
    { dbname: 'isOpen', value: ({ state }) => Number(state === '待审批') },
    { dbname: 'ID', value: ({ id }) => id },
  ],
});

const details = formPage({
  open(request) {
    const { id, title, project, person, date, state, items } = checkOf(request);
    return recordToRead('安全检查详情', id, [
      field.text('title', '主题', title),
      field.text('project', '工程项目', project.title),
      field.text('person', '负责人', person.name),
      field.text('date', '日期', date),
      field.text('state', '状态', state),
      ...items.map(({ title, isPassed, mending }, place) =>
        field.text(`item${place}`, title, mending || (isPassed ? '通过' : '不通过')),
      ),
    ]);
  },
});

const form = formPage({
  open(request) {
    const { projects } = request.company;
    const check = request.query.has('ord') ? checkOf(request) : undefined;
    return {
      title: check ? '安全检查修改' : '安全检查添加',
      groups: [
        field.group('base', '基本信息', [
          field.text('title', '主题', check?.title ?? '', required),
          field.select('project', '工程项目', check?.project.id ?? 1, field.options(projects), required),
          field.select('CheckType', '检查类型', check?.type ?? 2, field.choices(['按任务检查', '现场巡查']), {
            ...required,
            ...tells('CheckTypeChange'),
          }),
        ]),
        itemGroup(list, check?.items ?? []),
      ],
    };
  },
  /** All items may belong to any type. */
  changed() {},
  save(request) {
    const { company } = request;
    const known = checks(company);
    const changed = request.query.has('ord') ? checkOf(request) : undefined;
    if (changed && changed.state !== '待审批') refuse('该记录已处理');
    const entered = {
      title: request.text('title'),
      project:
        company.projects.find(({ id }) => id === request.number('project')) ?? refuse('请选择工程项目'),
      type: request.number('CheckType'),
      items: readItems(request, list),
    };
    if (changed) Object.assign(changed, entered);
    else {
      const [person] = company.staff;
      known.unshift({ id: known.length + 1, person: person!, date: day(0), state: '待审批', ...entered });
    }
    return '保存成功';
  },
});

export const pages: Pages = {
  [`${folder}SecurityCheckList.ashx`]: withButtons(checkList, {
    rows: checks,
    steps: { 审核: ['待审批', '审批通过', '处理后不能再修改，是否继续？'] },
    opens: ({ id }) => `${folder}SecurityCheck.ashx?ord=${id}`,
  }),
  [`${folder}SecurityCheck.ashx`]: details,
  [`${folder}SecurityCheckAdd.ashx`]: form,
  ...pickersIn(folder),
};

export const entries: Entry[] = [
  { title: '安全检查', ico: 'engineering', subject: 'site', url: `${folder}SecurityCheckList.ashx` },
];

export const english = {
  安全检查: 'Safety checks',
  安全检查添加: 'New safety check',
  安全检查修改: 'Change safety check',
  安全检查详情: 'Safety check details',
  检查明细: 'Check lines',
  检查类型: 'Kind of check',
  按任务检查: 'By task',
  现场巡查: 'Walk round the site',
  安检项: 'Item ',
};
