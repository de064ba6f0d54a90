import { AxiosError } from 'axios';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { completeChange } from '@/document/form-changes';
import type { BillRecord, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import {
  answerWith,
  type FakeBill,
  field,
  lastCommand,
  openFakeBill,
  posted,
  question,
  scriptAnswer,
} from './fake-bill';
import { TopBar, type TopBarRecord } from './top-bar';
import type { Tool } from './tools';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const save: Tool = { dbname: 'bill.dosave', cmdkey: 'bill.dosave', title: '保存' };

let page: FakeBill;
let bar: TopBar;
const ask = vi.fn();
const emit = vi.fn();
const lose = () => Promise.reject(new AxiosError());
const defined: string[] = [];

/** Defines what a private script would, for one test. */
function define(script: Partial<Window>): void {
  defined.push(...Object.keys(script));
  Object.assign(window, script);
}

const bill = (caption: string, more: BillRecord = {}): BillRecord => ({
  caption,
  ord: 7,
  groups: [{ visible: true, fields: [field('a', 'x')] }],
  ...more,
});

function openBar(caption = '采购添加', record: TopBarRecord = {}, root?: PageRoot): void {
  page = openFakeBill(bill(caption), root);
  bar = new TopBar({ topbar: { tools: [save], ...record } }, emit);
  bar.dialog = bar.secondary = { creatDialog: ask };
  bar.prepareTools();
}

/** Prepares a tool as the bar does, and taps it. */
async function tap(tool: Tool, answer?: PageDocument | string): Promise<void> {
  posted.mockResolvedValueOnce(answer);
  bar['props'].topbar!.tools = [tool];
  bar.prepareTools();
  await bar.btnClick(tool);
}

let now = Date.now();

beforeEach(() => {
  // Long after the last test, whose page may have been closing.
  vi.useFakeTimers({ now: (now += 100_000) });
  for (const mock of [posted, ask, emit]) mock.mockReset();
  openBar();
});
afterEach(() => {
  vi.useRealTimers();
  for (const name of defined.splice(0)) delete (window as unknown as Record<string, unknown>)[name];
});

describe('a tap on a tool', () => {
  it('belongs to the private script, or to the page, where these handle it', async () => {
    const scripted = vi.fn();
    // Taken once, as a script may choose.
    define({ doSaveCommit: () => (scripted(), (window.doSaveCommit = undefined)) });
    await tap(save);
    define({ isEditModelIng: true });
    await tap(save);
    delete window.isEditModelIng;
    expect(scripted.mock.calls).toEqual([[]]);

    define({ listTopbarBtnSave: scripted });
    openBar('审批', { privateBtnEvent: true });
    await tap({ dbname: 'documentApproval' });
    delete window.listTopbarBtnSave;
    openBar();
    await tap({ dbname: 'scan', cmdkey: 'bill.doscan' });
    await tap({ dbname: 'delete', cmdkey: 'bill.dodelete' });
    expect(emit.mock.calls.map(([event, { dbname }]) => [event, dbname])).toEqual([
      ['btnclick', 'documentApproval'],
      ['btnclick', 'scan'],
      ['btnclick', 'delete'],
    ]);
    expect(posted).not.toHaveBeenCalled();
  });

  it('finishes a detail on its own page, once the form is right', async () => {
    const productfinish = vi.fn();
    const check = vi.fn().mockReturnValue(false);
    define({ productfinish });
    for (const [title, isRight] of [
      ['编辑明细', false],
      ['编辑明细', true],
      ['采购详情', true],
    ] as const) {
      openBar(title);
      window.commitBillVeriffields = check.mockReturnValue(isRight);
      await tap(save);
    }
    expect(productfinish).toHaveBeenCalledTimes(1);
    expect(posted).toHaveBeenCalledTimes(1);
  });

  it.each<[way: string, tool: Tool, script: (hand: () => void) => Partial<Window>]>([
    ['a function', save, (hand) => ({ productfinish: hand })],
    [
      'a call',
      { cmdkey: 'bill.SaveMobileListItemEditPage()' },
      (SaveMobileListItemEditPage) => {
        Bill.SaveMobileListItemEditPage = () => {};
        return { bill: { SaveMobileListItemEditPage } };
      },
    ],
  ])('hands a detail back by %s, as the server has completed it', async (_, tool, script) => {
    openBar('编辑明细');
    window.commitBillVeriffields = () => true;
    const number = field('num1', 1);
    const handed: unknown[] = [];
    define(script(() => void handed.push(number.value)));
    const complete = vi.fn(async () => void (number.value = 5));
    void completeChange('unit', complete.mockImplementationOnce(lose).mockImplementationOnce(lose));
    await tap(tool);
    await vi.runAllTimersAsync();
    expect(handed).toEqual([]);
    await tap(tool);
    await vi.runAllTimersAsync();
    // With nothing on its way, it goes back during the tap.
    void tap(tool);
    expect(handed).toEqual([5, 5]);
  });

  it('opens printing and tracking on pages of their own', async () => {
    const create = vi.spyOn(window.host!.webview, 'create').mockReturnValue({} as never);
    await tap({ title: '远程打印', cmdkey: 'sort=5' });
    openBar();
    windowDocument()!.header.version = '';
    const other = vi.spyOn(window.host!.webview, 'create').mockReturnValue({} as never);
    await tap({ action: '_board', url: '../produce/pg-home?contractid=15&hasmodule=1' });
    const [printing] = create.mock.calls;
    expect(printing).toMatchObject([
      '../view/subpage/pg-remote-print.html',
      expect.stringMatching(/^sub_\d+$/),
      { zindex: 1111 },
      { url: 'sort=5', title: '远程打印', shareTitle: '采购添加' },
    ]);
    expect(other.mock.calls[0]![3]).toEqual({ data: { contractid: '15' } });
  });

  it('asks before it deletes, and where the server wants it to', async () => {
    const remove = { dbname: 'App_OnDelete', title: '删除', ico: 'delete', cmdkey: '_url', url: '?delete=1' };
    await tap(remove);
    expect(ask).toHaveBeenLastCalledWith(expect.objectContaining({ title: '您确定要删除该信息吗?' }));
    bar.cancel();
    await bar.sure();
    expect(posted).not.toHaveBeenCalled();
    await tap(remove);
    await bar.sure();
    expect(lastCommand()).toMatchObject({
      url: 'http://erp/sysn/view/order.ashx?delete=1',
      cmdkey: undefined,
    });

    openBar('详情', {}, { topbar: { topbarTitle: '入库包装详情' } });
    await tap(remove);
    expect(ask.mock.lastCall![0].title).toContain('关联子级包装');
    await tap({ ...save, remark: '确认保存？' });
    expect(ask.mock.lastCall![0].title).toBe('确认保存？');
  });

  it('scans a card for the form that another tool opens', async () => {
    const scan = { title: '扫名片', cmdkey: '__sys_doscan(0,1)' };
    const add = { title: '添加', cmdkey: '_url', url: 'add.ashx' };
    openBar('客户', { tools: [add, scan] });
    bar.prepareTools();
    bar.GetDataByCard = (take) => take("{name: ['王芳']}");
    posted.mockImplementation(async () => {
      expect(window.ScanObject?.result).toEqual({ name: ['王芳'] });
      return undefined;
    });
    await bar.btnClick(scan);
    expect(lastCommand().url).toBe('http://erp/sysn/view/add.ashx');
    await vi.runAllTimersAsync();
    expect(window.ScanObject).toBeNull();
    page.effects();
    for (const nothing of ['err:1', '{}', '', null]) {
      bar.GetDataByCard = (take) => take(nothing as string);
      await bar.btnClick(scan);
    }
    expect(page.effects()).toEqual(Array(4).fill(expect.stringContaining('toast 该名片无法识别')));
    expect(posted).toHaveBeenCalledTimes(1);
  });
});

const approval = (command: string) =>
  `http://erp/sysn/view/order.ashx?__sys_msgid=sdk_sys_ApproveCallBack&__cmdtag=${command}&ord=7`;
const own = 'http://erp/sysn/view/order.ashx';
const values = { a: 'x' };

describe('what a tool posts', () => {
  it.each<[caption: string, tool: Tool, request: Partial<ReturnType<typeof lastCommand>>]>([
    ['采购添加', save, { url: own, cmdkey: 'SysBillSave', values }],
    [
      '采购添加',
      { cmdkey: 'OnTempSave', url: '?ord=7' },
      { url: `${own}?ord=7`, cmdkey: 'OnTempSave', values },
    ],
    ['采购添加', { cmdkey: '_url', url: 'x.ashx' }, { url: 'http://erp/sysn/view/x.ashx', values }],
    ['采购添加', { cmdkey: "app.OpenUrl('x.ashx?a=1,2', 3)" }, { url: 'http://erp/sysn/view/x.ashx?a=1,2' }],
    ['采购添加', { dbname: 'Stop', cmdkey: 'bill.callback' }, { cmdkey: 'SysBillCallBack', cmdtxt: 'Stop' }],
    [
      '采购添加',
      { cmdkey: 'bill.dosave.next' },
      { cmdkey: 'SysBillSave', values: { ...values, bill_dosave_next: 'bill.dosave.next' } },
    ],
    ['采购详情', save, { values: {} }],
    ['采购详情', { dbname: 'btnUpdate' }, { values }],
    ['质检单详情', save, { values }],
    ['采购详情', { dbname: 'bill.approve' }, { url: approval('__cmd_approve'), values: {} }],
    ['工程项目详情', { dbname: 'bill.approve' }, { url: own }],
    ['采购详情', { dbname: 'bill.updateapprove' }, { url: approval('__cmd_updateapprove') }],
    ['采购详情', { dbname: 'bill.updateapprove', url: '?billtype=1' }, { url: `${own}?billtype=1` }],
    ['供应商详情', { dbname: 'Share' }, { cmdkey: 'SysBillCallBack', cmdtxt: 'Share', values }],
  ])('%s: %o', async (caption, tool, request) => {
    openBar(caption);
    await tap({ ...tool });
    expect(lastCommand()).toMatchObject(request);
    if (request.values) expect(lastCommand().values).toEqual(request.values);
  });

  it('is the same for the equipment server, but for its own command keys', async () => {
    openBar('报修', {}, { qvml: { header: { ismes: true }, body: {} } });
    await tap({ cmdkey: 'mes.finish' });
    expect(lastCommand().cmdkey).toBe('mes.finish');
  });

  it('is nothing while the form is wrong, or another command is on its way', async () => {
    window.commitBillVeriffields = () => false;
    window.doSaveNext = 'bill.dosave.next';
    await tap(save);
    expect(posted).not.toHaveBeenCalled();
    posted.mockReset();
    window.commitBillVeriffields = () => true;

    let answer!: (answer: PageDocument) => void;
    posted.mockReturnValue(new Promise((resolve) => (answer = resolve)));
    const slow = bar.btnClick(save);
    await vi.advanceTimersByTimeAsync(30_000);
    await bar.btnClick(save);
    expect(posted).toHaveBeenCalledTimes(1);
    expect(lastCommand().values).toEqual(values);

    // The page is about to close now.
    answer(scriptAnswer('ui.close()'));
    await slow;
    await bar.btnClick(save);
    expect(posted).toHaveBeenCalledTimes(1);
  });

  it('waits for lines on their way, without which the form would be wrong, also when the user goes back', async () => {
    const close = vi.spyOn(window.host!.webview.currentWebview()!, 'close').mockReturnValue();
    let hasLines = false;
    window.commitBillVeriffields = () => hasLines;
    void completeChange('lines', async () => {
      await new Promise((come) => setTimeout(come, 1000));
      hasLines = true;
    });
    const saved = tap(save);
    bar.back();
    await vi.advanceTimersByTimeAsync(1000);
    await saved;
    expect(posted).toHaveBeenCalledTimes(1);
    expect(close).not.toHaveBeenCalled();
  });
});

const layer = (uitype: string) => ({
  groups: [{ fields: [field('approver', '', { uitype, title: '审批人' }), field('tip', '预付超额')] }],
  commandbuttons: [save],
});
const layers = (...list: ReturnType<typeof layer>[]) =>
  answerWith({ callback: { newbill: { layers: list } } });

describe('an answer', () => {
  it.each<[what: string, answer: PageDocument | string | undefined, effects: string[]]>([
    ['nothing', undefined, []],
    ['a page', answerWith({ model: 'bill', bill: {} }), ['message saved', 'page']],
    ['a script', scriptAnswer('ui.toast("好")'), ['message saved', 'message onRefreshMessage', 'toast 好']],
    ['a script with a question', scriptAnswer('window.QuestionExec(1)'), ['message saved']],
    [
      'a refresh of the details',
      scriptAnswer("app.RefreshPage('detailList');ui.close()"),
      ['refresh detailList', 'close', 'message bingfa_refres_detailList'],
    ],
    ['a refresh in place of a page', answerWith({}, { scripttext: 'app.RefreshPage()' }), ['refresh']],
    [
      'material that is missing',
      scriptAnswer('ui.toast("MaterialUseLayer")'),
      ['message saved', 'message onRefreshMessage', 'pop-up MaterialUseLayer'],
    ],
    [
      'a last message',
      answerWith({ message: { text: '暂存成功', target: 'close' } }),
      [
        'message saved',
        'success 暂存成功',
        'page',
        'message onRefreshMessage',
        'message SysRefreshOpenerPage',
        'refresh',
        'close',
      ],
    ],
    ['a message', answerWith({ message: { text: '处理完成' } }), ['message saved', 'success 处理完成']],
    [
      'a page beside a message that says nothing',
      answerWith({ model: 'bill', bill: {}, message: { text: null as never } }),
      ['message saved', 'page'],
    ],
    [
      'a link to a contract',
      answerWith({ message: { text: '加入合同成功' } }),
      ['message saved', 'success 加入合同成功', 'close'],
    ],
    ['a sheet without layers', layers(), ['message saved', 'page']],
    [
      'the page for approvers',
      answerWith({ bill: { uitype: 'bill.custom.setapprove' } }),
      ['message saved', 'page', 'close'],
    ],
  ])('%s', async (_, answer, effects) => {
    windowDocument()!.editCbName = 'saved';
    await tap(save, answer);
    await vi.runAllTimersAsync();
    expect(page.effects()).toEqual(effects);
  });

  it('asks for approvers', async () => {
    await tap(save, layers(layer('selectbox')));
    const { layerData, newApproversDatas, showSpLayer } = window.newApp!;
    const [url, params] = posted.mock.lastCall!;
    expect(showSpLayer).toBe(true);
    expect(newApproversDatas).toHaveLength(2);
    expect(layerData).toMatchObject({
      dbname: 'approver',
      isRadio: true,
      commandbuttons: [save],
      url,
      params,
    });
    await tap(save, layers(layer('hiddenbox')));
    expect(window.newApp!.layerData).toMatchObject({ model: 'tips-confirm', title: '预付超额', url, params });
  });

  it('asks for a few fields, which the next command takes along', async () => {
    const panel = {
      caption: '客户删除',
      groups: [{ fields: [field('contacts', 1)] }],
      tools: [{ caption: '取消' }, { caption: '确定', url: 'delete.ashx', cmdkey: 'bill.dosave' }],
    };
    openBar('供应商详情');
    await tap(save, answerWith({ model: 'panel', panel }));
    expect(ask).toHaveBeenLastCalledWith(panel);
    await bar.secondaryConfirm(panel.tools[1]);
    expect(lastCommand()).toMatchObject({ cmdkey: 'SysBillSave', values: { contacts: '1' } });
    expect(lastCommand().url).toContain('delete.ashx');
    await tap(save, answerWith({ model: 'panel', panel: { caption: '审批' } }));
    expect(lastCommand().values).toEqual(values);
    expect(emit).toHaveBeenCalledWith('panelcallback', expect.anything(), own);
  });

  it('sends the user on to the page where approvers are set', async () => {
    await tap(save, answerWith({ message: { text: '该客户需要审核！', url: 'approve.ashx' } }));
    expect(posted.mock.calls.map(([url]) => url)).toContain('http://erp/sysn/view/approve.ashx');
  });
});

describe('a question of the server', () => {
  it('is asked whole, and agreeing posts the same command with the sign', async () => {
    await tap(save, question('总额超出预算; 是否(1)?继续'));
    expect(ask.mock.lastCall![0]).toMatchObject({
      title: '总额超出预算; 是否(1)?继续',
      sureButtontxt: '确定',
    });
    posted.mockResolvedValue(undefined);
    await bar.sure();
    expect(lastCommand()).toEqual({
      url: own,
      cmdkey: 'SysBillSave',
      values: { ...values, sysbreakscriptitem_a1b2: '1', a1b2: '1' },
    });
  });

  it('is agreed to with the form as it is then, and with what the first command carried', async () => {
    const sheet = { groups: [{ fields: [field('contacts', 1)] }], tools: [{ caption: '取消' }, save] };
    window.doSaveNext = 'bill.dosave.next';
    bar.askForFields(sheet);
    posted.mockResolvedValueOnce(question('继续?', 'first') as never);
    await bar.secondaryConfirm(save);
    windowDocument()!.body.bill!.groups![0]!.fields![0]!.value = 'y';
    posted.mockResolvedValueOnce(question('真的?', 'second') as never);
    await bar.sure();
    await bar.sure();
    const carried = { a: 'y', contacts: '1', bill_dosave_next: 'bill.dosave.next' };
    expect(lastCommand().values).toEqual({ ...carried, sysbreakscriptitem_second: '1', second: '1' });

    await tap(save, question('继续?'));
    posted.mockReset();
    window.commitBillVeriffields = () => false;
    await bar.sure();
    expect(posted).not.toHaveBeenCalled();
  });

  it.each([
    ['a cancel', () => bar.cancel()],
    ['its answer', () => bar.sure()],
    ['a failure', () => (posted.mockRejectedValue('连接超时'), bar.sure())],
  ])('ends with %s', async (_, end) => {
    await tap(save, question('继续?'));
    posted.mockResolvedValue(undefined);
    await end();
    await tap(save);
    expect(lastCommand().values).toEqual(values);
  });

  it('takes its sign from the message that an urgent order answers', async () => {
    openBar('派工', {}, { consentText: '去核验' });
    const message = { text: '完成', data: 'Urgent=1|Top=1', script: question('设为加急?') };
    await tap(save, answerWith({ message }));
    expect(ask.mock.lastCall![0]).toMatchObject({ title: '设为加急?', sureButtontxt: '去核验' });
    await bar.sure();
    expect(lastCommand().values).toEqual({ ...values, sysbreakscriptitem_Top: '1', Top: '1' });
  });
});

it('goes back, unless the script or the page asks first', () => {
  const close = vi.spyOn(window.host!.webview.currentWebview()!, 'close').mockReturnValue();
  bar.back();
  expect(close).toHaveBeenCalledTimes(1);
  openBar('x', { needConfirm: true });
  bar.back();
  expect(emit).toHaveBeenLastCalledWith('back');
  define({ bxBackData: vi.fn() });
  bar.back();
  expect(window.bxBackData).toHaveBeenCalled();
  expect(emit).toHaveBeenCalledTimes(1);
});
