/*
 * Checks the two material forms, requisition and return, in a fake editor. `open` builds a form
 * with one detail list, and `pick` imitates a choice of lines whose answer is a script that adds
 * rows. Saved lines come back as a message and are matched to the rows by a key that depends on
 * the form. The rows in `details` and the inputs in `detailList` are checked separately, because
 * they can differ.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { isIncomplete } from '@/document/form-changes';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { receive } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { layOver } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { type MaterialForm, materialReturn, materialScript, requisition } from './material-script';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => vi.mocked(post).mockReset());

const carried: ColumnHeader = { cansave: 1 };
/**
 * The order counts: rows are plain arrays in this order, so index 4 is the number and 5 the store.
 */
const columns: Record<string, ColumnHeader> = {
  '-id': carried,
  '-BillType': carried,
  '-checkid': carried,
  title: {},
  num1: { ...carried, display: 'editable', uitype: 'numberbox' },
  store: { ...carried, display: 'editable', uitype: 'linkbox' },
};

interface Options {
  rows?: Cell[][];
  title?: string;
  /** The buttons with which lines are picked. */
  picks?: boolean;
}

function open(kind: MaterialForm, { rows = [], title = '项目领料添加', picks = true }: Options = {}) {
  const details = detailGroup(columns, rows, { dbname: 'lllvw', nshow: true });
  // Whether this group has a child decides the mode of the page: with one, lines are picked and
  // confirmed; without, they are edited in place.
  const buttons: Field = { dbname: 'ScanfButtonBG', children: picks ? [{ dbname: 'add', url: 'Pick.ashx' }] : [] }; // prettier-ignore
  // The list is known by its name, whatever its group is called.
  details.title = '材料';
  details.fields.unshift(buttons);
  return openEditor(
    { caption: title, groups: [details], tools: [{ dbname: 'bill.dosave', title: '保存' }] },
    { script: () => editorScript(materialScript(kind)) },
  );
}

test.each([
  [true, { hasCfmBtn: true, isEditModel: false, isNeedEditList: false }],
  [false, { hasCfmBtn: false, isEditModel: true, isNeedEditList: true }],
])('a requisition that has lines picked: %s', (picks, state) => {
  const page = open(requisition, { rows: [[5, 'A', '', '钢管', 1, '']], picks });
  expect(page).toMatchObject(state);
  expect(page.choiceButton).toEqual({ text: '确认领料' });
  expect(page.detailList).toHaveLength(1);
});

/**
 * The case differs from the form's columns, and number and store are absent; the new rows must
 * still be filled correctly.
 */
const names = ['ID', 'billtype', 'checkid', 'title'];

async function pick(rows: Cell[][] | null, headers = names.map((name) => ({ name }))): Promise<void> {
  const set = `{headers:${JSON.stringify(headers)},rows:${JSON.stringify(rows)}}`;
  const callback = { scripttext: `var __js_v_vr1=${set};;Bill.ListViewAddRows("lllvw",__js_v_vr1)` };
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);
  // Counted beforehand, so that the wait below is for this request even when a test picks twice.
  const calls = vi.mocked(post).mock.calls.length;
  window.productListViewRowAdd!('[{"id":5}]');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(calls + 1));
  // The request has been sent, but its answer is handled later. One turn of the timer queue lets
  // the rows be added before the test goes on.
  await new Promise((done) => setTimeout(done));
}

// A line is known by number and kind together. 5 with A is there already and is skipped; 5 with B
// is new, and the same pair with '5' as text counts as a repeat. A line without a number is added.
test('what is requisitioned already is not added again: the same number may stand for other material', async () => {
  const page = open(requisition, { rows: [[5, 'A', '', '钢管', 1, ''], [7, 'B', '', '螺栓', 2, '']] }); // prettier-ignore
  const typed = page.detailList[0]!.infos.pNum;
  // Typed but not saved: the row keeps 1, and adding lines must not overwrite the 4 in the input.
  typed.value = 4;
  await pick([[5, 'A', '', '钢管'], [5, 'B', '', '法兰'], ['5', 'B', '', '法兰'], ['', '', '', '其他']]); // prettier-ignore
  expect(page.details.rows.map((row) => [...row])).toEqual([
    [5, 'A', '', '钢管', 1, ''],
    [7, 'B', '', '螺栓', 2, ''],
    [5, 'B', '', '法兰', '0.00', ''],
    ['', '', '', '其他', '0.00', ''],
  ]);
  expect(page.detailList.map(({ infos }) => infos.pNum.value)).toEqual([4, '2.00', '0.00', '0.00']);
  expect(lastRequest()).toMatchObject({
    model: 'bill',
    action: 'init',
    cmdkey: 'ListViewRowAdd',
    values: { __lvwcurrowdata: '[{"id":5}]' },
  });
});

