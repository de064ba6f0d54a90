import { beforeEach, expect, test, vi } from 'vitest';
import { noteCode } from '@/document/quantity-steps';
import { QuantityControl } from '@/fields/quantity-control';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import type { EditorPage } from './editor-page';
import { detailGroup, openEditor } from './fake-editor';
import { LinesBefore } from './lines-before';
import { noteSent } from './server-lines';

beforeEach(() => vi.unstubAllGlobals());

const columns: Record<string, ColumnHeader> = {
  '-orderDetailId': {},
  '-line': {},
  title: {},
  ph: { display: 'readonly' },
  num1: { display: 'editable' },
};
/** Each line has a number, one in the column that the list names, a name, a batch and a quantity. */
function lines(...rows: Cell[][]) {
  const group = detailGroup(columns, rows);
  group.fields[0]!.listview!.ui = { mobileaddlinkkey: 'line' };
  return group;
}

function type({ detailList }: EditorPage, index: number, quantity: string): void {
  const control = new QuantityControl(detailList[index]!.infos.pNum, { index });
  control.take(quantity);
  control.format();
}

test.each([
  ['numbers of their own', [1, 2, 3, 4], ['', '', '', '']],
  ['numbers in the column that the list names', [0, 0, 0, 0], ['a', 'b', 'c', 'd']],
  ['no numbers', [0, '', null, '0'], [5, 5, 5, 5]],
  ['numbers that each answer gives anew', [1, 2, 3, 4], ['', '', '', ''], (id: Cell) => Number(id) + 10],
  ['numbers of their places', [1, 2, 3, 4], ['', '', '', ''], (_: Cell, place: number) => place + 1],
])('what was typed and deleted finds its line, wherever new ones stand, by %s', (_, ids, keys, number?) => {
  const line = (place: number, ...cells: Cell[]) => [ids[place]!, keys[place]!, ...cells];
  const bolts = line(0, '螺栓', 'P1', 2);
  const others = line(1, '螺栓', 'P2', 2);
  const nuts = line(2, '螺母', '', 2);
  const page = openEditor({ groups: [lines(bolts, others, nuts)] });
  const before = new LinesBefore();
  // The input hasn't been left yet.
  page.detailList[1]!.infos.pNum.value = '7';
  page.details.remove([page.detailList[2]!]);
  const focused = page.detailList[1]!.timeStamp;

  const answered = ([id, ...cells]: Cell[], place: number) => [number ? number(id, place) : id, ...cells];
  before.update([lines(...[line(3, '垫圈', '', 1), nuts, bolts, others].map(answered))]);
  const shown = page.detailList.map(({ infos }) => [infos.pName.value, infos.pInfos[0]!.value, Number(infos.pNum.value)]); // prettier-ignore
  expect(shown).toEqual([['垫圈', '', 1], ['螺栓', 'P1', 2], ['螺栓', 'P2', 7]]); // prettier-ignore
  expect(page.detailList[2]!.timeStamp).toBe(focused);
});

test('what a scan brings counts beside the steps that were taken meanwhile, but not beside what was typed', () => {
  const page = openEditor({ groups: [lines([1, '', '螺栓', '', 2], [2, '', '螺母', '', 2])] });
  const before = new LinesBefore();
  const quantities = () => page.details.rows.map((row) => Number(row[4]));
  const controls = page.detailList.map(({ infos }, index) => {
    const control = new QuantityControl(infos.pNum, { index });
    control.created();
    return control;
  });
  controls[0]!.more();
  controls[0]!.more();
  controls[1]!.take('7');
  controls[1]!.format();
  // The server is asked with the lines that it knows: only so, its answer tells what the scan has brought.
  expect([before.withoutSteps(quantities), quantities()]).toEqual([[2, 7], [4, 7]]); // prettier-ignore
  before.update([lines([1, '', '螺栓', '', '1,003.00'], [2, '', '螺母', '', 3])]);
  expect(quantities()).toEqual([1005, 7]);
});

