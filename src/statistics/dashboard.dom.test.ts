/*
 * Runs the operations dashboard against a faked page, clock and service, then checks the pure text
 * and chart functions with worked values. The mocked `post` looks up its reply in `answers` by the
 * action in the address, so a test sets the reply first, triggers the request and lets `settle`
 * carry it through. `asked` empties the record of calls as it reads them, so a second look reports
 * only what came since the first. Page, clock and replies are set anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { labelOnLine } from '@/own-pages/chart-parts';
import { type FakePage, languageText, openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { Dashboard, refreshPeriod } from './dashboard';
import { initCashCanvas1, initSalesCanvas } from './dashboard-charts';
import { installDashboardShell } from './dashboard-shell';
import { formatNum, profitAnalysis, renderRank, renderRank2, warningTile } from './dashboard-texts';

// Only `post` is replaced. The shell installed below takes its request members and functions from
// the same module, so the rest has to stay real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

let fake: FakePage;
/** What the service answers, by its actions. */
let answers: Record<string, unknown>;

const actionOf = (url: string) => url.split('actionName=')[1]!;

beforeEach(() => {
  // Months count from 0, so this is 15 March. A day inside a later month keeps the start of the
  // month, the start of the year and the present moment apart.
  vi.useFakeTimers({ now: new Date(2024, 2, 15, 8, 5, 9) });
  fake = openFakePage({}, { hosturl: 'http://erp.example/sysa', session: 's1' });
  installDashboardShell();
  answers = { InitAlarmSetting: 'ready', GetRefreshIterval: '5' };
  posted.mockReset().mockImplementation(async (url) => {
    const answer = answers[actionOf(url)];
    if (answer instanceof Error) throw answer;
    // An action without a reply gets an empty list, which each kind of figure rule accepts. Only
    // undefined is replaced, so a null set by a test arrives as null.
    return answer === undefined ? [] : answer;
  });
});
afterEach(() => vi.useRealTimers());

const open = () => reactive(new Dashboard()) as Dashboard;
/**
 * One millisecond is enough for waiting promises to run, and far too short for a refresh to fall
 * due.
 */
const settle = () => vi.advanceTimersByTimeAsync(1);

/** What was asked since the last look: the action and its datums. */
const asked = () =>
  posted.mock.calls.splice(0).map(([url, body]) => {
    const [, ...values] = readEnvelope(body).pairs;
    return [actionOf(url), ...values.map(([name, value]) => `${name}=${String(value)}`)].join(' ');
  });

test('all figures are asked for by the period, and again as often as the server says', async () => {
  const page = open();
  // Set before the start because the dashboard begins with the year, where both periods would have
  // the same first day.
  page.dateType = 1;
  void page.start();
  await settle();
  const [start, year, end] = [new Date(2024, 2, 1), new Date(2024, 0, 1), new Date(2024, 2, 15, 8, 5, 9)].map(
    (date) => date.toISOString(),
  );
  const month = `StartTime=${start} EndTime=${end}`;
  const toDate = `StartTime=${year} EndTime=${end}`;
  expect(posted.mock.calls[0]![0]).toBe(
    'http://erp.example/SYSN/json/comm/CubrelBoardApi.ashx?actionName=InitAlarmSetting',
  );
  expect(asked()).toEqual([
    'InitAlarmSetting',
    `GetTotalSaleMoney ${month}`,
    `GetSaleMoneyCompare ${month} CompareType=1`,
    `GetSaleBestCustomer ${month}`,
    `GetCurrentCash ${month}`,
    `GetCashTrend ${month}`,
    `GetFeeDistribute ${month} Type=1`,
    'GetProfitAnalysis Type=1',
    `GetAllCost ${month}`,
    'GetStockCostDistribute StartTime=1990-01-01 EndTime=2121-01-01',
    `GetBestSellers ${month}`,
    `GetOrderRemind ${toDate}`,
    `GetProductivity ${month}`,
    `GetHumanEffect ${toDate}`,
    `GetHumanEffectBest ${toDate}`,
    `GetRiskWarn ${month}`,
    'GetRefreshIterval',
  ]);
  expect(page.refreshedAt).toBe('2024-03-15 08:05:09');
  // Two intervals of five minutes bring two rounds of 15 figures, hence 30. Neither the start of
  // the service nor the interval is asked for again.
  await vi.advanceTimersByTimeAsync(2 * 5 * 60_000);
  expect(asked()).toHaveLength(30);
  page.chooseCash(2);
  expect(asked()).toEqual([expect.stringMatching(/^GetFeeDistribute .* Type=2$/)]);
});