test('only what was taken out is brought back, and once', async () => {
  const page = open(materialReturn, { title: '项目退料添加' });
  expect(page).toMatchObject({ isEditModel: false, hasCfmBtn: true });
  await pick([[1, 'A', 31, '钢管'], [2, 'A', '', '螺栓'], [3, 'A', 31, '钢管'], [4, 'A', 32, '法兰']]); // prettier-ignore
  expect(page.details.rows.map(([id]) => id)).toEqual([1, 4]);
  // Nothing has come of the choice, and nothing is missing.
  await pick(null);
  expect([page.details.rows.length, isIncomplete()]).toEqual([2, false]);
});

// A title with 编辑 opens the form for a single line. Saving sends its groups to the form beneath
// and closes, without a request.
test('the page of a line hands it back, and asks the server nothing', () => {
  const page = open(requisition, { title: '领料明细编辑', picks: false });
  expect(page).toMatchObject({ hasCfmBtn: true, isEditModel: false });
  const sendMessage = vi.spyOn(app, 'sendMessage').mockReturnValue();
  ui.close = vi.fn();
  window.bill!.SaveMobileListItemEditPage!();
  expect(sendMessage).toHaveBeenCalledWith('mx-edit-save', JSON.stringify(page.bill.groups));
  expect(ui.close).toHaveBeenCalled();
  expect(post).not.toHaveBeenCalled();
});

/**
 * The second group also has a `title`; it must not end up in the row, whose title stays 法兰.
 */
const saved = (fields: Field[]) =>
  JSON.stringify([{ fields }, { fields: [{ dbname: 'title', value: '别的' }] }]);

// Keys match whatever the case of the name, and '5' as text finds the number 5.
test.each<[string, MaterialForm, Field[]]>([
  ['number and kind', requisition, [{ dbname: 'id', value: '5' }, { dbname: 'billtype', value: 'B' }]], // prettier-ignore
  ['number of what was taken out', materialReturn, [{ dbname: 'CheckID', value: 32 }]],
])('a line that was changed is found by its %s', (_, kind, key) => {
  // A store is kept as a text with its value and label inside. While value and label stay the
  // same, the cell must keep this text.
  const link = '__json:{"fieldvalue":"1","text":"一号库","links":[{"title":"一号库"}]}';
  const rows = [[5, 'A', 31, '钢管', 1, link], [5, 'B', 32, '法兰', 2, link]]; // prettier-ignore
  const page = open(kind, { rows, title: '添加' });
  const edited: Field[] = [
    ...key,
    { dbname: 'NUM1', value: '8.5' },
    { dbname: 'store', value: 1, text: '一号库' },
  ];
  receive('mx-edit-save', saved(edited));
  // Both rows have id 5, so the first staying unchanged shows that the full key was used.
  expect(page.details.rows.map((row) => [...row])).toEqual([rows[0], [5, 'B', 32, '法兰', '8.5', link]]);
  expect(page.detailList.map(({ infos }) => infos.pNum.value)).toEqual(['1.00', '8.5']);

  receive('mx-edit-save', saved([...key, { dbname: 'store', value: 2, text: '二号库' }]));
  // Another store replaces the whole text with the plain value, and the label lives on in the
  // input.
  expect(page.details.rows[1]![5]).toBe(2);
  expect(page.detailList[1]!.details[0]).toMatchObject({ value: 2, text: '二号库' });

  // Another form lies over this one, and has opened a line.
  layOver('another');
  // The message names the other form as the one that asked, so the save that follows is not for
  // this one and 8.5 stays.
  receive('mx-edit-save_asked', 'another');
  receive('mx-edit-save', saved([...key, { dbname: 'num1', value: 1 }]));
  expect(page.details.rows[1]![4]).toBe('8.5');
});
