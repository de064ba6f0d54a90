/**
 * The materials of a work order are checked by scanning them. `/?open=sysn/view/produce/pages/Material/MobileMaterialCheck.ashx`
 * opens the check: over the camera on a phone, on the whole screen of a terminal.
 */
import type { CallbackRecord, Group } from '../../src/shell/page-document.ts';
import type { Product } from '../company/products.ts';
import type { WorkOrder } from '../company/work-orders.ts';
import { call, changes } from '../framework/answers.ts';
import { listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/produce/pages/Material/';

const columns = [
  { title: '产品图片', cell: ({ shape }: Product) => `/pictures/${shape}.svg` },
  { title: '产品名称', cell: ({ title }: Product) => title },
  { title: '产品编号', cell: ({ code }: Product) => code },
  { title: '产品型号', cell: ({ model }: Product) => model },
].map(({ title, cell }, index) => ({ header: { dbname: `column${index}`, title }, cell, shown: true }));

function groups({ company }: PageRequest, order?: WorkOrder): Group[] {
  const { materials = [], checked = new Set() } = order ?? {};
  const orders = company.workOrders.map(({ id, code, product }) => ({
    id,
    title: `${code} ${product.title}`,
  }));
  const done = materials.filter(({ id }) => checked.has(id));
  return [
    field.group('base', '核验信息', [
      {
        dbname: 'checkGroup',
        title: '物料核验',
        uitype: 'htmlfield',
        visible: false,
        value: `${materials.length - done.length}|${done.length}`,
        children: [{ title: '待核验' }, { title: '已核验' }],
        formathtml: '核验明细',
        remark: order ? `MobileMaterialCheckMoreList.ashx?order=${order.id}` : '',
      },
      field.select('order', '派工单', order?.id ?? '', field.options(orders), tells('OnOrderChange')),
      field.text('product', '生产产品', order ? `${order.product.title} × ${order.quantity}` : '', readonly),
    ]),
    field.group('materials', '已核验物料', [listToRead('checked', columns, done)]),
  ];
}

const names = ['checkGroup', 'order', 'product', 'checked'];

function showing(request: PageRequest, order: WorkOrder, notice?: string): CallbackRecord {
  const script = notice && `${call('ui.toast', notice)};window.needRefreshBill()`;
  return { ...changes(groups(request, order), names), ...(script && { scripttext: script }) };
}

const check = formPage({
  open: (request) => ({ title: '物料核验', groups: groups(request) }),
  held: (request) => request.company.workOrders.find(({ id }) => id === request.number('order')),
  changed: (request, order) => showing(request, order ?? refuse('请选择派工单')),
  scan(request, order) {
    const code = request.text('__currcodetext');
    const scanned = request.company.workOrders.find((one) => one.code === code);
    if (scanned) return showing(request, scanned);
    if (!order) return refuse('请先扫描派工单码');
    const material = order.materials.find(({ barcode }) => barcode === code) ?? refuse('不是该派工单的物料');
    const { checked } = order;
    if (!checked.has(material.id)) {
      checked.add(material.id);
      return showing(request, order, '核验成功');
    }
    request.confirm('该物料已核验，是否取消核验？');
    checked.delete(material.id);
    return showing(request, order, '已取消核验');
  },
});

const orderOf = (request: PageRequest) => request.named(request.company.workOrders, 'order');

const details = listPage<Product>({
  title: '核验明细',
  rows: (request) => orderOf(request)?.materials ?? [],
  search: ({ title, code, model }) => [title, code, model],
  columns: [
    { dbname: 'protitle', caption: '产品名称', value: ({ title }) => title },
    { dbname: 'order1', caption: '产品编号', value: ({ code }) => code },
    { dbname: 'type1', caption: '产品型号', value: ({ model }) => model },
    {
      dbname: 'checkstatus',
      value: ({ id }, request) => (orderOf(request)?.checked.has(id) ? '已核验' : '待核验'),
    },
  ],
});

export const pages: Pages = {
  [`${folder}MobileMaterialCheck.ashx`]: check,
  [`${folder}MobileMaterialCheckMoreList.ashx`]: details,
};

export const entries: Entry[] = [
  { title: '物料核验', ico: 'scan', url: 'sysn/view/produce/pages/Material/MobileMaterialCheck.ashx' },
];

export const english = {
  待核验: 'To check',
  核验信息: 'Check',
  已核验物料: 'Checked materials',
  请选择派工单: 'Select a work order',
  不是该派工单的物料: 'This material is not part of the work order',
  核验成功: 'Checked successfully',
  已取消核验: 'Open again',
  '该物料已核验，是否取消核验？': 'This material is checked already. Open it again?',
};
