/*
 * Runs each engineering list script against a fake list page and checks the cards it makes. `open`
 * builds the page, loads one script, queues the rows as the server's answer and asks for the list,
 * so the cards in `page.list` come from the script's own rules. `summary` cuts a card down to its
 * texts and links, which the big table compares row by row. The later tests press buttons, tick
 * cards and read the last request or the collected effects. Answers are queued on one shared mock,
 * so each must be queued just before the call that uses it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ListCard } from '@/cards/card';
import { openList, posted, type Row, rowsOf } from '@/list/fake-list';
import type { ListPage } from '@/list/list-page';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell } from '@/shell/page-document';

// Vitest moves this call above the imports, so the code under test gets the mocked `post` from the
// start. The rest of the module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
/**
 * Kept outside the hook so that it grows from test to test. The first test starts 100 seconds
 * after the moment the file was loaded, the second 200 seconds after it, and so on.
 */
let now = Date.now();
beforeEach(() => {
  // Resetting also drops answers that were queued but not used, so one test cannot feed the next.
  posted.mockReset();
  // With only `Date` faked, promises and `setTimeout` go on as usual, which the awaited calls
  // below depend on.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
});

/**
 * Functions, not promises: a script runs its top-level code when it is imported, so the import has
 * to wait until `open` has set up the page.
 */
const scripts = {
  reports: () => import('./scripts/view/sales/construction/constructionreportlist'),
  issues: () => import('./scripts/view/sales/construction/issueslist'),
  requisitions: () => import('./scripts/view/sales/construction/materialorderlist'),
  returns: () => import('./scripts/view/sales/construction/materialreturnlist'),
  tasks: () =>
    import('./scripts/view/sales/pages/engineeringprojects/construction/constructionmobiletasklist'),
  projects: () => import('./scripts/view/sales/pages/engineeringproject/project/projectsengineeringlist'),
  stages: () => import('./scripts/view/sales/pages/engineeringproject/project/projectstagelist'),
  plans: () => import('./scripts/view/sales/pages/engineeringprojects/construction/constructionplanlist'),
  logs: () => import('./scripts/view/sales/pages/engineeringprojects/construction/constructionloglist'),
  machines: () =>
    import('./scripts/view/sales/pages/engineeringprojects/construction/constructionplanequipmentselect'),
  wages: () => import('./scripts/view/sales/pages/construction/wagesettingschedule'),
  acceptances: () => import('./scripts/view/sales/construction/qualityacceptancelist'),
  surplus: () => import('./scripts/view/sales/construction/surplusmaterial'),
  anyProjects: () => import('./scripts/view/sales/pages/engineeringprojects/projects/projectorchance'),
  subcontracts: () =>
    import('./scripts/view/sales/pages/engineeringprojects/projectsubcontract/subcontractlist'),
};

/** Opens the list with the private script, and shows the row. */
async function open(script: keyof typeof scripts, row: Row | Row[], more: Partial<ListPage> = {}) {
  // `flat` accepts one row or several; a single row becomes a list of one, which is why most tests
  // look at `page.list[0]`.
  const list = rowsOf([row].flat());
  // Without this, a script that an earlier test loaded would come from the module cache, and its
  // top-level code would not run for the new page.
  vi.resetModules();
  const opened = openList(list);
  // Set before the script loads and before the request, so that both can see values such as
  // `groupIndex: 1` or `isLabor`.
  Object.assign(opened.page, more);
  // These decimals explain the expected texts: quantities get three, as in 12.5 to '12.500', and
  // percentages two, as in 45.5 to '45.50'.
  Bill.dot = { number: 3, ratebit: 2 };
  await scripts[script]();
  // Queued once, right before the request that takes it. A later request in the same test needs an
  // answer of its own.
  posted.mockResolvedValueOnce(list);
  await opened.page.getListData();
  return opened;
}

/**
 * A line gets a third element only when it has a link. A button is its bare text when its url is
 * 'callback', which means it is posted, and a pair of text and url when it is a plain link.
 */
