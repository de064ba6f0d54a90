import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { pagePlaces } from '@/document/numbers';
import { question } from '@/frame/fake-bill';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { detailGroup } from './fake-editor';
import { scanInto, ScanList, type ScannedRow, type ScanSummary } from './scan-list';
import type { ScanOverlay } from './scan-overlay';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const back = vi.fn();
let sent: string[];
let list: ScanList;

const draw = (_view: unknown, given: { list: ScanList }) => ({ list } = given);

/** The rows that would be posted. */
const rows = () => {
  const text = Bill.NetVerGetBillCBParams().get('lines') as string;
  return text.split('\u0002\u0004').slice(1).map((row) => row.split('\u0001\u0003').join(' ')); // prettier-ignore
};

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  back.mockReset();
  const columns = Object.fromEntries(
    ['ID', 'title', 'num1', 'unitname'].map((name) => [name, { cansave: 1 as const }]),
  );
  const bill = { groups: [detailGroup(columns, [])] };
  const qvml = {
    header: { numberbit: 2 },
    body: { bill },
    url: 'http://erp/scan.ashx?a=1',
    cbName: 'refresh',
  };
  openFakePage({ qvml }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  Bill.dot = pagePlaces();
  sent = [];
  app.sendMessage = (name) => sent.push(name);
  window.scanOverlay = { end: back, draw } as unknown as ScanOverlay;
  const script = scanInto(new ScanList());
  privateScript(script);
  script.commands!.AddScanfItem!({ num1: '0.00', money1: '0.00', listcount: 0 } as never);
});

const brings = (summary: ScanSummary, row?: ScannedRow): PageDocument => ({
  header: {},
  body: {
    callback: {
      scripttext: `var __js_v_vr1=${JSON.stringify(summary)};;var __js_v_vr2=${JSON.stringify(row ?? null)};;window.AddScanfItem(__js_v_vr1,__js_v_vr2)`,
    },
  },
});
const scanned = (id: Cell, num1: string, total: string, listcount: number) =>
  brings(
    { num1: total, money1: '9.00', listcount },
    { id: id as string, title: `产品${id}`, num1, unitname: '个' },
  );

const scan = async (code: string, answer: PageDocument) => {
  vi.mocked(post).mockResolvedValueOnce(answer);
  await list.takeCode(code);
};
const totals = () => [list.quantity?.datas.value, list.total, list.amount];

test('each code brings its line; one that is there already takes its place', async () => {
  expect([totals(), sent]).toEqual([[undefined, '0.00', '0.00'], ['refresh']]);
  await scan('a', scanned(1, '1.000000000000', '1.00', 1));
  await scan('b', scanned(2, '3', '4.00', 2));
  await scan('a', scanned('1', '2', '5.00', 2));
  expect(rows()).toEqual(['1 产品1 2.00 个', '2 产品2 3.00 个']);
  expect(totals()).toEqual(['2.00', '5.00', '9.00']);
  expect(sent).toHaveLength(4);
  await scan('c', brings(null as never));
  expect([totals(), list.count]).toEqual([[undefined, '', undefined], 0]);
});

test('where no column names the lines, each one is added', async () => {
  windowDocument()!.body.bill!.groups![0]!.fields[0]!.listview!.headers[0]!.dbname = 'code';
  for (const title of ['a', 'b']) await scan(title, brings({}, { title, num1: 1 }));
  list.quantity!.step(1);
  expect(rows()).toEqual([' a 1.00 ', ' b 1.00 ']);
});

