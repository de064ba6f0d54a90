import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { installScanOverlay, type ScanOverlay } from '@/editor/scan-overlay';
import ScanOverlayView from '@/editor/ScanOverlay.vue';
import { openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { type PrivateScript, privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';
import { CountScan, countScan } from './count-scan';
import { SerialScan, serialScan } from './serial-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

async function open(state: ScanOverlay, script: () => PrivateScript, url: string): Promise<void> {
  const document = { markCb: 'code', url, header: { numberbit: 2 }, body: { bill: {} } };
  openFakePage({ qvml: document as PageDocument, url }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  privateScript(script());
  installScanOverlay(state, ScanOverlayView);
  window.onPageLoad!();
  await nextTick();
}

/** Another page, or the camera, sends something; gives what the page shows at its foot then. */
async function hears(name: string, data?: unknown): Promise<string | undefined> {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
  await nextTick();
  return foot();
}
const foot = () => document.querySelector('#main-content')?.textContent?.trim().replace(/\s+/g, ' ');
const notice = () => document.querySelector('.toast-box')?.textContent;

beforeEach(() => vi.unstubAllGlobals());

test('serial numbers go to the page below, which says which of them count', async () => {
  await open(new SerialScan(), serialScan, '');
  const addSerial = vi.fn();
  app.addMessageEvent('addSerial', addSerial);
  expect(foot()).toBe('扫描完毕(0)');
  await hears('code', 'A1');
  app.MessagePoll.TryRecSystemMessage();
  expect(addSerial.mock.calls).toEqual([['A1']]);
  expect(await hears('updateSerial', 'A1')).toBe('A1扫描完毕(1)');
  expect(await hears('tipMsg', '序列号重复')).toBe('A1扫描完毕(1)');
  expect(notice()).toBe('序列号重复');
});

test('a list that searches for a code offers the camera alone, and one code ends it', async () => {
  await open(new SerialScan(), serialScan, 'http://erp/sysa/mobilephone/storeManage/kuin/list.asp');
  expect([window.mainContent, window.handBtn].map((region) => region!.style.display)).toEqual([
    'none',
    'none',
  ]);
  const close = vi.spyOn(currentWindow()!, 'close');
  await hears('code', 'A1');
  expect(close).toHaveBeenCalledOnce();
});

test('products are posted with the stocktaking, whose form reports what it has counted', async () => {
  await open(new CountScan(), countScan, 'http://erp/sysn/view/store/kupd/stocktakingscan.ashx?ord=1');
  expect(foot()).toBe('数量 0.00扫描完毕');
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  await hears('code', '690');
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  expect(vi.mocked(post).mock.lastCall![0]).toBe('http://erp/sysn/view/store/kupd/StocktakingAdd.ashx');
  expect(await hears('refreshScanNum', ['2', 1, '<b>螺栓</b>'])).toBe('<b>螺栓</b>数量 2.00扫描完毕');
  expect(await hears('pdplanIsAdd', true)).toContain('2.00');
  expect(notice()).toBe('不可重复添加！');
  expect(await hears('pdplanIsAdd', false)).toBe('数量 2.00扫描完毕');
  windowDocument()!.header.numberbit = 0;
  await hears('refreshScanNum', [0.1, 1, '']);
  expect(await hears('refreshScanNum', [0.2, 1, ''])).toBe('数量 2.3扫描完毕');
});

const shown = () => document.querySelector('.read-code')?.textContent?.trim();

test('a code is ticked when the form says that its product counts, and not before', async () => {
  await open(new CountScan(), countScan, 'http://erp/sysn/view/store/kupd/stocktakingscan.ashx?ord=1');
  const scan = async (code: string, rows: unknown[]) => {
    const scripttext = `window.ScanfResultAddList("", "lines", ${JSON.stringify({ headers: [], rows })}, "", "", false)`;
    vi.mocked(post)
      .mockClear()
      .mockResolvedValue({ header: {}, body: { callback: { scripttext } } });
    await hears('code', code);
    await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
    await flushPromises();
  };
  await scan('A', [['A']]);
  await scan('refused', []);
  // The report is about the first one.
  await hears('refreshScanNum', [1, '0', 'A']);
  expect(shown()).toBe('refused');
  await scan('known', [['A']]);
  await hears('pdplanIsAdd', true);
  expect(shown()).toBe('known');
  await scan('new', [['B']]);
  expect(shown()).toBe('new');
  await hears('pdplanIsAdd', false);
  expect(shown()).toBe('✓ new');
});
