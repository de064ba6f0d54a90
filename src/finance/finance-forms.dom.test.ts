import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { openEditor } from '@/editor/fake-editor';
import { allRequests, lastRequest } from '@/shell/fake-post';
import type { BillRecord, Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { ApplyForm } from './apply-form';
import { LoanPage } from './loan-page';
import { RepairForm } from './repair-form';
import { ReturnPage } from './return-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const settle = () => vi.advanceTimersByTimeAsync(0);

let now = Date.now();

beforeEach(() => {
  // That a page has closed before no longer counts.
  vi.useFakeTimers({ now: (now += 1_000_000) });
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.mocked(post).mockReset();
  // Requests without an answer of their own, such as that for the budget at the start, fail.
  vi.mocked(post).mockRejectedValue('');
});
afterEach(() => void vi.useRealTimers());

const save = { caption: '保存', cmdkey: 'bill.dosave', url: 'save.asp?a=1&ord=7' };

function open<Page extends EditorPage>(page: Page, bill: BillRecord, url = 'http://erp/sysa/add.asp'): Page {
  const opened = openEditor(
    { tools: [save], ...bill },
    { page, url, header: { version: '' }, script: () => (document.title = '') },
  ) as Page;
  opened.qvml.body.model = 'bill';
  opened.qvml.body.action = 'init';
  vi.spyOn(ui, 'toast').mockReturnValue();
  vi.spyOn(ui, 'success').mockReturnValue();
  vi.spyOn(ui, 'close').mockReturnValue();
  vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(undefined as never);
  vi.spyOn(app, 'sendMessage').mockReturnValue();
  return opened;
}

const group = (caption: string, fields: Field[], more: Partial<Group> = {}): Group => ({
  caption,
  visible: true,
  fields,
  ...more,
});
const answer = (body: PageDocument['body']) => ({ header: {}, body }) as PageDocument;

const sent = () => vi.mocked(app.sendMessage).mock.calls.map(([name]) => name);

// What a form needs

const text: Field = { id: 't', type: 'text', title: '报 销 主题', notnull: 1 };
const money: Field = { id: 'm', type: 'money', title: '金额', notnull: 1 };
const start: Field = {
  dbname: 'StartDate',
  uitype: 'datebox',
  title: '开始日期',
  notnull: 1,
  value: '2026-03-02',
};
const end: Field = { ...start, dbname: 'EndDate', title: '结束日期', value: '2026-03-10' };

it.each<[string, Field[][], string | undefined, string | undefined]>([
  ['a text', [[text, { ...text, title: 'later' }]], '报销主题不可为空', '报销主题不可为空'],
  ['an amount', [[money]], undefined, '金额不可为空'],
  ['a later group', [[], [text]], '报销主题不可为空', undefined],
  ['dates in order', [[start, end]], undefined, undefined],
  [
    'dates out of order',
    [[start, { ...end, value: '2026-03-01' }]],
    '开始日期不能大于结束日期',
    '开始日期不能大于结束日期',
  ],
  ['a field behind the dates', [[start, end, text]], '报销主题不可为空', '报销主题不可为空'],
  ['a hidden field behind the dates', [[start, end, { ...text, visible: false }]], undefined, undefined],
])('asks for what is missing: %s', async (_, fields, ofApplication, ofLoan) => {
  for (const [Page, problem] of [
    [ApplyForm, ofApplication],
    [LoanPage, ofLoan],
  ] as const) {
    const groups = fields.map((one) =>
      group(
        '基本信息',
        one.map((field) => ({ ...field })),
      ),
    );
    const page = open(new Page(), { groups });
    vi.mocked(post).mockClear();
    await page.topBarClick(save);
    expect(vi.mocked(ui.toast).mock.calls).toEqual(problem ? [[problem]] : []);
    expect(post).toHaveBeenCalledTimes(problem ? 0 : 1);
  }
});

// What the server answers

const all = ['onRefreshMessage', 'SysRefreshOpenerPage', 'onRefreshMessage'];
const lists = ['onRefreshMessage', 'onRefreshMessage'];
const lines = ['RefreshBillPageList', 'CloseEditMXList'];

it.each([
  ['an application', ApplyForm, [...lines, ...all], all],
  ['a repair', RepairForm, [...lines, ...lists], all],
  ['a loan', LoanPage, lists, lists],
])('%s is saved, and approved by the one who is chosen', async (_, Page, ofSave, ofApproval) => {
  const page = open(new Page(), { groups: [group('基本信息', [{ id: 'title', value: 'x' }])] });
  const level = { id: 'sp', value: 3 };
  const approver = { id: 'spr', title: '审批人', source: { options: [{ n: '陶晓岚', v: 5 }] } };
  const panel = answer({ model: 'panel', panel: { groups: [{ fields: [level, approver] }] } });
  const done = answer({ message: { text: '保存成功', target: 'close' } });

  vi.mocked(post).mockResolvedValueOnce(panel).mockResolvedValueOnce(panel).mockResolvedValueOnce(done);
  await page.topBarClick(save);
  expect(lastRequest()).toMatchObject({ url: 'http://erp/sysa/save.asp?a=1&ord=7', cmdkey: 'SysBillSave' });
  expect([page.showSpLayer, page.layerData]).toMatchObject([true, { isRadio: true, title: '审批人' }]);
  const choice = { selectId: [5], selectData: [], selectName: [], datas: {} };
  await page.confirmClick(choice);
  expect(page.showSpLayer).toBe(true);
  await page.confirmClick(choice);
  expect(post).toHaveBeenCalledTimes(3);
  expect(lastRequest()).toMatchObject({ values: { title: 'x', sp: 3, spr: 5 } });
  expect(lastRequest().cmdkey).toBeUndefined();
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent()).toEqual(ofApproval);
  expect(ui.close).toHaveBeenCalledOnce();

  vi.setSystemTime(Date.now() + 100_000);
  vi.mocked(app.sendMessage).mockClear();
  vi.mocked(post).mockResolvedValueOnce(done);
  await page.topBarClick(save);
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent()).toEqual(ofSave);
  expect(ui.success).toHaveBeenCalledWith('保存成功');
});

