/**
 * Makes cards of the rows of a list. Both forms in which servers send rows end in the same items; where an item
 * goes on its card is told by a table of rules, of which the first that applies counts. Lists with a layout of
 * their own bring their own table.
 */
import { toRaw } from 'vue';
import { cellContent } from '@/document/cells';
import { fixedDecimals } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isEmpty } from '@/document/values';
import { parseJson } from '@/shell/json';
import type { ColumnHeader, ListView } from '@/shell/page-document';
import {
  blankCard,
  type CardItem,
  type CardSource,
  type CardTable,
  type LayoutField,
  type ListCard,
  type RowTable,
} from './card';

/** An item on the way to its place. */
export interface Placing {
  card: ListCard;
  item: CardItem;
  /** Its place in the layout of the row, from 0. */
  position: number;
  /** The cells of the row. */
  cell: CellOf;
  /** The column that the item comes from, in a list view. */
  column?: ColumnHeader;
}

export type Placement = readonly [
  applies: (placing: Placing) => unknown,
  place: (placing: Placing) => void,
][];

/** Puts an item where the rules say; one for which there is no rule is left out. */
export function placeItem(placing: Placing, rules: Placement): void {
  rules.find(([applies]) => applies(placing))?.[1](placing);
}

type Row = readonly unknown[];

/** Gives the cell of a column: null for an empty one, nothing when the list has no such column. */
export type CellOf = (column: string) => unknown;

/** Finds cells by the names of their columns. */
export function cellReader(columns: readonly unknown[]): (row: Row) => CellOf {
  const places = new Map(columns.map((name, place) => [name, place]));
  return (row) => (name) => {
    const place = places.get(name);
    return place === undefined ? undefined : (row[place] ?? null);
  };
}

export const textOf = (cell: unknown): string => String(cellContent(cell).text ?? '');

/** The address in a link template. */
export const fillAddress = (template: string, cell: CellOf): string =>
  fillTemplate(template, cell, { url: true });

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

/** An entry of the caption row of a list view, which names the columns that a card shows. */
interface Caption {
  text?: string;
  colindex: number;
}

export function listViewCards(list: ListView, rows: readonly Row[], rules: Placement): ListCard[] {
  const { headers, vheaders } = toRaw(list);
  const { linkurl: link, linkpower: power } = headers[0]?.mobileui ?? {};
  const cellsOf = cellReader(headers.map(({ dbname }) => dbname));
  const captions = (vheaders?.[0] ?? []) as Caption[];
  const columns = captions.map(({ text: caption = '', colindex }) => {
    const column = headers[colindex] ?? {};
    return { caption, colindex, column, places: placesOf(column) };
  });

  return rows.map((row) => {
    const cell = cellsOf(row);
    const card = newCard({ cols: headers, link, power }, row, cell);
    columns.forEach(({ caption, colindex, column, places }, position) => {
      const front = column.fronttext ? textOf(cell(column.fronttext.replace('@', ''))) : '';
      const text = front + withPlaces(textOf(row[colindex]), places);
      const item: CardItem = { caption, text };
      if (places !== undefined) item.isNumber = true;
      placeItem({ card, item, position, cell, column }, rules);
    });
    return card;
  });
}

function placesOf({ typejson }: ColumnHeader): number | undefined {
  const places = parseJson<{ numbit?: number | string }>(typejson)?.numbit;
  return isEmpty(places) ? undefined : Number(places);
}

const withPlaces = (text: string, places: number | undefined) =>
  places === undefined || !text || Number.isNaN(Number(text)) ? text : fixedDecimals(Number(text), places);

export function tableCards(table: RowTable, rows: readonly Row[], rules: Placement): ListCard[] {
  const { cols = [], layout = {} } = toRaw(table);
  const cellsOf = cellReader(cols.map(({ id }) => id));
  const links = { cols, layout, link: layout.url, power: columnName(layout.action) };

  return rows.map((row) => {
    const cell = cellsOf(row);
    const card = newCard(links, row, cell);
    layout.fields?.forEach((field, position) =>
      placeItem({ card, item: layoutItem(field, cell), position, cell }, rules),
    );
    return card;
  });
}

/** The column in a template that is, or holds, its name. */
const columnName = (template = '') => /\{@(\w+)\}/.exec(template)?.[1] ?? '';

function layoutItem({ text = '', caption, type, url, action }: LayoutField, cell: CellOf): CardItem {
  const item: CardItem = {
    caption: caption?.includes('{@') ? textOf(cell(columnName(caption))) : caption,
    text: fillTemplate(text, cell),
    dbname: text,
    type,
  };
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
      return fields.map(({ text = '' }) => fillTemplate(text, cell));
    }),
  };
}
