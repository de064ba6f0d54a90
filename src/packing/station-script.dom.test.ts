/*
 * Plays the packing station against a server that is mocked. A test opens a page from a small
 * document, queues the answers, and then lets a scan, a window message or a change arrive. Most
 * answers carry a script, which the page runs to add lines, change cells or show notices. The
 * tests then look at the lines, at what was posted, and at the notices and messages, which share
 * one list in the order in which they came.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { installScanOverlay, ScanOverlay } from '@/editor/scan-overlay';
import { scanTask } from '@/editor/scan-posts';
import { installDocumentHelpers } from '@/document/document';
import { completeForm, isIncomplete } from '@/document/form-changes';
import { question } from '@/frame/fake-bill';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { receiveScans } from '@/shell/scanner';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';
import { serialChanges } from './serial-changes';
import { PackingStation } from './station';
import { inbound, outbound, type StationKind } from './station-kinds';
import { stationForm } from './station-form';
import { stationScript } from './station-script';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
// With the scanner mocked, a test can take the callback that the page registers and call it as a
// terminal would.
vi.mock('@/shell/scanner', async (original) => ({ ...(await original<object>()), receiveScans: vi.fn() }));
const posted = vi.mocked(post);

/** What has happened: notices and messages. */
let seen: unknown[][];

// The reset also drops answers that a test queued but didn't use; otherwise the next test would
// get them.
beforeEach(() => {
  vi.unstubAllGlobals();
  posted.mockReset();
  seen = [];
});

/**
 * A notice is kept as a list of one text, a message as its name and its data. Messages are caught
 * here and go no further, so a test that needs one delivered calls receive.
 */
function watch(): void {
  ui.toast = (text) => void seen.push([text]);
  app.sendMessage = (...message) => void seen.push(message);
}

const folder = 'http://erp/sysn/uview/stock/Pages/';
const edited = { display: 'editable', cansave: 1 } as const;

/**
 * The order of the columns gives the places in a row: ['b', '', 2, 42, ''] is the title, the unit,
 * a quantity of 2, the identifier 42 and no serial numbers. The settings come first among the
 * fields and the add button last, and some tests reach for them by these places.
 */
function documentOf(rows: Cell[][], settings: Record<string, Cell>) {
  const fields = Object.entries(settings).map(([dbname, value]) => ({ dbname, value: value as string }));
  const columns = { Title: {}, '-unitname': {}, Num1: edited, '-Id': {}, Xlh: edited };
  const add = { dbname: 'ScanfButtonBG', uitype: 'htmlfield', visible: true };
  return {
    ui: { title: '打包台' },
    groups: [
      { dbname: 'base', title: '基本信息', fields: [...fields, add] },
      detailGroup(columns, rows, { dbname: 'lvw' }),
    ],
  };
}

const chosen = { BillTitle: '12', packUnit: '3', IsProductPack: '1' };

/**
 * As on the real pages, the questions about serial numbers belong to outgoing goods alone.
 */
function open(kind: StationKind, rows: Cell[][] = [], settings: Record<string, Cell> = chosen) {
  const url = `${folder}${kind.folder}/PackWork_Mobile.ashx`;
  const script = () => {
    privateScript(stationScript(kind));
    if (kind === outbound) privateScript(serialChanges);
  };
  const page = openEditor(documentOf(rows, settings), { url, script, page: new PackingStation() });
  watch();
  return page;
}

/**
 * Each call queues the answer to one post, so the order of the calls is the order of the requests.
 */
const answerWith = (scripttext: string) => posted.mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } }); // prettier-ignore

const adding = (...lines: object[]) =>
  `var __js_v_vr1=${JSON.stringify(lines)};;window.ScanfResultAddList("add","lvw",__js_v_vr1,"id","Num1",0)`;

/**
 * Delivers a window message straight to the handler of that name. When the page has registered
 * none, this throws, and the test fails.
 */
const receive = (name: string, data?: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);

test('nothing is scanned or chosen before the bill and the unit are', () => {
  open(inbound, [], { packUnit: '3' });
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  window.getIntoScanfPage({});
  expect(seen).toEqual([['请选择入库单']]);
  // The list of notices isn't emptied when a second page opens, so the notice of this one is at
  // place 1.
  const page = open(outbound, [], { BillTitle: '12' });
  page.sdAdd();
  expect(seen[1]).toEqual(['请选择出库包装单位']);
  expect(LoadBillScanfBox).not.toHaveBeenCalled();
});

