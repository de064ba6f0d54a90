import type { Cell, ColumnHeader, Field } from '../../src/shell/page-document.ts';
import { type Form, places } from './answers.ts';
import { group } from './fields.ts';
import { type PageRequest, refuse } from './page.ts';

export interface DetailColumn<Line> {
  header: ColumnHeader;
  cell(line: Line): Cell;
  /** Shown on the line's card; other columns are only carried along. */
  shown?: boolean;
}

/** A column of quantities. */
export const numeric: ColumnHeader = { uitype: 'numberbox', dbtype: 'number', numbit: places.number };

/** The column in which users enter how much of each line there is. */
export const quantityColumn: ColumnHeader = {
  dbname: 'num1',
  title: '数量',
  ...numeric,
  display: 'editable',
  min: 0,
  cansave: 1,
};

/** A column that no card shows, and that the client posts. */
export const carried = <Line>(dbname: string, cell: DetailColumn<Line>['cell']): DetailColumn<Line> => ({
  header: { dbname, cansave: 1 },
  cell,
});

/** One that is read on each card. */
export const info = <Line>(
  dbname: string,
  title: string,
  cell: DetailColumn<Line>['cell'],
  more: ColumnHeader = {},
): DetailColumn<Line> => ({
  header: { dbname, title, uitype: 'textbox', visible: true, nshow: true, display: 'readonly', ...more },
  cell,
  shown: true,
});

/** One that is entered there. */
export const input = <Line>(
  dbname: string,
  title: string,
  cell: DetailColumn<Line>['cell'],
  more: ColumnHeader = {},
): DetailColumn<Line> => info(dbname, title, cell, { display: 'editable', cansave: 1, ...more });

/** A cell whose text differs from its value. */
export const encoded = (chosen: { id: number; title: string } | undefined): string =>
  chosen
    ? `__json:${JSON.stringify({ fieldvalue: String(chosen.id), text: chosen.title, links: [{ title: chosen.title, url: '' }] })}`
    : '';

/** What such a cell stands for; any other cell stands for itself. */
export function cellValue(cell: unknown): unknown {
  const [, record] = /^__json:(.*)$/s.exec(String(cell)) ?? [];
  return record === undefined ? cell : (JSON.parse(record) as { fieldvalue?: string }).fieldvalue;
}

/** The detail lines of a form, as a field of one of its groups. */
export function detailList<Line>(
  dbname: string,
  title: string,
  columns: DetailColumn<Line>[],
  open: OpenLines<Line & { id: number }>,
  /** The column whose sum stands in the bottom bar. */
  total?: string,
): Field {
  return {
    dbname,
    title,
    uitype: 'listview',
    notnull: 1,
    visible: true,
    nshow: true,
    listview: {
      id: dbname,
      headers: columns.map(({ header }, index) => ({ ...header, index })),
      rows: open.lines.map((line) => columns.map(({ cell }) => cell(line))),
      showmaps: columns.flatMap(({ shown }, index) => (shown ? [index] : [])),
      clientlvwsign: open.sign,
      extinfos: { form: open.sign, revision: open.revision },
      ui: {
        mobileaddlinkkey: 'id',
        ...(total && {
          mobilebottomformathtml: `<div><span>数量</span><span>@sumv(num1)</span>金额@sumv(${total})</div>`,
        }),
      },
    },
  };
}

/** Lines that are only read, as a field of a group. What a line is about stands over the rest. */
export const listToRead = <Line>(dbname: string, columns: DetailColumn<Line>[], lines: Line[]): Field => ({
  dbname,
  uitype: 'listview',
  visible: true,
  nshow: true,
  listview: {
    headers: columns.map(({ header }) =>
      header.dbname === 'title' ? { ...header, mobileui: { hidetitle: 1 } } : header,
    ),
    vheaders: [
      columns.flatMap(({ header: { title }, shown }, colindex) => (shown ? [{ text: title, colindex }] : [])),
    ],
    rows: lines.map((line) => columns.map(({ cell }) => cell(line))),
  },
});

/** A record that is only read, as a form. */
export const recordToRead = (title: string, id: number, fields: Field[]): Form => ({
  title,
  uistate: 'details',
  value: id,
  groups: [group('base', '基本信息', fields)],
});

/** Reads the text in which the client posts a list. */
export function readList(text: string): Record<string, string>[] {
  const [names = '', ...rows] = text.split('\u0002\u0004');
  const columns = names.split('\u0001\u0003');
  return rows.map((row) => {
    const cells = row.split('\u0001\u0003');
    return Object.fromEntries(columns.map((name, index) => [name, cells[index] ?? '']));
  });
}

interface Change<Line> {
  revision: number;
  id: number;
  /** Absent for a deleted line. */
  line?: Line;
}

/**
 * The lines of a form that someone has open. The form posts them as it shows them; meanwhile scans and the
 * line's own page change them here. Each change is kept until the form says that it has seen it, so that
 * answers may overtake one another and no line gets lost.
 */
export class OpenLines<Line extends { id: number }> {
  revision = 0;
  private changes: Change<Line>[] = [];

  constructor(
    readonly sign: string,
    public lines: Line[],
  ) {}

  find(id: number): Line | undefined {
    return this.lines.find((line) => line.id === id);
  }

  put(line: Line): void {
    this.change({ revision: ++this.revision, id: line.id, line });
  }

  remove(id: number): void {
    this.change({ revision: ++this.revision, id });
  }

  /** Takes the lines that the form holds, and puts in again what it hasn't seen yet. */
  take(posted: Line[], request: PageRequest): void {
    const seen = request.json<{ revision?: number }>('extinfos')?.revision ?? 0;
    this.lines = posted;
    const changes = this.changes.filter(({ revision }) => revision > seen);
    this.changes = [];
    changes.forEach((change) => this.change(change));
  }

  private change(change: Change<Line>): void {
    this.changes.push(change);
    const { id, line } = change;
    const place = this.lines.findIndex((one) => one.id === id);
    if (!line) this.lines = this.lines.filter((one) => one.id !== id);
    else if (place < 0) this.lines = [...this.lines, line];
    else this.lines = this.lines.with(place, line);
  }
}

/** The sign of the form that a request belongs to. */
export const formSign = (request: PageRequest): string =>
  request.text('formsign') || (request.json<{ form?: string }>('extinfos')?.form ?? '');

/** What is open on that form. */
export const openedForm = <Held>(request: PageRequest, sign = formSign(request)): Held =>
  (request.session.forms.get(sign) as Held | undefined) ?? refuse('页面已过期，请关闭后重新打开');
