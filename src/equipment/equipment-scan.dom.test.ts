/*
 * Checks what a scanned code leads to: which address is asked, and what the page does with the
 * answer. `post` is mocked, and the functions that show, send or close something are replaced by
 * recorders that write to the shared list `seen`. `effects` returns that list and empties it, so
 * each comparison covers just what happened since the one before, in its order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { machineScan, scanPart } from './equipment-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const server = 'http://erp/extrasys/mesb';
const seen: unknown[][] = [];
const note =
  (what: string) =>
  (...args: unknown[]) =>
    void seen.push([what, ...args.filter((arg) => arg !== undefined)]);

/** What has happened since the last look. */
const effects = () => seen.splice(0);
const answers = (data?: unknown) => posted.mockResolvedValueOnce({ body: { data } });

beforeEach(() => {
  // Two fields have the same name; the scan of a part is expected to send the value of the second.
  const fields = ['1', '7&8'].map((value) => ({ dbname: 'equipmentId', value }));
  const groups = [{ dbname: 'base', fields }];
  const qvml = {
    header: {},
    body: { model: 'report', action: 'init', bill: { groups } },
    url: `${server}/a`,
  };
  openFakePage({ qvml }, { hosturl: 'http://erp/sysa' });
  posted.mockReset();
  app.sendMessage = note('message');
  ui.toast = note('toast');
  ui.showToast = note('error');
  ui.close = note('close soon');
  // push returns the new length, which is at least 1, so the page counts as opened.
  ui.CQVMLPageHandle = async (_answer, url) => Boolean(seen.push(['page', url]));
  currentWindow()!.close = note('close');
  effects();
});

// In the path `?` and `#` are escaped, as they would end it, while spaces, slashes and `&` stay.
// Two dots are accepted as long as they are not a whole step of the path, as in `a..b`.
test.each([
  ['SB 01/2', '/SB 01/2'],
  ['SB?x=1#2&3', '/SB%3Fx=1%232&3'],
  ['HTTP', '/HTTP'],
  ['a..b', '/a..b'],
  ['a..;/;..', '/a..;/;..'],
])('the code %s goes to the service as it is, and nowhere else', async (code, path) => {
  answers('ui.toast("?")');
  await machineScan('scan').getResult(code);
  expect(posted.mock.lastCall?.[0]).toBe(`${server}/scan${path}`);
});

test('codes that lead elsewhere are refused, and links where the server knows none', async () => {
  const [plain, links] = [machineScan('scan'), machineScan('scan', { takesLinks: true })];
  await plain.getResult('');
  expect(effects()).toEqual([]);
  // Seven codes are refused here and one link below, which makes the eight toasts; the empty code
  // before them gives none. In the link, `%2E.` is another way to write two dots.
  for (const code of ['http://a/b', 'SBhttp', '../../sysa/x', 'a/..?b', '..\\x', '..\x1d', '..;/..;/x'])
    await plain.getResult(code);
  await links.getResult('http://a/%2E./b');
  expect(effects()).toEqual(Array.from({ length: 8 }, () => ['toast', '请扫描正确识别码']));
  expect(posted).not.toHaveBeenCalled();

  answers('search("1")');
  await links.getResult('http://a/b?c=1&d=%20');
  expect(posted.mock.lastCall?.[0]).toBe(`${server}/scan/http://a/b?c=1&d=%20`);
});

test('a notice leaves the camera on; the first other answer ends the scan', async () => {
  const { getResult } = machineScan('scan');
  answers('ui.toast("无此设备")');
  await getResult('A');
  expect(effects()).toEqual([['toast', '无此设备']]);
  // An answer without data and a lost request end in the same toast, and neither closes the
  // camera.
  posted.mockResolvedValueOnce({});
  posted.mockRejectedValueOnce(new Error('lost'));
  await getResult('A');
  await getResult('A');
  expect(effects()).toEqual([['toast', '访问不太顺畅，请稍后再试']]);

  answers('search("1")');
  answers('search("1")');
  // Both scans run at once and both get an answer, but only one message is sent, before the window
  // closes.
  await Promise.all([getResult('A'), getResult('A')]);
  expect(effects()).toEqual([['message', 'mes', 'search("1")'], ['close']]);
});

test('a part is looked for in the machine of the form', async () => {
  answers(['part', 1]);
  await scanPart('P&1+');
  // In a query `&` and `+` need escaping too: a bare `&` would begin another parameter, and `+`
  // can be read as a space.
  expect(posted.mock.lastCall?.[0]).toBe(`${server}/appEquipment/structureScan?id=7%268&num=P%261%2B`);
  expect(effects()).toEqual([['message', 'mesSelectProduct', ['part', 1]], ['close']]);
});

async function open(givesWay: boolean, answer: object): Promise<unknown[][]> {
  posted.mockResolvedValueOnce(answer);
  machineScan('scan', { givesWay }).jumpUrl('/a?id=1');
  await vi.waitFor(() => expect(seen.length).toBeGreaterThan(0));
  return effects();
}

test('the page of a machine opens, and takes the place of the form that has scanned it', async () => {
  const opened = { header: { status: 0 }, body: { model: 'bill' } };
  const refused = { header: { status: '0' }, body: { message: { text: '已完成' } } };
  expect(await open(false, opened)).toEqual([['page', `${server}/a?id=1`]]);
  // A refusal shows its message and closes nothing, even where the form would give way; below, the
  // form closes only after the page was opened.
  expect(await open(true, refused)).toEqual([['error', '已完成', 'error']]);
  expect(await open(true, opened)).toEqual([['page', `${server}/a?id=1`], ['close soon']]);
});
