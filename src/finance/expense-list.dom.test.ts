import { beforeEach, expect, test, vi } from 'vitest';
import type { LayoutField, RowTable } from '@/cards/card';
import { listOf, openList, posted, receive, summary, titles } from '@/list/fake-list';
import { lastRequest, readEnvelope, valueOf } from '@/shell/fake-post';
import type { Cell, PageDocument, Paging } from '@/shell/page-document';
import type { Report } from '@/list/report';
import { ExpenseList } from './expense-list';
import { OlderList } from './older-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const paged = (pageindex: number): Paging => ({ pageindex, pagecount: 3, pagesize: 1, recordcount: 3 });

/** A source table of one row: the cells by the names of their columns. */
function tableOf(row: Record<string, Cell>, fields: LayoutField[], more: Partial<RowTable> = {}) {
  const layout = { url: 'detail.asp?ord={@ord}', action: '{@power}', fields };
  const table = {
    cols: Object.keys(row).map((id) => ({ id })),
    rows: [Object.values(row)],
    layout,
    page: paged(1),
    ...more,
  };
  return { header: {}, body: { source: { table } } } as unknown as PageDocument;
}

const numbered = (number: number) =>
  tableOf({ title: `row ${number}`, ord: number }, [{ text: '{@title}' }], { page: paged(number) });

const sorts = {
  id: '_rpt_sort',
  value: 'd1',
  sortoptions: [
    { n: '按日期排序(升)', v: 'd0' },
    { n: '按日期排序(降)', v: 'd1' },
  ],
};
const tab = (name: string) => ({ caption: name, url: `mobilephone/${name}.asp` });
const older = { listview: undefined, sstabs: undefined, group: [tab('a'), tab('b'), tab('c')] };

/** What the last request asked for, without what goes with all of them. */
const asked = () => lastRequest().pairs.filter(([name]) => name !== 'ClientHostUrl');

/** The same for the conditions of a list view. */
const searched = () => JSON.parse(String(valueOf('__SearchDatas'))) as unknown;

const answers = (number: number) => posted.mockResolvedValueOnce(numbered(number));

async function openExpenses(
  answer: unknown = numbered(1),
  report: Report = { ...older, sorts },
  url?: string,
) {
  const opened = openList(Promise.resolve(answer), { page: new ExpenseList(), report, url });
  await vi.waitFor(() => expect(opened.page.loadState).toBe('there'));
  return opened;
}

test('further expenses are asked for like the first ones, whatever was chosen since', async () => {
  const { page } = await openExpenses();
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/sysa/mobilephone/a.asp',
    model: 'report',
    cmdkey: 'refresh',
  });
  expect(asked()).toEqual([['pageindex', 1]]);

  // The first request had neither order nor keyword.
  answers(2);
  await page.pullDown();
  expect(asked()).toEqual([['_rpt_sort', 'd1'], ['searchKey', ''], ['pageindex', 2]]); // prettier-ignore
  expect(titles(page)).toEqual(['row 1', 'row 2']);

  answers(1);
  await page.sortChange('d0');
  answers(1);
  receive('onSearchkeyChange', { keywords: '走访' });
  await vi.waitFor(() => expect(valueOf('searchKey')).toBe('走访'));
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  answers(2);
  await page.pullDown();
  expect(asked()).toEqual([['_rpt_sort', 'd0'], ['searchKey', '走访'], ['pageindex', 2]]); // prettier-ignore

  // A failure skips nothing.
  posted.mockRejectedValueOnce(new Error('lost'));
  await page.pullDown();
  answers(3);
  await page.pullDown();
  expect(valueOf('pageindex')).toBe(3);

  // A change elsewhere ends no search.
  answers(1);
  receive('onRefreshMessage');
  await vi.waitFor(() => expect(valueOf('pageindex')).toBe(1));
  expect(asked()).toEqual([['_rpt_sort', 'd0'], ['searchKey', '走访'], ['pageindex', 1]]); // prettier-ignore
});

