import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { completeForm, isIncomplete } from '@/document/form-changes';
import { editorScript } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import { noteValues } from '@/fields/former-values';
import { allRequests } from '@/shell/fake-post';
import type { CallbackRecord, Cell, ColumnHeader, Field } from '@/shell/page-document';
import { runScript } from '@/frame/reply-steps';
import { post } from '@/shell/requests';
import { replaceOrder } from './order-questions';
import { OrderReport } from './order-report';
import { orderScript } from './order-script';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const url = 'http://erp/a/ProcessReportWAReport_Mobile.ashx?ord=1';
const answer = (callback: CallbackRecord = {}) => ({ header: {}, body: { callback } });

/** Columns that the phone shows, then others. */
const shown: Record<string, ColumnHeader> = {
  ctrlCol: { uitype: 'none' },
  WFPAID: { uitype: 'linkbox', title: '工序' },
  taskCol: { uitype: 'none' },
  Cateid: { uitype: 'linkbox', callback: [{ procname: 'workers' }], defvalue: 'server' },
  WageShareRole: { source: { options: [{ n: '平分', v: 1 }] } },
  HgNum: { uitype: 'numberbox', callback: [{ procname: 'quantity' }] },
  HgNum_Btn: {},
  ExecDate: { uitype: 'datebox' },
  BtnAppointTools: {
    remark: '@tools',
    autocomplete: { keyevent: { callback: 'tools?p=@{WFPAID}&ToolsJsonResult=' } },
    dynattributes: [{ n: 'display', v: "@WFPAID=='0'?'readonly':'editable'" }],
  },
};
const carried = ['TaskID', 'IsMxShow', 'tools', 'ToolsJsonResult', 'IsHasUseTools'];
const names = ['place', 'number', ...Object.keys(shown), ...carried];
const headers = names.map((dbname, index): ColumnHeader => ({
  nshow: true,
  ...shown[dbname],
  dbname,
  index,
  cansave: 1,
}));
const showmaps = names.flatMap((name, index) => (shown[name] ? [index] : []));
const row = (cells: Record<string, Cell>): Cell[] => names.map((name) => cells[name] ?? '');
const process = (number: number, cells: Record<string, Cell> = {}) =>
  row({ ctrlCol: `<span onclick="window.InsertRow(1)">工序${number}</span>`, WFPAID: 10 + number, ...cells });
const list = (...rows: Cell[][]) => ({
  dbname: 'wpGp',
  fields: [{ dbname: 'wplvw', nshow: true, uitype: 'listview', listview: { headers, rows, showmaps } }],
});

const order = { title: '派工/返工单', callback: [{ procname: 'order' }], value: 7, text: 'PG7' };

/** With this, an answer brings the rows anew. */
const layouts = [{ fields: [{ dbname: 'wplvw', nshow: true, updated: true }] }];

function open(...rows: Cell[][]): OrderReport {
  const fields: Field[] = [
    { dbname: 'workassignTitle', nshow: true, ...order },
    { dbname: 'workassignId', defvalue: 7, value: 7 },
    { dbname: 'callctrl' },
    { dbname: 'callctrldata' },
  ];
  const bill = { caption: '按单汇报', groups: [{ dbname: 'base', fields }, list(...rows)] };
  const page = new OrderReport();
  return openEditor(bill, { url, page, script: () => editorScript(orderScript()) }) as OrderReport;
}

const cell = (page: OrderReport, place: number, name: string) =>
  page.billList[place]!.find(({ dbname }) => dbname === name)!;
const column = (page: OrderReport, name: string) => page.billRows.map((cells) => cells[names.indexOf(name)]);
const cards = (page: OrderReport, name: string) =>
  page.billList.map((_, place) => [cell(page, place, name).text, cell(page, place, name).nshow]);

/** What was posted: the commands, each with its values. */
const posted = () =>
  allRequests().map(
    ({ url, model, action, session, cmdkey, cmdtxt, values }) =>
      ({ url, model, action, session, cmdkey, cmdtxt, ...values }) as Record<string, string>,
  );
const settled = (count: number) => vi.waitFor(() => expect(post).toHaveBeenCalledTimes(count));

function scan(code: string, message = 'scanBody'): void {
  app.sendMessage(message, code);
  app.MessagePoll.TryRecSystemMessage();
}

const scanned = (...code: Parameters<typeof scan>) => {
  scan(...code);
  return completeForm();
};

