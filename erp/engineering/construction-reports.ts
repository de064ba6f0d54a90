/**
 * The work on a construction is reported: who worked, and which materials and machines were used.
 * `/?open=sysn/view/sales/construction/ConstructionReport.ashx` opens a report on the work of a day.
 */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import {
  type DetailColumn,
  detailList,
  info,
  input,
  numeric,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

const address = 'sysn/view/sales/construction/ConstructionReport.ashx';

interface Line {
  id: number;
  title: string;
  unit: string;
  /** What was used until now. */
  used: number;
}

/** What is on the site, by the lists of the report. */
const site = records(({ staff }: Company) => ({
  ConstructionReportLaborCost: staff
    .slice(0, 3)
    .map(({ id, name }): Line => ({ id, title: name, unit: '小时', used: 0 })),
  ConstructionReportMaterialList: [
    { id: 1, title: '镀锌钢管 DN50', unit: '米', used: 36 },
    { id: 2, title: '电缆桥架 200×100', unit: '米', used: 0 },
  ] as Line[],
  ConstructionMachinerysList: [
    { id: 1, title: '汽车吊 25吨', unit: '台班', used: 2 },
    { id: 2, title: '电焊机', unit: '台班', used: 0 },
  ] as Line[],
}));

type ListName = keyof ReturnType<typeof site>;

/** Workers and machines are numbered, and all about them stands among their fields. */
const index = (originaltitle: string): DetailColumn<Line> => ({
  header: { dbname: '@indexcol', uitype: 'lvwindexcol', display: 'editable', nshow: true, originaltitle },
  cell: () => '',
  shown: true,
});

const columns = (name: string, total: string, amount: string, word?: string): DetailColumn<Line>[] => [
  ...(word ? [index(word)] : []),
  { header: { dbname: 'id', cansave: 1 }, cell: ({ id }) => id },
  info('title', name, ({ title }) => title),
  info('used', total, ({ used, unit }) => `${used} ${unit}`),
  input('amount', amount, () => 0, { ...numeric, min: 0 }),
];

const lists: [name: ListName, title: string, columns: DetailColumn<Line>[]][] = [
  ['ConstructionReportLaborCost', '人工明细', columns('施工人员', '累计工时', '工作时长', '人工')],
  ['ConstructionReportMaterialList', '材料明细', columns('材料', '累计用量', '本次用量')],
  ['ConstructionMachinerysList', '设备明细', columns('设备', '累计台班', '使用台班', '设备')],
];

function save(request: PageRequest) {
  const known = site(request.company);
  const used = lists.flatMap(([name]) =>
    readList(request.text(name)).map(({ id, amount }) => ({
      line: known[name].find((one) => one.id === Number(id)) ?? refuse('明细已变更，请重新打开'),
      amount: Number(amount) || 0,
    })),
  );
  if (!used.some(({ amount }) => amount > 0)) refuse('请填写本次用量');
  for (const { line, amount } of used) line.used += amount;
  return '汇报成功';
}

const report = formPage({
  open: ({ company }) => ({
    title: '施工汇报',
    groups: [
      field.group('base', '基本信息', [
        field.text('project', '工程项目', company.projects[0]!.title, readonly),
        field.date('date1', '施工日期', day(0), required),
      ]),
      ...lists.map(([name, title, columns]) =>
        field.group(name, title, [detailList(name, title, columns, new OpenLines('', site(company)[name]))]),
      ),
    ],
  }),
  save,
});

export const pages: Pages = { [address]: report };

export const entries: Entry[] = [{ title: '施工汇报', ico: 'project', url: address }];

export const english = {
  施工汇报: 'Construction report',
  施工日期: 'Date of work',
  人工: 'Worker ',
  人工明细: 'Workers',
  施工人员: 'Name',
  工作时长: 'Hours',
  材料明细: 'Materials',
  材料: 'Material',
  本次用量: 'Used now',
  累计用量: 'Used so far',
  累计工时: 'Hours so far',
  累计台班: 'Shifts so far',
  设备明细: 'Machines',
  使用台班: 'Shifts',
  请填写本次用量: 'Enter what was used',
  '明细已变更，请重新打开': 'The lines have changed. Open the report again',
  台班: 'shifts',
  小时: 'h',
  米: 'm',
};
