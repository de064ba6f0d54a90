import type {
  ColumnHeader,
  Field,
  FieldOption,
  ListView,
  Paging,
  ToolButton,
} from '../../src/shell/page-document.ts';
import { answer } from './answers.ts';
import type { Page, PageRequest } from './page.ts';

export type Value = string | number;

export interface Column<Row> {
  dbname: string;
  /** Shown on the card, even if it is empty; a column without one is only carried along. */
  caption?: string;
  value(row: Row, request: PageRequest): Value;
  places?: number;
  /** A column whose text stands before this one's. */
  front?: string;
  /** A column with the unit that its numbers are counted in. */
  unit?: string;
  /** A server page, with "{@column}" in place of the row's values; its column is shown as a button. */
  button?: string;
  /** The rows in which it is shown, as a condition over their columns. */
  when?: string;
  /** What its header says beyond that. */
  more?: ColumnHeader;
}

/** Columns that the client knows by their places. What lies between them is empty. */
export const placed = <Row>(columns: Record<number, Column<Row>>): Column<Row>[] =>
  Array.from(
    { length: Math.max(...Object.keys(columns).map(Number)) + 1 },
    (_, place) => columns[place] ?? { dbname: `c${place}`, value: () => '' },
  );

export interface Filter<Row> {
  dbname: string;
  title: string;
  /** The row's value; for a range, a number or a day. */
  value(row: Row): Value;
  /** The values to choose from, or the server page on which they are picked, or a range; else a text is looked for. */
  options?: FieldOption[];
  picker?: string;
  range?: 'dates' | 'numbers' | 'texts';
  /** How the options are shown: several can be ticked unless it says otherwise. */
  one?: 'selectbox' | 'radioboxs' | 'radiosearch';
}

export interface List<Row> {
  title: string;
  rows(request: PageRequest): Row[];
  /** What a keyword or a scanned code is looked for in. */
  search(row: Row): string[];
  columns: Column<Row>[];
  /** The server page of one row, with "{@column}" in place of its values. */
  link?: string;
  /** The column that tells whether the user may open a row. */
  power?: string;
  /** Columns to sort by; the first one, falling, is the order at the start. */
  sort?: string[];
  filters?: Filter<Row>[];
  tools?: ToolButton[];
  /** Tabs with a part of the rows each, and the server page that shows it. */
  tabs?(request: PageRequest): { title: string; url: string }[];
  /** The server's name for the list, which some lists are known by. */
  id?: string;
}

/** The button of a list that opens the form for a new record. */
export const addButton = (url: string): ToolButton => ({
  dbname: 'add',
  title: '添加',
  ico: 'add',
  cmdkey: '_url',
  url,
});

/** Unless the client asks for more. */
const PAGE_SIZE = 20;

/** A list: its page document, and its rows page by page as the client asks for them. */
export function listPage<Row>(list: List<Row>): Page {
  const { title, columns, tools = [], filters = [], sort = [] } = list;
  const shown = columns.flatMap((column, colindex) =>
    column.caption === undefined ? [] : [{ text: column.caption, colindex, vindex: colindex }],
  );
  const headers = columns.map((column, index) => columnHeader(column, index, list));
  const view = (rows: Row[], page: Paging, request: PageRequest): ListView => ({
    id: 'list',
    headers,
    vheaders: [shown],
    showmaps: shown.map(({ colindex }) => colindex),
    rows: rows.map((row) => columns.map(({ value }) => value(row, request))),
    page,
    viewstate: '',
  });
  const captions = Object.fromEntries(columns.map(({ dbname, caption }) => [dbname, caption]));

  return (request) => {
    if (request.command === 'ReportCallBack') {
      const found = sorted(filtered(list.rows(request), list, request), list, request);
      const { pageindex, pagesize } = request.json<Paging>('__ListViewPageInfo') ?? {};
      const page = pageOf(found.length, pageindex, pagesize);
      const start = (page.pageindex! - 1) * page.pagesize!;
      return view(found.slice(start, start + page.pagesize!), page, request);
    }
    return answer(request, {
      model: 'report',
      action: 'init',
      report: {
        id: list.id ?? '',
        title,
        caption: title,
        listview: view([], pageOf(0), request),
        sstabs: list.tabs?.(request) ?? [],
        tools,
        searchs: [{ dbname: 'searchKey', title: '关键字' }],
        adsearchs: filters.map(filterField),
        ...(sort.length && {
          orderfields: {
            ...Object.fromEntries(sort.map((name) => [name, captions[name]])),
            __defaultsortkey: `-${sort[0]}`,
          },
        }),
      },
    });
  };
}

