/*
 * Shows purchase orders in two lists, lets a manager decide on a waiting order, answers how much
 * money an order leaves, and ties these and the imported forms to their addresses. The lists and
 * the decision work on the same company.orders of the request: each list filters a reversed copy,
 * while the decision changes the order itself, so the next list shows its new state. A decision
 * takes two requests, one that gets the question and one that brings the result.
 */
import { currencies } from './company/prices.ts';
import { day } from './company/dates.ts';
import {
  orderKinds,
  type OrderState,
  orderStates,
  orderTotal,
  type PurchaseOrder,
} from './company/orders.ts';
import { answer, askForDecision, message, places } from './framework/answers.ts';
import { choices, hidden, options } from './framework/fields.ts';
import { addButton, listPage } from './framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from './framework/page.ts';
import { tablePage } from './framework/table.ts';
import { orderForm } from './purchase/form.ts';
import { linePage } from './purchase/line-page.ts';
import { orderPage } from './purchase/open-order.ts';
import { receiptDetails, receiptList } from './purchase/receipt-list.ts';
import { owedPage, receiptForm, receiptLine } from './purchase/receipt.ts';
import { scanReceipt } from './purchase/receipt-scan.ts';
import { requestDetails, requestForm, requestLine, requestList } from './purchase/request.ts';
import { scanPage } from './purchase/scan.ts';

/** Whether goods should have come, or will come soon: places in the choice of both, counted from 1. */
function arrivalOf({ state, delivery }: PurchaseOrder): number {
  // The delivery term is two dates with a comma between them, and the second, the last day, is the
  // one that counts.
  const [, last = ''] = delivery.split(',');
  if (!['审批通过', '部分入库'].includes(state)) return 0;
  // Dates are compared as text, so day must write them in a form that sorts by time. A last day of
  // today is not late yet and gives 2, as does one seven days ahead. The term of a new order ends
  // in fourteen days, which gives 0 even once it is approved.
  if (last < day(0)) return 1;
  return last <= day(7) ? 2 : 0;
}

/** The tabs over all orders. */
const stages: { title: string; states?: readonly OrderState[] }[] = [
  { title: '全部' },
  { title: '待审批', states: ['待审批'] },
  { title: '待收货', states: ['审批通过', '部分入库'] },
  { title: '已入库', states: ['已入库'] },
];

