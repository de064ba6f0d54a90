/**
 * The work on a construction is reported: who worked at which price, and which materials and machines were used.
 * `/?open=sysn/view/sales/construction/ConstructionReport.ashx` opens a report on the work of a day.
 */
import type { ColumnHeader } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { round } from '../company/prices.ts';
import type { Employee } from '../company/staff.ts';
import { call, callWith, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  cellValue,
  type DetailColumn,
  detailList,
  encoded,
  info,
  input,
  numeric,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { addSiteRecord } from './site-lists.ts';

const folder = 'sysn/view/sales/construction/';

/** What is paid for work, and how much of it the project has left. */
interface Price {
  id: number;
  title: string;
  type: number;
  unit: number;
  price: number;
  left: number;
}

/** A material or a machine on the site. */
interface Item {
  id: number;
  title: string;
  unit: string;
  /** What was used until now. */
  used: number;
}

const site = records(() => ({
  prices: [
    { id: 1, title: 'DG-01 桥架安装', type: 1, unit: 1, price: 65, left: 40 },
    { id: 2, title: 'HG-02 管道焊接', type: 2, unit: 1, price: 80, left: 12 },
    { id: 3, title: 'QZ-01 吊装指挥', type: 3, unit: 2, price: 520, left: 3 },
  ] as Price[],
  materials: [
    { id: 1, title: '镀锌钢管 DN50', unit: '米', used: 36 },
    { id: 2, title: '电缆桥架 200×100', unit: '米', used: 0 },
    { id: 3, title: '膨胀螺栓 M10', unit: '套', used: 80 },
  ] as Item[],
  machines: [
    { id: 1, title: '汽车吊 25吨', unit: '台班', used: 2 },
    { id: 2, title: '电焊机', unit: '台班', used: 0 },
    { id: 3, title: '高空作业车', unit: '台班', used: 1 },
  ] as Item[],
}));

/** The crew of the site. */
const crew = ({ staff }: Company) => staff.slice(0, 8);

interface Work {
  id: number;
  worker: Employee;
  price: Price;
}

const workTypes = field.choices(['电工', '焊工', '起重工']);
const workUnits = field.choices(['小时', '天']);

const index = <Line>(originaltitle: string): DetailColumn<Line> => ({
  header: { dbname: '@indexcol', uitype: 'lvwindexcol', display: 'editable', nshow: true, originaltitle },
  cell: () => '',
  shown: true,
});
const money: ColumnHeader = {
  uitype: 'moneybox',
  dbtype: 'money',
  numbit: places.money,
  display: 'readonly',
};
const followed = (options: typeof workTypes): ColumnHeader => ({
  uitype: 'selectbox',
  source: { options },
  display: 'readonly',
});
const picked = (page: string): ColumnHeader => {
  const callback = `url:${page}`;
  const autocomplete = { keyevent: { callback }, barevent: { callback } };
  return { uitype: 'linkbox', notnull: 1, autocomplete } as ColumnHeader;
};

const workColumns: DetailColumn<Work>[] = [
  index('人工'),
  input(
    'UserId',
    '施工人员',
    ({ worker }) => encoded({ id: worker.id, title: worker.name }),
    picked('Crew.ashx'),
  ),
  input('WorkPriceDetailId', '工价', ({ price }) => encoded(price), {
    ...picked('WorkPrices.ashx'),
    ...tells('WorkPriceChange'),
  }),
  input('WorkType', '工种', ({ price }) => price.type, followed(workTypes)),
  input('UnitPrice', '单价', ({ price }) => price.price, money),
  input('WorkUnit', '单位', ({ price }) => price.unit, followed(workUnits)),
  input('WorkHour', '工作时长', () => '', { ...numeric, min: 0 }),
  input('TotalPrice', '金额', () => '', money),
  carried('MaxNum', ({ price }) => price.left),
];
const materialColumns: DetailColumn<Item>[] = [
  carried('id', ({ id }) => id),
  info('title', '材料', ({ title }) => title),
  info('used', '累计用量', ({ used, unit }) => `${used} ${unit}`),
  { header: { dbname: 'unitname' }, cell: ({ unit }) => unit },
  { header: { ...quantityColumn, dbname: 'Num', title: '本次用量' }, cell: () => 0, shown: true },
];
const machineColumns: DetailColumn<Item>[] = [
  index('设备'),
  carried('ListID', ({ id }) => id),
  info('title', '设备', ({ title }) => title),
  info('used', '累计台班', ({ used, unit }) => `${used} ${unit}`),
  input('amount', '使用台班', () => 0, { ...numeric, min: 0 }),
];

/** The button above a list, with the page on which its rows are picked. */
const adding = (dbname: string, title: string, page: string) =>
  field.addingButtons('Button_Report', { dbname, title, htmlattrs: `/${folder}${page}?project=@[project]` });

const WORK = 'ConstructionReportLaborCost';
const MATERIALS = 'ConstructionReportMaterialList';
const MACHINES = 'ConstructionMachinerysList';

const list = <Line extends { id: number }>(
  dbname: string,
  title: string,
  columns: DetailColumn<Line>[],
  lines: Line[],
) => detailList(dbname, title, columns, new OpenLines('', lines));

/** As on the day before: three people, and what they used most. */
function groups({ company }: PageRequest) {
  const { prices, materials, machines } = site(company);
  const work = prices.map((price, at): Work => ({ id: at + 1, worker: crew(company)[at]!, price }));
  return [
    field.group('base', '基本信息', [
      field.text('project', '工程项目', company.projects[0]!.title, readonly),
      field.date('date1', '施工日期', day(0), required),
    ]),
    field.group(WORK, '人工明细', [list(WORK, '人工明细', workColumns, work)]),
    field.group(MATERIALS, '材料明细', [
      adding('ScanfButtonCL', '添加材料', 'SiteMaterials.ashx'),
      list(MATERIALS, '材料明细', materialColumns, materials.slice(0, 2)),
    ]),
    field.group(MACHINES, '设备明细', [
      adding('ScanfButtonSB', '添加设备', 'PlannedMachines.ashx'),
      list(MACHINES, '设备明细', machineColumns, machines.slice(0, 2)),
    ]),
  ];
}

const itemOf = (items: Item[], id: unknown) =>
  items.find((one) => one.id === Number(id)) ?? refuse('明细已变更，请重新打开');

/** What is wrong with single rows stands below their fields. */
function save(request: PageRequest) {
  const { prices, materials, machines } = site(request.company);
  const work = readList(request.text(WORK)).map(({ WorkPriceDetailId, WorkHour }) => ({
    price: prices.find(({ id }) => id === Number(WorkPriceDetailId)) ?? refuse('请选择工价'),
    hours: Number(WorkHour),
  }));
  const wrong = work.flatMap(({ price, hours }, place) => {
    if (!(hours > 0)) return [{ place, text: '请填写工作时长' }];
    return hours > price.left ? [{ place, text: '超过剩余工作量' }] : [];
  });
  if (wrong.length) {
    const rows = wrong.map(({ place }) => place).join(',');
    const texts = wrong.map(({ text }) => text).join('|@@|');
    const show = call('window.ListView.SVR_ShowCellsVerifyInfo', WORK, rows, 'WorkHour', texts);
    return run(request, call('ui.toast', '请检查人工明细'), show);
  }
  const used = [
    ...readList(request.text(MATERIALS)).map(({ id, Num }) => ({ item: itemOf(materials, id), amount: Num })),
    ...readList(request.text(MACHINES)).map(({ ListID, amount }) => ({
      item: itemOf(machines, ListID),
      amount,
    })),
  ];
  for (const { price, hours } of work) price.left -= hours;
  for (const { item, amount } of used) item.used += Number(amount);
  addSiteRecord(request.company, 'ConstructionReportList', {
    title: [...new Set(work.map(({ price }) => price.title))].join('、'),
    project: request.company.projects[0]!.title,
    date: request.text('date1'),
    // Some work is counted in days of eight hours.
    amount: round(work.reduce((sum, { price, hours }) => sum + hours * (price.unit === 2 ? 8 : 1), 0)),
    unit: '小时',
    state: '待审批',
  });
  return '汇报成功';
}

/** Makes rows of what was picked. */
function rowsOf(request: PageRequest) {
  const { materials, machines } = site(request.company);
  const isMachine = request.text('addProductType') === '2';
  const columns = isMachine ? machineColumns : materialColumns;
  const chosen = request.json<{ id: number }[]>('__lvwcurrowdata') ?? [];
  const items = chosen.map(({ id }) => itemOf(isMachine ? machines : materials, id));
  const headers = columns.map(({ header }) => ({ name: header.dbname }));
  const rows = items.map((item) => columns.map(({ cell }) => cell(item)));
  return { scripttext: callWith('Bill.ListViewAddRows', { headers, rows }) };
}

const report = formPage({
  open: (request) => ({ title: '施工汇报', groups: groups(request) }),
  /** Another price was chosen: there may be less work left at it. */
  cellChanged(request) {
    const cells = request.json<unknown[]>('__currrowdata') ?? [];
    const chosen = Number(cellValue(cells[request.number('__cellindex')]));
    const price = site(request.company).prices.find(({ id }) => id === chosen);
    return { newdatas: price && [{ rowindex: 0, celldbname: 'maxnum', newvalue: String(price.left) }] };
  },
  save,
  others: { ListViewRowAdd: rowsOf },
});

const crewList = listPage<Employee>({
  title: '施工人员',
  rows: ({ company }) => crew(company),
  search: ({ name, post }) => [name, post],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ name }) => name },
    { dbname: 'post', caption: '职务', value: ({ post }) => post },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

