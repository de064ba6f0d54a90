/**
 * The work on a whole order is reported at once: who did which process, or which task of it, and how much of it passed.
 * `/?open=sysn/view/produceV2/ProcedureProgres/ProcessReportWAReport_Mobile.ashx` opens the report; a quantity can be
 * split into lines.
 */
import type { Cell, ColumnHeader, Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { Process, WorkOrder } from '../company/work-orders.ts';
import { call, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  input,
  numeric,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { folder, openQuantity, type Step, stepOf, steps } from '../production/process-reports.ts';
import { machines, type Task, tasksOf } from '../production/process-tasks.ts';
import { toolsButton } from '../production/process-tools.ts';
import { addReport, workersNamed } from '../production/reported-work.ts';

// The processes of the report

/** One row: a process, or a further task of it. */
interface Line {
  id: number;
  /**
   * Counted from 0 over the whole table, not within a process; `id` is the same number.
   */
  place: number;
  process: Process;
  task: Task;
  /** What processes and tasks are called: a word and a number. */
  head: string;
  part: string;
  quantity: number;
}

/** Markup that the client only reads for what the row offers. */
const offering = (command: string, text: string) => `<span onclick="window.${command}(this)">${text}</span>`;

/**
 * The text of a linked cell: `__json:` and an object with the id as `fieldvalue` and the title as
 * its link. Saving and the events expect the bare id back, as in `Number(WFPAID)`.
 */
const chosen = ({ id, title }: { id: number; title: string }) =>
  `__json:${JSON.stringify({ fieldvalue: id, links: [{ title, url: '' }] })}`;

const picker = (page: string) => ({ callback: `url:${page}` });
const picked = (page: string): ColumnHeader => ({
  uitype: 'linkbox',
  autocomplete: { keyevent: picker(page), barevent: picker(page) },
});
const label: ColumnHeader = { uitype: 'none', cansave: 1 };
const time: ColumnHeader = { uitype: 'datebox', type: 'datetime', ...field.tells('OnTimeChange') };
const quantity: ColumnHeader = { ...numeric, ...field.tells('OnQuantityChange') };
const lineButton: ColumnHeader = { uitype: 'none', nshow: false, cansave: 0 };

/**
 * The order of the columns counts: a changed row arrives as a bare array, and `place` finds a cell
 * in it by the position here. `save` and `orderChosen` read posted rows by name instead, so a
 * renamed column has to be renamed there and in the calls of `update` too.
 */
const columns: DetailColumn<Line>[] = [
  carried('Sort', ({ place }) => place),
  carried('ProIndex', ({ place }) => place + 1),
  input('ctrlCol', '工序', ({ head }) => offering('InsertRow', head), label),
  input(
    'WFPAID',
    '工序',
    ({ process }) => chosen(process),
    picked('../ProcedureProgres/OrderProcesses.ashx?order=@[workassignId]'),
  ),
  input('taskCol', '任务', ({ part }) => offering('TaskDeleteRow', part), label),
  input('Cateid', '生产人员', ({ task }) => chosen(task.worker), {
    ...picked('../../office/staff/StaffChoice.ashx'),
    ...field.tells('OnWorkersChange'),
  }),
  input('WageShareRole', '工资分摊', () => 1, {
    uitype: 'selectbox',
    source: {
      options: field.choices(['平分', '按能力系数', '按工作时长', '手动填写比例', '每个人按总价']),
    },
  }),
  input('MachineID', '设备', ({ task }) => task.machine, {
    uitype: 'selectbox',
    source: { options: field.options(machines) },
  }),
  input('HgNum', '合格数量', ({ quantity }) => quantity, quantity),
  input('BfNum', '报废数量', () => 0, quantity),
  input('HgNum_Btn', '', () => offering('EditLines', '编辑明细'), lineButton),
  input('BfNum_Btn', '', () => offering('EditLines', '编辑明细'), lineButton),
  input('ExecDateBegin', '开始时间', () => `${day(0)} 08:00:00`, time),
  input('ExecDate', '完成时间', () => `${day(0)} 17:00:00`, time),
  input('Wtime', '工时（小时）', ({ quantity }) => hours(quantity), {
    uitype: 'textbox',
    display: 'readonly',
  }),
  input('BtnAppointTools', '指定用具', () => '', {
    uitype: 'linkbox',
    remark: '@ToolsStatus',
    ...toolsButton('@{WFPAID}'),
    cansave: 0,
  }),
  carried('ToolsStatus', () => '未指定'),
  carried('ToolsJsonResult', () => ''),
  carried('IsHasUseTools', () => 1),
  carried('TaskID', ({ task }) => task.id),
  carried('IsMxShow', () => 0),
  carried('WfpaName', ({ process }) => process.title),
];
const place = (name: string) => columns.findIndex(({ header }) => header.dbname === name);

/** Ten pieces take an hour. */
const hours = (pieces: number) => (pieces ? (pieces / 10).toFixed(1) : '');

/**
 * Makes one row for each task and shares the open quantity of the process evenly among them. With
 * 100 open and 3 tasks each row starts with 33, and the remainder of 1 is in no row. Without an
 * order there are no rows, which is how the report opens.
 */
function linesOf({ company, session }: PageRequest, order?: WorkOrder): Line[] {
  const [processWord, taskWord] = session.isChinese ? ['工序', '任务'] : ['Process ', 'Task '];
  const lines = (order?.processes ?? []).flatMap((process, index) => {
    // `tasksOf` must have an entry for the process; the `!` hides a missing one from the type
    // check, and the next line would then fail.
    const tasks = tasksOf(company).get(process.id)!;
    const quantity = Math.floor(openQuantity({ order: order!, process }) / tasks.length);
    const head = `${processWord}${index + 1}`;
    return tasks.map((task, part) => ({ process, task, head, part: `${taskWord}${part + 1}`, quantity }));
  });
  // The rows are numbered after they are flattened, because `part` starts again with each process.
  // Two processes with 2 and 1 tasks give the places 0, 1 and 2 under the heads 1, 1 and 2.
  return lines.map((line, place) => ({ ...line, id: place, place }));
}

/**
 * Serves both the empty report and, through `withOrder`, the answer that fills it, so `wpGp` and
 * `wplvw` have to agree with the names there.
 */
const processes = (request: PageRequest, order?: WorkOrder): Group =>
  field.group('wpGp', '工序', [
    detailList('wplvw', '工序', columns, new OpenLines('', linesOf(request, order))),
  ]);

/** The report takes the processes of an order in the place of those that it has. */
const withOrder = (request: PageRequest, order: WorkOrder) => ({
  layouts: [
    {
      dbname: 'base',
      fields: [
        { dbname: 'workassignId', newattributes: [{ n: 'value', v: order.id }] },
        { dbname: 'workassignTitle', nshow: true, newattributes: [{ n: 'value', v: order.code }] },
      ],
    },
    { dbname: 'wpGp', visible: true, fields: [{ dbname: 'wplvw', nshow: true, updated: true }] },
  ],
  newbill: { groups: [processes(request, order)] },
});

/**
 * Empty text becomes 0 and text that is no number becomes NaN; unless an order has that id, the
 * request is refused.
 */
const orderNamed = ({ company }: PageRequest, id: number | string): WorkOrder =>
  company.workOrders.find((order) => order.id === Number(id)) ?? refuse('请选择派工单');

/** New cells of a row. */
const update = (row: number | string, cells: Record<string, Cell>) =>
  Object.entries(cells).map(([column, value]) =>
    call('window.ListView.SVR_UpdateCellsValue', 'wplvw', Number(row), column, value, false),
  );

// What changes in the report

function orderChosen(request: PageRequest) {
  const order = orderNamed(request, request.number('workassignId'));
  // The first row is enough to tell which order the report holds, as `linesOf` fills the rows from
  // a single order.
  const reported = readList(request.text('wplvw'))[0];
  const before = steps(request).find(({ process }) => process.id === Number(reported?.WFPAID))?.order;
  // With no earlier order the rows are put in at once, and choosing the same order again fills
  // them afresh.
  if (!before || before === order) return withOrder(request, order);
  // The client gets both orders to ask about; the exchange itself is left to `replaceWA`.
  return run(request, call('window.AddConfirm2', order.id, order.code, before.id, before.code));
}

function processChosen(request: PageRequest) {
  // The text has the form row, something, id: from `2,x,15` the row is 2 and the process 15, and
  // the middle part is not used.
  const [row = '', , id] = request.text('callctrldata').split(',');
  const step = stepOf(request, Number(id));
  const { process } = step;
  // The whole open quantity goes into the row, not a share for each task as in `linesOf`.
  const open = openQuantity(step);
  return run(
    request,
    ...update(row, {
      WFPAID: chosen(process),
      WfpaName: process.title,
      HgNum: open.toFixed(places.number),
      Wtime: hours(open),
    }),
  );
}

/**
 * The keys are of two kinds, names of events and values of `callctrl`, so a new key must not clash
 * with either. The type allows undefined because a request can name something that has no handler
 * here.
 */
const events: Record<string, ((request: PageRequest) => object) | undefined> = {
  OnWorkAssignChange: orderChosen,
  wpChooseCallback: processChosen,
  replaceWA: (request) => withOrder(request, orderNamed(request, request.text('callctrldata'))),
};

function rowChanged(request: PageRequest) {
  const row = request.json<string[]>('__currrowdata') ?? [];
  // 25 good and 5 scrapped pieces make 30, so `hours` gives 3.0. An empty cell counts as 0; a sum
  // of 0 or NaN leaves the time empty.
  const pieces = Number(row[place('HgNum')]) + Number(row[place('BfNum')]);
  return run(request, ...update(request.text('__rowindex'), { Wtime: hours(pieces) }));
}

// Saving

function save(request: PageRequest) {
  // The rows are gone through twice: first for the checks, then for the recording. In a single
  // loop a refusal would leave the earlier rows recorded.
  const rows = readList(request.text('wplvw'));
  if (!rows.length) refuse('请选择派工单');
  const reported = new Map<Step, { good: number; scrap: number }>();
  for (const { WFPAID, HgNum, BfNum } of rows) {
    const step = stepOf(request, Number(WFPAID));
    // Several rows can belong to one process. The step is matched by its process, so the rows add
    // up even if `stepOf` makes a new object on each call.
    const known = [...reported.keys()].find(({ process }) => process === step.process) ?? step;
    const { good, scrap } = reported.get(known) ?? { good: 0, scrap: 0 };
    reported.set(known, { good: good + Number(HgNum), scrap: scrap + Number(BfNum) });
  }
  // The sum is compared, not the single row: with 100 open, two rows of 60 each fit alone, but 120
  // together is refused.
  for (const [step, { good, scrap }] of reported)
    if (good + scrap > openQuantity(step)) refuse(`汇报数量超过待汇报数量：${step.process.title}`);
  // This has to stay ahead of the loop that records, so that the question comes before any work is
  // booked.
  if (rows.some(({ BfNum }) => Number(BfNum) > 0)) request.confirm('有报废产品，是否已经核验？');
  for (const { WFPAID, Cateid = '', WageShareRole, HgNum, BfNum } of rows) {
    const [good, scrap] = [Number(HgNum), Number(BfNum)];
    // Rows without a quantity record nothing; a quantity that is no number is skipped as well.
    if (!(good + scrap)) continue;
    const { process } = stepOf(request, Number(WFPAID));
    const workers = workersNamed(request.company, Cateid);
    // Rework is 0 as the report has no column for it. A missing or unreadable way of sharing the
    // wages falls back to 1, the value that the column starts with.
    addReport(request.company, { process, workers, good, rework: 0, scrap }, Number(WageShareRole) || 1);
  }
  return run(request, call('window.AfterSaveConfim'));
}

const report = formPage({
  open: (request) => ({
    title: '按单汇报',
    tools: [saveButton('提交')],
    groups: [
      field.group('base', '汇报信息', [
        field.link('workassignTitle', '派工/返工单', undefined, '', {
          autocomplete: {
            keyevent: picker('OrdersToReport.ashx'),
            barevent: picker('OrdersToReport.ashx'),
            returndatacols: 'workassignId=ID',
          },
          ...field.required,
          ...field.tells('OnWorkAssignChange'),
        } as object),
        field.hidden('workassignId', ''),
        field.hidden('callctrl', ''),
        field.hidden('callctrldata', ''),
      ]),
      processes(request),
    ],
  }),
  // An event with a handler of its own wins over `callctrl`; with neither the answer is empty.
  changed: (request) => (events[request.event] ?? events[request.text('callctrl')])?.(request) ?? {},
  cellChanged: rowChanged,
  save,
});

/** A code stands for its order. */
export function scanOrder(request: PageRequest) {
  const code = request.text('__currcodetext');
  const order = request.company.workOrders.find((one) => one.code === code) ?? refuse('没有登记的条码');
  return { ...withOrder(request, order), scripttext: call('ui.close') };
}

// The lines behind a quantity

interface Part {
  id: number;
  quantity: number;
  batch: string;
  reason: number;
}

/** By the row of the report, and the quantity in it. */
const partsOf = records(() => new Map<string, Part[]>());

/**
 * Both `open` and `save` derive the key from the query, so the two requests need the same
 * parameters. Order 3, process 15, task 2 and `isHg` 1 give `3 15 2 1`. A value of `isHg` other
 * than 1 means scrap.
 */
function subject({ query }: PageRequest) {
  const isGood = query.get('isHg') === '1';
  const [name, title] = isGood ? ['hgNum', '合格数量'] : ['bfNum', '报废数量'];
  const key = ['WAID', 'WFPAID', 'TaskID', 'isHg'].map((part) => query.get(part)).join(' ');
  return { isGood, name: name!, title: title!, key };
}

const quantityLines = formPage({
  open(request) {
    const { isGood, name, title, key } = subject(request);
    // A saved split wins over the quantity in the address; without one the page starts with a
    // single line that holds the whole `num`.
    const parts = partsOf(request.company).get(key) ?? [
      { id: 1, quantity: Number(request.query.get('num')), batch: '', reason: 1 },
    ];
    const partColumns: DetailColumn<Part>[] = [
      carried('ID', ({ id }) => id),
      input(name, title, (part) => part.quantity.toFixed(places.number), numeric),
      input('batch', '批号', ({ batch }) => batch),
    ];
    const reason = input<Part>('reason', '报废原因', (part) => part.reason, {
      uitype: 'selectbox',
      source: { options: field.choices(['尺寸超差', '表面划伤', '材料缺陷']) },
    });
    return {
      title: `${title}明细`,
      tools: [],
      groups: [
        field.group('head', '', [
          { ...field.hidden('key', ''), defvalue: key },
          field.hidden('callctrl', ''),
          field.text('procedure', '工序', request.query.get('procedure') ?? '', field.readonly),
        ]),
        field.group('lines', '产量明细', [
          detailList(
            'parts',
            '明细',
            isGood ? partColumns : [...partColumns, reason],
            new OpenLines('', parts),
          ),
        ]),
      ],
    };
  },
  save(request) {
    const { name, key } = subject(request);
    // The lines are numbered anew from 1 in the order posted. `row[name]` reads `hgNum` or
    // `bfNum`, the name that the column got in `open`.
    const parts = readList(request.text('parts')).map((row, id) => ({
      id: id + 1,
      quantity: Number(row[name]),
      batch: row.batch ?? '',
      reason: Number(row.reason),
    }));
    // The negated form also catches NaN, which `quantity <= 0` would let through.
    if (parts.some(({ quantity }) => !(quantity > 0))) refuse('数量必须大于0');
    partsOf(request.company).set(key, parts);
    // Lines of 30 and 12.5 send their sum 42.5, with as many decimals as `places.number` says. The
    // split stays in `partsOf`; the report itself reads the quantity in its row.
    const sum = parts.reduce((total, part) => total + part.quantity, 0).toFixed(places.number);
    return run(request, call('app.sendMessage', 'wadetialpagesaved', `${sum}_0`), call('ui.close'));
  },
});

export const pages: Pages = {
  [`${folder}ProcessReportWAReport_Mobile.ashx`]: report,
  [`${folder}ProcessReportWAReportDetail_Mobile.ashx`]: quantityLines,
  [`${folder}OrdersToReport.ashx`]: listPage<WorkOrder>({
    title: '选择派工单',
    rows: ({ company }) => company.workOrders,
    search: ({ code, product }) => [code, product.title],
    columns: [
      { dbname: 'title', caption: '派工主题', value: ({ code }) => code },
      { dbname: 'product', caption: '生产产品', value: ({ product }) => product.title },
      { dbname: 'num', caption: '数量', value: ({ quantity }) => quantity },
      { dbname: 'ID', value: ({ id }) => id },
    ],
  }),
  [`${folder}OrderProcesses.ashx`]: listPage<Step>({
    title: '选择工序',
    rows(request) {
      const id = Number(request.query.get('order'));
      // An empty or missing `order` becomes 0 and lists the processes of all orders.
      return steps(request).filter(({ order }) => !id || order.id === id);
    },
    search: ({ order, process }) => [order.code, process.title],
    columns: [
      { dbname: 'title', caption: '工序主题', value: ({ process }) => process.title },
      { dbname: 'order', caption: '派工单', value: ({ order }) => order.code },
      { dbname: 'ID', value: ({ process }) => process.id },
    ],
  }),
};

/**
 * The address is written out here, but built from `folder` in `pages`; the two must name the same
 * page.
 */
export const entries: Entry[] = [
  {
    title: '按单汇报',
    ico: 'production',
    url: 'sysn/view/produceV2/ProcedureProgres/ProcessReportWAReport_Mobile.ashx',
  },
];

/**
 * `quantityLines` builds its titles by adding 明细 to the name of the quantity, so the whole titles
 * 合格数量明细 and 报废数量明细 need keys of their own.
 */
export const english = {
  按单汇报: 'Report by work order',
  '派工/返工单': 'Dispatch Workers/Rework Order',
  选择派工单: 'Select a work order',
  请选择派工单: 'Select a work order',
  新增工序: 'Add a process',
  新增明细: 'Add a line',
  工资分摊: 'Wage sharing',
  '支持扫派工单码、返工单码、周转码': 'Scan the code of a work order, a rework order or a container',
  请扫派工单码: 'Scan the code of a work order',
  选择工序: 'Select a process',
  完成时间: 'End',
  '工时（小时）': 'Working time (hours)',
  编辑明细: 'Edit lines',
  请先选择工序: 'Select a process first',
  该工序已经选择: 'The process has been selected already',
  '就剩一条数据了，禁止删除': 'The last one cannot be deleted',
  '确认要删除该工序？': 'Delete this process?',
  '确认要删除该任务？': 'Delete this task?',
  '已添加的派工单还没有汇报，是否替换?':
    'The work on the present order has not been reported. Replace it by the other one?',
  替换: 'Replace',
  合格数量明细: 'Qualified quantity detail',
  报废数量明细: 'Scrapped quantity detail',
  产量明细: 'Quantities',
  报废原因: 'Reason',
  '有报废产品，是否已经核验？': 'Some products were scrapped. Have they been verified?',
};
