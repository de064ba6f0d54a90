import { beforeAll, expect, it, vi } from 'vitest';
import type { CallbackRecord, Field, FieldLayout, Group } from '@/shell/page-document';
import { mergePageData } from './page-data';

beforeAll(() => void vi.stubGlobal('window', { loadInternationalWord: (word: string) => word }));

const header = { numberbit: 1, moneybit: 2 };

/** What an answer makes of one field. */
function merged(field: Field, entry: FieldLayout, renewed?: Field, showsFirstLink = false): Field {
  const answer: CallbackRecord = {
    layouts: [{ fields: [{ dbname: 'f', nshow: true, ...entry }] }],
    newbill: renewed && { groups: [{ fields: [{ dbname: 'f', ...renewed }] }] },
  };
  const groups = [{ fields: [{ dbname: 'f', ...field }, { dbname: 'other' }] }];
  return mergePageData(groups, answer, { header, showsFirstLink })[0]!.fields[0]!;
}

it.each<[string, Field, [n: string, v: unknown][], object]>([
  ['a value with its text', { text: 'old' }, [['value', 'x']], { value: 'x', text: 'x' }],
  ['a text with its value', { value: 'old' }, [['text', 'x']], { value: 'x', text: 'x' }],
  [
    'both apart',
    {},
    [
      ['text', '张三'],
      ['value', 5],
    ],
    { value: 5, text: '张三' },
  ],
  [
    'a number with the places of the field',
    { uitype: 'numberbox', numbit: 2 },
    [['value', 12.5]],
    { value: '12.50' },
  ],
  [
    'a value that was missing, which needs no hint then',
    { value: '', hint: '不可为空' },
    [['value', 0]],
    { value: 0, hint: '' },
  ],
  ['a number with the places of the page', { uitype: 'numberbox' }, [['value', '12']], { text: '12.0' }],
  ['a text that is no number', { uitype: 'numberbox' }, [['value', '12,5']], { value: '12,5' }],
  [
    'two attributes under their own names',
    { value: 7, unit: 'g' },
    [
      ['notnull', 1],
      ['display', 'hidden'],
      ['unit', 'kg'],
    ],
    { value: 7, notnull: 1, display: 'hidden', unit: 'g' },
  ],
  ['a first default as the value', { text: 'old' }, [['defvalue', 'x']], { value: 'x', text: 'x' }],
  [
    'a first one of the server as the value',
    {},
    [
      ['html', 'x'],
      ['odd', 'y'],
    ],
    { value: 'x', text: 'x', odd: 'y' },
  ],
])('takes %s', (_title, field, attributes, result) => {
  const entry = { newattributes: attributes.map(([n, v]) => ({ n, v })) };
  expect(merged(field, entry)).toMatchObject({ ...result, nshow: true, visible: true });
});

it('gives fields that the server made anew their defaults', () => {
  const updated = { updated: true };
  const money = { uitype: 'moneybox', defvalue: 3 };
  expect(merged({}, updated, money)).toMatchObject({ value: '3.00', text: '3.00' });
  expect(merged({}, updated, { ...money, value: '' }).value).toBe('');
  expect(merged({}, {}, money).value).toBeUndefined();
  expect(merged({}, updated, { uitype: 'selectbox', defvalue: '0' }).value).toBeUndefined();
  const link = { uitype: 'linkbox', links: [{ title: 'A' }, { title: 'B' }] };
  expect(merged({}, updated, link).text).toBeUndefined();
  expect(merged({}, updated, link, true).text).toBe('A');
});

it('takes new fields only where they are marked, if the page wants it so', () => {
  const [typed, unit, rows]: Field[] = [
    { dbname: 'code', value: 'B1' },
    { dbname: 'unit', value: 1 },
    { dbname: 'rows', uitype: 'listview', value: 'old' },
  ];
  const layout = [{ dbname: 'code' }, { dbname: 'unit', updated: true }, { dbname: 'rows', updated: true }];
  const made = [typed, unit, rows].map((field) => ({ ...field, value: 'new' }));
  const answer: CallbackRecord = { layouts: [{ fields: layout }], newbill: { groups: [{ fields: made }] } };
  const groups = [{ fields: [typed!, unit!, rows!] }];
  const [{ fields } = { fields: [] }] = mergePageData(groups, answer, { header, takesOnlyUpdated: true });
  expect(fields.map(({ value }) => value)).toEqual(['B1', 'new', 'old']);
});

it('keeps what the answer does not name, and takes new list views as they are', () => {
  const kept: Field = { dbname: 'kept' };
  const groups: Group[] = [
    { dbname: 'base', fields: [kept] },
    { dbname: 'list', fields: [{ dbname: 'rows', listview: { headers: [], rows: [] } }] },
    { dbname: 'checks', fields: [{ dbname: 'check1' }] },
    { dbname: 'NextProc', title: '节点', fields: [] },
  ];
  const rows: Field = { dbname: 'rows', listview: { headers: [], rows: [['1']] } };
  const check = { dbname: 'checks', title: '质检项', fields: [{ dbname: 'check1' }, { dbname: 'check2' }] };
  const answer: CallbackRecord = {
    layouts: [{ dbname: 'list', visible: false }],
    newbill: { groups: [{ dbname: 'list', title: 'New', fields: [rows, { dbname: 'more' }] }, check] },
    scripttext:
      "html=html.replace(newApp.loadInternationalWord('上级'),newApp.loadInternationalWord('下级')).replace(",
  };
  const [base, list, checks, next] = mergePageData(groups, answer, { header });
  expect(base).toBe(groups[0]);
  expect(list).toEqual({ dbname: 'list', visible: false, fields: [rows] });
  expect(list!.fields[0]!.listview).toBe(rows.listview);
  expect(checks).toEqual(check);
  expect(next!.title).toBe('下级节点');
});
