import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { installScanOverlay, ScanOverlay } from '@/editor/scan-overlay';
import ScanOverlayView from '@/editor/ScanOverlay.vue';
import { openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest, valueOf } from '@/shell/fake-post';
import type { CallbackRecord, Cell, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { receiptForm } from './receipt-form';
import { receiptScan } from './receipt-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/SYSN/uview/buy/shouhuo/';
const SCAN = `${folder}MobileGoodsScan.ashx?GYS=57`;

const columns = { orderDetailId: { cansave: 1 }, title: {}, num1: { cansave: 1 } } as const;
const lines = (...rows: Cell[][]) => detailGroup(columns, rows, { dbname: 'shouhuolist' });

const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);
const runs = (...args: unknown[]) =>
  answers({ scripttext: `window.AddScanfItem(${args.map((arg) => JSON.stringify(arg)).join()})` });

const line = (orderDetailId: number, Num: number, more = {}) => ({
  orderDetailId,
  Num,
  Cgtitle: `采购${orderDetailId}`,
  ptitle: '轴承',
  UnitName: '套',
  ...more,
});

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  window.scanOverlay = undefined;
});

function openForm(rows: Cell[][] = []): EditorPage {
  const head = { fields: [{ dbname: 'gys', value: 57 }, { dbname: 'Title', value: '到货', text: '到货' }] }; // prettier-ignore
  return openEditor(
    { groups: [head, lines(...rows)] },
    {
      url: `${folder}MobileGoodsAdd.ashx`,
      header: { virpath: '../../../../../' },
      script: () => privateScript(receiptForm()),
    },
  );
}

test('a code of the terminal that may mean several lines asks which; what fails is asked again as it was', async () => {
  const page = openForm();
  runs([line(1, 1, { own: 'x' }), line(2, 2.5)]);
  window.getResult('690');
  await flushPromises();
  expect(lastRequest()).toMatchObject({
    url: SCAN,
    values: { __currcodetext: '690', scanType: '0', company: '0' },
  });
  expect(page.sheet).toMatchObject({ isOpen: true, isAllTicked: false, count: 0 });

  const { choice } = page.sheet.rows!.given as {
    choice: { lines: { quantity: { step(by: number): void } }[] };
  };
  choice.lines[0]!.quantity.step(-1);
  choice.lines[1]!.quantity.step(-1);
  window.checkBoxSelect!(true);
  expect(page.sheet).toMatchObject({ isAllTicked: true, count: 2.5 });
  vi.mocked(post).mockRejectedValueOnce('服务器繁忙');
  window.confirmSelect!();
  expect(page.sheet.isOpen).toBe(false);
  await flushPromises();
  expect(page.sheet).toMatchObject({ isOpen: true, isAllTicked: true, count: 2.5 });

  runs(null, line(2, 1.5), 2.5, 2);
  answers({ newbill: { groups: [lines([1, '轴承', 1], [2, '轴承', 1.5])] } });
  window.confirmSelect!();
  await flushPromises();
  const { url, values } = allRequests().at(-2)!;
  expect(url).toBe(SCAN);
  expect(values).toMatchObject({ __msgid: 'SaveOkButtoninfo', buttontext: '确定' });
  expect(JSON.parse(values.shItem as string)).toEqual([
    line(1, '1.00' as never, { own: 'x' }),
    line(2, '1.50' as never),
  ]);
  expect(lastRequest().cmdkey).toBe('SYSBillFieldCallBack');
  expect([page.detailList.length, page.bottomTools.info]).toEqual([2, { nums: '2.50', price: 0 }]);
});

test('without a supplier nothing is scanned or opened', async () => {
  const page = openForm();
  page.bill.groups![0]!.fields[0]!.value = '0';
  window.getResult('690');
  page.scanAdd();
  page.sdAdd({ htmlattrs: 'Wait.ashx?GYS=@[gys]' });
  await flushPromises();
  expect(post).not.toHaveBeenCalled();
  expect(document.querySelector('.toast-box')?.textContent).toBe('请选择关联供应商');
});

test('the camera and the list of open lines work on the lines that the server knows', async () => {
  const page = openForm([[1, '轴承', 1]]);
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  answers({});
  page.scanAdd();
  await flushPromises();
  expect(lastRequest()).toMatchObject({ cmdkey: 'SYSBillFieldCallBack', values: { __billid: '' } });
  expect(LoadBillScanfBox.mock.lastCall![0]).toMatchObject({ url: SCAN, cbName: 'shouhuobillscan' });

  const sdSelect = vi.spyOn(page, 'sdSelect').mockResolvedValue();
  answers({});
  page.sdAdd({ title: '选择', htmlattrs: '/SYSN/Wait.ashx?GYS={@gys}' });
  await flushPromises();
  expect(sdSelect).toHaveBeenCalledWith(expect.objectContaining({ url: '/SYSN/Wait.ashx?GYS=57' }));

  // The last line takes the name of the receipt with it.
  window.deleteMxUpdate!();
  expect(page.bill.groups![0]!.fields[1]).toMatchObject({ value: '到货' });
  page.details.remove(page.detailList);
  window.deleteMxUpdate!();
  expect(page.bill.groups![0]!.fields[1]).toMatchObject({ value: '', text: '' });
});

const foot = () => document.querySelector('#main-content')!.textContent!.replace(/\s+/g, '');
const tap = (label: string) => document.querySelector<HTMLElement>(`[aria-label=${label}]`)!.click();

test('over the camera each code brings a line, whose quantity goes with the next one', async () => {
  const bill = { groups: [lines([9, '电机', 11])] };
  const qvml = { header: { numberbit: 2 }, body: { bill }, url: SCAN, cbName: 'shouhuobillscan' };
  openFakePage({ qvml }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  privateScript(receiptScan());
  installScanOverlay(new ScanOverlay(), ScanOverlayView);
  window.onPageLoad!();
  window.loadScript();
  const back = vi.spyOn(window.scanOverlay!, 'back').mockReturnValue();
  await flushPromises();
  expect(foot()).toBe('数量0.00扫描完毕(0)');

  // The total is that of the server, until the user changes a quantity.
  runs(null, line(1, 2), 13, 1);
  window.getResult('a');
  await flushPromises();
  expect(foot()).toBe('轴承−+套数量13.00扫描完毕(1)');
  tap('减少');
  tap('减少');
  await flushPromises();
  expect(foot()).toBe('轴承−+套数量12.00扫描完毕(1)');

  runs(null, line(2, 3), '15', 2);
  window.getResult('b');
  await flushPromises();
  expect(lastRequest().values).toMatchObject({
    __currcodetext: 'b',
    orderDetailId: 1,
    Num: '1.00',
    scanType: '0',
  });
  tap('增加');
  await flushPromises();
  expect(foot()).toBe('轴承−+套数量16.00扫描完毕(2)');

  const input = document.querySelector<HTMLInputElement>('.scan-quantity input')!;
  input.focus();
  input.value = '-5';
  input.dispatchEvent(new Event('input'));
  input.blur();
  await flushPromises();
  expect(input.value).toBe('3.00');
  tap('增加');

  answers({});
  document.querySelector<HTMLElement>('.scan-totals > button')!.click();
  await flushPromises();
  expect(lastRequest()).toMatchObject({
    url: SCAN,
    cmdkey: 'SysBillSave',
    values: { priceAfterTax: '0', orderDetailId: 2, Num: '4.00' },
  });
  expect((valueOf('shouhuolist') as string).split('\u0002\u0004')).toHaveLength(4);
  expect(back).toHaveBeenCalledOnce();
});
