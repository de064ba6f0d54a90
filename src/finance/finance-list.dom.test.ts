import { beforeEach, expect, test, vi } from 'vitest';
import type { LayoutField, RowTable } from '@/cards/card';
import { listScript } from '@/cards/list-script';
import { listOf, openList, posted, receive, summary, titles } from '@/list/fake-list';
import type { Report } from '@/list/report';
import { registerCommands } from '@/shell/commands';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { FinanceList } from './finance-list';
import { receivables } from './receivables';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

type Rows = Record<string, Cell>[];

/** A source table: the cells by the names of their columns. */
function tableOf(rows: Rows, fields: LayoutField[], layout: RowTable['layout'] = {}, more: object = {}) {
  const table = {
    cols: Object.keys(rows[0]!).map((id) => ({ id })),
    rows: rows.map((row) => Object.values(row)),
    layout: { url: 'detail.asp?ord={@ord}', ...layout, fields },
    page: { pageindex: 1, pagecount: 3, pagesize: 2, recordcount: 6 },
  };
  return { header: {}, body: { source: { table, ...more } } } as unknown as PageDocument;
}

const idOf = (name: string) => `sysaMobilephoneFinanceManage${name}_List`;

async function open(name: string, answer: unknown, more: Report = {}) {
  const group = ['day', 'month'].map((period) => ({ caption: period, url: `mobilephone/${period}.asp` }));
  const report = { listview: undefined, sstabs: undefined, group, id: idOf(name), ...more };
  const opened = openList(Promise.resolve(answer), { page: new FinanceList(), report });
  await vi.waitFor(() => expect(opened.page.loadState).toBe('there'));
  return opened;
}

/** What the last request asked for, without what goes with all of them. */
const asked = () => lastRequest().pairs.filter(([name]) => name !== 'ClientHostUrl');

const money = { name: '基本户', bzStr: '人民币', money1: 12, day: '5-6', left: '余额', note: 'a', ord: 5 };
const texts = (...names: string[]) => names.map((name) => ({ text: `{@${name}}` }));

test.each<[report: string, fields: LayoutField[], titles: unknown[], lines: object]>([
  [
    'BankList',
    [...texts('name', 'money1', 'bzStr', 'day', 'left'), { text: '{@note}', caption: '备注' }],
    ['基本户'],
    { 备注: 'a', 日期: '5-6', 币种: '人民币', 账户余额: '12' },
  ],
  [
    'InvoiceBackList',
    [...texts('name', 'note'), { text: '{@bzcode} {@money1}' }, { text: '{@ord}', caption: '编号' }],
    ['基本户', 'a'],
    { 编号: '5', 计划金额: ' 12' },
  ],
  // One that the page doesn't know.
  ['OtherList', texts('name', 'note', 'money1'), ['基本户', 'a'], { 日期: '12' }],
])('%s shows its columns under the names of users, in their order', async (name, fields, heads, lines) => {
  const { page } = await open(name, tableOf([{ bzcode: '', ...money }], fields));
  const card = summary(page.list[0]!);
  expect([card.titles, Object.entries(card.lines)]).toEqual([heads, Object.entries(lines)]);
});

test('what has a status, a button or a link on its card', async () => {
  const row = { state: '已审批|待付款|超期未付|无|新|不合格', go: '_url', no: '', power: '_none', ord: 5 };
  const { page, effects } = await open(
    'EmployList',
    tableOf(
      [row],
      [
        { text: '{@state}', caption: '付款状态' },
        { text: '付款', url: 'pay.asp?ord={@ord}', action: '_url' },
        { text: '编辑', caption: '修改', url: 'edit.asp', action: '{@go}' },
        { text: '{@no}', caption: '删除', url: 'delete.asp', action: '{@no}' },
      ],
      { action: '{@power}' },
    ),
  );
  const card = page.list[0]!;
  expect(summary(card)).toMatchObject({
    status: ['已审批 success', '待付款 ing', '超期未付 failed', '无 noneed', '新 ', '不合格 noneed'],
    buttons: [['付款', 'pay.asp?ord=5']],
  });
  expect(card.fields.map(({ url }) => url)).toEqual(['edit.asp', undefined]);
  await page.liClick(card);
  expect(effects()).toEqual([['toast', '无详情查看权限']]);
});

const sorts = { id: '_rpt_sort', value: '', sortoptions: ['升', '降'].map((way) => ({ n: `按日期排序(${way})`, v: way })) }; // prettier-ignore
const condition = [{ dbname: 'kind', uitype: 'textbox' }];

