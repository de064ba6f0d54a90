/*
 * Runs a move scan on a fake page with faked posts, once as taken from a warehouse and once for an
 * application. Each run goes through one session in order: finishing with nothing scanned, a code
 * that is answered, a code whose request fails, a changed quantity, and finishing again. The
 * values of the request and the messages to the form are checked on the way.
 */
import { flushPromises } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { installScanOverlay, ScanOverlay } from '@/editor/scan-overlay';
import ScanOverlayView from '@/editor/ScanOverlay.vue';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { forApplication, fromWarehouse, moveScan } from './move-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const tap = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();
const FINISH = '.scan-totals > button';

beforeEach(() => {
  vi.restoreAllMocks();
  vi.mocked(post).mockReset();
  window.scanOverlay = undefined;
  document.body.innerHTML = '<div id="app"></div>';
});

test.each([
  [fromWarehouse, 'Id', { company: '0', Ck1: 'a&b' }, 2, '2.00'],
  [forApplication, 'Row_Id', { company: '0' }, 0, '2'],
])(
  'the form gets the quantities that were changed, and nothing where nothing was scanned',
  async (kind, key, query, numberbit, stepped) => {
    // The address holds Ck1 encoded, and the request must carry it decoded, as a&b. It has no
    // company, which is therefore sent as 0.
    const qvml = { header: { numberbit }, body: { bill: { groups: [] } }, url: 'http://erp/Scan.ashx?Ck1=a%26b', cbName: 'kumovebill' }; // prettier-ignore
    openFakePage({ qvml } as object, { hosturl: 'http://erp/sysa' });
    installDocumentHelpers();
    privateScript(moveScan(kind));
    installScanOverlay(new ScanOverlay(), ScanOverlayView);
    window.onPageLoad!();
    window.loadScript();
    // Stubbed, so that the page stays in use after the first tap on the finish button.
    vi.spyOn(window.scanOverlay!, 'back').mockReturnValue();
    const sent = vi.spyOn(app, 'sendMessage');
    await flushPromises();
    tap(FINISH);
    await flushPromises();
    // No answer has brought a list yet, so there is nothing to store.
    expect(sent).not.toHaveBeenCalled();

    const list = JSON.stringify([{ [key]: 3, Num1: 4 }, { [key]: 7, Num1: 1 }]); // prettier-ignore
    const scripttext = [
      'window.AddScanfItem({"id":"7","title":"轴承","num1":1,"unitname":"套"},{"id":7,"num1":5,"listcount":2})',
      `window.UpdateScanListData('${list}')`,
      `window.UpdateScanAddData('added')`,
    ].join(';');
    vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } } as PageDocument);
    window.getResult('690');
    await flushPromises();
    const { values } = lastRequest();
    expect(values).toMatchObject({ ...query, listData: '[]' });
    // toMatchObject lets additional values pass, so the absence of Ck1 needs a check of its own.
    expect('Ck1' in values).toBe('Ck1' in query);
    expect(sent.mock.calls).toEqual([['window.UpdateScanListData', list], ['kumovebill', 'added']]); // prettier-ignore

    vi.mocked(post).mockRejectedValueOnce(new AxiosError('Network Error'));
    window.getResult('691');
    await flushPromises();
    expect(document.querySelector('.missed-codes')!.textContent).toContain('691');
    tap('.missed-codes > button');

    tap('[aria-label=增加]');
    await flushPromises();
    // Once a quantity is changed, the lines are summed, 4 + 2, and the 5 from the server no longer
    // counts.
    expect(document.querySelector('.scan-totals')!.textContent).toMatch(/数量\s*6/);
    tap(FINISH);
    await flushPromises();
    const changed = JSON.stringify([{ [key]: 3, Num1: 4 }, { [key]: 7, Num1: stepped }]); // prettier-ignore
    expect(sent.mock.lastCall).toEqual(['sacnSavekumovebill', changed]);
  },
);
