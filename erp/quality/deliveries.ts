/**
 * The inspection of a delivery: all products that an order or a task names, on one page.
 * `/?open=SYSN/view/store/caigouQC/caigouQCMobileBatchAdd.ashx` begins one; with `?scan=1`, it begins with a scan.
 */
import { randomUUID } from 'node:crypto';
import type { CallbackRecord, ColumnHeader, Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { handlings, type InspectedPart, takenAsItIs } from '../company/inspections.ts';
import type { PurchaseOrder } from '../company/orders.ts';
import { round } from '../company/prices.ts';
import type { Receipt, ReceivedLine } from '../company/receipts.ts';
import { call, run } from '../framework/answers.ts';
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
import { serialChoice } from '../framework/serials.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { scanButton } from '../stock/form-parts.ts';
import {
  askForReviewers,
  checkQuantity,
  counts,
  goOn,
  type Inspected,
  readResult,
  record,
  resultOf,
  subject,
  uninspected,
  waiting,
} from './results.ts';

const folder = 'SYSN/view/store/caigouQC/';
const address = (name: string) => `caigouQCMobileBatch${name}.ashx`;

/** A product of a delivery, as far as it was inspected. */
export interface Line extends Inspected {
  id: number;
  /** What becomes of what has failed, by its place among the ways. */
  handling: number;
  /** Those that were looked at, joined by ",". */
  serials: string;
  remark: string;
  parts: InspectedPart[];
}

/** An inspection that someone has begun. */
export class OpenInspection {
  readonly sign: string = randomUUID();
  isSample = false;
  order?: PurchaseOrder;
  task?: Receipt;
  lines: Line[] = [];

  remove(...gone: number[]): void {
    this.lines = this.lines.filter(({ id }) => !gone.includes(id));
  }

  inspect(line: ReceivedLine, quantity: number): void {
    const { id } = line;
    if (this.lines.some((one) => one.id === id)) return;
    const nothing = { sample: 0, failed: 0, handling: 1, serials: '', remark: '', parts: [] };
    this.lines.push({ id, line, quantity, isSample: this.isSample, ...nothing });
  }
}

/** How much has passed, of all or of the sample. */
const all = ({ isSample, sample, quantity }: Line) => (isSample ? sample : quantity);
export const passed = (line: Line) => all(line) - line.failed;
export const share = (part: number, all: number) => (all ? round((part / all) * 100) : 0);

function columnsOf(open: OpenInspection): DetailColumn<Line>[] {
  const { isSample } = open;
  const counted = (dbname: string): ColumnHeader => ({ ...numeric, ...counts(dbname, open) });
  const rate: ColumnHeader = { uitype: 'ratebitbox', unit: '%' };
  const ofSample = (column: DetailColumn<Line>) => ({ ...column, shown: isSample });
  return [
    carried('Id', ({ id }) => id),
    carried('ProductID', ({ line }) => line.line.product.id),
    info('ProductName', '产品名称', ({ line }) => line.line.product.title),
    info('ProductOrder1', '产品编号', ({ line }) => line.line.product.code),
    info('ProductType1', '产品型号', ({ line }) => line.line.product.model),
    input('Recnum', '质检数量', ({ quantity }) => quantity, {
      ...counted('Recnum'),
      ...required,
      min: 0.00000001,
    }),
    ofSample(input('NumQC', '抽检数量', ({ sample }) => sample, counted('NumQC'))),
    ofSample(
      input('QTRate', '抽检比例', (line) => share(line.sample, line.quantity), {
        ...counted('QTRate'),
        ...rate,
      }),
    ),
    input('OkNum', '合格数量', passed, { ...counted('OkNum'), ...required, min: -0.00000001 }),
    input('FailNum', '不合格数量', ({ failed }) => failed, {
      ...counted('FailNum'),
      ...required,
      min: -0.00000001,
    }),
    info('OKRate', '合格率', (line) => share(passed(line), all(line)), { ...rate, cansave: 1 }),
    info('FailRate', '不合格率', (line) => share(line.failed, all(line)), { ...rate, cansave: 1 }),
    input('SpResult', '处理结果', ({ handling }) => handling, {
      uitype: 'selectbox',
      source: { options: field.choices(handlings) },
    }),
    input('xlh', '序列号', ({ serials }) => serials, {
      autocomplete: {
        barico: true,
        barevent: { callback: `url:${address('Serials')}?line=@Id&chosen=@xlh` },
      },
    }),
    input('remark', '备注', ({ remark }) => remark, { maxl: 200 }),
    carried('unitname', ({ line }) => line.line.product.unit),
    carried('Unit', () => 1),
    carried('receipt', ({ line }) => line.order.code),
  ];
}

// The form

const isSampled = [
  { n: '全检', v: 0 },
  { n: '抽检', v: 1 },
];

/** What is inspected: it can be picked or scanned. */
const source = (
  dbname: string,
  title: string,
  chosen: { id: number; title: string } | undefined,
  page: string,
) =>
  field.link(dbname, title, chosen, '', {
    ...required,
    autocomplete: { barevent: { callback: `url:../../../../${folder}${address(page)}` } },
    ...tells(`${page}Change`),
    remark: scanButton('getIntoZJScanfPage'),
    // The client takes a choice that was made anew by its default.
    defvalue: chosen && String(chosen.id),
  });

function groupsOf(request: PageRequest, open: OpenInspection): Group[] {
  const { order, task, lines, isSample, sign } = open;
  const supplier = order?.supplier;
  return [
    field.group('base', '质检信息', [
      ...subject(request, order ? `${order.title}来料质检` : '', order?.title, task?.title),
      source('CaiGouTitle', '关联采购', order && { ...order, id: order.ord }, 'Order'),
      source('TaskTitle', '关联质检任务', task, 'Task'),
      hidden('cgOrd', order?.ord ?? ''),
      hidden('TaskID', task?.id ?? ''),
      hidden('company', supplier?.id ?? ''),
      field.text('GYSName', '供应商', supplier?.title ?? '', readonly),
      field.text('Inspector', '质检人员', request.company.user.name, readonly),
      field.field('radioboxs', 'QTMode', '质检方式', Number(isSample), {
        ...tells('ModeChange'),
        source: { options: isSampled },
      }),
      hidden('formsign', sign),
    ]),
    field.group('lines', '质检明细', [
      detailList('batchlvf', '质检明细', columnsOf(open), new OpenLines('', lines)),
    ]),
  ];
}

/** What is told of a single product comes without a sign: it belongs to what was open last. */
export function openInspection(request: PageRequest): OpenInspection {
  const { forms } = request.session;
  const sign = request.text('formsign');
  const last = () => [...forms.values()].findLast((one) => one instanceof OpenInspection);
  const open = sign ? forms.get(sign) : last();
  return open instanceof OpenInspection ? open : refuse('页面已过期，请关闭后重新打开');
}

/** Takes what was entered for a product; `cell` gives what the client has under a name. */
function takeLine(open: OpenInspection, cell: (name: string) => string | undefined): void {
  const line = open.lines.find(({ id }) => id === Number(cell('Id')));
  if (!line) return;
  line.quantity = Number(cell('Recnum'));
  line.sample = Number(cell('NumQC'));
  line.failed = Number(cell('FailNum'));
  line.handling = Number(cell('SpResult'));
  line.serials = cell('xlh') ?? '';
  line.remark = cell('remark') ?? '';
}

/** Takes what was entered, where the form has sent it. */
export const takeLines = (request: PageRequest, open: OpenInspection): void =>
  readList(request.text('batchlvf')).forEach((row) => takeLine(open, (name) => row[name]));

const inspect = formPage({
  open(request) {
    const open = new OpenInspection();
    request.session.forms.set(open.sign, open);
    const task = request.named(request.company.receipts, 'task');
    if (task) choose(request, open, task);
    const title = request.query.has('scan') ? '扫码来料质检' : '质检添加-多产品';
    return { title, tools: [], groups: groupsOf(request, open) };
  },
  held: openInspection,
  changed(request, open) {
    takeLines(request, open);
    return change(request, open);
  },
  openLine(request, open) {
    takeLine(open, (name) => request.text(name));
    return goOn(request, `${address('MxEdit')}?line=${request.text('__selectlistid')}`);
  },
  deleteLine(request, open) {
    open.remove(request.number('keyfieldvalue'));
    return run(request, call('ui.toast', '删除成功'));
  },
  save(request, open) {
    takeLines(request, open);
    return save(request, open);
  },
  others: {
    SysBillDelete: (request, open) =>
      open.remove(...readList(request.text('batchlvf')).map(({ Id }) => Number(Id))),
  },
});

function change(request: PageRequest, open: OpenInspection): CallbackRecord {
  const { receipts } = request.company;
  switch (request.event) {
    case 'OrderChange': {
      const ord = request.number('cgOrd');
      choose(request, open, receipts.find(({ lines }) => lines[0]!.order.ord === ord)); // prettier-ignore
      break;
    }
    case 'TaskChange':
      choose(request, open, receipts.find(({ id }) => id === request.number('TaskID'))); // prettier-ignore
      break;
    case 'ModeChange':
      open.isSample = request.text('QTMode') === '1';
      for (const line of open.lines) Object.assign(line, { isSample: open.isSample, sample: 0, failed: 0 });
      break;
    case 'OnScanfChildrenSave': {
      const id = request.number('childSaveEventbox');
      const found = waiting(request).find(({ line }) => line.product.id === id) ?? refuse('没有待检的来料');
      open.inspect(found, uninspected(request, found));
    }
  }
  return { newbill: { groups: groupsOf(request, open) } };
}

/** The products of a delivery are inspected together. */
function choose(request: PageRequest, open: OpenInspection, task: Receipt | undefined): void {
  const lines = waiting(request).filter((line) => task?.lines.includes(line));
  if (!task || !lines.length) return refuse('没有待检的来料');
  Object.assign(open, { task, order: task.lines[0]!.order, lines: [] });
  for (const line of lines) open.inspect(line, uninspected(request, line));
}

const lineOf = (request: PageRequest) =>
  request.named(openInspection(request).lines, 'line') ?? refuse('该明细已被删除');

/** The result of one product, and what it is made up of. */
const editLine = formPage({
  open: (request) => ({ title: '明细编辑', tools: [], groups: [resultOf(request, lineOf(request))] }),
  save(request) {
    const line = lineOf(request);
    const { failed, parts } = readResult(request, line);
    Object.assign(line, {
      failed,
      parts,
      sample: line.isSample ? request.number('NumQC') : 0,
      OkJson: request.text('OkJson'),
      FailJson: request.text('FailJson'),
      conclusion: request.text('intro'),
    });
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

/** What comes in small numbers has one on each piece. */
const serials = serialChoice((request) => {
  const { line } = lineOf(request);
  if (line.quantity > 50) refuse('该产品没有序列号');
  const number = (place: number) => `${line.line.product.code}-${line.id + place}`;
  const numbers = Array.from({ length: line.quantity }, (_, place) => number(place));
  return { numbers, chosen: request.query.get('chosen') };
});

// Saving

/** What becomes of all that has failed, unless that was told piece by piece. */
function partsOf({ failed, handling, parts }: Line): InspectedPart[] {
  const told = parts.reduce((sum, part) => (part.handling ? sum + part.quantity : sum), 0);
  if (round(told) === failed) return parts;
  return [{ quantity: failed, reasons: '', handling: handlings[handling - 1] ?? '', serials: '' }];
}

function save(request: PageRequest, open: OpenInspection): PageDocument | string {
  if (!open.lines.length) refuse('请添加质检明细');
  const [title, date] = [request.text('title'), day(0)];
  const found = open.lines.map((line) => ({
    ...line,
    title,
    date,
    passed: passed(line),
    parts: partsOf(line),
  }));
  for (const one of found) {
    checkQuantity(request, one);
    if (one.failed < 0 || one.passed < 0) refuse(`合格与不合格数量不正确：${one.line.line.product.title}`);
  }
  if (!request.has('reviewers') && found.some(({ parts }) => takenAsItIs(parts) > 0))
    return askForReviewers(request);

  const application = record(request, found);
  // Whoever hasn't heard of it can't save it again.
  request.session.forms.delete(open.sign);
  return application
    ? goOn(request, `../../../../sysn/view/store/kuin/MobileKuin.ashx?ord=${application.id}`)
    : '质检成功';
}

// What there is to choose from

/** What was delivered and is to be inspected; a scanned product leaves those that have it. */
function waitingReceipts(request: PageRequest, name: string, idOf: (receipt: Receipt) => number): Receipt[] {
  const lines = new Set(waiting(request));
  const ids = request.query.get(name)?.split(',').map(Number);
  return request.company.receipts.filter(
    (receipt) => receipt.lines.some((line) => lines.has(line)) && (!ids || ids.includes(idOf(receipt))),
  );
}

const orders = listPage<Receipt>({
  title: '待检采购单',
  rows: (request) => waitingReceipts(request, 'caigouId', ({ lines }) => lines[0]!.order.ord),
  search: ({ lines, supplier }) => [lines[0]!.order.title, lines[0]!.order.code, supplier.title],
  columns: [
    { dbname: 'title', caption: '采购主题', value: ({ lines }) => lines[0]!.order.title },
    { dbname: 'cgid', caption: '采购编号', value: ({ lines }) => lines[0]!.order.code },
    { dbname: 'supplier', caption: '供应商', value: ({ supplier }) => supplier.title },
    { dbname: 'ord', value: ({ lines }) => lines[0]!.order.ord },
    { dbname: 'GYS', value: ({ supplier }) => supplier.id },
  ],
});

const tasks = listPage<Receipt>({
  title: '质检任务',
  rows: (request) => waitingReceipts(request, 'taskId', ({ id }) => id),
  search: ({ code, title, supplier }) => [code, title, supplier.title],
  columns: [
    { dbname: 'title', caption: '任务主题', value: ({ title }) => title },
    { dbname: 'code', caption: '收货编号', value: ({ code }) => code },
    { dbname: 'date', caption: '收货日期', value: ({ date }) => date },
    { dbname: 'ID', value: ({ id }) => id },
    { dbname: 'GYS', value: ({ supplier }) => supplier.id },
  ],
});

export const pages: Pages = {
  [folder + address('Add')]: inspect,
  [folder + address('MxEdit')]: editLine,
  [folder + address('Serials')]: serials,
  [folder + address('Order')]: orders,
  [folder + address('Task')]: tasks,
};

export const entries: Entry[] = [
  { title: '批量质检', ico: 'packing', url: 'SYSN/view/store/caigouQC/caigouQCMobileBatchAdd.ashx' },
  { title: '扫码来料质检', ico: 'scan', url: 'SYSN/view/store/caigouQC/caigouQCMobileBatchAdd.ashx?scan=1' },
];

export const english = {
  批量质检: 'Inspect a delivery',
  '质检添加-多产品': 'Inspect a delivery',
  扫码来料质检: 'Code scanning check',
  待检采购单: 'Orders to inspect',
  抽检比例: 'Sampling rate',
  不合格数量: 'Failed',
  请添加质检明细: 'Please add something to inspect',
  该产品没有序列号: 'This product has no serial numbers',
  合格与不合格数量不正确: 'What passed and failed does not fit',
};
