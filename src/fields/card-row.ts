/** The row behind the detail card on which a field stands. */
import { toRaw } from 'vue';
import { withChoice } from '@/document/cells';
import { findField, listOfField } from '@/document/detail-list';
import { noteQuantity } from '@/document/quantity-steps';
import type { Cell, Field } from '@/shell/page-document';
import type { FieldPlace } from './field-control';

/**
 * The place of a field, where its row stands now. The browser ends an input whose card leaves the page: by then other
 * rows may have the position at which the card was drawn.
 */
export class PlaceNow implements FieldPlace {
  constructor(
    private readonly field: Field,
    private readonly drawn: FieldPlace,
  ) {
    // The field is known by its card from now on.
    this.find(this.drawnAt);
  }

  get index(): number | undefined {
    return this.find(this.drawn.index);
  }
  get position(): number | undefined {
    return this.find(this.drawn.position);
  }
  get rowindex(): number | undefined {
    return this.drawn.rowindex;
  }
  get pdatas(): Field[] | undefined {
    return this.drawn.pdatas;
  }

  /** The row has left its list. */
  get isGone(): boolean {
    return this.find(this.drawnAt) === -1;
  }

  private get drawnAt(): number | undefined {
    return this.drawn.position ?? this.drawn.index;
  }
  private find(position: number | undefined): number | undefined {
    if (position === undefined) return undefined;
    return findField(toRaw(window.newApp) ?? {}, this.field, position).position;
  }
}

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

/** Notes that the user has changed a quantity with its buttons, by some steps; or else has typed it. Gives what undoes that. */
export function noteCount(field: Field, position = -1, steps?: number): (() => void) | undefined {
  const row = listOfField(window.newApp ?? {}, field, position).keyAt(position);
  return row === undefined ? undefined : noteQuantity(row, field.dbname ?? '', steps);
}

/** Writes what was chosen in a field. */
export const writeChoice = (field: Field, position: number | undefined): void =>
  changeCell(field, position, (old) => withChoice(old, field.value, { text: field.text as string }));
