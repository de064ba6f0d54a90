/*
 * Checks the bar charts as plain data, without drawing one: week numbers, the columns in view,
 * value scales, chart options and what a tap asks of the server. Dates, values and heights are
 * fixed, so results depend on neither the clock nor a screen. A tap runs through to the request,
 * where a mocked post records address and body, and its answer must then reach the page handle.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { languageText, openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import {
  barOptions,
  columnOptions,
  DAY,
  firstInView,
  getYearWeek,
  movedColumns,
  openBar,
  valueScale,
  WEEK,
} from './bar-charts';

// Only post is replaced; the module's other exports stay real. Vitest moves this call above the
// imports, so the code under test gets the mock too.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

beforeEach(() => {
  openFakePage({}, { session: 's1' });
  info.hosturl = 'http://erp.example/sysa';
});

const names = (count: number, more: Record<number, string> = {}) =>
  Array.from({ length: count }, (_, place) => more[place] ?? `${place}`);

test('weeks run from Monday to Sunday', () => {
  const weeks: [...date: [number, number, number], week: number][] = [
    [2024, 1, 1, 1],
    [2024, 1, 7, 1],
    [2024, 1, 8, 2],
    [2024, 12, 31, 53],
    [2023, 1, 1, 0],
    [2023, 1, 2, 1],
    [2022, 1, 2, 1],
    [2022, 1, 3, 2],
  ];
  // 1 January 2022 is a Saturday, so the 2nd gives ceil((1 + 6) / 7) = 1 and the 3rd gives 2. In
  // 2023 it is a Sunday, which getDay counts as 0, hence week 0.
  expect(weeks.map(([year, month, day]) => [year, month, day, getYearWeek(year, month, day)])).toEqual(weeks);
});

test('columns begin where the current period is in view', () => {
  const today = new Date(2024, 2, 5);
  const start = (period: number, place: number, name: string) =>
    firstInView(names(20, { [place]: name }), period, today);
  // Two columns stay before the current day: 10 gives 8, and 1 would give -1, which is raised to
  // 0.
  expect([start(DAY, 10, '24/3/5'), start(DAY, 1, '24/3/5'), start(DAY, 19, '24/3/5')]).toEqual([8, 0, 17]);
  // Weeks and months keep one column before them. Period 4 has no rule, so it starts at 0 although
  // its name is there.
  expect([start(WEEK, 5, '2024/10周'), start(3, 5, '2024/3'), start(4, 5, '2024')]).toEqual([4, 4, 0]);
  openFakePage({}, { language: languageText({ 周: ' wk' }) });
  expect([start(WEEK, 5, '2024/10 wk'), start(WEEK, 5, '2024/10周')]).toEqual([4, 4]);
});

test.each([
  [[0, 0, 0, 0], 0, 5, 1],
  [[0.3, 0], 0, 5, 1],
  [[123, 4], 0, 125, 25],
  [[10001], 0, 10005, 2001],
  [[-123, -4], -125, 0, 25],
  [[-37, 12], -40, 20, 10],
  [[], 0, 5, 1],
])('the values %j stand on a scale from %d to %d', (values, min, max, interval) => {
  // For -37 and 12 the step is ceil(49 / 5) = 10, and both ends move out to multiples of it: -40
  // and 20.
  expect(valueScale(values)).toEqual({ min, max, interval });
});

test('once they are moved, four columns are in view or all that there are, on a scale of their own', () => {
  const values = [90, 1, 2, -3, 4, 5];
  const scale = { min: -4, max: 6, interval: 2 };
  // Only three columns follow from place 3, so the view starts at 2. The 90 lies outside it and
  // doesn't stretch the scale.
  expect(movedColumns(values, 3, 4)).toMatchObject({
    dataZoom: { startValue: 2, endValue: 5 },
    yAxis: scale,
  });
  // Four columns are in view already, so no dataZoom may be set.
  expect(movedColumns(values, 2, 5)).toEqual({ yAxis: scale });
  expect(movedColumns([1, 2, 3], 0, 1)).toMatchObject({ dataZoom: { startValue: 0, endValue: 2 } });
});

test('so many bars are in view as there is room for; a name is no markup in a tooltip', () => {
  const data = { xdata: ['<img src=x>', 'b'], ydata: [12000, 2] };
  const options = barOptions(data, '元', 400);
  expect(options.dataZoom).toMatchObject({ startValue: 0, endValue: 5 });
  expect(barOptions(data, '', 79).dataZoom).toMatchObject({ endValue: 0 });
  const { formatter } = options.tooltip as { formatter(touched: unknown): HTMLElement };
  const tip = formatter([{ dataIndex: 0 }]);
  expect([tip.textContent, tip.children.length]).toEqual(['<img src=x>：1.20万元', 0]);
  expect(columnOptions({ ...data, xdata: ['a', 'b'] }, '', 4).dataZoom).toMatchObject({ endValue: 1 });
});

test('a bar leads to its records, narrowed like the statistic', async () => {
  const handle = (ui.CQVMLPageHandle = vi.fn());
  posted.mockResolvedValue({ header: {}, body: {} });
  const bars = { xdata: ['a', 'b'], ydata: [1, 2], barUrl: 'list.asp?ly=1' };
  openBar({ ...bars, barUrl: '' }, 0);
  // A second tap within a second.
  window.isFinishEvent();
  openBar(bars, 1);
  expect(posted).not.toHaveBeenCalled();
  // Lets the guard forget the tap above; otherwise the next bar would be refused as well.
  window.lastClickTime = 0;
  openBar(bars, 1);
  const paramsPOP = [
    { id: 'pageIndex', val: 2 },
    { id: 'title', val: '' },
    { id: 'kind', val: 'a&b' },
    { id: 'count', val: 0 },
  ];
  openBar({ ...bars, yID: [{ tdate1: '2022-01-11', tdate2: '2022-01-12' }], paramsPOP }, 0);
  const root = 'http://erp.example/sysa/list.asp?ly=1';
  const url = `${root}&tdate1=2022-01-11&tdate2=2022-01-12&searchMode=1&kind=a%26b&count=0`;
  const body = { datas: [], session: 's1' };
  // The condition pageIndex and the empty title are left out, while a count of 0 stays.
  expect(posted.mock.calls).toEqual([
    [`${root}&searchMode=1`, body],
    [url, body],
  ]);
  await vi.waitFor(() => expect(handle).toHaveBeenLastCalledWith({ header: {}, body: {} }, url));
});
