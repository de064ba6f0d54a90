/*
 * Checks how a list page builds its state from a document and how it reacts to messages from other
 * pages. openList starts the page, receive calls the handler it registered for a message, and
 * posted shows what was asked of the server. Timers are faked because refreshes are gathered in a
 * setTimeout, so a test must advance them by 0 before it counts requests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listScript } from '@/cards/list-script';
import type { Tool } from '@/frame/tools';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { openList, pageOf, posted } from './fake-list';
import type { Report } from './report';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  // Has to come before the list opens, so that its timers are faked from the start.
  vi.useFakeTimers();
  posted.mockReset();
});
afterEach(() => {
  vi.useRealTimers();
  // These stay on window otherwise, and the next list to open would call a leftover dealButtons
  // from startPage.
  for (const hook of ['dealButtons', 'jumpUrl', 'search', 'msgDataJson']) {
    delete (window as unknown as Record<string, unknown>)[hook];
  }
});

// In val the ascending form comes first, and selVal is the index of the one in force: -Date1 is
// found as -date1, index 1, whatever its case. Among the labelled orders, 日期 has 2 for ascending
// and 1 for descending, so value 2 gives index 0; 金额 has only a descending form and is left out.
test.each<[string, Report, object]>([
  [
    'columns',
    { orderfields: '{"money1":"金额","date1":"日期","__defaultsortkey":"-Date1"}' },
    {
      sortVal: '-Date1',
      sorts: [
        { name: '金额', val: ['+money1', '-money1'], selVal: '' },
        { name: '日期', val: ['+date1', '-date1'], selVal: 1 },
      ],
    },
  ],
  [
    'labelled orders, numbers among them, of which one has no ascending form',
    {
      sorts: {
        id: 'px',
        value: 2,
        sortoptions: [
          { n: '按日期排序(降)', v: 1 },
          { n: '按日期排序(升)', v: 2 },
          { n: '按金额排序(降)', v: '3' },
        ],
      },
    },
    { sortVal: '2', sorts: [{ name: '日期', val: ['2', '1'], selVal: 0 }] },
  ],
  ['nothing', {}, { sortVal: '', sorts: [] }],
])('a report is sorted by %s', (_, report, sortData) => {
  expect(openList(pageOf(1), { report }).page.sortData).toMatchObject(sortData);
});

const tool = (dbname: string, more: Tool = {}): Tool => ({ dbname, title: dbname, url: dbname, ...more });

const fields = [{ dbname: 'state' }];
/** The fields of a filter come as a form, or in a report. */
const filters = [{ bill: { groups: [{ fields }] } }, { report: { adsearchs: fields } }];

test.each(filters)('the top bar has tools that lead somewhere; one brings the filter', async (body) => {
  // Only add stays in the bar: one tool is invisible, one has no address, and 高级检索 stands for the
  // filter.
  const tools = [
    tool('add'),
    tool('hidden', { visible: false }),
    tool('none', { url: '' }),
    { caption: '高级检索', url: 'a' },
  ];
  // Answers the first post, which has to be the one for the filter.
  posted.mockResolvedValueOnce({ header: {}, body } as PageDocument);
  const { page } = openList(pageOf(1), { report: { caption: '采购单', tools } });
  await vi.advanceTimersByTimeAsync(0);
  expect(page.topbar).toMatchObject({ topbarTitle: '采购单', tools: [{ dbname: 'add' }] });
  expect(posted.mock.calls[0]?.[0]).toBe('http://erp/sysn/view/list.ashx?__msgId=adsearch');
  expect(page.sortData.condition).toEqual(fields);
});

test('the list of construction tasks shows no tools, but has its filter', () => {
  // Both the address and the title must match for isLabor. The tools still go through dealTools,
  // which is how the filter gets noticed although the bar stays empty.
  const report = { caption: '施工任务', tools: [tool('add'), { caption: '高级检索', url: 'a' }] };
  const { page } = openList(pageOf(1), { report, url: 'http://erp/list.ashx?ConstructionStatus=2' });
  expect([page.topbar.tools, page.hasComplexSearch]).toEqual([[], true]);
});

// The columns are the tools given, those left in the top bar, and those in the separate bar, or
// false where that isn't shown. With invoices, the bar has three places: a tool after them is
// dropped, and a missing one leaves a place without a name.
test.each([
  ['nothing without a right', ['other'], [], false],
  ['the tool to add in the top bar', ['other', 'addbtn'], ['addbtn'], false],
  [
    'a bar of its own with the invoices',
    ['addbtn', 'a', 'b', 'invoicebtn', 'c'],
    ['addbtn'],
    ['a', 'b', 'invoicebtn'],
  ],
  ['a bar of its own for invoices alone', ['a', 'invoicebtn'], [], ['a', 'invoicebtn', undefined]],
])('the list of expense claims has %s', (_, names, top, bar) => {
  const url = 'http://erp/sysn/view/Expenses/Reimbursement/List.ashx';
  const { page } = openList(pageOf(1), { url, report: { tools: names.map((name) => tool(name)) } });
  expect(page.topbar.tools?.map(({ dbname }) => dbname)).toEqual(top);
  expect(page.isShowBxBtn && page.bxBtnTools.map(({ dbname }) => dbname)).toEqual(bar);
  // The middle place shows no title, though its tool came with one.
  if (page.isShowBxBtn) expect(page.bxBtnTools[1]?.title).toBe('');
});