it.each([
  ['an application', ApplyForm, 'sysamobilephonefinancemanageapplyadd_bill', 0],
  ['another bill', ApplyForm, 'sysamobilephoneother_bill', 1],
  ['a repair without an id', RepairForm, '', 1],
])('shows what was saved in the place of the form: %s', async (_, Page, id, opened) => {
  const page = open(new Page(), { groups: [] });
  const close = vi.spyOn(currentWindow()!, 'close').mockReturnValue();
  vi.mocked(post)
    .mockResolvedValueOnce(answer({ message: { text: '保存成功', target: 'self', url: 'next.asp' } }))
    .mockResolvedValueOnce(answer({ bill: { id } }));
  void page.topBarClick(save);
  // The user reads first that it was saved.
  await vi.advanceTimersByTimeAsync(900);
  expect([vi.mocked(ui.success).mock.lastCall, close.mock.calls]).toEqual([['保存成功'], []]);
  await vi.advanceTimersByTimeAsync(200);
  expect(lastRequest()).toMatchObject({ url: 'http://erp/sysa/next.asp', values: {} });
  expect(ui.CQVMLPageHandle).toHaveBeenCalledTimes(opened);
  expect(sent()).toEqual(lines);
  expect(close).toHaveBeenCalledOnce();
});

it.each([RepairForm, LoanPage])('stays open where there is nothing else to show', async (Page) => {
  const page = open(new Page(), { groups: [] });
  vi.mocked(post).mockResolvedValueOnce(answer({ message: { text: '保存成功', target: 'self' } }));
  void page.topBarClick(save);
  await vi.advanceTimersByTimeAsync(2000);
  expect(post).toHaveBeenCalledTimes(1);
  expect(ui.close).not.toHaveBeenCalled();
  expect(ui.success).toHaveBeenCalledWith('保存成功');
});

// Lines and totals

