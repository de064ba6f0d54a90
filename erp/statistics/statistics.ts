/**
 * Statistics of what was bought. They open with `/?open=` and these paths below `sysa/mobilephone/statisticsManage/`:
 * `purchase.asp` has a chart and rankings of every kind under its tabs, `suppliers.asp` is a single ranking,
 * `categories.asp` has a bar for each category, and `currencies.asp` a ring for each currency.
 */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { lineTotal, type PurchaseOrder } from '../company/orders.ts';
import { currencies, round } from '../company/prices.ts';
import { answer, form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { listPage, pageOf } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { warnings } from '../stock/warnings.ts';

const folder = 'mobilephone/statisticsManage/';
const address = (page: string, query = '') => `${folder}${page}.asp?${query}`;

/** What the client posts of the conditions, or the address of a list says. */
const said = (request: PageRequest, name: string) => request.text(name) || request.query.get(name) || '';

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

const yuan = (order: PurchaseOrder) =>
  order.lines.reduce((sum, line) => sum + lineTotal(line), 0) * order.rate;
const amountOf = (list: PurchaseOrder[]) => round(list.reduce((sum, order) => sum + yuan(order), 0));
const withCommas = (amount: number) => amount.toLocaleString('en', { minimumFractionDigits: 2 });

// Answers

type Row = (string | number)[];

interface Figures {
  cols: string[];
  rows: Row[];
  /** The name of the statistic, and its period in words. */
  name?: string;
  period?: string;
  /** The page that lists the records behind a figure. */
  url?: string;
  /** What further columns hold. */
  parts?: { caption: string; text: string }[];
  /** All rows come at once. */
  isWhole?: boolean;
}

const PAGE_SIZE = 10;

function figures(
  request: PageRequest,
  { cols, rows, name = '', period = '', url, parts = [], isWhole }: Figures,
) {
  const page = pageOf(rows.length, request.number('pageIndex') || 1, isWhole ? rows.length || 1 : PAGE_SIZE);
  const start = (page.pageindex! - 1) * page.pagesize!;
  const table = {
    cols: cols.map((id) => ({ id })),
    rows: rows.slice(start, start + page.pagesize!),
    layout: {
      url: url ?? '',
      action: url ? '_url' : '_none',
      fields: [{ caption: 'unit', text: '元' }, { id: name, text: period }, ...parts],
    },
    page,
  };
  return answer(request, { model: 'report', source: { type: 'table', table } });
}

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

// The chart

interface Period {
  name: string;
  from: string;
  to: string;
}

const dateOf = (text: string) => new Date(`${text}T00:00`);
const dayBefore = (text: string, days: number) => {
  const date = dateOf(text);
  date.setDate(date.getDate() - days);
  return date.toLocaleDateString('sv');
};

function weekName(monday: string): string {
  // A week counts for the year in which it ends.
  const sunday = dateOf(dayBefore(monday, -6));
  const first = new Date(sunday.getFullYear(), 0, 1);
  const days = Math.round((sunday.getTime() - first.getTime()) / 86_400_000);
  return `${sunday.getFullYear()}/${Math.ceil((days + first.getDay()) / 7)}`;
}

/** The periods of a chart, by the number that the client posts for their length. */
function periods(length: string): Period[] {
  const last = (count: number, make: (back: number) => Period) =>
    Array.from({ length: count }, (_, index) => make(count - 1 - index));
  const today = new Date();
  const months = (back: number, count: number) => {
    const from = new Date(today.getFullYear(), today.getMonth() - back, 1);
    const to = new Date(from.getFullYear(), from.getMonth() + count, 0);
    return { from: from.toLocaleDateString('sv'), to: to.toLocaleDateString('sv') };
  };
  if (length === '2') {
    const monday = day(-((today.getDay() + 6) % 7));
    return last(16, (back) => {
      const from = dayBefore(monday, back * 7);
      return { name: weekName(from), from, to: dayBefore(from, -6) };
    });
  }
  if (length === '3')
    return last(12, (back) => {
      const month = months(back, 1);
      const [year, number] = month.from.split('-');
      return { name: `${year}/${Number(number)}`, ...month };
    });
  if (length === '4')
    return last(3, (back) => {
      const year = String(today.getFullYear() - back);
      return { name: year, from: `${year}-01-01`, to: `${year}-12-31` };
    });
  return last(30, (back) => {
    const date = day(-back);
    const [year, month, number] = date.split('-').map(Number);
    return { name: `${year! % 100}/${month}/${number}`, from: date, to: date };
  });
}

const chart: Page = (request) => {
  const all = periods(request.query.get('stype') ?? '');
  return figures(request, {
    cols: ['name', 'money1', 'tdate1', 'tdate2'],
    rows: all.map(({ name, from, to }) => [name, withCommas(amountOf(orders(request, from, to))), from, to]),
    period: `${all[0]!.from} ~ ${all[all.length - 1]!.to}`,
    url: address('orders', 'ly=stat'),
    isWhole: true,
  });
};

// Rankings

/** The amounts of orders, the largest first, by what they have in common. */
function ranked(list: PurchaseOrder[], nameOf: (order: PurchaseOrder) => string): [string, number][] {
  const groups = new Map<string, PurchaseOrder[]>();
  for (const order of list) groups.set(nameOf(order), [...(groups.get(nameOf(order)) ?? []), order]);
  return [...groups]
    .map(([name, own]): [string, number] => [name, amountOf(own)])
    .toSorted(([, a], [, b]) => b - a);
}

const halfYear = () => ({ from: day(-180), to: day(0) });

const ranking =
  (name: string, nameOf: (order: PurchaseOrder) => string, column = 'money1'): Page =>
  (request) => {
    const { from, to } = halfYear();
    return figures(request, {
      cols: ['name', column, 'code', 'tdate1', 'tdate2'],
      rows: ranked(orders(request), nameOf).map(([title, amount]) => [
        title,
        withCommas(amount),
        '',
        from,
        to,
      ]),
      name,
      period: `${from} ~ ${to}`,
      url: address('orders', 'ly=stat'),
    });
  };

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
  amount: chart,
  groups: (request) =>
    answer(request, {
      model: 'report',
      action: 'chart.list',
      report: {
        group: [
          { caption: '供应商', url: address('purchase', 'view=supplier') },
          { caption: '采购人员', url: address('purchase', 'view=buyer') },
          { caption: '采购分类', url: address('purchase', 'view=kind') },
        ],
      },
    }),
  supplier: ranking('供应商', supplierOf),
  buyer: ranking('采购人员', ({ buyer }) => buyer.name),
  kind: ranking('采购分类', ({ title }) => title),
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

const isSearch = ({ query }: PageRequest) =>
  [...query].some(([name, value]) => name.toLowerCase() === '__msgid' && value === 'adsearch');

const purchase: Page = (request) => {
  const view = request.query.get('view') ?? '';
  if (isSearch(request)) return conditions(request);
  // A chart is asked for at the address of the document, too.
  if (view || request.query.has('stype')) return (views[view] ?? chart)(request);
  return answer(request, {
    model: 'report',
    action: 'chart.bar',
    report: {
      caption: '采购统计',
      group: tabs.map(({ view, ...tab }) => ({ ...tab, url: address('purchase', `view=${view}`) })),
    },
  });
};

const suppliers: Page = (request) => {
  if (isSearch(request)) return conditions(request);
  if (request.command) return ranking('供应商', supplierOf, 'num1')(request);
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
    rows: ranked(orders(request), nameOf)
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
      withCommas(amountOf(found.filter((order) => order.currency === id && order.state === state))),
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
  [`sysa/${folder}purchase.asp`]: purchase,
  [`sysa/${folder}suppliers.asp`]: suppliers,
  [`sysa/${folder}categories.asp`]: categories,
  [`sysa/${folder}currencies.asp`]: currencyRings,
  [`sysa/${folder}orders.asp`]: ordersBehind,
};

const entry = (title: string, page: string): Entry => ({
  title,
  ico: 'analysis',
  url: `sysa/mobilephone/statisticsManage/${page}.asp`,
});

export const entries: Entry[] = [
  entry('采购统计', 'purchase'),
  entry('供应商排行', 'suppliers'),
  entry('采购分布', 'categories'),
  entry('币种分布', 'currencies'),
];
