import { beforeEach, expect, test, vi } from 'vitest';
import { flushPromises } from '@vue/test-utils';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { type FakeList, listOf, openList, pageOf, posted, receive, titles } from './fake-list';
import type { FilterRecord } from './filter-records';
import { filterByStatus } from './list-search';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());

const options = [{ n: '草稿', v: 0 }, { n: '已入库', v: 5 }]; // prettier-ignore
const adsearchs: FilterRecord[] = [
  { dbname: 'states', title: '状态', uitype: 'checkboxs', source: { options } },
  { dbname: 'day', title: '日期', uitype: 'rangefield', drformat: 'range' },
  { dbname: 'kind', title: '分类', uitype: 'selectbox', defvalue: '2' },
  { dbname: 'buyer', title: '人员', uitype: 'linkbox', names: { 7: '孙海川' } },
];

async function open(report = {}, rows: Parameters<typeof openList>[0] = pageOf(1)): Promise<FakeList> {
  const list = openList(rows, { report: { searchs: [{ dbname: 'key' }], adsearchs, ...report } });
  await flushPromises();
  posted.mockReset().mockImplementation(async () => pageOf(1));
  return list;
}

const asked = () => JSON.parse(valueOf('__SearchDatas') as string) as unknown;
const keyword = (v: string) => [{ n: 'key', v, t: 'none' }];
const filter = [
  { n: 'states', v: '0,5' },
  { n: 'day', t: 'range', v: '2026-01-01,' },
  { n: 'kind', v: '2' },
  { n: 'buyer', v: '7' },
];
const map = { states: '0,5', day_0: '2026-01-01', day_1: '', kind: '', buyer: '7' };

test('a filter takes the place of the keyword, on further pages too, and a keyword that of the filter', async () => {
  const { page } = await open();
  receive(page.searchEventName, { keywords: '轴承', isScan: false });
  expect([asked(), page.searchData.val]).toEqual([keyword('轴承'), '轴承']);
  await page.conditionChange(map);
  expect([asked(), valueOf('searchKey'), page.searchData.val, page.getSearchKey()]).toEqual([
    filter,
    '',
    '',
    '',
  ]);
  expect(valueOf('__UrlAttributes')).toContain('"v":"1"');
  await page.pullDown();
  expect([asked(), valueOf('searchKey')]).toEqual([filter, '']);
  await page.search('阀门');
  expect([asked(), page.sortData.conditionVal0, page.SearchMode]).toEqual([keyword('阀门'), '', 0]);
  await page.search('');
  expect(asked()).toEqual(keyword(''));
});

test('what the list is filtered by can be read, and taken away', async () => {
  const { page } = await open();
  await page.conditionChange(map);
  expect(page.filterNotes.map(({ title, text }) => `${title} ${text}`)).toEqual([
    '状态 草稿、已入库',
    '日期 ≥ 2026-01-01',
    '分类 2',
    '人员 孙海川',
  ]);
  await page.clearFilter();
  expect([page.filterNotes, asked()]).toEqual([[], keyword('')]);
});

test('an older list gets the filter as it was set', async () => {
  const answer = { header: {}, body: {} };
  const { page } = await open({ listview: undefined }, answer);
  posted.mockResolvedValue(answer);
  await page.conditionChange(map);
  expect(page.sortData.conditionVal).toEqual(map);
  expect(page.filterNotes.map(({ text }) => text)).toEqual(['草稿、已入库', '≥ 2026-01-01', '2', '孙海川']);
});

test('a code is searched for as one until the list is pulled down', async () => {
  const { page, effects } = await open();
  receive(page.searchEventName, { keywords: 'C1', isScan: true });
  expect([effects(), posted.mock.calls.length]).toEqual([[['message', 'scanSearch', 'C1']], 0]);
  receive('scanSearch', 'C1');
  expect([valueOf('txmCode'), page.searchData.val]).toEqual(['C1', '']);
  await page.pullUp();
  expect(lastRequest().values).not.toHaveProperty('txmCode');
});

test('when the rows of chosen statuses do not come, those of others do not pass for them', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page } = await open();
  page.productStatus = [{ n: '在产', v: 1, select: true }];
  posted.mockRejectedValueOnce(new Error('no connection'));
  await filterByStatus(page);
  expect(page.loadState).toBe('failed');
});

test('rows of an earlier query never pass for those of a new one', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page } = await open({ orderfields: '{"date1":"日期"}' });
  let answer!: (rows: unknown) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const first = page.sortChange('+date1');
  posted.mockRejectedValueOnce(new Error('no connection'));
  await page.sortChange('-date1');
  answer(listOf([['late', 9]]));
  await first;
  expect([titles(page), page.loadState]).toEqual([['row 1', 'row 2'], 'failed']);
  await page.pullUp();
  expect([valueOf('__SortKey'), page.loadState]).toEqual(['-date1', 'there']);
});
