/**
 * The answer to a change of a form may hold fields and lines as they were when the form was posted. Taken into the
 * form, it would undo what the user has entered since.
 */
import type { CallbackRecord, Field, Group } from '@/shell/page-document';
import { type BillValues, nameOf } from './bill-values';
import { fieldsOf } from './form-fields';
import { isSet } from './values';

/** The values that the user can have entered: what a field holds that is to be filled in. */
const isEntered = ({ uitype, display, visible }: Field) =>
  uitype !== 'listview' && display !== 'readonly' && isSet(visible);

/** The fields that the user has changed since the form held these values, in themselves or in a field inside. */
function enteredSince(posted: BillValues): Field[] {
  const now = Bill.NetVerGetBillCBParams();
  const isNewer = (field: Field) => posted.get(nameOf(field)) !== now.get(nameOf(field));
  return fieldsOf(window.newApp?.bill?.groups).filter(
    (field) => isEntered(field) && [field, ...(field.children ?? [])].some(isNewer),
  );
}

/** An answer without what it would undo. For answers that can't be had again, as those to a scan. */
export function withoutUndoing(answer: CallbackRecord, posted: BillValues): CallbackRecord {
  const newer = enteredSince(posted).map(nameOf);
  if (!newer.length) return answer;
  const without = <T extends { fields?: { dbname?: string }[] }>(groups?: T[]) =>
    groups?.map((group) => ({
      ...group,
      fields: group.fields?.filter(({ dbname = '' }) => !newer.includes(dbname)),
    }));
  const { layouts, newbill } = answer;
  return {
    ...answer,
    layouts: without(layouts),
    newbill: newbill && { ...newbill, groups: without(newbill.groups) as Group[] },
  };
}

/** What a layout may say of the value of a field. */
const ofValue = ['value', 'text', 'defvalue'];

/** An answer in which the fields hold what the user has entered since, with all else that it says of them. */
export function withEntries(answer: CallbackRecord, posted: BillValues): CallbackRecord {
  const entered = new Map<string, Partial<Field>>();
  for (const field of enteredSince(posted)) {
    // Choices are made anew by their default. The form's own record says the same, so its component stays.
    field.defvalue = field.value;
    const { value, text, links, children, defvalue } = field;
    entered.set(nameOf(field), { value, text, links, children, defvalue });
  }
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
      groups: newbill.groups?.map((group) => ({
        ...group,
        fields: group.fields?.map((field) => {
          const own = entered.get(nameOf(field));
          return own ? { ...field, ...own } : field;
        }),
      })),
    },
  };
}

/** Whether an answer brings something anew that has changed since these values were posted. */
export function undoesEntries(
  answer: CallbackRecord | undefined,
  posted: BillValues,
  valuesNow = () => Bill.NetVerGetBillCBParams(),
): boolean {
  const fields = fieldsOf(answer?.newbill?.groups);
  if (!fields.length) return false;
  const now = valuesNow();
  return fields
    .flatMap((field) => [field, ...(field.children ?? [])])
    .map(nameOf)
    .some((name) => now.has(name) && posted.get(name) !== now.get(name));
}
