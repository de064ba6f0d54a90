import { flushPromises } from '@vue/test-utils';
import { reactive } from 'vue';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { receive, summary } from '@/list/fake-list';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import type { PageDocument, SourceTable } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { type CalendarMethods, dayResult, type PeriodKind, type PeriodResult } from './calendar';
import { monthGrid, monthWeeks } from './calendar-dates';
import { ScheduleHome } from './schedule-home';
import { gridRange, periodRange, readPlans } from './schedule-home-plans';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const root = 'http://erp/app/sysa';
const plans = 'mobilephone/officemanage/plan/';

/** What the server answers, by a part of the address; the newest entry counts. */
let answers: [part: string, answer: () => unknown][];
const tableOf = (rows: unknown[][], more: SourceTable = {}) => ({
  header: { status: 0 },
  body: { source: { table: { rows, ...more } } },
});

interface Sent {
  /** Behind the host URL. */
  url: string;
  values: Record<string, unknown>;
  model?: string;
}
let sent: Sent[];
const asked = () => sent.splice(0);

beforeEach(() => {
  openFakePage();
  sent = [];
  answers = [['', () => tableOf([])]];
  vi.mocked(post).mockImplementation(async (url, body) => {
    const { values, model } = readEnvelope(body);
    sent.push({ url: url.replace(`${root}/`, ''), values, model });
    return answers.findLast(([part]) => url.includes(part))![1]() as never;
  });
});

const calendar = {
  isWeekDay: false,
  weekInfo: { list: [], currWeek: 0 },
  monthInfo: { list: [], currMonth: 0 },
  setYearMonth: vi.fn(),
  selectDateTime: vi.fn(),
  generateMonth: vi.fn(),
  getResult: vi.fn(),
  getWeekInfo: vi.fn(),
} satisfies CalendarMethods;

let fake: FakePage;
function open(store: Record<string, string> = {}): ScheduleHome {
  const icoview = ['day', 'week', 'month', 'year'].map((url) => ({ caption: url, url: `${url}.asp?sort=0` }));
  const home = { groups: [{ fields: [{ source: { icoview } }] }] };
  const body = { model: 'home', action: 'init', home };
  const qvml = { header: {}, body, url: `${root}/home.asp`, hasScanf: true };
  fake = openFakePage({ qvml: qvml as PageDocument }, { hosturl: root, session: 's1', ...store });
  info.hosturl = root;
  ui.toast = vi.fn();
  ui.CQVMLPageHandle = vi.fn();
  const page = reactive(new ScheduleHome()) as ScheduleHome;
  page.$refs.calendar = calendar;
  page.$refs.dialog = { creatDialog: vi.fn() };
  window.newApp = page as unknown as PageRoot;
  page.onPageLoad();
  return page;
}

const day = (year: number, month: number, date: number) => dayResult(new Date(year, month - 1, date));

describe('the days for which plans are asked', () => {
  test.each<[PeriodKind, PeriodResult, string, string]>([
    ['day', day(2023, 12, 31), '2023-12-31', '2024-1-1'],
    ['day', day(2024, 1, 31), '2024-01-31', '2024-2-1'],
    ['week', day(2023, 12, 5), '2023-12-1', '2024-1-1'],
    ['month', day(2024, 5, 5), '2024-1-1', '2025-1-1'],
    ['year', 2024, '2024-01-01', '2025-01-01'],
  ])('of a %s', (kind, period, date1_0, date1_1) => {
    expect(periodRange(kind, period)).toEqual({ date1_0, date1_1 });
  });

  test('of a month as it is shown', () => {
    expect(gridRange(monthGrid(new Date(2023, 5, 9)))).toEqual({ date1_0: '2023-5-28', date1_1: '2023-7-9' });
    expect(gridRange(monthGrid(new Date(2023, 9, 9)))).toEqual({
      date1_0: '2023-10-1',
      date1_1: '2023-11-12',
    });
  });
});

const read = (kind: PeriodKind, ...times: string[]) =>
  readPlans(
    times.map((time) => [time]),
    kind,
    day(2023, 6, 1),
    monthWeeks(new Date(2023, 5, 1)),
  ).map(({ label, head, place }) => [label, head, place]);

