/*
 * Runs the card scripts of several production lists against a mocked request and checks the cards
 * and actions that come out. Each test imports a script for its side effects, then open builds a
 * list page, sets the rows as the answer and loads them. Cards are compared through summary;
 * messages, opened pages and closings through effects. The mocked request keeps its answer between
 * loads, so a test that loads again gets the same rows unless it sets others first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { listHooks } from '@/cards/list-script';
import { listOf, openList, posted, receive, rowOf, summary } from '@/list/fake-list';
import type { ReportTab } from '@/list/report';
import { lastRequest } from '@/shell/fake-post';
import type { ListView } from '@/shell/page-document';

// Only post is replaced; the rest of the module stays real. Vitest lifts this call above the
// imports, so the lists already get the mock when they load.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
let now = Date.now();
beforeEach(() => {
  posted.mockReset();
  // Only Date is faked: timers must stay real, or vi.waitFor could not poll in the usual way. The
  // clock starts each test 100 seconds after the start of the one before.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
});

/**
 * What report holds is spread after tabs, so a sstabs in it would win over them.
 */
interface Options {
  url?: string;
  tabs?: ReportTab[];
  report?: object;
}

/** Opens the list and shows these rows on its last tab. */
async function open(
  rows: ListView,
  { url = 'http://erp/sysn/view/list.ashx', tabs = [], report }: Options = {},
) {
  const opened = openList(undefined, {
    url,
    header: { numberbit: 2, ratebit: 2 },
    report: { sstabs: tabs, ...report },
  });
  // Without tabs the last place would be -1, so 0 is the least.
  opened.page.groupIndex = Math.max(0, tabs.length - 1);
  posted.mockResolvedValue(rows);
  await opened.page.getListData();
  // Waits for one card per row. A script that dropped a row would make this time out rather than
  // fail on a comparison.
  await vi.waitFor(() => expect(opened.page.list).toHaveLength(rows.rows.length));
  return opened;
}

/**
 * Looks at the first card alone, so the rows must not be empty.
 */
const shown = async (rows: ListView, options?: Options) => summary((await open(rows, options)).page.list[0]!);

/**
 * The title is expected without its markup, as LL1. The link is relative to the address of the
 * list: from /sysn/view/list.ashx, ../order.ashx leads to /sysn/order.ashx.
 */
const subject = `<a href="#" onclick='app.OpenUrl("../order.ashx?ord=1",1)'>LL<b>1</b></a>`;
const subjectLink = ['LL1', 'http://erp/sysn/order.ashx?ord=1'];
const opens = (url: string) => ({ mobileui: { linkurl: url } });
const report = { formathtml: "script:@pHuiBao==1?'汇报':''", ...opens('report.ashx?ord={@c1}') };
const extra = { dbname: 'extBtn', dbtype: 'none' };
/**
 * As open goes to the last tab, these two tabs put the list on the one with sp=1.
 */
const approvals = [{ url: 'a.ashx' }, { url: 'a.ashx?sp=1' }];