const summary = ({ headers, status, fields, buttons, sourceData }: ListCard) => ({
  titles: headers.map(({ text }) => text),
  status: status.map(({ text }) => text),
  lines: fields.map(({ caption, text, url }) => [caption, text, ...(url ? [url] : [])]),
  buttons: buttons.map(({ text, url }) => (url === 'callback' ? text : [text, url])),
  url: sourceData.url,
});

/**
 * A row with nothing but its progress column, so the card has exactly one line to compare.
 */
const share = (progress: Cell): Row => ({ progress: ['进度', progress] });

// The bar stops at 100 while the text keeps the real figure: '150%' gives 100 and '150.00'. An
// empty cell counts as zero and is formatted, '0.00', but a word such as '停工' gives a bare '0'.
test.each<[Cell, unknown, unknown]>([
  ['45.5%', 45.5, '45.50'],
  ['150%', 100, '150.00'],
  ['', 0, '0.00'],
  ['停工', 0, '0'],
])('a task that is %s done', async (cell, progress, progressText) => {
  const { page } = await open('tasks', share(cell));
  // `toEqual` covers the whole line, so this also proves that the cell's own text is emptied and
  // shown through `progressText` instead.
  expect(page.list[0]!.fields).toEqual([
    { caption: '进度', text: '', uitype: 'progress', progress, progressText },
  ]);
});

// Unlike a task, a subcontract keeps the cell as its text and has no `progressText`. The bar has
// the same limit: '120' without a percent sign still ends at 100.
test.each([
  ['45%', 45],
  ['120', 100],
  ['', 0],
  ['停工', 0],
])('a subcontract that is "%s" done', async (cell, progress) => {
  const { page } = await open('subcontracts', share(cell));
  expect(page.list[0]!.fields).toEqual([{ caption: '进度', text: cell, uitype: 'progress', progress }]);
});

const opens = (linkurl: string, linkpower?: string) => ({ mobileui: { linkurl, linkpower } });
/**
 * The unit is itself a reference to a column: with `unit: '米'` in the row, 12.5 is shown as
 * '12.500 米' where the list formats numbers, and as '12.5 米' where it does not.
 */
const counted = { unit: '@unit', dbtype: 'number' };
const shownWhen = (v: string) => ({ dynattributes: [{ n: 'display', v }] });
/**
 * Each bracket holds a label and its condition. A condition of one column needs exactly 1, so
 * `detailShow: 2` hides 详情, whereas a compound one goes by truth, so `reportCheckPower: 2` with
 * `complete: '1'` still shows 审核.
 */
const reportButtons = 'button:[详情,@detailShow][修改,@complete][审核,@reportCheckPower&&@complete]';
/**
 * The last argument is the right to follow the link. With `orderdetail: 1` the cell shows the
 * order's title and its link; with 0 it keeps its plain text '旧'.
 */
const settlement = {
  formathtml: `script:app.CLinkHtml('@orderTitle', '../MaterialOrderDetail.ashx?ord=@orderId', 1, @orderdetail)`,
};
/**
 * The quote and the brackets in this title matter: it is put into a quoted argument of the call
 * above and must come out unchanged, without ending the argument early.
 */
const settled = { Title: ['主题', '六月'] as [string, Cell], orderTitle: "钢管 (it's)", orderId: 9 };