/** What the server says. */
const update = (name: string, value: unknown) =>
  `window.ListView.SVR_UpdateCellsValue('wplvw',1,'${name}',${JSON.stringify(value)},false)`;
const ask = (question: string) =>
  `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("${question}")?1:0);</ajaxscript>`;

beforeEach(() => void vi.mocked(post).mockReset().mockResolvedValue(answer()));

test('a row becomes a card; tasks stand below their process, and what was given out is locked', () => {
  const workers = `__json:{fieldvalue:'3,4',links:[{title:'王芳'},{title:'李伟'}]}`;
  const page = open(
    process(1, { Cateid: workers, TaskID: 1, HgNum_Btn: '<a onclick="x">', tools: '已指定' }),
    process(1, { TaskID: 2, IsMxShow: 1 }),
    process(2, { WFPAID: 0 }),
  );
  expect(page.WAID).toBe(7);
  expect(cards(page, 'ctrlCol')).toEqual([
    ['工序1', true],
    ['工序1', false],
    ['工序2', true],
  ]);
  expect([cell(page, 0, 'Cateid').text, column(page, 'Cateid')[0]]).toEqual(['王芳,李伟', '3,4']);
  expect(cards(page, 'WageShareRole').map(([, isShown]) => isShown)).toEqual([true, false, false]);
  expect([0, 1].map((place) => cell(page, place, 'WFPAID').display)).toEqual([undefined, 'disedit']);
  expect([0, 1].map((place) => cell(page, place, 'HgNum'))).toMatchObject([
    { unit: '明细编辑0', clickable: true },
    { unit: '明细编辑1', clickable: false, display: 'disedit' },
  ]);
  const tools = (place: number) => cell(page, place, 'BtnAppointTools');
  expect(tools(0)).toMatchObject({ remark: '已指定', display: 'editable' });
  expect(tools(0).autocomplete!.keyevent!.callback).toBe('tools?p=11&ToolsJsonResult=');
  expect(tools(2).display).toBe('readonly');
});

test('a process counts once; the server judges it, and then gets the form with it', async () => {
  const page = open(process(1), process(2));
  const choose = (value: number, text: string) => {
    const src = cell(page, 1, 'WFPAID');
    page.oldWfpaid = { val: src.value, text: src.text };
    Object.assign(src, { value, text });
    return page.listCallback({ src, position: 1 });
  };
  void choose(11, '车削');
  expect(cell(page, 1, 'WFPAID')).toMatchObject({ value: 12, text: 12 });
  expect(post).not.toHaveBeenCalled();

  const scripttext = 'ui.toast("请核对");window.wpChooseCallback()';
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext }));
  vi.spyOn(ui, 'toast');
  await choose(13, '铣削');
  await settled(2);
  const [first, second] = posted().slice(0, 2);
  const choice = { callctrl: 'wpChooseCallback', callctrldata: '1,0,13,铣削' };
  expect(first).toMatchObject({ cmdkey: 'SYSBillFieldCallBack', cmdtxt: 'callctrl', ...choice });
  expect(first.wplvw).toContain('工序2\u0001\u000312\u0001');
  expect(ui.toast).toHaveBeenCalledWith('请核对');
  expect(second).toMatchObject({ callctrldata: choice.callctrldata, session: null });
  expect(second.cmdkey).toBeUndefined();
  expect(second.wplvw).toContain('工序2\u0001\u000313\u0001');

  // Any other choice concerns its own row.
  await page.listCallback({ src: cell(page, 1, 'WageShareRole') });
  expect(posted()[2]).toMatchObject({ __callname: 'WPCallback', __rowindex: '1', callctrl: 'none' });
});

test('an order brings its processes, unless the user keeps the one before', async () => {
  const page = open(process(1));
  const src = page.bill.groups![0]!.fields[0]!;
  const choose = () => {
    Object.assign(src, { value: 8, text: 'PG8', autocomplete: { returndatacols: 'workassignId=ID' } });
    return page.listCallback({ src, ID: 8 });
  };
  const replace = answer({ scripttext: `window.AddConfirm2(8,'PG8',7,'PG7')` });
  vi.mocked(post).mockResolvedValueOnce(replace);
  vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValueOnce('confirm');
  await choose();
  expect(posted()).toMatchObject([{ cmdtxt: 'order', workassignTitle: 'PG8', workassignId: 8 }]);
  await vi.waitFor(() => expect(page.WAID).toBe(7));
  expect(src).toMatchObject({ value: 7, text: 'PG7' });

  const processes = answer({ layouts, newbill: { groups: [list(process(1), process(2))] } });
  vi.mocked(post).mockResolvedValueOnce(replace).mockResolvedValueOnce(processes);
  await choose();
  await vi.waitFor(() => expect(page.billList).toHaveLength(2));
  expect(posted()[2]).toMatchObject({ callctrl: 'replaceWA', callctrldata: 8, __billbackevent: 'callctrl' });
});

