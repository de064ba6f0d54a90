import { beforeEach, expect, test, vi } from 'vitest';
import { toRaw } from 'vue';
import type { CallbackRecord, Field, Group, PageDocument } from '@/shell/page-document';
import { openEditor } from './fake-editor';

beforeEach(() => void vi.unstubAllGlobals());

const answer = (callback: CallbackRecord, scripttext?: string): PageDocument => ({
  header: {},
  body: { callback },
  scripttext,
});
const group = (dbname: string, ...fields: Field[]): Group => ({ dbname, fields });

test('the form has the groups of the layout, in its order', () => {
  const page = openEditor({ groups: [group('a', { dbname: 'x', value: 1 }), group('b'), group('gone')] });
  const kept = toRaw(page.bill.groups![0]!.fields[0]);
  const newbill = { groups: [group('new', { dbname: 'y', value: 2 }), group('a')] };
  page.updateBillDatasToDatas(
    answer({
      layouts: [{ dbname: 'b' }, { dbname: 'new' }, { dbname: 'nowhere' }, { dbname: 'a' }],
      newbill,
    }),
  );
  expect(page.bill.groups!.map(({ dbname }) => dbname)).toEqual(['b', 'new', 'a']);
  expect(toRaw(page.bill.groups![2]!.fields[0])).toBe(kept);

  // Without layouts the groups stay; a group that was deleted has the fields that came with the answer.
  page.updateBillDatasToDatas(answer({ layouts: [] }));
  expect(page.bill.groups).toHaveLength(3);
  const layouts = [{ dbname: 'a', deleted: true }];
  page.updateBillDatasToDatas(answer({ layouts, newbill: { groups: [group('a', { dbname: 'z' })] } }));
  expect(page.bill.groups!.map(({ fields }) => fields.map(({ dbname }) => dbname))).toEqual([['z']]);
});

const options = [
  { n: 'A', v: 1 },
  { n: 'B', v: '2' },
];
const select = { uitype: 'selectbox', source: { options } };

test.each<[string, Field, Partial<Field>]>([
  [
    'a number has its default',
    { uitype: 'numberbox', value: '', defvalue: '3' },
    { value: '3.00', text: '' },
  ],
  ['a choice follows its default', { ...select, defvalue: 2, value: 1 }, { value: '2', text: 'B' }],
  ['or stays', { ...select, defvalue: 9, value: 1, text: 'A' }, { value: 1, text: 'A' }],
  [
    'a link shows its titles',
    { uitype: 'linkbox', links: [{ title: 'A' }, {}], defvalue: 7 },
    { value: 7, text: 'A,' },
  ],
  ['a formula is worked out', { formula: '@n*@empty', value: 5 }, { value: 0 }],
  ['if it can be', { formula: '@n*@unknown', value: 5 }, { value: 5 }],
  [
    'children follow, too',
    { children: [{ ...select, dbname: 'c', defvalue: 1 }] },
    { children: [{ ...select, dbname: 'c', defvalue: 1, value: 1, text: 'A' }] },
  ],
])('in a field that comes anew, %s', (_, made, expected) => {
  const page = openEditor({ groups: [group('a', { dbname: 'x' })] });
  const operands = [
    { dbname: 'n', defvalue: 2 },
    { dbname: 'empty', defvalue: '' },
  ];
  page.updateBillDatasToDatas(
    answer({ newbill: { groups: [group('a', { ...made, dbname: 'x' }, ...operands)] } }),
  );
  expect(page.bill.groups![0]!.fields[0]).toMatchObject(expected);
});

test('fields without a name are told apart by their titles', () => {
  const page = openEditor({
    groups: [group('a', { title: 'A', value: 1 }, { title: 'B', value: 2 }, { value: 3 })],
  });
  const made = group('a', { title: 'A', value: 5 }, { title: 'B', value: 6 }, { value: 7 }, { value: 8 });
  page.updateBillDatasToDatas(answer({ newbill: { groups: [made] } }));
  expect(page.bill.groups![0]!.fields.map(({ value }) => value)).toEqual([5, 6, 3]);
});

const change = (n: string, v: unknown) => ({ n, v });

test('a layout changes the fields that stand in its places', () => {
  const fields: Field[] = [
    { dbname: 'num', numbit: 2, uitype: 'numberbox' },
    { dbname: 'other', value: 1 },
    { dbname: 'addressID' },
    { dbname: 'ShipAddressID' },
  ];
  const page = openEditor({ groups: [group('a', ...fields)] });
  const layout = [
    {
      fields: [
        {
          dbname: 'num',
          nshow: true,
          newattributes: [change('value', 12.5), change('display', 'readonly'), change('max', 'none')],
        },
        { dbname: 'moved', nshow: true, newattributes: [change('value', 2)] },
        { dbname: 'addressID', nshow: false },
        { dbname: 'ShipAddressID', nshow: true },
      ],
    },
  ];
  page.updateBillDatasUi(layout, '; ShipAddressID');
  expect(page.bill.groups![0]!.fields).toMatchObject([
    { value: '12.50', text: 12.5, display: 'readonly', max: 'none', visible: true },
    { value: 1 },
    { visible: true },
    { visible: false },
  ]);
  // A name at the very start of the script doesn't count; an address that was chosen does.
  page.hasAddress = true;
  page.updateBillDatasUi(layout, 'ShipAddressID');
  expect(page.bill.groups![0]!.fields.slice(2)).toMatchObject([{ visible: false }, { visible: true }]);
});

test('the refresh of a repair brings the fields of its second group', () => {
  const page = openEditor({ groups: [group('a', { dbname: 'x' }), group('b', { dbname: 'y' })] });
  const id = 'test_sysamobilephonesalesmanagerepairDealAdd_refresh_bill';
  const bill = { id, groups: [group('any', { dbname: 'z' })] };
  page.updateBillDatasToDatas({ header: {}, body: { bill } });
  expect(page.bill.groups!.map(({ fields }) => fields[0]!.dbname)).toEqual(['x', 'z']);
});

test('a private script takes the values itself: it gives groups, or writes into those that it gets', () => {
  const take = vi.fn((_page: PageRoot, _answer: PageDocument, groups: Group[]): Group[] | void => {
    groups[0]!.fields[0]!.value = 1;
  });
  vi.stubGlobal('dealCallbackData', take);
  const page = openEditor({ groups: [group('a', { dbname: 'x' })] });
  page.updateBillDatasToDatas(answer({}));
  expect(page.bill.groups![0]!.fields[0]!.value).toBe(1);
  take.mockReturnValue([group('a', { dbname: 'x', value: 2 })]);
  page.updateBillDatasToDatas(answer({}));
  expect(page.bill.groups![0]!.fields[0]!.value).toBe(2);
});