const priceList = listPage<Price>({
  title: '工价',
  rows: ({ company }) => site(company).prices,
  search: ({ title }) => [title],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'Price', caption: '单价', value: ({ price }) => price, places: places.money },
    { dbname: 'left', caption: '剩余工作量', value: ({ left }) => left, places: places.number },
    { dbname: 'Unit', value: ({ unit }) => unit },
    { dbname: 'WorkTypeID', value: ({ type }) => type },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

/** What isn't listed yet is ticked, and goes to the report. */
const choice = (title: string, kind: string, items: (request: PageRequest) => Item[]) =>
  formPage({
    open: (request) => ({
      title,
      tools: [saveButton('选好了')],
      groups: [
        field.group('base', '', [
          field.field('checkboxs', 'chosen', kind, '', {
            source: { options: field.options(items(request)) },
            ...required,
          }),
        ]),
      ],
    }),
    save(request) {
      const rows = request
        .text('chosen')
        .split(',')
        .filter(Boolean)
        .map((id) => ({ id: Number(id) }));
      if (!rows.length) refuse('请选择');
      const send = call('app.sendMessage', 'sd-select-product', JSON.stringify(rows));
      return run(request, send, call('ui.close'));
    },
  });

const plannedMachines = choice('计划设备', '设备', (request) => {
  const listed = readList(request.text(MACHINES)).map(({ ListID }) => Number(ListID));
  return site(request.company).machines.filter(({ id }) => !listed.includes(id));
});

export const pages: Pages = {
  [`${folder}ConstructionReport.ashx`]: report,
  [`${folder}Crew.ashx`]: crewList,
  [`${folder}WorkPrices.ashx`]: priceList,
  [`${folder}SiteMaterials.ashx`]: choice('现场材料', '材料', ({ company }) => site(company).materials),
  [`${folder}PlannedMachines.ashx`]: plannedMachines,
};

export const english = {
  施工汇报: 'Construction report',
  施工日期: 'Date of work',
  人工: 'Worker ',
  人工明细: 'Workers',
  施工人员: 'Worker',
  工价: 'Price code',
  工种: 'Trade',
  电工: 'Electrician',
  焊工: 'Welder',
  起重工: 'Rigger',
  工作时长: 'Work done',
  材料明细: 'Materials',
  材料: 'Material',
  本次用量: 'Used now',
  累计用量: 'Used so far',
  累计台班: 'Shifts so far',
  设备明细: 'Machines',
  使用台班: 'Shifts',
  添加材料: 'Add materials',
  添加设备: 'Add machines',
  现场材料: 'Materials on the site',
  计划设备: 'Planned machines',
  剩余工作量: 'Work left',
  请检查人工明细: 'Check the workers',
  请选择工价: 'Choose a price code',
  请填写工作时长: 'Enter the work done',
  超过剩余工作量: 'More than is left',
  '明细已变更，请重新打开': 'The lines have changed. Open the report again',
  台班: 'shifts',
  小时: 'h',
  米: 'm',
};
