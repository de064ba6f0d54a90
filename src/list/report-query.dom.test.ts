import { beforeEach, expect, test, vi } from 'vitest';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { listOf, openList, pageOf, posted } from './fake-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());

const report = {
  searchs: [{ dbname: 'key' }],
  orderfields: '{"date1":"日期","money1":"金额","__defaultsortkey":"-date1"}',
  listview: listOf([], [{ dbname: 'title', mobileui: { linkurl: '../../a.ashx' } }], {
    viewstate: 'v1',
    page: { pageindex: 1, pagesize: 20 },
  }),
};

test('asks for rows with everything that the server goes by, in its order', async () => {
  const { page } = openList(pageOf(1), { report });
  expect(lastRequest()).toEqual({
    url: 'http://erp/sysn/view/list.ashx',
    session: 's1',
    options: { loadingAnim: 0, unguarded: true },
    pairs: [
      ['ClientHostUrl', 'http://erp/'],
      ['__SortKey', '-date1'],
      ['searchKey', ''],
      ['__msgid', 'ReportCallBack'],
      ['__Command', ''],
      ['__ViewState', 'v1'],
      ['__ListViewPageInfo', '{"pageindex":1,"pagesize":20}'],
      ['__HeadersConfig', '[{"dbname":"title","mobileui":{"linkurl":"{zr.01}{zr.01}a.ashx"}}]'],
      ['__SearchDatas', '[{"n":"key","v":"","t":"none"}]'],
      ['__UrlAttributes', '[{"n":"SearchMode","v":"0","t":""}]'],
    ],
    values: expect.anything(),
  });

  await vi.waitUntil(() => page.list.length);
  page.setSearchKey('轴承');
  page.listview.extinfos = { form: 'f' };
  posted.mockResolvedValueOnce(pageOf(2));
  await page.pullDown();
  expect(['searchKey', '__SearchDatas', '__ListViewPageInfo', 'extinfos'].map(valueOf)).toEqual([
    '轴承',
    '[{"n":"key","v":"轴承","t":"none"}]',
    '{"pageindex":2,"pagecount":3,"pagesize":2,"recordcount":6}',
    '{"form":"f"}',
  ]);
});

const status = (v: string) => ({ n: 'ConstructionStatus', t: 'selectvalue', v });
const conditions = () => JSON.parse(valueOf('__SearchDatas') as string) as unknown;

test('a filter takes the place of the keyword, and the address of the page adds its conditions', async () => {
  const url = 'http://erp/sysn/view/list.ashx?ConstructionStatus=3&a=1&ConstructionStatus=4';
  const { page } = openList(pageOf(1), { report: { ...report, searchs: undefined }, url });
  expect(conditions()).toEqual([{ n: 'searchKey', v: '', t: 'none' }, status('3'), status('4')]);

  page.sortData.conditionVal = '[{"n":"state","t":"","v":"1"}]';
  page.SearchMode = 1;
  posted.mockResolvedValueOnce(pageOf(1));
  await page.getListData({});
  expect(conditions()).toEqual([{ n: 'state', t: '', v: '1' }, status('3'), status('4')]);
  expect(valueOf('__UrlAttributes')).toBe('[{"n":"SearchMode","v":"1","t":""}]');
});

test('a list to choose from says for what it is there, and carries the values of its opener', () => {
  openList(pageOf(1), {
    url: 'http://erp/sysn/view/list.ashx?cbName=link1&tab=%2C+1=&all',
    querystring: { dbname: 'gys&1' },
    report: { title: '选择盘点产品' },
    more: { upPageParams: { ck: 5, title: 'no', __uilayout: 'no' }, NotExis: '7' },
  });
  const { url, pairs } = lastRequest();
  expect(url).toBe(
    'http://erp/sysn/view/list.ashx?cbName=link1&tab=%2C+1=&all' +
      '&__fielddbname=gys%261&__webviewid=h_page&__displayuitype=urlpage',
  );
  expect(pairs.slice(-3)).toEqual([
    [
      '__UrlAttributes',
      '[{"n":"cbName","v":"link1","t":""},{"n":"tab","v":"%2C+1=","t":""},{"n":"all","t":""}]',
    ],
    ['ck', 5],
    ['NotExis', '7'],
  ]);
});

test.each([
  ['of the current tab', { sstabs: [{ url: 'a.ashx' }, { url: 'b.ashx' }] }, 'http://erp/sysn/view/b.ashx'],
  [
    'of a group, from the host',
    { group: [{}, { url: 'mobilephone/b.asp' }] },
    'http://erp/sysa/mobilephone/b.asp',
  ],
  [
    'of the other tabs, where a group has none',
    { group: [], sstabs: [{}, { url: 'b.ashx' }] },
    'http://erp/sysn/view/b.ashx',
  ],
  ['of the page, where there are no tabs', { sstabs: undefined }, 'http://erp/sysn/view/list.ashx?a=1&tab=1'],
])('the address is that %s', (_, tabs, url) => {
  openList(pageOf(1), { url: 'http://erp/sysn/view/list.ashx?a=1&tab=1', report: tabs });
  expect(lastRequest().url).toBe(url);
});

test('an older list is asked for by the number of its page, with the filter as values of their own', async () => {
  const url = 'http://erp/sysa/mobilephone/list.asp';
  const { page } = openList(undefined, { url, header: { version: '' }, report: { listview: undefined } });
  expect(lastRequest()).toMatchObject({ url, model: 'report', action: 'init', cmdkey: 'refresh' });
  page.sortData.conditionVal = { area: '3', day_0: '2026-01-01' };
  page.idProductClass = '12';
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  await page.getListData({}, 0);
  expect(lastRequest()).toMatchObject({
    url: `${url}?idProductClass=12`,
    pairs: [
      ['ClientHostUrl', 'http://erp/'],
      ['pageindex', 1],
      ['area', '3'],
      ['day_0', '2026-01-01'],
      ['quickcpfl', '12'],
    ],
  });
});
