/** A manager reads a purchase order with its lines, and decides about it. */
import { type OrderLine, lineTotal, orderTotal } from '../company/orders.ts';
import { detailList, info, numeric, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

/**
 * The same constant is the key in pages and the url of the menu entry, so the two cannot drift
 * apart.
 */
const address = 'sysn/view/approve/Approve.ashx';

/**
 * The money column is text, because toFixed returns a string: a line total of 12.5 shows as
 * "12.50".
 */
const columns = [
  info<OrderLine>('title', '产品名称', ({ product }) => product.title),
  info<OrderLine>('num1', '数量', ({ quantity }) => quantity, numeric),
  info<OrderLine>('money', '金额', (line) => lineTotal(line).toFixed(2)),
];

/** The order that has waited longest. */
const waiting = ({ company }: PageRequest) =>
  company.orders.filter(({ state }) => state === '待审批').pop() ?? refuse('没有待审批的采购单');

const approvalForm = formPage({
  // The order is looked up afresh for each opening. Its number travels in the hidden field ord, so
  // that save can tell which order the manager had on the screen.
  open(request) {
    const order = waiting(request);
    return {
      title: '采购审批执行',
      groups: [
        field.group('base', '基本信息', [
          field.text('code', '采购单', `${order.code} ${order.title}`, readonly),
          field.text('supplier', '供应商', order.supplier?.title ?? '', readonly),
          field.money('total', '采购金额', orderTotal(order), readonly),
          field.hidden('ord', order.ord),
        ]),
        field.group('lines', '采购明细', [
          detailList('detaillvf', '采购明细', columns, new OpenLines('', order.lines)),
        ]),
        field.group('decision', '审批结果', [
          field.field('radioboxs', 'result', '审批结果', 1, {
            source: { options: field.choices(['同意', '退回']) },
          }),
          field.lines('intro', '审批意见', ''),
        ]),
      ],
    };
  },
  save(request) {
    const order = waiting(request);
    // waiting picks again at this moment. If the order shown was decided meanwhile, it now yields
    // another one, and without this comparison the decision would land on an order the manager has
    // not read.
    if (order.ord !== request.number('ord')) refuse('该采购单已处理');
    // 1 is 同意, the preset choice; another number sends the order back. Both new states differ from
    // 待审批, so waiting passes over the order from now on.
    order.state = request.number('result') === 1 ? '审批通过' : '审批退回';
    order.version += 1;
    return '审批成功';
  },
});

export const pages: Pages = { [address]: approvalForm };

export const entries: Entry[] = [
  {
    title: '采购审批执行',
    ico: 'purchase-order',
    url: address,
    // This tests the same state as waiting, so the count falls by one with each decision saved.
    count: ({ orders }) => orders.filter(({ state }) => state === '待审批').length,
    unit: '单',
  },
];

export const english = {
  采购审批执行: 'Approve purchase orders',
  没有待审批的采购单: 'No purchase order waits for approval',
};
