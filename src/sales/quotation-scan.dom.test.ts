import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { detailGroup } from '@/editor/fake-editor';
import { scanInto, type ScanList, type ScannedRow } from '@/editor/scan-list';
import { installScanOverlay, ScanOverlay } from '@/editor/scan-overlay';
import ScanOverlayView from '@/editor/ScanOverlay.vue';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { Field, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { OfferScan, ProjectScan, QuotationScan } from './quotation-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/sales/price/';
const own = `${folder}PriceMobileBillScan.ashx?fromtype=priceofferbill&company=5&pnum=1`;

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

function open(scan: ScanList, header: PageDocument['header'], fields: Field[] = []): void {
  const saved = { cansave: 1 } as const;
  const bill = { groups: [{ fields }, detailGroup({ ID: saved, num1: saved }, [])] };
  openFakePage({ qvml: { header, body: { bill }, url: own, cbName: 'refresh' } as PageDocument });
  installDocumentHelpers();
  privateScript(scanInto(scan));
  installScanOverlay(new ScanOverlay(), ScanOverlayView);
  window.onPageLoad!();
}

/** Answers the next post, and gives what was posted. */
async function answered(act: () => void, scripttext = ''): Promise<Record<string, unknown>> {
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
  const before = vi.mocked(post).mock.calls.length;
  act();
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(before + 1));
  await new Promise((done) => void setTimeout(done));
  const { url, values } = lastRequest();
  return { url, ...values };
}

const scan = (row: ScannedRow) =>
  answered(
    () => window.getResult('code'),
    `window.AddScanfItem(${JSON.stringify({ num1: 3, money1: 45.5, listcount: 2 })},${JSON.stringify(row)})`,
  );
const tap = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();
const finish = () => answered(() => tap('.scan-totals > button'));
const input = () => document.querySelector<HTMLInputElement>('.scan-quantity input')!;
const line = (posted: Record<string, unknown>) => String(posted.lines).split('\u0002\u0004')[1];

const places = { numberbit: 2, moneybit: 2, pricebit: { comm: 3 } };
const bolt = { id: 7, title: '螺栓<b>M8</b>', num1: 2.5, priceAfterTax: 17, price1: 15 };

test('a quotation shows whole pieces; a fraction stays until somebody changes the quantity', async () => {
  open(new QuotationScan(), places, [{ dbname: 'company', value: 5 }]);
  expect(await scan(bolt)).toMatchObject({
    url: `${folder}PriceMobileBillScan.ashx?fromtype=pricebill&company=&invoiceType=0`,
    company: '5',
    invoiceType: '0',
  });
  const foot = document.querySelector('#main-content')!;
  expect(foot.textContent!.replace(/\s+/g, '')).toBe('螺栓M8￥17.000−+数量3￥45.5扫描完毕(2)');
  expect(input().value).toBe('2');
  input().dispatchEvent(new Event('focus'));
  input().dispatchEvent(new Event('blur'));
  const stored = await finish();
  expect([stored.url, stored.num1, line(stored)]).toEqual([own, '2.50', '7\u0001\u00032.50']);

  await scan(bolt);
  tap('[aria-label=增加]');
  const changed = await finish();
  expect([changed.num1, line(changed)]).toEqual(['3.00', '7\u0001\u00033.00']);
});

test('a project shows the decimals, and keeps the quantity as it was sent', async () => {
  open(new ProjectScan(), { ...places, moneybit: 0 });
  expect(await scan(bolt)).toMatchObject({ url: own, scanType: '0' });
  expect([input().value, document.querySelector('.scan-price')!.textContent]).toEqual(['2.50', '￥15']);
  const stored = await finish();
  expect([stored.num1, line(stored)]).toEqual(['2.50', '7\u0001\u00032.5']);
});

test('the page of an offer, over the camera, knows the customer, and names a product that brings no line', async () => {
  open(new OfferScan(), places);
  const summary = JSON.stringify({ num1: 4, title: '轴承', listcount: 1 });
  const posted = await answered(() => window.getResult('code'), `window.AddScanfItem(${summary})`);
  expect(posted).toMatchObject({ url: own, company: '5', invoiceType: '0' });
  const foot = document.querySelector('#main-content')!;
  expect(foot.textContent!.replace(/\s+/g, '')).toBe('轴承−+数量4扫描完毕(1)');
  expect(input().value).toBe('4.00');
});
