/**
 * Lines as cards of fields. A cell goes back to the server as it came, unless the user has changed its field: so nothing is
 * lost that the field doesn't hold.
 */
import { toRaw } from 'vue';
import { cellContent } from '@/document/cells';
import { type CardCell, fieldCard, showCell } from '@/document/field-cards';
import { isEmpty } from '@/document/values';
import type { Cell, Field, ListView } from '@/shell/page-document';

export interface LineCell extends CardCell {
  /** The position of the line. */
  listindex?: number;
}

export type LineCard = LineCell[];

/** What the fields began with. */
const held = new WeakMap<object, Field['value']>();

/** Labels come in a plain span. */
const SPAN = /<span>([^]*?)<\/span>/;

function contentOf(cell: Cell): Pick<Field, 'value' | 'source'> {
  if (typeof cell === 'string' && cell.includes('</span>')) return { value: SPAN.exec(cell)?.[1] ?? '' };
  const { value, source } = cellContent(cell);
  return { value: value as Field['value'], source };
}

export function lineCards(list: ListView): LineCard[] {
  // Servers send null for an empty list, and for gaps in it.
  list.rows = (list.rows ?? []).filter(Boolean);
  return list.rows.map((row, listindex) => {
    const card: LineCard = fieldCard(list, row);
    for (const cell of card) {
      const { value, source = cell.source } = contentOf(row[cell.index!]);
      const option = source?.options?.find(({ v }) => String(v) === String(value));
      Object.assign(showCell(cell, true), { value, source, text: option?.n ?? value });
      Object.assign(cell, { defvalue: value, listindex });
      held.set(cell, value);
    }
    return card;
  });
}

function isChanged(cell: LineCell): boolean {
  const { value } = cell;
  const before = held.get(toRaw(cell));
  // Fields write numbers with their decimals.
  const isNumber = !isEmpty(value) && !isEmpty(before) && Bill.isSupportFormatNumber(cell);
  return isNumber ? Number(value) !== Number(before) : String(value ?? '') !== String(before ?? '');
}

/** Writes a field into its row, if the user has changed it. */
export function writeCell({ rows }: ListView, cell: LineCell): void {
  const { listindex = -1, index = -1, value } = cell;
  const row = rows[listindex];
  if (!row || index < 0 || !isChanged(cell)) return;
  const isNumber = Bill.isSupportFormatNumber(cell) && !isEmpty(value) && !Number.isNaN(Number(value));
  row[index] = isNumber ? Number(value) : value;
  held.set(toRaw(cell), value);
}

/** Takes a line out; the others keep what was entered on them. */
export function removeLine({ rows }: ListView, cards: LineCard[], position: number): void {
  rows.splice(position, 1);
  cards.splice(position, 1);
  cards.forEach((card, listindex) => card.forEach((cell) => (cell.listindex = listindex)));
}
