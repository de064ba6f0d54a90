/** Purchase management: the orders that were approved, and those that wait for it. */
import { day } from '../company/dates.ts';
import { type OrderState, orderTotal, type PurchaseOrder } from '../company/orders.ts';
import { currencies } from '../company/prices.ts';
import { places } from '../framework/answers.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/store/caigou/';

/** The orders that purchase management shows, by the type in its address. */
export const managed: Record<string, readonly OrderState[]> = {
  0: ['审批通过', '部分收货', '已收货'],
  1: ['待审批'],
};
const typeOf = ({ query }: PageRequest) => query.get('stype') ?? '0';

const managementList = tablePage<PurchaseOrder>({
  title: '采购管理',
  rows: (request) =>
    request.company.orders.toReversed().filter(({ state }) => managed[typeOf(request)]?.includes(state)),
  search: ({ title, code, supplier, buyer }) => [title, code, supplier?.title ?? '', buyer.name],
  cells(order, request) {
    const isWaiting = typeOf(request) === '1';
    const sign = currencies.find(({ id }) => id === order.currency)?.sign ?? '';
    return {
      title: order.title,
      gysname: order.supplier?.title ?? '',
      cgid: order.code,
      date3: order.date,
      money1: sign + orderTotal(order).toFixed(places.money),
      approver: isWaiting ? request.company.managers[0]!.name : '',
      cgry: order.buyer.name,
      rkStatus: isWaiting ? '未收货' : order.state,
      // What should have come by now.
      UrgentType: Number(order.state !== '已收货' && order.delivery.split(',')[1]! < day(0)),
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
    { caption: '收货状态', text: '{@rkStatus}' },
    { text: '{@UrgentType}' },
    {
      text: '{@approve}',
      uitype: 'bill.button.link',
      url: `../../../../${folder}CaiGouApprove.ashx?ord={@ord}`,
      action: '_url',
    },
  ],
});

export const pages: Pages = { 'sysa/mobilephone/storemanage/caigou/list.asp': managementList };

export const entries: Entry[] = [
  {
    title: '采购管理',
    ico: 'purchase',
    url: 'sysa/mobilephone/storemanage/caigou/list.asp?stype=0',
    count: ({ orders }) => orders.filter(({ state }) => managed[0]!.includes(state)).length,
    unit: '单',
  },
];

export const english = {
  未收货: 'Not received',
};