test.each<[string, () => Promise<unknown>, Parameters<typeof rowOf>[0], object, Options?]>([
  [
    'returned material',
    () => import('./scripts/view/produce/pages/material/mobilereturnmateriallist'),
    { 0: ['退料主题', subject], 1: ['派工状态', '张三'], 2: ['extBtn', '[{"text":"审批","url":"a"}]'] },
    { titles: [subjectLink], status: [], lines: { 创建人: '张三' }, buttons: [['审批', 'a']] },
    { tabs: approvals },
  ],
  [
    'the progress of orders',
    () => import('./scripts/view/produce/productionorderprogresslist'),
    { 0: ['主题', subject, opens('x?a={@c1}')], 1: ['生产进度', 0.125], 2: ['pHuiBao', 1, report] },
    { lines: { 生产进度: '0.13' }, buttons: [['汇报', 'report.ashx?ord=0.125']], url: 'x?a=0.125' },
  ],
  [
    'requisitions that wait for an approval',
    () => import('./scripts/view/producev2/material/mobileorderslist'),
    {
      0: ['领料数量', 2],
      1: ['extBtn', `<a onclick="app.OpenUrl('/SYSN/view/MobileApproval.ashx?ord=1')">审批</a>`, extra],
    },
    {
      lines: { 领料数量: '2.00' },
      buttons: [['审批', expect.stringMatching(/^(?!.*SYSN).*Approval.ashx\?ord=1$/)]],
    },
    { tabs: approvals },
  ],
  [
    'work centres',
    () => import('./scripts/view/produce/pages/workcenter/workcenterselectlist'),
    { 0: ['序号', { val: 7 }], 1: ['工作中心名称', '总装线'], 2: ['说明', '@c1@c0kg'] },
    { titles: ['总装线'], lines: { 说明: '总装线7kg' } },
  ],
  [
    'tasks, opened by the link of their second column',
    () => import('./scripts/view/producev2/procedureprogres/procedureprogrestasklist_mobile'),
    {
      0: ['主题', '派工1', opens('first')],
      1: ['完工数量', '', opens('task?id={@c3}')],
      3: ['合格数量', '无'],
      4: ['', ''],
    },
    { titles: ['派工1'], lines: { 完工数量: '0.00', 合格数量: '无' }, url: 'task?id=无' },
  ],
  [
    'planned processes, with all that can be done',
    () => import('./scripts/view/producev2/procedureprogres/procedureprogresplanlist_mobile'),
    {
      0: ['主题', "<font color='red'>急件</font>"],
      3: ['pShangliao', 1, { formathtml: "script:@pShangliao==1?'上料':''", ...opens('load?id={@c4}') }],
      4: ['pWLHY', { val: 5 }],
      5: ['pHuiBao', '是', { formathtml: "script:@'pHuiBao'=='是'?'汇报':''" }],
    },
    {
      titles: ["<font color='red'>急件</font>"],
      lines: {},
      buttons: [
        ['上料', 'load?id=5'],
        ['汇报', undefined],
      ],
    },
  ],
  [
    'production orders',
    () => import('./scripts/view/producev2/manuorders/mobilemanuorderslist'),
    {
      0: ['主题', '订单1'],
      1: ['状态', '生产中'],
      2: ['数量', 5, { dbname: 'OrdID' }],
      3: ['备注', 'an@OrdID.com'],
    },
    {
      titles: ['订单1'],
      status: ['生产中 ing'],
      lines: { 数量: '5', 备注: 'an@OrdID.com' },
      url: 'order.ashx?ord=5',
    },
    { report: { listview: { ...listOf([]), ui: { mobilerowurl: 'order.ashx?ord=@ordid' } } } },
  ],
])('cards of %s', async (_, load, cells, card, options) => {
  // The script is loaded before the list opens, so that its rules are there when the first cards
  // are made.
  await load();
  expect(await shown(rowOf(cells), options)).toMatchObject(card);
});

/** A plan, of which only the action matters. */
const planRow = (action: string, title = '计划1') => [
  title,
  '',
  '',
  5,
  '',
  '待审批|合格',
  `<a onclick="app.OpenUrl('${action}')">看</a>`,
];

// The two plans differ in where their action leads. The one to MobileManuPlanPreDetail.ashx stands
// beside the title and leaves no button; the one to edit.ashx becomes a button. The state 待审批|合格
// is split at the bar into two labels.
test('a plan in preparation shows its actions beside its name or as buttons', async () => {
  await import('./scripts/view/producev2/manuplanspre/mobilemanuplanprelist');
  const titles = ['主题', '日期', '人员', '数量', '备注', '状态', '操作'];
  const headers = titles.map((title, place) => ({ title, dbname: `c${place}` }));
  const rows = [planRow('MobileManuPlanPreDetail.ashx?ord=1'), planRow('edit.ashx?ord=1', '<b>计划2</b>')];
  const { page } = await open(listOf(rows, headers, { showmaps: [0, 1, 2, 3, 4, 5, 6] }));
  expect(page.list.map(summary)).toMatchObject([
    {
      titles: ['计划1', ['看', 'MobileManuPlanPreDetail.ashx?ord=1']],
      status: ['待审批 ing', '合格 success'],
      buttons: [],
    },
    { titles: ['计划2'], lines: { 数量: '5' }, buttons: [['看', 'edit.ashx?ord=1']] },
  ]);
});

