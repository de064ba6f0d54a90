import { beforeEach, expect, test, vi } from 'vitest';
import type { ListCard } from '@/cards/card';
import { openList, posted, rowOf } from '@/list/fake-list';
import type { ReportTab } from '@/list/report';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

type Row = Parameters<typeof rowOf>[0];

/** What the card of a row shows. */
async function shown(cells: Row, url = 'http://erp/sysn/view/list.ashx', tabs: ReportTab[] = []) {
  const { page } = openList(undefined, { url, header: { numberbit: 2 }, report: { sstabs: tabs } });
  page.groupIndex = Math.max(0, tabs.length - 1);
  posted.mockResolvedValue(rowOf(cells));
  await page.getListData();
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  return summary(page.list[0]!);
}

const summary = ({ avatar, headers, status, fields, buttons }: ListCard) => ({
  avatar: avatar.map(({ text }) => text),
  titles: headers.map(({ text, url }) => (url ? [text, url] : text)),
  status: status.map(({ text, className }) => `${text} ${className.split('-')[2]}`),
  lines: Object.fromEntries(fields.map(({ caption, text }) => [caption, text])),
  buttons: buttons.map(({ text, url }) => [text, url]),
});

const opens = (url: string) => `window.event.stopPropagation();app.OpenUrl('${url}')`;
const links = `<a onclick="${opens('a?x=1')}">质检</a> <a onclick="${opens('b')}">&nbsp;&nbsp;改批</a>`;
const inputs = `<input type="button" value="质检" url="a"><input value="查看" url="b"/>`;
const subject = `<a href="#" onclick='app.OpenUrl("../qc.ashx?ord=1",1)'>ZJ<b>1</b></a>`;
const extra = { dbname: 'extBtn', dbtype: 'none' };
const report = { formathtml: "script:@pHuiBao==1?'汇报':''", mobileui: { linkurl: 'report.ashx' } };

/** What the lists of production have in common. */
const common: Row = {
  0: ['头像', 'a.png'],
  1: ['质检主题', subject],
  2: ['pHuiBao', 1, report],
  3: ['状态', '待审批||【<i>合格</i>】'],
  4: ['生产进度', ''],
  5: ['说明', '@c0与@c6@c6'],
  6: ['数量', 12],
};
const head = {
  avatar: ['a.png'],
  titles: [['ZJ1', 'http://erp/sysn/qc.ashx?ord=1']],
  status: ['待审批 ing', '合格 success'],
};
const lines = { 生产进度: '0.00', 说明: 'a.png与12@c6' };
const date = '2026-12-23 08:30:00';

test('inspections of processes are listed with their results', async () => {
  await import('./scripts/view/producev2/qualitycontrol/procedure/mobileqclist');
  const json = '[{"text":"改批","url":"a"},null,{"text":"查看","url":"b"}]';
  expect(
    await shown({ ...common, 7: ['extBtn', json, extra], 8: ['质检结果', '不合格'], 9: ['质检日期', date] }),
  ).toEqual({
    ...head,
    status: [...head.status, '不合格 failed'],
    lines: { ...lines, 数量: '12', 质检日期: '2026-12-23' },
    buttons: [
      ['汇报', 'report.ashx'],
      ['改批', 'a'],
      ['查看', 'b'],
    ],
  });
  // The button is known by its column, wherever it is shown.
  expect(await shown({ 2: ['pHuiBao', 1, report], 7: ['extBtn', '', extra] })).toMatchObject({
    lines: {},
    buttons: [['汇报', 'report.ashx']],
  });
  expect(await shown({ 2: ['pHuiBao', 0, report] })).toMatchObject({ buttons: [] });
});

const both = [
  ['质检', 'a?x=1'],
  ['改批', 'b'],
];

test('processes to inspect are listed with their buttons, or with who is to approve them', async () => {
  await import('./scripts/view/producev2/qualitycontrol/procedure/mobileqctasklist');
  const task: Row = { ...common, 7: ['按钮列', inputs], 8: ['日期', date], 9: ['extBtn', links, extra] };
  expect(await shown(task)).toEqual({
    ...head,
    lines: { ...lines, 数量: '12.00', 日期: '2026-12-23' },
    buttons: [['汇报', 'report.ashx'], ['质检', 'a'], ['查看', 'b'], ...both],
  });
  expect(await shown({ 6: ['数量', ''], 9: ['extBtn', links, { dbname: 'extBtn' }] })).toMatchObject({
    lines: { 数量: '0.00', extBtn: links },
    buttons: [],
  });
  expect(await shown({ 6: ['数量', '1,200'] })).toMatchObject({ lines: { 数量: '1200.00' } });
  const approver = { 9: ['extBtn', '<a>张三</a>', extra] } satisfies Row;
  const tabs = [{ url: 'a.ashx' }, { url: 'a.ashx?sp=1' }];
  expect(await shown(approver, undefined, tabs)).toMatchObject({
    lines: { 当前审批人: '张三' },
    buttons: [],
  });
});

