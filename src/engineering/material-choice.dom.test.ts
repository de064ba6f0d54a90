/*
 * Checks how material is shown and ticked when it is picked for a project. `open` starts with an
 * empty list, loads the script, chooses a tab and then answers with a fixed set of rows. On the
 * first tab these rows become tasks with their material below them; on another tab each row is a
 * card of its own. The tests then tick cards and read the message that is sent.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { listOf, openList, posted, summary } from '@/list/fake-list';
import type { Cell } from '@/shell/page-document';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
// `void` matters: `mockReset` returns the mock, and Vitest would call a function returned from
// `beforeEach` as a cleanup.
beforeEach(() => void posted.mockReset());

/**
 * The name of the parent column can be changed to show what happens when the tree cannot find it.
 */
const columns = (parent = 'ParentId') => [
  { dbname: 'id' },
  { dbname: parent },
  { dbname: 'title', title: '主题' },
  { dbname: 'cptitle', title: '产品名称' },
  { dbname: 'photo', title: '产品图片' },
  { dbname: 'StoreNum', title: '库存', dbtype: 'number' },
  { dbname: 'order', title: '单据' },
];

const link = (name: string) => `<a onclick='app.OpenUrl("../order.ashx?ord=1",1)'>${name}</a>`;
const task = `<a onclick="app.OpenUrl('task.ashx?ord=1')"><b>安装</b>风管</a>`;

/**
 * Parents come as 0, an empty text, a number and a number as text. Rows 12 and 13 are tasks; 31
 * hangs below 21 and so indirectly below 12. Row 32 names a parent that is not there and 33 has
 * null, so neither appears in the tree.
 */
const rows: Cell[][] = [
  [12, 0, task, '', '', '', ''],
  [13, '', '调试', '', '', '', ''],
  [21, '12', '风管 DN50', '风管', 'a.png', 3.5, link('LL1')],
  [22, 12, '法兰', '', '', '', ''],
  [31, 21, '螺栓', '', '', '', ''],
  [32, 99, '没有任务', '', '', '', ''],
  [33, null, '没有上级', '', '', '', ''],
];

async function open(tab: number, parent?: string) {
  const opened = openList(Promise.resolve(listOf([])));
  await import('./scripts/view/sales/pages/engineeringprojects/project/mobile/getmaterialselect');
  // Setting the tab after the import is early enough, because the script reads it with each
  // answer.
  opened.page.groupIndex = tab;
  Bill.dot = { number: 2 };
  posted.mockResolvedValueOnce(listOf(rows, columns(parent)));
  await opened.page.getListData();
  return opened;
}

test('material stands below the tasks that need it, and is chosen there', async () => {
  const { page, effects } = await open(0);
  expect(page.list.map(({ headers, childs }) => [headers[0], childs!.length])).toEqual([
    [expect.objectContaining({ text: '安装风管', url: 'http://erp/sysn/view/task.ashx?ord=1' }), 3],
    [expect.objectContaining({ text: '调试' }), 0],
  ]);
  const [installation, trial] = page.list;
  // The bolt follows the pipe that it belongs to, ahead of the flange: the order is by branch, not
  // by id.
  expect(installation!.childs!.map(({ headers }) => headers[0]!.text)).toEqual(['风管 DN50', '螺栓', '法兰']);
  const [pipe, bolt] = installation!.childs!;
  expect(summary(pipe!)).toMatchObject({ titles: ['风管 DN50'], lines: { 库存: '3.50', 单据: 'LL1' } });
  expect(summary(bolt!).lines).toEqual({ 库存: '0.00', 单据: '' });
  expect(pipe!.avatar[0]!.text).toBe('http://erp/sysa/a.png');
  expect(pipe!.fields[1]!.url).toBe('http://erp/sysn/order.ashx?ord=1');

  // Ticking the task ticks its three materials. Taking the bolt back unticks the task too, but
  // leaves the other two.
  page.liClick(installation!);
  page.liClick(bolt!);
  expect(installation!.checked).toBe(false);
  page.liClick(trial!);
  page.cfmBtnEvent();
  const [[, name, chosen]] = effects() as [[string, string, string]];
  expect(name).toBe('sd-select-product');
  // Tasks are not sent, not even the ticked 调试, which has no material. Values are the raw cells,
  // so the parent is still '12'.
  expect(JSON.parse(chosen)).toMatchObject([
    { id: 21, ParentId: '12' },
    { id: 22, order: '' },
  ]);
});

test('a further page keeps the ticks, and may bring a task more than was ticked', async () => {
  const { page } = await open(0);
  page.liClick(page.list[0]!);
  // The new row arrives without its task and must join the card from the first page. It is not
  // ticked, so the task no longer counts as fully ticked.
  posted.mockResolvedValueOnce(listOf([[23, 12, '垫片', '', '', '', '']], columns()));
  await page.getListData(undefined, 2);
  const [task] = page.list;
  expect([task!.checked, task!.childs!.map(({ checked }) => checked)]).toEqual([
    false,
    [true, true, true, false],
  ]);
});

test('other tabs show the material by itself; without its columns there is no tree', async () => {
  const { page } = await open(1);
  expect(page.list).toHaveLength(rows.length);
  // The stock stays '3.5' here, since formatting belongs to the rules of the first tab.
  expect(summary(page.list[2]!)).toMatchObject({ titles: ['风管 DN50', '风管'], lines: { 库存: '3.5' } });
  expect(page.showListItemCheck).toBe(true);
  // Column names are matched by case: 'ParentID' is not 'ParentId', so no tree is made.
  expect((await open(0, 'ParentID')).page.list).toEqual([]);
});
