/*
 * Opens DocumentRights on a fake document with two lists of members and checks how taps, the sheet
 * and saving change their rights. Rows are plain arrays read by place, so the order of cells in
 * the headers and in the sample members must agree. open() builds the document, mounts the page
 * and calls show(); the save goes to a mocked post, whose last request is then compared.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import { mountPage } from '@/shell/page';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { DocumentRights, rights } from './document-rights';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/**
 * Moves on by 100 seconds before each test; timers are left real, which vi.waitFor relies on
 * below.
 */
let now = Date.now();
// Long after the last test, whose page may have been busy.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) }));
afterAll(() => void vi.useRealTimers());

/**
 * The first two columns, all and name, cannot be saved, which is why the posted rows hold only
 * share1, share2 and ord.
 */
const headers = ['all', 'name', 'share1', 'share2', 'ord'].map((dbname, place) => ({
  dbname,
  cansave: place > 1 ? (1 as const) : (0 as const),
}));
const list = (dbname: string, rows: Cell[][]) => ({ dbname, visible: true, listview: { headers, rows } });

/**
 * The cells are all rights, name, view, download and number. The first is 1 only if view and
 * download both are, as in reader().
 */
const viewer = (): Cell[] => [0, '李娜', 1, 0, 11];
const nobody = (): Cell[] => [0, '王磊', 0, 0, 12];
const reader = (): Cell[] => [1, '陈晨', 1, 1, 13];

/**
 * The scope is the v of an option and picks the list that is shown: 1 shows rows, 2 shows others.
 * It may be a number or text.
 */
function open(rows: Cell[][], scope: string | number = 1, others: Cell[][] = []) {
  const options = [
    { n: '人员', v: 1 },
    { n: '部门', v: 2 },
  ];
  const fields = [
    { dbname: 'filevalidate', value: scope, visible: false, source: { options } },
    list('lvw1', rows),
    list('lvw2', others),
  ];
  const groups = [{ dbname: 'base', visible: true, fields }];
  const bill = { ui: { title: '共享' }, cmdbuttons: [{ url: 'http://erp/save.ashx' }], groups };
  const qvml: PageDocument = { header: {}, body: { bill }, url: 'http://erp/share.ashx' };
  const fake = openFakePage(
    { qvml, url: 'http://erp/share.ashx?cbName=link1&ord=2' },
    { hosturl: 'http://erp/sysa' },
  );
  const page = mountPage(new DocumentRights(), { render: () => null });
  page.show();
  return { page, fake };
}

/** Whether a member has all rights, may look and may download. */
const rightsOf = ({ list }: DocumentRights) => list.map(([both, , view, download]) => [both, view, download]);

test('a tap on a member takes all rights or gives them; so does the box for all', () => {
  const { page, fake } = open([viewer(), reader()]);
  // One right is enough to be chosen: the viewer counts, so the box for all is ticked although
  // nobody but the reader may download.
  expect([page.areAllTicked, page.chosen, fake.store.shareCbName]).toEqual([true, [0, 1], 'link1']);
  page.changeListCheck(page.list[0]!);
  expect([rightsOf(page)[0], page.areAllTicked, page.chosen]).toEqual([[0, 0, 0], false, [1]]);
  // The way back is not an undo: the viewer had [0, 1, 0] and now gets everything.
  page.changeListCheck(page.list[0]!);
  expect([rightsOf(page)[0], page.areAllTicked]).toEqual([[1, 1, 1], true]);
  page.changeAllListCheck();
  expect([page.chosen, page.areAllTicked]).toEqual([[], false]);
  // Nobody is there to lack a right.
  page.tabChange({}, 1);
  expect(page.areAllTicked).toBe(true);
});

test('the sheet changes single rights, once it is confirmed', () => {
  const { page } = open([viewer(), nobody(), reader()]);
  page.openSelectEditor();
  const all = () => [rights.BOTH, rights.VIEW, rights.DOWNLOAD].map((right) => page.haveAll(right));
  // Entries are keyed by the member's place in the list, and only chosen members have one; 王磊 at
  // place 1 has no rights and is left out.
  expect([Object.keys(page.edited), all()]).toEqual([
    ['0', '2'],
    [false, true, false],
  ]);
  // Both already may look, so with the download they have all rights, and the third answer turns
  // true as well.
  page.changeEditAllDownload();
  expect(all()).toEqual([true, true, true]);
  page.changeSelectList(page.edited[2]!, 2, rights.DOWNLOAD);
  page.changeSelectList(page.edited[0]!, 0, rights.BOTH);
  // The sheet works on its own copy: the viewer's rights are gone there, while the list still has
  // [0, 1, 0] until the save.
  expect([all(), rightsOf(page)[0]]).toEqual([
    [false, false, false],
    [0, 1, 0],
  ]);
  page.saveSelectList();
  expect([rightsOf(page), page.chosen]).toEqual([
    [
      [0, 0, 0],
      [0, 0, 0],
      [0, 1, 0],
    ],
    [2],
  ]);
});

/** The text in which a list with one member is posted. */
const lines = (row: string[]) =>
  [['share1', 'share2', 'ord'], row].map((cells) => cells.join('\u0001\u0003')).join('\u0002\u0004');

test('the document keeps its scope, and both lists are saved', async () => {
  const { page } = open([viewer()], '2', [reader()]);
  // The text '2' opens the second list, at index 1, and is posted as the number 2.
  expect([page.current, page.list[0]![1]]).toEqual([1, '陈晨']);
  page.changeListCheck(page.list[0]!);
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  const close = vi.spyOn(currentWindow()!, 'close').mockReturnValue();
  // Not awaited, so that back() comes while the save is still under way. The page must then close
  // once, not twice.
  void page.btnClick(page.tool!);
  // Who goes back meanwhile waits for the save.
  page.back();
  expect(close).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(lastRequest()).toMatchObject({ url: 'http://erp/save.ashx', cmdkey: 'SysBillSave' });
  // The first pair is skipped. The list that was not on view is posted too, with the viewer's
  // rights as they were, while the tap has set the reader's to 0.
  expect(lastRequest().pairs.slice(1)).toEqual([
    ['filevalidate', 2],
    ['lvw1', lines(['1', '0', '11'])],
    ['lvw2', lines(['0', '0', '13'])],
    [
      '__uilayout',
      expect.stringContaining('{"DBName":"filevalidate","ui":"1,1,1,0"},{"DBName":"lvw1","ui":"1,1,1,1"}'),
    ],
    ['__billuiinfo', '{"title":"共享"}'],
  ]);
});