// The lists differ on purpose in how they treat the same input. A status of two parts joined by
// '|' gives both in reports and issues, but just the first in plans, acceptances and subcontracts.
// A zero with a unit reads '0.000 米' in a report, '0 米' in an acceptance and nothing in a
// requisition. Values go into links as they stand: 'a%2Fb%3D' is not encoded a second time, and a
// column that the row lacks leaves an empty value.
test.each<[string, keyof typeof scripts, Row, Partial<ReturnType<typeof summary>>]>([
  [
    'a report of work, with its numbers in their unit',
    'reports',
    {
      ReportTitle: ['主题', '浇筑', opens('Report.ashx?ord={@ord}&x={@none}')],
      ReportUser: ['汇报人', '张三'],
      ApproveStatusName: ['状态', '待审批|延期'],
      Workload: ['工作量', 0, counted],
      Rest: ['剩余', 0, { unit: '@none', dbtype: 'number' }],
      Contract: ['合同', 'HT1', opens('contractthDetail.ashx?ord={@ord}&spower={@id}')],
      op: ['操作', reportButtons],
      unit: '米',
      ord: 'a%2Fb%3D',
      id: 7,
      detailShow: 1,
      complete: 0,
      reportCheckPower: 1,
    },
    {
      titles: ['浇筑', '张三', '张三', '张三'],
      status: ['待审批', '延期'],
      lines: [
        ['工作量', '0.000 米'],
        ['剩余', ''],
        ['合同', 'HT1', 'contractthDetail.ashx?ord=a%2Fb%3D&spower=7'],
      ],
      buttons: ['详情'],
      url: 'Report.ashx?ord=a%2Fb%3D&x=',
    },
  ],
  [
    'a report with all buttons, but for a condition of one column that is not 1',
    'reports',
    { op: ['操作', reportButtons], detailShow: 2, complete: '1', reportCheckPower: 2 },
    { buttons: ['修改', '审核'] },
  ],
  [
    'an issue, with what its columns show in this row',
    'issues',
    {
      AcceptanceTitle: ['主题', '漏水'],
      RectificationStatus: ['整改', '未整改|延期'],
      ApproveStatus: ['审批', '待审批', shownWhen("@state==1?'hidden':''")],
      RectificationDate: ['整改日期', '2024-05-06', shownWhen("@state==2?'hidden':'readonly'")],
      RectificationCate: ['整改人', '李四'],
      Workload: ['工作量', 1.5, counted],
      TempSave: ['操作', "button:[整改,@state][查看,@bg==1&&@state==1][复验,'@note'=='5\" (x'][坏,@state==]"],
      unit: '处',
      state: 2,
      bg: '',
      Id: 3,
      note: '5" (x',
    },
    {
      titles: ['漏水'],
      status: ['未整改', '延期', '待审批'],
      lines: [['工作量', '1.5 处']],
      buttons: ['整改', '复验'],
    },
  ],
  [
    'a requisition, whose buttons are links',
    'requisitions',
    {
      title: ['主题', '领料1'],
      LeaderName: ['负责人', '王五'],
      statusmuiti: ['状态', '已出库'],
      ApproveBtn: ['审批', '审批', opens('approve.ashx?ord={@ord}')],
      CkBtn: ['出库', '', opens('out.ashx')],
      num: ['数量', 0, counted],
      unit: '件',
      ord: 5,
    },
    { titles: ['领料1', '王五'], lines: [['数量', '']], buttons: [['审批', 'approve.ashx?ord=5']] },
  ],
  [
    'a return, without the column for its state',
    'returns',
    {
      title: ['主题', '退料1'],
      status: ['状态', 3],
      RkBtn: ['入库', '入库'],
      LeaderName: ['负责人', '王五'],
    },
    { titles: ['退料1'], status: [], lines: [['负责人', '王五']], buttons: [] },
  ],
  [
    'a plan, with the decimals of its columns',
    'plans',
    {
      '@ACSCOL': ['选择', '1'],
      title: ['主题', '布线', opens('Plan.ashx?ord={@id}')],
      LeaderName: '张三',
      AcceptanceStatus: ['验收', '合格|延期'],
      Workload: ['工作量', 12.5, counted],
      Manpower: ['用工', 3, { unit: '人', uitype: 'intbox' }],
      op: ['操作', ''],
      unit: '米',
      id: 8,
    },
    {
      titles: ['布线', '张三'],
      status: ['合格'],
      lines: [
        ['工作量', '12.500 米'],
        ['用工', '3 人'],
        ['操作', ''],
      ],
    },
  ],
  [
    'a log, with the links that its columns describe',
    'logs',
    {
      Title: ['主题', '六月一日', opens('Log.ashx?ord={@id}')],
      CateName: ['记录人', '张三', opens('Person.ashx?ord={@cate}')],
      plan: ['计划', '布线', { formathtml: "script:app.CLinkHtml('@plan', 'Plan.ashx?ord='+@planId, 1, 1)" }],
      note: ['备注', '无', { formathtml: "script:app.CLinkHtml('@note')", ...opens('no.ashx') }],
      place: ['地点', '三层', { formathtml: null, dynattributes: null } as object],
      op: ['操作', 'button:[修改,@id]'],
      id: 8,
      cate: 3,
      planId: 5,
    },
    {
      titles: ['六月一日', '张三'],
      lines: [
        ['计划', '布线', 'Plan.ashx?ord=5'],
        ['备注', '无'],
        ['地点', '三层'],
      ],
      buttons: ['修改'],
      url: '/Log.ashx?ord=8',
    },
  ],
  [
    'a project, with its mark and its buttons',
    'projects',
    {
      Title: ['主题', '一号厂房', { statusformathtml: '@mark' }],
      Charge: ['负责人', '张三'],
      Status: ['状态', '执行中|延期'],
      Approver: ['审批人', '<李四>'],
      '@ACSCOL': ['选择', '1'],
      btnCol: ['操作', '[{"Name":"详情","Url":"a.ashx"},{"Name":"变更","Url":"b.ashx"}]'],
      mark: '<b>重点</b>',
    },
    {
      titles: ['一号厂房<b>重点</b>', '张三'],
      status: ['执行中', '延期'],
      lines: [['审批人', '<李四>']],
      buttons: [
        ['详情', 'a.ashx'],
        ['变更', 'b.ashx'],
      ],
    },
  ],
  [
    'a project without any of that',
    'projects',
    {
      Title: ['主题', '二号', { statusformathtml: '@mark' }],
      Approver: ['审批人', ''],
      btnCol: ['操作', '详情'],
    },
    { titles: ['二号'], lines: [], buttons: [] },
  ],
  [
    'wages, with a link to what they were earned by',
    'wages',
    {
      ...settled,
      ApprovalStatus: ['审批', '审批通过|x'],
      AcceptanceResult: ['验收', '合格'],
      order: ['领料单', '旧', settlement],
      op: ['操作', 'button:[结算,@orderdetail]'],
      orderdetail: 1,
    },
    {
      titles: ['六月'],
      status: ['审批通过', '合格'],
      lines: [['领料单', "钢管 (it's)", 'http://erp/sysn/MaterialOrderDetail.ashx?ord=9']],
      buttons: ['结算'],
    },
  ],
  [
    'wages without the right to see more',
    'wages',
    { ...settled, order: ['领料单', '旧', settlement], orderdetail: 0 },
    { lines: [['领料单', '旧']] },
  ],
  [
    'an acceptance, with its day and the task that this row shows',
    'acceptances',
    {
      AcceptanceTitle: ['主题', '桥架验收'],
      LeaderName: ['验收人', '张三'],
      ApprovalStatus: ['审批', '待审批|延期'],
      AcceptanceResult: ['结果', '合格'],
      PlanTitle: ['任务', '布线', shownWhen("@state==1?'hidden':''")],
      AcceptanceDate: ['日期', '2024-05-06 08:30:00'],
      Workload: ['工作量', 0, counted],
      op: ['操作', 'button:[详情,@state][审核,@state&&@power][删除,@state,1][修改]'],
      unit: '米',
      state: 2,
      power: 0,
      id: 7,
    },
    {
      titles: ['桥架验收', '张三'],
      status: ['待审批', '合格'],
      lines: [
        ['任务', '布线'],
        ['日期', '2024-05-06'],
        ['工作量', '0 米'],
      ],
      buttons: ['详情', '删除'],
    },
  ],
  [
    'an acceptance whose task is for no row',
    'acceptances',
    { PlanTitle: ['任务', '布线'], Note: ['备注', ''] },
    { lines: [['备注', '']] },
  ],
  [
    'material that is left, with the links in its cells',
    'surplus',
    {
      productPhoto: ['图片', ''],
      protitle: ['材料', '钢管'],
      numleft: ['剩余', 2.5, { unit: '@unit' }],
      order: ['领料单', `app.CLinkHtml('@code','../order.ashx?ord=@ord',1,@right)`],
      task: ['任务', `<a onclick='app.OpenUrl("../task.ashx?ord=1",1)'>布线</a>`],
      bad: ['其他', 'app.CLinkHtml(1'],
      unit: '米',
      code: "LL'1",
      ord: 5,
      right: 'none at all',
    },
    {
      titles: ['钢管'],
      status: [],
      lines: [
        ['剩余', '2.500 米'],
        ['领料单', "LL'1", 'http://erp/sysn/order.ashx?ord=5'],
        ['任务', '布线', 'http://erp/sysn/task.ashx?ord=1'],
        ['其他', 'app.CLinkHtml(1'],
      ],
    },
  ],
  [
    'a project of any kind, with its sum and the day on which it starts',
    'anyProjects',
    {
      Title: ['主题', '一号厂房'],
      CateName: ['负责人', '张三'],
      ApproveStatusName: ['状态', '待审批|延期'],
      CanDetail: ['详情', '1'],
      '@ACSCOL': ['选择', ''],
      ContractSum: ['金额', 1200, { fronttext: '@sign', dbtype: 'number' }],
      StartProject: ['开始', '2024-03-01 08:30:00'],
      sign: '¥',
    },
    {
      titles: ['一号厂房', '张三'],
      status: ['待审批', '延期'],
      lines: [
        ['金额', '¥ 1200.000'],
        ['开始', '2024-03-01'],
      ],
    },
  ],
  [
    'a subcontract, with the numbers as they came',
    'subcontracts',
    {
      title: ['主题', '吊装', opens('Sub.ashx?ord={@id}')],
      LeaderName: ['负责人', '张三'],
      MaterialOrderStatus: ['领料', '未领料|延期'],
      AcceptanceStatus: ['验收', '合格'],
      Workload: ['工作量', 12.5, counted],
      Manpower: ['用工', 3, { unit: '人' }],
      op: ['操作', 'button:[启动,@state==1][终止,@state==2][完成]'],
      state: 1,
      unit: '米',
      id: 8,
    },
    {
      titles: ['吊装', '张三'],
      status: ['未领料', '合格'],
      lines: [
        ['负责人', '张三'],
        ['工作量', '12.5 米'],
        ['用工', '3 人'],
      ],
      buttons: ['启动'],
      url: '/Sub.ashx?ord=8',
    },
  ],
])('%s', async (_, script, row, card) => {
  const { page } = await open(script, row);
  // A partial match: a case states what matters to it and leaves the other parts unchecked. Arrays
  // are still compared in full, so `buttons: []` does prove that there are none.
  expect(summary(page.list[0]!)).toMatchObject(card);
});

