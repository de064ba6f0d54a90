/**
 * What was entered on a line of a claim while the server looked up the chosen invoice. It stands if the server brings the
 * same value for its field before it knows of the entry and after: then nothing else of the line follows from it.
 */
import { bringTheSame } from '@/document/entered-since';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { Question } from '@/document/questions';
import { form } from '@/editor/editor-script';
import { fieldKind } from '@/editor/field-kinds';
import { namesIn } from '@/editor/input-end';
import { optionsOf, valuesIn } from '@/fields/options';
import type { CallbackRecord, Field } from '@/shell/page-document';

/** Fields for texts, numbers, options and dates. What other fields hold comes from pages of their own. */
const components = new Set([
  'input-text',
  'input-textarea',
  'email-text',
  'int-box',
  'num-box',
  'money-box',
  'change-num',
  'select-box',
  'select-multi-box',
  'radio-group',
  'date-box',
]);

const broughtFor = ({ dbname }: Field, { newbill }: CallbackRecord) =>
  fieldNamed(fieldsOf(newbill?.groups), dbname);

/** Whether something else follows from the field. */
function leadsOn(field: Field): boolean {
  const fields = fieldsOf(form().bill.groups).flatMap((one) => [one, ...(one.children ?? [])]);
  const isNamed = ({ dbname, formula = '' }: Field) =>
    dbname !== field.dbname && namesIn(formula).includes(field.dbname ?? '');
  return Boolean(eventName(field)) || fields.some(isNamed);
}

/** Whether the field may still hold its options after the answer. */
function isOffered(field: Field, answer: CallbackRecord): boolean {
  const offered = optionsOf(broughtFor(field, answer) ?? {}).map(({ v }) => String(v));
  return !offered.length || valuesIn(field.value).every((value) => offered.includes(value));
}

export const standsOnClaim: Question['stands'] = (field, answers) =>
  components.has(form().reflect[fieldKind(field)] ?? '') &&
  !leadsOn(field) &&
  isOffered(field, answers[answers.length - 1]!) &&
  bringTheSame(answers, field);