test('a piece joins a line of thousands, with a comma in their number, that nobody has typed into', () => {
  const page = openEditor({ groups: [lines([1, '', '螺栓', '', '1,234.00'])] });
  const before = new LinesBefore();
  before.update([lines([1, '', '螺栓', '', '1,235.00'])]);
  expect(Number(page.detailList[0]!.infos.pNum.value)).toBe(1235);
});

test('what was typed after a code stands, also when a choice brings the line anew before the piece comes', async () => {
  const page = openEditor({ groups: [lines([1, '', '螺栓', '', 2])] });
  const askAbout = noteCode();
  type(page, 0, '7');
  const groups = [lines([1, '', '螺栓', '', 7])];
  window.dealPageData({ newbill: { groups } });
  // Some forms make the cards of the answer once more.
  window.dealListview!(page, groups);
  await askAbout(async () => new LinesBefore().update([lines([1, '', '螺栓', '', 8])]));
  expect(page.details.rows.map((row) => Number(row[4]))).toEqual([7]);
});

test('a list that posts its ticked lines alone keeps what was typed into the others', () => {
  const [sent, answered] = [2, 3].map((quantity) => {
    const group = lines([1, '', '螺栓', '', quantity]);
    group.fields[0]!.listview!.ui = { mobileonlysavechecked: 1 };
    return [group];
  });
  const page = openEditor({ groups: sent });
  noteSent(page);
  type(page, 0, '7');
  new LinesBefore().update(answered!);
  expect(page.details.rows.map((row) => Number(row[4]))).toEqual([8]);
});

function ticked(titles: string[]) {
  const group = lines(...titles.map((title) => [0, '', title, '', 2]));
  group.fields[0]!.listview!.ui = { mobileonlysavechecked: 1 };
  return [group];
}

test.each([
  ['which the server still has, leaves once more', ['螺栓', '螺栓', '螺母', '垫圈'], ['螺栓', '垫圈']],
  ['which is all that a code has brought, is shown', ['螺栓', '螺母'], ['螺栓', '螺母']],
])('where ticked lines alone are posted, a deleted one, %s', (_, answered, shown) => {
  const page = openEditor({ groups: ticked(['螺栓', '螺栓', '螺母']) });
  noteSent(page);
  page.details.remove([page.detailList[0]!, page.detailList[2]!]);
  new LinesBefore().update(ticked(answered));
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(shown);
});

test('a deleted line that comes again is shown, also beside one that was typed as if a piece had come', () => {
  const page = openEditor({ groups: ticked(['螺栓', '螺母']) });
  noteSent(page);
  type(page, 0, '3');
  page.details.remove([page.detailList[1]!]);
  const answer = ticked(['螺栓', '螺母']);
  answer[0]!.fields[0]!.listview!.rows[0]![4] = 3;
  new LinesBefore().update(answer);
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['螺栓', '螺母']);
});

test('what was typed while a code got lost isn’t taken for a piece of it', () => {
  const page = openEditor({ groups: [lines([1, '', '螺栓', '', 2], [2, '', '螺母', '', 40])] });
  noteSent(page);
  type(page, 0, '3');
  type(page, 1, '50');
  const before = new LinesBefore();
  before.doubt();
  type(page, 1, '7');
  // The server is asked for its lines, and told those of the form.
  before.withoutSteps(() => {});
  before.update([lines([1, '', '螺栓', '', 3], [2, '', '螺母', '', 7])]);
  expect(page.details.rows.map((row) => Number(row[4]))).toEqual([3, 7]);
});

test('a line that takes the place and the number of another one takes nothing else of it', () => {
  const page = openEditor({ groups: [lines([1, '', '螺栓', '', 2], [2, '', '螺母', '', 2])] });
  const before = new LinesBefore();
  page.detailList[0]!.infos.pNum.value = '7';
  before.update([lines([1, '', '垫圈', '', 1], [2, '', '螺母', '', 2], [3, '', '螺栓', '', 2])]);
  expect(page.details.rows.map((row) => Number(row[4]))).toEqual([1, 2, 7]);
});