test('a question about an entry is asked; who refuses has the choice before again, and keeps what was typed', async () => {
  const page = open(process(1), process(2));
  const picker = page.bill.groups![0]!.fields[0]!;
  const asked = vi.spyOn(ui, 'confirm').mockReset().mockResolvedValue('cancel');
  const choose = (src: Field, choice: Partial<Field>, row = {}) => {
    noteValues(...page.bill.groups![0]!.fields, src);
    Object.assign(src, choice);
    return page.listCallback({ src, ...row });
  };
  vi.mocked(post).mockResolvedValue(ask('继续吗？') as never);
  const returndatacols = 'workassignId=ID';
  await choose(picker, { value: 8, text: 'PG8', autocomplete: { returndatacols } }, { ID: 8 });
  expect(picker).toMatchObject({ value: 7, text: 'PG7' });
  expect([page.WAID, page.orderField!.value]).toEqual([7, 7]);

  const workers = cell(page, 1, 'Cateid');
  noteValues(workers);
  Object.assign(workers, { value: '3,4', text: '王芳,李伟', position: 1 });
  await page.gongxuCallback(workers);
  expect([workers.text, column(page, 'Cateid')[1], cell(page, 1, 'WageShareRole').nshow]).toEqual([
    '',
    '',
    false,
  ]);
  const quantity = cell(page, 1, 'HgNum');
  quantity.value = 6;
  await page.updateData(quantity);
  expect([quantity.value, asked.mock.calls.length]).toEqual([6, 3]);
  expect(post).toHaveBeenCalledTimes(3);

  // The second post of a process is asked about, too; by then, the server had only looked at the choice.
  const again = answer({ scripttext: 'window.wpChooseCallback()' });
  vi.mocked(post).mockResolvedValueOnce(again);
  await choose(cell(page, 1, 'WFPAID'), { value: 13, text: '铣削' });
  await vi.waitFor(() => expect(cell(page, 1, 'WFPAID').value).toBe(12));
  expect(column(page, 'WFPAID')[1]).toBe(12);

  asked.mockResolvedValue('confirm');
  vi.mocked(post)
    .mockClear()
    .mockResolvedValueOnce(ask('继续吗？') as never)
    .mockResolvedValue(answer());
  await choose(picker, { value: 8, text: 'PG8' }, { ID: 8 });
  const [first, { sysbreakscriptitem_s1: consent, ...second }] = posted() as [
    object,
    { [name: string]: unknown },
  ];
  expect([consent, second]).toEqual(['1', first]);
  expect(page.WAID).toBe(8);
});

const saves = () => posted().filter(({ cmdkey }) => cmdkey === 'SysBillSave').length;

test('processes that nobody has seen are not reported', async () => {
  const page = open(process(1));
  const picker = page.bill.groups![0]!.fields[0]!;
  const processes = () => answer({ layouts, newbill: { groups: [list(process(1), process(2))] } });
  const replace = answer({ scripttext: `window.AddConfirm2(8,'PG8',7,'PG7')` });
  const toast = vi.spyOn(ui, 'toast').mockReset();
  const chooseAndSave = async () => {
    void page.listCallback({ src: picker, ID: 8 });
    await page.topBarClick({});
  };
  vi.mocked(post).mockResolvedValueOnce(processes());
  await chooseAndSave();
  expect([saves(), toast.mock.lastCall]).toEqual([0, [' 已变更，请核对后重试']]);

  // The server may ask whether the order is to be replaced at all.
  const answers = ['confirm', 'cancel'] as const;
  let turn = 0;
  const reads = () =>
    new Promise<'confirm' | 'cancel'>((resolve) => void setTimeout(() => resolve(answers[turn++]!)));
  const asked = vi.spyOn(ui, 'confirm').mockReset().mockImplementation(reads);
  vi.mocked(post).mockResolvedValueOnce(replace).mockResolvedValueOnce(processes());
  await chooseAndSave();
  expect([saves(), toast.mock.calls.length]).toEqual([0, 2]);
  vi.mocked(post).mockResolvedValueOnce(replace);
  await chooseAndSave();
  expect([saves(), asked.mock.calls.length]).toEqual([0, 2]);
  await page.topBarClick({});
  expect(saves()).toBe(1);

  // Who has scanned an order knows of it, and cells follow from what was entered.
  app.sendMessage('scancallback');
  vi.mocked(post)
    .mockResolvedValueOnce(processes())
    .mockResolvedValueOnce(answer({ scripttext: update('Wtime', 2) }));
  app.MessagePoll.TryRecSystemMessage();
  void page.updateData(cell(page, 0, 'HgNum'));
  await page.topBarClick({});
  expect(saves()).toBe(2);
});

