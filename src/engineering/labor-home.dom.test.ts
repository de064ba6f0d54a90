import { flushPromises } from '@vue/test-utils';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listOf, openList, posted, receive } from '@/list/fake-list';
import type { Report } from '@/list/report';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { LaborHome } from './labor-home';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let now = Date.now();
beforeEach(() => {
  posted.mockReset();
  vi.useFakeTimers({ now: (now += 100_000) });
});
afterEach(() => void vi.useRealTimers());

const root = 'http://erp/sysn/view';
const sstabs = [{ title: '任务', url: 'tasks/List.ashx' }, { title: '汇报', url: 'reports/List.ashx' }]; // prettier-ignore
const labels = (n: string): Report => ({
  searchs: [
    { dbname: 'key' },
    { dbname: 'ConstructionStatus', source: { options: [{ n: '未开始', v: 1 }, { n, v: '2' }] } }, // prettier-ignore
  ],
});
const columns = [{ dbname: 'title', title: '主题', mobileui: { linkurl: 'Details.ashx?ord={@ord}' } }, { dbname: 'ord' }]; // prettier-ignore
const rows = (recordcount: number) => listOf([['a', 7]], columns, { page: { recordcount, pagecount: 1 } });

const documentOf = (report: Report) => ({
  header: {},
  body: { report: { listview: listOf([]), ...report } },
});

/** How many tasks there are. */
let found: number;
beforeEach(() => void (found = 1));

/** The server has the document of each tab, and rows for both. */
async function open(label = '进行中(1)') {
  const report = { sstabs, ...labels(label) };
  const list = openList(rows(1), { page: new LaborHome(), url: `${root}/Home.ashx`, report });
  posted.mockImplementation(async (url, envelope) => {
    if (String(envelope).includes('ReportCallBack')) return rows(found);
    return documentOf(url.includes('tasks') ? labels('进行中(1)') : {});
  });
  await flushPromises();
  return list;
}

const asked = () => JSON.parse(valueOf('__SearchDatas') as string) as unknown;
const status = (v: number) => ({ n: 'ConstructionStatus', t: 'selectvalue', v });
const keyword = (v: string) => ({ n: 'key', v, t: 'none' });

test('tasks are asked for by their status, also when they are searched or filtered', async () => {
  const { page } = await open();
  expect(asked()).toEqual([keyword(''), status(2)]);
  receive(page.searchEventName, { keywords: '桥架' });
  page.labelValue = 0;
  await flushPromises();
  expect(asked()).toEqual([keyword('桥架'), status(0)]);

  page.sortData.condition = [{ dbname: 'person', title: '人员' }];
  await page.conditionChange({ person: '李' });
  page.labelValue = 3;
  await flushPromises();
  expect(asked()).toEqual([{ n: 'person', v: '李' }, status(3)]);
  expect(valueOf('__UrlAttributes')).toContain('"v":"1"');
});

test('the second tab lies in a folder of its own, with its rows and what they open', async () => {
  const { page } = await open();
  await page.listTabChange(undefined, 1);
  await flushPromises();
  expect([lastRequest().url, asked()]).toEqual([
    `${root}/reports/List.ashx`,
    [{ ...keyword(''), n: 'searchKey' }],
  ]);
  expect(page.tabs).toHaveLength(2);
  await page.liClick(page.list[0]!);
  expect(lastRequest().url).toBe(`${root}/reports/Details.ashx?ord=7`);
  await page.listTabChange(undefined, 0);
  await flushPromises();
  expect(lastRequest().url).toBe(`${root}/tasks/List.ashx`);
});

const documentsAsked = () =>
  posted.mock.calls.filter(([url, envelope]) => url.includes('/tasks/') && !String(envelope).includes('__msgid')).length; // prettier-ignore

test('labels that count other tasks than the list has come anew, once in a while', async () => {
  const { page } = await open('进行中(3)');
  expect([documentsAsked(), page.labelList[1]]).toEqual([1, { n: '进行中(1)', v: 2 }]);
  found = 5;
  await page.pullUp();
  expect(documentsAsked()).toBe(1);
  await vi.advanceTimersByTimeAsync(2000);
  await page.search('a');
  expect(documentsAsked()).toBe(1);
  await page.search('');
  expect(documentsAsked()).toBe(2);

  const [key] = labels('').searchs!;
  page.pageReady(documentOf({ searchs: [key!, { dbname: 'ConstructionStatus', source: { options: null } } as never] }) as never); // prettier-ignore
  expect(page.labelList).toHaveLength(2);
});

test('a report that was handed in elsewhere renews the tab and the counts', async () => {
  localStorage.setItem('refresh', 'true');
  const { page } = await open();
  // Pages hear of nothing that stands there already.
  expect(localStorage.getItem('refresh')).toBeNull();
  const getData = vi.spyOn(page.myLabor, 'getData');
  window.dispatchEvent(new StorageEvent('storage', { key: 'other', newValue: 'true' }));
  window.dispatchEvent(new StorageEvent('storage', { key: 'refresh', newValue: 'true' }));
  await flushPromises();
  expect(documentsAsked()).toBeGreaterThan(0);
  expect([getData.mock.calls.length, localStorage.getItem('refresh')]).toEqual([1, 'false']);
  receive('onRefreshAllMessage', null);
  expect(lastRequest()).toMatchObject({ url: `${root}/Home.ashx`, model: 'bill' });
});

test('a status that means nothing has no colour', () => {
  const { testStatus } = new LaborHome();
  const words = ['通过', '未通过', '进行中', '延期', '已响应', '新问题', '终止', ''];
  expect(words.map(testStatus)).toEqual(['success', 'failed', 'ing', 'failed', 'success', '', '', '']);
});

test('in a table of the older interface, an empty number is a 0, and a caption names a column alone', async () => {
  const table = {
    cols: [{ id: 'hours', dbtype: 'number' }, { id: 'note' }],
    layout: {
      fields: [
        { caption: '工时', text: '{@hours}' },
        { caption: '备注', text: '{@note}{@gone}' },
        { caption: '{@note}', text: '夜班' },
        { caption: '{@note}时', text: '电工' },
      ],
    },
    rows: [['', '班次']],
  };
  const { page } = openList({ header: {}, body: { source: { table } } } as never, {
    page: new LaborHome(),
    report: { listview: undefined },
  });
  await flushPromises();
  const [card] = page.list;
  expect(card!.fields.map(({ caption, text }) => [caption, text])).toEqual([
    ['工时', '0'],
    ['备注', '班次'],
    ['班次', '夜班'],
  ]);
  expect(card!.headers.map(({ text }) => text)).toEqual(['电工']);
});
