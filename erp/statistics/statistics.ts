/**
 * Statistics of what was bought. They open with `/?open=` and these paths below `sysa/mobilephone/statisticsManage/`:
 * `purchase.asp` has a chart and rankings of every kind under its tabs, `suppliers.asp` is a single ranking,
 * `categories.asp` has a bar for each category, and `currencies.asp` a ring for each currency.
 */
import type { Company } from '../company/company.ts';
import { lineTotal, orderKinds, type PurchaseOrder } from '../company/orders.ts';
import { currencies, round } from '../company/prices.ts';
import { answer, form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { warnings } from '../stock/warnings.ts';
import {
  address,
  chart,
  figures,
  folder,
  groups,
  halfYear,
  isSearch,
  periods,
  ranked,
  ranking,
  type Row,
  said,
  type Source,
  tabbed,
  total,
  withCommas,
} from './figures.ts';

/** Orders that count, by the conditions and the period of a request. */
function orders(request: PageRequest, from = said(request, 'tdate1'), to = said(request, 'tdate2')) {
  const supplier = said(request, 'supplier');
  const kinds = said(request, 'kind').split(',').filter(Boolean);
  return request.company.orders.filter(
    ({ date, state, kind, ...order }) =>
      state !== '已作废' &&
      (!from || date >= from) &&
      (!to || date <= to) &&
      (!supplier || order.supplier?.title.includes(supplier)) &&
      (!kinds.length || kinds.includes(String(kind))),
  );
}

/** What an order comes to in its own currency. */
const amount = (order: PurchaseOrder) => order.lines.reduce((sum, line) => sum + lineTotal(line), 0);
const yuan = (order: PurchaseOrder) => amount(order) * order.rate;

const source: Source<PurchaseOrder> = { items: orders, amount: yuan, list: address('orders', 'ly=stat') };

/** The conditions of the search. */
const conditions: Page = (request) =>
  form(request, {
    title: '高级检索',
    groups: [
      {
        fields: [
          field.text('supplier', '供应商', ''),
          field.field('checkboxs', 'kind', '采购分类', '', {
            source: { options: field.choices(['生产采购', '备货采购', '项目采购', '办公采购']) },
          }),
        ],
      },
    ],
  });

// Rankings

const supplierOf = ({ supplier }: PurchaseOrder) => supplier?.title ?? '';

/** What was paid for each product beyond its list price, or saved. */
function savings({ orders }: Company): Row[] {
  const sums = new Map<string, number>();
  for (const { product, quantity, ...line } of orders.flatMap(({ lines }) => lines)) {
    const saved = product.price * quantity * 1.13 - lineTotal({ product, quantity, ...line });
    sums.set(product.title, (sums.get(product.title) ?? 0) + saved);
  }
  return [...sums]
    .toSorted(([, a], [, b]) => b - a)
    .map(([title, saved], place) => [place + 1, title, saved.toFixed(2)]);
}

/** The days for which the stock of each product lasts. */
function turnover({ products, stock, orders }: Company): Row[] {
  const bought = (id: number) =>
    orders
      .flatMap(({ lines }) => lines)
      .reduce((sum, { product, quantity }) => sum + (product.id === id ? quantity : 0), 0);
  const days = products
    .map((product) => ({
      title: product.title,
      days: round((stock.of(product) / (bought(product.id) || 1)) * 180),
    }))
    .toSorted((a, b) => b.days - a.days)
    .slice(0, 20);
  return days.map((one, place) => [
    place + 1,
    one.title,
    `${((one.days / days[0]!.days) * 100).toFixed(2)}%`,
    one.days,
  ]);
}

const views: Record<string, Page> = {
  amount: chart(source),
  groups: groups('purchase', { supplier: '供应商', buyer: '采购人员', kind: '采购分类' }),
  supplier: ranking(source, '供应商', supplierOf),
  buyer: ranking(source, '采购人员', ({ buyer }) => buyer.name),
  kind: ranking(source, '采购分类', ({ kind }) => orderKinds[kind - 1]!),
  saved: (request) => figures(request, { cols: ['place', 'name', 'money1'], rows: savings(request.company) }),
  turnover: (request) =>
    figures(request, {
      cols: ['place', 'name', 'share', 'money1'],
      rows: turnover(request.company),
      name: '库存周转',
      period: `${halfYear().from} ~ ${halfYear().to}`,
      isWhole: true,
    }),
  warnings: (request) =>
    figures(request, {
      cols: ['place', 'name', 'money1', 'code', 'MobBgColor'],
      rows: warnings(request.company, 'upper')
        .toSorted((a, b) => b.urgency - a.urgency)
        .map(({ product, urgency }, place) => [
          place + 1,
          product.title,
          `${(urgency * 100).toFixed(1)}%`,
          '',
          urgency > 0.1 ? '#c9281f' : '',
        ]),
      isWhole: true,
    }),
};

const tabs = [
  { caption: '采购金额', value: '1', view: 'amount' },
  { caption: '采购排行', value: '3', view: 'groups' },
  { caption: '毛利排行', value: '6', view: 'saved' },
  { caption: '周转排行', value: '7', view: 'turnover' },
  { caption: '上限预警排行', value: '8', view: 'warnings' },
];

const suppliers: Page = (request) => {
  if (isSearch(request)) return conditions(request);
  if (request.command) return ranking(source, '供应商', supplierOf, 'num1')(request);
  const report = { caption: '供应商排行', tools: [{ title: '筛选' }] };
  return answer(request, { model: 'report', action: 'chart.list', report });
};

const categories: Page = (request) => {
  if (isSearch(request)) return conditions(request);
  const by = request.query.get('by');
  if (!by) {
    const group = [
      { caption: '供应商', url: address('categories', 'by=supplier') },
      { caption: '采购人员', url: address('categories', 'by=buyer') },
    ];
    return answer(request, {
      model: 'report',
      action: 'chart.hopper',
      report: { caption: '采购分布', group },
    });
  }
  const nameOf = by === 'buyer' ? ({ buyer }: PurchaseOrder) => buyer.name : supplierOf;
  const { from, to } = halfYear();
  return figures(request, {
    cols: ['name', 'money1', 'tdate1', 'tdate2'],
    rows: ranked(orders(request, from, to), source, nameOf)
      .toReversed()
      .map(([name, amount]) => [name, withCommas(amount), from, to]),
    url: address('orders', 'ly=stat'),
    isWhole: true,
  });
};

/** What was ordered in each currency, by how far the orders are. */
const currencyRings: Page = (request) => {
  if (isSearch(request)) return conditions(request);
  const length = request.query.get('stype');
  if (!length)
    return answer(request, { model: 'report', action: 'chart.pie', report: { caption: '币种统计' } });
  const all = periods(length);
  const [from, to] = [all[0]!.from, all[all.length - 1]!.to];
  const found = orders(request, from, to);
  const states = [...new Set(found.map(({ state }) => state))];
  const rows = currencies.map(({ id, title, sign }) => [
    title,
    sign,
    ...states.map((state) =>
      withCommas(
        total(
          found.filter((order) => order.currency === id && order.state === state),
          { ...source, amount },
        ),
      ),
    ),
  ]);
  const columns = states.map((_, place) => `V_${place}`);
  return figures(request, {
    cols: ['name', 'bzCode', ...columns],
    rows,
    period: `${from} ~ ${to}`,
    parts: states.map((caption, place) => ({ caption, text: `{@${columns[place]}}` })),
    isWhole: true,
  });
};

/** The orders behind a figure. */
const ordersBehind = listPage<PurchaseOrder>({
  title: '统计明细',
  rows: (request) => orders(request),
  search: (order) => [order.title, supplierOf(order)],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'supplier', caption: '供应商', value: supplierOf },
    { dbname: 'date', caption: '日期', value: ({ date }) => date },
    { dbname: 'money', caption: '金额', value: yuan, places: 2 },
  ],
});

export const pages: Pages = {
  [`sysa/${folder}purchase.asp`]: tabbed('purchase', '采购统计', tabs, views, conditions),
  [`sysa/${folder}suppliers.asp`]: suppliers,
  [`sysa/${folder}categories.asp`]: categories,
  [`sysa/${folder}currencies.asp`]: currencyRings,
  [`sysa/${folder}orders.asp`]: ordersBehind,
};

const entry = (title: string, ico: Entry['ico'], page: string): Entry => ({
  title,
  ico,
  url: `sysa/mobilephone/statisticsManage/${page}.asp`,
});

export const entries: Entry[] = [
  entry('采购统计', 'purchase', 'purchase'),
  entry('供应商排行', 'supplier', 'suppliers'),
  entry('采购分布', 'analysis', 'categories'),
  entry('币种分布', 'finance', 'currencies'),
];