/**
 * Both parts of the first button's condition hold here, state 1 and Id 8, so 启动 is shown and 完成 is
 * not. `Id` stands last on purpose: its position is checked below.
 */
const task: Row = {
  title: ['主题', '布线', opens('Task.ashx?ord={@Id}&state={@state}')],
  LeaderName: ['负责人', '张三'],
  MaterialOrderStatus: ['领料', '未领料'],
  ApprovalStatus: ['审批', '待审批|延期'],
  Workload: ['工作量', 12.5, counted],
  Manpower: ['用工', 3, { unit: '人' }],
  op: ['操作', 'button:[启动,@state==1&&@Id==8][完成,@state==2]'],
  state: 1,
  unit: '米',
  Id: 8,
};
/**
 * The row for the second tab. Its state is 2, so the button whose condition is that single column
 * stays away.
 */
const report: Row = {
  ReportTitle: ['主题', '周报', opens('Report.ashx?ord={@id}')],
  ApproveStatusName: ['审批', '待审批|延期'],
  Completions: ['完成量', 2, counted],
  op: ['操作', 'button:[审核,@state]'],
  state: 2,
  unit: '米',
  id: 9,
};

test('the tasks of a worker, and on the second tab the reports', async () => {
  const home = await open('tasks', task);
  // The whole summary is compared. On this tab the link gets two slashes in front, and the
  // approval status keeps just its first part.
  expect(summary(home.page.list[0]!)).toEqual({
    titles: ['布线', '张三'],
    status: ['未领料', '待审批'],
    lines: [
      ['工作量', '12.500 米'],
      ['用工', '3.000 人'],
    ],
    buttons: ['启动'],
    url: '//Task.ashx?ord=8&state=1',
  });
  // A button carries the key of its row and the position of the key's column: `Id` is the tenth
  // column of `task`, hence index 9.
  expect(home.page.list[0]!.buttons[0]).toMatchObject({ itemId: 8, itemIdIndex: 9 });
  // Two changes at once: with `isLabor` set, the status of the material is gone from the card, and
  // the empty button column leaves no buttons.
  const idle = await open('tasks', { ...task, op: ['操作', ''] }, { isLabor: true });
  expect(summary(idle.page.list[0]!)).toMatchObject({ status: ['待审批'], buttons: [] });
  // An empty button cell is not dropped but becomes an ordinary line, the third after 工作量 and 用工.
  expect(idle.page.list[0]!.fields[2]).toMatchObject({ caption: '操作', text: '' });

  // The same script with the second tab chosen uses other rules: both parts of the status are
  // shown, and the link stays as the column gives it.
  const { page } = await open('tasks', report, { groupIndex: 1 });
  expect(summary(page.list[0]!)).toEqual({
    titles: ['周报'],
    status: ['待审批', '延期'],
    lines: [['完成量', '2.000 米']],
    buttons: [],
    url: 'Report.ashx?ord=9',
  });
});

