/*
 * Runs the statistic pages for real against a faked host and a mocked post. A test puts its
 * answers into the shared table, opens a page with a document whose tabs it names, lets the
 * promises run out, and then compares the state of the page with the questions that were posted.
 * Answers are looked up by a piece of the question, so a test can change what the server says
 * between two steps. The table, the mock and the fake host are shared by the tests, which is why
 * the first two are set anew before each one.
 */
import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import SortBar from '@/list/SortBar.vue';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { BarStatistics } from './bar-statistics';
import { ExpenseStatistics } from './expense-statistics';
import { ListStatistics } from './list-statistics';
import { ProductStatistics } from './product-statistics';
import { ReportStatistics } from './report-statistics';
import { RingStatistics } from './ring-statistics';
import type { Statistic } from './statistic';
import type { StatisticsPage } from './statistics-page';

// Vitest lifts this call above the imports, so the pages get the mocked post as well. The other
// exports of the module stay real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const root = 'http://erp.example/sysa/';
let fake: FakePage;

type Answer = object | Error;
/** What the server answers, by what the address and the action of a question hold. */
let answers: Record<string, Answer>;

/**
 * The two named fields of the layout come back in the expectations: the unit, and a name with a
 * period, as in 交通费TOP5 and 本月. What is given in more is spread last and replaces cols, layout or
 * page as a whole, not in part.
 */
const table = (rows: unknown[][], more: object = {}) => ({
  header: { status: 0 },
  body: {
    source: {
      table: {
        cols: ['c0', 'c1', 'money1', 'c3', 'c4'].map((id) => ({ id })),
        rows,
        layout: {
          url: 'records.asp?a=1',
          action: '_url',
          fields: [
            { caption: 'unit', text: '元' },
            { id: '交通费', text: '本月' },
          ],
        },
        page: { pagecount: 1, pageindex: 1, pagesize: 20, recordcount: rows.length },
        ...more,
      },
    },
  },
});
/** Entries a to j, each with a name in the first cells and a share in the fourth. */
const entries = (from: number, to: number) =>
  [...'abcdefghij']
    .slice(from, to)
    .map((name, place) => [name, `${name}1`, '12,000', '2024-01-01', `${place}`]);

/**
 * Starts a page as the host would. Each value makes one tab with an address of its own, t0.asp,
 * t1.asp and so on; an empty list makes a report without tabs.
 */
async function open<Page extends Statistic>(state: Page, values: string[], url = `${root}doc.asp?x=1`) {
  const group = values.map((value, place) => ({ caption: `tab${place}`, value, url: `t${place}.asp?t=1` }));
  const qvml = { header: {}, body: { report: { caption: '统计', group, tools: [{}] } }, url };
  fake = openFakePage({ qvml } as object, { session: 's1' });
  info.hosturl = root.slice(0, -1);
  ui.toast = vi.fn();
  // The page has to be started through the proxy. Its methods then write to the proxy too, and a
  // component mounted on its state sees the changes.
  const page = reactive(state) as Page;
  page.onPageLoad();
  await settle();
  return page;
}

/** Lets all answers come in. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

async function choose(page: StatisticsPage, index: number): Promise<void> {
  // Forgets the calls but keeps the implementation, so that the next look at the questions begins
  // with this tab.
  posted.mockClear();
  page.tablineCur({ ...page.tabs[index]!, index });
  await settle();
}

/** What was asked since the last tab was chosen: the address below the root, the action and the values. */
const asked = () =>
  posted.mock.calls.flatMap(([url, body]) => {
    // A question whose body is plain text is left out of the list. The others read like t1.asp?t=1
    // chart.list3 pageIndex=1.
    if (typeof body === 'string') return [];
    const { action, pairs } = readEnvelope(body);
    const values = pairs.map(([name, value]) => `${name}=${String(value)}`);
    return [[url.replace(root, ''), action, ...values].join(' ')];
  });