test('plans are called by their time, week, month or year', () => {
  expect(
    read('day', '2023-06-19 16:09—17:09', '2023-06-19 16:09—18:00', '2023-06-26 08:56—2023-06-27 09:56'),
  ).toEqual([
    ['16:09—17:09', '16:09', undefined],
    ['16:09—18:00', '', undefined],
    ['2023-06-26 08:56—2023-06-27 09:56', '08:56', undefined],
  ]);
  const week = '2023年6月 第二周 (06.05-06.11)';
  expect(read('week', '2023-06-05—2023-06-11', '2020-01-01—')).toEqual([
    [week, week, 1],
    ['2020-01-01—', '2020-01-01—', undefined],
  ]);
  expect(read('month', '2023-06-01—2023-06-30')[0]).toEqual(['2023年06月', '2023年06月', 5]);
  expect(read('year', '2022-01-01—2022-12-31')[0]![0]).toBe('2022年');
});

const grid = () => monthGrid(new Date(2024, 5, 1));
const row = (...cells: [place: number, text: string][]) => {
  const made: string[] = Array.from({ length: 16 }, () => '');
  for (const [place, text] of cells) made[place] = text;
  return made;
};

describe('the calendar', () => {
  test('a day has its plans, and the month its marks; a late answer for another day is dropped', async () => {
    const page = open();
    expect(JSON.parse(fake.store.viewCurObj!)).toEqual({ onesID: 'rc', twosID: '' });
    let answerFirst!: (answer: object) => void;
    answers.push(['day', () => new Promise((resolve) => (answerFirst = resolve))]);
    page.changedate(day(2024, 6, 12), 'day');
    const plan = row(
      [0, '2024-06-13 09:00—10:00'],
      [1, '已完成'],
      [3, '晨会'],
      [14, 'open.asp'],
      [15, 'delete.asp'],
    );
    answers.push(['day', () => tableOf([plan])]);
    page.changedate(day(2024, 6, 13), 'day', grid());
    await flushPromises();
    answerFirst(tableOf([]));
    await flushPromises();
    expect(page.orgdata).toMatchObject([
      { text: '晨会', status: 'done', url: 'open.asp', deleteUrl: 'delete.asp' },
    ]);
    expect(page.startarr).toEqual([{ date1: '2024-6-13', status: '已完成' }]);
    expect(asked()).toMatchObject([
      { values: { date1_0: '2024-06-12' } },
      {
        url: 'day.asp?sort=0&IsSelf=1',
        model: 'report',
        values: { pageIndex: 1, pageSize: 1000, date1_0: '2024-06-13', date1_1: '2024-6-14' },
      },
      { values: { date1_0: '2024-5-26', date1_1: '2024-7-7' } },
    ]);

    // Another day whose plans can't be loaded doesn't keep those of this one.
    answers.push(['day', () => Promise.reject(new Error('offline'))]);
    page.changedate(day(2024, 6, 14), 'day', grid());
    await flushPromises();
    expect([page.orgdata, page.plansLoading.hasFailed]).toEqual([null, true]);

    // Another try also brings the marks, which may have failed with the plans.
    answers.push(['day', () => tableOf([row([0, '2024-06-14 09:00—10:00'], [1, '待完成'])])]);
    await page.plansLoading.retry();
    await flushPromises();
    expect(page.startarr).toEqual([{ date1: '2024-6-14', status: '待完成' }]);
  });

  test('a plan is opened, or deleted when the user agrees; one that may not be changed says so', async () => {
    const page = open();
    const base = { label: '', head: '', title: '', text: '' };
    await page.editList({ ...base, url: 'open.asp', deleteUrl: '' });
    expect(ui.CQVMLPageHandle).toHaveBeenCalledWith(expect.anything(), `${root}/open.asp`);
    page.changedate(day(2024, 6, 13), 'day', grid());
    asked();
    page.rcdelBtn({ ...base, url: '', deleteUrl: 'delete.asp' });
    page.editList({ ...base, url: '', deleteUrl: '' });
    expect(page.$refs.dialog!.creatDialog).toHaveBeenLastCalledWith({ content: '当前日程内容不可修改' });
    page.sure();
    expect(asked()).toEqual([]);
    page.rcdelBtn({ ...base, url: '', deleteUrl: 'delete.asp' });
    await page.sure();
    expect(asked().map(({ url }) => url)).toEqual([
      'delete.asp',
      'day.asp?sort=0&IsSelf=1',
      'day.asp?sort=0&IsSelf=1',
    ]);
  });

  test('the weeks of list and calendar follow each other', async () => {
    const page = open();
    const list = document.createElement('ol');
    list.innerHTML = '<li></li><li></li>';
    [0, 300].forEach((offsetTop, place) =>
      Object.defineProperty(list.children[place], 'offsetTop', { value: offsetTop }),
    );
    list.scrollTo = vi.fn() as never;
    page.$refs.planList = list;
    const weeks = monthWeeks(new Date(2024, 5, 1));
    page.weeklist({ list: weeks, currWeek: 0 });
    answers.push(['week', () => tableOf([['2024-06-10—2024-06-16'], ['2024-06-24—2024-06-30']])]);
    page.changedate({ ...weeks[0]!, year: 2024, month: 5 }, 'week');
    await flushPromises();
    expect(calendar.weekInfo.currWeek).toBe(1);
    list.scrollTop = 301;
    page.pageScroll();
    expect(calendar.weekInfo.currWeek).toBe(3);
    page.changejson({ ...weeks[1]!, year: 2024, month: 5 }, 'week');
    expect(list.scrollTo).toHaveBeenCalledWith({ top: 0, behavior: 'smooth' });
    calendar.weekInfo.currWeek = 1;
    page.pageScroll();
    expect(calendar.weekInfo.currWeek).toBe(1);
  });
});

