import { beforeEach, expect, test, vi } from 'vitest';
import { privateScript } from '@/shell/private-script';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { form } from './editor-script';
import { detailGroup, openEditor } from './fake-editor';
import { FormScan } from './form-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const bolts = (quantity: number) =>
  detailGroup({ '-id': { cansave: 1 }, title: {}, num1: { cansave: 1, display: 'editable' } }, [
    [1, '螺栓', quantity],
  ]);
const brings = (quantity: number) =>
  vi.mocked(post).mockResolvedValueOnce({
    header: {},
    body: { callback: { newbill: { groups: [bolts(quantity)] } } },
  } satisfies PageDocument);

beforeEach(() => vi.unstubAllGlobals());

test('a quantity that the form had missed doesn’t pass for pieces that the camera has counted since', async () => {
  const scan = new FormScan({ fromtype: 'stock', message: 'scanned', codePage: 'Scan.ashx' });
  openEditor(
    { caption: '入库', groups: [bolts(1)] },
    { script: () => privateScript({ hooks: { loadScript: () => scan.start(form()) } }) },
  );
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);

  vi.mocked(post).mockRejectedValueOnce(new Error('The network is gone'));
  scan.refresh();
  brings(7);
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  await scan.openCamera();
  expect(LoadBillScanfBox).toHaveBeenCalledOnce();

  const answer = vi.fn();
  app.addMessageEvent('reply', answer);
  brings(8);
  app.sendMessage('scanned_lost', 'reply');
  await vi.waitFor(() => {
    app.MessagePoll.TryRecSystemMessage();
    expect(answer).toHaveBeenCalledWith({ 1: 7 });
  });
});