beforeEach(() => {
  // The usual chart has one column: its period, an amount with a thousands separator, and the two
  // days that bound it.
  answers = { stype: table([['1', '1,200.5', 'd1', 'd2']]), adsearch: { body: { bill: { groups: [] } } } };
  posted.mockReset().mockImplementation(async (url, body) => {
    const question = url + (typeof body === 'string' ? body : JSON.stringify(body));
    // The first key that occurs in the address or the body wins, in the order in which the keys
    // were added. A question with stype therefore gets the chart even if a test has added an
    // answer for the address of its tab. Where no key fits, five entries are answered.
    const key = Object.keys(answers).find((part) => question.includes(part));
    const answer = answers[key ?? ''] ?? table(entries(0, 5));
    // An error in the table becomes a rejected promise, as the function is async.
    if (answer instanceof Error) throw answer;
    return answer;
  });
});

test('products: the chart comes from the address of the document, rankings from their tabs', async () => {
  const page = await open(new ProductStatistics(), ['1', '7', '6']);
  expect(asked()).toEqual(['doc.asp?x=1&stype=1 chart.bar']);
  expect(page).toMatchObject({ view: 'chart', totalNum: '1,200.5', unit: '元', dates: '本月' });
  expect(page.chartObj).toMatchObject({ ydata: [1200.5], yID: [{ tdate1: 'd1', tdate2: 'd2' }] });

  await choose(page, 1);
  expect(asked()).toEqual(['t1.asp?t=1 chart.list3 pageIndex=1']);
  // Five rows have come, hence TOP5. The first three entries stand on the podium and the other two
  // in the list below.
  expect(page.objQIta).toMatchObject({ rankName: '交通费TOP5', isProgbar: true, typeDate: '本月' });
  expect(page.topArr.map(({ name }) => name)).toEqual(['a1', 'b1', 'c1']);
  expect(page.downArr).toEqual([
    { name: 'd1', value: '1.20万' },
    { name: 'e1', value: '1.20万' },
  ]);

  await choose(page, 2);
  expect(page.topArr[0]).toEqual({ name: 'a1', value: '1.20万' });
  page.listobjBtn(page.topArr[0]!);
  // Tapping the entry has added nothing here: the question for the ranking is still the only one.
  expect(asked()).toEqual(['t2.asp?t=1 chart.bar pageIndex=1']);

  await choose(page, 0);
  // The address of the tab is told of the chart, while the figures still come from the address of
  // the document. Sets are compared because neither the order nor a repeated question matters.
  expect(new Set(asked())).toEqual(
    new Set(['t0.asp?t=1&stype=1 chart.bar', 'doc.asp?x=1&stype=1 chart.bar']),
  );
  expect(page).toMatchObject({ view: 'chart', types: 1 });
});

test('expenses: charts come from the address of their tab, and the sixth has rankings that the server lists', async () => {
  const page = await open(new ExpenseStatistics(), ['', '', '', '', '', '']);
  await page.typeClick(2);
  // A period of 2 means weeks, so the first cell, 1, gets the word for week behind it.
  expect(page.chartObj.xdata).toEqual(['1周']);
  await choose(page, 3);
  // The period is still 2 when the tab is chosen, and goes back to days only in the next tick.
  // That is why both periods are asked for.
  expect(asked()).toContain('t3.asp?t=1&stype=2 chart.bar');
  expect(asked()).toContain('t3.asp?t=1&stype=1 chart.bar');

  answers['t5.asp'] = {
    body: {
      report: {
        group: [
          { caption: 'A', url: 'a.asp' },
          { caption: 'B', url: 'b.asp' },
        ],
      },
    },
  };
  expect(page.objQIta.tyoeMon).toBe('费用类型：使用');
  await choose(page, 5);
  // The first answer holds rankings instead of rows. They are numbered from 1, and the first is
  // opened at once, which makes the second question.
  expect(asked()).toEqual(['t5.asp?t=1 chart.bar pageIndex=1', 'a.asp chart.list pageIndex=1']);
  expect(page.objQIta).toMatchObject({ tyoeMon: '交通费', tabZuArr: [{ type: 1 }, { type: 2 }] });
  expect(page.topArr[0]).toEqual({ name: 'a', value: '1.20万元' });

  posted.mockClear();
  page.conditionChange({ kind: '3' });
  await settle();
  // A search stays with the ranking that is chosen and doesn't ask for the list of rankings again.
  // The page number is put behind the conditions.
  expect(asked()).toEqual(['a.asp chart.list kind=3 pageIndex=1']);
});

