/*
 * Runs the vehicle list, its cards, the week strip and the usage bar against faked server replies.
 * The list tests open a page on prepared rows, wait for its first load, then act on it and read
 * either what was posted or what the cards hold. The strip is tested on a stopped clock, and the
 * usage bar as a plain conversion of text to blocks. The faked post is shared by the tests, so it
 * is reset before each of them.
 */
import { flushPromises, mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { listScript } from '@/cards/list-script';
import { listOf, openList, pageOf, posted, receive, summary } from '@/list/fake-list';
import { languageText } from '@/shell/fake-page';
import { valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import { usageBlocks } from './usage-blocks';
import { vehicleChoice } from './vehicle-cards';
import { VehicleList } from './vehicle-list';
import VehicleCard from './VehicleCard.vue';
import { WeekStrip } from './week-strip';

// Replaces post alone; the other exports of the module stay real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => posted.mockReset());

const sstabs = [
  { title: '用车情况', url: 'a.asp' },
  { title: '车辆信息', url: 'b.asp' },
];
const report = { sstabs, adsearchs: [{ dbname: 'Kind', uitype: 'textbox' }] };
/**
 * Conditions and attributes are posted as JSON text, so they are parsed here. In the first test
 * the last value is '1' while a filter is set and '0' otherwise.
 */
const asked = () => [
  valueOf('searchKey'),
  JSON.parse(valueOf('__SearchDatas') as string),
  JSON.parse(valueOf('__UrlAttributes') as string)[0].v,
];

/**
 * Has to match, key by key, the condition that the list builds for its first tab.
 */
const dayOf = (text: string) => ({ n: 'UseTime', v: text, t: '', data: { text, title: null } });
const keyword = (v: string) => ({ n: 'searchKey', v, t: 'none' });

test('the first tab is about a day, which ends a search and goes with each filter', async () => {
  const { page } = openList(pageOf(1), { page: new VehicleList(), report });
  await flushPromises();
  // Builds a new page for each request, so that no two replies share an object.
  posted.mockImplementation(async () => pageOf(1));
  // Read from the page and not written out, since the clock runs freely in this test.
  const today = page.carTimeData.value;

  receive(page.searchEventName, { keywords: '苏E' });
  expect(asked()).toEqual(['苏E', [dayOf(today), keyword('苏E')], '0']);
  page.carTimeData.value = '2024-06-03';
  await page.dayChange();
  // The day change empties the keyword before it loads, so the old one is gone, yet an empty
  // keyword condition is still sent beside the new day.
  expect(asked()).toEqual([undefined, [dayOf('2024-06-03'), keyword('')], '0']);
  await page.pullDown();
  expect([asked()[0], page.searchData.val, page.pageIndex]).toEqual(['', '', 2]);
  await page.conditionChange({ Kind: '0' });
  // A filter takes the place of the keyword condition, while the day stays in front of it.
  expect(asked()).toEqual([undefined, [dayOf('2024-06-03'), { n: 'Kind', v: '0' }], '1']);
  page.carTimeData.value = '2024-06-04';
  await page.dayChange();
  expect(asked()).toEqual([undefined, [dayOf('2024-06-04'), { n: 'Kind', v: '0' }], '1']);
  expect(page.sortData.conditionVal0).toBe('[{"n":"Kind","v":"0"}]');
  await page.listTabChange(undefined, 1);
  // At group index 1 the list adds no day, and the filter of the first tab is not carried over.
  expect(asked()).toEqual(['', [keyword('')], '0']);
  await page.conditionChange({ Kind: '1' });
  expect(asked()).toEqual([undefined, [{ n: 'Kind', v: '1' }], '1']);
});

/**
 * Maps only the places of columns with a title. For State (titled) and Kind (untitled) that is
 * [0], so Kind serves other columns without a line of its own.
 */
const listOfRows = (columns: ColumnHeader[], ...rows: Cell[][]) =>
  listOf(rows, columns, { showmaps: columns.flatMap(({ title }, place) => (title ? [place] : [])) });

test('a status is known by its caption, which has small letters in English', async () => {
  const columns = [{ dbname: 'State', title: 'Vehicle status', fronttext: '@Kind' }, { dbname: 'Kind' }];
  const rows = listOfRows(columns, ['In use', 'Car: ']);
  const { page } = openList(rows, { page: new VehicleList(), report });
  // The dictionary has "Status" but the caption says "Vehicle status", so the status rule must
  // match whatever the case. It is set before the wait, during which the cards are made.
  window.languageData = languageText({ 状态: 'Status' });
  await flushPromises();
  expect([page.list[0]!.status[0]?.text, page.list[0]!.fields]).toEqual(['Car: In use', []]);
  expect(page.loadChineseWord('Status')).toBe('状态');
});

test('until the rows of another tab have come, the cards are those of the tab before', async () => {
  const columns = [{ dbname: 'Car', title: '车牌号' }, { dbname: 'Use', title: '用车情况' }]; // prettier-ignore
  const rows = listOfRows(columns, ['A', '忙']);
  const { page } = openList(rows, { page: new VehicleList(), report });
  listScript(vehicleChoice);
  await flushPromises();
  posted.mockResolvedValue(rows);
  // Mounts the card anew on each call, so the text is that of the moment.
  const text = () => mount(VehicleCard, { props: { page, card: page.list[0]!, position: 0 } }).text();
  // Kept without awaiting, so that the next check falls between the tap on the tab and the arrival
  // of its rows.
  const change = page.listTabChange(undefined, 1);
  expect(text()).not.toContain('忙');
  await change;
  expect(text()).toContain('忙');
});

test('cards say who has applied for which vehicles', async () => {
  const mobileui = { linkurl: 'a.ashx?ord={@ID}', linkpower: 'ID' };
  const columns = [
    { dbname: 'By', title: '添加人员', remark: '@Why', mobileui },
    { dbname: 'Kind', title: '申请类型' },
    { dbname: 'Cars', title: '汽车信息' },
    { dbname: 'Share', title: '生产进度' },
    { dbname: 'Status', title: '状态' },
    { dbname: 'Why' },
    { dbname: 'ID' },
  ];
  // One cell may give several entries: the vehicles are parted at ";" into a line each, and the
  // statuses at "||". With a ratebit of 1, the share 0.5 reads "50.0%".
  const rows = listOfRows(columns, [
    '王若溪',
    '公务',
    '车辆1,A;车辆2,B;',
    0.5,
    '【审批通过】||未开始',
    '送货',
    0,
  ]);
  const { page } = openList(rows, { page: new VehicleList(), header: { ratebit: 1 }, report });
  listScript(vehicleChoice);
  await flushPromises();
  expect(summary(page.list[0]!)).toMatchObject({
    titles: ['王若溪提交了送货'],
    lines: { 车辆1: 'A', 车辆2: 'B', 生产进度: '50.0%' },
    status: ['审批通过 success', '未开始 failed'],
    url: 'a.ashx?ord=0',
  });
  expect(page.list[0]!.sourceData.hasPower).toBe(0);
});

test('only the button of a vehicle answers the form that has one chosen', async () => {
  // The name contains a semicolon, which must come through the script call unsplit.
  const url = 'Script:selectCarBack({"CarId":3,"CarName":"A;B"})';
  const columns = [{ dbname: 'Car', title: '车牌号' }, { dbname: 'extBtn', title: 'extBtn' }]; // prettier-ignore
  const rows = listOfRows(columns, ['A', JSON.stringify([{ text: '选用', url }])]);
  const address = 'http://erp/sysn/view/list.ashx?choose=1&cbName=linkEvent_Car7';
  const { page, effects } = openList(rows, { page: new VehicleList(), report, url: address });
  listScript(vehicleChoice);
  await flushPromises();
  const [card] = page.list;
  // A tap on the card itself does nothing while a vehicle is being chosen.
  page.liClick(card!);
  expect(effects()).toEqual([]);
  page.toOtherPage(card!.buttons[0]!);
  const vehicle = { CarId: 3, CarName: 'A;B', cbModel: 'checkCarCb' };
  // The message goes out under the cbName of the address, and the page closes after it.
  expect(effects()).toEqual([['message', 'linkEvent_Car7', vehicle], ['close']]);
  // The one request is that of the opening; choosing posts nothing.
  expect(posted).toHaveBeenCalledTimes(1);
});

test('the week strip shows the week of a day, and takes one day a second', () => {
  // Stops the clock, as the strip measures the pause between taps by it and takes its day from it
  // when none is given.
  vi.useFakeTimers({ now: new Date(2024, 0, 1) });
  const datas = { value: '2024-03-02' };
  const tell = vi.fn();
  ui.toast = vi.fn();
  const strip = new WeekStrip(datas, tell);
  const ends = (side = 0) => [strip.week(side)[0]!.value, strip.week(side)[6]!.value];
  // 2024-03-02 is a Saturday, so it ends a week that began on Sunday, 25 February, and runs over
  // the leap day.
  expect([ends(-1), ends(), ends(1)]).toEqual([
    ['2024-02-18', '2024-02-24'],
    ['2024-02-25', '2024-03-02'],
    ['2024-03-03', '2024-03-09'],
  ]);
  // Turning moves the shown week alone; the chosen day stays and the page isn't told.
  strip.turn(1);
  expect([ends(), strip.today, datas.value]).toEqual([
    ['2024-03-03', '2024-03-09'],
    '2024-03-02',
    '2024-03-02',
  ]);
  expect(tell).not.toHaveBeenCalled();

  strip.selectDate('2024-03-04');
  vi.advanceTimersByTime(800);
  strip.selectDate('2024-03-05');
  expect([datas.value, vi.mocked(ui.toast).mock.calls.length]).toEqual(['2024-03-04', 1]);
  // A refused tap doesn't restart the pause: 800 + 200 ms after the accepted one is exactly 1000,
  // which is enough.
  vi.advanceTimersByTime(200);
  strip.selectDate('2024-03-05');
  expect([datas.value, tell.mock.calls.length]).toEqual(['2024-03-05', 2]);

  // Answers at once, in place of the host's calendar, which is handed the chosen day as local
  // midnight in ms.
  window.nativeDate.selectDate = (request, answer) => {
    expect(request).toMatchObject({ type: 'yyyy-MM-dd', value: new Date(2024, 2, 5).getTime() });
    answer('2023-01-01');
  };
  strip.openDateBox();
  // A day from the calendar needs no pause. This one is a Sunday and so begins its own week.
  expect([datas.value, ends()]).toEqual(['2023-01-01', ['2023-01-01', '2023-01-07']]);
  expect(new WeekStrip({ value: '' }, tell).today).toBe('2024-01-01');
  vi.useRealTimers();
});

const blocks = (text?: string) =>
  usageBlocks(text).map(({ left, width, className }) => [left, width, className]);

test('the bar of a day has a block for each use', () => {
  const day = '2023-05-01';
  // Shares of 24 hours: 08:00 is 8/24 = 33.33%, and two hours are 8.33%. A use without length
  // still gets 0.1%. The start at 23:00:30 counts as 23:00, and the block that runs past midnight
  // keeps its full width.
  expect(
    blocks(
      `${day} 08:00--${day} 10:00,占用;${day} 12:00--${day} 12:00,待审批;${day} 23:00:30--2023-05-02 1:00:30,保养;`,
    ),
  ).toEqual([
    ['33.33%', '8.33%', 'hasUsed'],
    ['50.00%', '0.1%', 'isApplying'],
    ['95.83%', '8.33%', undefined],
  ]);
  expect([blocks(''), blocks()]).toEqual([[], []]);
});
