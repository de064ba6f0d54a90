import { expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { BillScan } from '@/editor/bill-scan';
import { scanScript } from '@/editor/editor-script';
import { installScanOverlay } from '@/editor/scan-overlay';
import { openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { reportStart } from './report-start';

function receive(name: string, data: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

const shown = () => document.querySelector('.read-code');

test('a code shows over the camera at once, and stays until the page below has its answer', async () => {
  const scripttext = 'ScanfItem={"TipMsg":"请扫工序码"}';
  openFakePage({ qvml: { markCb: 'read', scripttext, body: { bill: {} } } as unknown as PageDocument });
  installDocumentHelpers();
  installScanOverlay(new BillScan(), { render: () => null });
  scanScript(reportStart());
  window.onPageLoad!();
  expect(window.scanOverlay).toMatchObject({ tip: '请扫工序码', hasManualEntry: false });

  for (const code of ['GX001', 'GX002']) {
    receive('read', code);
    await vi.waitFor(() => expect(shown()?.textContent).toContain(code));
    expect(shown()!.classList).toContain('is-on-way');
    receive('scanResult', 'ui.toast("没有")');
    await vi.waitFor(() => expect(shown()!.classList).not.toContain('is-on-way'));
  }
});
