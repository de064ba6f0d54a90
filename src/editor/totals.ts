/** What follows a change of a value: the hooks of the form, its formulas and its totals. */
import type { Field, ListView } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

export function updateTotals(_page: EditorPage, _field?: Field, _position?: number, _row?: number): void {}

/** The input of a field has ended. */
export function endInput(_page: EditorPage, _field: Field, _position?: number): void {}

/** The amount in the bottom bar, where the detail list names the column that it sums. */
export function updateBottomAmount(_page: EditorPage): void {}

/** The list that the amount is taken from. */
export function amountList(_page: EditorPage): ListView | undefined {
  return undefined;
}
