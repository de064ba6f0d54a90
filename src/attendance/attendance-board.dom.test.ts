import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { AttendanceBoard } from './attendance-board';
import { attendanceKinds, barLabel, barOptions, gaugeOptions, type Summary } from './board-charts';
import { rangeOf } from './board-dates';
import { shownDepartments } from './departments';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

test.each([
  // A Sunday, and the first days of a year.
  [new Date(2026, 4, 10), ['2026-5-10', '2026-05-4', '2026-05-01', '2026-01-01']],
  [new Date(2027, 0, 2), ['2027-1-2', '2026-12-28', '2027-01-01', '2027-01-01']],
])('on %s the periods begin at %j', (today, starts) => {
  expect(starts.map((_, period) => rangeOf(period, today).startV)).toEqual(starts);
});

test.each([
  ['abcdefg', 6, 'abc\ndef\n…'],
  ['abcde', 6, 'abc\nde'],
  ['abcdefghi', 4, 'abcdefghi'],
  ['abcdefghijk', 4, 'abcde\nfghij\n…'],
])('the label %s among %i bars', (label, bars, shown) => expect(barLabel(label, bars)).toBe(shown));

test('the more bars there are, the smaller are their labels', () => {
  openFakePage();
  const Kqlist = Array.from({ length: 6 }, () => ({ CoordY1: 1 }));
  const sizes = [3, 4, 6].map((count) => {
    const { xAxis } = barOptions({ Kqlist: Kqlist.slice(0, count) }, attendanceKinds[0]!);
    return (xAxis as { axisLabel: { fontSize: number } }).axisLabel.fontSize;
  });
  expect(sizes).toEqual([10, 8, 8]);
});

test('half of the gauge stays free, also when the counts come as texts', () => {
  openFakePage();
  const { series } = gaugeOptions({ YdCount: '10', SdCount: '4' } as unknown as Summary);
  const values = (series as { data: { value: unknown }[] }).data.map(({ value }) => Number(value));
  expect(values).toEqual([4, 6, 10]);
});

test('the departments below a closed one are hidden', () => {
  const tree = [0, 1, 2, 1, 0].map((NodeDeep, NodeId) => ({ NodeId, NodeDeep, NodeText: '' }));
  const shown = (...open: number[]) => shownDepartments(tree, open).map(({ place }) => place);
  expect([shown(), shown(0), shown(0, 1), shown(1)]).toEqual([
    [0, 4],
    [0, 1, 3, 4],
    [0, 1, 2, 3, 4],
    [0, 4],
  ]);
});

/** What the service answers to each action, unless a test holds it back. */
const answers: Record<string, (values: Record<string, unknown>) => unknown> = {};
const asked: [action: string, values: Record<string, unknown>][] = [];
let host: FakePage;

async function open(): Promise<AttendanceBoard> {
  host = openFakePage({}, { hosturl: 'http://erp/sysa', session: 's1' });
  window.alert = vi.fn();
  const page = reactive(new AttendanceBoard()) as AttendanceBoard;
  page.onPageLoad();
  await flushPromises();
  return page;
}

beforeEach(() => {
  asked.length = 0;
  Object.assign(answers, {
    InitData: () => ({}),
    GetOrgInfo: () => ({ OrgList: null }),
    GetAttendanceSummary: () => ({ YdCount: 0, SdCount: 0 }),
    GetAttendanceType: () => [{ Id: 9, Text: '年假' }],
    GetReportAnalysis: () => ({ Kqlist: [], Dklist: null }),
  });
  posted.mockImplementation(async (url, envelope) => {
    const action = url.split('actionName=')[1]!;
    const values = Object.fromEntries(readEnvelope(envelope).pairs.slice(1));
    asked.push([action, values]);
    return answers[action]!(values);
  });
});

test('the board begins with today and all departments', async () => {
  const page = await open();
  expect(asked.map(([action]) => action)).toEqual([
    'InitData',
    'GetOrgInfo',
    'GetAttendanceSummary',
    'GetReportAnalysis',
  ]);
  const { startV } = rangeOf(0);
  const dates = { StartTime: startV, EndTime: startV };
  expect(asked[2]![1]).toEqual({ SourceType: '', SourceId: '', ...dates });
  expect(asked[3]![1]).toEqual({
    SourceType: '0',
    SourceId: '0',
    ReportType: 4,
    SearchType: '0',
    ...dates,
    TopNum: 5,
  });
  expect([page.gauge, page.bars, page.ring].every(Boolean)).toBe(true);
  // No one was late.
  expect(page.bars!.yAxis).toMatchObject([{ min: 0, max: 5 }, {}]);
});

test('without an answer to begin with, the user is told to log in again', async () => {
  answers.InitData = () => undefined;
  await open();
  expect(window.alert).toHaveBeenCalledWith('数据初始化失败，请退出重新登录！');
  expect(asked.length).toBe(1);
});

test('only the newest kind of attendance is drawn, however late the others come', async () => {
  const page = await open();
  let bring: ((kinds: object[]) => void) | undefined;
  answers.GetAttendanceType = () => new Promise((resolve) => (bring = resolve));
  page.chooseKind(4);
  await flushPromises();
  page.chooseKind(1);
  await flushPromises();
  const { bars } = page;
  bring!([{ Id: 9, Text: '年假' }]);
  await flushPromises();
  expect([page.partName, page.bars === bars]).toEqual([undefined, true]);
  expect(asked.at(-1)).toMatchObject(['GetReportAnalysis', { ReportType: '5', SearchType: '0' }]);

  answers.GetAttendanceType = () => [{ Id: 9, Text: '年假' }];
  page.chooseKind(4);
  await flushPromises();
  expect([page.partName, asked.at(-1)![1].SearchType]).toEqual(['年假', 9]);
});

test('the sheet applies its choice when the dates are right', async () => {
  const page = await open();
  page.openFilter();
  page.chooseDepartment({ NodeId: 3, NodeText: '生产部', NodeDeep: 0 });
  page.datesKq = { startV: '2026-05-10', endV: '2026-5-9' };
  page.confirmFilter();
  expect(window.alert).toHaveBeenCalledWith('起始时间不能晚于结束时间!');
  expect(page.showFilter).toBe(true);
  page.datesKq.startV = '2026-05-09';
  page.confirmFilter();
  await flushPromises();
  expect([page.showFilter, page.scopeName]).toEqual([false, '生产部']);
  expect(asked.at(-2)).toMatchObject(['GetAttendanceSummary', { SourceId: '3', StartTime: '2026-05-09' }]);
});

test('an answer that tells of the end of the session has the host log out, and draws nothing', async () => {
  answers.GetAttendanceSummary = () => ({ header: { status: 0, message: '会话异常' } });
  const page = await open();
  expect(host.calls).toContainEqual(['ServiceManager', 'logOut', '[null]']);
  expect(page.gauge).toBeUndefined();
});