test('rankings that are listed after the user has moved on are left alone', async () => {
  const page = await open(new ExpenseStatistics(), ['', '', '', '', '', '']);
  answers['t5.asp'] = { body: { report: { group: [{ caption: 'A', url: 'a.asp' }] } } };
  posted.mockClear();
  page.tablineCur({ ...page.tabs[5]!, index: 5 });
  // No waiting in between: the list of rankings for the sixth tab arrives when the third is
  // already current, and must not open its first ranking.
  page.tablineCur({ ...page.tabs[2]!, index: 2 });
  await settle();
  expect(page).toMatchObject({ view: 'chart', parmobj: { url: 't2.asp?t=1' } });
  expect(asked()).not.toContain('a.asp chart.list pageIndex=1');
});

test('a ranking that comes late does not stand for another one, even if that fails', async () => {
  const page = await open(new ReportStatistics(), ['1', '3', '6']);
  const group = ['a', 'b'].map((caption) => ({ caption, url: `${caption}.asp` }));
  answers['t1.asp'] = { body: { report: { group } } };
  // Set after the chart of the first tab has loaded, so a later question for a chart gets an
  // answer without figures.
  answers.stype = { body: {} };
  await choose(page, 1);
  expect(page.topArr).toHaveLength(3);
  // Nobody misses a chart that isn't shown.
  expect(ui.toast).not.toHaveBeenCalled();
  answers['b.asp'] = new Error('failed');
  const [first, second] = page.objQIta.tabZuArr;
  // Not awaited, so that both rankings are under way together. The answer for the first finds that
  // another ranking has begun and is dropped; the second fails, and the list stays empty.
  void page.typezu(first!);
  await page.typezu(second!);
  await settle();
  expect([page.dataArr, page.listLoading.hasFailed]).toEqual([[], true]);

  // Records of other entries are not behind these.
  expect(page.listUrl).toBe('records.asp?a=1');
  // Choosing a tab clears the address of the records. As this ranking fails, nothing puts a new
  // one in its place.
  answers['t2.asp'] = new Error('failed');
  await choose(page, 2);
  expect(page.listUrl).toBe('');
});

test('conditions go with a search, and end with the next period; bars keep those that they were made with', async () => {
  answers.adsearch = { body: { bill: { groups: [{ fields: [{ dbname: 'kind' }] }] } } };
  const page = await open(new ReportStatistics(), ['1', '7']);
  expect(page.sortData.condition).toEqual([{ dbname: 'kind' }]);
  posted.mockClear();
  page.conditionChange({ kind: 2, title: '' });
  await settle();
  // Three conditions, because the search adds searchMode=1 to the two that were given. An empty
  // value such as that of title is sent too.
  expect(page.chartObj.paramsPOP).toHaveLength(3);
  await page.typeClick(3);
  expect(asked()).toEqual([
    't0.asp?t=1&stype=1 chart.bar kind=2 title= searchMode=1',
    't0.asp?t=1&stype=3 chart.bar',
  ]);
  answers.stype = new Error('failed');
  await page.typeClick(4);
  expect([page.orgdata, page.chartObj.xdata, page.chartLoading.hasFailed]).toEqual([null, [], true]);
});

test('the filter sheet begins anew when a period ends the filter; until then, what was set there stays', async () => {
  answers.adsearch = { body: { bill: { groups: [{ fields: [{ dbname: 'title', uitype: 'textbox' }] }] } } };
  const page = await open(new ReportStatistics(), ['1', '1']);
  const sheet = mount(SortBar, { props: { datas: page.sortData } });
  const [title] = page.sortData.condition;
  title!.value = '甲公司';
  await page.typeClick(2);
  // Nothing was narrowed yet, so the change of period leaves the conditions alone, and with them
  // what has been typed but not searched for.
  expect(title!.value).toBe('甲公司');
  page.conditionChange({ title: '甲公司' });
  await settle();
  expect(title!.value).toBe('甲公司');
  posted.mockClear();
  await page.typeClick(3);
  // Now a filter was in force. Dropping it hands the sheet a new array of the same conditions,
  // upon which the value is cleared in place. The single call is the chart; the conditions aren't
  // fetched again.
  expect([title!.value, posted.mock.calls.length]).toEqual(['', 1]);
  sheet.unmount();
});

