import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { WindowExtras } from '@/shell/surface';
import { type Call, calls, type Message, messages } from './log-kinds';
import { type LogEntry, type LogKind, PhoneLog } from './phone-log';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

let fake: FakePage;
const [toast, close, logOut] = [vi.fn(), vi.fn(), vi.fn()];

/** Opens an import for a phone whose log holds these entries. */
function open<Entry extends LogEntry>(kind: LogKind<Entry>, entries: Entry[], imported?: string) {
  const extras = { PhoneNumber: '139', Remark: 'callbox=t,ord=7' } as WindowExtras;
  fake = openFakePage(extras, {
    hosturl: 'http://erp.example/sysa',
    session: 's1',
    'sys.info.uploadcallurl': 'calls.asp',
    'sys.info.uploadsmsurl': 'sms.asp',
    'info.config.sn': 'SN9',
    ...(imported && { [kind.importedKey]: imported }),
  });
  Object.assign(ui, { toast, close });
  app.loginOut = logOut;
  const page = new PhoneLog(kind);
  page.onPageLoad();
  vi.advanceTimersByTime(100);
  expect(fake.sent()[1]).toEqual({ phoneNumber: '139' });
  fake.answer(fake.sent()[0], { message: { dataList: entries } });
  return page;
}

const answerWith = (text?: string) =>
  posted.mockResolvedValue({ header: { status: 0 }, body: { message: text && { text } } } as PageDocument);

const date = new Date(2024, 5, 7, 4, 5, 9).getTime();
const call = (id: number, type = '打入'): Call => ({ id, date, type, number: '139', duration: 12 });
const message = (id: number): Message => ({
  id,
  date: String(date),
  type: '3',
  number: '139',
  protocol: '0',
  body: '<b>"好"</b>',
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
});

test('calls that were imported before are left out; a number without any says so', () => {
  expect(open(calls, [call(1), call(11)], '11,2,').rows!.map(({ entry }) => entry.id)).toEqual([1]);
  expect(open(calls, [call(2)], '2,').rows).toEqual([]);
  expect(toast).not.toHaveBeenCalled();
  open(calls, []);
  expect(toast).toHaveBeenLastCalledWith('该号码暂无通话记录!');
});

test('the first hundred messages are listed, with those that were imported before', () => {
  const page = open(
    messages,
    Array.from({ length: 150 }, (_, id) => message(id)),
    '3,',
  );
  expect(page.rows).toHaveLength(100);
  expect(page.rows!.filter(({ isImported }) => isImported)).toMatchObject([
    { entry: { id: 3 }, type: '', body: '<b>"好"</b>' },
  ]);
});

test('all are ticked, and cleared again', () => {
  const page = open(calls, [call(1), call(2)]);
  const ticks = [0, 1].map(() => {
    page.selectall();
    return page.rows!.map(({ isTicked }) => isTicked);
  });
  expect(ticks).toEqual([
    [true, true],
    [false, false],
  ]);
});

describe('an upload', () => {
  test('sends the ticked entries as the server reads them, and remembers each once', async () => {
    answerWith('导入成功');
    const page = open(calls, [call(5), call(5, '转接'), call(6)], '1,');
    await page.uploadlog();
    expect([posted.mock.calls.length, toast.mock.lastCall]).toEqual([0, ['请选择要导入的通话记录']]);

    page.rows![0]!.isTicked = page.rows![1]!.isTicked = true;
    await page.uploadlog();
    const sent = {
      phone: '139',
      status: '1',
      time: '12',
      begin: '2024-06-07 04:05:09',
      path: '',
      size: 0,
      sn: 'SN9',
    };
    expect(lastRequest()).toEqual({
      url: 'http://erp.example/sysa/calls.asp',
      session: 's1',
      cmdkey: 'saveCallInfo',
      pairs: [
        ['remark', 'callbox=t,ord=7'],
        ['calldata', JSON.stringify([sent, { ...sent, status: '4' }])],
      ],
      values: expect.anything(),
    });
    expect(fake.store.CalllogID).toBe('1,5,');

    // Nobody sends the same twice while the page closes.
    await page.uploadlog();
    expect(posted).toHaveBeenCalledTimes(1);
    vi.advanceTimersByTime(3000);
    expect(close).toHaveBeenCalledTimes(1);
  });

  test('of messages keeps their text whole', async () => {
    answerWith('导入成功');
    const page = open(messages, [message(8)]);
    page.selectall();
    await page.uploadlog();
    const { url, pairs } = lastRequest();
    expect([url, JSON.parse(pairs[1]![1] as string)]).toEqual([
      'http://erp.example/sysa/sms.asp',
      [{ content: '<b>"好"</b>', type: '3', phone: '139', date: '2024-06-07 04:05:09', protocol: '0' }],
    ]);
    expect(fake.store.SmslogID).toBe('8,');
  });

  test('is remembered only when the server says that it imported', async () => {
    const page = open(calls, [call(5)]);
    page.selectall();
    posted.mockRejectedValueOnce('服务器繁忙');
    await page.uploadlog();
    answerWith();
    await page.uploadlog();
    vi.runAllTimers();
    expect([close.mock.calls.length, page.rows![0]!.isTicked]).toEqual([0, true]);
    answerWith('操作完成');
    await page.uploadlog();
    vi.advanceTimersByTime(3000);
    expect([close.mock.calls.length, toast.mock.lastCall, fake.store.CalllogID]).toEqual([
      1,
      ['操作完成'],
      undefined,
    ]);
  });

  test('without a header in its answer ends the log-in, once the user has read it', async () => {
    posted.mockResolvedValueOnce('<h1>404</h1>').mockResolvedValue({});
    const page = open(calls, [call(5)]);
    page.selectall();
    await page.uploadlog();
    expect(document.querySelector('.msg-btn')).toBeNull();
    await page.uploadlog();
    expect(logOut).not.toHaveBeenCalled();
    document.querySelector<HTMLElement>('.msg-btn')!.click();
    await vi.waitFor(() => expect(logOut).toHaveBeenCalledWith('状态异常，注销系统!'));
  });
});
