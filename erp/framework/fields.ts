import type { Field, FieldCallback, FieldOption, Group } from '../../src/shell/page-document.ts';
import { places } from './answers.ts';

type Value = string | number;
type More = Partial<Field>;

/** A field of any kind. */
export const field = (
  uitype: string,
  dbname: string,
  title: string,
  value: Value,
  more: More = {},
): Field => ({
  dbname,
  title,
  uitype,
  value,
  text: value,
  display: 'editable',
  visible: true,
  nshow: true,
  ...more,
});

export const text = (dbname: string, title: string, value: Value, more: More = {}) =>
  field('textbox', dbname, title, value, { dbtype: 'string', maxl: 100, ...more });

export const mobile = (dbname: string, title: string, value: Value, more: More = {}) =>
  field('textbox', dbname, title, value, { dbtype: 'mobile', ...more });

export const lines = (dbname: string, title: string, value: Value, more: More = {}) =>
  field('textarea', dbname, title, value, { dbtype: 'string', maxl: 500, ...more });

/** Formatted text, as markup. */
export const formatted = (dbname: string, title: string, value: Value, more: More = {}) =>
  field('editorbox', dbname, title, value, more);

export const number = (dbname: string, title: string, value: Value, more: More = {}) =>
  field('numberbox', dbname, title, value, { dbtype: 'number', numbit: places.number, ...more });

export const money = (dbname: string, title: string, value: Value, more: More = {}) =>
  field('moneybox', dbname, title, value, { dbtype: 'money', numbit: places.money, ...more });

/** A day, as "2024-06-07". */
export const date = (dbname: string, title: string, value: string, more: More = {}) =>
  field('datebox', dbname, title, value, { type: 'date', ...more });

/** Two days joined by ",". */
export const dates = (dbname: string, title: string, value: string, more: More = {}) => {
  const [startV = '', endV = ''] = value.split(',');
  return field('rangefield', dbname, title, value || ',', {
    drformat: 'range',
    startV,
    endV,
    ...more,
  } as More);
};

export const options = <T extends { id: Value; title: string }>(list: readonly T[]): FieldOption[] =>
  list.map(({ id, title }) => ({ n: title, v: id }));

/** Choices without ids of their own: their places count from 1. */
export const choices = (titles: string[]): FieldOption[] => titles.map((n, index) => ({ n, v: index + 1 }));

export function select(dbname: string, title: string, value: Value, options: FieldOption[], more: More = {}) {
  const chosen = options.find(({ v }) => String(v) === String(value));
  return field('selectbox', dbname, title, chosen ? value : '', {
    text: chosen?.n ?? '',
    source: { options },
    ...more,
  });
}

/** A field whose value is chosen on another server page. */
export const link = (
  dbname: string,
  title: string,
  chosen: { id: Value; title: string } | undefined,
  url: string,
  more: More = {},
) =>
  field('linkbox', dbname, title, chosen?.id ?? '', {
    text: chosen?.title ?? '',
    links: chosen ? [{ title: chosen.title, url: '' }] : [],
    url,
    ...more,
  });

/** The buttons over a list that add lines; the client tells by a word which ones they are. */
export const addingButtons = (word: string, more: More = {}): Field => ({
  dbname: 'ScanfButtonBG',
  uitype: 'htmlfield',
  formathtml: `<div>${word}</div>`,
  visible: true,
  nshow: true,
  ...more,
});

/** Fields that stand together in one. */
export const composite = (dbname: string, title: string, children: Field[], more: More = {}) =>
  field('htmlfield', dbname, title, '', { children, ...more });

/** A value that the user doesn't see and the client posts. */
export const hidden = (dbname: string, value: Value) =>
  field('hiddenbox', dbname, '', value, { visible: false, nshow: false });

export const required = { notnull: 1 } as const;
export const readonly = { display: 'readonly' } as const;
/** A change of the field is told to the server under this name. */
export const tells = (procname: string): { callback: FieldCallback[] } => ({ callback: [{ procname }] });

export const group = (dbname: string, title: string, fields: Field[]): Group => ({
  dbname,
  title,
  visible: true,
  fields,
});