test('what the stepper or the keys make of the quantity is shown, stored and posted', async () => {
  await scan('b', scanned(2, '5', '5.00', 1));
  await scan('a', scanned(1, '1', '6.00', 2));
  const quantity = list.quantity!;
  quantity.step(1);
  expect([rows()[1], totals()]).toEqual(['1 产品1 2.00 个', ['2.00', '7.00', '']]);
  for (const _ of '123') quantity.step(-1);
  expect([rows()[1], totals()]).toEqual(['1 产品1 0.00 个', ['0.00', '5.00', '']]);

  vi.useFakeTimers();
  quantity.focus();
  quantity.typed = '';
  expect(rows()[1]).toBe('1 产品1 0.00 个');
  quantity.typed = '1.504';
  expect([rows()[1], totals()]).toEqual(['1 产品1 1.504 个', ['1.504', '6.50', '']]);
  vi.advanceTimersByTime(1000);
  quantity.format();
  vi.useRealTimers();
  expect([rows(), totals()]).toEqual([
    ['2 产品2 5.00 个', '1 产品1 1.50 个'],
    ['1.50', '6.50', ''],
  ]);

  quantity.focus();
  quantity.typed = '-5';
  expect([quantity.typed, rows()[1]]).toEqual(['-5', '1 产品1 1.50 个']);
  quantity.format();
  expect([quantity.typed, rows()[1]]).toEqual(['1.50', '1 产品1 1.50 个']);
});

test('a total with a comma at each thousand goes on from there', async () => {
  await scan('a', scanned(1, '1,200.00', '1,234.00', 2));
  list.quantity!.step(1);
  expect(totals()).toEqual(['1201.00', '1235.00', '']);
});

test('codes are shown at once, and posted in order with what the one before has brought; finishing waits', async () => {
  const answers: ((answer: PageDocument) => void)[] = [];
  vi.mocked(post).mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)));
  const codes = [list.takeCode('a'), list.takeCode('b')];
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  expect(document.querySelector('.read-code')?.textContent).toMatch(/b.*2/);
  const isFinished = list.finish();
  answers[0]!(scanned(1, '1', '1.00', 1));
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  const { url, cmdkey, pairs } = lastRequest();
  expect([url, cmdkey]).toEqual(['http://erp/scan.ashx?a=1', 'sys.global.pagescanfcallback']);
  expect(valueOf('lines')).toContain('产品1');
  expect(pairs.slice(-5).map((pair) => pair.join('='))).toEqual([
    '__srcdbname=sys_global_pages',
    '__currcodetext=b',
    '__cmdtag=__sys_global_pagescanfcallback',
    '__msgid=sys.global.pagescanfcallback',
    'scanType=0',
  ]);
  answers[1]!(scanned(2, '1', '2.00', 2));
  await Promise.all(codes);
  await vi.waitFor(() => expect(answers).toHaveLength(3));
  expect(vi.mocked(post).mock.lastCall![1]).toMatch(/SysBillSave.*产品1.*产品2/s);
  expect(back).not.toHaveBeenCalled();
  answers[2]!(script(''));
  await isFinished;
  expect([rows().length, list.isBusy, back.mock.calls.length]).toEqual([2, false, 1]);
});

const notice = () => document.querySelector('[role=alert]');

test('codes that the server has not taken are named until they are sent again', async () => {
  sent = [];
  // The server has counted one all the same, on a line that is new.
  app.addMessageEvent = (_name, take) => take({ 1: 0 } as never);
  vi.mocked(post)
    .mockRejectedValueOnce(new Error('no network'))
    .mockRejectedValueOnce('请重新登录')
    .mockResolvedValueOnce('<html>' as never);
  const codes = ['a', 'b', 'c'].map((code) => list.takeCode(code));
  await Promise.all([...codes, list.finish()]);
  expect(notice()?.textContent).toContain('a、b、c');
  // After a refusal there is nothing new to see.
  expect([sent, list.isBusy]).toEqual([['refresh_lost', 'refresh_lost'], false]);
  expect(rows()).toEqual(['1  0 ']);

  vi.mocked(post)
    .mockResolvedValueOnce(scanned(1, '1', '1.00', 1))
    .mockResolvedValueOnce(scanned(2, '1', '2.00', 2))
    .mockRejectedValueOnce('停用');
  list.codes.sendAgain();
  await vi.waitFor(() => expect(list.isBusy).toBe(false));
  expect([rows().length, notice()?.querySelector('strong')?.textContent]).toEqual([2, 'c']);
  list.codes.letGo();
  await nextTick();
  expect(notice()).toBeNull();
});

