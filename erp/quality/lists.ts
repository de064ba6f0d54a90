/** What is to be inspected, and what has been. */
import { type Inspection, takenAsItIs } from '../company/inspections.ts';
import type { Receipt, ReceivedLine } from '../company/receipts.ts';
import { askForDecision, form, message, places } from '../framework/answers.ts';
import { info, listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { addButton, listPage, placed } from '../framework/list.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { stockIn, waiting } from './results.ts';

const folder = 'SYSN/view/store/caigouQC/';
const page = (name: string) => `CaigouQCMobile${name}.ashx`;

// Goods that suppliers have brought

const isOpen = ({ approval }: Inspection) => approval === '待审批';

const stateOf = ({ approval, failed }: Inspection) =>
  [approval, failed ? '不合格' : '合格'].filter(Boolean).join('|');

const inspections = listPage<Inspection>({
  title: '来料质检单',
  rows: ({ company }) => company.inspections.toReversed(),
  search: ({ title, code, product }) => [title, code, product.title],
  columns: placed<Inspection>({
    0: { dbname: 'title', caption: '质检主题', value: ({ title }) => title },
    1: { dbname: 'code', caption: '质检编号', value: ({ code }) => code },
    2: { dbname: 'product', caption: '产品名称', value: ({ product }) => product.title },
    3: { dbname: 'date1', caption: '质检日期', value: ({ date }) => date },
    4: { dbname: 'state', caption: '状态', value: stateOf },
    5: { dbname: 'approve', caption: '操作', value: (one) => (isOpen(one) ? '审批' : '') },
    6: { dbname: 'num', caption: '质检数量', value: ({ quantity }) => quantity.toFixed(places.number) },
    7: { dbname: 'address', value: ({ id }) => `${page('Approve')}?ord=${id}` },
    8: { dbname: 'ord', value: ({ id }) => id },
    9: { dbname: 'approver', value: ({ approver }) => approver?.name ?? '' },
  }),
  link: `${page('Content')}?ord={@ord}`,
  sort: ['date1'],
  tools: [addButton('caigouQCMobileBatchAdd.ashx')],
});

const approve: Page = (request) => {
  const inspection = request.named(request.company.inspections);
  if (!inspection || !isOpen(inspection)) return refuse('该质检单已处理');
  if (!request.has('result')) return askForDecision(request);
  const isTaken = request.number('result') === 1;
  inspection.approval = isTaken ? '审批通过' : '审批退回';
  if (isTaken) stockIn(request, [{ ...inspection, quantity: takenAsItIs(inspection.parts) }]);
  return message(request, '审批成功', { target: 'self' });
};

/** An inspection, to read. */
const details: Page = (request) => {
  const one = request.named(request.company.inspections) ?? refuse('该质检单不存在');
  const { unit } = one.product;
  return form(request, {
    title: '质检详情',
    uistate: 'details',
    value: one.id,
    groups: [
      field.group('base', '质检信息', [
        field.text('title', '质检主题', one.title),
        field.text('code', '质检编号', one.code),
        field.text('product', '产品名称', one.product.title),
        field.text('Inspector', '质检人员', one.inspector.name),
        field.text('date1', '质检日期', one.date),
        field.text('num', '质检数量', one.quantity.toFixed(places.number) + unit),
        field.text('OkNum', '合格', one.passed.toFixed(places.number) + unit),
        field.text('FailNum', '不合格', one.failed.toFixed(places.number) + unit),
        field.text('approver', '审批人', one.approver?.name ?? ''),
      ]),
      field.group('parts', '质检明细', [
        listToRead(
          'parts',
          [
            info('quantity', '数量', ({ quantity }) => quantity.toFixed(places.number) + unit),
            info('reasons', '不合格原因', ({ reasons }) => reasons),
            info('handling', '处理结果', ({ handling }) => handling),
          ],
          one.parts,
        ),
      ]),
    ],
  });
};

const tasks = listPage<Receipt>({
  title: '来料质检任务',
  rows(request) {
    const lines = new Set(waiting(request));
    return request.company.receipts
      .filter((receipt) => receipt.lines.some((line) => lines.has(line)))
      .toReversed();
  },
  search: ({ title, code, supplier }) => [title, code, supplier.title],
  columns: placed<Receipt>({
    0: { dbname: 'title', caption: '任务主题', value: ({ title }) => title },
    1: {
      dbname: 'state',
      value({ lines }, { company }) {
        const inspected = new Set(company.inspections.map(({ line }) => line));
        return lines.some((line) => inspected.has(line)) ? '部分质检' : '待质检';
      },
    },
    2: { dbname: 'code', caption: '收货编号', value: ({ code }) => code },
    3: { dbname: 'date1', caption: '收货时间', value: ({ date }) => `${date} 09:30:00` },
    4: { dbname: 'supplier', caption: '供应商', value: ({ supplier }) => supplier.title },
    6: {
      dbname: 'inspect',
      caption: '操作',
      value: () => '',
      button: 'caigouQCMobileBatchAdd.ashx?task={@ID}',
      more: { formathtml: "script:'@Power15'=='1'&&'@canqc'=='1'?'质检':''" },
    },
    10: { dbname: 'ID', value: ({ id }) => id },
    12: { dbname: 'Power15', value: () => 1 },
    17: { dbname: 'canqc', value: () => 1 },
  }),
  link: `${page('TaskProductList')}?task={@ID}`,
});

/** The products of a task. */
const products = listPage<ReceivedLine>({
  title: '质检任务产品',
  rows: (request) => request.named(request.company.receipts, 'task')?.lines ?? [],
  search: ({ line: { product } }) => [product.title, product.code],
  columns: placed<ReceivedLine>({
    0: { dbname: 'title', caption: '产品名称', value: ({ line }) => line.product.title },
    1: { dbname: 'order1', caption: '产品编号', value: ({ line }) => line.product.code },
    2: { dbname: 'type1', caption: '产品型号', value: ({ line }) => line.product.model },
    4: { dbname: 'Num', caption: '收货数量', value: ({ quantity }) => quantity.toFixed(places.number) },
    5: { dbname: 'cgid', caption: '采购编号', value: ({ order }) => order.code },
    6: {
      dbname: 'inspect',
      caption: '操作',
      value: () => '',
      button: 'caigouQCMobileSingleSummaryAdd.ashx?product={@mxId}',
    },
    // A number in place of the label: there is nothing left to inspect.
    7: { dbname: 'label', value: (line, request) => (waiting(request).includes(line) ? '质检' : 0) },
    8: { dbname: 'mxId', value: ({ id }) => id },
    9: { dbname: 'ProductUnit', value: ({ line }) => line.product.unit },
  }),
});

export const pages: Pages = {
  [folder + page('List')]: inspections,
  [folder + page('Content')]: details,
  [folder + page('Approve')]: approve,
  [folder + page('TaskList')]: tasks,
  [folder + page('TaskProductList')]: products,
};

export const entries: Entry[] = [
  { title: '质检任务', ico: 'task', url: 'SYSN/view/store/caigouQC/CaigouQCMobileTaskList.ashx' },
  {
    title: '来料质检单',
    ico: 'approval',
    url: 'SYSN/view/store/caigouQC/CaigouQCMobileList.ashx',
    count: ({ inspections }) => inspections.length,
    unit: '单',
  },
];

export const english = {
  来料质检任务: 'Goods to inspect',
  质检任务产品: 'Products to inspect',
  部分质检: 'Partly inspected',
  质检详情: 'Inspection details',
  收货时间: 'Received at',
  该质检单已处理: 'This inspection has been dealt with',
};
