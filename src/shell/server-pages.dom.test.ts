import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { dialogMembers } from './dialogs';
import { openFakePage } from './fake-page';
import { lastRequest } from './fake-post';
import { tapMarkup } from './markup';
import type { PageDocument } from './page-document';
import { isClosing } from './refresh';
import { post } from './requests';
import { openServerPage } from './server-pages';
import { runServerScript } from './server-script';
import { currentWindow } from './surface';

vi.mock('./requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const [route, toast, close, message, refresh] = [vi.fn(), vi.fn(), vi.fn(), vi.fn(), vi.fn()];
const server = 'http://erp.example';
const document = (body: object = {}) => ({ header: { status: 0 }, body }) as PageDocument;

beforeEach(() => {
  vi.resetAllMocks();
  const qvml = { ...document(), url: `${server}/sysn/view/a/Page.ashx` };
  qvml.header.virpath = '../../../';
  openFakePage({ qvml }, { hosturl: `${server}/sysa` });
  Object.assign(ui, { CQVMLPageHandle: route, toast, close });
  Object.assign(app, { sendMessage: message, RefreshPage: refresh });
  window.Bill = { NetVerGetBillCBParams: () => ({ num1: 5 }) } as unknown as BillMembers;
  window.commitBillVeriffields = () => true;
});

afterEach(() => void vi.useRealTimers());

/** Lets the next request have an answer, and everything that follows happen. */
async function answering(answer: unknown, act: () => void) {
  posted.mockResolvedValue(answer as PageDocument);
  act();
  await new Promise((done) => void setTimeout(done));
}
const values = () => lastRequest().pairs.slice(1);

describe('a link in server markup', () => {
  test('posts the form and opens the answer', async () => {
    const answer = document();
    window.newApp = { editCbName: 'refresh-7' };
    await answering(answer, () => app.OpenUrl('SYSN/view/x.ashx?ord=7'));
    const url = `${server}//SYSN/view/x.ashx?ord=7`;
    expect(lastRequest()).toMatchObject({ url, model: 'bill', action: 'init' });
    expect(values()).toEqual([['num1', 5]]);
    expect(route).toHaveBeenCalledWith(answer, url);
    expect(answer.editCbName).toBe('refresh-7');
    await answering(answer, () => app.OpenUrl('../b/x.ashx'));
    expect(posted.mock.lastCall?.[0]).toBe(`${server}/sysn/view/b/x.ashx`);
  });

  test('only tells that the record was changed elsewhere, or what an alert says', async () => {
    const scripttext = 'app.RefreshPage("opener")';
    await answering(document({ callback: { scripttext } }), () => app.OpenUrl('x'));
    await answering({ ...document(), scripttext }, () => app.OpenUrl('x'));
    expect(refresh.mock.calls).toEqual([['opener'], ['opener']]);
    await answering('<script>alert("没有权限")</script>', () => app.OpenUrl('x'));
    expect(toast).toHaveBeenCalledWith('alert("没有权限")');
    expect(route).not.toHaveBeenCalled();
    app.OpenUrl('');
    expect(posted).toHaveBeenCalledTimes(3);
  });
});

test('a script that opens a page and closes its own waits for the answer of a slow server', async () => {
  ui.close = dialogMembers.close;
  const closed = vi.spyOn(currentWindow()!, 'close').mockReturnValue();
  vi.useFakeTimers();
  let answer!: (document: PageDocument) => void;
  posted.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  runServerScript('app.OpenUrl("next.ashx");ui.close()');
  await vi.advanceTimersByTimeAsync(30_000);
  expect([route, closed].map((call) => call.mock.calls.length)).toEqual([0, 0]);
  expect(isClosing()).toBe(true);
  answer(document());
  await vi.advanceTimersByTimeAsync(2000);
  expect([route, closed].map((call) => call.mock.calls.length)).toEqual([1, 1]);
});

test('on a slow server, the last of several taps opens its page, and opens it once', async () => {
  const answers: Record<string, (answer: PageDocument) => void> = {};
  posted.mockImplementation((url) => new Promise((resolve) => (answers[url] = resolve as never)));
  for (const url of ['a', 'b', 'b']) void openServerPage(url, '{}');
  expect(posted.mock.calls.map(([url]) => url)).toEqual(['a', 'b']);
  for (const url of ['b', 'a']) answers[url]!(document());
  await vi.waitFor(() => expect(route).toHaveBeenCalledOnce());
  expect(route).toHaveBeenCalledWith(document(), 'b');

  // A tap that is refused takes nothing away.
  void openServerPage('a', '{}');
  posted.mockRejectedValueOnce('busy');
  await openServerPage('b', '{}');
  answers.a!(document());
  await vi.waitFor(() => expect(route).toHaveBeenLastCalledWith(document(), 'a'));

  // Words in markup lead on, too, and may save.
  window.document.body.innerHTML = '<a url="Save.ashx">保存</a>';
  const link = window.document.body.firstElementChild!;
  link.addEventListener('click', tapMarkup);
  const before = posted.mock.calls.length;
  for (let taps = 0; taps < 2; taps++) link.dispatchEvent(new MouseEvent('click'));
  expect(posted).toHaveBeenCalledTimes(before + 1);
});

/** Taps the element that is the page's markup. */
const tap = (markup: string) => {
  window.document.body.innerHTML = markup;
  return answering(document(), () => ui.CQVMLPage(window.document.body.firstElementChild!));
};

test('a button in server markup posts and saves by its text', async () => {
  await tap('<a url="Save.ashx">保存并新增</a>');
  expect(posted.mock.lastCall?.[0]).toBe(`${server}/sysn/view/a/Save.ashx`);
  expect([lastRequest().cmdkey, values().length]).toEqual(['SysBillSave', 1]);
  await tap('<a url="Save.ashx"><b>确认</b></a>');
  expect([lastRequest().cmdkey, values().length]).toEqual([undefined, 1]);
  await tap('<a>查看</a>');
  expect(posted.mock.lastCall?.[0]).toBe(`${server}/sysn/view/a/Page.ashx`);
  expect(values()).toEqual([]);
  expect(route).toHaveBeenCalledTimes(3);
  window.commitBillVeriffields = () => false;
  await tap('<a url="Save.ashx">保存</a>');
  expect(posted).toHaveBeenCalledTimes(3);
});

test.each([
  ['StocktakingList.ashx', undefined, 'back to the list'],
  ['finace/list.ashx', undefined, 'back to the list'],
  ['BillList.ashx?a=1', 'self', 'back to the list'],
  ['BillList.ashx', undefined, 'on, closing the page'],
  ['Bill.ashx', null, 'on, closing the page'],
  ['MobilePayBackSureList.ashx', 'self', 'on, closing the page'],
  ['../../../SYSN/view/sales/price/PriceMobileList.ashx', 'self', 'on, closing the page'],
  ['Expenses/Reimbursement/PaySharing.ashx', undefined, 'on'],
])('ui.Redirect to %s (%s) leads %s', async (url, target, leads) => {
  await answering(document(), () => ui.Redirect(url, target));
  const [goesBack, closes] = [leads.startsWith('back'), leads !== 'on'];
  expect(message.mock.calls).toEqual(goesBack ? [['onRefreshMessage']] : []);
  expect([posted, route].map((call) => call.mock.calls.length)).toEqual(goesBack ? [0, 0] : [1, 1]);
  expect(close).toHaveBeenCalledTimes(closes ? 1 : 0);
});

test('ui.Redirect stays when the answer is only a notice', async () => {
  await answering(document({ callback: { scripttext: 'ui.toast("x")' } }), () => ui.Redirect('a.ashx'));
  expect(toast).toHaveBeenCalledWith('x');
  expect([route, close].some((call) => call.mock.calls.length)).toBe(false);
});

const question = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';window.confirm("超出预算，继续吗？")</ajaxscript>`;

/** Answers the question on the screen. */
const reply = (button: string, answer: unknown) => {
  const buttons = [...window.document.querySelectorAll<HTMLElement>('.msg-mask button')];
  return answering(answer, () => buttons.find(({ textContent }) => textContent === button)!.click());
};

test('questions of the server are asked, and the newest consent goes with the same values', async () => {
  const ask = () =>
    answering(question('s1'), () => window.layerConfirm('u', '{"datas":[{"id":"a","val":1}]}'));
  await ask();
  await reply('取消', undefined);
  expect(posted).toHaveBeenCalledOnce();
  expect(toast).not.toHaveBeenCalled();
  await ask();
  await reply('确定', question('s2'));
  await reply('确定', document({ message: { text: '成功' } }));
  const datas = [
    { id: 'a', val: 1 },
    { id: 'sysbreakscriptitem_s2', val: '1' },
  ];
  expect(posted).toHaveBeenLastCalledWith('u', JSON.stringify({ datas }));
  expect(toast).toHaveBeenCalledWith('成功');
});

const confirm = (body?: object) => answering({ header: {}, body }, () => window.layerConfirm('u', '{"a":1}'));

test('the approver choice ends with a notice, a script, or fresh pages below', async () => {
  await confirm();
  await confirm({ message: { text: '成功' }, callback: { scripttext: 'ui.toast("x")' } });
  await confirm({ callback: { scripttext: 'ui.toast("x")' } });
  expect(toast.mock.calls).toEqual([['成功'], ['x']]);
  expect(close).not.toHaveBeenCalled();
  await confirm({});
  expect(posted).toHaveBeenLastCalledWith('u', '{"a":1}');
  expect([message, refresh, close].map((call) => call.mock.calls.length)).toEqual([1, 1, 1]);
});