test('without a start of the service nothing is asked for', async () => {
  answers.InitAlarmSetting = new Error('lost');
  void open().start();
  // Longer than the 6,000,000 ms used where no interval is named, so even a timer with that
  // default would have shown itself.
  await vi.advanceTimersByTimeAsync(1e7);
  expect(asked()).toEqual(['InitAlarmSetting']);
});

// Texts are converted, so '0.5' gives 30,000 ms. Zero, negative numbers and whatever becomes NaN
// all fail the comparison with 0 and get 100 minutes.
test.each([
  [5, 300_000],
  ['0.5', 30_000],
  [0, 6_000_000],
  [-3, 6_000_000],
  ['soon', 6_000_000],
  [undefined, 6_000_000],
  // A timer that waits longer would run without a pause.
  [60_000, 2_147_483_647],
])('a refresh after %s minutes', (minutes, period) => expect(refreshPeriod(minutes)).toBe(period));

test('a figure stays as it was after a failure, and under a newer choice no older answer is shown', async () => {
  const page = open();
  answers.GetTotalSaleMoney = { TotalMoney: 123456789 };
  page.init();
  await settle();
  expect(page.figures.GetTotalSaleMoney).toBe('12,345.68');
  // An empty list is an answer, too: it replaces the empty chart of the beginning by undefined,
  // and the ranking by an empty one.
  expect([page.figures.GetSaleMoneyCompare, page.figures.GetSaleBestCustomer]).toEqual([undefined, []]);

  answers.GetSaleBestCustomer = [{ Name: '甲' }];
  page.refreshKe();
  await settle();
  // A text makes `ask` throw, so the figure's reader never runs and the ranking from the previous
  // answer remains.
  answers.GetSaleBestCustomer = '<html>502</html>';
  page.refreshKe();
  await settle();
  expect(page.figures.GetSaleBestCustomer).toMatchObject([{ name: '甲' }]);

  let answerLate!: (answer: unknown) => void;
  // Holds back the next request only. That is the one for GetTotalSaleMoney, since `init` loads it
  // first.
  posted.mockImplementationOnce(() => new Promise((resolve) => (answerLate = resolve)));
  page.choosePeriod(1);
  answers.GetTotalSaleMoney = new Error('lost');
  page.choosePeriod(2);
  // The older answer arrives after the newer question has failed. Were it taken, the figure would
  // read '0.00', as 1 / 10,000 rounds to nothing.
  answerLate({ TotalMoney: 1 });
  await settle();
  expect(page.figures.GetTotalSaleMoney).toBe('12,345.68');
});

test('null stands for a company without figures, of which there is nothing to tell', async () => {
  const page = open();
  for (const action of ['GetTotalSaleMoney', 'GetSaleMoneyCompare', 'GetSaleBestCustomer'])
    answers[action] = null;
  page.refreshKe();
  await settle();
  const { GetTotalSaleMoney, GetSaleMoneyCompare, GetSaleBestCustomer } = page.figures;
  // Null is read as a record without members, so the amount is undefined and turns into 'NaN'.
  // Lists and charts take null for an empty list.
  expect([GetTotalSaleMoney, GetSaleMoneyCompare, GetSaleBestCustomer]).toEqual(['NaN', undefined, []]);
});

test('amounts are written in units of ten thousand', () => {
  // -20 is -0.002 units and loses its minus when rounded to '0.00'. Null converts to 0, while
  // undefined and 'x' give NaN.
  const values = [123456789, -123456789, -1234567, -20, null, undefined, 'x'];
  const texts = ['12,345.68', '-12,345.68', '-123.46', '0.00', '0.00', 'NaN', 'NaN'];
  expect(values.map(formatNum)).toEqual(texts);
});

const tile = (WarnFlag: number, TargetName: string) =>
  warningTile({ WarnFlag, TargetName, Actual: 62831.9, Target: 40, UnitName: '天/次' });