test('a product that is scanned over the camera joins the package below', async () => {
  const qvml = { header: {}, body: { bill: documentOf([], chosen) }, url: `${folder}InPackManage/PackWork_Mobile.ashx`, cbName: inbound.product }; // prettier-ignore
  openFakePage({ qvml: qvml as PageDocument });
  installDocumentHelpers();
  privateScript(stationScript(inbound));
  installScanOverlay(new ScanOverlay(), { render: () => null });
  window.onPageLoad!();
  watch();
  const script = adding({ title: '螺栓', num1: 5, id: 7 });
  answerWith(script);
  window.getResult('C1');
  await vi.waitFor(() => expect(seen).toEqual([['加入成功！'], ['inpackworbillscan', script]]));
  expect(lastRequest().values).toMatchObject({ __currcodetext: 'C1', company: '0' });
  answerWith('window.ListView.SVR_ShowCellsVerifyInfo("lvw","0","Num1","没有登记")');
  window.getResult('C2');
  await vi.waitFor(() => expect(seen[2]).toEqual(['没有登记']));
  // The second code goes with the line that the first one has brought.
  expect(lastRequest().values.lvw).toContain('\u00045');
  // With one product, a package that takes no others is full.
  windowDocument()!.body.bill!.groups![0]!.fields.push({ dbname: 'KuinPackMix', value: '0' });
  window.getResult('C3');
  // An empty task takes its turn behind the scan, so the requests are counted after C3 has been
  // dealt with, and there are still two.
  await scanTask(async () => {});
  expect(posted).toHaveBeenCalledTimes(2);

  const { detailList } = open(inbound, [['螺母', '个', 2, 3, '']]);
  expect(detailList).toHaveLength(1);
  receive('inpackworbillscan', script);
  expect(window.newApp!.detailList!.map(({ infos }) => infos.pName.value)).toEqual(['螺母', '螺栓']);
});

test('a product that is scanned while a package is being saved is in the next one', async () => {
  const page = open(outbound, [['a', '', 1, 41, '']]) as PackingStation;
  privateScript(stationForm);
  // The code is scanned while the request that saves is still open. The pause gives a scan that
  // didn't wait for the saving the time to join the old package, where line 'a' is.
  posted.mockImplementationOnce(async () => {
    window.getResult('C1');
    await new Promise((resolve) => setTimeout(resolve, 10));
    const scripttext = 'ui.toast("保存成功");window.PackPrintTemplete("out",7,"0")';
    return { header: {}, body: { callback: { scripttext } } } as PageDocument;
  });
  // This answers the second request, the one for C1, which follows the saving.
  answerWith(adding({ title: '螺栓' }));
  await page.runButton({ title: '保存并继续' });
  await vi.waitFor(() => expect(page.details.rows.map(([title]) => title)).toEqual(['螺栓']));
});

test('a product of another bill joins no package', async () => {
  const page = open(outbound);
  posted.mockImplementationOnce(async () => {
    // The first field is BillTitle. Changing it during the request turns the purpose from '12 1'
    // into '13 1', so the line that comes back no longer belongs here.
    page.bill.groups![0]!.fields[0]!.value = '13';
    return { header: {}, body: { callback: { scripttext: adding({ title: '螺栓' }) } } };
  });
  window.getResult('C1');
  await vi.waitFor(() => expect(document.body.textContent).toContain('扫描失败 C1'));
  expect([page.detailList, seen]).toEqual([[], []]);
});

test('an answer that names no product adds none', () => {
  const page = open(inbound, [['a', '', 1, 41, '']]);
  for (const lines of ['null', '[null,{}]'])
    runServerScript(`window.ScanfResultAddList("add","lvw",${lines},"id","Num1",0)`);
  expect(page.detailList).toHaveLength(1);
});

test('a code for the package is shown on the station once the server has let it pass', () => {
  const page = open(inbound, [], { ...chosen, PackCode: '' });
  runServerScript('window.ScanPackCode(0,"已使用","P1")');
  runServerScript('window.ScanPackCode(1,"","P2")');
  expect(seen).toEqual([['已使用'], ['inpackCodebillscan', 'P2']]);
  // The message that was sent above was only recorded, so it is delivered by hand.
  receive('inpackCodebillscan', 'P2');
  expect(page.bill.groups![0]!.fields.find(({ dbname }) => dbname === 'PackCode')).toMatchObject({
    value: 'P2',
    text: 'P2',
  });
});

const hasAddButtons = ({ reflect }: EditorPage) => 'ScanfButtonBG' in reflect;

