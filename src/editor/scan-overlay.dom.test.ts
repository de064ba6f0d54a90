import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { BillScan } from './bill-scan';
import { installScanOverlay, type OverlayDocument } from './scan-overlay';
import ScanOverlayView from './ScanOverlay.vue';
import { scannedCodes } from './scanned-codes';

let fake: FakePage;
const getResult = vi.fn();
const AddScanfItem = vi.fn();

beforeEach(() => {
  vi.unstubAllGlobals();
  getResult.mockReset();
  AddScanfItem.mockReset();
});

function open(document: OverlayDocument, bill: object = {}, store: Record<string, string> = {}) {
  const qvml = { markCb: 'markCb7', body: { bill }, ...document } as PageDocument;
  fake = openFakePage({ qvml }, store);
  installDocumentHelpers();
  installScanOverlay(new BillScan(), { render: () => null });
  window.ScanfItem = undefined;
  privateScript({ hooks: { getResult }, commands: { AddScanfItem } });
  window.onPageLoad!();
  return window.scanOverlay!;
}

test('a private script finds the regions of the page, and fills them', async () => {
  openFakePage({ qvml: { body: { bill: {} } } as PageDocument });
  installDocumentHelpers();
  installScanOverlay(new BillScan(), ScanOverlayView);
  window.loadScript = () => {
    window.handBtn!.style.display = 'none';
    window.mainContent!.innerHTML = '<b>0</b>';
    document.getElementById('dialog-title')!.textContent = '请输入箱码';
  };
  window.onPageLoad!();
  window.scanOverlay!.handlerEnter();
  await nextTick();
  expect([window.handBtn, window.infoDialog].map((region) => region!.style.display)).toEqual(['none', '']);
  expect([window.mainContent, window.infoDialog].map((region) => region!.textContent)).toEqual([
    '0',
    expect.stringMatching(/^请输入箱码/),
  ]);
  expect(document.activeElement).toBe(window.inputContent);
});

const closings = () => fake.calls.filter((call) => JSON.stringify(call).includes('close')).length;

const read = (code: string) => {
  app.sendMessage('markCb7', code);
  app.MessagePoll.TryRecSystemMessage();
};

test.each<[string, OverlayDocument, bill: object, hasManualEntry: boolean, hasFoot: boolean]>([
  ['a bill', {}, { isNeedInput: '', hasManualInput: '1', ui: { title: '扫描产品' } }, true, true],
  ['a list with a search box', { noSdsr: true }, {}, false, true],
  ['a bill without typing', {}, { isNeedInput: '0' }, false, true],
  ['a bill for one code', {}, { hasManualInput: '0' }, false, false],
  ['a warehouse', {}, { ui: { title: '仓库扫描' } }, false, false],
  ['a packing table', {}, { ui: { title: '出库打包台' } }, false, false],
  ['a work assignment', { isFromPaigong: true, tips: '请扫派工单码/产品码' }, {}, false, false],
])('what the page offers for %s', (_case, document, bill, hasManualEntry, hasFoot) => {
  const page = open(document, bill);
  expect(page).toMatchObject({ hasManualEntry, hasFoot, tip: document.tips ?? '' });
});

test('codes of the camera, typed ones and those in pictures go to the script', () => {
  const page = open({});
  read('camera');
  page.handlerEnter();
  page.typed = ' typed ';
  page.cancel();
  page.handlerEnter();
  page.sure();
  page.sure();
  expect([page.isEntering, page.typed]).toEqual([false, '']);

  for (const message of [{ message: 'picture' }, 'text', null]) {
    page.selectPic();
    const [, , args] = fake.calls.filter(([, action]) => action === 'selectPic').pop()!;
    fake.answer(JSON.parse(String(args))[0], { message });
  }
  expect(getResult.mock.calls.flat()).toEqual(['camera', ' typed ', 'picture', 'text']);
  expect(document.querySelector('.toast-box')?.textContent).toBe('未识别到相关信息');
});

test('codes that the camera has not read go to a page that waits for them, too', () => {
  const page = open({ codeCb: 'own' });
  const heard = vi.fn();
  app.addMessageEvent('own', heard);
  read('camera');
  page.typed = 'typed';
  page.sure();
  app.MessagePoll.TryRecSystemMessage();
  expect([heard.mock.calls, getResult.mock.calls.length]).toEqual([[['typed']], 2]);
});

test('a scan starts with the totals in the document', () => {
  open({ scripttext: 'var __js_v_vr1={"num1":"3"};;window.ScanfItem=__js_v_vr1' });
  expect(AddScanfItem.mock.calls).toEqual([[{ num1: '3' }]]);
  open({ scripttext: 'alert(1)' });
  expect(AddScanfItem).toHaveBeenCalledOnce();
});

test.each([
  ['goes to the list of assignments', false],
  ['stays with the search page', true],
])('one code finds a work assignment, and %s', async (_case, isFromSearch) => {
  open({ isFromPaigong: true, isFromSearch });
  const list = vi.fn();
  app.addMessageEvent('searchMobileWorkAssignList', list);
  expect(closings()).toBe(0);
  read('A1');
  app.MessagePoll.TryRecSystemMessage();
  expect(list.mock.calls).toEqual(isFromSearch ? [] : [['A1']]);
  expect([fake.store.isNeedDirectJumpDetail, getResult.mock.calls]).toEqual(['1', []]);
  await vi.waitFor(() => expect(closings()).toBe(1));
});

const question = () => document.querySelector('.msg-body')?.textContent;
const tap = (text: string) =>
  [...document.querySelectorAll<HTMLElement>('.msg-btn')].find((one) => one.textContent === text)!.click();

test('who ends the scan while codes are on their way is asked about those that fail, and may scan them again', async () => {
  const page = open({});
  const answers: (() => void)[] = [];
  const codes = scannedCodes(
    (code) => new Promise((taken, fail) => answers.push(() => (code === 'A2' ? fail('refused') : taken(1)))),
  );
  for (const code of ['A1', 'A2']) void codes.send(code);
  page.back();
  // The server may end the scan, too.
  page.end();
  for (const place of [0, 1]) {
    await vi.waitFor(() => expect(answers).toHaveLength(place + 1));
    expect([closings(), page.hasCamera]).toEqual([0, false]);
    answers[place]!();
  }
  await vi.waitFor(() => expect(question()).toBe('扫描失败 A2\n是否仍要离开？'));
  tap('取消');
  await new Promise((done) => void setTimeout(done));
  page.back();
  await vi.waitFor(() => expect(question()).toContain('A2'));
  expect([closings(), codes.missedCodes]).toEqual([0, 'A2']);
  tap('确定');
  await vi.waitFor(() => expect(closings()).toBe(1));
  expect(codes.missedCodes).toBe('');
});

test('a code that was read just before the user goes back is posted first', async () => {
  const page = open({});
  let end: ((taken: unknown) => void) | undefined;
  const codes = scannedCodes(() => new Promise((taken) => (end = taken)));
  getResult.mockImplementation((code: string) => codes.send(code));
  app.sendMessage('markCb7', 'A4');
  page.back();
  await vi.waitFor(() => expect(end).toBeDefined());
  expect(closings()).toBe(0);
  end!(1);
  await vi.waitFor(() => expect(closings()).toBe(1));
});

test('a scan that has served its purpose ends, whatever was refused before', async () => {
  const page = open({});
  await scannedCodes(() => Promise.reject('refused')).send('A3');
  page.end();
  expect([closings(), question()]).toEqual([1, undefined]);
});
