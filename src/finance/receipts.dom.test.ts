import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript, type EditorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { currentWindow } from '@/shell/surface';
import { ExpensePage } from './expense-page';
import { firstStep } from './receipt-accounts';
import { batchForm, secondStep } from './receipt-plans';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
beforeEach(() => posted.mockReset().mockResolvedValue({ header: {}, body: {} }));

const entered: ColumnHeader = { display: 'editable', uitype: 'textbox', cansave: 1 };
const money: ColumnHeader = { ...entered, uitype: 'moneybox', numbit: 2 };
const event = (procname: string) => ({ callback: [{ procname }] });

function open(script: () => EditorScript, lines: ReturnType<typeof detailGroup>, fields: Field[] = []) {
  const page = openEditor(
    { groups: [{ dbname: 'base', title: 'a', visible: true, fields }, lines] },
    {
      page: new ExpensePage(),
      url: 'http://erp/MobilePayBackSureAddSecond.ashx',
      script: () => editorScript(script()),
    },
  );
  page.$refs.dialog = { creatDialog: vi.fn() } as never;
  return page;
}

const on = (page: EditorPage, position: number) =>
  Object.fromEntries(page.detailList[position]!.details.map((field) => [field.dbname, field]));
const column = (page: EditorPage, name: string) =>
  page.detailList.map((_, position) => on(page, position)[name]!.value);

function remove(page: EditorPage, position: number, label: string) {
  page.deleteitem(Object.assign(on(page, position)[label]!, { deleteindex: position }));
  return page.sureDelete();
}

/** Accounts with their amounts, on a form with these totals. */
function openAccounts(amounts: Cell[], totals: Record<string, Cell>) {
  const columns = {
    Account: entered,
    Bank: { ...entered, uitype: 'selectbox', ...event('BankChange') },
    DirectMoney: money,
    ServerMoney: {
      ...money,
      dynattributes: [
        { n: 'visible', v: "@IsOpenCharge==1 && '@Bz'=='元'" },
        // It can't be read, and changes nothing.
        { n: 'visible', v: '@IsOpenCharge%1' },
      ],
    },
    '-Bz': { cansave: 1 as const },
    '-IsOpenCharge': { cansave: 1 as const },
  };
  const rows = amounts.map((amount, place): Cell[] => [`账户${place + 1}`, '', amount, '', '元', 1]);
  const fields = Object.keys(totals).map((dbname) => ({ dbname, value: totals[dbname] }) as Field);
  const page = open(firstStep, detailGroup(columns, rows, { dbname: 'DirectMoneyGroupList' }), fields);
  const total = (name: string) => page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name)!;
  return { page, total, values: () => fields.map(({ dbname }) => total(dbname!).value) };
}

test.each<[totals: Record<string, Cell>, amount: Cell, after: Cell[]]>([
  [{ Money1: 1000, ShouldMoney: 600, SurplusMoney: '400.00', NextDate: 'x' }, 400, [1000, 1000, 0, 'x']],
  [{ Money1: 1000, ShouldMoney: 600.456 }, 399.54, [1000, 1000]],
  [{ Money1: '0.3', ShouldMoney: '0.1' }, 0.2, ['0.3', '0.3']],
  [{ Money1: '2,000.00', ShouldMoney: 600, SurplusMoney: '1,400.00' }, 1400, ['2,000.00', '2,000.00', 0]],
  // More has come in than was due.
  [{ Money1: 1000, ShouldMoney: 1200 }, '0.00', [1000, 1200]],
])('with %j a new account gets the rest', (totals, amount, after) => {
  const { page, total, values } = openAccounts([600], totals);
  window.listAddCountDetail!();
  expect(column(page, 'DirectMoney')).toEqual(['600.00', amount]);
  expect(values()).toEqual(after);
  if ('NextDate' in totals)
    expect([total('SurplusMoney').visible, total('NextDate').visible]).toEqual([false, false]);
  expect([...page.details.rows[1]!]).toEqual(['账户2', '', '', '', '元', 1]);
  expect(on(page, 1).ServerMoney!.visible).toBe(true);
});

test('a new account waits for the rest, which the server works out', async () => {
  const { page, total } = openAccounts([5], { Money1: 9, SurplusMoney: '4.00', NextDate: '', Bills: '' });
  Object.assign(total('Bills'), event('BillChange'));
  const toast = vi.spyOn(ui, 'toast');
  vi.spyOn(console, 'warn').mockReturnValue();
  const lost = new AxiosError('Network Error');
  const fields = [
    { dbname: 'SurplusMoney', value: '3.00' },
    { dbname: 'NextDate', value: '2026-05-01' },
  ];
  posted
    .mockRejectedValueOnce(lost)
    .mockRejectedValueOnce(lost)
    .mockResolvedValue(answer('', { newbill: { groups: [{ fields }] } }));
  app.sendMessage('updateHuipiaoDetailValue', { Bills: '1' });
  app.MessagePoll.TryRecSystemMessage();
  for (const amounts of [['5.00'], ['5.00', 3]]) {
    window.listAddCountDetail!();
    await settled();
    expect(column(page, 'DirectMoney')).toEqual(amounts);
  }
  expect(toast).not.toHaveBeenCalled();
});