const bring = (...rows: Cell[][]) =>
  vi.mocked(post).mockImplementation(() => {
    const newbill = { groups: [list(...rows.map((row) => [...row]))] };
    return Promise.resolve(answer({ layouts, scripttext: 'ui.close()', newbill }));
  });

test('an order that is chosen or scanned again leaves what was entered, unless there is other work to report', async () => {
  const page = open();
  const src = page.orderPicker!;
  const choose = (value: number) => page.listCallback({ src: Object.assign(src, { value }) });
  const enter = () => (cell(page, 0, 'HgNum').value = 6);
  const isKept = () => cell(page, 0, 'HgNum').value === 6;
  // How much there is tells a part of an order from the whole.
  const work = () => process(1, { HgNum: 20 });

  bring(work(), process(2));
  await choose(8);
  enter();
  page.remove([page.billList[1]!]);
  // After a scan, the server may be asked for the form once more.
  const scans = ['scanBody', 'scancallback'].map((message) => () => scanned('PG8', message));
  for (const again of [() => choose(8), ...scans, () => choose(8)]) {
    await again();
    expect([isKept(), page.billList.length]).toEqual([true, 1]);
  }
  Object.assign(src, { value: 'PG8', text: 'PG8' });
  noteValues(src);
  await choose(8);
  expect([isKept(), src.value]).toEqual([true, 'PG8']);
  const comesAnew = async (change: () => unknown) => {
    enter();
    await change();
    expect(isKept()).toBe(false);
  };
  await comesAnew(() => choose(9));
  bring(process(1, { HgNum: 5 }));
  await comesAnew(() => scanned('ZZ1'));
  bring(work(), process(2));
  await comesAnew(() => choose(9));
  bring(process(1, { HgNum: 20, IsHasUseTools: 1 }), process(2));
  await comesAnew(() => choose(9));
  await comesAnew(() => replaceOrder(page, 9, false));
  vi.mocked(post).mockResolvedValueOnce(answer());
  await page.topBarClick({});
  await comesAnew(() => choose(9));
  // Its only process was deleted, with all tasks.
  page.remove(page.billList);
  await choose(9);
  expect(page.billList).toHaveLength(2);

  // Without an answer, the same choice is told once more.
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('lost'));
  await choose(7);
  expect(isIncomplete('order')).toBe(true);
  await choose(7);
  expect(isIncomplete('order')).toBe(false);
});

test('the tools of a row go with its process, and the server may send others', async () => {
  const held = '[{"ProductID":1}]';
  const page = open(process(1), process(2, { ToolsJsonResult: held }));
  const tools = () => column(page, 'ToolsJsonResult')[1];
  const choose = (value: number, ...answers: unknown[]) => {
    for (const one of answers) vi.mocked(post).mockResolvedValueOnce(one as never);
    const src = cell(page, 1, 'WFPAID');
    noteValues(src);
    return page.listCallback({ src: Object.assign(src, { value, text: value }), position: 1 });
  };
  const restore = answer({ scripttext: 'window.recoveryWFPAID(1)' });
  await choose(13, restore);
  expect(tools()).toBe(held);
  const sent = '[{"ProductID":2}]';
  await choose(14, answer({ scripttext: [update('ToolsJsonResult', sent), update('WFPAID', 14)].join(';') }));
  expect(tools()).toBe(sent);

  // The server may want the form first, and have a question about that.
  const again = answer({ scripttext: 'window.wpChooseCallback()' });
  vi.spyOn(ui, 'confirm').mockResolvedValue('cancel');
  await choose(15, again, ask('继续吗？'));
  await vi.waitFor(() => expect(cell(page, 1, 'WFPAID').value).toBe(14));
  expect(tools()).toBe(sent);
  vi.mocked(post).mockClear();
  await choose(15, again, answer());
  await vi.waitFor(() => expect(tools()).toBe(''));
  expect(posted().map(({ wplvw }) => wplvw!.includes(sent))).toEqual([true, false]);
  await choose(16, answer({ scripttext: update('WFPAID', 16) }));
  expect([tools(), cell(page, 1, 'BtnAppointTools').remark]).toEqual(['', '']);
});

