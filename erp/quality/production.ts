/**
 * Inspections of production: of one process, or of a whole work order. The results are entered in sum or line by line,
 * and somebody approves them. `/?open=sysn/view/produceV2/QualityControl/Procedure/MobileAddQC.ashx` begins one.
 */
import type { Field, Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { checkCode, type ProductionCheck } from '../company/production-checks.ts';
import type { Process, WorkOrder } from '../company/work-orders.ts';
import { call, callWith, changes, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  numeric,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { hidden, readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { askForReviewers } from './results.ts';

const root = 'sysn/view/produceV2/QualityControl/';

/** What can be inspected. */
export interface Task {
  id: number;
  title: string;
  order: WorkOrder;
  process?: Process;
}

export interface Kind {
  title: string;
  folder: string;
  /** The pages of the form and of its lines. */
  page: string;
  tasks(orders: WorkOrder[]): Task[];
  /** The fields that say what is inspected. */
  subject(task: Task | undefined): Field[];
  /** The field that the client posts the task in. */
  taskField: string;
}

/** The client puts the chosen business into the address. */
const choice = 'url:Tasks.ashx?qcbusiness=1';

export const processes: Kind = {
  title: '工序质检添加',
  folder: `${root}Procedure/`,
  page: 'MobileAddQC',
  tasks: (orders) =>
    orders.flatMap((order) =>
      order.processes.map((process) => ({
        id: process.id,
        title: `${process.title}（${order.code}）`,
        order,
        process,
      })),
    ),
  subject: (task) => [
    field.select('QCBusiness', '质检业务', 1, field.choices(['工序质检', '自检']), {
      ...required,
      ...tells('OnBusinessChange'),
    }),
    field.link('SJName', '关联质检任务', task, '', {
      ...required,
      autocomplete: { keyevent: { callback: choice }, barevent: { callback: choice } },
    }),
    { ...hidden('SJID', task?.id ?? ''), ...tells('OnTaskChange') },
    hidden('InsQCControlType', 1),
    hidden('UpperLimit', task?.order.quantity ?? 0),
    hidden('BreakQCControlStrategy', 1),
  ],
  taskField: 'SJID',
};

export const workOrders: Kind = {
  title: '派工质检添加',
  folder: `${root}WorkOrder/`,
  page: 'MobileQualityWorkOrderAdd',
  tasks: (orders) =>
    orders.map((order) => ({ id: order.id, title: `${order.product.title}（${order.code}）`, order })),
  subject: (task) => [
    field.link('TaskName', '质检任务', task, 'Tasks.ashx', { ...required, ...tells('OnTaskChange') }),
    hidden('SchemeID', 1),
    hidden('orgNum', task?.order.quantity ?? 0),
    { ...hidden('isExcess', 0), defvalue: '0' },
  ],
  taskField: 'TaskName',
};

const modes = [
  { n: '全检', v: 0 },
  { n: '抽检', v: 1 },
];
const entries = [
  { n: '按总数录入', v: 0 },
  { n: '按明细录入', v: 1 },
];

/** Shown for samples. */
const destruction = field.select(
  'IsDestoryQC',
  '破坏性质检',
  0,
  field.choices(['是']).concat({ n: '否', v: 0 }),
  {
    visible: false,
    nshow: false,
  },
);

/** The task that was chosen on the form, or from which the form was opened. */
function taskOf(request: PageRequest, { tasks, taskField }: Kind): Task | undefined {
  const all = tasks(request.company.workOrders);
  const chosen = request.number(taskField);
  return chosen ? all.find(({ id }) => id === chosen) : request.named(all, 'task');
}

const rate = (dbname: string, title: string, part: string) =>
  field.field('numberbox', dbname, title, '', {
    ...readonly,
    dbtype: 'number',
    numbit: places.number,
    unit: '%',
    formula: `@${part}/@NumTesting*100`,
  });

const shownIf = (isShown: boolean) => ({ visible: isShown, nshow: isShown });

function groups(request: PageRequest, kind: Kind): Group[] {
  const task = taskOf(request, kind);
  const sent = task?.order.quantity ?? '';
  const isByLine = request.number('QTType') === 1;
  // The lines of a work order bring the results themselves.
  const hasSums = isByLine && kind === workOrders;
  const quantity = (dbname: string, title: string, value: number | string = sent) =>
    field.number(dbname, title, value, { ...required, ...(isByLine && readonly), numbit: places.number });
  return [
    field.group('base', '质检信息', [...kind.subject(task), hidden('TaskID', task?.id ?? '')]),
    field.group('result', '质检结果', [
      field.field('radioboxs', 'QTType', '录入方式', Number(isByLine), {
        source: { options: entries },
        ...tells('OnTypeChange'),
      }),
      quantity('SerialNumber', '送检数量'),
      quantity('NumTesting', '质检数量'),
      // What the lines of a process come to doesn't tell the form whether all of it was inspected.
      field.select('QTMode', '质检方式', 0, modes, { ...readonly, ...shownIf(!isByLine) }),
      ...(kind === workOrders
        ? [field.select('QTMode1', '质检方式', 0, modes, { ...readonly, ...shownIf(hasSums) })]
        : []),
      ...(kind === processes ? [destruction] : []),
      quantity('QTConform', '合格数量'),
      quantity('NumScrap', '返工数量', 0),
      quantity('NumBF', '报废数量', 0),
      { ...rate('PassRate', '合格率', 'QTConform'), ...shownIf(!hasSums) },
      ...(kind === workOrders
        ? [field.number('certRate1', '合格率', '', { ...readonly, unit: '%', ...shownIf(hasSums) })]
        : []),
      field.lines('remark', '备注', request.text('remark')),
    ]),
  ];
}

function save(request: PageRequest, kind: Kind) {
  const task = taskOf(request, kind) ?? refuse('请选择质检任务');
  const [sent, tested, passed, rework, scrap] = [
    'SerialNumber',
    'NumTesting',
    'QTConform',
    'NumScrap',
    'NumBF',
  ].map((name) => request.number(name)) as [number, number, number, number, number];
  if (!(tested > 0)) refuse('质检数量必须大于0');
  if (Math.abs(passed + rework + scrap - tested) > 1e-6) refuse('合格、返工、报废数量之和应等于质检数量');
  if (!request.has('reviewers')) return askForReviewers(request);
  if (!request.text('reviewers')) refuse('请选择审批人');
  const { productionChecks, user } = request.company;
  const id = productionChecks.length + 1;
  const { order, process } = task;
  productionChecks.push({
    id,
    code: checkCode(id, day(0)),
    order,
    process,
    inspector: user,
    date: day(0),
    sent,
    tested,
    passed,
    rework,
    scrap,
    remark: request.text('remark'),
  });
  return '保存成功';
}

const results = [
  'UpperLimit',
  'orgNum',
  'TaskID',
  'SerialNumber',
  'NumTesting',
  'QTMode',
  'QTConform',
  'NumScrap',
  'NumBF',
];

/** Sums that the lines bring aren't typed. */
const layout = ({ dbname, nshow, display }: Field) => ({
  dbname,
  nshow,
  newattributes: [{ n: 'display', v: display }],
});

const checkForm = (kind: Kind) =>
  formPage({
    open: (request) => ({ title: kind.title, tools: [], groups: groups(request, kind) }),
    changed(request) {
      if (request.event === 'OnBusinessChange') return {};
      const made = groups(request, kind);
      if (request.event !== 'OnTypeChange') return changes(made, results);
      return { layouts: made.map((group) => ({ ...group, fields: group.fields.map(layout) })) };
    },
    save: (request) => save(request, kind),
  });

// The lines

interface Line {
  id: number;
  number: number;
  quantity: number;
  /** What was saved of it, by the names of the columns. */
  entered?: Record<string, string>;
}

const counted = (dbname: string, title: string, cell: (line: Line) => number) =>
  input<Line>(dbname, title, (line) => line.entered?.[dbname] ?? cell(line).toFixed(places.number), {
    ...numeric,
    notnull: 1,
  });

const columns: DetailColumn<Line>[] = [
  carried('id', ({ id }) => id),
  info('ctrlCol', '明细', ({ number }) => `明细${number}`, { uitype: 'none' }),
  input('OriSeralNumber', '序列号', ({ entered }) => entered?.OriSeralNumber ?? ''),
  counted('SerialNumber', '送检数量', ({ quantity }) => quantity),
  counted('NumTesting', '质检数量', ({ quantity }) => quantity),
  counted('QTConform', '合格数量', ({ quantity }) => quantity),
  counted('NumScrap', '返工数量', () => 0),
  counted('NumBF', '报废数量', () => 0),
];

/** Lines of work orders are split, for which they know what was sent before. */
const splitColumns: DetailColumn<Line>[] = [
  ...columns.map((column) =>
    column.header.dbname === 'ctrlCol'
      ? { ...column, header: { ...column.header, dbname: 'LineTag' } }
      : column,
  ),
  carried('OldSerialNumber', ({ quantity }) => quantity),
];

const linesForm = (kind: Kind) => {
  const list = kind === processes ? 'mxlvw' : 'detaillvf';
  const shown = kind === processes ? columns : splitColumns;
  const keyOf = ({ path, query }: PageRequest) =>
    `${path}?${query.get(kind === processes ? 'SJID' : 'ordQT')}`;

  return formPage({
    open(request) {
      const quantity = request.number('SerialNumber') || 1;
      const known = request.session.forms.get(keyOf(request)) as Line[] | undefined;
      const lines = new OpenLines('', known ?? [{ id: 1, number: 1, quantity }]);
      return {
        title: '质检明细',
        tools: [],
        groups: [field.group('details', '质检明细', [detailList(list, '质检明细', shown, lines)])],
      };
    },
    held: (request) => readList(request.text(list)),
    changed(request, rows) {
      const line = { id: 0, number: rows.length + 1, quantity: 0 };
      const added = {
        headers: shown.map(({ header }) => ({ name: header.dbname })),
        rows: [shown.map(({ cell }) => cell(line))],
      };
      return run(request, callWith('Bill.ListViewAddRows', { name: list }, added));
    },
    save(request, rows) {
      const names = ['NumTesting', 'SerialNumber', 'QTConform', 'NumScrap', 'NumBF'];
      const [tested = 0, sent = 0, ...results] = names.map((name) =>
        rows.reduce((sum, row) => sum + Number(row[name]), 0),
      );
      if (Math.abs(results.reduce((sum, one) => sum + one) - tested) > 1e-6)
        refuse('合格、返工、报废数量之和应等于质检数量');
      const more =
        kind === processes ? [Number(tested < sent), places.number] : [places.number, places.number];
      const lines = rows.map((entered, place): Line => {
        const number = place + 1;
        return { id: number, number, quantity: Number(entered.SerialNumber), entered };
      });
      request.session.forms.set(keyOf(request), lines);
      return run(
        request,
        call('app.sendMessage', 'wadetialpagesaved', [tested, sent, ...results, ...more].join('_')),
        call('ui.close'),
      );
    },
  });
};

// The approval

const found = (dbname: string, title: string, value: number) =>
  field.number(dbname, title, value, { ...readonly, unit: '件' });

const resultsOf = (check: ProductionCheck, { company }: PageRequest): Field[] => {
  return [
    field.text('subject', '质检对象', check.process?.title ?? check.order.product.title, readonly),
    found('NumTesting', '质检数量', check.tested),
    found('QTConform', '合格数量', check.passed),
    found('NumScrap', '返工数量', check.rework),
    found('NumBF', '报废数量', check.scrap),
    // The client works it out where it doesn't write the results up.
    ...(check.process ? [] : [rate('PassRate', '合格率', 'QTConform')]),
    field.field('checkboxs', 'items', '检验项目', '1,2', {
      ...readonly,
      source: { options: field.choices(['外观', '尺寸', '性能']) },
    }),
    field.text('remark', '备注', check.remark, readonly),
    field.field('picturebox', 'photos', '现场照片', '3,4', {
      ...readonly,
      files: company.files.posted('3,4'),
    }),
    field.field('uploadbox', 'records', '检验记录', '2', { ...readonly, files: company.files.posted('2') }),
  ];
};

const checkOf = (request: PageRequest) =>
  request.named(request.company.productionChecks) ?? refuse('该质检单不存在');

const approval = formPage({
  open(request) {
    const check = checkOf(request);
    return {
      title: '审批执行',
      groups: [
        field.group('base', '质检单', [field.text('code', '质检编号', check.code, readonly)]),
        // The client writes up the results of processes.
        field.group(check.process ? 'QCProjectGroup' : 'results', '质检结果', resultsOf(check, request)),
        field.group('approve', '审批意见', [
          field.select('result', '审批结果', 1, field.choices(['同意', '否决']), required),
          field.lines('opinion', '审批意见', ''),
        ]),
      ],
      tools: [saveButton('提交')],
    };
  },
  save(request) {
    const check = checkOf(request);
    if (check.isApproved !== undefined) refuse('该质检单已审批');
    check.isApproved = request.number('result') === 1;
    return '审批成功';
  },
});

const pagesOf = (kind: Kind): Pages => ({
  [`${kind.folder}${kind.page}.ashx`]: checkForm(kind),
  [`${kind.folder}${kind.page}Mx.ashx`]: linesForm(kind),
  [`${kind.folder}MobileApprovalQC.ashx`]: approval,
  [`${kind.folder}Tasks.ashx`]: listPage<Task>({
    title: '质检任务',
    rows: ({ company }) => kind.tasks(company.workOrders),
    search: ({ title, order }) => [title, order.code],
    columns: [
      { dbname: 'Title', caption: '任务主题', value: ({ title }) => title },
      { dbname: 'product', caption: '生产产品', value: ({ order }) => order.product.title },
      { dbname: 'num', caption: '数量', value: ({ order }) => order.quantity, places: places.number },
      { dbname: 'ID', value: ({ id }) => id },
    ],
  }),
});

export const pages: Pages = { ...pagesOf(processes), ...pagesOf(workOrders) };

export const english = {
  检验记录: 'Records',
  工序质检添加: 'Inspect a process',
  质检业务: 'Kind of inspection',
  工序质检: 'By the quality team',
  自检: 'By the worker',
  录入方式: 'Enter',
  按总数录入: 'Totals',
  按明细录入: 'Line by line',
  送检数量: 'Sent',
  破坏性质检: 'Destroys the sample',
  质检单: 'Inspection',
  质检对象: 'Inspected',
  检验项目: 'Checked',
  外观: 'Looks',
  尺寸: 'Size',
  性能: 'Performance',
  质检数量必须大于0: 'The inspected quantity must be above 0',
  '合格、返工、报废数量之和应等于质检数量': 'What passed and failed must add up to what was inspected',
  该质检单已审批: 'This inspection has been decided on',
};