test('an order that was chosen stays when the list is filtered', async () => {
  const { page } = await openExpenses();
  posted.mockResolvedValue(numbered(1));
  await page.sortChange('d0');
  await page.conditionChange({ state: '待审批' });
  expect(asked()).toEqual([['_rpt_sort', 'd0'], ['state', '待审批'], ['pageindex', 1]]); // prettier-ignore
  await page.pullDown();
  expect([valueOf('_rpt_sort'), valueOf('pageindex')]).toEqual(['d0', 2]);
});

test('a filter goes beside a keyword, and stays on all tabs; each kind of tab has its keyword', async () => {
  const { page } = await openExpenses();
  posted.mockResolvedValue(numbered(1));
  page.sortData.condition = [{ dbname: 'state', uitype: 'textbox' }];
  await page.search('走访');
  await page.conditionChange({ state: '待审批' });
  expect(asked()).toEqual([['state', '待审批'], ['pageindex', 1]]); // prettier-ignore
  expect(page.searchData.val).toBe('');

  await page.search('六月');
  const both = [['_rpt_sort', 'd1'], ['searchKey', '六月'], ['state', '待审批'], ['pageindex', 1]]; // prettier-ignore
  expect(asked()).toEqual(both);

  await page.listTabChange(undefined, 1);
  expect(valueOf('state')).toBe('待审批');
  expect([page.searchData.val, lastRequest().url]).toEqual(['', 'http://erp/sysa/mobilephone/b.asp']);
  await page.search('七月');
  await page.listTabChange(undefined, 2);
  expect(page.searchData.val).toBe('七月');
  await page.listTabChange(undefined, 0);
  expect(asked()).toEqual(both);
});

test('an expense shows what users call its columns, and opens where they may', async () => {
  const row = { name: '走访', who: '陶晓岚', third: '杭州', ord: 5, power: '_none', date1: '2024-05-06', spname: '', state: '审批通过|审批中|不合格|新', code: '￥', money1: 12, photo: '/sysa/a.png', go: '_url', phone: '138' }; // prettier-ignore
  const { page, effects } = await openExpenses(
    tableOf(row, [
      { text: '{@photo}', caption: '头像' },
      { text: '审批', url: 'approve.asp?ord={@ord}', action: '{@go}' },
      { text: '{@name}' },
      { text: '{@who}' },
      { text: '{@third}' },
      { text: '链接', type: 'link' },
      { text: '{@state}', caption: '状态' },
      { text: '{@date1}', caption: '日期' },
      { text: '{@spname}' },
      { text: '{@phone}', caption: '电话' },
    ]),
  );
  const [card] = page.list;
  expect(summary(card!)).toEqual({
    titles: ['走访', '陶晓岚'],
    status: ['审批通过 success', '审批中 ing', '不合格 failed', '新 '],
    lines: { undefined: '杭州', 计划日期: '2024-05-06', 电话: '138' },
    buttons: [['审批', 'approve.asp?ord=5']],
    url: 'detail.asp?ord=5',
  });
  expect(card!.avatar[0]!.text).toBe('http://erp/sysa/a.png');

  await page.liClick(card!);
  expect(effects()).toEqual([['toast', '无详情查看权限']]);
  card!.sourceData.hasPower = '0';
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  await page.liClick(card!);
  expect(effects()).toEqual([['page', expect.stringContaining('detail.asp?ord=5')]]);
});

test('expenses in a list view: the filter is posted as text, and a keyword by itself', async () => {
  const rows = listOf(
    [['六月', '陶晓岚', '待审批', 0]],
    [
      { dbname: 'a', title: '主题' },
      { dbname: 'b', title: '申请人员' },
      { dbname: 'c', title: '审批状态' },
      { dbname: 'd', title: '张数' },
    ],
  );
  const { page } = await openExpenses(rows, { sstabs: [{ title: '全部', url: 'List.ashx' }] });
  expect(summary(page.list[0]!)).toMatchObject({
    titles: ['六月', '陶晓岚'],
    status: ['待审批 ing'],
    lines: { 张数: '0' },
  });
  expect(searched()).toEqual([{ n: 'Title', v: '', t: 'none' }]);

  posted.mockResolvedValue(rows);
  page.sortData.condition = [{ dbname: 'date', uitype: 'rangefield', drformat: 'range' }];
  await page.conditionChange({ date_0: '2024-05-06' });
  expect(searched()).toEqual([{ n: 'date', v: '2024-05-06,', t: 'range' }]);
  expect(JSON.parse(String(valueOf('__UrlAttributes')))).toEqual([{ n: 'SearchMode', v: '1', t: '' }]);
});

