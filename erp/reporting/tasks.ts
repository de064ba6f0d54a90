/**
 * Tasks of production are given to people by scanning. `/?open=sysn/view/producev2/procedureprogres/ScanProcedureTask_Mobile.ashx`
 * opens the form: over the camera on a phone, on the whole screen of a terminal. Any product's code stands for its order.
 */
import type { Group } from '../../src/shell/page-document.ts';
import type { Product } from '../company/products.ts';
import { call, changes, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { leaf, treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/producev2/procedureprogres/';
const processes = ['下料', '车削', '铣削', '热处理', '表面处理'];

function groups({ company }: PageRequest, product?: Product): Group[] {
  const isKnown = Boolean(product);
  const members = company.staff.slice(0, 12).map(({ id, name }) => ({ n: name, v: id }));
  return [
    field.group('base', '派工信息', [
      field.text('WAtitle', '派工单', product ? `PG${product.code}` : '', { ...readonly, ...required }),
      field.text('product', '产品', product?.title ?? '', readonly),
      field.link('wpTitle', '工序', undefined, 'Processes.ashx', required),
      field.hidden('iscontinue', 0),
    ]),
    {
      ...field.group('TaskAllocationGroup', '分配信息', [
        field.select('worker', '生产人员', '', members, required),
        field.number('num1', '分配数量', '', required),
        field.lines('intro', '备注', ''),
      ]),
      visible: isKnown,
    },
  ];
}

const allocation = formPage({
  open: (request) => ({ title: '任务分配', name: 'task-AppBillScanWindow', groups: groups(request) }),
  scan(request) {
    const code = request.text('__currcodetext');
    const product =
      request.company.products.find(({ barcode }) => barcode === code) ?? refuse('没有登记的条码');
    return changes(groups(request, product), ['WAtitle', 'product']);
  },
  save(request) {
    if (!(request.number('num1') > 0)) refuse('分配数量必须大于0');
    if (!request.number('iscontinue')) return '分配成功';
    return run(
      request,
      call('ui.toast', '分配成功'),
      call('app.RefreshPage', 'restRefreshScanBillPage', 'ScanProcedureTask_Mobile.ashx'),
    );
  },
});

export const pages: Pages = {
  [`${folder}ScanProcedureTask_Mobile.ashx`]: allocation,
  [`${folder}Processes.ashx`]: treePage('选择工序', () =>
    processes.map((title, index) => leaf(index + 1, title)),
  ),
};

export const entries: Entry[] = [
  {
    title: '任务分配',
    ico: 'task',
    url: 'sysn/view/producev2/procedureprogres/ScanProcedureTask_Mobile.ashx',
  },
];

export const english = {
  派工信息: 'Work order',
  分配信息: 'Allocation',
  分配数量: 'Allocated quantity',
  分配成功: 'Allocated successfully',
  选择工序: 'Select a process',
  分配数量必须大于0: 'The allocated quantity must be above 0',
};
