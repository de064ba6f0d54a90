/*
 * Drives the page on which goods are chosen for a package, with a fake list and mocked answers of
 * the server. The helper opens a list, shows others through a search, taps rows by their
 * identifier and reads which are ticked. The choice belongs to the page and not to the rows in
 * view, so tests compare the ticked rows with selectDataId and with the message that is sent in
 * the end.
 */
import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { listOf, openList, posted } from '@/list/fake-list';
import { valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import { GoodsChoice } from './goods-choice';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/** The page closes after its answer, and takes no further tap for a while. */
let now = Date.now();
beforeEach(() => {
  // Only Date is faked, so promises and timers run as usual. Each test begins 100 seconds after
  // the one before, which ends the pause that a closed page makes.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
  posted.mockReset();
});

const columns: ColumnHeader[] = [
  { dbname: 'ID' },
  { dbname: 'unit', title: '单位' },
  { dbname: 'title', title: '产品名称' },
  { dbname: 'Num1', title: '待打包数量', typejson: '{"numbit":2}' },
];
/**
 * Every row has the quantity 3, which the card shows as "3.00" because of numbit.
 */
const rows = (...ids: number[]) =>
  listOf(
    ids.map((id): Cell[] => [id, '个', `产品${id}`, 3]),
    columns,
  );

const folder = 'http://erp/sysn/uview/stock/Pages/';

/**
 * The address decides how the page behaves: its folder gives the name of the message, and
 * kuinPackMix whether several rows may be chosen.
 */
async function open(url: string, ...ids: number[]) {
  const list = openList(rows(...ids), { page: new GoodsChoice(), url: folder + url });
  await flushPromises();
  const show = async (...others: number[]) => {
    // The answer has to be queued before the search asks for it.
    posted.mockResolvedValueOnce(rows(...others));
    await list.page.search('');
  };
  // The row must be in the list that is shown now; one from an earlier search isn't found.
  const tap = (id: number) => list.page.liClick(list.page.list.find(({ sourceData }) => sourceData.row[0] === id)!); // prettier-ignore
  const ticked = () =>
    list.page.list.flatMap(({ checked, sourceData }) => (checked ? sourceData.row[0] : []));
  return { ...list, show, tap, ticked };
}

/** What is sent, with the identifiers of the rows. */
const sent = (effects: unknown[][]) =>
  effects.flatMap(([what, name, choice]) =>
    what === 'message' ? [name, ...(choice as { Id: number }[]).map(({ Id }) => Id)] : [],
  );

test('the whole report is asked for; a row has a name, and its quantity with the unit', async () => {
  const { page } = await open('InPackManage/ChooseProduct.ashx?kuinPackMix=1', 1);
  expect(JSON.parse(valueOf('__ListViewPageInfo') as string).pagesize).toBe(5000);
  const [{ headers, fields }] = page.list as [(typeof page.list)[0]];
  expect([headers[0]!.text, fields]).toEqual([
    '产品1',
    [{ caption: '待打包数量', text: '3.00', unit: '个' }],
  ]);
});

test('a choice outlives searches, and is sent in the order in which it was made', async () => {
  // The second tap on 3 takes it back and the third puts it behind 1, so the choice is 1, 3.
  const { page, effects, show, tap, ticked } = await open('OutPackManage/ChooseProduct.ashx?pid=1', 1, 2, 3);
  tap(3);
  tap(1);
  tap(3);
  tap(3);
  await show(3, 4, 5);
  // An answer without rows leaves 3, 4 and 5 in view. Only 3 of them is ticked, and selectNum
  // counts just that one, though 1 is still chosen too.
  posted.mockResolvedValueOnce({ headers: columns });
  await page.search('');
  expect([ticked(), page.selectNum]).toEqual([[3], 1]);
  // This adds 4 and 5 to the choice. In the next list 5 is ticked already, so the first call there
  // adds 6, and the second takes both back and leaves 1, 3, 4.
  page.selectAllData();
  await show(5, 6);
  page.selectAllData();
  page.selectAllData();
  expect([ticked(), page.selectDataId]).toEqual([[], [1, 3, 4]]);
  tap(6);
  page.shenhe();
  const seen = effects();
  expect(sent(seen)).toEqual(['outpackworkbillSd', 1, 3, 4, 6]);
  // The message carries the plain cell, the number 3, and not the text with decimals from the
  // card.
  expect((seen[0]![2] as unknown[])[0]).toEqual({ Id: 1, unit: '个', title: '产品1', Num1: 3 });
});

test.each(['0', ''])('with kuinPackMix "%s" a row takes the place of the one before', async (mixes) => {
  const { page, effects, tap, ticked } = await open(`InPackManage/ChooseProduct.ashx?kuinPackMix=${mixes}`, 1, 2); // prettier-ignore
  tap(1);
  tap(2);
  expect(ticked()).toEqual([2]);
  // A tap on the chosen row takes it back, also where only one can be chosen.
  tap(2);
  expect(page.selectDataId).toEqual([]);
  tap(1);
  page.shenhe();
  expect(sent(effects())).toEqual(['inpackworkbillSd', 1]);
});

test('status words have the classes of lists with pages of their own', () => {
  const words = ['延期', '审批通过', '不合格', '无需审批', '未知', '已完成', ''];
  const page = new GoodsChoice();
  // A word that isn't known gets "ing" like one in progress, while an empty one gets no class.
  expect(words.map((word) => page.testStatus(word))).toEqual([
    'failed',
    'ing',
    'failed',
    'noneed',
    'ing',
    'success',
    '',
  ]);
});
