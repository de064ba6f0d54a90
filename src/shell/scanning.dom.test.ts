import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from '@/bridge/fake-host';
import type { BarcodeView } from '@/bridge/runtime';
import type { DocumentBody } from './page-document';
import type { ScanDocument } from './scan-purposes';
import { openFakePage } from './fake-page';

let fake: FakeHost;
let camera: BarcodeView;
/** The body of the document that the page shows. */
let page: DocumentBody;
beforeAll(() => void openFakePage());
beforeEach(() => {
  vi.useFakeTimers();
  fake = loadOnFakeHost({
    currentWebview: () => JSON.stringify({ uuid: 'page-1', id: 'h_page', extras: { qvml: { body: page } } }),
  });
  camera = { start() {}, close() {} };
  vi.spyOn(fake.host.barcode, 'create').mockImplementation(() => camera);
  page = {};
  window.languageData = '';
  window.barcodeObj = undefined;
});
afterEach(() => vi.useRealTimers());

/** The window service's calls since the last look: method, target and arguments. */
const asked = () =>
  fake.calls
    .splice(0)
    .filter(([service, , args]) => service === 'UI' && String(args).startsWith('["NWindow"'))
    .map(([, , args]) => JSON.parse(String(args)).slice(1, 3));

describe('a scan for a document', () => {
  test('sends each code to its own overlay, then to the caller', () => {
    const heard: unknown[] = [];
    vi.spyOn(app, 'sendMessage').mockImplementation((...message) => heard.push(message));
    const [first, second]: ScanDocument[] = [{}, {}];
    window.LoadBillScanfBox(first!);
    camera.onmarked!(0, '1');
    window.LoadBillScanfBox(second!, (code) => heard.push(code));
    camera.onmarked!(0, '2');
    expect(heard).toEqual([[first!.markCb, '1'], [second!.markCb, '2'], '2']);
    expect(first!.markCb).toMatch(/^markCb(0|[1-9]\d{0,6})$/);
    expect(second!.markCb).not.toBe(first!.markCb);
  });

  test('starts once at a double tap', () => {
    const button = document.body.appendChild(document.createElement('button'));
    button.addEventListener('click', () => window.LoadBillScanfBox({}));
    for (const pause of [2000, 300, 2000]) {
      vi.advanceTimersByTime(pause);
      button.click();
    }
    expect(fake.host.barcode.create).toHaveBeenCalledTimes(2);
  });

  test('has its record ready when the camera starts', () => {
    const document = { title: '库存查看' };
    camera.start = vi.fn(() => expect(window.barcodeObj).toEqual({ qvml: document, type: 2 }));
    window.LoadBillScanfBox(document, null, 2);
    expect(camera.start).toHaveBeenCalledOnce();
    const formats = [10, 0, 3, 4, 1, 2, 7, 8, 9, 11, 13, 14, 5, 6];
    const tips = window.getScanPermissionTips(document);
    expect(fake.host.barcode.create).toHaveBeenCalledWith('Scanfbody', formats, null, true, tips);
  });

  test.each([
    [1, 'bill-scan-pandian.html'],
    [4, 'list-loader-report.html?pageType=scan'],
    [undefined, 'bill-scan.html'],
    [0, 'bill-scan.html'],
    ['', 'bill-scan.html'],
  ] as const)('of type %s gets its overlay when the host asks for it', (type, overlay) => {
    const document = {};
    window.LoadBillScanfBox(document, null, type);
    window.appendAndroidView();
    const [[, [uuid, [url, style, , , extras]]]] = asked();
    expect([url, extras]).toEqual([`../view/${overlay}`, { qvml: document }]);
    expect(style).toMatchObject({ name: 'layer', background: 'transparent', height: '100%', zindex: 100000 });
    vi.advanceTimersByTime(199);
    expect(asked()).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(asked()).toEqual([['append', ['page-1', ['NWindow', uuid]]]]);
  });
});

test('the production scan lays its own overlay, and closes it with the first code', () => {
  window.barcodeObj = { qvml: {} };
  const send = vi.spyOn(app, 'sendMessage').mockReturnValue();
  window.LoadScanfBox();
  window.appendAndroidView();
  const [[, [uuid, [url]]], ...others] = asked();
  expect([url, others]).toEqual(['../view/ProcessReportScanfStart_Mobile.html', []]);
  camera.onmarked!(0, '9');
  expect(asked()).toEqual([['close', [uuid, [null, null, null]]]]);
  expect(send).toHaveBeenCalledWith('scanBody', '9');
});

const bill = (title?: string) => ({ body: { bill: { ui: { title } } } });
const report = (caption?: string, title?: string) => ({ body: { report: { caption, title } } });

describe('what the user reads about the camera', () => {
  test.each([
    ['the first purpose that fits', bill('扫码入库入库申请'), '产品码，用于直接入库明细录入'],
    ['an English title', bill('Select serial number'), '序列号码'],
    ['no known title', bill('客户'), ''],
    ['no title', bill(), ''],
    ["a report's caption before its title", report('入库查询', '出库'), '用于入库信息查询'],
    ['a part of an English title', report('Store-out list'), '用于出库信息查询'],
    ['the whole title for locations', report('库位选择'), '用于库位快速检索'],
    ['a longer title than that', report('库位选择列表'), ''],
    ['a small scan', { title: '库存查看' }, '仓库码、产品码'],
    ['nothing', {}, ''],
    ['null for a title', { title: null }, ''],
  ])('%s', (_, document, purpose) => {
    const { title, msg } = JSON.parse(window.getScanPermissionTips(document));
    expect(title).toBe('相机/相册权限说明');
    if (purpose) expect(msg).toContain(purpose);
    else expect(msg).toBe('');
  });

  test.each<[string, DocumentBody, string]>([
    ['a bill', bill('报价添加').body, '报价明细录入'],
    ['a list', { report: { title: '合同添加' } }, '合同明细录入'],
    ['another page', {}, '汇报信息录入'],
  ])('a scan that is only called so takes its purpose from the page: %s', (_, body, purpose) => {
    page = body;
    expect(window.getScanPermissionTips(bill('扫码汇报'))).toContain(purpose);
  });
});
