/**
 * Leaving an input may cut its number to a limit, of which the user is told. The tap that leaves it may be the one that saves
 * the form: he reads the notice first, and taps again.
 */
import { readNumber } from '@/document/numbers';
import { countNotices } from '@/shell/dialogs';
import { checkSaves } from '@/shell/save-check';
import type { InputControl } from './input-control';

/** A second tap within this time belongs to the first. */
export const DOUBLE_TAP = 500;

/** When a number was cut, until the user taps again. */
let cutAt: number | undefined;

function endNotice(): void {
  if (cutAt !== undefined && Date.now() - cutAt > DOUBLE_TAP) cutAt = undefined;
}

/** Whether the notice was read. A save that has to wait asks at the tap: the user may tap the notice away meanwhile. */
export const isRead = () => cutAt === undefined;

/** Who has gone on to something else has read it: not every save begins with a tap here. */
export const forgetCut = (): void => void (cutAt = undefined);

export function leaveInput(control: InputControl): void {
  // Who has typed nothing leaves what the field held before.
  const entered = readNumber(control.typed || control.beforeValue);
  const notices = countNotices();
  control.format();
  // A text that is no number isn't cut.
  if (notices === countNotices() || Object.is(readNumber(control.typed), entered)) return;
  cutAt = Date.now();
  document.addEventListener('pointerdown', endNotice, true);
  checkSaves(isRead);
}
