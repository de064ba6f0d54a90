/**
 * Rows of a list view as cards of fields: one field for each column that the phone shows. Pages on which work is
 * reported show their lists like this. A card has the key of its row, so that both may come and go.
 */
import { toRaw } from 'vue';
import type { Cell, ColumnHeader, Field, ListView } from '@/shell/page-document';
import { decodeCell, type EncodedCell, isEncoded, plainCell } from './cells';
import { placeOf, placesOf } from './detail-rows';
import { optionOf } from './form-fields';
import { rowKey } from './row-key';

/** A copy of a column's record, with what the row holds there. */
export interface CardCell extends Field {
  /** The cell as it came, where it was markup: that may name what the row offers. */
  script?: string;
}

export interface FieldCard extends Array<CardCell> {
  /** The key of the row that the card shows. */
  rowKey?: string;
}

const SPAN = /<span(?:"[^"]*"|'[^']*'|[^'">])*>([^]*?)<\/span>/i;

/** The record in an encoded cell; nothing in any other, nor where it can't be read. */
export function encodedIn(cell: unknown): EncodedCell | undefined {
  try {
    return isEncoded(cell) ? decodeCell(cell) : undefined;
  } catch {
    return undefined;
  }
}

/** What the links in a cell are called. */
export const titlesInCell = (cell: unknown): string[] =>
  (encodedIn(cell)?.links ?? []).map(({ title = '' }) => title);

/** What a cell means for its field. A choice that isn't among the options leaves the text as it was. */
export function cellChanges({ source, text }: Field, cell: Cell): Partial<CardCell> {
  const [, inner] = (typeof cell === 'string' && SPAN.exec(cell)) || [];
  if (inner !== undefined) return { text: inner, value: inner, script: cell as string };
  const encoded = encodedIn(cell);
  const value = (encoded && 'fieldvalue' in encoded ? encoded.fieldvalue : plainCell(cell)) as Field['value'];
  if (encoded?.links?.length) return { text: encoded.links[0]!.title ?? '', value };
  const offered = encoded?.source ?? source;
  return {
    text: offered?.options ? (optionOf(offered, value)?.n ?? text ?? '') : (encoded?.text ?? value),
    value,
    ...(encoded?.source && { source: encoded.source }),
  };
}

/** What a cell posts, whatever it shows. */
export const plainValue = (cell: Cell): Cell => cellChanges({}, cell).value;

/** The card of a row. What the page doesn't show of it is there, too: it may be shown later. */
export function fieldCard({ headers, showmaps = [] }: ListView, row: Cell[]): FieldCard {
  const card: FieldCard = showmaps.map((index) => {
    const header: ColumnHeader = toRaw(headers)[index]!;
    const isShown = header.uitype === 'nullspace' ? false : header.nshow;
    return showCell({ ...header, ...cellChanges(header, row[index]), index }, isShown);
  });
  card.rowKey = rowKey(row);
  return card;
}

/** Shows a field of a card, or hides it. */
export function showCell<Shown extends Field>(cell: Shown, isShown: Field['nshow']): Shown {
  return Object.assign(cell, { nshow: isShown, visible: isShown ?? false });
}

/** The same card for a further row. Its fields are set up anew. */
export function copyCard(
  card: FieldCard,
  row: Cell[],
  change: (cell: CardCell) => Partial<CardCell>,
): FieldCard {
  const fresh = { isSetUp: undefined, eventMsgName: undefined, hint: undefined };
  const copy: FieldCard = card.map((cell) => ({ ...toRaw(cell), ...fresh, ...change(cell) }));
  copy.rowKey = rowKey(row);
  return copy;
}

/** Joins cards with the rows that they show, also after a script has copied either. Gives the places of the rows. */
export const joinCards = (cards: FieldCard[], rows: Cell[][]): Map<FieldCard, number> =>
  placesOf(
    toRaw(cards).map((card) => toRaw(card)),
    toRaw(rows),
  );

/** Writes what the cards hold into their rows, but for some fields. */
export function writeCards(rows: Cell[][], cards: FieldCard[], leaves = (_cell: CardCell) => false): void {
  const places = joinCards(cards, rows);
  for (const card of cards) {
    const row = rows[places.get(toRaw(card)) ?? -1];
    for (const cell of row ? card : []) if (!leaves(cell)) row![cell.index!] = cell.value;
  }
}

/** A cell of a row by the name of its column. */
export const cellNamed = ({ headers }: ListView, row: Cell[] | undefined, name: string): Cell =>
  row?.[placeOf(headers, name)];
