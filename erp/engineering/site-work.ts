/** Building sites are surveyed, and labour is hired for them. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Project } from '../company/projects.ts';
import type { Employee } from '../company/staff.ts';
import { askForDecision, message } from '../framework/answers.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, type Column, type List, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { withButtons } from '../framework/row-steps.ts';

const folder = 'sysn/view/sales/pages/EngineeringProjects/';
const detailsPage = `${folder}SiteWork.ashx`;

interface SiteWork {
  id: number;
  title: string;
  project: Project;
  person: Employee;
  date: string;
  state: string;
  amount: number;
}

type Kind = 'surveys' | 'labour';

const site = records(({ projects, staff }: Company): Record<Kind, SiteWork[]> => {
  const work = (titles: string[], states: string[]) =>
    titles.map((title, place): SiteWork => ({
      id: place + 1,
      title,
      project: projects[place % projects.length]!,
      person: staff[place + 2]!,
      date: day(-place * 4),
      state: states[place % states.length]!,
      amount: 120 + place * 45,
    }));
  return {
    surveys: work(['空压站场地勘察', '输送线场地勘察', '二期场地勘察'], ['待审批', '审批通过']),
    labour: work(['电工班组用工', '焊工班组用工', '搬运用工'], ['审批通过|待验收', '待审批|待验收']),
  };
});

const column = (
  dbname: string,
  caption: string,
  value: Column<SiteWork>['value'],
  more: Partial<Column<SiteWork>> = {},
): Column<SiteWork> => ({ dbname, caption, value, ...more });

const project = column('Project', '工程项目', ({ project }) => project.title);
const date = column('Date', '日期', ({ date }) => date);
const person = column('CateName', '负责人', ({ person }) => person.name);
const subject = column('Title', '主题', ({ title }) => title);

const listOf = (kind: Kind, list: Omit<List<SiteWork>, 'rows' | 'search'>): Page =>
  listPage<SiteWork>({
    rows: ({ company }) => site(company)[kind],
    search: ({ title, project }) => [title, project.title],
    ...list,
  });

const workOf = ({ company }: PageRequest, kind: string | null, wanted: number): SiteWork =>
  site(company)[kind as Kind]?.find(({ id }) => id === wanted) ?? refuse('该记录已被删除');

const surveys = listOf('surveys', {
  title: '项目勘察',
  tools: [addButton('ExploreAdd.ashx')],
  link: '../SiteWork.ashx?kind=surveys&ord={@id}',
  columns: [
    subject,
    person,
    column('Status', '状态', ({ state }) => state),
    project,
    column('Area', '勘察面积', ({ amount }) => amount, { unit: 'unit' }),
    date,
    column('Approver', '当前审批人', ({ state, person }) => (state === '待审批' ? person.name : '')),
    column('mobileCol', '操作', ({ id, state }) =>
      JSON.stringify(state === '待审批' ? [{ Name: '审批', Url: `ExploreApprove.ashx?ord=${id}` }] : []),
    ),
    { dbname: 'unit', value: () => '平方米' },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

const approveSurvey: Page = (request) => {
  const survey = workOf(request, 'surveys', Number(request.query.get('ord')));
  if (survey.state !== '待审批') return refuse('该记录已处理');
  if (!request.has('result')) return askForDecision(request);
  survey.state = request.number('result') === 1 ? '审批通过' : '审批退回';
  return message(request, '审批成功', { target: 'self' });
};

const addSurvey = formPage({
  open: ({ company }) => ({
    title: '勘察添加',
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '主题', '', required),
        field.select('project', '工程项目', '', field.options(company.projects), {
          ...required,
          ...tells('ProjectChange'),
        }),
        field.number('area', '勘察面积', '', { unit: '平方米' }),
      ]),
    ],
  }),
  changed(request) {
    const isKnown = site(request.company).surveys.some(
      ({ project }) => project.id === request.number('project'),
    );
    if (isKnown) request.confirm('该项目已勘察过，是否再次勘察？');
  },
  save(request) {
    const { company } = request;
    const { surveys } = site(company);
    surveys.unshift({
      id: surveys.length + 1,
      title: request.text('title'),
      project:
        company.projects.find(({ id }) => id === request.number('project')) ?? refuse('请选择工程项目'),
      person: company.staff[0]!,
      date: day(0),
      state: '待审批',
      amount: request.number('area'),
    });
    return '保存成功';
  },
});

const labour = listOf('labour', {
  title: '项目用工',
  link: '../SiteWork.ashx?kind=labour&ord={@id}',
  columns: [
    subject,
    column('ApprovalStatus', '审批状态', ({ state }) => state.split('|')[0]!),
    column('AcceptanceResult', '验收状态', ({ state }) => state.split('|')[1]!),
    project,
    person,
    column('Hours', '用工时长', ({ amount }) => amount, { unit: 'unit' }),
    column('op', '操作', () => 'button:[完工验收,@isOpen]'),
    { dbname: 'isOpen', value: ({ state }) => Number(state === '审批通过|待验收') },
    { dbname: 'unit', value: () => '小时' },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

const details = formPage({
  open(request) {
    const { query } = request;
    const { id, title, project, person, date, state } = workOf(
      request,
      query.get('kind'),
      Number(query.get('ord')),
    );
    return recordToRead('现场工作详情', id, [
      field.text('title', '主题', title),
      field.text('project', '工程项目', project.title),
      field.text('person', '负责人', person.name),
      field.text('date', '日期', date),
      field.text('state', '状态', state.replace('|', '、')),
    ]);
  },
});

export const pages: Pages = {
  [`${folder}Explore/ExploreList.ashx`]: surveys,
  [`${folder}Explore/ExploreAdd.ashx`]: addSurvey,
  [`${folder}Explore/ExploreApprove.ashx`]: approveSurvey,
  [`${folder}Labor/LaborList.ashx`]: withButtons(labour, {
    rows: (company) => site(company).labour,
    steps: { 完工验收: ['待验收', '验收通过', '处理后不能再修改，是否继续？'] },
  }),
  [detailsPage]: details,
};

export const entries: Entry[] = [
  { title: '项目勘察', ico: 'stocktaking', url: `${folder}Explore/ExploreList.ashx` },
  { title: '项目用工', ico: 'staff', url: `${folder}Labor/LaborList.ashx` },
];

export const english = {
  项目勘察: 'Surveys',
  勘察添加: 'New survey',
  勘察面积: 'Area',
  平方米: 'm²',
  项目用工: 'Labour',
  用工时长: 'Working time',
  验收状态: 'Acceptance',
  待验收: 'To be accepted',
  验收通过: 'Accepted',
  完工验收: 'Accept',
  完工验收成功: 'Accepted successfully',
  现场工作详情: 'Work on the site',
  '该项目已勘察过，是否再次勘察？': 'This project has been surveyed. Survey it again?',
  '处理后不能再修改，是否继续？': 'This can’t be changed afterwards. Go on?',
};