// The server's question in `asked` is about 审核, yet the dialog must show the question that belongs
// to 启动. The posted `buttontext` is the label on the card.
test('a task asks in its own words, and posts its label as it is shown', async () => {
  const { page } = await open('tasks', task);
  const creatDialog = vi.fn();
  // The page opens its dialog through `$refs`, so a stub put there catches the question without
  // drawing anything.
  page.$refs.dialog = { creatDialog } as never;
  // `asked` is declared further down; that works because test bodies run after the whole file has
  // been evaluated.
  posted.mockResolvedValueOnce(asked);
  await page.toOtherPage(page.list[0]!.buttons[0]!);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '确定要启动该阶段吗？' }));
  expect(valueOf('buttontext')).toBe('启动');
});

/**
 * The column `yes` exists to satisfy the button's condition; `id` becomes the key that is posted.
 */
const reported: Row = { ReportTitle: ['主题', '浇筑'], op: ['操作', 'button:[审核,@yes]'], yes: 1, id: 7 };
/**
 * The form of an answer that carries a script to carry out, in contrast to `asked`, which is raw
 * text.
 */
const answered = (scripttext: string) => ({ body: { callback: { scripttext } } });
/**
 * The sign 's1' names this question. The reply goes back in a field made from it,
 * `sysbreakscriptitem_s1`.
 */