test('nothing goes out while the form can’t tell whether a lost code counts', async () => {
  const tells = vi
    .fn()
    .mockReturnValueOnce('unknown')
    .mockReturnValueOnce('unknown')
    .mockReturnValue({ 1: 0 });
  app.addMessageEvent = (_name, take) => take(tells() as never);
  vi.mocked(post)
    .mockRejectedValueOnce(new Error('no network'))
    .mockResolvedValue(scanned(1, '1', '1.00', 1));
  await Promise.all(['a', 'b'].map((code) => list.takeCode(code)));
  expect(notice()?.querySelector('strong')?.textContent).toBe('a、b');
  expect(post).toHaveBeenCalledOnce();
  // The server learns that the line had no pieces before.
  await list.takeCode('c');
  expect(String(valueOf('lines')).split('\u0002\u0004')[1]).toBe('1\u0001\u0003\u0001\u00030\u0001\u0003');
  list.codes.letGo();
});

const script = (scripttext: string): PageDocument => ({ header: {}, body: { callback: { scripttext } } });

test.each<[string, answer: unknown, tells: string[], closes: boolean, isRefused?: boolean]>([
  ['is taken', script(''), ['refresh'], true],
  ['is taken with a word', script('ui.toast("保存成功")'), ['refresh'], true],
  ['is refused by the server', '库存不足', [], false, true],
  ['is refused by a script', script('ui.toast("库存不足")'), [], false],
  ['has an empty answer', undefined, ['refresh'], false],
  ['has a page for an answer', '<html>', ['refresh'], false],
])('finishing: the scan %s', async (_case, answer, tells, closes, isRefused) => {
  await scan('a', scanned(1, '2', '2.00', 1));
  sent = [];
  vi.mocked(post).mockImplementationOnce(async () => {
    if (isRefused) throw answer;
    return answer;
  });
  await list.finish();
  const { cmdkey, pairs } = lastRequest();
  expect([cmdkey, pairs.slice(-3)]).toEqual([
    'SysBillSave',
    [
      ['scanType', '0'],
      ['priceAfterTax', '0'],
      ['num1', '2.00'],
    ],
  ]);
  expect([back.mock.calls.length, sent]).toEqual([closes ? 1 : 0, tells]);
  expect([rows(), list.isBusy]).toEqual([['1 产品1 2.00 个'], false]);
});

test('the server may ask about a code, and before it stores what was scanned', async () => {
  const asks = question('超出订单，继续吗？', 's1');
  const asked = vi.fn<typeof ui.confirm>().mockResolvedValueOnce('cancel').mockResolvedValue('confirm');
  ui.confirm = asked;
  vi.mocked(post).mockResolvedValueOnce(asks);
  await list.takeCode('a');
  expect([rows(), notice()?.querySelector('strong')?.textContent]).toEqual([[], 'a']);
  vi.mocked(post)
    .mockResolvedValueOnce(asks)
    .mockResolvedValueOnce(scanned(1, '1', '1.00', 1));
  await list.takeCode('a');
  expect(rows()).toHaveLength(1);
  vi.mocked(post).mockResolvedValueOnce(asks).mockResolvedValueOnce(script(''));
  await list.finish();
  expect(valueOf('sysbreakscriptitem_s1')).toBe('1');
  expect([asked.mock.calls.length, back.mock.calls.length]).toEqual([3, 1]);
});

test('a code that is read while the scan is being finished keeps the page open', async () => {
  vi.mocked(post)
    .mockResolvedValueOnce(script(''))
    .mockResolvedValueOnce(scanned(1, '1', '1.00', 1));
  await Promise.all([list.finish(), list.finish(), list.takeCode('a')]);
  expect([post, back].map((spy) => vi.mocked(spy).mock.calls.length)).toEqual([2, 0]);
  expect(rows()).toHaveLength(1);
});
