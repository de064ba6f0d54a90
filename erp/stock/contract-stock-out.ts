/** Goods of a contract go out: its lines are ticked, and the warehouse confirms them. */
import type { Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { dispatchLine, newDispatch } from '../company/dispatches.ts';
import type { Product } from '../company/products.ts';
import type { Contract } from '../company/sales.ts';
import { type Form, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { warehouseField, warehouseIn } from './form-parts.ts';

/**
 * A product of the contract with what the user entered for it. Lines are rebuilt on every request
 * from the contract and the posted rows. The id is the product's, so there is one line for each
 * product.
 */
interface Line {
  /** The product's. */
  id: number;
  product: Product;
  /** What the customer still gets. */
  left: number;
  /**
   * What should go out now. Until the client posts a number, it is all that is left.
   */
  quantity: number;
  remark: string;
  /**
   * Only ticked lines are checked and sent out.
   */
  isChosen: boolean;
}

const columns: DetailColumn<Line>[] = [
  carried('@allselectcol', ({ isChosen }) => Number(isChosen)),
  carried('id', ({ id }) => id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('left', '未出库数量', ({ left }) => left),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  input('num1', '数量', ({ quantity }) => quantity, quantityColumn),
  info('intro', '备注', ({ remark }) => remark, { cansave: 1 }),
];

const contractOf = (request: PageRequest): Contract =>
  request.named(request.company.sales.contracts) ?? refuse('该合同已被删除');

/** What the contract leaves to deliver, as the client has it. */
function linesOf(request: PageRequest): Line[] {
  // The remaining quantities come from the contract on each request and aren't read from the form,
  // so a posted "left" has no effect.
  const { left } = contractOf(request);
  const posted = new Map(readList(request.text('kuoutlist')).map((cells) => [Number(cells.id), cells]));
  return [...left].flatMap(([product, left]) => {
    const { id } = product;
    // The defaults apply only where a cell is missing. With 8 left, a first visit gives 8 and no
    // tick, and a posted "3" gives 3. An emptied cell becomes 0, which save refuses if the line is
    // ticked.
    const { num1 = left, intro = '', '@allselectcol': tick } = posted.get(id) ?? {};
    // Products that are fully sent out drop off the list, though the contract's map still holds
    // them with 0.
    return left > 0
      ? { id, product, left, quantity: Number(num1), remark: intro, isChosen: tick === '1' }
      : [];
  });
}

/**
 * Used for the first page and for each redraw, so both show the list alike.
 */
const details = (lines: Line[]): Group =>
  field.group('kuoutlistgroup', '出库明细', [
    detailList('kuoutlist', '出库明细', columns, new OpenLines('', lines)),
  ]);

/** One line on a page of its own. The form below takes what is saved there. */
const lineForm = (request: PageRequest): Form => ({
  title: '出库明细编辑',
  groups: [
    field.group('line', '产品信息', [
      field.text('title', '产品名称', request.text('title'), readonly),
      field.number('num1', '数量', request.text('num1'), { ...required, unit: request.text('unitname') }),
      field.lines('intro', '备注', request.text('intro')),
    ]),
  ],
  tools: [saveButton()],
});

/**
 * Turns the ticked lines into a new dispatch. The contract's remainder falls now, at the request,
 * while the stock changes only when the warehouse confirms.
 */
function save(request: PageRequest, all: Line[]): string {
  const contract = contractOf(request);
  const lines = all.filter(({ isChosen }) => isChosen);
  const { company } = request;
  const warehouse = warehouseIn(request, 'ck') ?? refuse('请选择仓库');
  if (!lines.length) refuse('请选择出库明细');
  // All lines are checked before the first one is written. In a single loop, a bad third line
  // would leave the first two already taken off the contract.
  for (const { product, quantity, left } of lines) {
    if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    if (quantity > left) refuse(`数量不能超过未出库数量：${product.title}`);
  }
  // With 8 left and 3 going out, 5 remain for the next request.
  for (const { product, quantity, left } of lines) contract.left.set(product, left - quantity);
  // Each line gets an id of its own here, since the dispatch pages find lines by id and not by
  // product.
  const goods = lines.map(({ product, quantity, remark }) => ({
    ...dispatchLine(company.nextId(), product, quantity),
    remark,
  }));
  const { customer } = contract;
  // The newest dispatch goes to the front of the list in which the confirming pages look it up.
  company.dispatches.unshift(newDispatch(company.nextId(), { customer, warehouse, lines: goods }));
  return '出库申请成功';
}

const contractStockOut = formPage({
  open(request) {
    const contract = contractOf(request);
    return {
      title: '出库申请',
      groups: [
        field.group('base', '基本信息', [
          field.text('htid', '合同编号', contract.code, readonly),
          field.text('customer', '客户', contract.customer.title, readonly),
          // The client doesn't scan it here.
          { ...warehouseField('ck', '出库仓库'), remark: '' },
          field.date('date3', '出库日期', day(0), required),
        ]),
        details(linesOf(request)),
      ],
      tools: [saveButton('申请出库')],
    };
  },
  held: linesOf,
  // Only the list is drawn again, with the posted numbers, remarks and ticks already in it.
  changed: (_, lines) => ({ newbill: { groups: [details(lines)] } }),
  openLine: lineForm,
  // The lines follow from what the contract still owes, so a single one can't be deleted. Leaving
  // it unticked keeps it out.
  deleteLine: () => refuse('不支持该操作'),
  save,
});

export const pages: Pages = { 'sysn/view/store/kuout/MContractKuout.ashx': contractStockOut };

export const english = {
  未出库数量: 'Still to go out',
  数量不能超过未出库数量: 'That is more than is still to go out',
  请选择出库明细: 'Please tick some lines',
  出库明细编辑: 'Edit stock-out lines',
  出库日期: 'Stock-out date',
};
