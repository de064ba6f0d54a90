/** Goods that employees ask for: the form and the page of a line, the list, and a request to read. */
import { randomUUID } from 'node:crypto';
import type { Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { OrderLine } from '../company/orders.ts';
import { round } from '../company/prices.ts';
import { type GoodsRequest, requestCode } from '../company/requests.ts';
import { call, type Form, form, places, run, sheet } from '../framework/answers.ts';
import { detailList, listToRead, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { computes, readColumns, requestColumns } from './lines.ts';
import { reviewers } from './submit.ts';
import { addProduct, heldOrder, type OpenOrder, remember } from './open-order.ts';

/** The form on which an employee asks for goods. Those who are to agree are chosen when it is saved. */
const requestForm = formPage({
  open: openPage,
  held: heldOrder,
  changed(request, opened) {
    if (request.has('addData')) addProduct(opened, request);
    return { newbill: { groups: [details(opened)] } };
  },
  openLine: (request) => openLineOn(request, 'MobilePreOrderListEdit.ashx'),
  deleteLine: (request, { lines }) => lines.remove(request.number('keyfieldvalue')),
  save,
});

function openPage(request: PageRequest): Form {
  const opened: OpenOrder = { version: 0, lines: new OpenLines<OrderLine>(randomUUID(), []) };
  remember(request, opened);
  return {
    title: '预购添加',
    value: '',
    tools: [],
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '预购主题', '', required),
        field.date('date1', '需求日期', day(7), required),
        field.lines('intro', '用途说明', ''),
        field.hidden('formsign', opened.lines.sign),
      ]),
      details(opened),
    ],
  };
}

const details = ({ lines }: OpenOrder): Group =>
  field.group('details', '预购明细', [
    field.addingButtons('common'),
    detailList('yugoulist', '预购明细', requestColumns, lines),
  ]);

function save(request: PageRequest, { lines: { lines } }: OpenOrder): PageDocument | string {
  const { requests, managers, user } = request.company;
  const title = request.text('title');
  if (!title) refuse('请填写预购主题');
  if (!lines.length) refuse('请添加预购明细');
  if (lines.some(({ quantity }) => !(quantity > 0))) refuse('数量必须大于0');
  if (!request.has('reviewers')) return sheet(request, '选择审批人', reviewers(request, '审批人'));
  const chosen = request.text('reviewers').split(',').map(Number);
  const approvers = managers.filter(({ id }) => chosen.includes(id));
  if (!approvers.length) refuse('请选择审批人');
  const id = requests.length + 1;
  requests.push({
    id,
    code: requestCode(id),
    title,
    asker: user,
    needed: request.text('date1'),
    remark: request.text('intro'),
    state: '待审批',
    reviewers: approvers,
    lines,
  });
  return '提交成功';
}

function lineOf(request: PageRequest) {
  const { lines } = heldOrder(request);
  return { lines, line: lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除') };
}

/** One line of an open request on a page of its own. */
const requestLine = formPage({
  open(request) {
    const { lines, line } = lineOf(request);
    const { id, product, quantity, price, arrival, remark } = line;
    return {
      title: '明细编辑',
      value: id,
      groups: [
        field.group('product', '产品信息', [
          field.text('title', '产品名称', product.title, readonly),
          field.text('order1', '产品编号', product.code, readonly),
          field.number('Num1', '数量', quantity, { ...required, ...computes('Num1'), unit: product.unit }),
          field.money('Price1', '预计单价', price, { ...required, ...computes('Price1') }),
          field.money('Money1', '预计金额', round(price * quantity), computes('Money1')),
          field.date('Date1', '需求日期', arrival),
          field.lines('intro', '备注', remark),
          field.hidden('formsign', lines.sign),
        ]),
      ],
    };
  },
  held: lineOf,
  save(request, { lines, line }) {
    const [quantity, price] = [request.number('Num1'), request.number('Price1')];
    if (!(quantity > 0)) refuse('数量必须大于0');
    if (!(price >= 0)) refuse('单价不正确');
    lines.put({ ...line, quantity, price, arrival: request.text('Date1'), remark: request.text('intro') });
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

const piecesOf = ({ lines }: GoodsRequest) => lines.reduce((sum, { quantity }) => sum + quantity, 0);

const requestList = listPage<GoodsRequest>({
  title: '预购申请',
  rows: ({ company }) => company.requests.toReversed(),
  search: ({ title, code, asker }) => [title, code, asker.name],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'asker', caption: '申请人', value: ({ asker }) => asker.name },
    { dbname: 'ygid', caption: '预购编号', value: ({ code }) => code },
    { dbname: 'date1', caption: '需求日期', value: ({ needed }) => needed },
    { dbname: 'ygstatus', caption: '状态', value: ({ state }) => state },
    { dbname: 'Num1', caption: '数量', value: piecesOf, places: places.number },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'YugouContent.ashx?ord={@ord}',
  tools: [addButton('../../../../SYSN/uview/buy/preorder/MobilePreOrderAdd.ashx')],
});

/** A request that was submitted, to read. */
const requestDetails: Page = (request) => {
  const found = request.named(request.company.requests) ?? refuse('该预购单已被删除');
  const { id, title, code, asker, needed, remark, state, lines } = found;
  return form(request, {
    title: '预购详情',
    uistate: 'details',
    value: id,
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '预购主题', title),
        field.text('state', '状态', state),
        field.text('ygid', '预购编号', code),
        field.text('asker', '申请人', asker.name),
        field.text('date1', '需求日期', needed),
        field.text('reviewers', '审批人', found.reviewers.map(({ name }) => name).join('、')),
        field.text('intro', '用途说明', remark),
      ]),
      field.group('lines', '预购明细', [listToRead('yugoulist', readColumns, lines)]),
    ],
  });
};

export const pages: Pages = {
  'SYSN/uview/buy/preorder/MobilePreOrderAdd.ashx': requestForm,
  'SYSN/uview/buy/preorder/MobilePreOrderListEdit.ashx': requestLine,
  'sysn/view/store/yugou/Yugoulist.ashx': requestList,
  'sysn/view/store/yugou/YugouContent.ashx': requestDetails,
};

export const entries: Entry[] = [
  {
    title: '预购申请',
    ico: 'quotation',
    url: 'sysn/view/store/yugou/Yugoulist.ashx',
    count: ({ requests }) => requests.length,
    unit: '单',
  },
];

export const english = {
  预购主题: 'Goods for',
  预购编号: 'Request number',
  需求日期: 'Needed on',
  用途说明: 'Purpose',
  预计单价: 'Expected price',
  请填写预购主题: 'Please say what the goods are for',
  请添加预购明细: 'Please add lines',
  该预购单已被删除: 'This request has been deleted',
};
