import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { pagePlaces } from '@/document/numbers';
import { installScanOverlay, ScanOverlay } from '@/editor/scan-overlay';
import ScanOverlayView from '@/editor/ScanOverlay.vue';
import { openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { qualityScan, qualitySourceScan, titledSourceScan } from './goods-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const SCAN = 'http://erp/sysn/uview/buy/caigouQC/QcDetailListScan.ashx?fromtype=jxzj';
const says = (scripttext: string) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } } as PageDocument);

function open(script: typeof qualityScan, url = SCAN, more = {}): ScanOverlay {
  const options = [{ n: '入库', v: 1 }, { n: '退回', v: 2 }]; // prettier-ignore
  const listview = { headers: [{ dbname: 'SpResult', source: { options } }], rows: [] };
  const fields = [{}, {}, {}, {}, {}, { dbname: 'list', uitype: 'listview', listview }];
  const qvml = { header: { numberbit: 2, ratebit: 2 }, body: { bill: { groups: [{ fields }] } } };
  openFakePage({ qvml: { ...qvml, url, cbName: 'caigouscanbill', ...more } }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  Bill.dot = pagePlaces();
  privateScript(script());
  installScanOverlay(new ScanOverlay(), ScanOverlayView);
  window.onPageLoad!();
  window.loadScript();
  return window.scanOverlay!;
}

beforeEach(() => {
  vi.mocked(post).mockReset();
  window.scanOverlay = undefined;
  document.body.innerHTML = '<div id="app"></div>';
});

const text = () => document.querySelector('.quality-panel')!.textContent;

test('what was entered for a product goes with the next code, and with the end', async () => {
  const page = open(qualityScan);
  const back = vi.spyOn(page, 'back').mockReturnValue();
  expect(page.hasFoot).toBe(false);
  const product = { id: 5, productID: 9, TaskMXId: 4, title: '轴承', Recnum: 10, OkNum: 10, FailNum: 0, SpResult: '2' }; // prettier-ignore
  says(`window.AddScanfItem(${JSON.stringify(product)})`);
  window.getResult('a');
  await flushPromises();
  expect(text()).toContain('退回');
  expect(text()).not.toContain('抽检数量');
  // The last of the counts is that of the failed ones.
  [...document.querySelectorAll<HTMLElement>('[aria-label=增加]')].pop()!.click();

  says('window.AddScanfItem({"type":"1","productID":3})');
  says('');
  window.getResult('b');
  await flushPromises();
  const entered = { id: '5', Recnum: '10.00', OkNum: '9.00', FailNum: '1.00', QcResult: '0', SpResult: '2' };
  expect(lastRequest()).toMatchObject({ cmdkey: 'SysBillSave', values: entered });
  expect(lastRequest().values).not.toHaveProperty('TaskMXId');
  expect(allRequests()[1]!.values.TaskMXId).toBe('4');
  expect(back).toHaveBeenCalledOnce();
});

test('the next code hands in what follows from a count that is empty, and the rate as it came', async () => {
  open(qualityScan, SCAN, { QTMode: 1 });
  const product = { id: 5, Recnum: 300, NumQC: 100, QTRate: 33.3333, OkNum: 95, FailNum: 5 };
  says(`window.AddScanfItem(${JSON.stringify(product)})`);
  window.getResult('a');
  await flushPromises();
  const [passed, failed] = [...document.querySelectorAll<HTMLInputElement>('input.typed')].slice(-2);
  const type = async (text: string) => {
    failed!.value = text;
    failed!.dispatchEvent(new Event('input'));
    await flushPromises();
  };
  await type('7');
  await type('-2');
  expect(passed!.value).toBe('102.00');
  [...document.querySelectorAll<HTMLElement>('[aria-label=增加]')].pop()!.click();
  await flushPromises();
  expect(passed!.value).toBe('101.00');
  await type('');
  says('');
  window.getResult('b');
  await flushPromises();
  expect(lastRequest().values).toMatchObject({ QTRate: '33.3333', OkNum: '100.00', FailNum: '' });
});

test('while the next product is on its way, nothing is entered that it would replace', async () => {
  open(qualityScan);
  // A code may bring none.
  runServerScript('window.AddScanfItem(null)');
  says(`window.AddScanfItem(${JSON.stringify({ id: 5, Recnum: 10, OkNum: 10, FailNum: 0 })})`);
  window.getResult('a');
  await flushPromises();
  const panel = document.querySelector('.quality-panel')!;
  const failed = [...panel.querySelectorAll<HTMLInputElement>('input.typed')].pop()!;
  failed.focus();
  failed.value = '7';
  failed.dispatchEvent(new Event('input'));
  let refuse!: (reason: string) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((_, failed) => (refuse = failed)));
  window.getResult('b');
  await flushPromises();
  const enabled = () => panel.querySelectorAll('.quality-row :enabled').length;
  expect([enabled(), lastRequest().values]).toMatchObject([
    0,
    { __currcodetext: 'b', FailNum: '7.00', OkNum: '3.00' },
  ]);
  refuse('没有');
  await flushPromises();
  expect([enabled() > 0, failed.value]).toEqual([true, '7.00']);
});

test('a product that the form saves is told to it, also when the next one is scanned at once', async () => {
  const page = open(qualityScan);
  const back = vi.spyOn(page, 'back').mockReturnValue();
  const sent = vi.spyOn(app, 'sendMessage');
  says('window.AddScanfItem({"type":"1","productID":3})');
  says('window.AddScanfItem({"productID":4})');
  says('');
  for (const code of ['a', 'b']) window.getResult(code);
  await flushPromises();
  expect(sent.mock.calls.map(([, product]) => product)).toContainEqual({ type: '1', productID: 3 });
  expect(back).not.toHaveBeenCalled();
});

test('the scan that finds what a check is for says so; elsewhere nothing is typed', () => {
  expect(open(qualitySourceScan, 'http://erp/QcScan.ashx?fromtype=sy')).toMatchObject({
    hint: '请扫描采购单/质检任务码/产品码',
    dialogTitle: '请输入条码',
    hasManualEntry: true,
  });
  expect(open(qualitySourceScan, 'http://erp/QcScan.ashx?fromtype=cg')).toMatchObject({
    hint: '',
    hasManualEntry: false,
    hasFoot: false,
  });
});

test('where the title says what is scanned, the server may end the scan, too', async () => {
  const bill = { ui: { title: '扫码质检' } };
  const page = open(titledSourceScan, 'http://erp/QcScan.ashx', { body: { bill } });
  const back = vi.spyOn(page, 'back').mockReturnValue();
  expect(page).toMatchObject({
    hint: '请扫描采购单/质检任务码/产品码',
    hasManualEntry: true,
    hasFoot: false,
  });
  says('closeScan()');
  says('');
  window.getResult('a');
  await flushPromises();
  expect(lastRequest()).toMatchObject({ cmdkey: 'SysBillSave', values: { scanType: '0', num1: '' } });
  expect(back).toHaveBeenCalledOnce();
});
