import { randomUUID } from 'node:crypto';
import type { CallbackRecord, Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import { openQuantity, receiptCode, type ReceivedLine } from '../company/receipts.ts';
import { call, changes, type Form, places, run } from '../framework/answers.ts';
import { detailList, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { columns, ofReceipt, OpenReceipt, openReceipt, owedLines } from './receipt-lines.ts';

/** The form on which goods are received. */
const receiptForm = formPage({
  open: openPage,
  held(request) {
    const opened = openReceipt(request);
    opened.take(request);
    return opened;
  },
  changed: refresh,
  openLine: (request) => openLineOn(request, 'MobileGoodsLine.ashx'),
  deleteLine(request, { lines }) {
    lines.remove(request.number('keyfieldvalue'));
    return { scripttext: call('ui.toast', '删除成功') };
  },
  save,
});

/** An empty receipt; for a supplier or, to begin with, for none. */
function openPage(request: PageRequest): Form {
  const opened = new OpenReceipt(new OpenLines<ReceivedLine>(randomUUID(), []));
  request.session.forms.set(opened.lines.sign, opened);
  const supplier = request.named(request.company.suppliers, 'GYS');
  return { title: '采购收货', value: '', tools: [], groups: [head(opened, supplier), details(opened)] };
}

const head = ({ lines }: OpenReceipt, supplier?: Partner, title = ''): Group =>
  field.group('base', '基本信息', [
    field.text('Title', '收货主题', title),
    field.link(
      'gys',
      '关联供应商',
      supplier,
      '../../../../sysn/view/store/supplier/supplierlist.ashx',
      required,
    ),
    field.date('date1', '收货日期', day(0), required),
    field.lines('intro', '备注', ''),
    field.hidden('formsign', lines.sign),
  ]);

const details = ({ lines }: OpenReceipt): Group =>
  field.group('details', '收货明细', [
    field.addingButtons('shouhuo', {
      title: '选择采购明细',
      htmlattrs: '/SYSN/uview/buy/shouhuo/MobileGoodsWaitDetails.ashx?GYS=@[gys]',
    }),
    detailList('shouhuolist', '收货明细', columns, lines),
  ]);

/** The lines as they are now. A receipt without a name gets that of its first order. */
function refresh(request: PageRequest, opened: OpenReceipt): CallbackRecord {
  const [first] = opened.lines.lines;
  const supplier = request.company.suppliers.find(({ id }) => id === request.number('gys'));
  const title = request.text('Title') || first?.order.title;
  const lines = details(opened);
  const { layouts, newbill } = changes([head(opened, supplier, title), lines], ['Title']);
  return { layouts, newbill: { groups: [...(newbill?.groups ?? []), lines] } };
}

function save(request: PageRequest, opened: OpenReceipt): string {
  const { company } = request;
  const { lines } = opened.lines;
  const supplier = company.suppliers.find(({ id }) => id === request.number('gys'));
  if (!supplier) return refuse('请选择关联供应商');
  if (!lines.length) refuse('请添加收货明细');
  for (const { order, line, quantity, warehouse } of lines) {
    const { title } = line.product;
    if (order.supplier !== supplier) refuse(`不是该供应商的采购明细：${title}`);
    if (!(quantity > 0)) refuse(`数量必须大于0：${title}`);
    if (quantity > openQuantity(line)) refuse(`收货数量超过待收数量：${title}`);
    if (!warehouse) refuse(`请选择收货仓库：${title}`);
  }
  // The goods are stocked in when they have been inspected.
  for (const { order, line, quantity } of lines) {
    line.arrived += quantity;
    order.state = order.lines.some((one) => openQuantity(one) > 0) ? '部分收货' : '已收货';
    order.version++;
  }
  const id = company.receipts.length + 1;
  const date = request.text('date1');
  company.receipts.push({
    id,
    code: receiptCode(date, id),
    title: request.text('Title') || lines[0]!.order.title,
    supplier,
    receiver: company.user,
    date,
    remark: request.text('intro'),
    lines: lines.map((line) => ({ ...line, id: company.nextId() })),
  });
  // Whoever hasn't heard of it can't save it again.
  request.session.forms.delete(opened.lines.sign);
  return '收货成功，请质检后入库';
}

function lineOf(request: PageRequest) {
  const { lines } = openReceipt(request);
  return { lines, line: lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除') };
}

/** One line of an open receipt on a page of its own. */
const receiptLine = formPage({
  open(request) {
    const { lines, line } = lineOf(request);
    const { product } = line.line;
    return {
      title: '明细编辑',
      value: line.id,
      groups: [
        field.group('product', '产品信息', [
          field.text('title', '产品名称', product.title, field.readonly),
          field.number('num1', '数量', line.quantity, { ...required, unit: product.unit }),
          field.hidden('formsign', lines.sign),
        ]),
      ],
    };
  },
  held: lineOf,
  save(request, { lines, line }) {
    const quantity = request.number('num1');
    if (!(quantity > 0)) refuse('数量必须大于0');
    lines.put({ ...line, quantity });
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

const owedList = listPage<ReceivedLine>({
  title: '待收货明细',
  rows: owedLines,
  search: ({ line: { product }, order }) => [product.title, product.code, order.code],
  columns: [
    { dbname: 'ptitle', caption: '产品名称', value: ({ line }) => line.product.title },
    {
      dbname: 'productPhoto',
      caption: '产品图片',
      value: ({ line }) => `pictures/${line.product.shape}.svg`,
    },
    { dbname: 'Cgtitle', caption: '采购单', value: ({ order }) => order.title },
    { dbname: 'cgid', caption: '采购编号', value: ({ order }) => order.code },
    { dbname: 'Num', caption: '待收数量', value: ({ quantity }) => quantity, places: places.number },
    { dbname: 'UnitName', caption: '单位', value: ({ line }) => line.product.unit },
    { dbname: 'RowNumber', caption: '添加', value: ({ id }) => id },
    { dbname: 'orderDetailId', value: ({ id }) => id },
  ],
});

/** What a supplier still owes. Each line has a button that puts it into the open receipt. */
const owedPage: Page = (request) => {
  const opened = openReceipt(request);
  if (request.command === 'CheckProMobileCallBack') {
    const line = owedLines(request).find(({ id }) => id === request.number('keyfieldvalue'));
    if (!line) return refuse('该明细已收货');
    if (opened.lines.find(line.id)) return refuse('该明细已添加');
    opened.receive(line);
    return run(request, call('ui.toast', '添加成功'));
  }
  const answer = owedList(request);
  if (typeof answer !== 'object' || !('body' in answer)) return answer;
  const { ui } = answer.body.report?.listview ?? {};
  Object.assign(answer.body.report!.listview!, { ui: { ...ui, nullnumhtml: opened.lines.lines.length } });
  return ofReceipt(answer, opened);
};

const folder = 'SYSN/uview/buy/shouhuo/';

export const pages: Pages = {
  [`${folder}MobileGoodsAdd.ashx`]: receiptForm,
  [`${folder}MobileGoodsLine.ashx`]: receiptLine,
  [`${folder}MobileGoodsWaitDetails.ashx`]: owedPage,
};

export const entries: Entry[] = [
  { title: '采购收货', ico: 'receiving', url: 'SYSN/uview/buy/shouhuo/MobileGoodsAdd.ashx' },
];

export const english = {
  选择采购明细: 'Select order lines',
  待收货明细: 'Order lines to come',
  '收货成功，请质检后入库': 'Delivery saved successfully. Inspect it to stock it in',
  添加成功: 'Added successfully',
  请添加收货明细: 'Please add the lines received',
  不是该供应商的采购明细: 'Not ordered from this supplier',
  收货数量超过待收数量: 'More than is still to come',
  请选择收货仓库: 'Please select the warehouse',
  该明细已添加: 'This line has been added already',
};
