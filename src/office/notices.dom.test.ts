import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { openList, posted, receive } from '@/list/fake-list';
import { chooseSort } from '@/list/sort-bar';
import { openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest } from '@/shell/fake-post';
import type { BillRecord, PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { NoticeDetail } from './notice-detail';
import { NoticeList } from './notice-list';
import NoticeCard from './NoticeCard.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const board = 'http://erp/sysa/mobilephone/officemanage/notice/list.asp';
const tool = (caption: string) => ({ caption, url: 'add.asp' });

/** A page of the board. Each notice is known by its number, and by how many have read it. */
const notices = (pageindex: number, ...read: number[]) => ({
  header: {},
  body: {
    source: {
      table: {
        cols: ['ord', 'RNum', 'sortname', 'urlDelete'].map((id) => ({ id })),
        rows: read.map((count, place) => [pageindex * 10 + place, String(count), '人事任免通告书', 'x']),
        layout: { url: 'content.asp?ord={@ord}' },
        page: { pageindex, pagecount: 3, pagesize: 2, recordcount: 6 },
      },
    },
  },
});

async function openBoard(tools = [tool('添加'), tool('查询'), tool('更多')]) {
  const sortoptions = ['按时间排序(升)', '按时间排序(降)', '按阅读排序(升)'].map((n, v) => ({ n, v }));
  const report = {
    listview: undefined,
    sstabs: undefined,
    caption: '公告',
    tools,
    sorts: { sortoptions },
    group: [{ url: 'filter.asp?a=1&' }],
  };
  posted.mockResolvedValue(notices(1, 0, 3));
  const opened = openList(Promise.resolve(notices(1, 0, 3)), { page: new NoticeList(), report, url: board });
  info.hosturl = 'http://erp/sysa';
  await vi.waitFor(() => expect(opened.page.loadState).toBe('there'));
  return opened;
}

const ords = ({ shown }: NoticeList) => shown.map(({ sourceData }) => sourceData.row[0]);
const asked = () => lastRequest().pairs;

test('the board shows what its report says, and unread notices under a tab', async () => {
  const { page } = await openBoard();
  expect(page.topbar.tools?.map(({ caption }) => caption)).toEqual(['添加']);
  expect(page.sortData.sorts.map(({ name, val }) => [name, ...val])).toEqual([
    ['时间', '0', '1'],
    ['阅读', '2', undefined],
  ]);
  // The filter is asked for with nothing but the session.
  expect(posted.mock.lastCall!.slice(0, 2)).toEqual([
    'http://erp/sysa/filter.asp?a=1&__msgId=adsearch',
    '{"session":"s1"}',
  ]);
  expect(ords(page)).toEqual([10, 11]);
  page.switchType(1);
  expect(ords(page)).toEqual([10]);
  expect((await openBoard([tool('添加')])).page.topbar.tools).toEqual([]);
});

test('a keyword and a filter go with their own request alone, and further pages are added', async () => {
  const { page } = await openBoard();
  receive('onSearchkeyChange', { keywords: '盘点' });
  await vi.waitFor(() => expect(page.searchData.val).toBe('盘点'));
  expect(lastRequest()).toMatchObject({ url: board, model: 'report', action: 'init', cmdkey: 'refresh' });
  expect(asked()).toEqual([['searchKey', '盘点'], ['pageindex', 1]]); // prettier-ignore
  await vi.waitFor(() => expect(page.loadState).toBe('there'));

  posted.mockRejectedValueOnce('offline');
  await page.pullDown();
  posted.mockResolvedValueOnce(notices(2, 0));
  await page.pullDown();
  expect(asked()).toEqual([['_rpt_sort', ''], ['pageindex', 2]]); // prettier-ignore
  expect(ords(page)).toEqual([10, 11, 20]);

  await page.sortChange('1');
  expect(asked()).toEqual([['_rpt_sort', '1'], ['pageindex', 1]]); // prettier-ignore
  expect(ords(page)).toEqual([10, 11]);
  await page.conditionChange({ sort2: '1', state: '2' });
  expect(asked()).toEqual([['pageindex', 1], ['sort2', '1'], ['state', '2']]); // prettier-ignore
  const marks = () => page.sortData.sorts.map(({ selVal }) => selVal);
  await page.pullDown();
  expect([asked(), marks()]).toEqual([[['_rpt_sort', '1'], ['pageindex', 2]], [1, '']]); // prettier-ignore
  await page.conditionChange({ sort2: '1', state: '2' });

  // What fails leaves the notices, and what the bars say of them, however often the user has tried.
  for (let time = 0; time < 4; time++) posted.mockRejectedValueOnce('offline');
  const tap = () => page.sortChange(chooseSort(page.sortData, 1)[0]);
  await Promise.all([tap(), page.search('消防'), page.search('盘点'), tap()]);
  expect([page.loadState, ords(page), page.searchData.val, marks()]).toEqual(['there', [10, 11], '', [1, '']]); // prettier-ignore
  expect(page.sortData.conditionVal).toEqual({ sort2: '1', state: '2' });

  // An order that is tapped while a keyword gets lost is that of the notices which the bars speak of.
  posted.mockRejectedValueOnce('offline');
  await Promise.all([page.search('消防'), tap()]);
  expect([page.searchData.val, page.sortData.conditionVal, asked()[0], marks()]).toEqual([
    '',
    { sort2: '1', state: '2' },
    ['_rpt_sort', '2'],
    ['', 0],
  ]);
  await page.sortChange('1');

  // Without a table there are no further rows, and none at all after a fresh request.
  posted.mockResolvedValue({ header: {}, body: {} });
  await page.pullDown();
  expect([asked()[0], ords(page)]).toEqual([
    ['_rpt_sort', '1'],
    [10, 11],
  ]);
  await page.pullUp();
  expect(ords(page)).toEqual([]);
});

test('when an answer got lost, the server is told again what the notices are', async () => {
  const { page } = await openBoard();
  await page.search('盘点');
  await page.sortChange('1');
  posted.mockRejectedValueOnce('offline');
  await page.search('消防');
  posted.mockClear().mockRejectedValueOnce('offline');
  // Who only tries again has to wait for nothing else.
  await page.search('消防');
  await page.pullDown();
  await page.pullDown();
  expect(allRequests().map(({ values }) => values)).toEqual([
    { searchKey: '消防', pageindex: 1 },
    { searchKey: '盘点', pageindex: 1 },
    { _rpt_sort: '1', pageindex: 2 },
    { _rpt_sort: '1', pageindex: 3 },
  ]);
  // And so it is told once more when that gets lost, too.
  posted.mockRejectedValueOnce('offline').mockRejectedValueOnce('offline');
  await page.search('消防');
  await page.sortChange(chooseSort(page.sortData, 1)[0]);
  expect([page.searchData.val, page.sortData.sorts[0]!.selVal, page.loadState]).toEqual(['盘点', 1, 'there']);
});

test.each([
  ['a pull', (page: NoticeList) => page.pullUp()],
  ['a message', () => receive('onRefreshMessage')],
])('%s while a keyword gets lost leaves no keyword over other notices', async (_, refresh) => {
  const { page } = await openBoard();
  const outcome = () => [page.searchData.val, asked()[0], page.loadState];
  posted.mockRejectedValueOnce('offline');
  await Promise.all([page.search('消防'), refresh(page)]);
  await vi.waitFor(() => expect(outcome()).toEqual(['', ['_rpt_sort', ''], 'there']));

  // One that has arrived stands.
  await Promise.all([page.search('盘点'), refresh(page)]);
  await vi.waitFor(() => expect(outcome()).toEqual(['盘点', ['_rpt_sort', ''], 'there']));
});

test('a keyword that got lost before there were notices goes when all of them are asked for', async () => {
  posted.mockResolvedValue(notices(1, 0));
  const { page } = openList(Promise.reject('offline'), { page: new NoticeList(), url: board });
  await vi.waitFor(() => expect(page.loadState).toBe('failed'));
  posted.mockRejectedValueOnce('offline');
  await page.search('消防');
  expect([page.loadState, page.searchData.val]).toEqual(['failed', '消防']);
  await page.pullUp();
  expect([page.loadState, page.searchData.val]).toEqual(['there', '']);
});

test('a notice is deleted when the user agrees, and the list comes anew', async () => {
  const { page, effects } = await openBoard();
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  posted.mockClear();
  page.onDelete(page.list[1]!);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '确定要删除当前公告内容吗?' }));
  expect(posted).not.toHaveBeenCalled();
  await page.sure();
  const deletion = 'http://erp/sysa/mobilephone/officemanage/notice/add.asp?__msgid=delete&ord=11';
  expect(posted.mock.calls.map(([url]) => url)).toEqual([deletion, board]);
  expect(effects()).toEqual([['page', deletion]]);
});