const table = (rows: unknown[][]) => ({
  table: {
    cols: [{ id: 'id' }, { id: 'lname' }, { id: 'money' }, { id: 'photo' }],
    rows,
    layout: {
      fields: [
        { text: '{@lname}' },
        { caption: '金额', text: '{@money}' },
        { caption: '{@id}', text: '' },
        { caption: '头像', text: '{@photo}' },
        { caption: '附件', text: '', type: 'link' },
      ],
    },
  },
});
const totals = (allmoney: string) => [
  { id: 'allmoney', caption: '报销金额', value: allmoney },
  { id: 'allnum', value: '1' },
];
const linesOf = (page: ApplyForm | RepairForm, place = 1) => {
  const { fields, caption } = page.bill.groups![place]!;
  return page
    .dealProductMx(fields[0], caption)
    .map((line) => line.map(({ caption, text }) => [caption, text]));
};

it('takes lines and totals that have changed on other pages', async () => {
  const rows = [[8, '差旅费', '20.50', 'a.png']];
  const page = open(new ApplyForm(), {
    uitype: 'bill.paysq.add',
    groups: [group('基本信息', totals('0')), group('申请明细', [{ type: 'listview' }])],
  });
  const [money, count] = page.bill.groups![0]!.fields;
  expect([money!.display, count!.display, linesOf(page)]).toEqual(['editable', 'readonly', []]);
  for (const [value, display] of [
    ['1,020.50||3', 'readonly'],
    ['', 'editable'],
  ]) {
    const list = { type: 'listview', value, source: table(rows) };
    vi.mocked(post).mockResolvedValueOnce(answer({ bill: { groups: [group('', [list])] } }));
    await page.billrefreshrefreshList('8');
    const [amount, sheets] = (value || '0||0').split('||');
    expect([money!.value, money!.text, count!.value, money!.display]).toEqual([
      amount,
      amount,
      sheets,
      display,
    ]);
  }
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/sysa/mobilephone/financemanage/apply/add_refresh.asp',
    values: { ClientHostUrl: 'http://erp/' },
  });
  expect(linesOf(page)).toEqual([
    [
      [undefined, '差旅费'],
      ['金额', '20.50'],
      ['8', ''],
    ],
  ]);
});

it('a claim keeps what was entered while its lines were on their way', async () => {
  const head = [...totals('5'), { id: 'title', value: 'a', visible: true }, { id: 'bz', value: '人民币' }];
  const page = open(new ApplyForm(), {
    uitype: 'bill.paybx.add',
    groups: [group('基本信息', head), group('报销明细', [{ id: 'old' }])],
  });
  const made = [
    { id: 'allmoney', value: '9', text: '9' },
    { id: 'title', value: 'b', text: 'b' },
    { id: 'bz', value: '美元', text: '美元', edit: false },
  ];
  const groups = [group('', made), group('', [{ id: 'new' }])];
  await settle();
  vi.mocked(post).mockImplementationOnce(async () => {
    Object.assign(page.bill.groups![0]!.fields[2]!, { value: 'typed' });
    return answer({ bill: { groups } });
  });
  const refresh = page.billrefreshrefreshList('3,4');
  expect(lastRequest().values.mxid).toBe('3,4');
  await refresh;
  const [amount, , title, currency] = page.bill.groups![0]!.fields;
  expect([amount!.value, title!.value, currency!.value, currency!.display]).toEqual([
    '9',
    'typed',
    '美元',
    'readonly',
  ]);
  expect(page.bill.groups![1]!.fields[0]!.id).toBe('new');
  // Other lines may draw on the budget in other ways.
  expect(lastRequest()).toMatchObject({ cmdkey: 'BudgetMoney' });
});

// The budget

const budget = (controltype: number | string, excesslist: object[] | null = null) =>
  answer({ json: { controltype, excesslist } } as PageDocument['body']);

const excess = (id: number | string, residuemoney: number) => ({ id, bzname: '<b>元', residuemoney });