/** Hands a window message to the page as its poll does. */
function receive(name: string, data?: unknown): void {
  const { __evmsgfunStruct: handlers } = app.MessagePoll;
  // Throws when the page hasn't registered the message, so a missing listener fails the test.
  handlers.find(({ msgid }) => msgid === name)!.fun(data as never);
}

test('the list refreshes once when a page has told of its save, and not for the sake of other windows', async () => {
  openList(pageOf(1));
  await vi.advanceTimersByTimeAsync(0);
  // Forgets the requests of the opening, so that the counts below are those of refreshes.
  posted.mockReset().mockResolvedValue(pageOf(1));
  // Three messages before the timer runs make one refresh; the one without a target counts for any
  // window.
  receive('onRefreshMessage', null);
  receive('SysRefreshOpenerPage', { recid: 'h_page', tabindex: 0 });
  receive('SysRefreshOpenerPage', null);
  await vi.advanceTimersByTimeAsync(0);
  expect(posted).toHaveBeenCalledTimes(1);
  // Names another window, so the count has to stay at 1.
  receive('SysRefreshOpenerPage', { recid: 'h_other', tabindex: 0 });
  await vi.advanceTimersByTimeAsync(0);
  expect(posted).toHaveBeenCalledTimes(1);
});

test('choices of products count what has been added', () => {
  const { page, effects } = openList(pageOf(1), { header: { numberbit: 2 } });
  page.bottomBtns = { proInfo: { nums: 0 }, btn: { caption: '选好了' } };
  // False means the product wasn't there yet: two additions take 0 to 1.00 and then 2.00, and the
  // duplicate only brings a toast.
  for (const isThere of [false, false, true]) receive('pdplanIsAdd', isThere);
  expect(page.bottomBtns.proInfo?.nums).toBe('2.00');
  expect(effects()).toEqual([
    ['toast', '加入盘点成功！'],
    ['toast', '加入盘点成功！'],
    ['toast', '不可重复添加！'],
  ]);

  // msgDataJson isn't set yet, so the caption must stay as it is.
  receive('refreshMoveListProducts', '[1]');
  expect(page.bottomBtns.btn?.caption).toBe('选好了');
  window.msgDataJson = '[{"totalNum":5,"buttonTxt":"选好了(5)"}]';
  // The message itself only goes to msgData; the count of 5 comes from msgDataJson.
  receive('refreshMoveListProducts', '[1,2]');
  expect([page.bottomBtns, window.msgData]).toEqual([
    { proInfo: { nums: 5 }, btn: { caption: '选好了(5)' } },
    '[1,2]',
  ]);
});

test('a private script may hide the search bar, or show the one for orders', () => {
  const { page } = openList(pageOf(1), { report: { searchs: [{}] } });
  const bars = () => [page.isSearch, page.isSort];
  expect(bars()).toEqual([true, false]);
  // Assigned from outside, so both fields must be writable and keep what the script gives them.
  Object.assign(page, { isSearch: false, isSort: true });
  expect(bars()).toEqual([false, true]);
});

test('the equipment server may only call the two functions that lists have for it', () => {
  const [jumpUrl, search] = [vi.fn(), vi.fn()];
  listScript({ hooks: { jumpUrl, search } });
  openList(pageOf(1));
  // Only the first two count, with either kind of quotes. The others have an argument that isn't a
  // literal, a function that isn't offered, two calls, or no text.
  for (const text of [
    'jumpUrl("a/b")',
    "search('E7')",
    'search(code)',
    'ui.close()',
    'jumpUrl("a");search("b")',
    null,
  ]) {
    receive('mes', text);
  }
  expect([jumpUrl.mock.calls, search.mock.calls]).toEqual([[['a/b']], [['E7']]]);
});

test('a newer document takes the place of the old one, for the buttons', async () => {
  const dealButtons = vi.fn();
  const { page } = openList(pageOf(1));
  await vi.advanceTimersByTimeAsync(0);
  // Set only after the start, so the call that startPage makes can't satisfy the check below.
  listScript({ hooks: { dealButtons } });
  const newer = { header: {}, body: { report: { title: 'new' } } };
  posted.mockResolvedValue(newer);
  receive('onRefreshAllMessage', null);
  await vi.advanceTimersByTimeAsync(0);
  expect(lastRequest()).toMatchObject({
    model: 'home',
    pairs: [
      ['ClientHostUrl', 'http://erp/sysa'],
      ['__RealDomJSON', ''],
    ],
  });
  // The window's document is replaced, but the page keeps showing its old report, which has no
  // title.
  expect([windowDocument()?.body, page.report.title]).toEqual([newer.body, undefined]);
  expect(dealButtons).toHaveBeenCalledWith(newer);
  receive('onRefreshAllMessage', null);
  // The opening, the first renewal and this one make three; renewDocument posts at once, without a
  // timer. It also needs the address it put on the newer document, since without one it would send
  // nothing.
  expect(posted).toHaveBeenCalledTimes(3);
});
