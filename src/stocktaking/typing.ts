/** Scans count while someone types. */
import type { InputControl } from '@/fields/input-control';
import { findPresent } from '@/fields/present-fields';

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
