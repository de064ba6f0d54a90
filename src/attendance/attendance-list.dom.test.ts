import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import type { CardItem } from '@/cards/card';
import { listOf, openList, posted, receive, summary, titles } from '@/list/fake-list';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { openFakePage } from '@/shell/fake-page';
import { AttendanceList } from './attendance-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => posted.mockReset());

const mobileui = { linkurl: 'AddApply.ashx?ord={@ID}' };
const headers = [
  { dbname: 'Photos', title: '头像' },
  { dbname: 'Week', title: '星期' },
  { dbname: 'User', title: '申请人', mobileui },
  { dbname: 'Kind', title: '申请类型' },
  { dbname: 'Start', title: '开始日期', mobileui },
  { dbname: 'Status', title: '状态' },
  { dbname: 'Approve', title: '审批', mobileui: { linkurl: '/SYSN/approve.ashx?ord={@ID}' } },
  { dbname: 'ID' },
  { dbname: 'ApproveURL' },
];
const list = (rows: Cell[][]) =>
  listOf(rows, headers, { showmaps: [0, 1, 2, 3, 4, 5, 6], viewstate: 'first', page: { pagecount: 1 } });
const row = (id: number, right: string, status = '审批中|已退回') => [
  '',
  '星期四',
  '王若溪',
  '请假',
  '2026-12-24',
  status,
  '',
  id,
  right,
];

test('a card says who asks for what, and has a button for those who decide', async () => {
  const page = new AttendanceList();
  openList(list([row(5, '1'), row(6, '0', '不通过')]), { page });
  await flushPromises();
  const create = vi.fn();
  window.host!.webview.create = create;

  const [first, second] = page.list;
  expect(summary(first!)).toMatchObject({
    titles: ['王若溪提交的请假'],
    status: ['审批中 ing', '已退回 failed'],
    lines: { 开始日期: '2026-12-24 星期四' },
  });
  expect([first!.buttons.length, second!.buttons.length, summary(second!).status]).toEqual([
    1,
    0,
    ['不通过 noneed'],
  ]);
  page.liClick(first!);
  expect(create.mock.lastCall).toEqual([
    '../document/attendance_list_details.html',
    'h_',
    { zindex: 1 },
    expect.objectContaining({ url: 'http://erp/sysn/view/AddApply.ashx?ord=5', qvml: null }),
  ]);
  page.liClick(first!, { linkurl: 'Week.ashx' } as CardItem);
  expect(create.mock.lastCall![3]).toMatchObject({ url: 'http://erp/sysn/view/Week.ashx' });
  posted.mockResolvedValueOnce({});
  await page.toOtherPage(first!.buttons[0]!);
  expect(posted.mock.lastCall).toEqual([
    'http://erp/SYSN/approve.ashx?ord=5',
    expect.objectContaining({ model: 'report', session: 's1' }),
  ]);
});

const asked = () => ({
  text: valueOf('searchKey'),
  filter: JSON.parse(valueOf('__SearchDatas') as string),
  mode: JSON.parse(valueOf('__UrlAttributes') as string)[0].v,
});

test('a keyword and a filter narrow the list together, until the search bar is cleared', async () => {
  const page = new AttendanceList();
  const report = { adsearchs: [{ dbname: 'Kind', uitype: 'textbox' }] };
  openList(list([]), { page, report });
  posted.mockImplementation(async () => list([row(1, '1')]));
  await flushPromises();
  receive('onSearchkeyChange', { keywords: '王' });
  expect(asked()).toEqual({ text: '王', filter: [{ n: 'Title', v: '王', t: 'none' }], mode: '0' });
  void page.conditionChange({ Kind: '1' });
  expect(asked()).toEqual({ text: '王', filter: [{ n: 'Kind', v: '1' }], mode: '1' });
  receive('onSearchkeyChange', { keywords: '李' });
  expect(asked()).toMatchObject({ text: '李', filter: [{ n: 'Kind' }], mode: '1' });
  void page.clearFilter();
  expect(asked()).toMatchObject({ text: '李', filter: [{ n: 'Title', v: '李' }], mode: '0' });
  void page.search('');
  expect(asked()).toEqual({ text: '', filter: [{ n: 'Title', v: '', t: 'none' }], mode: '0' });
});

test('where the rows are no list view, a filter goes along as values of its own', () => {
  const page = new AttendanceList();
  openList(undefined, { page, report: { listview: undefined } });
  void page.conditionChange({ Kind: '1' });
  expect(valueOf('Kind')).toBe('1');
});

test('the document of a tab says how its rows are asked for; without it there are none', async () => {
  const page = new AttendanceList();
  const sstabs = [
    { title: '待审批', url: 'a.ashx' },
    { title: '已审批', url: 'b.ashx' },
  ];
  openList(list([row(1, '1')]), { page, report: { listview: list([]), sstabs } });
  await flushPromises();

  posted.mockRejectedValueOnce('no');
  await page.listTabChange(undefined, 1);
  expect([page.groupIndex, page.loadState]).toEqual([1, 'failed']);
  const report = { listview: { ...list([]), viewstate: 'second' } };
  posted.mockResolvedValueOnce({ header: {}, body: { report } } as unknown as PageDocument);
  posted.mockResolvedValueOnce(list([row(2, '0')]));
  await page.openTab();
  expect(lastRequest().url).toBe('http://erp/sysn/view/b.ashx');
  expect(valueOf('__ViewState')).toBe('second');
  expect(valueOf('__HeadersConfig')).toBe(JSON.stringify(headers));
  expect(titles(page)).toEqual(['王若溪提交的请假']);

  posted.mockResolvedValueOnce({ header: {}, body: { report: {} } } as unknown as PageDocument);
  posted.mockResolvedValueOnce(list([]));
  await page.listTabChange(undefined, 0);
  expect(valueOf('__ViewState')).toBe('first');
});

test('a private script finds the page, and may change it before it begins', async () => {
  const qvml = { header: {}, body: { report: { listview: list([]) } } } as unknown as PageDocument;
  openFakePage({ qvml });
  await import('./pages/view/attendance-list');
  const page = window.newApp as AttendanceList;
  page.pageReady = vi.fn();
  document.dispatchEvent(new Event('plusready'));
  await vi.waitFor(() => expect(page.pageReady).toHaveBeenCalledWith(qvml));
});
