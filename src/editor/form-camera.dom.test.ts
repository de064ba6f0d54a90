import { AxiosError } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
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
afterEach(() => void vi.useRealTimers());

/** Opens a form with one bolt. */
function open(): FormScan {
  const scan = new FormScan({ fromtype: 'stock', message: 'scanned', codePage: 'Scan.ashx' });
  openEditor(
    { caption: '入库', groups: [bolts(1)] },
    { script: () => privateScript({ hooks: { loadScript: () => scan.start(form()) } }) },
  );
  return scan;
}

test('a quantity that the form had missed doesn’t pass for pieces that the camera has counted since', async () => {
  const scan = open();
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

const quantity = () => Number(form().detailList[0]!.infos.pNum.value);

test('a form without its lines isn’t saved before they are there, and as the user has seen them', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  const asked = vi.mocked(post).mockReset();
  const scan = open();
  const miss = async () => {
    asked.mockRejectedValueOnce(new AxiosError('The network is gone'));
    asked.mockRejectedValueOnce(new AxiosError('The network is gone'));
    scan.refresh();
    await vi.advanceTimersByTimeAsync(60_000);
  };
  await miss();
  asked.mockImplementationOnce(() => {
    app.loginOut('请重新登录');
    return Promise.reject('请重新登录');
  });
  expect([await completeForm(), quantity()]).toEqual([false, 1]);
  brings(42);
  expect([await completeForm(), quantity()]).toEqual([false, 42]);
  expect(document.querySelector('.toast-box')?.textContent).toContain('已变更，请核对后重试');
  expect(await completeForm()).toBe(true);

  await miss();
  brings(42);
  expect(await completeForm()).toBe(true);
  expect(asked).toHaveBeenCalledTimes(7);
});
