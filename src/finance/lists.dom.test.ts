import { beforeEach, expect, test, vi } from 'vitest';
import { openList, posted, type Row, rowOf, rowsOf, summary } from '@/list/fake-list';
import { languageText } from '@/shell/fake-page';
import { valueOf } from '@/shell/fake-post';
import type { ListView } from '@/shell/page-document';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const scripts = {
  applications: () => import('./scripts/view/finace/pages/expenses/expenseapply/expenseapplylist'),
  returns: () => import('./scripts/view/finace/pages/expenses/expensereturn/expensereturnlist'),
  loans: () => import('./scripts/view/finace/pages/expenses/loan/loanlist'),
  invoices: () => import('./scripts/view/finace/pages/invoicefolder/invoicefindlist'),
  claims: () => import('./scripts/view/finace/pages/mobilephone/expenses/reimbursement/list'),
  planned: () => import('./scripts/view/payoutsure/mobilepayoutlist'),
  prepaid: () => import('./scripts/view/finace/pages/mobilephone/payback/prepayback/mobilepaybacksurelist'),
  payments: () => import('./scripts/view/payoutsure/mobilepayoutsurelist'),
};

/** Opens the list with its private script, and shows the row. */
async function open(script: keyof typeof scripts, list: ListView, title = '') {
  vi.resetModules();
  const opened = openList(list, { report: { title } });
  Bill.dot = { money: 2, number: 3 };
  await scripts[script]();
  posted.mockResolvedValueOnce(list);
  await opened.page.getListData();
  return opened;
}

const hiddenIf = (rule: string) => ({ dynattributes: [{ n: 'display', v: rule }] });
const money = { dbtype: 'money', fronttext: '@sign' };
const opens = (linkurl: string) => ({ mobileui: { linkurl } });

/** Cells that are carried along. */
const carried: Row = { Id: 7, sign: '￥', unit: '次', yes: 1, no: '0', empty: '', note: `it's "so"` };

test.each<[string, keyof typeof scripts, Row, Partial<ReturnType<typeof summary>>]>([
  [
    'an application',
    'applications',
    {
      Title: ['主题', '走访', opens('Detail.ashx?ord={@Id}')],
      SqName: ['申请人', '陶晓岚', hiddenIf("@yes==1||@yes==2?'hidden':'readonly'")],
      ApprovalStatus: ['审批状态', '待审批|超期'],
      Status: ['状态', ''],
      Sqmoney: ['申请金额', 3200, money],
      Trips: ['往返', 0, { unit: '@unit', ...money }],
      Days: ['天数', 0, { unit: '@empty' }],
      Plan: ['计划', 'P1', opens('Plan.ashx')],
      Note: ['备注', '无', hiddenIf('@yes%2')],
      Secret: ['密', 'x', hiddenIf(`'@note'=='it's "so"'?'':'hidden'`)],
      op: ['操作', `button:[查看,@yes][修改,@no][删除,@yes&&@empty][复制,@yes,1][停,@yes%2][批,@note]`],
    },
    {
      titles: ['走访'],
      status: ['待审批 ing', ' empty'],
      lines: { 申请金额: '￥ 3200.00', 往返: '0 次', 天数: '', 计划: 'P1', 备注: '无', 密: 'x' },
      buttons: [
        ['查看', 'callback'],
        ['复制', 'callback'],
      ],
      url: 'Detail.ashx?ord=7',
    },
  ],
  [
    'what was returned of a loan: all numbers have their decimals',
    'returns',
    {
      Title: ['主题', '返还', hiddenIf("'hidden'")],
      CateName: ['返还人', '陶晓岚'],
      RevStatus: ['收款状态', '已收款'],
      Amount: ['金额', '', money],
      Count: ['张数', 2.4, { uitype: 'intbox' }],
    },
    { titles: ['返还', '陶晓岚'], status: ['已收款 success'], lines: { 金额: '￥ 0.00', 张数: '2' } },
  ],
  [
    'a loan',
    'loans',
    {
      Title: ['主题', '备用金'],
      Borrower: ['借款人', '陶晓岚', hiddenIf("'hidden'")],
      Status: ['审批状态', '审批通过|x'],
      PaymentStatus: ['付款状态', '待付款'],
      Amount: ['借款金额', 3000, money],
      Left: ['未还金额', 1500.5, money],
    },
    {
      titles: ['备用金', '陶晓岚'],
      status: ['审批通过 success', '待付款 ing'],
      lines: { 借款金额: '￥ 3000.00', 未还金额: '1500.5' },
    },
  ],
  [
    'an invoice',
    'invoices',
    { invoiceSeller: ['销售方', '梧溪五金', hiddenIf("@yes?'hidden':''")], Title: ['发票', '专票'] },
    { titles: [], lines: { 发票: '专票' } },
  ],
  [
    'a claim',
    'claims',
    {
      Title: ['主题', '六月报销'],
      payer: ['付款方', '公司'],
      Process: ['进度', '待付款|x'],
      smoney: ['报销金额', '面议', money],
      summoney: ['合计', 12, money],
      Sqmoney: ['申请金额', 12, money],
    },
    {
      titles: ['六月报销', '公司'],
      status: ['待付款 ing'],
      lines: { 报销金额: '', 合计: '￥ 12.00', 申请金额: 12 },
    },
  ],
  [
    'a claim whose amounts come as texts',
    'claims',
    { smoney: ['报销金额', '￥1,200.00'], summoney: ['合计', '面议', { uitype: 'textbox' }] },
    { lines: { 报销金额: '￥1,200.00', 合计: '面议' } },
  ],
  [
    'what was paid ahead',
    'prepaid',
    {
      Subject: ['Subject', `<a onclick="app.OpenUrl('Pre.ashx?ord=7',1)"><b>预收</b></a>`],
      Creator: ['添加人员', '<i>陶晓岚</i>'],
      Count: ['张数', 0],
    },
    { titles: [['预收', 'http://erp/sysn/view/Pre.ashx?ord=7'], '陶晓岚'], lines: { 张数: 0 } },
  ],
])('%s', async (_, script, row, card) => {
  const { page } = await open(script, rowsOf([{ ...row, ...carried }]));
  const shown = summary(page.list[0]!);
  for (const [caption, text] of Object.entries(card.lines ?? {})) {
    expect(String(shown.lines[caption])).toBe(String(text));
  }
  expect(Object.keys(shown.lines)).toEqual(Object.keys(card.lines ?? {}));
  expect({ ...shown, lines: card.lines }).toMatchObject(card);
});