function openClaim(fields: Field[] = []) {
  const lines = [
    [8, '差旅费', '20'],
    [9, '办公费<span>旧</span>', '30'],
  ];
  return open(new ApplyForm(), {
    uitype: 'bill.paybx.add',
    groups: [
      group('基本信息', [
        ...totals('50'),
        { id: 'cateid', value: 4 },
        { id: 'bxdate', value: '2026-03-02' },
        ...fields,
      ]),
      group('报销明细', [{ type: 'listview', source: table(lines) }]),
    ],
  });
}

it.each([
  [0, undefined, ['']],
  ['1', undefined, []],
  [2, 'confirm', ['1']],
  [2, 'cancel', []],
  [3, 'confirm', ['']],
  [3, 'cancel', []],
] as const)('a budget of kind %s, and the user says %s', async (kind, said, saved) => {
  const page = openClaim();
  vi.spyOn(ui, 'confirm').mockResolvedValue(said ?? 'confirm');
  vi.mocked(post).mockResolvedValueOnce(budget(kind));
  await page.topBarClick(save);
  const saves = allRequests().filter(({ cmdkey }) => cmdkey === 'SysBillSave');
  expect(saves).toHaveLength(saved.length);
  if (saved.length) expect([lastRequest().values.sptype]).toEqual(saved);
  expect(ui.confirm).toHaveBeenCalledTimes(said ? 1 : 0);
  expect(ui.toast).toHaveBeenCalledTimes(kind === '1' ? 1 : 0);
});

it('asks for the budget of the claim and its date, and saves nothing without an answer', async () => {
  const page = openClaim();
  await page.applytimecallback({ v: '2026-04-01' });
  const { url, cmdkey, values } = lastRequest();
  expect([url, cmdkey]).toEqual([
    'http://erp/SYSN/uview/finace/Pages/ExpensesClaim/GetBudgetMoney.ashx?',
    'BudgetMoney',
  ]);
  expect(values).toMatchObject({ paybxid: '7', Cateid: '4', ret: '2026-04-01', __msgid: 'BudgetMoney' });
  expect(values).not.toHaveProperty('cateid');
  vi.mocked(post).mockClear();
  await page.topBarClick(save);
  expect(lastRequest().values.ret).toBe('2026-03-02');
  expect(post).toHaveBeenCalledTimes(1);
});

it('tells beside the claim and its lines what is left of the budget, and posts none of it', async () => {
  const page = openClaim();
  const before = JSON.stringify(page.bill.groups![1]!.fields[0]!.source);
  for (const left of [10, 7.5]) {
    vi.mocked(post).mockResolvedValueOnce(budget(3, [excess(-1, left), excess('8', left)]));
    await page.applytimecallback();
  }
  expect(page.bill.groups![0]!.fields[0]).toMatchObject({ remBudget: '(剩余预算：<b>元 7.50)' });
  expect(linesOf(page).map(([first]) => first![1])).toEqual([
    '差旅费<span style="color:#999999">(剩余预算：&#60;b&#62;元 7.50)</span>',
    '办公费',
  ]);
  expect(JSON.stringify(page.bill.groups![1]!.fields[0]!.source)).toBe(before);
});

it('the last question about the budget counts, whichever answer comes last', async () => {
  const page = openClaim();
  const answers: ((value: PageDocument) => void)[] = [];
  vi.mocked(post).mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)));
  const asked = ['2026-04-01', '2026-05-01'].map((v) => page.applytimecallback({ v }));
  answers[1]!(budget(0, []));
  await settle();
  answers[0]!(budget(1, [excess(-1, 3)]));
  await Promise.all(asked);
  expect([page.ControlType, page.bill.groups![0]!.fields[0]]).toMatchObject([0, { remBudget: '' }]);
});

// What belongs to one of the forms

it('the form of a line has its first two tools at its foot', () => {
  const tools = ['保存', '继续添加', '删除'].map((caption) => ({ ...save, caption }));
  const page = open(new ApplyForm(), { uitype: 'bill.mxedit.add', groups: [], tools });
  expect(page.footButtons!.map(({ text }) => text)).toEqual(['保存', '继续添加']);
  expect(page.topbar.tools.map(({ caption }) => caption)).toEqual(['删除']);
});

