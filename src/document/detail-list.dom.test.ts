import { expect, test } from 'vitest';
import { reactive } from 'vue';
import { clone } from '@/shell/clone';
import { openFakePage } from '@/shell/fake-page';
import type { Cell, Field, Group } from '@/shell/page-document';
import { type DetailList, registerList } from './detail-list';
import { findDetailList } from './detail-rows';
import { installDocumentHelpers } from './document';
import { fakeCard } from './fake-card';
import { rowKey } from './row-key';

const headers = ['id', 'note'].map((dbname, index) => ({ dbname, index, cansave: 1 as const }));

/** A card as an editor builds it: it holds a copy of the row's cells. */
const cardOf = (row: Cell[]) => fakeCard({ note: row[1] as string }, { rowKey: rowKey(row) });

function pageWith(rows: Cell[][]): PageRoot {
  openFakePage();
  installDocumentHelpers();
  const listview = { id: 'lines', headers, rows, showmaps: [0, 1] };
  const field: Field = { dbname: 'lines', uitype: 'listview', listview };
  const root: PageRoot = { bill: { groups: [{ title: '明细', fields: [field] }] } };
  registerList(root, { cards: 'detailList', field: 'lvwData' });
  const page = (window.newApp = reactive(root) as PageRoot);
  page.lvwData = field;
  page.detailList = rows.map((row) => cardOf(row));
  return page;
}

const listOf = (page: PageRoot) => page.lists![0] as DetailList;

const posted = (page: PageRoot) =>
  (Bill.GetLvwData(page.bill!.groups![0]!.fields[0]!.listview!) ?? '')
    .split('\u0002\u0004')
    .slice(1)
    .map((row) => row.split('\u0001\u0003'));

/** Random numbers that are the same at each run. */
function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    state = (Math.imul(state, 1103515245) + 12345) >>> 0;
    return (state >>> 8) % sides;
  };
}

/** What can happen to a list, on the page and in a plain model of it: one [id, note] for each row. */
type Step = (page: PageRoot, model: string[][], roll: (sides: number) => number, name: string) => void;

const steps: Record<string, Step> = {
  'adds rows with cards'(page, model, roll, name) {
    const rows = Array.from({ length: roll(3) + 1 }, (_, i) => [`${name}.${i}`, 'new']);
    const details = listOf(page);
    const keys = details.append(rows);
    const cards = keys.map((key) => cardOf(details.rows[details.place(key)]!));
    page.detailList!.push(...cards);
    model.push(...rows);
  },
  'adds a row without a card'(page, model, _roll, name) {
    listOf(page).append([[name, 'bare']]);
    model.push([name, 'bare']);
  },
  'copies a row'(page, model, roll, name) {
    if (!model.length) return;
    const at = roll(model.length);
    // The copy takes what the row holds, so what was typed goes there first.
    posted(page);
    const details = listOf(page);
    const [key] = details.append([details.rows[at]!]);
    details.set(key!, 'id', name);
    page.detailList!.push(cardOf(details.rows[details.place(key!)]!));
    model.push([name, model[at]![1]!]);
  },
  'types into a card'(page, model, roll, name) {
    const cards = page.detailList!;
    if (!cards.length) return;
    const card = cards[roll(cards.length)]!;
    const id = listOf(page).rows[listOf(page).place(card)]![0];
    card.details[0]!.value = name;
    model.find((row) => row[0] === id)![1] = name;
  },
  'deletes rows by their cards'(page, model, roll) {
    const details = listOf(page);
    const gone = page.detailList!.filter(() => roll(4) === 0);
    const ids = gone.map((card) => details.rows[details.place(card)]![0]);
    details.remove(gone);
    model.splice(0, model.length, ...model.filter((row) => !ids.includes(row[0])));
  },
  'deletes a row by its key'(page, model, roll) {
    if (!model.length) return;
    const at = roll(model.length);
    const details = listOf(page);
    details.remove([rowKey(details.rows[at]!)]);
    model.splice(at, 1);
  },
  'moves a row'(page, model, roll) {
    if (!model.length) return;
    const [from, to] = [roll(model.length), roll(model.length)];
    const details = listOf(page);
    const rows = [...details.rows];
    rows.splice(to, 0, ...rows.splice(from, 1));
    details.replaceAll(rows);
    model.splice(to, 0, ...model.splice(from, 1));
  },
  'a script sorts the rows alone'(page, model) {
    page.lvwData!.listview!.rows.reverse();
    model.reverse();
  },
  'a script sorts the cards alone'(page) {
    page.detailList!.reverse();
  },
  'an answer replaces the groups by a copy'(page) {
    page.bill!.groups = clone(page.bill!.groups);
    // Whoever works on the list next finds the live one.
    expect(listOf(page).list).toBe(page.bill!.groups![0]!.fields[0]!.listview);
  },
};