test('what was to come into a deleted account is due again; the others count down', async () => {
  const { page, total, values } = openAccounts([600.1, 300.2, 99.7], {
    Money1: 1000,
    ShouldMoney: '1000.00',
    SurplusMoney: 0,
    NextDate: '',
  });
  await remove(page, 1, 'Account');
  expect([column(page, 'Account'), page.details.rows.map(([label]) => label)]).toEqual([
    ['账户1', '账户2'],
    ['账户1', '账户2'],
  ]);
  expect(values()).toEqual([1000, '699.80', '300.20', '']);
  expect([total('SurplusMoney').visible, total('NextDate').nshow]).toEqual([true, true]);
  window.listAddCountDetail!();
  expect(column(page, 'DirectMoney')).toEqual(['600.10', '99.70', 300.2]);
});

const settled = () => new Promise((done) => void setTimeout(done));
const answer = (scripttext: string, more: object = {}) =>
  ({ header: {}, body: { callback: { scripttext, ...more } } }) as PageDocument;
test('the server is told of a chosen account, and changes its card', async () => {
  const { page } = openAccounts([1, 2], {});
  const script = [
    'window.ListView.SVR_UpdateCellsValue("DirectMoneyGroupList", 1, "DirectMoney", 12.5, true)',
    'window.ListView.SVR_UpdateCellsValue("DirectMoneyGroupList", [1, 0], ["Bank"], {fieldvalue: 7, source: {options: [{n: "建行", v: 7}]}})',
    'window.ListView.SVR_UpdateCellsValue("DirectMoneyGroupList", 1, "Bz", "x")',
    'window.ListView.SVR_ShowCellsVerifyInfo("DirectMoneyGroupList", "0,1,5", "Bank", "a|@@|b")',
    'window.updateBankVisible("ServerMoney", "false")',
  ];
  posted.mockResolvedValue(answer(script.join(';')));
  on(page, 1).Bank!.value = '3';
  page.changeFeildCallback(on(page, 1).Bank!, 1);
  expect(lastRequest().values).toMatchObject({
    __callname: 'BankChange',
    __lvwid: 'DirectMoneyGroupList',
    __rowindex: '1',
    __cellindex: 1,
    __currrowdata: '["账户2","3","2.00","","元",1]',
  });
  await settled();
  const { Bank, DirectMoney, ServerMoney } = on(page, 1);
  expect([Bank!.value, Bank!.text, DirectMoney!.value, ServerMoney!.visible]).toEqual([
    7,
    '建行',
    '12.50',
    false,
  ]);
  expect([...page.details.rows[1]!]).toEqual(['账户2', 7, '12.50', '', '元', 1]);
  expect([on(page, 0).Bank!.hint, Bank!.hint, on(page, 0).ServerMoney!.visible]).toEqual(['a', 'b', true]);
});

test('a charge that another account hides is not taken off the payment', () => {
  const { page } = openAccounts([1, 2], {});
  for (const place of [0, 1]) on(page, place).ServerMoney!.value = '1.50';
  window.changeIndex = 1;
  runServerScript('window.updateBankVisible("ServerMoney", "false")');
  expect(column(page, 'ServerMoney')).toEqual(['1.50', '0.00']);
});

const show = (shown: string) => runServerScript(`window.ShowDirectMoneyGroup("${shown}")`);

test('the kinds of payment take the accounts away, and bring the first one back', () => {
  const { page } = openAccounts([5], {});
  show('0');
  expect([page.detailList, page.details.rows]).toEqual([[], []]);
  window.selectIndex = 2;
  show('1');
  expect(page.detailList).toEqual([]);
  window.selectIndex = '1';
  show('1');
  expect([column(page, 'DirectMoney'), page.details.rows.length]).toEqual([['5.00'], 1]);
  expect(on(page, 0).ServerMoney!.visible).toBe(true);
});

test('what the list of bills answers goes into the form, and on to the server', async () => {
  const { page, total } = openAccounts([5], { BillMoney: 0, Bills: '', Other: 1, IsShowEdit: 1 });
  Object.assign(total('BillMoney'), event('BillChange'));
  const newbill = { groups: [{ fields: [{ dbname: 'Other', value: 9 }] }] };
  posted.mockResolvedValue(answer('window.ShowFiledError("Bills", "已过期")', { newbill }));
  app.sendMessage('updateHuipiaoDetailValue', { BillMoney: '3.00', Bills: [7], Unknown: 1 });
  app.MessagePoll.TryRecSystemMessage();
  expect(lastRequest()).toMatchObject({
    cmdtxt: 'BillChange',
    values: { BillMoney: '3.00', Bills: '[7]' },
  });
  await settled();
  expect([total('Bills').hint, total('Other').value, posted.mock.calls.length]).toEqual(['已过期', 9, 1]);

  // An account that is added listens in the place of one that has left.
  const heard: string[] = [];
  for (const one of ['first', 'last']) app.addMessageEvent('Bank_0', () => heard.push(one));
  // Nobody can send to a listener without a name.
  app.addMessageEvent(undefined as never, () => heard.push('none'));
  app.sendMessage('Bank_0');
  app.MessagePoll.TryRecSystemMessage();
  expect([heard, page.cfmBtnText]).toEqual([['last'], '编辑计划收款明细']);
});

