/**
 * What the user sees as chosen in a form, such as who is paid and on which account, and what he has entered. An answer that
 * comes while the form is being saved may change it; then the user looks at it before it goes out.
 */
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { pause } from '@/shell/pause';
import { nameOf } from './bill-values';
import { listsOf } from './detail-list';
import { heldIn, titleOfList, watchEntered } from './entries';
import { fieldsOf, labelOf, shownFields } from './form-fields';

/** What the user sees in a field, and has to look at again when it changes. Nothing of any other field. */
type Look = (field: Field) => string | undefined;

/** The labels of what has changed unseen, by the names of their fields. Only there during a save. */
let unseen: Map<string, string> | undefined;
let look: Look;

const digitsOf = (value: unknown) => Number(String(value ?? '').replace(/[^\d.-]/g, ''));

/** Amounts, rates and the numbers of documents follow from the rest of the form: nobody has to look at them again. */
function isNumber(field: Field): boolean {
  const { uitype, source, value, text } = field;
  if (source?.options?.length) return false;
  const isWritten = typeof value === 'number' || /^-?[\d,]+\.\d+$/.test(String(value));
  // Behind a name, a number only says which one was chosen.
  const isSeen = !text || digitsOf(text) === digitsOf(value);
  return (isWritten && isSeen) || uitype === 'autosnbox' || Bill.isSupportFormatNumber(field);
}

export const lookAtChoice: Look = (field) =>
  isNumber(field) ? undefined : String(field.value || field.text || '');

/** What the user sees in a field or a list, by its name. */
type Seen = Map<string, { held: string; label: string }>;

/** What fields hold as chosen. */
const choices = (fields: readonly Field[]): Seen =>
  new Map(
    fields.flatMap((field) => {
      const held = look(field);
      return held === undefined ? [] : [[nameOf(field), { held, label: labelOf(field) }]];
    }),
  );

/** What the user sees as chosen. */
const seen = () => choices(shownFields(window.newApp?.bill?.groups));

/** How much there is of each line. */
const quantities = (): Seen =>
  new Map(
    listsOf(window.newApp ?? {}).map((list) => {
      const held = list.rawCards().map(({ infos }) => heldIn(infos.pNum));
      return [nameOf(list.field), { held: held.join(), label: titleOfList(list.field) }];
    }),
  );

function noteUnseen(before: Seen, now: Seen): void {
  for (const [name, { held, label }] of now)
    if (held !== (before.get(name)?.held ?? '')) unseen?.set(name, label);
}

/** Tells the user what has changed since he tapped. */
export const askToCheck = (changed: string): void => ui.toast(`${changed} ${t('已变更，请核对后重试')}`);

/** Takes an answer of the server into the form. */
export function takeIntoForm(take: () => void): void {
  if (!unseen) return take();
  // A field that only comes into sight, with what it has held all along, is nothing new.
  const hidden = fieldsOf(window.newApp?.bill?.groups).flatMap((field) => [field, ...(field.children ?? [])]);
  const before = new Map([...choices(hidden), ...seen()]);
  const replaced = watchEntered();
  take();
  noteUnseen(before, seen());
  for (const [name, label] of replaced()) unseen.set(name, label);
}

/** Takes lines that a code has changed. Who has scanned it knows that they count up, but not that a price gives way. */
export function takeScannedLines(take: () => void): void {
  if (!unseen) return take();
  const replaced = watchEntered(false);
  take();
  for (const [name, label] of replaced()) unseen.set(name, label);
}

/** Takes lines that the form has lacked for a while. During a save, the user has to look at quantities that come with them. */
export function takeMissedLines(take: () => void): void {
  if (!unseen) return take();
  const before = quantities();
  take();
  noteUnseen(before, quantities());
}

/** Takes what belongs to a code into the form. Who has scanned it knows of the change, also during a save. */
export function takeScanned(take: () => void): void {
  const during = unseen;
  unseen = undefined;
  try {
    take();
  } finally {
    unseen = during;
  }
}

/** Whether an answer has replaced what the user has entered since he tapped. */
export const isReplaced = (): boolean => Boolean(unseen?.size);

/** Gives the last entries a while to come through before a save. The user has seen the form as it was when he tapped. */
export async function settle<Result>(time: number, save: () => Result): Promise<Awaited<Result>> {
  const replaced = (unseen = new Map<string, string>());
  look = () => undefined;
  await pause(time);
  try {
    return save() as Awaited<Result>;
  } finally {
    // By now the save itself goes on with it, unless there is none.
    if (unseen === replaced) unseen = undefined;
  }
}

/**
 * Completes the form for a save. Gives false when that fails, or when the user has to look at the form again. Some forms
 * say themselves what he has to look at.
 */
export async function completeAsSeen(
  complete: () => Promise<boolean>,
  ownLook: Look = lookAtChoice,
): Promise<boolean> {
  const changed = (unseen = new Map(unseen));
  look = ownLook;
  let isComplete = false;
  try {
    isComplete = await complete();
  } finally {
    unseen = undefined;
  }
  // Also when more is to come: the next tap starts from what the user sees by then.
  if (changed.size) askToCheck([...changed.values()].filter(Boolean).join('、'));
  return isComplete && !changed.size;
}
