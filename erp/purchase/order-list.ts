import { day } from '../company/dates.ts';
import {
  orderKinds,
  type OrderState,
  orderStates,
  orderTotal,
  type PurchaseOrder,
} from '../company/orders.ts';
import { currencies } from '../company/prices.ts';
import { places } from '../framework/answers.ts';
import { choices, options } from '../framework/fields.ts';
import { addButton, listPage } from '../framework/list.ts';
import type { Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { orderPage } from './open-order.ts';

/** Whether goods should have come, or will come soon: places in the choice of both, counted from 1. */
function arrivalOf({ state, delivery }: PurchaseOrder): number {
  const [, last = ''] = delivery.split(',');
  if (!['审批通过', '部分收货'].includes(state)) return 0;
  if (last < day(0)) return 1;
  return last <= day(7) ? 2 : 0;
}

/** The tabs over all orders. */
const stages: { title: string; states?: readonly OrderState[] }[] = [
  { title: '全部' },
  { title: '待审批', states: ['待审批'] },
  { title: '待收货', states: ['审批通过', '部分收货'] },
  { title: '已收货', states: ['已收货'] },
];

const orderList = listPage<PurchaseOrder>({
  title: '采购单',
  rows({ company, query }) {
    const states = query.get('state')?.split(',') ?? stages[Number(query.get('stage'))]?.states;
    const newestFirst = company.orders.toReversed();
    return states ? newestFirst.filter(({ state }) => states.includes(state)) : newestFirst;
  },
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
      value: ({ state }) => orderStates.indexOf(state),
      options: orderStates.map((n, v) => ({ n, v })),
    },
    {
      dbname: 'kind',
      title: '采购分类',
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

export const pages: Pages = { 'sysn/view/store/caigou/CaiGouList.ashx': orderList };

export const entries: Entry[] = [
  {
    title: '采购单',
    ico: 'purchase-order',
    url: 'sysn/view/store/caigou/CaiGouList.ashx',
    count: ({ orders }) => orders.length,
    unit: '单',
  },
];

export const english = {
  到货情况: 'Arrival',
  逾期未到: 'Overdue',
  一周内到货: 'Within a week',
};
