/*
 * Runs the order form from opening to saving. Opening picks one of four outcomes: a new order, a
 * deletion, an editable form or the page to read. An editable form gets its own set of open lines
 * with a random sign, which travels in the form as a hidden field, and is remembered on the
 * server. Later requests get that opened order back through heldOrder and work on its lines, while
 * the head is read anew from what the client posts. Saving and drafts hand over to submit and
 * store.
 */
import { randomUUID } from 'node:crypto';
import type { CallbackRecord, Group, PageDocument, ToolButton } from '../../src/shell/page-document.ts';
import { createLine, type OrderLine, type PurchaseOrder } from '../company/orders.ts';
import { answer, call, changes, done, form, message, run } from '../framework/answers.ts';
import { cellValue, detailList, OpenLines } from '../framework/details.ts';
import { addingButtons, group } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { orderDetails } from './details.ts';
import { dependents, headGroups, newHead, readHead } from './head.ts';
import { lineColumns } from './lines.ts';
import { store, submit } from './submit.ts';
import { print, tool } from './tools.ts';
import {
  addProduct,
  checkEditable,
  heldOrder,
  isEditable,
  type OpenOrder,
  orderPage,
  remember,
} from './open-order.ts';

/** The order form: the page itself, and everything that it asks for while it is open. */
const orderForm = formPage({
  open: openPage,
  held: heldOrder,
  changed: changedField,
  cellChanged: changedCell,
  // Changing lines starts with the same check each time, because the order may have been decided
  // since the form was opened. On a new form there is no order yet, so checkEditable must accept
  // undefined.
  openLine(request, { order }) {
    checkEditable(order);
    return openLineOn(request, 'CaiGouMxEdit.ashx');
  },
  deleteLine(request, { order, lines }) {
    checkEditable(order);
    lines.remove(request.number('keyfieldvalue'));
  },
  // The group has a single button, clearLines, so which one was pressed is not asked.
  lineButton(request, { order, lines }) {
    checkEditable(order);
    for (const { id } of lines.lines) lines.remove(id);
    return run(request, call('ui.toast', '采购明细已清空'));
  },
  save: submit,
  others: {
    // If store returns something, that is the reply; the message of success appears just when it
    // returns nothing.
    OnTempSave: (request, opened) =>
      store(request, opened, '草稿') ?? message(request, '暂存成功', { target: 'close' }),
  },
});

function openPage(request: PageRequest): PageDocument {
  const { orders } = request.company;
  const ord = Number(request.query.get('ord'));
  // A missing, zero or unreadable number all mean a new order, so no real order may have the
  // number 0.
  if (!ord) return newOrder(request);

  const order = orders.find((one) => one.ord === ord);
  if (!order) {
    return answer(request, {}, [call('ui.toast', '该采购单已被删除'), call('app.RefreshPage')].join(';'));
  }
  // The presence of delete is enough, whatever its value. The check has to come before the splice,
  // and the deletion before the choice of page below, so that it works from either address.
  if (request.query.has('delete')) {
    checkEditable(order);
    orders.splice(orders.indexOf(order), 1);
    return done(request, '删除成功');
  }
  // The client has a script for each of the two pages; neither suits the other's orders.
  const page = `${orderPage(order)}.ashx`;
  // Letter case is ignored, since the same address may arrive in another spelling. Without that, a
  // page could send the client to itself again and again.
  if (!request.path.toLowerCase().endsWith(`/${page.toLowerCase()}`)) {
    return run(request, call('app.OpenUrl', `sysn/view/store/caigou/${page}?ord=${ord}`));
  }
  if (isEditable(order)) return existingOrder(request, order);
  const lines = manyLines(linesWanted(request), request);
  // Example lines go into a copy of the order, so the stored one keeps its own.
  return orderDetails(request, lines.length ? { ...order, lines } : order);
}

/** Orders can have any number of lines, to see how the client bears it. */
const linesWanted = ({ query }: PageRequest) => Math.min(Number(query.get('lines')), 5000);

/** An empty order, a copy of another one, or one with any number of lines. */
function newOrder(request: PageRequest): PageDocument {
  const { company, query } = request;
  // Without copy in the address this looks for the number 0 and finds nothing.
  const source = company.orders.find((one) => one.ord === Number(query.get('copy')));
  const count = linesWanted(request);
  const example = count ? { title: `${count}行采购单`, supplier: company.suppliers[0] } : {};
  // Copied lines need new ids, as they belong to another order, and start with nothing arrived. A
  // copy wins over a wanted number of lines.
  const lines =
    source?.lines.map((line) => ({ ...line, id: company.nextId(), arrived: 0 })) ?? manyLines(count, request);

  // No order is set here, which marks the form as new; version 0 goes with it.
  const opened = { version: 0, lines: new OpenLines(randomUUID(), lines) };
  remember(request, opened);
  return form(request, {
    title: '采购添加',
    value: '',
    groups: [
      ...headGroups(source ?? { ...newHead(request), ...example }, opened.lines.sign),
      details(opened),
    ],
    tools: [scan, saveDraft('')],
  });
}