it('a choice brings fields of its own, and a project its kind of bill', async () => {
  const page = open(new ApplyForm(), { groups: [group('基本信息', [{ id: 'BillType' }])] });
  page.listcallback({ src: { id: 'chance' }, BillType: 'B2' });
  page.listcallback({ src: { id: 'contract' }, BillType: 'B3' });
  expect(page.bill.groups![0]!.fields[0]!.value).toBe('B2');
  await page.applyCallback({ n: '差旅', v: 1 });
  expect(post).not.toHaveBeenCalled();
  for (const caption of ['差旅', '采购']) {
    vi.mocked(post).mockResolvedValueOnce(answer({ bill: { groups: [group(caption, [])] } }));
    await page.applyCallback({ dbname: 'sort', url: 'type.asp', n: caption, v: 1 });
    expect(page.bill.groups!.map((one) => one.caption)).toEqual(['基本信息', caption]);
  }
});

it('a repair asks for the fields that follow from a choice, and for the parts of its order', async () => {
  const parts = { id: 'parts', source: table([['滤网', 2, '个']]) };
  const page = open(
    new RepairForm(),
    {
      uitype: 'bill.repair.dealWith',
      groups: [
        group('处理信息', [
          { id: 'result', value: 'a' },
          { id: 'allmoney', value: 0 },
        ]),
        group('新增配件', [{ id: 'parts' }], { id: 'listInfo' }),
      ],
    },
    'http://erp/sysa/deal.asp?repID=12&x=1',
  );
  expect(page.bill.groups![0]!.fields[1]!.display).toBe('readonly');

  vi.mocked(post).mockResolvedValueOnce(
    answer({ bill: { groups: [group('', [{ id: 'result', value: 'b' }])] } }),
  );
  await page.applyCallback({ action: 'sys.bill.action.callback.change:NextStep' });
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/sysa/deal.asp?repID=12&x=1&__msgid=sysfieldcallback',
    cmdkey: 'SYSBillFieldCallBack',
    cmdtxt: 'NextStep',
    values: { __billbackevent: 'NextStep' },
  });
  expect(page.bill.groups![0]!.fields[0]!.value).toBe('b');

  vi.mocked(post).mockResolvedValueOnce(answer({ bill: { groups: [group('', [parts])] } }));
  await page.billrefreshrefreshList();
  expect(lastRequest().url).toBe(
    'http://erp/sysa/mobilephone/salesmanage/repair/DealWith_refresh.asp?repID=12',
  );
  expect(linesOf(page)).toEqual([
    [
      [undefined, '滤网'],
      [undefined, '2个'],
    ],
  ]);
});

it.each([LoanPage, ReturnPage])('the return of a loan takes who has borrowed what', (Page) => {
  const ofLoan = ['catename', 'allmoney', 'bz'];
  const fields = [...ofLoan, 'title'].map((id) => ({ id, value: id, text: id }));
  const page = open(new Page(), { groups: [group('返还信息', fields)] });
  const src: Field = { dbname: 'loan', value: 7 };
  page.listCallback({ src, jkName: '陶晓岚', moneyleft: 300, bzName: '人民币' });
  const values = () => page.bill.groups![0]!.fields.map(({ value, text }) => [value, text]);
  expect(values()).toEqual([
    ['陶晓岚', '陶晓岚'],
    [300, 300],
    ['人民币', '人民币'],
    ['title', 'title'],
  ]);
  // Any other choice says nothing of it, or only what it has a column for.
  page.listCallback({ src: { dbname: 'project', value: 3 }, title: '一号厂房' });
  page.listCallback({ src: { dbname: 'project', value: '' } });
  expect(values()[1]).toEqual([300, 300]);
  page.listCallback({ src, moneyleft: '' });
  expect(values().map(([value]) => value)).toEqual(['陶晓岚', '', '人民币', 'title']);
  src.value = '';
  page.listCallback({ src });
  expect(values().slice(0, 3)).toEqual(ofLoan.map(() => [undefined, undefined]));
});
