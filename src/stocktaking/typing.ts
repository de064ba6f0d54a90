/** Scans count while someone types. */
import { toRaw } from 'vue';
import type { InputControl } from '@/fields/input-control';
import { findPresent } from '@/fields/present-fields';
import type { Field } from '@/shell/page-document';

/** What the user is typing into. */
export function inputInUse(): InputControl | undefined {
  const { activeElement } = document;
  if (!document.hasFocus() || !activeElement?.matches('input, textarea')) return undefined;
  return findPresent(({ element }) => Boolean(element?.contains(activeElement))) as InputControl | undefined;
}

let waiting: (() => void)[] = [];

/** What is typed into an input stands. Does something once it is left, if nothing was. */
export function unlessTyped({ datas, beforeValue }: InputControl, run: () => void): void {
  if (waiting.push(run) > 1) return;
  const end = () => {
    const runs = waiting;
    waiting = [];
    if (String(datas.value ?? '') === String(beforeValue ?? '')) runs.forEach((run) => run());
  };
  document.activeElement!.addEventListener('blur', end, { once: true });
}

/** The input that a tap has ended which is still under way. */
let tappedAway: InputControl | undefined;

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
