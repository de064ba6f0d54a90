import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { completeForm, isIncomplete } from '@/document/form-changes';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { runCommand } from '@/frame/commands';
import { runsScript } from '@/frame/reply-steps';
import { TopBar } from '@/frame/top-bar';
import { allRequests } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { orderForm } from './order-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/store/caigou/';
const lines = (...rows: Cell[][]) => detailGroup({ title: { cansave: 1 }, num1: { cansave: 1 } }, rows);
const answer = (callback: PageDocument['body']['callback']): PageDocument => ({
  header: {},
  body: { callback },
});
const shown = (page: EditorPage) =>
  page.detailList.map(({ infos: { pName, pNum } }) => `${pName.value} ${pNum.value}`);

const notice = () => document.querySelector('[role=alert]');

let page: EditorPage;
/** What the pages posted: page, command and the values asked for. */
let posted: (...names: string[]) => unknown[][];
/** Answers the oldest open request. */
let reply: (document?: PageDocument) => Promise<void>;

afterEach(() => void vi.useRealTimers());

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  vi.unstubAllGlobals();
  const open: { resolve(document?: PageDocument): void; reject(failure: Error): void }[] = [];
  vi.mocked(post)
    .mockReset()
    .mockImplementation(() => new Promise((resolve, reject) => open.push({ resolve, reject } as never)));
  reply = async (document) => {
    await vi.waitFor(() => expect(open).not.toEqual([]));
    const request = open.shift()!;
    if (document) request.resolve(document);
    else request.reject(new Error('no network'));
    await new Promise((done) => void setTimeout(done));
  };
  posted = (...names) =>
    allRequests().map(({ url, cmdkey, values }) => [
      url.replace(folder, ''),
      cmdkey,
      ...names.map((name) => values[name]),
    ]);

  const base = {
    title: '基本信息',
    fields: [
      { dbname: 'company', value: 'A&B', text: '甲乙公司' },
      { dbname: 'invoiceType', value: '' },
      { dbname: 'childrefreshEventbox', value: 'x' },
    ],
  };
  page = openEditor(
    { caption: '采购添加', groups: [base, lines(['螺栓', 1])] },
    {
      url: `${folder}caigoubill.ashx?ord=7`,
      header: { virpath: '../../../../../' },
      script: () => editorScript(orderForm()),
    },
  );
});

test.each(['page', 'script'])('while the %s is against it, no button saves the order', async (who) => {
  let problem: string | undefined = '供应商已停用';
  const saveProblem = () => problem;
  const toast = vi.spyOn(ui, 'toast');
  if (who === 'page') Object.assign(page, { saveProblem });
  else editorScript({ hooks: { saveProblem } });

  const tool = { dbname: 'bill.dosave', cmdkey: 'bill.dosave' };
  const bar = new TopBar(page, () => {});
  document.body.innerHTML = '<div id="top-btns"><a taction="bill.dosave"></a></div>';
  document.querySelector('a')!.addEventListener('click', () => void bar.btnClick(tool));
  const buttons = [
    () => bar.btnClick(tool),
    () => page.cfmBtnEvent(),
    () => window.btmToolsBtnEvent(page.bottomTools.btns[0]!),
  ];
  vi.mocked(post).mockResolvedValue(answer({}));
  async function saves() {
    for (const tap of buttons) {
      void tap();
      await new Promise((done) => void setTimeout(done));
    }
    return posted().map(([, command]) => command);
  }
  expect(await saves()).toEqual([]);
  expect(toast.mock.calls).toEqual([[problem], [problem], [problem]]);
  problem = undefined;
  expect(await saves()).toEqual(['SysBillSave', 'SysBillSave', 'SysBillSave']);
});

test('codes of the terminal are posted one after the other; a failed one is named and holds up no other', async () => {
  window.getResult('');
  // What the server got before it asked for approvers lacks the code.
  page.showSpLayer = true;
  window.getResult('0');
  page.showSpLayer = false;
  await nextTick();
  expect(notice()?.textContent).toContain('扫描失败 0');
  window.getResult('1');
  window.getResult('2');
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  await reply();
  // The lines tell that it doesn't count.
  await reply(answer({ newbill: { groups: [lines(['螺栓', 1])] } }));
  expect(notice()?.textContent).toContain('扫描失败 0、1');
  const scan = ['CaiGouBillScan.ashx?fromtype=caigoubill', 'sys.global.pagescanfcallback'];
  const codes = posted('__currcodetext', 'company', 'invoiceType').filter(([, key]) => key === scan[1]);
  expect(codes).toEqual([
    [...scan, '1', '0', '0'],
    [...scan, '2', '0', '0'],
  ]);

  // The answer has the form fetch its lines.
  await reply(answer({ scripttext: 'var __js_v_vr1={};window.AddScanfItem(__js_v_vr1,__js_v_vr1)' }));
  const refresh = ['caigoubill.ashx?ord=7', 'SYSBillFieldCallBack'];
  expect(posted('__billbackevent', 'childrefreshEventbox')[3]).toEqual([...refresh, undefined, 'x']);
  await reply(answer({ newbill: { groups: [lines(['螺栓', 1], ['螺母', 1])] } }));
  expect(shown(page)).toEqual(['螺栓 1.00', '螺母 1.00']);
  // A tap right after it goes through.
  for (const [, , options] of vi.mocked(post).mock.calls) expect(options?.unguarded).toBe(true);
});