const orderList = listPage<PurchaseOrder>({
  title: '采购单',
  rows({ company, query }) {
    // A state in the address, with commas between several, wins over the stage. With neither,
    // Number(null) is 0 and the first tab names no states, so every order stays; stage=2 keeps
    // those approved or partly in stock. A stage beyond the tabs finds no states either and
    // filters nothing.
    const states = query.get('state')?.split(',') ?? stages[Number(query.get('stage'))]?.states;
    // The copy matters: reversing in place would turn the company's own orders round at each
    // request. Newest comes first as long as new orders are added at the end.
    const newestFirst = company.orders.toReversed();
    return states ? newestFirst.filter(({ state }) => states.includes(state)) : newestFirst;
  },
  // An address that names its states itself gets no tabs, since none of them would match what is
  // shown. The first tab needs no stage in its address because a missing one counts as 0.
  tabs: ({ query }) =>
    query.has('state')
      ? []
      : stages.map(({ title }, stage) => ({
          title,
          url: `CaiGouList.ashx${stage ? `?stage=${stage}` : ''}`,
        })),
  search: ({ title, code, supplier, buyer }) => [title, code, supplier?.title ?? '', buyer.name],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'gysname', caption: '供应商', value: ({ supplier }) => supplier?.title ?? '' },
    { dbname: 'cgid', caption: '采购编号', value: ({ code }) => code },
    { dbname: 'date1', caption: '采购日期', value: ({ date }) => date },
    { dbname: 'money1', caption: '采购金额', value: orderTotal, places: places.money, front: 'sign' },
    { dbname: 'buyer', caption: '采购人员', value: ({ buyer }) => buyer.name },
    { dbname: 'state', caption: '状态', value: ({ state }) => state },
    {
      dbname: 'approve',
      caption: '审批',
      value: ({ state }) => (state === '待审批' ? '审批' : ''),
      button: 'CaiGouApprove.ashx?ord={@ord}',
    },
    { dbname: 'sign', value: ({ currency }) => currencies.find(({ id }) => id === currency)?.sign ?? '' },
    { dbname: 'ord', value: ({ ord }) => ord },
    { dbname: 'page', value: orderPage },
    { dbname: 'power', value: ({ state }) => (state === '已作废' ? 0 : 1) },
  ],
  link: '{@page}.ashx?ord={@ord}',
  power: 'power',
  sort: ['date1', 'money1'],
  filters: [
    {
      dbname: 'due',
      title: '到货情况',
      value: arrivalOf,
      options: choices(['逾期未到', '一周内到货']),
      one: 'radiosearch',
    },
    {
      dbname: 'states',
      title: '状态',
      // The value is the place in orderStates, counted from 0, and the options below number the
      // same array the same way. A state missing from it would give -1 and match no option.
      value: ({ state }) => orderStates.indexOf(state),
      options: orderStates.map((n, v) => ({ n, v })),
    },
    {
      dbname: 'kind',
      title: '采购分类',
      // Kinds are counted from 1, as choices counts its options; the page of an order subtracts 1
      // to find the title.
      value: ({ kind }) => kind,
      options: choices(orderKinds),
      one: 'selectbox',
    },
    { dbname: 'supplier', title: '供应商', value: ({ supplier }) => supplier?.title ?? '' },
    {
      dbname: 'cateid',
      title: '采购人员',
      value: ({ buyer }) => buyer.id,
      picker: '../../../../sysn/view/office/staff/StaffChoice.ashx',
    },
    { dbname: 'day', title: '采购日期', value: ({ date }) => date, range: 'dates' },
    { dbname: 'total', title: '采购金额', value: orderTotal, range: 'numbers' },
    { dbname: 'freight', title: '运费', value: ({ freight }) => freight, range: 'texts' },
    {
      dbname: 'bz',
      title: '币种',
      value: ({ currency }) => currency,
      options: [{ n: '全部', v: '' }, ...options(currencies)],
      one: 'radioboxs',
    },
  ],
  tools: [addButton('caigoubill.ashx')],
});

const folder = 'sysn/view/store/caigou/';
const receiving = 'SYSN/uview/buy/shouhuo/';
const asking = 'SYSN/uview/buy/preorder/';

/** The orders that purchase management shows, by the type in its address. */
export const managed: Record<string, readonly OrderState[]> = {
  0: ['审批通过', '部分入库', '已入库'],
  1: ['待审批'],
};
/**
 * The type stays text, because it is used as a key of managed and compared with '1' below.
 */
const typeOf = ({ query }: PageRequest) => query.get('stype') ?? '0';

const managementList = tablePage<PurchaseOrder>({
  title: '采购管理',
  // A type that managed does not know gives undefined here, which the filter takes as no, so the
  // list is empty and nothing fails.
  rows: (request) =>
    request.company.orders.toReversed().filter(({ state }) => managed[typeOf(request)]?.includes(state)),
  search: ({ title, code, supplier, buyer }) => [title, code, supplier?.title ?? '', buyer.name],
  cells(order, request) {
    // The type of the list decides here, not the state of the order: on the waiting list each row
    // names the approver, reads as not in stock and offers the decision.
    const isWaiting = typeOf(request) === '1';
    const sign = currencies.find(({ id }) => id === order.currency)?.sign ?? '';
    // The fields below show these cells as plain text, so sign and amount are joined here already.
    // The urgent mark is 1 when the last delivery day is before today and the goods are not fully
    // in, otherwise 0.
    return {
      title: order.title,
      gysname: order.supplier?.title ?? '',
      cgid: order.code,
      date3: order.date,
      money1: sign + orderTotal(order).toFixed(places.money),
      approver: isWaiting ? request.company.managers[0]!.name : '',
      cgry: order.buyer.name,
      rkStatus: isWaiting ? '未入库' : order.state,
      // What should have come by now.
      UrgentType: Number(order.state !== '已入库' && order.delivery.split(',')[1]! < day(0)),
      approve: isWaiting ? '审批' : '',
      ord: order.ord,
    };
  },
  link: `../../../../${folder}CaiGouDetails.ashx?ord={@ord}`,
  fields: [
    { text: '{@title}' },
    { text: '{@gysname}' },
    { caption: '采购编号', text: '{@cgid}' },
    { caption: '采购日期', text: '{@date3}' },
    { caption: '采购金额', text: '{@money1}' },
    { text: '{@approver}' },
    { caption: '采购人员', text: '{@cgry}' },
    { caption: '入库状态', text: '{@rkStatus}' },
    { text: '{@UrgentType}' },
    {
      text: '{@approve}',
      uitype: 'bill.button.link',
      url: `../../../../${folder}CaiGouApprove.ashx?ord={@ord}`,
      action: '_url',
    },
  ],
});

