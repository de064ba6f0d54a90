/**
 * What is scanned into the inspection of a delivery: the order or the task that it is for, and its products, of which
 * each is inspected as it lies there.
 */
import type { PageDocument } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { handlings } from '../company/inspections.ts';
import { productByCode } from '../company/products.ts';
import type { ReceivedLine } from '../company/receipts.ts';
import { call, run } from '../framework/answers.ts';
import { carried, detailList, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { hidden } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { type Line, type OpenInspection, openInspection, passed, share } from './deliveries.ts';
import { waiting } from './results.ts';

/** Tells the form what a code stands for, and ends the scan. */
const found = (request: PageRequest, record: object, ...more: string[]) =>
  run(request, call('app.sendMessage', 'returnZjData', record), ...more, call('ui.close'));

const scanSource = formPage({
  open: (request) => ({
    title: '扫码质检',
    tools: [],
    groups: [field.group('base', '', [hidden('formsign', request.text('formsign'))])],
  }),
  scan(request) {
    const { company } = request;
    const code = request.text('__currcodetext');
    const kind = request.query.get('fromtype');
    const order = company.orders.find((one) => one.code === code);
    if (order && kind !== 'zjrw')
      return found(request, { datatype: 'cg', id: order.ord, cgName: order.title });
    const task = company.receipts.find((one) => one.code === code);
    if (task && kind !== 'cg') return found(request, { datatype: 'zjrw', id: task.id, cgName: task.title });
    if (kind !== 'sy') return refuse(kind === 'cg' ? '没有该采购单' : '没有该质检任务');
    return findProduct(request, code);
  },
  save: () => {},
});

/** A product belongs to what is inspected already, or else to every delivery that has it. */
function findProduct(request: PageRequest, code: string): PageDocument {
  const { id: productID } = productByCode(request.company, code);
  const open = openInspection(request);
  const product = { datatype: 'cp', productID, type: '0' };
  if (lineOf(open, productID)) return found(request, product);
  const lines = linesWith(waiting(request), productID);
  const tasks = request.company.receipts.filter((one) => one.lines.some((line) => lines.includes(line)));
  if (!tasks.length) return refuse('没有待检的来料');
  if (open.task) return found(request, { ...product, type: '1' });
  const orders = tasks.map(({ lines }) => lines[0]!.order);
  const sources = {
    cgIds: orders.map(({ ord }) => ord).join(','),
    cgName: orders[0]!.title,
    zjIds: tasks.map(({ id }) => id).join(','),
    zjName: tasks[0]!.title,
  };
  const notice = call('ui.toast', '该产品有多个质检任务，请选择');
  return found(request, { ...product, ...sources }, ...(tasks.length > 1 ? [notice] : []));
}

const linesWith = (lines: ReceivedLine[], id: number) => lines.filter(({ line }) => line.product.id === id);
const lineOf = ({ lines }: OpenInspection, id: number) =>
  lines.find(({ line }) => line.line.product.id === id);

// One product after the other

const scanProducts = formPage({
  // The client looks in the sixth field for what may become of goods.
  open(request) {
    const spare = [1, 2, 3, 4].map((place) => hidden(`spare${place}`, ''));
    const options = field.choices(handlings);
    const handling = { header: { dbname: 'SpResult', source: { options } }, cell: () => '' };
    const columns = [carried('Id', () => ''), handling];
    const list = detailList('scanlist', '质检明细', columns, new OpenLines('', []));
    const fields = [hidden('formsign', request.text('formsign')), ...spare, list];
    return { title: '扫码质检', tools: [], groups: [field.group('base', '', fields)] };
  },
  held(request) {
    const open = openInspection(request);
    takeEntries(request, open);
    return open;
  },
  scan(request, open) {
    const { id: productID } = productByCode(request.company, request.text('__currcodetext'));
    const line = lineOf(open, productID);
    if (!line && !linesWith(waiting(request), productID).length) return refuse('没有待检的来料');
    const record = line ? recordOf(line) : { productID, type: '1' };
    return run(
      request,
      call('window.AddScanfItem', record),
      ...(isTerminal(request) ? [call('ui.close')] : []),
    );
  },
  save: () => {},
});

const isTerminal = ({ query }: PageRequest) => query.get('fromtype') === 'pda';

/** A product as the inspector finds it over the camera. */
const recordOf = (line: Line) => {
  const { id, quantity, sample, failed, handling } = line;
  const { product } = line.line.line;
  return {
    type: '0',
    id,
    productID: product.id,
    TaskMXId: id,
    title: product.title,
    Recnum: quantity,
    NumQC: sample,
    QTRate: share(sample, quantity),
    OkNum: passed(line),
    FailNum: failed,
    QcResult: failed ? 0 : 1,
    SpResult: handling,
    Unit: 1,
    unitname: product.unit,
  };
};

/** What was entered for the product before. */
function takeEntries(request: PageRequest, { lines }: OpenInspection): void {
  const line = request.has('Recnum') && lines.find(({ id }) => id === request.number('id'));
  if (!line) return;
  Object.assign(line, {
    quantity: request.number('Recnum'),
    sample: request.number('NumQC'),
    failed: request.number('FailNum'),
    handling: request.number('SpResult') || line.handling,
  });
}

const folder = 'sysn/uview/buy/caigouQC/';

export const pages: Pages = {
  [`${folder}QcScan.ashx`]: scanSource,
  [`${folder}QcDetailListScan.ashx`]: scanProducts,
};

export const english = {
  没有该采购单: 'There is no such order',
  没有该质检任务: 'There is no such inspection task',
  '该产品有多个质检任务，请选择': 'Several inspection tasks have this product, please select one',
};

export const codes = ({ receipts }: Company) => {
  const { code, title, lines } = receipts[1]!;
  return [
    { code: lines[0]!.order.code, title: `采购单：${title}` },
    { code, title: `质检任务：${title}` },
  ];
};