test('several documents are chosen for a requisition, and answer as one', async () => {
  await import('./scripts/view/producev2/material/choosecanmaterialpage');
  const { page, effects } = await open(
    listOf([
      ['A', { val: 1 }],
      ['B', 2],
      ['C', 3],
    ]),
  );
  // The name under which the answer is posted, as the message below shows.
  page.cbName = 'chosen';
  const confirm = vi.fn().mockResolvedValue('cancel');
  ui.confirm = confirm;
  // Nothing is ticked yet, so this must only ask: no message goes out and the page stays open.
  window.multiClick!();
  await vi.waitFor(() => expect(confirm).toHaveBeenCalledOnce());
  expect(effects()).toEqual([]);

  page.liClick(page.list[0]!);
  page.liClick(page.list[2]!);
  window.multiClick!();
  // The chosen rows are joined column by column: A and C give "A,C", 1 and 3 give "1,3". The
  // object with val counts as its plain 1.
  const answer = { cbModel: 'listCb', sourceData: { row: ['A,C', '1,3'] } };
  expect(effects()).toMatchObject([['message', 'chosen', answer], ['close']]);
});

const check = (state: string) =>
  shown(
    rowOf({
      0: ['产品', '螺栓', { dbname: 'protitle' }],
      1: ['核验人员', '张三'],
      2: ['订单', "app.CLinkHtml('@c4','order.ashx?ord=@c5',1,@c6)"],
      3: ['', state, { dbname: 'checkstatus' }],
      4: ['单号', "D'1"],
      5: ['', 7],
    }),
  );

test('checked material names who has checked it; what waits does not', async () => {
  await import('./scripts/view/produce/pages/material/mobilematerialcheckmorelist');
  expect(await check('待核验')).toMatchObject({ status: ['待核验 ing'], lines: { 订单: "D'1" } });
  expect((await check('待核验')).lines).not.toHaveProperty('核验人员');
  expect(await check('已核验')).toMatchObject({ status: ['已核验 success'], lines: { 核验人员: '张三' } });
  // An empty state gives no label but still names the person; only 待核验 hides the name.
  expect(await check('')).toMatchObject({ status: [], lines: { 核验人员: '张三' } });
});

test('surplus material is ticked, and goes to the page that asked for it', async () => {
  await import('./scripts/view/produce/pages/material/mobilesurplusnumberlist');
  // The unit is looked up in the column called unit. The empty 余量 takes its value from num through
  // formathtml, so both lines read 2.00 件.
  const quantity = { dbname: 'num', uitype: 'numberbox', unit: '@unit' };
  const rows = rowOf({
    0: ['物料', '螺栓', { dbname: 'protitle' }],
    1: ['数量', '2', quantity],
    2: ['', '件', { dbname: 'unit' }],
    3: ['余量', '', { ...quantity, dbname: 'rest', formathtml: '@num' }],
  });
  Bill.dot.number = 2;
  const { page, effects } = await open(rows);
  expect(summary(page.list[0]!)).toMatchObject({
    titles: ['螺栓'],
    lines: { 数量: '2.00 件', 余量: '2.00 件' },
  });
  page.liClick(page.list[0]!);
  window.listTopbarBtnSave!({});
  expect(effects()).toMatchObject([
    ['message', 'sd-select-product', expect.stringContaining('"unit":"件"')],
    ['close'],
  ]);
});

/**
 * The counts by status come as JSON in the default value of a column; only the one for 生产中 varies
 * between loads.
 */
const counts = (some: number) => ({
  dbname: 'ScStatus',
  defvalue: JSON.stringify([{ 未开始: 99, 生产中: some, 完工: 3 }]),
});

