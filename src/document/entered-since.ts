/**
 * The answer to a change of a form may hold fields and lines as they were when the form was posted. Taken into the
 * form, it would undo what the user has entered since.
 */
import type { CallbackRecord } from '@/shell/page-document';
import { type BillValues, nameOf } from './bill-values';
import { fieldsOf } from './form-fields';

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
    .some((name) => posted.has(name) && now.has(name) && posted.get(name) !== now.get(name));
}