test('a private script asks for plans by what the calendar has kept, and for the marks of a month', async () => {
  const page = open();
  const entry = { caption: '日', url: 'day.asp?sort=0' };
  await page.dataFet(entry, day(2024, 6, 13), 'days');
  await page.datayue(entry, day(2024, 6, 13), 'day', grid());
  expect(asked().map(({ values }) => values)).toEqual([
    { pageIndex: 1, pageSize: 1000, date1_0: '2024-06-13', date1_1: '2024-6-14' },
    { pageIndex: 1, pageSize: 1000, date1_0: '2024-5-26', date1_1: '2024-7-7' },
  ]);
});

test('the end of the session is told to the host once', async () => {
  const page = open();
  const ended = { header: { status: 0, message: '会话异常' } };
  answers.push(['day', () => ended]);
  fake.asked();
  page.changedate(day(2024, 6, 13), 'day', monthGrid(new Date()));
  await flushPromises();
  expect([fake.asked(), page.orgdata]).toEqual([[['logOut']], null]);
});

test('the add button opens the form for what is shown', async () => {
  const page = open();
  const added = async () => {
    await page.addRC();
    return asked().pop()!;
  };
  expect(await added()).toEqual({
    url: `${plans}add.asp`,
    model: 'home',
    values: { ClientHostUrl: `${root}/` },
  });
  page.changedate(day(2024, 6, 13), 'month');
  expect((await added()).url).toBe(`${plans}add_week_month.asp?sort=2`);
  const [, , reports] = page.views;
  page.overType(reports!);
  expect([page.curent, page.subcur]).toEqual(['lb', '']);
  page.suboverType(reports!.list[3]!);
  expect((await added()).url).toBe(`${plans}add_week_month.asp?sort=3`);
});

test('plans by urgency come in four lists, and a single one can be enlarged', async () => {
  const plan = { intro: '<p><img src="/a.png"></p>', status: '已延误', dates: '今天' };
  answers.push(['ListOfPlan', () => (sent.at(-1)!.values.level === '2' ? [plan] : [])]);
  const page = open({ viewCurObj: '{"onesID":"sxx","twosID":"week"}' });
  await flushPromises();
  expect(asked().map(({ url, values }) => [url, values.time, values.level])).toEqual(
    ['4', '3', '2', '1'].map((level) => [
      'http://erp/app/sysn/json/officeManage/plan/ListOfPlan.ashx',
      'week',
      level,
    ]),
  );
  expect(page.siObj.arr1).toEqual([
    { text: '<p><img src="http://erp/a.png?MobTaken=s1"></p>', status: 'delayed', dates: '今天' },
  ]);
  page.bigAll(1);
  expect([page.isBig, asked().length]).toEqual([true, 1]);
  page.bigAll(1);
  expect([page.isBig, asked().length]).toEqual([false, 4]);
});