test.each([
  ['通知', '通知'],
  ['放假安排', '放假安排'],
  ['人事任免通告书', '人事任免通告'],
])('the category %s stands on its card as %s, and only what is allowed is offered', (sortname, shown) => {
  openFakePage();
  const cols = ['ord', 'RNum', 'sortname', 'title', 'intro', 'urlDelete'].map((id) => ({ id }));
  const row = [1, '0', sortname, '库存<min 时报警', 'A&amp;B <img src=x onerror=alert(1)>', 'x'];
  const card = { sourceData: { cols, row } } as never;
  const view = mount(NoticeCard, { props: { page: new NoticeList(), card, position: 0 } });
  expect(view.get('.notice-sort').text()).toBe(shown);
  expect([view.get('h2').text(), view.get('p').text()]).toEqual(['库存<min 时报警', 'A&B']);
  expect(view.find('.notice-unread').exists()).toBe(true);
  expect(view.findAll('.swipe-buttons > button').map((button) => button.text())).toEqual(['删除']);
});

test('a swipe of more than 50 px opens a card, and closes the one that was open', async () => {
  openFakePage();
  Element.prototype.setPointerCapture = () => {};
  const page = reactive(new NoticeList()) as NoticeList;
  const cols = ['ord', 'urlDelete'].map((id) => ({ id }));
  const views = [1, 2].map((ord) =>
    mount(NoticeCard, {
      props: { page, card: { sourceData: { cols, row: [ord, 'x'] } } as never, position: ord - 1 },
    }),
  );
  const swipe = async (place: number, distance: number) => {
    const front = views[place]!.get('.swipe-front');
    await front.trigger('pointerdown', { clientX: 200, clientY: 10 });
    await front.trigger('pointermove', { clientX: 200 + distance, clientY: 10 });
    await front.trigger('pointerup');
    return page.openCard;
  };
  expect(await swipe(0, -50)).toBe('');
  expect(await swipe(0, -51)).toBe('1');
  expect(await swipe(0, 50)).toBe('1');
  expect(await swipe(1, -60)).toBe('2');
  expect(await swipe(1, 51)).toBe('');
});