const asked = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("确定审核？")?1:0);`;

test('a button is posted with its row; its answer asks, tells, or opens a page', async () => {
  const { page, effects } = await open('reports', reported);
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog } as never;
  // The answer has to be queued before the press, because the press sends the request at once.
  const tap = async (answer: unknown) => {
    posted.mockResolvedValueOnce(answer);
    await page.toOtherPage(page.list[0]!.buttons[0]!);
  };

  await tap(asked);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '确定审核？' }));
  // The key comes from the row's `id`, and the row itself travels as JSON under its column names,
  // with the plain cell values and not the captions.
  expect(valueOf('keyfieldvalue')).toBe(7);
  expect(JSON.parse(String(valueOf('currrowdata')))).toMatchObject({ ReportTitle: '浇筑', id: 7 });

  // Saying yes sends the button again, so a second answer must be waiting. This one stores its
  // text in a variable first, and the toast must show the text, not the variable's name.
  posted.mockResolvedValueOnce(answered('var __js_v_vr1="审核成功";;ui.toast(__js_v_vr1)'));
  await page.sure();
  expect(valueOf('sysbreakscriptitem_s1')).toBe('1');
  expect(effects()).toEqual([['toast', '审核成功']]);

  // Another question of the page has nothing to do with the button any more.
  expect([window.buttonConfirmData, window.sysbreakscriptitem_]).toEqual([undefined, '']);

  // Both scripts below lead here. One passes the address through a variable and has a doubled
  // slash, the other gives it directly; the relative parts must resolve to the same page.
  const address = 'http://erp/sysn/view/Report.ashx?ord=1';
  for (const script of [
    'var __js_v_vr1="../../..//sysn/view/Report.ashx?ord=1";;app.OpenUrl(__js_v_vr1)',
    'app.OpenUrl("../../sysn/view/Report.ashx?ord=1")',
  ]) {
    // Two answers in order: the first for the button, the second for the page that it opens, which
    // is loaded with a request of its own.
    posted.mockResolvedValueOnce(answered(script)).mockResolvedValueOnce({ header: {}, body: {} });
    await page.toOtherPage(page.list[0]!.buttons[0]!);
    // The page opens after the press has already resolved, hence the wait. Neither the toast nor
    // the page of the round before is in the list, so each reading must give just what is new.
    await vi.waitFor(() => expect(effects()).toEqual([['page', address]]));
    expect(lastRequest()).toMatchObject({ url: address, model: 'report', action: 'init' });
  }
});

// Confirming sends the ticked rows first and closes afterwards; the order of the two effects is
// part of the check.
test('machines are ticked, and go to the report with all that is known of them', async () => {
  const machine: Row = { Title: ['设备', '汽车吊'], num: ['数量', '', { dbtype: 'number' }], id: 4 };
  const { page, effects } = await open('machines', machine);
  // The empty number is shown as '0.000', but the message below still carries the empty string:
  // formatting changes the card, not the row.
  expect(summary(page.list[0]!)).toMatchObject({ titles: ['汽车吊'], lines: [['数量', '0.000']] });
  page.liClick(page.list[0]!);
  // The save button of the top bar reaches the page through this global function, while the second
  // half of the test calls `cfmBtnEvent` directly.
  window.listTopbarBtnSave!({});
  const rows = JSON.stringify([{ Title: '汽车吊', num: '', id: 4 }]);
  expect(effects()).toEqual([['message', 'sd-select-product', rows], ['close']]);

  // With nothing ticked the page just closes, and no empty selection is sent.
  const untouched = await open('machines', machine);
  untouched.page.cfmBtnEvent();
  expect(untouched.effects()).toEqual([['close']]);
});

test('material that is left is ticked, and goes to the form that brings it back', async () => {
  const rows = [1, 2, 3].map((id): Row => ({ protitle: ['材料', `钢管${id}`], checkid: id }));
  const { page, effects } = await open('surplus', rows);
  // `checked` has to be false from the start, not undefined.
  expect(page.list.map(({ checked }) => checked)).toEqual([false, false, false]);
  page.liClick(page.list[0]!);
  page.liClick(page.list[2]!);
  page.cfmBtnEvent();
  // Takes the first effect apart; the message is sent before anything else happens.
  const [[, name, chosen]] = effects() as [[string, string, string]];
  // The middle row was not ticked and is left out; the other two keep the order of the list.
  expect([name, JSON.parse(chosen)]).toEqual([
    'sd-select-product',
    [
      { protitle: '钢管1', checkid: 1 },
      { protitle: '钢管3', checkid: 3 },
    ],
  ]);
});

/**
 * Builds a phase with its parent's id. In the button column, an entry without a condition and one
 * with the constant 1 are both shown, so each phase has two buttons. The progress of 120% is above
 * the limit of the bar.
 */
const stage = (id: Cell, parent: Cell, more: Row = {}): Row => ({
  Id: id,
  ParentID: parent,
  PhaseName: ['阶段', `P${String(id)}`],
  ProjectName: ['项目', '一号厂房'],
  ProjectPhaseStatus: ['状态', '执行中|延期'],
  ProjectBillType: ['业务', '施工'],
  EstimatedConstruction: ['工期', 3, { unit: '天', dbtype: 'number' }],
  During: ['进度', '<i>提前</i>'],
  ExecutionProgress: '120%',
  btnCol: ['操作', 'button:[启动][终止,1]'],
  LinkUrl: `stage.ashx?ord=${String(id)}`,
  ...more,
});

/**
 * A cell whose text is a link in markup. The address moves to the line's url, and the tag stays
 * behind without its attributes.
 */
const name = '<a onclick="app.OpenUrl(\'../../sysn/plan.ashx?ord=1\')">施工</a>';

// Four rows give one card: 2 and 3 lie below 1, and 4 below 3. Phases 1 and 3 have others below
// them, so their url is empty; 2 and 4 are the ends and can be opened.
test('the phases of a project lie in one another, and open where they have none below them', async () => {
  const rows = [stage(1, 0), stage(2, 1), stage(3, 1), stage(4, 3, { ProjectBillType: ['业务', name] })];
  const { page } = await open('stages', rows);
  expect(page.list).toHaveLength(1);
  const [top] = page.list;
  expect(summary(top!)).toEqual({
    titles: ['P1'],
    status: ['执行中', '延期'],
    lines: [
      ['项目', '一号厂房'],
      ['进度', '<i>提前</i>'],
    ],
    buttons: ['启动', '终止'],
    url: '',
  });
  // Here too the bar is cut off at 100, while the text keeps 120, as a number and without
  // decimals.
  expect(top!.fields[1]).toMatchObject({ uitype: 'progress', progress: 100, progressText: 120 });
  // All descendants stand in one flat list, and depth shows in the numbering alone: 4 is the first
  // below 3, the second phase, so it is '2-1'. Phases at the end show three lines, those with
  // others below them just one.
  const below = top!.childs!.map((card) => [card.levelText, card.sourceData.url, card.fields.length]);
  expect(below).toEqual([
    ['1', 'stage.ashx?ord=2', 3],
    ['2', '', 1],
    ['2-1', 'stage.ashx?ord=4', 3],
  ]);
  expect(summary(top!.childs![2]!).lines.slice(0, 2)).toEqual([
    ['业务', '<a>施工</a>', 'http://erp/sysn/plan.ashx?ord=1'],
    ['工期', '3.000 天'],
  ]);

  // Buttons inside other cards are posted with their own row.
  posted.mockResolvedValueOnce(answered('ui.toast("启动成功")'));
  await page.toOtherPage(top!.childs![0]!.buttons[0]!);
  expect(JSON.parse(String(valueOf('currrowdata')))).toMatchObject({ Id: 2, PhaseName: 'P2' });
});

// The text '1' still puts phase 2 below phase 1, but it gets no level number, and the upper phase
// keeps its link although it has a phase below it. Numeric and textual parents are therefore not
// interchangeable.
test('phases that name the one above them as a text have no numbers', async () => {
  const { page } = await open('stages', [stage(1, '0'), stage(2, '1')]);
  const [top] = page.list;
  expect(top!.sourceData.url).toBe('stage.ashx?ord=1');
  expect(top!.childs!.map(({ levelText }) => levelText)).toEqual([undefined]);
});