const link = (text: string) =>
  `<a onclick="window.event.stopPropagation();app.OpenUrl('approve.ashx?ord=1')"> ${text} </a>`;

/** Its columns are known by their places. */
const payment = (caption: string, cell: string) =>
  rowOf({
    0: ['主题', '货款', opens('row.ashx?ord={@c1}')],
    1: ['供应商', '5'],
    2: ['付款计划', 'P1', opens('row.ashx?ord={@c1}')],
    3: ['说明', '<b>急</b>', opens('plan.ashx?ord={@c1}')],
    5: ['状态', '待审批|延期|已付款'],
    7: [caption, cell],
  });

test.each<[keyof typeof scripts, string, string, string, unknown[], unknown]>([
  ['planned', '付款计划', '操作', link('付款'), [], undefined],
  ['planned', '付款计划', '', link('付款'), [['付款', undefined]], undefined],
  ['payments', '待审批付款', '审批', link('审批'), [['审批', 'approve.ashx?ord=1']], undefined],
  ['payments', '待审批付款', '审批', link('撤回'), [], link('撤回')],
  ['payments', '待审批付款', '审批人', '陶晓岚', [], '陶晓岚'],
  ['payments', '实际付款列表', '审批', link('审批'), [], undefined],
])('%s: %s, with %j for %s', async (script, title, caption, cell, buttons, line) => {
  const { page } = await open(script, payment(caption, cell), title);
  const shown = summary(page.list[0]!);
  expect(shown).toMatchObject({
    titles: ['货款', '5'],
    status: ['待审批 ing', '延期 failed', '已付款 success'],
    buttons,
    url: 'row.ashx?ord=5',
  });
  expect(shown.lines[caption]).toBe(line);
  expect(page.list[0]!.fields.slice(0, 2)).toEqual([
    { caption: '付款计划', text: 'P1' },
    { caption: '说明', text: '<b>急</b>', type: 'html', url: 'plan.ashx?ord=5' },
  ]);
});

test('payments can be approved in every language', async () => {
  const { page } = await open('payments', payment('', ''));
  window.languageData = languageText({ 审批: 'Approve' });
  posted.mockResolvedValueOnce(payment('Approve', link('Approve')));
  await page.getListData();
  expect(summary(page.list[0]!).buttons).toEqual([['Approve', 'approve.ashx?ord=1']]);
});

test('a button is posted with its row', async () => {
  const row: Row = { Title: ['主题', '走访'], op: ['操作', 'button:[提交,@Id]'], Id: 7 };
  const { page, effects } = await open('applications', rowsOf([row]));
  posted.mockResolvedValueOnce({ body: { callback: { scripttext: 'ui.toast("提交成功")' } } });
  await page.toOtherPage(page.list[0]!.buttons[0]!);
  expect(JSON.parse(String(valueOf('currrowdata')))).toMatchObject({ Title: '走访', Id: 7 });
  expect(effects()).toEqual([['toast', '提交成功']]);
});
