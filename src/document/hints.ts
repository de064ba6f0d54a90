/**
 * The hint line under a field: what the server or a check has to say of the field's value. It stands in the record,
 * so that a card which isn't drawn yet shows it later. A hint goes as soon as the value is another one.
 */
import type { Field } from '@/shell/page-document';

/** What the field holds; posting it may turn a number into its text. */
const valueOf = ({ value, text }: Field) => [value, text].join();

/** An empty message takes the hint away. */
export function setHint(field: Field, message: string): void {
  if (message) field.hint = { message, value: valueOf(field) };
  else delete field.hint;
}

export function hintOf(field: Field): string {
  return field.hint?.value === valueOf(field) ? field.hint.message : '';
}
