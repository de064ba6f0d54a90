import { flushPromises } from '@vue/test-utils';
import type { Component } from 'vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { detailGroup } from '@/editor/fake-editor';
import { scanInto, type ScanList } from '@/editor/scan-list';
import { installScanOverlay, ScanOverlay } from '@/editor/scan-overlay';
import ScanOverlayView from '@/editor/ScanOverlay.vue';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest, type PostedRequest, valueOf } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { StockInScan } from './stock-in-scan';
import { ApplicationScan, DispatchScan } from './stock-out-scan';
import StockOutBar from './StockOutBar.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const foot = () => document.querySelector('#main-content')!.textContent!.replace(/\s+/g, '');
const folder = 'http://erp/sysn/view/store/kuin/';

/** Scans a code, whose answer shows the summary and the row; gives what was posted. */
async function scan(summary: object, row?: object): Promise<PostedRequest> {
  const scripttext = `window.AddScanfItem(${JSON.stringify(summary)}${row ? `,${JSON.stringify(row)}` : ''})`;
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
  const before = vi.mocked(post).mock.calls.length;
  window.getResult('code');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(before + 1));
  await new Promise((done) => void setTimeout(done));
  return lastRequest();
}

beforeEach(() => vi.unstubAllGlobals());

function open(scan: ScanList, bar?: Component): void {
  const known = ['DiText', 'CurrentUnitId', 'sort1'].map((dbname) => ({ dbname, value: 'old' }));
  const saved = { cansave: 1 } as const;
  const list = detailGroup({ id: saved, title: saved, num1: saved, assistnum: saved }, []);
  const bill = { groups: [{ fields: known }, list] };
  const url = `${folder}DirectKuinScan.ashx?x=1`;
  openFakePage({
    qvml: { header: { numberbit: 2 }, body: { bill }, url, cbName: 'kuoutexec' } as PageDocument,
  });
  installDocumentHelpers();
  privateScript(scanInto(scan, bar));
  installScanOverlay(new ScanOverlay(), ScanOverlayView);
  window.onPageLoad!();
}

const finish = () => document.querySelector<HTMLElement>('.scan-totals > button')!.click();

test('the total counts each product once, and the last code of a device knows the first', async () => {
  open(new StockInScan('DirectKuinScan.ashx?fromtype=kuinbill'));
  await scan({ id: 7, cptitle: '口罩', unitname: '盒', listcount: 1 }, { id: 1, title: 'a', num1: '2' });
  await scan({ id: 8, cptitle: '手套', unitname: '双', listcount: 2 }, { id: 2, title: 'b', num1: '3.004' });
  await scan({ id: 7, cptitle: '口罩', unitname: '盒', listcount: 2 }, { id: 1, title: 'a', num1: '4.004' });
  expect(foot()).toBe('口罩−+盒数量7.00扫描完毕(2)');

  await scan({ msg: '请扫描第二个条码', cptitle: '支架<DN50>', DiText: 'DI9' });
  expect(foot()).toBe('支架<DN50>');
  await scan({ msg: '序列号重复', cptitle: '支架' });
  const second = await scan({ id: 9, cptitle: '支架', num1: 1, listcount: 3 }, { id: 3, num1: '1' });
  expect(second).toMatchObject({
    url: `${folder}DirectKuinScan.ashx?fromtype=kuinbill`,
    values: { DiText: 'DI9', CurrentUnitId: '', company: '0' },
  });

  document.querySelector<HTMLElement>('[aria-label=增加]')!.click();
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  finish();
  await vi.waitFor(() => expect(lastRequest().values).toMatchObject({ num1: '2.00', scanType: '0' }));
  expect(lastRequest().values).not.toHaveProperty('sort1');
  expect(valueOf('lines')).toContain('3\u0001\u0003\u0001\u00032.00\u0001\u0003');
});

const boxed = {
  isOpAssistUnit: 'True',
  isOpenAssistUnitConversion: 'True',
  assistunitname: '箱',
  assistunit: 3,
};

test('goods that go out are counted in their other unit, too, and the form hears of them when they are stored', async () => {
  open(new DispatchScan(), StockOutBar);
  const told = vi.spyOn(app, 'sendMessage');
  await scan({ id: 7, cptitle: '螺栓', num1: 4, bl: 0.5, ...boxed }, { id: 1, num1: '4' });
  expect(foot()).toContain('辅助单位：箱辅助数量：');
  document.querySelector<HTMLElement>('[aria-label=增加]')!.click();
  expect(told).not.toHaveBeenCalledWith('kuoutexec');

  // What the server says without ending the scan leaves it open.
  const end = vi.spyOn(window.scanOverlay!, 'end');
  const scripttext = 'window.ListView.SVR_ShowCellsVerifyInfo("Scanflist","0","num1","超出库存")';
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
  finish();
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith('kuoutexec'));
  await new Promise((done) => void setTimeout(done));
  expect(end).not.toHaveBeenCalled();

  told.mockClear();
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  finish();
  await vi.waitFor(() =>
    expect(lastRequest().values).toMatchObject({ assistnum: '2.50', assistunit: 3, num1: '5.00' }),
  );
  expect(valueOf('lines')).toContain('5.00\u0001\u00032.50');
  await vi.waitFor(() => expect(end).toHaveBeenCalled());
  expect(told).toHaveBeenCalledWith('kuoutexec');
});

test('an application has its lines with each code, and nothing more to store', async () => {
  open(new ApplicationScan());
  await scan({ InsertId: 5, cptitle: '螺栓', num1: 1, msg: 'x', listcount: 1 }, { id: 1, num1: '2' });
  expect(foot()).toContain('数量2.00扫码完毕');
  document.querySelector<HTMLElement>('[aria-label=增加]')!.click();
  const { length } = vi.mocked(post).mock.calls;
  const told = vi.spyOn(app, 'sendMessage');
  finish();
  await flushPromises();
  expect(post).toHaveBeenCalledTimes(length);
  // The server learns what was changed last from the form.
  expect(told.mock.calls).toEqual([['kuoutexec'], ['kuoutbill_quantity', { id: 1, quantity: '3.00' }]]);
});