function existingOrder(request: PageRequest, order: PurchaseOrder): PageDocument {
  const { ord, code, state, version, lines } = order;
  // The version is noted at opening, so a change made to the order meanwhile can be noticed by
  // comparing.
  const opened = { order, version, lines: new OpenLines(randomUUID(), lines) };
  remember(request, opened);
  const head = headGroups(order, opened.lines.sign, code);
  return form(request, {
    title: state === '草稿' ? '采购添加' : '采购修改',
    value: ord,
    groups: [...head, details(opened)],
    tools: [
      scan,
      saveDraft(`?ord=${ord}`),
      print(ord),
      tool('App_OnDelete', '删除', 'delete', `?ord=${ord}&delete=1`),
    ],
  });
}

const scan: ToolButton = { dbname: 'bill.doscan', cmdkey: 'bill.doscan', title: '扫一扫', ico: 'scan' };

/**
 * The spread comes first so that this cmdkey replaces the one from tool. It is the name under
 * which the form lists its handler.
 */
const saveDraft = (query: string): ToolButton => ({
  ...tool('OnTempSave', '暂存', 'save', query),
  cmdkey: 'OnTempSave',
});

/**
 * Products and warehouses repeat in turn, and quantities run from 1 to 40: index 39 gives 40,
 * index 40 gives 1 again. A count that is not a number gives no lines. nextId is called apart from
 * its company, so it must not depend on this.
 */
function manyLines(count: number, { company }: PageRequest): OrderLine[] {
  const { products, warehouses, nextId } = company;
  return Array.from({ length: count }, (_, index) => {
    const product = products[index % products.length]!;
    return createLine(nextId(), product, (index % 40) + 1, warehouses[index % warehouses.length]);
  });
}

/**
 * The bare group, without rows or buttons, is enough when just head fields change; details fills
 * it in.
 */
const lineGroup = group('CGDetailsGrouop', '采购明细', [{ dbname: 'caigoulist', nshow: true }]);
const clearLines: ToolButton = { dbname: 'clearall', title: '清空', remark: '确定清空采购明细吗？' };

const details = ({ lines }: OpenOrder): Group => ({
  ...lineGroup,
  fields: [addingButtons('common'), detailList('caigoulist', '采购明细', lineColumns, lines, 'money1')],
  cmdbuttons: [clearLines],
});

/** What a change of one field means for the others; or, after a scan, the lines as they are now. */
function changedField(request: PageRequest, opened: OpenOrder): CallbackRecord {
  // A scan changes the lines and not the head, so the whole line group goes back. Without addData
  // nothing is added and the lines are merely shown again.
  if (request.event === 'OnScanfChildrenRefresh') {
    if (request.has('addData')) addProduct(opened, request);
    return { newbill: { groups: [details(opened)] } };
  }
  // readHead has already worked out the new values for this event; the names in dependents pick
  // which of them are sent. An event not listed there sends none.
  const groups = [...headGroups(readHead(request), opened.lines.sign, opened.order?.code), lineGroup];
  return changes(groups, dependents[request.event] ?? []);
}

/** The keeper follows the warehouse that was chosen on a line. */
function changedCell(request: PageRequest): CallbackRecord {
  // The client posts the whole row and the place of the changed cell in it; the value there is the
  // warehouse id. An id that is not found empties the keeper.
  const cells = request.json<unknown[]>('__currrowdata') ?? [];
  const chosen = Number(cellValue(cells[request.number('__cellindex')]));
  const warehouse = request.company.warehouses.find(({ id }) => id === chosen);
  const rowindex = request.number('__rowindex');
  return { newdatas: [{ rowindex, celldbname: 'keeper', newvalue: warehouse?.keeper ?? '' }] };
}

export const pages: Pages = {
  'sysn/view/store/caigou/caigoubill.ashx': orderForm,
  'sysn/view/store/caigou/CaiGouDetails.ashx': orderForm,
};

export const entries: Entry[] = [
  { title: '采购添加', ico: 'purchase-add', url: 'sysn/view/store/caigou/caigoubill.ashx' },
];

export const english = {
  暂存: 'Save draft',
  '确定清空采购明细吗？': 'Clear all order lines?',
  采购明细已清空: 'Order lines cleared',
  采购修改: 'Change purchase order',
  暂存成功: 'Draft saved successfully',
};