test('further rows are asked for like the first ones; a new start forgets the order', async () => {
  const rows = tableOf([money], texts('name'));
  const { page } = await open('MoneyBackList', rows, { sorts });
  posted.mockResolvedValue(rows);
  expect(asked()).toEqual([['pageindex', 1]]);
  await page.sortChange('降');
  expect(asked()).toEqual([['_rpt_sort', '降'], ['pageindex', 1]]); // prettier-ignore
  await page.pullDown();
  expect(asked()).toEqual([['searchKey', ''], ['_rpt_sort', '降'], ['pageindex', 2]]); // prettier-ignore
  expect(titles(page)).toEqual(['基本户', '基本户']);
  page.sortData.sorts[0]!.selVal = 1;
  await page.pullUp();
  expect(asked()).toEqual([['searchKey', ''], ['pageindex', 1]]); // prettier-ignore
  expect(page.sortData.sorts[0]!.selVal).toBe('');

  // A filter stays beside what is spoken, and on all tabs; a keyword from its own page ends it.
  page.sortData.condition = condition;
  await page.conditionChange({ kind: '1' });
  await page.search('六月');
  expect(asked()).toEqual([['searchKey', '六月'], ['pageindex', 1], ['kind', '1']]); // prettier-ignore
  await page.listTabChange(undefined, 1);
  expect([lastRequest().url, asked()]).toEqual([
    'http://erp/sysa/mobilephone/month.asp',
    [['pageindex', 1], ['kind', '1']], // prettier-ignore
  ]);
  expect(page.searchData.val).toBe('');
  await page.pullDown();
  expect(valueOf('searchKey')).toBe('');
  receive('onSearchkeyChange', { keywords: '七月' });
  const searched = [['searchKey', '七月'], ['pageindex', 1]]; // prettier-ignore
  await vi.waitFor(() => expect(asked()).toEqual(searched));
  posted.mockClear();
  receive('onRefreshMessage');
  await vi.waitFor(() => expect(asked()).toEqual(searched));
});

test('an order that is chosen while the list is being pulled down is the one that is marked', async () => {
  const rows = tableOf([money], texts('name'));
  const { page } = await open('MoneyBackList', rows, { sorts: { ...sorts, value: '升' } });
  const marks = () => page.sortData.sorts.map(({ selVal }) => selVal);
  expect(marks()).toEqual([0]);
  posted.mockResolvedValue(rows);
  await Promise.all([page.pullUp(), page.sortChange('降')]);
  expect(marks()).toEqual([1]);
  // A tab begins in the order that the report came with.
  await page.listTabChange(undefined, 1);
  expect(marks()).toEqual([0]);
});

test('in a list view, rows behind filtered ones are filtered, also after a new start', async () => {
  const rows = listOf([['六月', 0]], undefined, { page: { pageindex: 1, pagecount: 3 } });
  const { page } = await open('BankList', rows, { listview: listOf([]) });
  posted.mockResolvedValue(rows);
  page.sortData.condition = condition;
  await page.conditionChange({ kind: '1' });
  await page.pullUp();
  expect(page.SearchMode).toBe(0);
  await page.pullDown();
  expect(valueOf('__UrlAttributes')).toBe('[{"n":"SearchMode","v":"1","t":""}]');
});

test('what has moved the money of an account opens its page, or calls the script', async () => {
  const url = 'mobilephone/{@page}';
  const rows = ['a.asp', 'script:showAll', 'script:close', 'b.asp'].map((page, place) => ({
    page,
    go: place < 3 ? '_url' : '',
  }));
  const { page, effects } = await open(
    'BankAdd',
    tableOf(rows, texts('page'), { url, action: '{@go}' }, { text: '余额 5' }),
  );
  const showAll = vi.fn();
  const close = vi.spyOn(window, 'close');
  registerCommands({ showAll });
  Object.assign(currentWindow()!, { qvmodel: 'home', qvaction: '' });
  posted.mockResolvedValue({ header: {}, body: { model: 'bill' } });
  for (const card of page.list) await page.liClick(card);
  expect(effects()).toEqual([['page', 'http://erp/sysa/mobilephone/a.asp']]);
  expect([lastRequest().model, showAll.mock.calls, close.mock.calls]).toEqual(['home', [[]], []]);
  expect([page.isSearch, page.hasSortBar, page.list[0]!.headers]).toEqual([false, false, []]);

  // The line over the cards comes with the first ones.
  posted.mockResolvedValue(tableOf(rows, texts('page')));
  await page.pullDown();
  expect([page.source.text, page.list.length]).toEqual(['余额 5', 8]);
});

test('ticked receivables are confirmed each by itself, or as one payment', async () => {
  const rows = tableOf(
    [1, 2, 3].map((ord) => ({ name: `计划${ord}`, ord })),
    texts('name'),
  );
  const { page, effects } = await open('MoneyBackList', rows);
  listScript(receivables);
  const confirm = receivables.hooks!.shenhe!;
  window.showSelectGongxu!();
  expect(page.showListCheck).toBe(true);
  confirm('1');
  confirm('0');
  expect(effects()).toEqual([
    ['toast', '无可批量收款的数据'],
    ['toast', '无可合并收款的数据'],
  ]);

  posted.mockResolvedValue({ header: {}, body: { model: 'bill' } });
  const folder = 'http://erp/sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSure';
  for (const place of [2, 0]) page.checkClick(page.list[place]!);
  for (const [way, url] of [
    ['1', 'BatchAdd.ashx?paybackIds=1,3'],
    ['0', 'AddFirst.ashx?paybackIds=1,3&paybackmode=2'],
  ] as const) {
    confirm(way);
    await vi.waitFor(() => expect(effects()).toEqual([['page', folder + url]]));
    expect(posted.mock.lastCall).toEqual([folder + url, '{"session":"s1"}', undefined]);
  }

  window.selectAllData();
  expect(page.selectNum).toBe(3);
  posted.mockResolvedValue(rows);
  await page.pullDown();
  expect([page.list.length, page.selectNum, page.list.some(({ checked }) => checked)]).toEqual([6, 0, false]);
});