describe('the reports', () => {
  const cols = Array.from({ length: 20 }, (_, place) => ({ id: `c${place}` }));
  const layout = {
    url: 'open.asp?ord={@c0}',
    action: '{@c4}',
    fields: [
      { text: '{@c1}' },
      { caption: '完成状态', text: '{@c2}' },
      { caption: '评定', text: '{@c3}', type: 'label' },
      { text: '{@c5}', url: 'x.asp', action: '{@c6}' },
    ],
  };
  const row = (id: number, review = '') => {
    const cells = [id, `计划${id}`, '已完成', '', '', '按钮', '_url'];
    return cols.map((_, place) => (place === 13 ? review : (cells[place] ?? '')));
  };
  const page1 = { cols, layout, page: { pagecount: 3, pageindex: 1, recordcount: 5 } };

  async function openReport() {
    const report = {
      caption: '日计划列表',
      tools: [{ caption: '高级检索' }, { caption: '添加' }],
      orderfields: { date: '日期', __defaultsortkey: '-date' },
    };
    answers.push(
      [
        'list.asp',
        () =>
          'pageIndex' in sent.at(-1)!.values
            ? tableOf([row(1), row(2, 'review.asp?ord=2')], page1)
            : { header: {}, body: { report } },
      ],
      [
        'adsearch',
        () => ({
          header: {},
          body: { bill: { groups: [{ fields: [{ dbname: 'who', uitype: 'textbox' }] }] } },
        }),
      ],
    );
    const home = open({ viewCurObj: '{"onesID":"lb","twosID":"rb"}' });
    await vi.waitFor(() => expect(home.reports?.list.length).toBe(2));
    return { home, reports: home.reports! };
  }
  const list = `${plans}list.asp?sort=0&checktype=1`;

  test('a plan is a card with its kind, and a button for its review', async () => {
    const { home, reports } = await openReport();
    expect(asked().map(({ url }) => url)).toEqual([list, `${list}&__msgId=adsearch`, list]);
    expect([home.topbar.topbarTitle, reports.sortData.sorts, reports.sortData.condition.length]).toEqual([
      '日计划列表',
      [{ name: '日期', val: ['+date', '-date'], selVal: '' }],
      1,
    ]);
    expect(reports.searchData.canScan).toBe(true);
    expect(reports.list.map(summary)).toMatchObject([
      {
        titles: ['日计划', '计划1'],
        status: ['已完成 success'],
        lines: { 评定: '' },
        buttons: [['按钮', 'x.asp']],
        url: 'open.asp?ord=1',
      },
      { buttons: [['点评', 'review.asp?ord=2']] },
    ]);
    const classes = ['无需审批', '未审批', '待点评', '进行中', '其他'].map((text) =>
      reports.testStatus(text),
    );
    expect(classes).toEqual(['noneed', 'failed', 'ing', 'ing', '']);
  });

  test('what the list is narrowed by goes on with further pages, and ends with a refresh', async () => {
    const { reports } = await openReport();
    asked();
    const values = async (done: unknown) => {
      await done;
      return asked().pop()!.values;
    };
    receive('onSearchkeyChange', { keywords: '盘点' });
    await flushPromises();
    expect(await values(undefined)).toMatchObject({ __SortKey: '', searchKey: '盘点', pageIndex: 1 });
    expect(await values(reports.conditionChange({ who: '王' }))).toMatchObject({
      who: '王',
      searchKey: '盘点',
    });
    const sorted = { who: '王', __SortKey: '+date', searchKey: '盘点' };
    expect(await values(reports.sortChange('+date'))).toMatchObject({ ...sorted, pageIndex: 1 });

    answers.push(['list.asp', () => Promise.reject(new Error('offline'))]);
    expect(await values(reports.pullDown())).toMatchObject({ ...sorted, pageIndex: 2 });
    answers.pop();
    expect(await values(reports.pullDown())).toMatchObject({ ...sorted, pageIndex: 2 });
    expect(reports.list.length).toBe(4);

    reports.sortData.sorts[0]!.selVal = 0;
    const refreshed = await values(reports.pullUp());
    expect([refreshed.who, refreshed.searchKey, reports.sortData.sorts[0]!.selVal]).toEqual([
      undefined,
      '盘点',
      '',
    ]);
    await reports.listTabChange(undefined, 1);
    expect(asked()[0]).toMatchObject({ url: `${list}&IsMyProcess=1`, values: { pageIndex: 1 } });
    expect([(await values(reports.pullDown())).searchKey, reports.searchData.val]).toEqual(['', '']);
  });

  test('a review is written for a plan, and comes back when it can not be saved', async () => {
    const { home, reports } = await openReport();
    const form = { header: {}, body: { bill: { groups: [{ fields: [{ id: 'intro' }] }] } } };
    answers.push(['review.asp', () => form]);
    await reports.toOtherPage(reports.list[1]!.buttons[0]!);
    expect(home.isDp).toBe(true);
    home.dpmsg = '很好';
    asked();
    answers.push(['review.asp', () => Promise.reject(new Error('offline'))]);
    await home.saveReview();
    expect([home.isDp, home.dpmsg]).toEqual([true, '很好']);
    answers.pop();
    app.sendMessage = vi.fn();
    await home.saveReview();
    expect(asked().pop()).toMatchObject({
      url: 'review.asp?ord=2&__msgid=__sys_dosave',
      values: { intro: '很好' },
    });
    expect(app.sendMessage).toHaveBeenCalledWith('onRefreshMessage');
  });
});
