/** Makes cards of the rows of a list. Both forms in which servers send rows end in the same items. */
import { toRaw } from 'vue';
import { cellContent, plainCell } from '@/document/cells';
import { fillTemplate } from '@/document/templates';
import type { Cell, ListView } from '@/shell/page-document';
import {
  blankCard,
  type CardItem,
  type CardSource,
  type CardTable,
  type LayoutField,
  type ListCard,
  type RowTable,
} from './card';
import type { CardHost } from './card-host';
import { type CardRule, type CellOf, placeItem, type Placing } from './card-rules';

type Row = readonly unknown[];

/** Finds cells by the names of their columns. */
export function cellReader(columns: readonly unknown[]): (row: Row) => CellOf {
  const places = new Map(columns.map((name, place) => [name, place]));
  return (row) => (name) => {
    const place = places.get(name);
    return place === undefined ? undefined : (plainCell(row[place] as Cell) ?? null);
  };
}

export const textOf = (cell: unknown): string => String(cellContent(cell).text ?? '');

/** The text of a template. A column that the list lacks leaves its place empty. */
export const fillText = (template: string, cell: CellOf): string =>
  fillTemplate(template, (name) => cell(name) ?? '');

/** The address in a link template, likewise. */
export const fillAddress = (template: string, cell: CellOf): string =>
  fillTemplate(template, (name) => cellContent(cell(name)).value ?? '', { url: true, encoded: true });

interface RowLinks {
  cols: CardSource['cols'];
  /** The template of the server page of a row, and the column that holds the right to open it. */
  link?: string;
  power?: string | number;
  layout?: CardSource['layout'];
}

function newCard({ link, power = '', ...source }: RowLinks, row: Row, cell: CellOf): ListCard {
  const url = link && fillAddress(link, cell);
  return blankCard({ ...source, row, url, hasPower: cell(String(power)) ?? true });
}

/** The rows of a list view, or of a source table, as cards. */
export function rowCards(
  list: ListView | RowTable,
  rows: readonly Row[],
  rules: readonly CardRule[],
  page: CardHost,
): ListCard[] {
  const isTable = 'cols' in list || 'layout' in list;
  const read = isTable ? tableReader(list as RowTable) : listViewReader(list as ListView);
  return rows.map((row) => {
    const { card, items } = read(row);
    items.forEach((item, at) => placeItem({ ...item, card, at, page }, rules));
    return card;
  });
}

/** A card with nothing on it yet, and what is to come onto it. */
type RowReader = (row: Row) => { card: ListCard; items: Omit<Placing, 'card' | 'at' | 'page'>[] };

function listViewReader(list: ListView): RowReader {
  const { headers, vheaders } = toRaw(list);
  const { linkurl: link, linkpower: power } = headers[0]?.mobileui ?? {};
  const cellsOf = cellReader(headers.map(({ dbname }) => dbname));
  const captions = vheaders?.[0] ?? [];

  return (row) => {
    const cell = cellsOf(row);
    const items = captions.map(({ text, colindex }) => {
      const index = Number(colindex);
      const column = headers[index] ?? {};
      const value = row[index];
      const item: CardItem = { caption: text ?? '', text: value ? textOf(value) : '' };
      return { item, name: column.dbname ?? '', column, index, value, cell };
    });
    return { card: newCard({ cols: headers, link, power }, row, cell), items };
  };
}

function tableReader(table: RowTable): RowReader {
  const { cols = [], layout = {} } = toRaw(table);
  const cellsOf = cellReader(cols.map(({ id }) => id));
  const links = { cols, layout, link: layout.url, power: columnName(layout.action) };

  return (row) => {
    const cell = cellsOf(row);
    const items = (layout.fields ?? []).map((field) => {
      const { text = '' } = field;
      return { item: layoutItem(field, cell), name: /^\{@(\w+)\}$/.exec(text)?.[1] ?? '', field, cell };
    });
    return { card: newCard(links, row, cell), items };
  };
}

/** The column in a template that is, or holds, its name. */
export const columnName = (template = '') => /\{@(\w+)\}/.exec(template)?.[1] ?? template;

/** An entry of a layout, filled from a row. */
export function layoutItem({ text, caption, type, url, action }: LayoutField, cell: CellOf): CardItem {
  const dbname = text ?? '';
  const item: CardItem = {
    caption: caption?.includes('{@') ? textOf(cell(columnName(caption))) : caption,
    text: fillText(dbname, cell),
    dbname,
    type,
  };
  // The action names the column that says so.
  if (url && cell(columnName(action)) === '_url') item.url = fillAddress(url, cell);
  return item;
}

/** The small table in a field that shows one; nothing when it shows something else. */
export function tableInCard({
  source,
}: {
  source?: { type?: string; table?: RowTable };
}): CardTable | undefined {
  const table = source?.type === 'table' ? source.table : undefined;
  if (!table) return undefined;
  const fields = (table.layout?.fields ?? table.headers ?? []).filter(({ visible }) => visible);
  const cellsOf = cellReader((table.cols ?? []).map(({ id }) => id));
  return {
    table,
    cap: fields.map(({ caption }) => caption || '&nbsp;'),
    field: fields.map(({ text }) => text || '&nbsp;'),
    type: fields.map(({ type }) => type || ''),
    rows: (table.rows ?? []).map((row) => {
      const cell = cellsOf(row);
      return fields.map(({ text }) => fillText(text ?? '', cell));
    }),
  };
}