async function refuse(code: string, logsOut: boolean): Promise<void> {
  vi.mocked(post).mockImplementationOnce(async () => {
    if (logsOut) app.loginOut('');
    throw '没有找到产品';
  });
  window.getResult(code);
  await vi.waitFor(() => expect(notice()?.textContent).toContain(code));
}

test('a code that the server refuses holds back no save, unless the user had to log in', async () => {
  await refuse('1', false);
  await refuse('1', false);
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  await vi.waitFor(() => expect(notice()?.querySelector('strong')?.textContent).toBe('1'));
  expect([await completeForm(), isIncomplete()]).toEqual([true, false]);
  await refuse('2', true);
  expect(await completeForm()).toBe(false);
  expect(document.querySelector('.toast-box')?.textContent).toBe('扫描失败 2');
  document.querySelector<HTMLElement>('.missed-codes > button')!.click();
  expect(await completeForm()).toBe(true);
});

/** As the overlay does after each code. */
function refresh(): void {
  app.sendMessage('contractbillscan');
  app.MessagePoll.TryRecSystemMessage();
}

test('lines keep what was entered since the server was asked for them', async () => {
  const bring = (...rows: Cell[][]) => {
    const columns = { id: {}, title: { cansave: 1 }, num1: { cansave: 1 } } as const;
    return reply(answer({ newbill: { groups: [detailGroup(columns, rows)] } }));
  };
  refresh();
  await bring([1, '螺栓', 20], [2, '螺母', 20], [3, '垫圈', 20], [4, '销', 20]);

  // The server counts a bolt and a nut more and takes a line away, while the user types the bolts and deletes the pins.
  window.getResult('1');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  const { pNum } = page.detailList[0]!.infos;
  pNum.value = '55';
  page.sumvUpdate(pNum, 0);
  page.details.remove([page.detailList[3]!]);
  await reply(answer({ scripttext: 'window.AddScanfItem({},{})' }));
  await bring([1, '螺栓', 21], [2, '螺母', 21], [4, '销', 20], [5, '键', 1]);
  expect(shown(page)).toEqual(['螺栓 55.00', '螺母 21.00', '键 1.00']);

  // The next code finds it so on the server.
  window.getResult('1');
  await vi.waitFor(() => expect(posted('lines').pop()![2]).toContain('螺栓\u0001\u000355'));
  await reply(answer({ scripttext: 'window.AddScanfItem({},{})' }));
  await bring([1, '螺栓', 56]);
  expect(shown(page)).toEqual(['螺栓 56.00']);
});

test('a code counts once, also when its answer is lost', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const bring = (count: number) => reply(answer({ newbill: { groups: [lines(['螺栓', count])] } }));
  // The same code has failed for good before.
  page.commitLayerData.show = true;
  window.getResult('1');
  page.commitLayerData.show = false;
  window.getResult('1');
  await reply();
  await bring(2);
  await nextTick();
  expect([notice()?.textContent, ...shown(page)]).toEqual(['扫描失败 1忽略重试', '螺栓 2.00']);
  notice()!.querySelector('button')!.click();

  // The lines can't be had at once, either. No other code goes out before they are there.
  window.getResult('2');
  await reply();
  await reply();
  window.getResult('3');
  await reply();
  expect(notice()!.textContent).toContain('扫描失败 2、3');
  notice()!.querySelector<HTMLElement>('.missed-again')!.click();
  await bring(3);
  expect(shown(page)).toEqual(['螺栓 3.00']);
  await vi.waitFor(() => expect(posted('__currcodetext').pop()).toContain('3'));
  expect(posted('__currcodetext').filter(([, , code]) => code)).toHaveLength(3);
  await reply(answer({}));
});

