/**
 * The answer to a change of a form may hold fields and lines as they were when the form was posted. Taken into the
 * form, it would undo what the user has entered since.
 */
import { nextTick } from 'vue';
import type { CallbackRecord, Field } from '@/shell/page-document';
import { type BillValues, formValues, nameOf } from './bill-values';
import { fieldNamed, fieldsOf } from './form-fields';
import { decimalText } from './numbers';
import { isSet } from './values';

/** The values that the user can have entered: what a field holds that is to be filled in. */
const isEntered = ({ uitype, display, visible }: Field) =>
  uitype !== 'listview' && display !== 'readonly' && isSet(visible ?? true);

/** What answers have brought last, by the names of fields, and in which turn. */
const brought = new Map<string, { value: unknown; turn: number }>();
let turn = 0;

/** Gives what the form held now, with what answers have brought since: all else that it holds by then was entered. */
export function watchEntries(): () => BillValues {
  const held = Bill.NetVerGetBillCBParams();
  const start = turn;
  return () => {
    const values = new Map(held);
    for (const [name, { value, turn }] of brought) if (turn > start) values.set(name, value);
    return values;
  };
}

const posted = ({ value, text }: Field) =>
  typeof value === 'number' ? decimalText(value) : value || text || '';

/** What the fields hold, as they post it; no lists. */
function fieldValues(): BillValues {
  const fields = fieldsOf(window.newApp?.bill?.groups).filter(({ uitype }) => uitype !== 'listview');
  const parts = fields.flatMap((field) => (field.children?.length ? field.children : field));
  return new Map(parts.map((field) => [nameOf(field), posted(field)]));
}

/** Takes an answer into the form. What it changes wasn't entered. */
export function takeBrought<Result>(take: () => Result): Result {
  const before = fieldValues();
  const result = take();
  // Fields write their values in their own way when they are drawn.
  void nextTick(() => {
    turn += 1;
    for (const [name, value] of fieldValues())
      if (before.get(name) !== value) brought.set(name, { value, turn });
  });
  return result;
}

/** A value as it was typed: inputs for numbers write their decimals out when they are left. */
const asTyped = (value: unknown) => (/^-?\d+\.\d*$/.test(String(value)) ? String(Number(value)) : value);

/** Whether a field holds something else than before. */
export const isChanged = (posted: BillValues, now: BillValues, name: string): boolean =>
  asTyped(posted.get(name)) !== asTyped(now.get(name));

/** The fields that the user has changed since the form held these values, in themselves or in a field inside. */
export function enteredSince(posted: BillValues): Field[] {
  const now = Bill.NetVerGetBillCBParams();
  const isNewer = (field: Field) => isChanged(posted, now, nameOf(field));
  return fieldsOf(window.newApp?.bill?.groups).filter(
    (field) => isEntered(field) && [field, ...(field.children ?? [])].some(isNewer),
  );
}

/** What a layout may say of the value of a field. */
const ofValue = ['value', 'text', 'defvalue'];

/** Links show what the server has named, and other fields may hold some inside: these stay whole. */
const staysWhole = ({ uitype, children }: Field) => uitype === 'linkbox' || Boolean(children?.length);

/**
 * An answer without what it would undo: what the user has entered since stands, with all else that the answer says of
 * these fields. Its layouts keep their places. For answers that can't be had again, as those to a scan; and for forms that
 * say which entries stand.
 */
export function withoutUndoing(
  answer: CallbackRecord,
  posted: BillValues,
  stands: (field: Field) => boolean = () => true,
): CallbackRecord {
  const entered = new Map(
    enteredSince(posted)
      .filter(stands)
      .map((field) => [nameOf(field), field]),
  );
  if (!entered.size) return answer;
  const withEntry = (made: Field): Field | [] => {
    const own = entered.get(nameOf(made));
    if (!own) return made;
    if (staysWhole(own)) return [];
    // Where the form's own record says the same, its input stays on the screen.
    own.defvalue = own.value;
    const { value, text, defvalue } = own;
    return { ...made, value, text, defvalue };
  };
  const { layouts, newbill } = answer;
  return {
    ...answer,
    layouts: layouts?.map((group) => ({
      ...group,
      fields: group.fields?.map((field) =>
        entered.has(field.dbname ?? '')
          ? { ...field, newattributes: field.newattributes?.filter(({ n }) => !ofValue.includes(n)) }
          : field,
      ),
    })),
    newbill: newbill && {
      ...newbill,
      groups: newbill.groups?.map((group) => ({ ...group, fields: group.fields?.flatMap(withEntry) })),
    },
  };
}

/** Whether an answer brings something anew that has changed since these values were posted. */
export function undoesEntries(
  answer: CallbackRecord | undefined,
  posted: BillValues,
  valuesNow = formValues,
): boolean {
  const made = fieldsOf(answer?.newbill?.groups).flatMap((field) => [field, ...(field.children ?? [])]);
  const changed = fieldsOf(answer?.layouts).filter(({ newattributes }) =>
    newattributes?.some(({ n }) => ofValue.includes(n)),
  );
  const names = [...made, ...changed].map(nameOf);
  if (!names.length) return false;
  const now = valuesNow();
  return names.some((name) => now.has(name) && isChanged(posted, now, name));
}

/**
 * Whether answers bring the same for a field, though they knew of different entries: then it doesn't follow from what was
 * entered between them.
 */
export function bringTheSame(answers: readonly CallbackRecord[], { dbname }: Field): boolean {
  const made = answers.map(({ newbill }) => {
    const { value, text, defvalue } = fieldNamed(fieldsOf(newbill?.groups), dbname) ?? {};
    return JSON.stringify([value, text, defvalue]);
  });
  return new Set(made).size < 2;
}
