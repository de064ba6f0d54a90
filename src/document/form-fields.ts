import type { Field, FieldOption, FieldSource, Group } from '@/shell/page-document';
import { isEmpty, isSet } from './values';

/** All fields of a form, in the order of the screen. */
export const fieldsOf = <Field>(groups?: { fields?: Field[] }[]): Field[] =>
  (groups ?? []).flatMap(({ fields }) => fields ?? []);

const isShown = ({ uitype, display, visible }: Field) =>
  uitype !== 'listview' && display !== 'hidden' && isSet(visible ?? true);

/** The fields that the user sees, with those inside others; no lists. */
export const shownFields = (groups: readonly Group[] = []): Field[] =>
  fieldsOf(groups.filter(({ visible }) => isSet(visible ?? true)))
    .filter(isShown)
    .flatMap((field) => [field, ...(field.children ?? []).filter(isShown)]);

/** What the user calls a field. */
export const labelOf = ({ caption, title }: Field): string => caption || title || '';

/** The first record of a name: among fields, columns, cells or buttons. */
export const fieldNamed = <Named extends { dbname?: string }>(
  records: readonly Named[] | undefined,
  name: string | undefined,
): Named | undefined => records?.find(({ dbname }) => dbname === name);

/** The last one; on some forms that counts. */
export const lastNamed = <Named extends { dbname?: string }>(
  records: readonly Named[] | undefined,
  name: string | undefined,
): Named | undefined => records?.filter(({ dbname }) => dbname === name).pop();

/** What a field holds, or else what it started with. A field that holds 0 isn't empty. */
export const heldBy = ({ value, defvalue }: Pick<Field, 'value' | 'defvalue'> = {}): Field['value'] =>
  isEmpty(value) ? defvalue : value;

/** The same, or else what the field shows. */
export const heldOrShown = (field: Field): unknown => {
  const held = heldBy(field);
  return (isEmpty(held) ? field.text : held) ?? '';
};

/** The option that a value stands for. Servers write values as numbers or as texts. */
export const optionOf = (source: FieldSource | undefined, value: unknown): FieldOption | undefined =>
  source?.options?.find(({ v }) => String(v) === String(value));

/** The text of a field that links to records. */
export const linkTitles = ({ links }: Field): string =>
  (links ?? []).map(({ title }) => title ?? '').join(',');