test('the title of a ranking by turnover counts all rows that have come', async () => {
  const paging = { pagecount: 3, pageindex: 1, pagesize: 4, recordcount: 10 };
  answers.list3 = table(entries(0, 4), { page: paging });
  const page = await open(new ReportStatistics(), ['1', '7']);
  await choose(page, 1);
  await page.pulldownon();
  answers.list3 = table(entries(8, 10), { page: paging });
  await page.pulldownon();
  // 4 rows of the first page, 4 of the second and 2 of the third make 10. A refresh begins the
  // count anew, so the title below says 2.
  expect(page.objQIta.rankName).toBe('交通费TOP10');
  await page.pullupon();
  expect(page.objQIta.rankName).toBe('交通费TOP2');
});

test('the kind of a view may come as a number', async () => {
  const page = await open(new ReportStatistics(), [1, 6] as unknown as string[]);
  await choose(page, 1);
  expect(page.topArr[0]).toEqual({ name: 'a1', value: '1.20万' });
});

test('a tab that shows nothing has nothing to search in', async () => {
  const page = await open(new ReportStatistics(), ['1', '9']);
  await choose(page, 1);
  posted.mockClear();
  page.conditionChange({ kind: 2 });
  expect([page.view, asked()]).toEqual([undefined, []]);
});

test('the warnings that the address names are shown first, each in its colour', async () => {
  answers['t1.asp'] = table([
    ['', 'a', '9%', '', '#f00'],
    ['', 'b', '5%', '', ''],
  ]);
  // Built without the helper, since the captions and the type in the address decide here which tab
  // comes first.
  const page = new ReportStatistics();
  const group = [
    { caption: '上限预警排行', value: '1' },
    { caption: '下限预警排行', value: '8', url: 't1.asp' },
  ];
  const document = { body: { report: { group } }, url: `${root}doc.asp?type=71` } as unknown as PageDocument;
  fake = openFakePage({ qvml: document });
  const shown = reactive(page) as ReportStatistics;
  shown.onPageLoad();
  await settle();
  expect([shown.tabIndex, shown.objQIta.header[2]]).toEqual([1, '紧急度']);
  expect(shown.topArr).toEqual([
    { name: 'a', value: '9%', MobBgColor: '#f00' },
    { name: 'b', value: '5%', MobBgColor: '#282837' },
  ]);
});

test('a ranking is loaded page by page: one that failed comes again, and a refresh replaces all', async () => {
  answers.hopper = table(entries(0, 4), {
    cols: [{}, {}, { id: 'num1' }],
    page: { pagecount: 3, pageindex: 1, pagesize: 4, recordcount: 10 },
  });
  const page = await open(new ListStatistics(), []);
  expect([page.topArr.length, page.downArr.length, page.hasmore]).toEqual([3, 1, true]);
  expect(page.topArr[0]).toEqual({ name: 'a', value: '1.20万元', tdate1: '2024-01-01', tdate2: '0' });

  const good = answers.hopper;
  // Lets one load fail and then puts the good answer back. The answer is picked when the question
  // is posted, so a load that is still running keeps its failure.
  const failing = async (load: () => Promise<void>) => {
    answers.hopper = new Error('failed');
    await load();
    answers.hopper = good;
  };
  await failing(() => page.pulldownon());
  posted.mockClear();
  // The page number moves on only when rows have come, so the second page is asked for again and 4
  // rows become 8.
  await page.pulldownon();
  expect(page.dataArr).toHaveLength(8);
  await failing(() => page.pullupon());
  await page.pulldownon();
  expect(page.dataArr).toHaveLength(12);
  // Unlike a failed refresh, which leaves the rows and their page number, a new search empties the
  // ranking first. With no page count known, the next pull asks for page 1 and not for page 2.
  await failing(async () => page.conditionChange({}));
  await settle();
  await page.pulldownon();
  // The list begins after the first failure: page 2 again, the failed refresh, page 3, the failed
  // search, and page 1 once more.
  expect(asked()).toEqual([2, 1, 3, 1, 1].map((place) => `doc.asp?x=1 chart.hopper pageIndex=${place}`));
  expect(page.dataArr).toHaveLength(4);

  answers.hopper = table(entries(0, 2), { cols: [{}, {}, { id: 'num1' }] });
  await page.pullupon();
  expect([page.topArr.length, page.downArr.length, page.hasmore]).toEqual([2, 0, false]);
});

