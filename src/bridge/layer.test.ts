import { JSDOM } from 'jsdom';
import { build, type Rolldown } from 'vite';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';

let script: string;
beforeAll(async () => {
  const options = {
    configFile: 'build/bridge.config.ts',
    logLevel: 'warn',
    build: { write: false },
  } as const;
  const { output } = (await build(options)) as Rolldown.RolldownOutput;
  expect(output).toHaveLength(1);
  script = output[0].code;
});

let page: Window & typeof globalThis;
let calls: unknown[][];
beforeEach(() => {
  const options = { runScripts: 'outside-only', url: 'http://localhost/view/bill.html' } as const;
  page = new JSDOM('<iframe></iframe>', options).window as unknown as typeof page;
  calls = [];
  const record = (...call: unknown[]) => void calls.push(call);
  page.quorvelWeb = {
    getHtmlId: () => 'page-1',
    getHtmlResourceVersion: () => '10.10.0',
    execCallback: record,
    execSyncCallback: record,
    refreshPage: record,
    openActivity: record,
    receiveHtmlCmd: record,
  };
});

test('the first evaluation in a document answers 1, a later one 2 and builds the services anew', () => {
  expect(page.eval(script)).toBe(1);
  const { host } = page;
  expect(host).toMatchObject({ isReady: true });
  expect([page.hostRuntime, page.navigator.host]).toEqual([host, host]);
  expect(calls.map(([service, , action]) => `${service}.${action}`)).toEqual([
    'Device.getVendor',
    'Device.getUUID',
    'Device.getVersion',
    'UI.execMethod',
    'UI.execMethod',
  ]);
  expect(calls.slice(3).map(([, args]) => JSON.parse(String(args)).slice(0, 3))).toEqual(
    ['save', 'update'].map((word) => ['UI', 'debug', [page.location.href, { 0: word }]]),
  );

  const success = vi.fn();
  const id = host!.bridge.callbackId(success);
  expect(page.eval(script)).toBe(2);
  expect(page.host).toBe(host);
  host!.bridge.callbackFromNative(id, { status: 1, message: 'late' });
  expect(success).not.toHaveBeenCalled();
});

test('a document that has finished loading answers 2 at once', () => {
  page.location.__page__load__over__ = true;
  expect(page.eval(script)).toBe(2);
});

test('outside the host the runtime object is missing', () => {
  delete page.quorvelWeb;
  expect(() => page.eval(script)).toThrow();
  expect(page.host).toBeUndefined();
});

test('every finished load raises the page-ready event', () => {
  page.eval(script);
  const ready = vi.fn();
  page.addEventListener('plusready', ready);
  page.onPageFinish!();
  page.onPageFinish!();
  expect(ready).toHaveBeenCalledTimes(2);
});

test('a web view that is gone is forgotten', () => {
  page.eval(script);
  const { webview } = page.host!;
  const view = webview.create('a.html');
  for (const text of ['', 'null', '5', '{}', '{"__uuid__":"unknown"}']) page.evalPopWindow!(text);
  expect(webview.__JSON_Window_Stack.size).toBe(1);
  page.evalPopWindow!(JSON.stringify({ __uuid__: view.__uuid__ }));
  expect(webview.__JSON_Window_Stack.size).toBe(0);
});

test("the message box is that of a frame of its own, and leaves the page's frame alone", () => {
  page.eval(script);
  const shown: unknown[] = [];
  const frames = () => [...page.document.querySelectorAll('iframe')];
  const [own] = frames();
  vi.spyOn(page.HTMLIFrameElement.prototype, 'contentWindow', 'get').mockImplementation(function (
    this: HTMLIFrameElement,
  ) {
    return { alert: (text: string) => shown.push(text, this === own, frames().length) } as unknown as Window;
  });
  page.alert('保存成功');
  expect(shown).toEqual(['保存成功', false, 2]);
  expect(frames()).toEqual([own]);
});
