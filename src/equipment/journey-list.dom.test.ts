/*
 * Runs JourneyList against a faked server, together with the card and the sheet that draw it.
 * `open` builds the page over three rows, a test queues answers on `posted`, and a tap or a retry
 * then uses them up in order. An answer therefore has to be queued before the call that asks for
 * it. The checks read the state of the page, the mounted markup, the messages shown and the last
 * request.
 */
import { flushPromises, mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeList, openList, posted, receive, rowsOf } from '@/list/fake-list';
import { lastRequest, valueOf } from '@/shell/fake-post';
import JourneyCard from './JourneyCard.vue';
import TrackSheet from './TrackSheet.vue';
import { type Journey, JourneyList } from './journey-list';

// Vitest lifts this above the imports, so the list already loads with the fake `post`; the
// module's other exports stay real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
// Answers left over from one test would otherwise serve the next. Without `void` the hook would
// return the mock, and Vitest would call that as a cleanup.
beforeEach(() => void posted.mockReset());

const mobileui = { linkpower: 'right' };
/**
 * The `ord` cell names `right` as its `linkpower`, so the 0 of journey 9 is what gets its tap
 * refused.
 */
const journey = (ord: number, state: string, right: unknown = 1) => ({
  ord: ['编号', ord, { mobileui }] as [string, number, object],
  Name: ['人员', '李丽华'] as [string, string],
  PrevData: ['状态', state] as [string, string],
  right: right as string,
});
/**
 * The blanks around the first state need the trim before it is compared; an empty state counts as
 * still in work.
 */
const rows = rowsOf([journey(7, ' 已完成 '), journey(8, '进行中'), journey(9, '', 0)]);

async function open(options: Parameters<typeof openList>[1] = {}): Promise<FakeList<JourneyList>> {
  const list = openList(rows, { ...options, page: new JourneyList() }) as FakeList<JourneyList>;
  // The rows arrive through promises, so `page.list` is ready only after these have settled.
  await flushPromises();
  return list;
}

const point = (LocationType: number | string, more: object = {}) => ({
  time: '2024-06-03T08:12:00',
  LocationType,
  AddressName: '苏州',
  ImageUrl: null,
  ...more,
});

test('a card shows how far the journey is; one of an older report is drawn as everywhere', async () => {
  const { page } = await open();
  const colours = (page.list as Journey[]).map(({ dic }) => [dic.txtColor, dic.BgColor]);
  const inWork = ['#FF792E', '#FFF2EA'];
  expect(colours).toEqual([['#2BA471', '#EAF5F0'], inWork, inWork]);
  // Has to be set before mounting, as the picture's name depends on it: "trak-start.png" becomes
  // "trak-start-en.png".
  page.languageType = 'en';
  const card = mount(JourneyCard, { props: { page, card: page.list[0]!, position: 0 } });
  expect(card.text()).toContain('李丽华');
  expect(card.get('img').attributes('src')).toBe('../assets/img/trak-start-en.png');
  // The `undefined` gives the property a type that TypeScript lets `delete` remove; after that the
  // key itself is gone.
  const older = { ...page.list[0]!, dic: undefined, headers: [{ text: '旧' }] };
  delete older.dic;
  expect(mount(JourneyCard, { props: { page, card: older, position: 0 } }).text()).toContain('旧');
});

test('a tap shows the track, unless the user may not see it', async () => {
  const { page, effects } = await open();
  // No answer is queued here: the refusal returns before the track is opened or asked for.
  page.liClick(page.list[2]!);
  expect([page.showTrackInfo, effects()]).toEqual([false, [['toast', '无详情查看权限']]]);

  // The folder "SYSA" is kept in any case of letters, while another first folder such as "erp" is
  // cut off before the root is put in front.
  const ImageUrl = ['/SYSA/upload/1.jpg', '/erp/upload/2.jpg'];
  posted.mockResolvedValueOnce({ Code: 200, Data: [point(0), point(2, { ImageUrl, explain: '签收' })] });
  await page.liClick(page.list[0]!);
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/sysn/view/ListOfLine.ashx?lineID=7',
    model: 'report',
    action: 'init',
  });
  expect(page.trackInfoList).toMatchObject([
    { dayTime: '2024-06-03', Time: '08:12:00', signPic: '../assets/img/trak-start.png', ImageUrl: [] },
    { strHeight: '73px', ImageUrl: ['http://erp/SYSA/upload/1.jpg', 'http://erp/upload/2.jpg'] },
  ]);

  // A refusal with a message shows that message; one with neither message nor data gets the
  // general text. Both reject before the points are assigned, so the two of journey 7 are still
  // there.
  posted.mockResolvedValueOnce({ Code: 500, Message: '行程已删除' });
  await page.liClick(page.list[1]!);
  posted.mockResolvedValueOnce({ Code: 500, Data: null });
  await page.track.retry();
  expect([page.track.hasFailed, page.trackInfoList.length, effects()]).toEqual([
    true,
    2,
    [['error', '行程已删除'], ['toast', '访问不太顺畅，请稍后再试']], // prettier-ignore
  ]);
  // A good answer without data is an empty track, not a failure, and it does replace the old
  // points.
  posted.mockResolvedValueOnce({ Code: 200, Data: null });
  await page.track.retry();
  expect([page.track.hasFailed, page.trackInfoList]).toEqual([false, []]);
});