/**
 * Columns without a title are found by their dbname. The second process has no name and is
 * expected to be left out of gongxuList.
 */
const assignment = (some: number) =>
  rowOf({
    0: ['主题', subject],
    1: ['派工数量', 12345.5],
    2: ['生产进度', 0.356],
    3: ['派工状态', '生产中'],
    4: ['逾期标识', ''],
    5: ['', '[{"WPName":"车削","Wgl":40},{"WPName":""}]', { dbname: 'WPName' }],
    6: ['', 1, { dbname: 'IsHasWFP' }],
    7: ['', 25, { dbname: 'wgl' }],
    8: ['', '张三', { dbname: 'spperson' }],
    9: ['', '', counts(some)],
    10: ['当前审批人', '<b>李四</b>'],
  });

test('work assignments show their progress, and their counts by status', async () => {
  await import('./scripts/view/producev2/workassign/mobileworkassignlist');
  const { page } = await open(assignment(100));
  expect(summary(page.list[0]!)).toMatchObject({
    titles: [subjectLink],
    aside: ['生产中'],
    lines: { 派工数量: '12,345.5', 生产进度: '35.60%', 当前审批人: '<b>李四</b>' },
  });
  expect(page.list[0]!.fields[0]).toMatchObject({ progressName: '工序总进度', progressValue: '25%' });
  expect(page.list[0]!.gongxuList).toEqual([{ WPName: '车削', Wgl: 40 }]);
  // A count above 99 is shown as 99+, while 99 itself stays. The first two states begin selected,
  // 完工 does not.
  expect(page.productStatus.map(({ n, v, select }) => [n, v, select])).toEqual([
    ['未开始 ', 99, true],
    ['生产中 ', '99+', true],
    ['完工 ', 3, false],
  ]);
  // A new load must bring new counts without undoing the choice of the user: 生产中 goes from 99+ to
  // 5, and 未开始 stays unselected.
  page.productStatus[0]!.select = false;
  posted.mockResolvedValue(assignment(5));
  await page.getListData();
  expect(page.productStatus.map(({ v, select }) => [v, select])).toEqual([
    [99, false],
    [5, true],
    [3, false],
  ]);

  // On the approval tab the same columns read differently: the value of 派工状态 stands under 创建人, and
  // the approver comes from spperson, not from 当前审批人, which holds another name.
  const approval = await open(assignment(1), { tabs: approvals });
  expect(summary(approval.page.list[0]!)).toMatchObject({ lines: { 创建人: '生产中' } });
  expect(approval.page.list[0]!.fields.find(({ caption }) => caption === '创建人')).toMatchObject({
    progressName: '当前审批人',
    progressValue: '张三',
  });
});

test('a scanned code that finds one assignment opens it, once', async () => {
  await import('./scripts/view/producev2/workassign/mobileworkassignlist');
  const one = rowOf({ 0: ['主题', 'PG1', opens('details.ashx?ord=1')] });
  const { page, effects } = await open(one);
  listHooks().loadPda!();
  // This flag lets a single result open by itself. It must be back at 0 afterwards, or each later
  // load with one row would jump again.
  window.host!.storage.setItem('isNeedDirectJumpDetail', '1');
  // The first answer is for the search, the second for the page it opens. Later requests fall back
  // to the single row that open has set.
  posted
    .mockResolvedValueOnce(one)
    .mockResolvedValueOnce({ header: { status: 0 }, body: { model: 'bill' } } as never);
  receive('searchMobileWorkAssignList', 'PG1');
  await vi.waitFor(() => expect(effects()).toContainEqual(['page', expect.stringContaining('details.ashx')]));
  expect(lastRequest().url).toContain('details.ashx?ord=1');
  expect(window.host!.storage.getItem('isNeedDirectJumpDetail')).toBe('0');
  await page.getListData();
  // The list again holds exactly one row, so an empty result shows that it was the flag that kept
  // it from opening.
  expect(effects()).toEqual([]);
});