test('only numbers are written with the places of the page in the list of own inspections', async () => {
  await import('./scripts/view/producev2/qualitycontrol/workorder/mobileoneselfqualitytestingtasklist');
  expect(
    await shown({ 0: ['送检数量', '1,200'], 1: ['合格数量', ''], 2: ['退回数量', '无'], 3: ['日期', date] }),
  ).toMatchObject({
    lines: { 送检数量: '1200.00', 合格数量: '', 退回数量: '无', 日期: '2026-12-23' },
  });
});

test('inspections of work orders have their buttons in either form', async () => {
  await import('./scripts/view/producev2/qualitycontrol/workorder/mobilequalityworkorderlist');
  expect(await shown({ 0: ['extBtn', links, extra] })).toMatchObject({ buttons: both });
  expect(
    await shown({ 0: ['extBtn', '[{"text":"改批","url":"a"}]', extra], 1: ['结果', '合格'] }),
  ).toMatchObject({
    lines: { 结果: '合格' },
    buttons: [['改批', 'a']],
  });
});

test('inspections of purchased goods can be approved', async () => {
  await import('./scripts/view/store/caigouqc/caigouqcmobilelist');
  const inspection: Row = {
    0: ['主题', '<b>CJ1</b>'],
    1: ['编号', '1'],
    4: ['状态', '<i>待审批</i>|合格'],
    5: ['操作', '审批'],
    7: ['', 'a.ashx'],
    9: ['', '张三'],
  };
  const card = { titles: ['CJ1', '1'], buttons: [['审批', 'a.ashx']] };
  expect(await shown(inspection)).toMatchObject({ ...card, status: ['待审批 ing', '合格 success'] });
  const waiting = 'http://erp/list.ashx?ApproveStatus=2';
  expect(await shown({ ...inspection, 4: ['状态', '待审批'] }, waiting)).toMatchObject({
    ...card,
    status: [],
    lines: { 状态: '待审批  张三' },
  });
  const done = await shown({ ...inspection, 5: ['操作', '已完成'] });
  expect([done.buttons, done.lines.操作]).toEqual([[], undefined]);
});

test('deliveries can be inspected where their cells allow it', async () => {
  await import('./scripts/view/store/caigouqc/caigouqcmobiletasklist');
  const button = {
    formathtml: "script:'@Power15'=='1'&&'@canqc'!='0'?'质检':''",
    mobileui: { linkurl: 'add.ashx?ord={@ID}' },
  };
  const task = (canqc: string): Row => ({
    0: ['主题', "ZJ'1"],
    1: ['状态', '<i>待质检</i>'],
    3: ['到货时间', date],
    4: ['数量', 0],
    5: ['方式', 1, { formathtml: "script:'@c5'=='1'?'抽检':'@c0'" }],
    6: ['操作', '', button],
    10: ['', 7],
    12: ['', 1],
    17: ['', canqc],
  });
  expect(await shown(task('1'))).toMatchObject({
    titles: ["ZJ'1"],
    status: ['待质检 ing'],
    lines: { 状态: '<i>待质检</i>', 时间: '2026-12-23', 数量: '0', 方式: '抽检' },
    buttons: [['质检', 'add.ashx?ord=7']],
  });
  const late = '<b class="late">2026-12-23 08:30</b>';
  expect(await shown({ ...task('0'), 3: ['到货时间', late] })).toMatchObject({
    lines: { 到货时间: late },
    buttons: [],
  });
});

test.each([
  ['继续质检', [['继续质检', 'a?id=3']]],
  [0, []],
  ['', []],
  [null, [['质检', 'a?id=3']]],
])('a product whose button is called %j', async (label, buttons) => {
  await import('./scripts/view/store/caigouqc/caigouqcmobiletaskproductlist');
  const product: Row = {
    0: ['产品', '螺栓'],
    3: ['到货时间', date],
    4: ['数量', 5],
    6: ['操作', '质检', { mobileui: { linkurl: 'a?id={@mxId}' } }],
    9: ['', '件'],
    10: ['', 3, { dbname: 'mxId' }],
  };
  const list = rowOf(product);
  list.rows[0]![7] = label;
  const { page } = openList(list);
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  expect(summary(page.list[0]!)).toMatchObject({
    titles: ['螺栓'],
    lines: { 到货时间: date, 数量: '5  件' },
    buttons,
  });
});