test('where products may not mix, the package takes one', async () => {
  const page = open(inbound, [], { ...chosen, KuinPackMix: '0' });
  expect(hasAddButtons(page)).toBe(true);
  // One line fills the package, and the buttons for adding go; once the line is deleted they come
  // back.
  receive('inpackworbillscan', adding({ title: '螺栓' }));
  expect(hasAddButtons(page)).toBe(false);
  posted.mockResolvedValueOnce({ header: {}, body: { callback: {} } });
  page.deletePd(page.detailList[0]!, 0);
  await page.sureDelete();
  expect([page.detailList.length, hasAddButtons(page)]).toEqual([0, true]);
  // Outgoing goods have no canForbidMixing, so the same setting of '0' leaves the buttons although
  // there is a line.
  const other = open(outbound, [['a', '', 1, 1, '']], { ...chosen, KuinPackMix: '0' });
  expect(hasAddButtons(other)).toBe(true);
});

test.each([
  [{}, 1],
  [{ formathtml: '<div>hidden</div>' }, 0],
  [{ visible: false }, 0],
])('a terminal adds goods that come in while there are buttons for it: %j', async (button, requests) => {
  const page = open(inbound);
  const add = page.bill.groups![0]!.fields.pop()!;
  // The case is spread last, so its values win. With none given, visible is undefined, which still
  // counts as shown; false doesn't.
  page.bill.groups![0]!.fields.push({ ...add, visible: undefined, ...button });
  posted.mockResolvedValue({ header: {}, body: {} });
  // Calls of earlier tests aren't cleared before each test, so the callback of this page is the
  // one in the last call.
  vi.mocked(receiveScans).mock.lastCall![0]('C1');
  await scanTask(async () => {});
  expect(posted).toHaveBeenCalledTimes(requests);
});

// Two scans and a choice from the list compete for the one place. The first brings the line; the
// others end without a request and without a notice of failure.
test('of codes that are scanned quickly, only the first fills a package of one product', async () => {
  const page = open(inbound, [], { ...chosen, KuinPackMix: '0' });
  answerWith(adding({ title: '螺栓' }));
  window.getResult('C1');
  window.getResult('C2');
  receive('inpackworkbillSd', [{ Title: 'c', Id: 43 }]);
  expect(await completeForm()).toBe(true);
  expect([page.details.rows.length, posted.mock.calls.length]).toEqual([1, 1]);
  expect(document.body.textContent).not.toContain('扫描失败 C2');
});

test('the list to choose from knows the lines that are there, and what is chosen becomes lines', async () => {
  const page = open(inbound, [['a', '', 1, 41, ''], ['b', '', 1, 42, '']], { ...chosen, KuinPackMix: '1' }); // prettier-ignore
  page.cbName = 'choice';
  // The push gives the new length, which is at least 1, so the picker is told that the page has
  // opened.
  ui.CQVMLPageHandle = async (_answer, url) => Boolean(seen.push([url]));
  posted.mockResolvedValue({ header: {}, body: {} });
  page.sdAdd();
  await vi.waitFor(() => expect(seen).toHaveLength(1));
  const query = 'pid=12&packUnit=3&IsProductPack=1';
  // This first request tells the server of the lines. Its address ends with the query, while the
  // identifiers 41 and 42 are added only to the address that is opened afterwards.
  expect(posted.mock.calls[0]![0]).toMatch(new RegExp(`InPackManage/ChooseProduct.ashx\\?${query}$`));
  expect(seen[0]![0]).toBe(
    `http://erp/sysn/uview/stock/Pages/InPackManage/ChooseProduct.ashx?${query}&ChooseIds=41,42&selectProCb=choice&kuinPackMix=1`,
  );

  answerWith(adding({ title: 'c', id: 43 }));
  // The chosen row is fitted to the columns of the station before it is posted: a quantity of 0
  // becomes 1, missing cells become empty, and 'other' is left out.
  receive('inpackworkbillSd', [{ Title: 'c', Id: 43, Num1: 0, other: 1 }]);
  await vi.waitFor(() => expect(page.details.rows).toHaveLength(3));
  const { values, ...request } = lastRequest();
  expect(Object.keys(request)).toEqual(['url', 'options', 'session', 'pairs']);
  expect(values).toMatchObject({ __msgid: 'ScanfChildrenRefresh', __lvwid: 'lvw', BillTitle: '12' });
  expect(JSON.parse(values.__currrowdatas as string)).toEqual([{ Title: 'c', unitname: '', Num1: 1, Id: 43, Xlh: '' }]); // prettier-ignore

  answerWith('ui.toast("该产品已打包")');
  // Lines come from the script of the answer, not from the chosen row itself: this script merely
  // shows a notice, so there are still three.
  receive('inpackworkbillSd', [{ Title: 'c', Id: 43 }]);
  await vi.waitFor(() => expect(seen).toContainEqual(['该产品已打包']));
  expect(page.details.rows).toHaveLength(3);
});