/** Presses the phone's own key, and answers. */
async function goBack(text: string): Promise<void> {
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));
  const buttons = [...document.querySelectorAll('.msg-btn')];
  buttons.find(({ textContent }) => textContent === text)!.dispatchEvent(new MouseEvent('click'));
  await settled();
}

test.each([
  [firstStep, []],
  [secondStep, ['closeCurrentUrl']],
])('who leaves is asked', async (script, messages) => {
  open(script, detailGroup({}, []));
  const close = vi.spyOn(currentWindow()!, 'close');
  const send = vi.spyOn(app, 'sendMessage');
  await goBack('取消');
  expect(close).not.toHaveBeenCalled();
  await goBack('确认');
  expect(close).toHaveBeenCalledOnce();
  expect(send.mock.calls.flat()).toEqual(messages);
});

/** Plans with what is left of them. */
function openPlans(script: () => EditorScript, left: Cell[]) {
  const link = "script:app.CLinkHtml('@Contract','sysn/plan.ashx?id=@id&t=@Contract',1,'@CanView')";
  const columns = {
    '@indexcol': { ...entered, uitype: 'lvwindexcol' },
    Contract: { ...entered, formathtml: link },
    SurplusMoney: { ...money, ...event('MoneyChange') },
    SecondNextDate: { ...entered, notnull: 1 as const },
    SMoney: money,
    '-id': {},
    '-CanView': {},
    '-IsOpenCharge': {},
  };
  const rows = left.map((amount, place): Cell[] => [
    `计划${place + 1}`,
    `t&${place}`,
    amount,
    '',
    0,
    place + 7,
    1,
    place % 2,
  ]);
  return open(script, detailGroup(columns, rows, { dbname: 'payBackSureList' }));
}

test('nothing is asked about the rest of a settled plan, until the server says so', async () => {
  const page = openPlans(secondStep, ['0.00', '', 5]);
  const next = (position: number) => {
    const { visible, notnull } = on(page, position).SecondNextDate!;
    return [visible !== false, Boolean(notnull)];
  };
  expect([0, 1, 2].map(next)).toEqual([
    [false, false],
    [false, false],
    [true, true],
  ]);
  const newdatas = [{ rowindex: 0, celldbname: 'surplusmoney', newvalue: '3.00' }];
  posted.mockResolvedValue(answer('window.updateBankVisible("SecondNextDate","true")', { newdatas }));
  page.updateProduct(on(page, 1).SurplusMoney, 1);
  expect(lastRequest().values).toMatchObject({
    __coldbname: 'SurplusMoney',
    __rowindex: '1',
    __callname: 'MoneyChange',
  });
  await settled();
  expect([next(0), next(1), on(page, 1).SurplusMoney!.value]).toEqual([[false, false], [true, true], '3.00']);

  await remove(page, 1, '@indexcol');
  expect([column(page, '@indexcol'), page.details.rows.map(([label]) => label)]).toEqual([
    ['计划1', '计划2'],
    ['计划1', '计划2'],
  ]);
  page.dealSpecialLink(on(page, 1).Contract!, 1);
  expect(lastRequest().url).toBe('http://erp/sysn/plan.ashx?id=9&t=t%262');
});

test('the plans of a batch are numbered by their places; only some have charges', async () => {
  const page = openPlans(batchForm, [1, 2, 3]);
  expect(page.detailList.map((_, position) => on(page, position).SMoney!.visible)).toEqual([
    false,
    true,
    false,
  ]);
  await remove(page, 0, '@indexcol');
  expect(page.detailList.map(({ details }) => details[0]!.text)).toEqual(['计划1', '计划2']);
  // By now, the account of the first one has no charge, and that of the other has one.
  page.detailList.forEach((card, place) => {
    on(page, place).SMoney!.value = '1.50';
    page.details.set(card, 'IsOpenCharge', place);
  });
  window.dealMobilePayBackSureBatchAdd!();
  expect(column(page, 'SMoney')).toEqual(['0.00', '1.50']);
});

test('a second tap adds no second account', async () => {
  const { page, total } = openAccounts([5], { Money1: 9, SurplusMoney: '4.00', NextDate: '', Bills: '' });
  Object.assign(total('Bills'), event('BillChange'));
  let answer!: (document: object) => void;
  posted.mockReturnValueOnce(new Promise((done) => (answer = done as never)) as never);
  app.sendMessage('updateHuipiaoDetailValue', { Bills: '1' });
  app.MessagePoll.TryRecSystemMessage();
  window.listAddCountDetail!();
  window.listAddCountDetail!();
  answer({ header: {}, body: { callback: {} } });
  await vi.waitFor(() => expect(page.details.rows.length).toBeGreaterThan(1));
  await new Promise((done) => setTimeout(done, 20));
  expect(page.details.rows).toHaveLength(2);
});