test('an answer without figures is told of; one that tells of the end of the session logs out once', async () => {
  answers.hopper = { header: { status: 0 }, body: {} };
  const page = await open(new ListStatistics(), []);
  expect(ui.toast).toHaveBeenCalledTimes(1);
  expect(page.listLoading.hasFailed).toBe(true);
  answers.hopper = { header: { status: 0, message: '会话异常，请重试' }, body: {} };
  // Reads off what the host was asked until now, so that the last line sees the log-out alone. Two
  // refreshes get the same answer, yet the host is asked once.
  fake.asked();
  await page.pullupon();
  await page.pullupon();
  expect(fake.asked()).toEqual([['logOut']]);
});

test('categories stand from the last row down, with the conditions of the search', async () => {
  answers.hopper = table(
    [
      ['A', '100', 'd1', 'd2'],
      ['B', '2,500', 'd3', 'd4'],
      ['C', '30,000', 'd5', 'd6'],
    ],
    { cols: ['c0', 'money1', 'tdate1', 'c3'].map((id) => ({ id })) },
  );
  const page = await open(new BarStatistics(), ['', '']);
  // The amounts 100, 2,500 and 30,000 add up to 32,600, which is written as 3.26万.
  expect(page).toMatchObject({ totalNum: '3.26万', unit: '元' });
  page.conditionChange({ Status: 1 });
  await settle();
  expect(page.chartObj).toEqual({
    xdata: ['C', 'B', 'A'],
    ydata: [30000, 2500, 100],
    yID: [
      { tdate1: 'd5', tdate2: 'd6' },
      { tdate1: 'd3', tdate2: 'd4' },
      { tdate1: 'd1', tdate2: 'd2' },
    ],
    barUrl: 'records.asp?a=1',
    paramsPOP: [{ id: 'Status', val: 1 }],
  });
  posted.mockClear();
  answers.hopper = table([['A', '', '100']]);
  // On this page the number picks a tab, counted from 1, and no period: 2 leads to t1.asp. The
  // condition of the search before is gone from the question.
  page.typeClick(2);
  await settle();
  expect(asked()).toEqual(['t1.asp?t=1 chart.hopper']);
  // Without days, only the list itself says what is behind a bar.
  expect(page.chartObj).toMatchObject({ ydata: [100], yID: [] });
});

test('a report without tabs has nothing to show, and asks for nothing', async () => {
  expect(await open(new BarStatistics(), [])).toMatchObject({ orgdata: [], chartObj: { xdata: [] } });
  expect(await open(new ReportStatistics(), [])).toMatchObject({ view: undefined });
  // Read once for both pages, as the calls aren't cleared between them.
  expect(asked()).toEqual([]);
});

test('each currency with amounts has a ring, in which all of them are parts', async () => {
  const parts = ['T1', 'T2', 'T3'].map((caption, place) => ({ caption, text: `{@V_${place}}` }));
  answers.stype = table(
    [
      ['人民币', 'RMB', '100', '0', '-50'],
      ['美元', 'USD', '0', '', '0'],
    ],
    {
      cols: ['c0', 'bzCode', 'V_0', 'V_1', 'V_2'].map((id) => ({ id })),
      layout: { fields: [{}, { text: '本月' }, ...parts] },
    },
  );
  const page = await open(new RingStatistics(), []);
  expect(page).toMatchObject({ isDate: true, dates: '本月' });
  const data = [
    { value: 100, name: 'RMB 100\nT1' },
    { value: 50, name: 'RMB 50\nT3' },
  ];
  // A ring shows sizes, so -50 is a part of 50, while the sum keeps the sign: 100 - 50 = 50. The
  // part of zero is left out, and the second currency has no amounts and gets no ring.
  expect(page.chartObj).toEqual([{ data, sum: '50', sort: '人民币', bzCode: 'RMB' }]);
});