test('what the server asks about chosen goods is asked; without the consent nothing is added', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const page = open(inbound);
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValueOnce('confirm');
  const choose = async () => {
    receive('inpackworkbillSd', [{ Title: 'c', Id: 43 }]);
    await vi.waitFor(() => expect(isIncomplete()).toBe(false));
    return page.details.rows.length;
  };
  posted.mockResolvedValueOnce(question('已在别的包装中，继续吗？'));
  expect(await choose()).toBe(0);
  // After the consent the request is sent again, with the question's name s1 in
  // sysbreakscriptitem_s1. The answer queued next is for that repetition.
  posted.mockResolvedValueOnce(question('已在别的包装中，继续吗？', 's1'));
  answerWith(adding({ title: 'c', id: 43 }));
  expect(await choose()).toBe(1);
  expect(lastRequest().values).toMatchObject({ __msgid: 'ScanfChildrenRefresh', sysbreakscriptitem_s1: '1' });
  expect(ask).toHaveBeenCalledTimes(2);
});

test('new cells that a choice brings are in their lines', async () => {
  const page = open(outbound, [['a', '', 1, 41, ''], ['b', '', 2, 42, '']]); // prettier-ignore
  answerWith('window.ListView.SVR_UpdateCellsValue("lvw",[1],"Num1",7,false)');
  await page.listCallback({ src: { dbname: 'packUnit', callback: { procname: 'OnUnit' } } });
  const [quantity] = page.detailList[1]!.infos.pInfos;
  // The row keeps the number 7, while the card shows it as text.
  expect([page.details.rows[1]![2], quantity?.value]).toEqual([7, '7']);
});

test('the server looks at the serial numbers of goods that go out', async () => {
  const page = open(outbound, [['a', '', 1, 41, ''], ['b', '', 2, 42, '']]); // prettier-ignore
  answerWith('window.ListView.SVR_UpdateCellsValue("lvw",[1],"Xlh","S1",false)');
  // The hook passes over other columns than Xlh: this change causes no request, and the quantity
  // that is posted below is still 2.
  window.packChangeCallbackEvent!({ dbname: 'Num1', value: 3 }, 1);
  window.packChangeCallbackEvent!({ dbname: 'Xlh', value: 'S1,S2' }, 1);
  await vi.waitFor(() => expect(page.details.rows[1]![4]).toBe('S1'));
  expect(posted).toHaveBeenCalledTimes(1);
  expect(lastRequest().values).toMatchObject({
    __msgid: 'XlhChangeCallBack',
    __callname: 'OnXlhChangeCallBack',
    __rowindex: 1,
    __cellindex: 4,
    __currrowdatas: JSON.stringify([{ Title: 'b', unitname: '', Num1: 2, Id: 42, Xlh: 'S1,S2' }]),
  });
});

/**
 * The change is always at place 1, whichever line stands there by then.
 */
const enterSerials = (value: string) => window.packChangeCallbackEvent!({ dbname: 'Xlh', value }, 1);

/** The next answer has serial numbers for a line. Until it comes, something happens. */
const meanwhile = (act: () => void, row: number, numbers: string) =>
  posted.mockImplementationOnce(async () => {
    // This happens after the request has left and before its answer is there.
    act();
    const scripttext = `window.ListView.SVR_UpdateCellsValue("lvw",[${row}],"Xlh","${numbers}",false)`;
    return { header: {}, body: { callback: { scripttext } } } as PageDocument;
  });

// The first answer is about X8, which 'S1,X9' has replaced by then, so it is dropped. The second
// finds the lines moved, and the question is asked once more. The third is about line 'b' at place
// 0, and is the one that counts.
test('what the server says of serial numbers reaches neither newer ones nor another line', async () => {
  const page = open(outbound, [['a', '', 1, 41, ''], ['b', '', 2, 42, ''], ['c', '', 2, 43, 'C1']]); // prettier-ignore
  meanwhile(() => enterSerials('S1,X9'), 1, '');
  // Without 'a', line 'b' moves from place 1 to 0 and 'c' to 1. Were this answer run, 'c' would
  // lose C1 to S1.
  meanwhile(() => page.details.remove([page.detailList[0]!]), 1, 'S1');
  meanwhile(() => {}, 0, 'S1');
  enterSerials('X8');
  await vi.waitFor(() => expect(page.details.rows.map((row) => row[4])).toEqual(['S1', 'C1']));
  expect(lastRequest().values).toMatchObject({ __rowindex: 0 });
});
