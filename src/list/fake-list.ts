/** For tests: a list page without its screen. Tests mock the module of `post`. */
import { vi } from 'vitest';
import type { ListCard } from '@/cards/card';
import type { ListAnswer } from '@/cards/list-script';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import type { Cell, ColumnHeader, ListView, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow, type WindowExtras } from '@/shell/surface';
import { installList } from './list';
import { ListPage } from './list-page';
import type { Report } from './report';

export const posted = vi.mocked(post);

interface Options extends WindowExtras {
  report?: Report;
  header?: PageDocument['header'];
  /** What opening pages add to the document. */
  more?: object;
  /** A page that extends that for lists. */
  page?: ListPage;
}

export interface FakeList<Page extends ListPage = ListPage> {
  page: Page;
  /** What has happened since the last look: messages, notices, opened and closed pages. */
  effects(): unknown[][];
}

/** Opens the page. Its first request gets the rows, or what else is given. */
export function openList<Page extends ListPage = ListPage>(
  rows?: Promise<unknown> | ListAnswer,
  options: Options & { page?: Page } = {},
): FakeList<Page> {
  const { report = {}, header = {}, more = {}, page = new ListPage(), ...extras } = options;
  const url = extras.url ?? 'http://erp/sysn/view/list.ashx';
  const body = { model: 'report', action: 'init', report: { listview: listOf([]), sstabs: [], ...report } };
  const qvml = { header: { version: 'net', ...header }, body, url, ...more } as PageDocument;
  openFakePage({ qvml, ...extras, url }, { hosturl: 'http://erp/sysa', session: 's1' });
  installDocumentHelpers();

  const seen: unknown[][] = [];
  const note =
    (what: string) =>
    (...args: unknown[]) =>
      void seen.push([what, ...args.filter((arg) => arg !== undefined)]);
  app.sendMessage = note('message');
  app.sendMessageUIRefresh = note('refresh');
  for (const kind of ['toast', 'success', 'error'] as const) ui[kind] = note(kind);
  ui.CQVMLPageHandle = async (_answer, address) => Boolean(seen.push(['page', address]));
  currentWindow()!.close = note('close');

  posted.mockReturnValueOnce(Promise.resolve(rows));
  installList(page, { render: () => null }, {});
  window.onPageLoad!();
  return { page: window.newApp as Page, effects: () => seen.splice(0) };
}

/** A list view of these columns; the captions are those of the headers with a title. */
export function listOf(
  rows: Cell[][],
  headers: ColumnHeader[] = [{ dbname: 'title', title: '主题' }, { dbname: 'ord' }],
  more: Partial<ListView> = {},
): ListView {
  const captions = headers.flatMap(({ title }, colindex) => (title ? [{ text: title, colindex }] : []));
  return { id: 'list', headers, vheaders: [captions], rows, ...more };
}

/** A row: the cells by the names of their columns. Those with a caption are shown. */
export type Row = Record<string, Cell | [caption: string, cell: Cell, column?: ColumnHeader]>;

export const rowsOf = (rows: Row[]): ListView => {
  const columns = Object.entries(rows[0]!).map(([dbname, cell]) =>
    Array.isArray(cell) ? { dbname, title: cell[0], ...cell[2] } : { dbname },
  );
  const cells = (row: Row) => Object.values(row).map((cell) => (Array.isArray(cell) ? cell[1] : cell));
  return listOf(rows.map(cells), columns);
};

/** A list of one row. Its cells have their places, and a caption where they are shown. */
export function rowOf(cells: Record<number, [caption: string, cell: Cell, column?: ColumnHeader]>): ListView {
  const places = Array.from({ length: 28 }, (_, place) => place);
  const headers = places.map((place) => {
    const [title, , column] = cells[place] ?? [];
    return { dbname: `c${place}`, title, ...column };
  });
  // A server may write the places as texts.
  const shown = Object.entries(cells).map(([colindex, [text]]) => ({ text, colindex: colindex as never }));
  return listOf([places.map((place) => cells[place]?.[1] ?? '')], headers, { vheaders: [shown] });
}

/** What stands on a card, in short. */
export function summary({ headers, status, rightStatus, fields, buttons, sourceData }: ListCard) {
  const lines: Record<string, unknown> = {};
  for (const { caption, text } of fields) lines[String(caption)] = text;
  return {
    titles: headers.map(({ text, url }) => (url ? [text, url] : text)),
    status: status.map(({ text, className }) => `${text} ${className.split('-')[2]}`),
    ...(rightStatus && { aside: rightStatus.map(({ text }) => text) }),
    lines,
    buttons: buttons.map(({ text, url }) => [text, url]),
    url: sourceData.url,
  };
}

/** One page of a list of numbered rows. */
export function pageOf(pageindex: number, pagecount = 3, size = 2): ListView {
  const first = (pageindex - 1) * size + 1;
  const rows = Array.from({ length: size }, (_, place) => [`row ${first + place}`, first + place]);
  return listOf(rows, undefined, {
    page: { pageindex, pagecount, pagesize: size, recordcount: pagecount * size },
  });
}

export const titles = ({ list }: ListPage): unknown[] => list.map(({ headers }) => headers[0]?.text);

/** Hands a window message to the page as its poll does. */
export const receive = (name: string, data?: unknown): void =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);