test('no sequence of changes posts a value in another row or drops a line', () => {
  const names = Object.keys(steps);
  for (let seed = 1; seed <= 150; seed++) {
    const roll = dice(seed);
    const model = [1, 2, 3].map((id) => [`first.${id}`, 'old']);
    const page = pageWith(clone(model));
    const history: string[] = [];
    for (let count = 1; count <= 40; count++) {
      const step = names[roll(names.length)]!;
      history.push(step);
      steps[step]!(page, model, roll, `step ${count}`);
      if (roll(3) === 0) expect(posted(page), `${seed}: ${history.join(', ')}`).toEqual(model);
    }
    expect(posted(page), `${seed}: ${history.join(', ')}`).toEqual(model);
  }
});

test('cards whose row is gone write nothing, and leave with the next full set of rows', () => {
  const page = pageWith([
    ['a', '1'],
    ['b', '2'],
  ]);
  const [first, second] = page.detailList!;
  first!.details[0]!.value = 'typed';
  page.lvwData!.listview!.rows.shift();
  expect(posted(page)).toEqual([['b', '2']]);
  const details = listOf(page);
  expect(details.set(first!, 'note', 'x')).toBe(false);
  second!.details[0]!.value = 'typed';
  details.replaceAll([['d', '4']]);
  expect(page.detailList).toEqual([]);
  expect(posted(page)).toEqual([['d', '4']]);
});

test.each<[how: string, copy: (page: PageRoot) => void]>([
  [
    'groups through JSON',
    (page) => (page.bill!.groups = JSON.parse(JSON.stringify(page.bill!.groups)) as Group[]),
  ],
  [
    'rows by spreading them',
    ({ lvwData }) => lvwData!.listview!.rows.forEach((row, i, all) => (all[i] = [...row])),
  ],
  ['one row', ({ lvwData }) => lvwData!.listview!.rows.splice(1, 1, [...lvwData!.listview!.rows[1]!])],
])('a script that copies %s leaves rows and cards joined', (_how, copy) => {
  const page = pageWith([
    ['a', '1'],
    ['b', '2'],
    ['c', '3'],
  ]);
  const noted = listOf(page).keyAt(1)!;
  copy(page);
  expect(listOf(page).place(noted)).toBe(1);
  const [, second] = page.detailList!;
  second!.details[0]!.value = 'typed';
  expect(posted(page)).toEqual([
    ['a', '1'],
    ['b', 'typed'],
    ['c', '3'],
  ]);
  page.lvwData!.listview!.rows.reverse();
  listOf(page).remove([second!]);
  expect([posted(page), page.detailList!.length]).toEqual([
    [
      ['c', '3'],
      ['a', '1'],
    ],
    2,
  ]);
});

test('deleting keeps the groups of cards that were added together', () => {
  const page = pageWith(Array.from({ length: 7 }, (_, place) => [String(place), '']));
  [0, 0, 2, 2, 2, 5, 5].forEach((index, place) => (page.detailList![place]!.index = index));
  const details = listOf(page);
  details.remove(page.detailList!.filter(({ index }) => index === 2));
  expect(page.detailList!.map(({ index }) => index)).toEqual([0, 0, 2, 2]);
  details.remove([page.detailList![0]!]);
  expect(page.detailList!.map(({ index }) => index)).toEqual([0, 1, 1]);
});

test('deleting a numbered block counts the later ones down', () => {
  const page = pageWith(['明细1', '明细2', '明细3', '其他'].map((label) => ['x', label]));
  const details = listOf(page);
  details.remove([page.detailList![1]!]);
  details.renumber('note', 1);
  expect(page.detailList!.map(({ details: [cell] }) => cell!.text)).toEqual(['明细1', '明细2', '其他']);
  expect(posted(page).map(([, label]) => label)).toEqual(['明细1', '明细2', '其他']);
});

function listField(dbname: string, more: Partial<Field> = {}, rows: Cell[][] = [['x']]): Field {
  return { dbname, uitype: 'listview', listview: { id: dbname, headers, rows }, ...more };
}

test('finds the detail list by each of the rules', () => {
  openFakePage();
  const groups: Group[] = [
    { title: '收货地址', fields: [listField('addresslist')] },
    { title: '产品明细', fields: [{ dbname: 'title' }, listField('products')] },
    { title: '费用明细', fields: [listField('costs')] },
    { title: '赠品明细', fields: [listField('gifts', {}, [])] },
    { title: '回款', fields: [listField('paybacklist')] },
    { title: '地址', fields: [listField('shipaddresslist')] },
  ];
  const find = (rule: Parameters<typeof findDetailList>[1], from = groups) =>
    findDetailList(from, rule)?.dbname;
  expect(find('shown')).toBe('products');
  expect(find('synced')).toBe('gifts');
  expect(find('any')).toBe('products');
  expect(find('deleted')).toBe('costs');
  expect(find('linked')).toBe('paybacklist');
  expect(find('shown', groups.slice(4))).toBe('paybacklist');

  const older = { type: 'listview', uitype: 'bill.list.hidden.payjk' };
  expect(find('shown', [{ caption: '抵扣详情', fields: [listField('used', older)] }])).toBe('used');
  expect(find('shown', [{ caption: '费用明细', fields: [listField('used', older)] }])).toBeUndefined();
});