function columnHeader<Row>(
  { dbname, caption, places, front, unit, button, when, more }: Column<Row>,
  index: number,
  list: List<Row>,
): ColumnHeader {
  const linkurl = button ?? (index === 0 ? list.link : undefined);
  return {
    dbname,
    title: caption ?? dbname,
    uitype: places === undefined ? 'text' : 'numberbox',
    display: 'readonly',
    index,
    ...(places !== undefined && { typejson: JSON.stringify({ numbit: places }) }),
    ...(front && { fronttext: `@${front}` }),
    ...(unit && { unit: `@${unit}` }),
    ...(when && { dynattributes: [{ n: 'display', v: `${when}?'readonly':'none'` }] }),
    ...(linkurl && { mobileui: { linkurl, linkpower: list.power } }),
    ...more,
  };
}

const ranges = {
  dates: { uitype: 'rangefield', uiskin: 'date' },
  numbers: { uitype: 'rangefield', uiskin: 'number' },
  texts: { type: 'rangebox' },
};

export function filterField<Row>({ dbname, title, options, picker, range, one }: Filter<Row>): Field {
  const field: Field = { dbname, title, visible: true };
  if (options) return { ...field, uitype: one ?? 'checkboxs', source: { options } };
  if (picker) return { ...field, uitype: 'linkbox', links: [{ url: picker }] };
  return range ? { ...field, ...ranges[range], drformat: 'range' } : { ...field, uitype: 'textbox' };
}

export function pageOf(recordcount: number, pageindex = 1, pagesize = PAGE_SIZE): Paging {
  const pagecount = Math.ceil(recordcount / pagesize);
  return { pagecount, pageindex: Math.max(1, pageindex), pagesize, recordcount };
}

/** One condition as the list page posts it: a filter's name, or the keyword's. */
interface Condition {
  n: string;
  v?: string;
}

/** The rows in which each keyword is found; an empty one is none. */
export const searched = <Row>(rows: Row[], search: List<Row>['search'], keywords: string[]): Row[] =>
  keywords
    .map((keyword) => keyword.trim().toLowerCase())
    .reduce(
      (left, key) => left.filter((row) => search(row).some((text) => text.toLowerCase().includes(key))),
      rows,
    );

function filtered<Row>(rows: Row[], { search, filters = [] }: List<Row>, request: PageRequest): Row[] {
  const conditions = request.json<Condition[]>('__SearchDatas') ?? [];
  // Beside a filter, a keyword has a value of its own; so has a scanned code.
  const sought = ['txmCode', 'searchKey'].map((name) => ({ n: 'searchKey', v: request.text(name) }));
  return [...conditions, ...sought].reduce((left, { n, v }) => {
    if (!v) return left;
    const filter = filters.find(({ dbname }) => dbname === n);
    if (filter) return left.filter((row) => passes(filter.value(row), v, filter));
    return n.toLowerCase() === 'searchkey' ? searched(left, search, [v]) : left;
  }, rows);
}

export function passes<Row>(value: Value, wanted: string, { options, picker, range }: Filter<Row>): boolean {
  if (options || picker) return wanted.split(',').includes(String(value));
  if (!range) return String(value).includes(wanted);
  const [from, to] = wanted.split(',').map((bound) => (bound && range !== 'dates' ? Number(bound) : bound));
  return (!from || value >= from) && (!to || value <= to);
}

function sorted<Row>(rows: Row[], { columns, sort = [] }: List<Row>, request: PageRequest): Row[] {
  const [, direction, name] = /^([+-])(\w+)$/.exec(request.text('__SortKey')) ?? [];
  const column = columns.find(({ dbname }) => dbname === name && sort.includes(dbname));
  if (!column) return rows;
  const order = direction === '-' ? -1 : 1;
  return rows
    .map((row) => ({ row, key: column.value(row, request) }))
    .toSorted((a, b) => (a.key === b.key ? 0 : a.key < b.key ? -order : order))
    .map(({ row }) => row);
}