/** A manager's decision: first the question, then, with the result, its effect. */
const approve: Page = (request) => {
  const order = request.company.orders.find(({ ord }) => ord === Number(request.query.get('ord')));
  // An order that is gone has no state, so it gets the same refusal as one already decided. This
  // check runs for the question and again for the result, so a second decision on the same order
  // cannot get through.
  if (order?.state !== '待审批') return refuse('该采购单已处理');
  // The page of the order has one field more in its panel, and closes when that is done.
  const isOnPage = request.query.has('details');
  // Without a result nothing has changed yet; the question goes out and the same address is called
  // again with the answer.
  if (!request.has('result')) return askForDecision(request, isOnPage ? [hidden('level', 1)] : []);
  // Just the value 1 approves; another number sends the order back.
  order.state = request.number('result') === 1 ? '审批通过' : '审批退回';
  // A form opened earlier keeps the version it saw, so after this step the two numbers differ.
  order.version++;
  return message(request, '审批成功', { target: isOnPage ? 'close' : 'self' });
};

/** What a month's orders of one kind may cost. */
const MONEY = 60_000;

/**
 * The order's total is turned into yuan with its own rate before it is taken off: a total of 1,000
 * at a rate of 7 leaves 60,000 - 7,000 = 53,000. The result may be below zero.
 */
const budgets: Page = (request) => {
  const order = request.company.orders.find(({ ord }) => ord === request.number('cgOrd'));
  if (!order) return refuse('该采购单已被删除');
  const left = {
    id: -1,
    bzname: '人民币',
    residuemoney: MONEY - orderTotal(order) * order.rate,
    inputtype: 1,
  };
  return answer(request, { json: { excesslist: [left] } } as object);
};

/**
 * Two addresses share orderForm, which tells from the order which of them suits it, and two share
 * scanPage. Keys carry no slash in front.
 */
export const pages: Pages = {
  'sysn/uview/buy/caigou/GetBudgetMoney.ashx': budgets,
  'sysa/mobilephone/storemanage/caigou/list.asp': managementList,
  [`${folder}CaiGouList.ashx`]: orderList,
  [`${folder}caigoubill.ashx`]: orderForm,
  [`${folder}CaiGouDetails.ashx`]: orderForm,
  [`${folder}CaiGouBillScan.ashx`]: scanPage,
  [`${folder}CaiGouMxEdit.ashx`]: linePage,
  [`${folder}CaiGouApprove.ashx`]: approve,
  [`${asking}MobilePreOrderAdd.ashx`]: requestForm,
  [`${asking}MobilePreOrderListEdit.ashx`]: requestLine,
  [`${asking}MobilePreOrderScan.ashx`]: scanPage,
  'sysn/view/store/yugou/Yugoulist.ashx': requestList,
  'sysn/view/store/yugou/YugouContent.ashx': requestDetails,
  [`${receiving}MobileGoodsAdd.ashx`]: receiptForm,
  [`${receiving}MobileGoodsList.ashx`]: receiptList,
  [`${receiving}MobileGoodsContent.ashx`]: receiptDetails,
  [`${receiving}MobileGoodsLine.ashx`]: receiptLine,
  [`${receiving}MobileGoodsScan.ashx`]: scanReceipt,
  [`${receiving}MobileGoodsWaitDetails.ashx`]: owedPage,
};