test('the track of a journey that was left comes too late', async () => {
  const { page } = await open();
  let late!: (answer: unknown) => void;
  // The promise runs its callback at once, so `late` is set before anything calls it.
  posted.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  posted.mockResolvedValueOnce({ Code: 200, Data: [point(1, { AddressName: '无锡' })] });
  const first = page.liClick(page.list[0]!);
  // Closing forgets the line and the next tap sets it to 8, so the answer for 7 no longer matches
  // and is dropped.
  page.closeCondition();
  await page.liClick(page.list[1]!);
  late({ Code: 200, Data: [point(0)] });
  // The late answer must have been dealt with before the check, or the test would prove nothing.
  await first;
  expect(page.trackInfoList.map(({ AddressName }) => AddressName)).toEqual(['无锡']);
});

async function openSheet(...Data: object[]) {
  const { page } = await open();
  posted.mockResolvedValueOnce({ Code: 200, Data });
  await page.liClick(page.list[0]!);
  // The stub draws the slot in place, so the content can be found inside the wrapper.
  return mount(TrackSheet, {
    props: { page },
    global: { stubs: { BottomSheet: { template: '<div><slot /></div>' } } },
  });
}

test('a point without a place or a time has its mark and what was said of it', async () => {
  // The explanation looks like markup but must come out as plain text; the empty and null pictures
  // are filtered away.
  const nothing = { time: null, AddressName: null, explain: '<b>', ImageUrl: ['', null] };
  const sheet = await openSheet(point(2, nothing));
  expect([sheet.get('li').text(), sheet.findAll('img').length]).toEqual(['(<b>)', 0]);
});

// The texts '0' and '1' must be parsed to numbers to find the looks of start and end.
test.each([
  [0, 1],
  ['0', '1'],
])('the start has no pictures, and nothing leads on from the end: %o, %o', async (start, end) => {
  const ImageUrl = ['/erp/upload/1.jpg'];
  const sheet = await openSheet(point(start, { ImageUrl }), point(end, { ImageUrl }));
  const parts = sheet.findAll('li').map((item) => [item.find('button').exists(), item.find('i').exists()]);
  expect(parts).toEqual([
    [false, true],
    [true, false],
  ]);
});

test('the order in force stays when a tab brings its own document', async () => {
  // Sorting by name has only a falling option, and just the complete pair for the date is expected
  // as a choice.
  const sorts = { id: 'order', value: 'x', sortoptions: [{ n: '按日期排序(升)', v: 'A' }, { n: '按日期排序(降)', v: 'a' }, { n: '按名称排序(降)', v: 'n' }] }; // prettier-ignore
  const sstabs = [{ title: '全部', url: 'all.ashx' }, { title: '本人', url: 'own.ashx' }]; // prettier-ignore
  const report = { sorts, sstabs };
  const { page } = await open({ report });
  expect([valueOf('order'), page.sortData.sorts]).toEqual([
    'a',
    [{ name: '日期', val: ['A', 'a'], selVal: '' }],
  ]);
  // Callbacks get bare rows; other requests get a whole document whose own order 'x' must not
  // displace the chosen 'A'.
  posted.mockImplementation(async (_, envelope) =>
    String(envelope).includes('ReportCallBack')
      ? rows
      : { header: {}, body: { report: { ...report, listview: rows } } },
  );
  await page.sortChange('A');
  await page.listTabChange(undefined, 1);
  receive(page.searchEventName, { keywords: '苏州' });
  await flushPromises();
  await page.reloadSort();
  await flushPromises();
  expect([page.groupIndex, valueOf('order'), valueOf('searchKey')]).toEqual([0, 'A', '']);
  // 0 is the place of 'A' in `val`; the spoken keyword is gone after the reload.
  expect([page.sortData.sorts[0]!.selVal, page.getSearchKey()]).toEqual([0, '']);
});