test('rankings, the profit and warnings say what they mean', () => {
  const seller = { Name: '<b>甲', Ratio: 0.25, TotalMoney: 100000 };
  expect(renderRank([seller, { Name: null }])).toEqual([
    { name: '<b>甲', notes: ['贡献: 25.00%', '10.00 万元'] },
    { name: '', notes: ['贡献: %', 'NaN 万元'] },
  ]);
  expect(renderRank2([{ ProductName: '轴承', InventoryDays: 6.28159 }])[0]!.notes).toEqual(['6.28天/次']);

  const profit = {
    CurCost: 123456789,
    CostChange: -1234567,
    CurProfitRatio: 12.5,
    ProfitRatioChange: -3.456,
  };
  // Amounts are divided by 10,000 but rates are not: -1234567 becomes '123.46', -3.456 becomes
  // '3.46'. Changes drop their sign, which `hasFallen` keeps.
  const items = profitAnalysis(profit, true);
  expect(items.map(({ title }) => title)).toEqual(['本年收入', '本年成本', '本年利润', '本年利润率']);
  expect(items[1]).toMatchObject({ value: '12,345.68', change: '123.46', hasFallen: true, unit: '万元' });
  expect(items[3]).toMatchObject({ value: '12.5', change: '3.46', hasFallen: true, unit: '%' });
  // Income loses its minus, profit and its rate keep theirs. The cost is left out and so reads
  // 'NaN'.
  const loss = { CurIncome: -10000, CurProfit: -2000000, ProfitChange: -10000, CurProfitRatio: -12.5 };
  const losses = profitAnalysis(loss, true);
  expect(losses.map(({ value }) => value)).toEqual(['1.00', 'NaN', '-200.00', '-12.5']);
  expect(losses[2]).toMatchObject({ change: '1.00', hasFallen: true });

  expect(tile(1, '生产逾期预警')).toEqual({ look: 'normal', figure: '62831.9', name: '生产逾期预警' });
  expect(tile(2, '库存周转率预警')).toMatchObject({ look: 'yellow', figure: '62831.90天/次' });
  // A flag other than 1 or 2 falls back to blue. The actual amount is divided by 10,000, whereas
  // the target in the name stays 40.
  expect(tile(3, '销售目标预警')).toEqual({ look: 'blue', figure: '6.28', name: '目标:40天/次' });
});

/**
 * Just what the tests read. Chart options also allow lists of axes and single series, hence the
 * casts.
 */
interface Drawn {
  xAxis: { data: string[] };
  series: { data: number[] };
}

test('the comparison has five bars and one for all others; months say their year once', () => {
  const list = [1, 8, 3, 4, 5, 6, 7, 2].map((size) => ({ CompareName: `区${size}`, TotalMoney: size * 1e4 }));
  const { xAxis, series } = initSalesCanvas(list) as Drawn;
  expect(xAxis.data).toEqual(['区8', '区7', '区6', '区5', '区4', '其他']);
  // The five largest stand in falling order, and the last bar adds up the rest: 3 + 2 + 1 = 6.
  expect(series.data).toEqual([8, 7, 6, 5, 4, 6]);
  const totals = [null, 'x', '1,200', 20000].map((TotalMoney, place) => ({
    CompareName: `${place}`,
    TotalMoney,
  }));
  // The names are the original places, which shows the order: 2, then 0.12 from '1,200', null as
  // 0, and the unreadable amount last.
  expect(initSalesCanvas(totals)).toMatchObject({
    xAxis: { data: ['3', '2', '0', '1'] },
    series: { data: [2, 0.12, 0, Number.NaN] },
  });
  const months = ['2024-11', '2024-12', '2025-01'].map((Month) => ({ Month }));
  expect((initCashCanvas1(months) as Drawn).xAxis.data).toEqual(['2024年11月', '12月', '1月']);
});

test('the label of a slice stays where it has room, and its line runs under it', () => {
  const labelRect = { x: 4, y: 10, width: 50, height: 26 };
  // The line drops to one below the label, 10 + 26 + 1 = 37, and ends at its left edge, 4. Its
  // start at the slice doesn't move.
  const labelLinePoints = [[100, 40], [90, 23], [58, 23]]; // prettier-ignore
  expect(labelOnLine({ labelRect, labelLinePoints } as Parameters<typeof labelOnLine>[0])).toEqual({
    labelLinePoints: [[100, 40], [90, 37], [4, 37]], // prettier-ignore
  });
});

test('a refresh takes the language that the host keeps by then', async () => {
  const page = open();
  expect([page.language, window.loadWord('本年')]).toEqual(['cn', '本年']);
  expect([window.language, window.jsonObj]).toEqual(['', {}]);
  fake.store.language = languageText({ 本年: 'This year' });
  page.init();
  // No settling is needed, as `init` reads the language before it asks for figures. A word without
  // a translation, like 本月 below, stays as it is.
  expect([window.language, window.jsonObj]).toEqual([fake.store.language, { 本年: 'This year' }]);
  expect([page.language, window.loadWord('本年'), window.loadWord('本月')]).toEqual([
    'en',
    'This year',
    '本月',
  ]);
  // Languages with blanks between words have one behind a number, too.
  expect(renderRank2([{ InventoryDays: 6 }])[0]!.notes).toEqual(['6.00 天/次']);
});
