/**
 * The answer to a change of a form may hold fields and lines as they were when the form was posted. Taken into the
 * form, it would undo what the user has entered since.
 */
import type { CallbackRecord, Field } from '@/shell/page-document';
import { type BillValues, formValues, nameOf } from './bill-values';
import { fieldsOf } from './form-fields';
import { isSet } from './values';

/** The values that the user can have entered: what a field holds that is to be filled in. */
const isEntered = ({ uitype, display, visible }: Field) =>
  uitype !== 'listview' && display !== 'readonly' && isSet(visible);

/** The fields that the user has changed since the form held these values, in themselves or in a field inside. */
export function enteredSince(posted: BillValues): Field[] {
  const now = Bill.NetVerGetBillCBParams();
  const isNewer = (field: Field) => posted.get(nameOf(field)) !== now.get(nameOf(field));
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
 * these fields. Its layouts keep their places. For answers that can't be had again, as those to a scan.
 */
export function withoutUndoing(answer: CallbackRecord, posted: BillValues): CallbackRecord {
  const entered = new Map(enteredSince(posted).map((field) => [nameOf(field), field]));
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
  const fields = fieldsOf(answer?.newbill?.groups);
  if (!fields.length) return false;
  const now = valuesNow();
  return fields
    .flatMap((field) => [field, ...(field.children ?? [])])
    .map(nameOf)
    .some((name) => now.has(name) && posted.get(name) !== now.get(name));
}
