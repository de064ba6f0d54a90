/**
 * Lists whose rows are small forms: each shown column is a field, with what its cell holds. The rows are what is posted;
 * what the user changes on a card goes into them, and every other cell stays as the server sent it.
 */
import { cellContent } from '@/document/cells';
import { isEmpty } from '@/document/values';
import { clone } from '@/shell/clone';
import type { Cell, ColumnHeader, Field, ListView } from '@/shell/page-document';

export interface CellField extends ColumnHeader {
  /** The position of the card. */
  listindex?: number;
  /** What the cell holds, as the field began with it. */
  held?: Field['value'];
}

/** One row: its fields, in the order in which the server shows its columns. */
export type FieldCard = CellField[];

/** Labels come in a plain span. */
const SPAN = /<span>([^]*?)<\/span>/;

function contentOf(cell: Cell): Pick<Field, 'value' | 'source'> {
  if (typeof cell === 'string' && cell.includes('</span>')) return { value: SPAN.exec(cell)?.[1] ?? '' };
  const { value, source } = cellContent(cell);
  return { value: value as Field['value'], source };
}

export function fieldCards({ headers, rows, showmaps }: ListView): FieldCard[] {
  const shown = (showmaps ?? []).filter((place) => headers[place]);
  return (rows ?? []).map((row, listindex) =>
    shown.map((place) => {
      const header = clone(headers[place]!);
      const { index = place } = header;
      const { value, source = header.source } = contentOf(row[index]);
      const option = source?.options?.find(({ v }) => String(v) === String(value));
      const text = option?.n ?? value;
      return { ...header, index, source, value, text, defvalue: value, held: value, listindex };
    }),
  );
}

const isSame = (field: CellField, other: Field['value']) => {
  const { value } = field;
  if (isEmpty(value) || isEmpty(other) || !Bill.isSupportFormatNumber(field))
    return String(value ?? '') === String(other ?? '');
  // Fields write numbers with their decimals.
  return Number(value) === Number(other);
};

/** Writes a field into its row, if the user has changed it. */
export function writeField({ rows }: ListView, field: CellField): void {
  const { listindex = -1, index = -1, value, held } = field;
  const row = rows[listindex];
  if (!row || index < 0 || isSame(field, held)) return;
  const isNumber = Bill.isSupportFormatNumber(field) && !isEmpty(value) && !Number.isNaN(Number(value));
  row[index] = isNumber ? Number(value) : value;
  field.held = value;
}

/** Takes a row and its card out; the others keep what was entered on them. */
export function removeCard({ rows }: ListView, cards: FieldCard[], position: number): void {
  rows.splice(position, 1);
  cards.splice(position, 1);
  cards.forEach((card, listindex) => card.forEach((field) => (field.listindex = listindex)));
}
