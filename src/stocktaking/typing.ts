/** Scans count while someone types. */
import { toRaw } from 'vue';
import type { FieldControl } from '@/fields/field-control';
import { focusedField } from '@/fields/present-fields';
import type { Field } from '@/shell/page-document';

/** What the user is typing into. */
const inputInUse = () =>
  document.hasFocus() && document.activeElement?.matches('input, textarea') ? focusedField() : undefined;

/** The input that a tap has ended which is still under way. */
let tappedAway: FieldControl | undefined;

/** Notes the taps that end the typing, and calls back when such a tap has done what it was aimed at. */
export function followTaps(ended: () => void): void {
  document.addEventListener('mousedown', () => (tappedAway = inputInUse() ?? tappedAway), true);
  // The click comes right behind it.
  const end = () => {
    const isLeft = tappedAway !== inputInUse();
    tappedAway = undefined;
    if (isLeft) ended();
  };
  document.addEventListener('mouseup', () => tappedAway && setTimeout(end), true);
}

/** The fields whose lines may not move: those of the input in use, and of one that a tap is ending. */
export const fieldsInUse = (): Field[] =>
  [inputInUse(), tappedAway].flatMap((input) => (input ? toRaw(input.datas) : []));

/** A tap that saves the lines has all of them in their places. */
export const endTap = () => void (tappedAway = undefined);
