/** What the statistics of the example company have in common: periods, and tables of figures. */
import { day } from '../company/dates.ts';
import { round } from '../company/prices.ts';
import { answer } from '../framework/answers.ts';
import { pageOf } from '../framework/list.ts';
import type { Page, PageRequest } from '../framework/page.ts';

export const folder = 'mobilephone/statisticsManage/';
export const address = (page: string, query = '') => `${folder}${page}.asp?${query}`;

/** What the client posts of the conditions, or the address of a list says. */
export const said = (request: PageRequest, name: string) =>
  request.text(name) || request.query.get(name) || '';

export const isSearch = ({ query }: PageRequest) =>
  [...query].some(([name, value]) => name.toLowerCase() === '__msgid' && value === 'adsearch');

// Answers

export const withCommas = (amount: number) => amount.toLocaleString('en', { minimumFractionDigits: 2 });

export type Row = (string | number)[];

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

export function figures(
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

// Periods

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
export function periods(length: string): Period[] {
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

export const halfYear = () => ({ from: day(-180), to: day(0) });

// What records amount to

/** Records that statistics are made from. */
export interface Source<Item> {
  /** Those that count, by the conditions of a request and between two days. */
  items(request: PageRequest, from?: string, to?: string): Item[];
  amount(item: Item): number;
  /** The page that lists them. */
  list: string;
}

export const total = <Item>(items: Item[], { amount }: Source<Item>) =>
  round(items.reduce((sum, item) => sum + amount(item), 0));

/** The amounts of records, the largest first, by what they have in common. */
export function ranked<Item>(
  items: Item[],
  source: Source<Item>,
  nameOf: (item: Item) => string,
): [string, number][] {
  const groups = new Map<string, Item[]>();
  for (const item of items) groups.set(nameOf(item), [...(groups.get(nameOf(item)) ?? []), item]);
  return [...groups]
    .map(([name, own]): [string, number] => [name, total(own, source)])
    .toSorted(([, a], [, b]) => b - a);
}

/** A column for each period. */
export const chart =
  <Item>(source: Source<Item>): Page =>
  (request) => {
    const all = periods(request.query.get('stype') ?? '');
    return figures(request, {
      cols: ['name', 'money1', 'tdate1', 'tdate2'],
      rows: all.map(({ name, from, to }) => [
        name,
        withCommas(total(source.items(request, from, to), source)),
        from,
        to,
      ]),
      period: `${all[0]!.from} ~ ${all[all.length - 1]!.to}`,
      url: source.list,
      isWhole: true,
    });
  };

export const ranking =
  <Item>(source: Source<Item>, name: string, nameOf: (item: Item) => string, column = 'money1'): Page =>
  (request) => {
    const { from, to } = halfYear();
    const rows = ranked(source.items(request, from, to), source, nameOf);
    return figures(request, {
      cols: ['name', column, 'code', 'tdate1', 'tdate2'],
      rows: rows.map(([title, amount]) => [title, withCommas(amount), '', from, to]),
      name,
      period: `${from} ~ ${to}`,
      url: source.list,
    });
  };

/** Several rankings under one tab, each with a view of its own of the page. */
export const groups =
  (page: string, views: Record<string, string>): Page =>
  (request) =>
    answer(request, {
      model: 'report',
      action: 'chart.list',
      report: {
        group: Object.entries(views).map(([view, caption]) => ({
          caption,
          url: address(page, `view=${view}`),
        })),
      },
    });

interface Tab {
  caption: string;
  /** How the client shows it. */
  value: string;
  view: string;
}

/** A statistic whose views stand under tabs, the first one a chart. */
export const tabbed =
  (page: string, caption: string, tabs: Tab[], views: Record<string, Page>, conditions: Page): Page =>
  (request) => {
    const view = request.query.get('view') ?? tabs[0]!.view;
    if (isSearch(request)) return conditions(request);
    // A chart is asked for at the address of the document, too.
    if (request.query.has('view') || request.query.has('stype')) return views[view]!(request);
    const group = tabs.map(({ view, ...tab }) => ({ ...tab, url: address(page, `view=${view}`) }));
    return answer(request, { model: 'report', action: 'chart.bar', report: { caption, group } });
  };
