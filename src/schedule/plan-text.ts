import { isEmpty } from '@/document/values';
import type { Field } from '@/shell/page-document';

const choices = ['selectbox', 'select', 'checkbox'];

/** The text of a field, or else its value. */
export const ownText = ({ text, value }: Field): string => String((isEmpty(text) ? value : text) ?? '');

/** The names of the options that are chosen in a field. */
function chosenNames({ value, defaultVal, source }: Field): string {
  const chosen = String((isEmpty(value) ? defaultVal : value) ?? '').split(',');
  const options = source?.options ?? [];
  return options
    .filter(({ v }) => chosen.includes(String(v)))
    .map(({ n }) => n)
    .join(',');
}

/** What a field on the plan of a week, month or year says. */
export function planText(field: Field): string {
  const { dbtype, uitype = '', remark = '' } = field;
  const empty = dbtype === 'money' ? '0.00' : '';
  const shown = choices.includes(uitype) ? chosenNames(field) : ownText(field) || empty;
  // Not a remark, but what a phone number may be used for.
  return remark.includes('callbox=') ? shown : shown + remark;
}
