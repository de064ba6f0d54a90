/** The row behind the detail card on which a field stands. */
import { cellContent, isEncoded } from '@/document/cells';
import { listOfField } from '@/document/detail-list';
import { noteQuantity } from '@/document/quantity-steps';
import type { Cell, Field } from '@/shell/page-document';

/** Changes the cell behind a field of the card at a position. */
function changeCell(field: Field, position: number | undefined, change: (old: Cell) => Cell): void {
  const { index: column } = field;
  if (column === undefined || position === undefined) return;
  const list = listOfField(window.newApp ?? {}, field, position);
  const row = list.keyAt(position);
  if (row) list.set(row, column, change(list.rows[list.place(row)]![column]));
}

export const writeCell = (field: Field, position: number | undefined, value: Cell) =>
  changeCell(field, position, () => value);

/** Notes that the user has changed a quantity with its buttons, by some steps; or else has typed it. */
export function noteEntry(field: Field, position = -1, steps?: number): void {
  const row = listOfField(window.newApp ?? {}, field, position).keyAt(position);
  if (row) noteQuantity(row, field.dbname ?? '', steps);
}

/**
 * Writes what was chosen in a field. A plain cell stays plain. An encoded one keeps what else it carries, such as the
 * options of its row, and gets the text too.
 */
export function writeChoice(field: Field, position: number | undefined): void {
  const { value, text } = field;
  changeCell(field, position, (old) => {
    if (isEncoded(value) || !isEncoded(old)) return value;
    const { links, source, files } = cellContent(old);
    const link = links?.[0] && { ...links[0], title: text };
    return `__json:${JSON.stringify({ fieldvalue: value, text, links: link && [link], source, files })}`;
  });
}