test('what was typed and deleted stands when the server has missed it with a code', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const bring = (...rows: Cell[][]) => reply(answer({ newbill: { groups: [lines(...rows)] } }));
  refresh();
  await bring(['螺栓', 1], ['螺母', 1]);
  const { pNum } = page.detailList[0]!.infos;
  pNum.value = '30';
  page.sumvUpdate(pNum, 0);
  page.details.remove([page.detailList[1]!]);
  window.getResult('1');
  await reply();
  await bring(['螺栓', 1], ['螺母', 1]);
  expect([notice()?.textContent, ...shown(page)]).toEqual(['扫描失败 1忽略重试', '螺栓 30.00']);

  // The lines of the next code get lost. The one after it brings them, and they aren't asked for once more.
  window.getResult('2');
  await reply(answer({ scripttext: 'window.AddScanfItem({},{})' }));
  await reply();
  window.getResult('3');
  await bring(['螺栓', 31]);
  await reply(answer({}));
  const count = vi.mocked(post).mock.calls.length;
  await vi.advanceTimersByTimeAsync(3000);
  expect([vi.mocked(post).mock.calls.length, ...shown(page)]).toEqual([count, '螺栓 31.00']);
});

test('when the request for its lines is lost, the form looks once more what the server has', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  refresh();
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  await reply();
  await vi.advanceTimersByTimeAsync(3000);
  expect(posted()[1]).toEqual(['caigoubill.ashx?ord=7', 'SYSBillFieldCallBack']);
  await reply();
  await vi.advanceTimersByTimeAsync(3000);
  expect(post).toHaveBeenCalledTimes(2);
});

test('the camera starts with the scan page, once the server has the lines', async () => {
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  page.topBarClick();
  page.topBarClick();
  await reply();
  expect(posted('__billid', 'childrefreshEventbox')).toEqual([
    ['caigoubill.ashx', 'SYSBillFieldCallBack', '', 1],
  ]);

  page.topBarClick();
  await reply(answer({}));
  const scanPage = 'CaiGouBillScan.ashx?fromtype=caigoubill&company=A%26B&invoiceType=';
  expect(posted()[2]).toEqual([scanPage, undefined]);
  await reply(answer({}));
  expect(LoadBillScanfBox).toHaveBeenCalledOnce();
  expect(LoadBillScanfBox.mock.lastCall).toEqual([
    expect.objectContaining({ url: folder + scanPage, cbName: 'contractbillscan' }),
  ]);
});

test('a line opens when the server has all of them, and not before', async () => {
  const toEdit = vi.spyOn(page, 'toEdit');
  for (const failure of [undefined, '<html>登录</html>']) {
    page.toEdit(page.detailList[0]!, 0);
    await reply(failure as PageDocument | undefined);
  }
  expect(posted('__msgid')).toHaveLength(2);
  vi.mocked(post).mockClear();
  page.toEdit(page.detailList[0]!, 0);
  await reply(answer({}));
  expect(toEdit).toHaveBeenLastCalledWith(page.detailList[0], 0, 1);
  expect(posted('__msgid')[1]).toEqual([expect.stringContaining('caigoubill.ashx?ord=7'), undefined, 'SysBillMobileShowMoreEditPage']); // prettier-ignore
});

test('a choice whose question the user denies is taken back', () => {
  const [company] = page.bill.groups![0]!.fields;
  const before = { dbname: 'company', text: '原公司', value: 3 };
  window.sysbreakscriptitem_ = 'sign';
  window.listCallbackConfirmCancel!({ originObj: before });
  expect(company).toMatchObject(before);
  expect(window.sysbreakscriptitem_).toBeFalsy();
});

test('an answer that changes the layout changes fields, and leaves the lines alone', () => {
  const changed = { dbname: 'company', value: 'C', text: '丙公司' };
  window.radioChange!(
    answer({
      layouts: [{ fields: [{ dbname: 'company', updated: true, nshow: true }] }],
      newbill: { groups: [{ fields: [changed] }] },
    }),
  );
  expect(page.bill.groups![0]!.fields[0]).toMatchObject(changed);
  expect(shown(page)).toEqual(['螺栓 1.00']);
});

const codes = () => posted('__currcodetext').flatMap(([, , code]) => code ?? []);
const save = () =>
  void runCommand({ url: '', envelope: '{"cmdkey":"SysBillSave","datas":[]}', button: {} }, [runsScript]);

test('what is scanned during a save goes out when that has failed, and is named when the form closes', async () => {
  save();
  window.getResult('1');
  await reply();
  await vi.waitFor(() => expect(codes()).toEqual(['1']));
  await reply(answer({}));

  save();
  window.getResult('2');
  await reply(answer({ scripttext: 'ui.close()' }));
  expect(notice()?.textContent).toContain('扫描失败 2');
  expect(codes()).toEqual(['1']);
});