test('the server is told of a quantity that its lines make up, as of one that is typed', async () => {
  const page = open(process(1), process(2));
  await page.editdetail(cell(page, 1, 'HgNum'), 1);
  vi.mocked(post).mockClear();
  app.sendMessage('wadetialpagesaved', '6.00_0');
  app.MessagePoll.TryRecSystemMessage();
  await settled(1);
  expect(posted()).toMatchObject([{ __callname: 'quantity', __rowindex: 1, callctrl: 'replaceWA' }]);
  expect(column(page, 'HgNum')).toEqual(['', '6.00']);

  // An input goes with its rows: what it tells last isn't about those of another order.
  const typed = cell(page, 1, 'HgNum');
  bring(process(3), process(4));
  await scanned('PG8');
  await page.updateData(typed);
  expect([column(page, 'HgNum'), vi.mocked(post).mock.calls.length]).toEqual([['', ''], 2]);
});

test('an order that is scanned at last makes up for the codes before, and for what was missing', async () => {
  const page = open();
  const [picker] = page.bill.groups![0]!.fields;
  Object.assign(picker!, { value: '', text: '', hint: '派工/返工单不可为空' });
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('lost'));
  scan('PG8');
  await vi.waitFor(() => expect(document.body.textContent).toContain('扫描失败 PG8'));

  const layouts = [
    { fields: [{ dbname: 'workassignTitle', nshow: true, newattributes: [{ n: 'value', v: 'PG8' }] }] },
  ];
  vi.mocked(post).mockResolvedValueOnce(answer({ layouts, scripttext: 'ui.close()' }));
  scan('PG8');
  await vi.waitFor(() => expect(document.body.textContent).not.toContain('扫描失败'));
  expect(picker).toMatchObject({ value: 'PG8', hint: '' });
  expect(await completeForm()).toBe(true);
});

test('an entry is told at once; its answer finds the row where that stands now, and leaves newer entries', async () => {
  const page = open(process(1), process(2, { HgNum: 5 }));
  let reply!: (answer: unknown) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((resolve) => (reply = resolve)));
  const quantity = cell(page, 1, 'HgNum');
  quantity.value = 6;
  const told = page.updateData(quantity);
  await settled(1);
  expect(posted()[0]).toMatchObject({
    __callname: 'quantity',
    __rowindex: 1,
    __cellindex: names.indexOf('HgNum'),
    workassignId: 7,
    callctrl: 'replaceWA',
    callctrldata: 7,
  });
  expect(posted()[0].__currrowdata).toContain('"6"');

  page.additem({ position: 0 });
  quantity.value = 8;
  reply(answer({ scripttext: [update('HgNum', 4), update('ExecDate', '2024-01-02')].join(';') }));
  await told;
  expect(cards(page, 'ExecDate').map(([text]) => text)).toEqual(['', '', '2024-01-02']);
  expect(quantity.value).toBe(8);

  // Times have a command of their own, workers may share the wage, and other fields concern no one.
  page.sumvUpdate(cell(page, 0, 'ExecDate'));
  page.sumvUpdate(quantity);
  const workers = Object.assign(cell(page, 0, 'Cateid'), { value: '3,4', position: 0 });
  await page.gongxuCallback(workers);
  expect(posted().slice(1)).toMatchObject([
    { __callname: '', callctrl: 'none', callctrldata: '' },
    { __callname: 'workers', callctrl: 'replaceWA' },
  ]);
  expect(cell(page, 0, 'WageShareRole').visible).toBe(true);
});

