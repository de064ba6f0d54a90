import { AxiosError } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
import { valueOf } from '@/shell/fake-post';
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
    {
      script: () =>
        privateScript({
          hooks: { loadScript: () => scan.start(form()), getResult: (code) => void scan.takeCode(code) },
        }),
    },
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

test('a tap on the camera waits for a line that is being deleted; a second one does nothing', async () => {
  const asked = vi.mocked(post).mockReset();
  const scan = open();
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  let goOn!: (answer: PageDocument) => void;
  asked.mockReturnValueOnce(new Promise((done) => (goOn = done))).mockResolvedValue({ header: {}, body: {} });
  form().deletePd(form().detailList[0]!, 0);
  void form().sureDelete();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
  const taps = [scan.openCamera(), scan.openCamera()];
  goOn({ header: {}, body: { callback: { scripttext: '' } } });
  await Promise.all(taps);
  expect(LoadBillScanfBox).toHaveBeenCalledOnce();
  // The line has left.
  expect(valueOf('lines')).toBe('id\u0001\u0003num1');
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

test('a server that answers, but never with lines, doesn’t hold the form for good', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  const asked = vi.mocked(post).mockReset();
  const scan = open();
  asked.mockRejectedValue(new AxiosError('gone', 'ERR_NETWORK'));
  scan.refresh();
  await vi.advanceTimersByTimeAsync(10_000);
  const confirm = vi.spyOn(ui, 'confirm').mockResolvedValue('cancel');
  expect([await completeForm(), await completeForm()]).toEqual([false, false]);
  expect(confirm).not.toHaveBeenCalled();
  asked.mockRejectedValue(new AxiosError('500', 'ERR_BAD_RESPONSE'));
  const saves = [await completeForm(), await completeForm(), await completeForm()];
  expect(confirm).toHaveBeenCalledExactlyOnceWith('明细没有添加成功，是否重试？', expect.anything());
  // Who does without them looks at the form first.
  expect(saves).toEqual([false, false, true]);
});

test('a server that refuses the lines doesn’t have the form saved without them, nor without the next code', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  const asked = vi.mocked(post).mockReset().mockRejectedValue('服务器繁忙');
  const scan = open();
  const confirm = vi.spyOn(ui, 'confirm').mockResolvedValue('cancel');
  scan.refresh();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await completeForm()).toBe(false);
  expect(confirm).toHaveBeenCalledOnce();

  scan.refresh();
  await scan.takeCode('690');
  asked.mockReset();
  brings(1);
  expect(await completeForm()).toBe(false);
  expect(document.querySelector('.toast-box')?.textContent).toBe('扫描失败 690');
  document.querySelector<HTMLElement>('.missed-codes > button')!.click();
  expect(await completeForm()).toBe(true);
});

test('a refused code that is sent again is waited for, also behind another one', async () => {
  const asked = vi.mocked(post).mockReset().mockRejectedValueOnce('服务器繁忙');
  const scan = open();
  await scan.takeCode('1');
  let answer!: (document: PageDocument) => void;
  asked
    .mockReturnValueOnce(new Promise((done) => (answer = done)))
    .mockResolvedValue({ header: {}, body: {} });
  void scan.takeCode('2');
  await vi
    .waitUntil(() => document.querySelector<HTMLElement>('.missed-again'))
    .then((again) => again!.click());
  const saved = completeForm();
  answer({ header: {}, body: {} });
  expect(await saved).toBe(true);
  expect([asked.mock.calls.length, valueOf('__currcodetext')]).toEqual([3, '1']);
});