test('expenses to choose from are asked for by their own address', async () => {
  const url = 'http://erp/sysn/List.ashx?cbName=a';
  await openExpenses(listOf([['六月', 1]]), { sstabs: [] }, url);
  expect(lastRequest().url).toBe(url);
});

test('the oldest reports go back at their top, and on at their end, by the keyword or the filter', async () => {
  const fields = [{ dbname: 'title', uitype: 'textbox' }];
  posted.mockImplementation((url, envelope) => {
    if (url.includes('adsearch')) return Promise.resolve({ body: { bill: { groups: [{ fields }] } } });
    const [[, page]] = readEnvelope(envelope).pairs as [[string, unknown]];
    return Promise.resolve(numbered(Number(page) || 1));
  });
  const tools = [{ url: 'add.asp' }, { url: 'other.asp' }];
  const report = { ...older, sorts: { ...sorts, sortoptions: [...sorts.sortoptions, sorts.sortoptions[0]!] }, tools }; // prettier-ignore
  const { page } = openList(Promise.resolve(numbered(1)), { page: new OlderList(), report });
  expect(asked()).toEqual([['pageindex', '']]);
  await vi.waitFor(() => expect(page.sortData.condition).toEqual(fields));
  expect(page.topbar.tools).toMatchObject([{ ico: 'add', url: 'http://erp/sysa/add.asp' }]);
  expect(page.sortData.sorts).toEqual([{ name: '日期', val: ['d0', 'd1'], selVal: '' }]);

  await page.search('走访');
  await page.pullDown();
  await page.pullDown();
  expect(asked()).toEqual([['pageindex', 3], ['searchKey', '走访']]); // prettier-ignore
  expect(titles(page)).toEqual(['row 1', 'row 2', 'row 3']);
  await page.pullUp();
  expect(titles(page)).toEqual(['row 2']);

  await page.conditionChange({ A: '1', B: '2' });
  expect(asked()).toEqual([['pageindex', 1], ['A', '1'], ['B', '2']]); // prettier-ignore
  const mark = () => page.sortData.sorts[0]!.selVal;
  await page.sortChange('d0');
  expect([asked().slice(0, 2), mark()]).toEqual([[['pageindex', 1], ['_rpt_sort', 'd0']], 0]); // prettier-ignore
  await page.pullDown();
  expect(asked()).toEqual([['pageindex', 2], ['A', '1'], ['B', '2']]); // prettier-ignore
  // The rows have lost their order, and the bar says so.
  await page.pullUp();
  expect([asked(), mark()]).toEqual([[['pageindex', 1], ['A', '1'], ['B', '2']], '']); // prettier-ignore
});

test('a record of the oldest reports opens by way of its overview', async () => {
  const row = { title: '用车', date1: '2024-01-01', date2: '2024-01-31', mobile2: '138', ord: 5 };
  const table = tableOf(row, [
    { text: '{@title}', caption: '主题' },
    { text: '{@date1} {@date2}' },
    { text: '{@mobile2}', caption: '手机' },
  ]);
  const { page, effects } = openList(Promise.resolve(table), { page: new OlderList(), report: older });
  posted.mockResolvedValueOnce(undefined);
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  expect(summary(page.list[0]!)).toMatchObject({
    titles: ['用车'],
    lines: { 使用日期: '2024-01-01 2024-01-31 ', 手机: '138 ' },
  });

  posted
    .mockResolvedValueOnce({ body: { bill: { groups: [{}, { bar: { url: 'bill.asp?ord=5' } }] } } })
    .mockResolvedValueOnce({ header: {}, body: { model: 'bill' } });
  await page.liClick(page.list[0]!);
  expect(effects()).toEqual([['page', 'http://erp/sysa/bill.asp?ord=5']]);
  expect(posted.mock.calls.at(-2)![0]).toBe('http://erp/sysa/detail.asp?ord=5');
  posted.mockResolvedValueOnce({ body: {} });
  await page.liClick(page.list[0]!);
  expect(effects()).toEqual([['toast', '访问不太顺畅，请稍后再试']]);
});