test('processes and tasks are added and deleted; the others are counted anew', async () => {
  const lathe = `__json:{"fieldvalue":11,"links":[{"title":"车削"}]}`;
  const page = open(process(1, { WFPAID: lathe, TaskID: 5, IsMxShow: 1 }), process(2), process(3));
  vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  // Fields keep a choice as their default, too.
  Object.assign(cell(page, 0, 'Cateid'), { value: '3,4', text: '王芳,李伟', defvalue: '3,4' });
  Object.assign(cell(page, 0, 'WageShareRole'), { value: 3, text: '按工作时长', remark: '设置' });
  page.additem({ position: 0 });
  expect(cell(page, 1, 'taskCol').text).toBe('任务2');
  expect(cell(page, 1, 'Cateid')).toMatchObject({ value: '3,4', text: '王芳,李伟' });
  expect([column(page, 'TaskID')[1], cell(page, 1, 'HgNum').display]).toEqual([-2, undefined]);
  await page.editdetail(cell(page, 1, 'HgNum'), 1);
  expect(posted().pop()!.url).toMatch(/WFPAID=11&TaskID=-2&.*procedure=车削/);
  vi.mocked(post).mockClear();
  page.add();
  expect(cards(page, 'ctrlCol').pop()).toEqual(['工序4', true]);
  expect(cell(page, 4, 'WFPAID')).toMatchObject({ value: '', display: undefined });
  expect(cell(page, 4, 'Cateid')).toMatchObject({ value: '', defvalue: 'server' });
  expect(cell(page, 4, 'WageShareRole')).toMatchObject({ value: '', remark: '' });
  expect(cell(page, 4, 'BtnAppointTools').autocomplete!.keyevent!.callback).toContain('WFPAID=@{WFPAID}');

  // The first task leaves: the second one shows the process.
  await page.deleteitem({ ...cell(page, 0, 'taskCol'), value: '任务1', position: 0 });
  expect(cards(page, 'ctrlCol')[0]).toEqual(['工序1', true]);
  expect(post).not.toHaveBeenCalled();

  await page.deleteitem({ ...cell(page, 1, 'ctrlCol'), position: 1 });
  expect(column(page, 'ctrlCol')).toEqual(['工序1', '工序2', '工序3']);
  expect([column(page, 'place')[1], column(page, 'number')[1]]).toEqual([1, 2]);
  await settled(1);
  expect(posted()[0]).toMatchObject({ callctrl: 'CtrlDeleteRow', callctrldata: '工序2' });

  const empty = open();
  empty.add();
  expect(cards(empty, 'ctrlCol')).toEqual([['工序1', true]]);
  expect(cell(empty, 0, 'BtnAppointTools')).toMatchObject({ remark: '', display: 'readonly' });
});

test('the server and other pages change rows', () => {
  const page = open(process(1), process(2));
  const { commands } = orderScript() as { commands: Record<string, (...args: unknown[]) => void> };
  const changes = {
    ctrlCol: '工序9',
    Cateid: '__json:{"fieldvalue":5,"links":[{"title":"王芳"}]}',
    taskCol: '<span>任务1</span>',
    WFPAID: 11,
  };
  for (const [name, value] of Object.entries(changes)) runScript(update(name, value));
  expect(column(page, 'Cateid')[1]).toBe(5);
  expect(cell(page, 1, 'Cateid').text).toBe('王芳');
  expect([column(page, 'taskCol')[1], cell(page, 1, 'taskCol').value]).toEqual([
    '<span>任务1</span>',
    '任务1',
  ]);
  expect(cards(page, 'ctrlCol')[1]).toEqual(['工序1', false]);
  expect(column(page, 'ctrlCol')).toEqual(['工序1', '工序1']);

  commands['Bill.ListViewAddRows']!('wplvw', { headers: [], rows: [process(3), process(4)] });
  expect([page.billRows.length, page.billList.length]).toEqual([4, 3]);
  expect(cards(page, 'ctrlCol')[2]![0]).toBe('工序3');
  runScript(`Bill.ListViewAddRows("wplvw",{"headers":null,"rows":null});${update('taskCol', '任务2')}`);
  expect(cell(page, 1, 'taskCol').value).toBe('任务2');
  const tasks = page.lvw!.headers.find(({ dbname }) => dbname === 'taskCol') as { showindex?: number };
  expect(page.billList[1]![tasks.showindex!]).toBe(cell(page, 1, 'taskCol'));

  page.oldWfpaid = { val: 11, text: '车削' };
  cell(page, 0, 'WFPAID').value = 99;
  commands.recoveryWFPAID!(0);
  expect(cell(page, 0, 'WFPAID')).toMatchObject({ value: 11, text: '车削' });

  page.jumpindex = 1;
  app.sendMessage('updatewagesharerolecallback', 2);
  app.sendMessage('utensilsManager', { oldData: [{ ProductID: 1 }], encodeData: 'W10=', UsedNum: 0 });
  app.MessagePoll.TryRecSystemMessage();
  expect(cell(page, 1, 'WageShareRole')).toMatchObject({ value: 2, text: '按能力系数', remark: '调整' });
  expect(column(page, 'ToolsJsonResult')[1]).toBe('[{"ProductID":1}]');
  const { remark, autocomplete } = cell(page, 1, 'BtnAppointTools');
  expect([remark, autocomplete!.barevent!.callback]).toEqual(['未指定', 'tools?p=12&ToolsJsonResult=W10=']);
  expect(cell(page, 0, 'WageShareRole').value).toBe('');
});

