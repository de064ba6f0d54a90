/** The options of a field. Servers write their values as numbers or as texts, so they are compared as texts. */
import { isEmpty } from '@/document/values';
import type { Field, FieldOption } from '@/shell/page-document';

type Value = Field['value'];

/** Several values in one text. */
export const valuesIn = (text: unknown): string[] => (isEmpty(text) ? [] : String(text).split(','));

export const optionsOf = ({ source }: Field): FieldOption[] => source?.options ?? [];

export const hasValue = ({ v }: FieldOption, value: Value) => String(v) === String(value ?? undefined);

/** The option that a field holds, or else the one of its default. */
export const chosenOption = (field: Field): FieldOption | undefined => {
  const options = optionsOf(field);
  const named = (value: Value) => options.find((option) => hasValue(option, value));
  return named(field.value) ?? named(field.defvalue);
};
