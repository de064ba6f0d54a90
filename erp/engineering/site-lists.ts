/** What happens on construction sites, in lists: work reported, issues, material taken and brought back, wages earned. */
import type { ToolButton } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day, month } from '../company/dates.ts';
import { fromRoot } from '../framework/answers.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { inMarkup } from '../framework/language.ts';
import { addButton, type Column, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { withButtons } from '../framework/row-steps.ts';

const folder = 'sysn/view/sales/construction/';
const wageFolder = 'sysn/view/sales/pages/construction/';

export interface SiteRecord {
  id: number;
  title: string;
  project: string;
  person: string;
  date: string;
  amount: number;
  unit: string;
  state: string;
}

const work: Record<string, [title: string, amount: number, unit: string, state: string][]> = {
  ConstructionReportList: [
    ['电缆桥架安装', 36.5, '米', '待审批'],
    ['空压机基础浇筑', 12, '立方米', '审批通过'],
    ['镀锌钢管敷设', 0, '米', '待审批'],
  ],
  IssuesList: [
    ['桥架接地不可靠', 2, '处', '未整改'],
    ['基础标高偏差', 1, '处', '已整改'],
  ],
  // Material goes by the names of products.
  MaterialOrderList: [
    ['铜芯护套电缆', 60, '米', '待出库'],
    ['屏蔽控制电缆', 40, '米', '已出库'],
  ],
  MaterialReturnList: [['屏蔽控制电缆', 8, '米', '待入库']],
  QualityAcceptanceList: [
    ['电缆桥架验收', 36.5, '米', '待审批|合格'],
    ['空压机基础验收', 12, '立方米', '审批通过|不合格'],
  ],
  WageSettingSchedule: [
    [`电气组${month()}工资`, 186, '小时', '审批通过|未结算'],
    [`安装组${month()}工资`, 240, '小时', '审批通过|已结算'],
  ],
};

export const siteRecords = records(({ staff, projects }: Company) =>
  Object.fromEntries(
    Object.entries(work).map(([name, rows]) => [
      name,
      rows.map(([title, amount, unit, state], place): SiteRecord => ({
        id: place + 1,
        title,
        project: projects[place % projects.length]!.title,
        person: staff[place + 4]!.name,
        date: day(-place * 3),
        amount,
        unit,
        state,
      })),
    ]),
  ),
);

/** Puts what the user has sent in at the top of its list. */
export function addSiteRecord(
  company: Company,
  list: string,
  record: Omit<SiteRecord, 'id' | 'person' | 'date'> & { date?: string },
): SiteRecord {
  const known = siteRecords(company)[list]!;
  known.unshift({ id: known.length + 1, person: company.user.name, date: day(0), ...record });
  return known[0]!;
}

const cell = (
  dbname: string,
  value: Column<SiteRecord>['value'],
  caption?: string,
  more: Partial<Column<SiteRecord>> = {},
): Column<SiteRecord> => ({ dbname, value, caption, ...more });

const carried = [cell('id', ({ id }) => id), cell('unit', ({ unit }) => unit)];
const project = cell('Project', ({ project }) => project, '项目名称');
const date = cell('Date', ({ date }) => date, '日期');
const amount = (caption: string) =>
  cell('Amount', ({ amount }) => amount, caption, { unit: 'unit', places: 2 });

const list = (name: string, title: string, columns: Column<SiteRecord>[], tools?: ToolButton[]): Page =>
  listPage<SiteRecord>({
    title,
    tools,
    rows: ({ company }) => siteRecords(company)[name]!,
    search: ({ title, project }) => [title, project],
    columns: [...columns, ...carried],
    link: `SiteRecordDetails.ashx?list=${name}&ord={@id}`,
  });

const stepsOf = (name: string, shown: Page, steps: Parameters<typeof withButtons>[1]['steps']): Page =>
  withButtons(shown, {
    rows: (company) => siteRecords(company)[name]!,
    steps,
    opens: ({ id }) => `${folder}SiteRecordDetails.ashx?list=${name}&ord=${id}`,
  });

/** The work that was reported. */
export const reportedWork = (company: Company): SiteRecord[] => siteRecords(company).ConstructionReportList!;

const reports = list(
  'ConstructionReportList',
  '施工汇报列表',
  [
    cell('ReportTitle', ({ title }) => title, '主题'),
    cell('ApproveStatusName', ({ state }) => state, '状态'),
    project,
    amount('完成工作量'),
    date,
    cell('op', () => 'button:[查看,@id&&@id][审核,@open]', '操作'),
    cell('ReportUser', ({ person }) => person),
    cell('open', ({ state }) => (state === '待审批' ? 1 : 0)),
  ],
  // The home of site workers shows the list, too, and lies in another folder.
  [addButton(fromRoot(`${folder}ConstructionReport.ashx`))],
);

const issues = list('IssuesList', '整改问题', [
  cell('AcceptanceTitle', ({ title }) => title, '主题'),
  cell('AcceptanceCate', ({ person }) => person, '验收人员'),
  cell('RectificationStatus', ({ state }) => state, '状态'),
  project,
  amount('问题数量'),
  cell('RectificationDate', ({ date }) => date, '整改日期', {
    more: { dynattributes: [{ n: 'display', v: "@isOpen?'hidden':'readonly'" }] },
  }),
  cell('TempSave', () => 'button:[整改,@isOpen]', '操作'),
  cell('isOpen', ({ state }) => (state === '未整改' ? 1 : 0)),
  cell('Id', ({ id }) => id),
]);

const acceptances = list(
  'QualityAcceptanceList',
  '质量验收列表',
  [
    cell('AcceptanceTitle', ({ title }) => title, '主题'),
    cell('LeaderName', ({ person }) => person, '验收人员'),
    cell('ApprovalStatus', ({ state }) => state.split('|')[0]!, '审批状态'),
    cell('AcceptanceResult', ({ state }) => state.split('|')[1]!, '验收结果'),
    cell('PlanTitle', ({ project }) => project, '施工任务', {
      more: { dynattributes: [{ n: 'display', v: "@isOpen?'readonly':'hidden'" }] },
    }),
    amount('完成工作量'),
    cell('AcceptanceDate', ({ date }) => `${date} 16:30:00`, '验收日期'),
    cell('op', () => 'button:[查看,@id][审核,@isOpen,1]', '操作'),
    cell('isOpen', ({ state }) => (state.startsWith('待') ? 1 : 0)),
  ],
  [addButton('QualityAcceptance.ashx')],
);

const withUnit = ({ amount, unit }: SiteRecord, request: PageRequest) =>
  `${amount} ${inMarkup(request, unit)}`;

const material = (bill: string, title: string, button: string, label: string) =>
  list(
    `${bill}List`,
    title,
    [
      cell('title', ({ title }) => title, '主题'),
      cell('LeaderName', ({ person }) => person, '负责人'),
      cell('statusmuiti', ({ state }) => state, '状态'),
      project,
      cell('Amount', withUnit, '数量'),
      date,
      cell(button, ({ state }) => (state.startsWith('待') ? label : ''), '操作', {
        button: `${bill}Booking.ashx?ord={@id}`,
      }),
    ],
    [addButton(`${bill}.ashx`)],
  );

const wages = list('WageSettingSchedule', '工资结算', [
  cell('Title', ({ title }) => title, '主题'),
  cell('Username', ({ person }) => person, '人员'),
  cell('ApprovalStatus', ({ state }) => state.split('|')[0]!, '审批状态'),
  cell('AcceptanceResult', ({ state }) => state.split('|')[1]!, '结算状态'),
  amount('工作时长'),
  cell('Project', ({ project }) => project, '项目名称', {
    more: {
      formathtml: `script:app.CLinkHtml('@Project','../../engineeringproject/project/ProjectDetails.ashx?ord=@id',1,1)`,
    },
  }),
  cell('op', () => 'button:[结算,@isOpen]', '操作'),
  cell('isOpen', ({ state }) => (state.includes('未结算') ? 1 : 0)),
]);

const details = formPage({
  open(request) {
    const { company, query } = request;
    const list = siteRecords(company)[query.get('list') ?? ''] ?? [];
    const record = request.named(list) ?? refuse('该记录已被删除');
    const states = record.state.split('|').map((state) => inMarkup(request, state));
    return recordToRead('施工记录详情', record.id, [
      field.text('title', '主题', record.title),
      field.text('project', '项目名称', record.project),
      field.text('person', '负责人', record.person),
      field.text('date', '单据日期', record.date),
      field.text('amount', '数量', withUnit(record, request)),
      field.text('state', '状态', states.join(request.session.isChinese ? '、' : ', ')),
    ]);
  },
});

const review: [string, string, string] = ['待审批', '审批通过', '审核后不能再修改，是否继续？'];

export const workReports = stepsOf('ConstructionReportList', reports, { 审核: review });

export const pages: Pages = {
  [`${folder}ConstructionReportList.ashx`]: workReports,
  [`${folder}QualityAcceptanceList.ashx`]: stepsOf('QualityAcceptanceList', acceptances, { 审核: review }),
  [`${folder}IssuesList.ashx`]: stepsOf('IssuesList', issues, { 整改: ['未整改', '已整改'] }),
  [`${folder}MaterialOrderList.ashx`]: material('MaterialOrder', '项目领料', 'CkBtn', '出库'),
  [`${folder}MaterialReturnList.ashx`]: material('MaterialReturn', '项目退料', 'RkBtn', '入库'),
  [`${wageFolder}WageSettingSchedule.ashx`]: stepsOf('WageSettingSchedule', wages, {
    结算: ['未结算', '已结算'],
  }),
  [`${folder}SiteRecordDetails.ashx`]: details,
  [`${wageFolder}SiteRecordDetails.ashx`]: details,
};

export const entries: Entry[] = [
  { title: '施工汇报列表', ico: 'notice', subject: 'site', url: `${folder}ConstructionReportList.ashx` },
  { title: '质量验收列表', ico: 'quality', subject: 'site', url: `${folder}QualityAcceptanceList.ashx` },
  { title: '整改问题', ico: 'warning', subject: 'site', url: `${folder}IssuesList.ashx` },
  { title: '项目领料', ico: 'shipping', url: `${folder}MaterialOrderList.ashx` },
  { title: '项目退料', ico: 'receiving', url: `${folder}MaterialReturnList.ashx` },
  {
    title: '工资结算',
    ico: 'finance',
    subject: 'site',
    url: `${wageFolder}WageSettingSchedule.ashx`,
  },
];

export const english = {
  施工汇报列表: 'Reported construction work',
  完成工作量: 'Work done',
  质量验收列表: 'Acceptances',
  验收结果: 'Result',
  验收日期: 'Accepted on',
  整改问题: 'Issues',
  验收人员: 'Accepted by',
  问题数量: 'Places',
  整改日期: 'Mended on',
  整改: 'Mend',
  整改成功: 'Mended successfully',
  未整改: 'Open',
  已整改: 'Mended',
  未结算: 'Not settled',
  已结算: 'Settled',
  项目领料: 'Material for projects',
  项目退料: 'Returned material',
  工资结算: 'Wages',
  审批状态: 'Approval',
  结算状态: 'Settlement',
  结算: 'Settle',
  结算成功: 'Settled successfully',
  立方米: 'm³',
  施工记录详情: 'Record details',
  '审核后不能再修改，是否继续？': 'This can’t be changed after the review. Go on?',
};