const copy = <Copied>(record: Copied): Copied => JSON.parse(JSON.stringify(record));

test.each<[string, (page: OrderReport) => void]>([
  ['cards', (page) => (page.billList = copy(page.billList))],
  ['rows', (page) => (page.billRows = copy(page.billRows))],
  ['the list', (page) => (page.lvw = copy(page.lvw))],
  ['the form', (page) => (page.bill = copy(page.bill))],
  ['cards made from a list', (page) => page.dealPageData(copy(page.lvw!))],
])('what a script has copied still belongs together: %s', async (_name, change) => {
  const page = open(process(1), process(2), process(3));
  page.remove([page.billList[0]!]);
  change(page);
  cell(page, 1, 'HgNum').value = 6;
  await page.updateData(cell(page, 1, 'HgNum'));
  expect(posted()[0]).toMatchObject({ __rowindex: 1 });
  runScript(update('tools', '已指定'));
  page.dealNewData(page.lvw!, 1);
  expect(cell(page, 1, 'BtnAppointTools').remark).toBe('已指定');
  page.remove([page.billList[0]!]);
  await page.topBarClick({});
  expect([column(page, 'HgNum'), page.billList.length]).toEqual([[6], 1]);
});

test('rows without a process are no tasks of one another', () => {
  const page = open(process(1, { WFPAID: '' }), process(2));
  runScript(update('WFPAID', ''));
  expect(cards(page, 'WFPAID')[1]).toEqual(['', true]);
});

test('a report is saved with its tasks by name; what the server asks first is answered, or comes later', async () => {
  const page = open(process(1, { taskCol: '任务2' }));
  page.add();
  const dialog = { creatDialog: vi.fn() };
  page.$refs.dialog = dialog;
  window.confirmDialog = (text, tool) => page.confirmDialog(text, tool);
  const save = async (reply: unknown) => {
    vi.mocked(post).mockResolvedValueOnce(reply as never);
    await page.topBarClick({ dbname: 'save' });
  };
  await save(ask('先核验？'));
  expect(dialog.creatDialog).toHaveBeenLastCalledWith(expect.objectContaining({ sureButtontxt: '去核验' }));
  page.cancelDelete();
  await save(ask('现在上料？'));
  expect(dialog.creatDialog).toHaveBeenLastCalledWith(expect.objectContaining({ sureButtontxt: '确定' }));
  vi.spyOn(ui, 'close').mockImplementation(() => {});
  const scripttext = 'ui.close();app.OpenUrl("MobileMaterialUseEdit.ashx?ord=1")';
  app.OpenUrl = vi.fn();
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext }));
  page.cancelDelete();
  await settled(3);
  await vi.waitFor(() => expect(app.OpenUrl).toHaveBeenCalled());
  expect(ui.close).not.toHaveBeenCalled();
  const saves = posted();
  expect(saves.map((one) => one.sysbreakscriptitem_s1)).toEqual([undefined, undefined, '0']);
  expect(saves[2]).toMatchObject({ cmdkey: 'SysBillSave', callctrl: 'CtrlDeleteRow' });
  for (const { wplvw } of saves) expect(wplvw.match(/工序1，任务2|工序2，任务0/g)).toHaveLength(2);
  expect(column(page, 'ctrlCol')).toEqual(['工序1', '工序2']);
});
