/** Lines that are ticked, as the server lays out the rows of its table. */
import { toRaw } from 'vue';
import { blankCard, type LayoutField, type ListCard, type RowTable } from '@/cards/card';
import type { CellOf } from '@/cards/card-rules';
import { cellReader, fillAddress, fillText } from '@/cards/row-cards';

export interface CheckRow extends ListCard {
  checked: boolean;
  id: string;
  /** Its tick is on its way to the server. */
  isWaiting?: boolean;
  /** What was entered and the server lacks, with what sends it. */
  unsent?: Map<string, () => Promise<unknown>>;
}

export interface AmountRow extends CheckRow {
  title: string;
  name: string;
  money: string;
}

/** What a line has beyond the card that it is. */
export type Own<Line extends CheckRow> = Pick<Line, 'checked'> & Omit<Line, keyof ListCard>;

/** A row: its cells, and the fields in which they are shown, with their texts. */
export interface LaidOutRow {
  cells: readonly unknown[];
  cell: CellOf;
  fields: readonly LayoutField[];
  texts: readonly string[];
}

/** The address of a row; that of the page, where the layout has none. */
export const addressOf = ({ layout }: RowTable, page = '') => layout?.fields?.[0]?.url || page;

export function linesIn(
  table: RowTable,
  address: string,
  lineOf: (row: LaidOutRow) => Own<CheckRow>,
): CheckRow[] {
  const { cols = [], rows = [], layout = {} } = toRaw(table);
  const { fields = [] } = layout;
  const cellsOf = cellReader(cols.map(({ id }) => id));
  return rows.map((cells) => {
    const cell = cellsOf(cells);
    const texts = fields.map(({ text }) => fillText(text ?? '', cell));
    const card = blankCard({ cols, layout, row: cells, url: fillAddress(address, cell) });
    return Object.assign(card, lineOf({ cells, cell, fields, texts }));
  });
}

/** Takes members from the places of their texts. What the layout lacks is left out. */
export function placed(texts: readonly string[], places: Record<string, number>): Record<string, string> {
  const found: Record<string, string> = {};
  for (const [member, place] of Object.entries(places)) {
    const text = texts[place];
    if (text !== undefined) found[member] = text;
  }
  return found;
}