// One notice

const fields = (...texts: string[]) => ({ fields: texts.map((text) => ({ text })) });

const bill = (visibility: string): BillRecord => ({
  value: 7,
  caption: '公告详情',
  tools: [
    { caption: '修改', url: 'add.asp?ord=7' },
    { caption: '删除', url: 'delete.asp?ord=7' },
  ],
  groups: [fields('盘点', '', '陶晓岚', '09:10'), fields('停止收发货', '', visibility, '', '5', '0')],
});

function openNotice(): { page: NoticeDetail; seen: unknown[][] } {
  const url = `${board}?ord=7`;
  const qvml = { header: {}, body: { bill: bill('部分') }, url } as PageDocument;
  openFakePage({ qvml, url }, { hosturl: 'http://erp/sysa', session: 's1' });
  info.hosturl = 'http://erp/sysa';
  const seen: unknown[][] = [];
  app.sendMessage = (...message) => void seen.push(message);
  ui.CQVMLPageHandle = async (_, address) => Boolean(seen.push(['page', address]));
  currentWindow()!.close = () => void seen.push(['close']);
  const page = new NoticeDetail();
  page.dialog = { creatDialog: () => void seen.push(['question']) };
  page.onPageLoad();
  return { page, seen };
}

test('a notice is read, and comes anew when it has been changed', async () => {
  const { page } = openNotice();
  expect(page.notice).toEqual({
    title: '盘点',
    author: '陶晓岚',
    time: '09:10',
    content: '停止收发货',
    shareCount: '5',
    readCount: '0',
  });
  posted.mockResolvedValue({ header: {}, body: { bill: bill('公开') } });
  receive('onRefreshMessage');
  await vi.waitFor(() => expect(page.notice.shareCount).toBe(''));
  expect(posted.mock.lastCall![0]).toBe(`${board}?ord=7`);

  posted.mockResolvedValue([{ Name: '孙海川', HeadPortrait: 'SYSA/photos/1.png' }]);
  await page.shareClick();
  expect(page.visiblePeople).toMatchObject({
    isShown: true,
    people: [{ HeadPortrait: 'sysa/photos/1.png' }],
  });
});

test('a notice can be changed, and is deleted after a question; a refused deletion leaves it open', async () => {
  const { page, seen } = openNotice();
  const [change, remove] = page.topbar.tools!;
  posted.mockResolvedValue({ header: { status: 0 }, body: {} });
  await page.topBarClick(change!);
  await page.topBarClick(remove!);
  expect(seen.splice(0)).toEqual([['page', 'http://erp/sysa/add.asp?ord=7'], ['question']]);
  posted.mockRejectedValueOnce('refused');
  await page.sure();
  expect(seen).toEqual([]);
  await page.sure();
  expect(posted.mock.lastCall![0]).toBe('http://erp/sysa/delete.asp?ord=7');
  expect(seen).toEqual([['onRefreshMessage', { msg: '删除成功' }], ['close']]);
});
