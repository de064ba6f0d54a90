import { beforeEach, expect, test, vi } from 'vitest';
import type { PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { openOlderPage } from './fake-older-page';
import type { Answered } from './net';
import { app, elementById, info, page, ui } from './surface';

const form = `
  <input dbname="always" post="2" value="1">
  <input dbname="typed" post="1" value="2">
  <p><input dbname="rate" post="2" fielduitype="ratebitbox" value=""></p>
  <span><i>(%)</i><input dbname="percent" post="2" fielduitype="ratebitbox" value="12"></span>
  <div class="MobListView" dbname="gone" dbsign="noList"></div>
  <div class="MobListView" dbname="lines" dbsign="someLines"></div>
  <a id="save" action="__save" method="post" url="x"></a>
  <a id="open" url="a/b.asp" target="_blank"></a>`;

const send = vi.fn<typeof app.net.send>();
const values = () => page.__app_net_senddata!.map(({ id, val }) => [id, val]);
const lines = { headers: [{ dbname: 'n', cansave: 1 }], rows: [['5'], ['6']] };

let host: ReturnType<typeof openOlderPage>;
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockReturnValue();
  send.mockClear();
  host = openOlderPage({ url: 'http://erp/sysa/own.asp' }, {}, form);
  Object.assign(window, { someLines: lines });
  info.hosturl = 'http://erp/SYSA';
  info.curr.url = 'http://erp/sysa/own.asp';
  page.__leftmenumoveEndTime = 0;
  app.net.send = send;
  return () => vi.useRealTimers();
});

test('a command posts the fields, the lists that are there, and then its own values', () => {
  ui.CQVMLPage(elementById('save')!, null, 0, null, { more: 3 });
  expect(page.__app_net_url).toBe('http://erp/sysa/own.asp');
  expect(values()).toEqual([
    ['always', '1'],
    ['typed', '2'],
    ['rate', ''],
    ['percent', 0.12],
    ['lines', 'n\u0002\u00045\u0002\u00046'],
    ['more', '3'],
    ['ClientHostUrl', 'http://erp/'],
  ]);
  expect(send.mock.calls[0]!.slice(1)).toEqual(['', '', '__save', 'x']);
});

test.each([
  ['a cell', { ...lines, rows: [['__json:{']] }, 'n 数据无法读取'],
  ['its columns', { ...lines, headers: null }, 'lines 数据无法读取'],
])('a list that can’t be read for %s stops a save, and only that', (_what, someLines, told) => {
  Object.assign(window, { someLines });
  ui.CQVMLPage(elementById('save')!);
  expect(send).not.toHaveBeenCalled();
  expect(elementById('ui_confirm_mask')!.textContent).toContain(told);
  ui.CQVMLPage(elementById('open')!);
  expect(page.__app_net_url).toBe('http://erp/SYSA/a/b.asp');
  expect(send).toHaveBeenCalledTimes(1);
});

test('a list without columns and rows is left out of a save', () => {
  Object.assign(window, { someLines: {} });
  ui.CQVMLPage(elementById('save')!);
  expect(values().map(([name]) => name)).toEqual(['always', 'typed', 'rate', 'percent', 'ClientHostUrl']);
  expect(send).toHaveBeenCalledTimes(1);
});

test('on a form, numbers are typed on the keyboard for them', () => {
  const qvml = { header: {}, body: { model: 'bill' } } as PageDocument;
  openOlderPage({ qvml }, {}, '<input dbname="mobile2"><input dbname="name">');
  page.handleBillUIFields();
  expect(Array.from(document.querySelectorAll('input'), ({ type }) => type)).toEqual(['tel', 'text']);
});

test('taps that follow each other count once', () => {
  for (const pause of [0, 1500, 1500, 2500]) {
    vi.advanceTimersByTime(pause);
    ui.CQVMLPage(elementById('open')!);
  }
  expect(send).toHaveBeenCalledTimes(2);
});

/** Hands an answer to the router, as the request does. */
async function answer(document: object | string, target = '_blank', use = vi.fn()) {
  const responseText = typeof document === 'string' ? document : JSON.stringify(document);
  page.__app_net_backdata = responseText;
  const answered: Answered = { statusText: 'OK', responseText, posted: '{}', isGood: true };
  ui.CQVMLPageHandle(
    'http://erp/SYSA/mobilephone/a/list.asp?x',
    0,
    0,
    0,
    use,
    target,
  )(responseText, answered);
  page.__app_net_backdata = null;
  await vi.advanceTimersByTimeAsync(0);
  return use;
}

const reply = (body: object, header: object = {}) => ({ header: { status: 0, ...header }, body });
const opened = () =>
  host.calls
    .map(([, , args]) => JSON.parse(String(args)) as unknown[])
    .filter(([, method]) => method === 'NWindow')
    .map(([, , [, [url, style]]]: any) => [url, style.name, style.zindex]); // oxlint-disable-line

test.each<[string, object, string, string]>([
  ['a report', { model: 'report', action: 'init', report: { id: null } }, 'report/list', 'r_i_'],
  [
    'a list to edit',
    { model: 'report', action: 'init', report: { id: 'X_MobilePhoneFinancemanageApplymxlist_list' } },
    'report/listedit',
    'r_i_',
  ],
  [
    'the register of attendance',
    { model: 'report', action: 'init', report: { caption: '考勤签到' } },
    'report/signIn',
    'r_i_',
  ],
  ['a form', { model: 'bill', action: 'init', bill: {} }, 'bill/bill', 'b_i_'],
  ['a home', { model: 'home' }, 'newhome/newindex', 'h_'],
])('the router opens %s', async (_name, body, path, prefix) => {
  host.answers.findWindowByName = null;
  await answer(reply(body));
  expect(opened()).toEqual([[`../${path}.html`, `${prefix}mobilephonealistasp`, 2]]);
});

test('new pages open above the level that the host holds for this one', async () => {
  host.answers.findWindowByName = null;
  for (const zindex of [undefined, 1, 2, 3]) {
    host.answers.getOption = JSON.stringify({ zindex });
    await answer(reply({ model: 'home' }));
  }
  expect(opened().map(([, , level]) => level)).toEqual([2, 2, 4, 4]);
});

/** Starts a page that was opened for the first record. */
function startOn(uuid: string) {
  openOlderPage({ url: 'http://erp/first', qvml: reply({ bill: { id: 'first' } }) as PageDocument });
  window.__HtMl_Id__ = uuid;
  page.___handleRedirectData();
  const { url, qvml } = currentWindow()!;
  return [url, qvml!.body.bill!.id];
}

test('a form that is open already comes up with the record asked for, and with its address', async () => {
  host.answers.findWindowByName = JSON.stringify({ uuid: 'form', id: 'b_i_x', extras: {} });
  host.answers.getOption = '{"zindex":4}';
  await answer(reply({ model: 'bill', action: 'init', bill: { id: 'second' } }));
  const told = host.calls.map(([, , args]) => JSON.parse(String(args)) as unknown[]);
  expect(told).toContainEqual(['NWindow', 'setOption', ['form', [{ zindex: 6 }]], null]);
  // Not every host lets the web view have other extras.
  expect(startOn('another')).toEqual(['http://erp/first', 'first']);
  expect(startOn('form')).toEqual(['http://erp/SYSA/mobilephone/a/list.asp?x', 'second']);
});

const shown = () => elementById('ui_confirm_mask')?.textContent;

test('what can’t be shown is told, and what belongs to the caller goes to him', async () => {
  await answer('<html>');
  expect(shown()).toContain('亲，网络不给力!网络状态:OK');
  elementById('ui_confirm_mask')!.remove();
  await answer(reply({ model: 'x' }, { status: 1, message: '请重新登录' }));
  expect(shown()).toContain('请重新登录');
  elementById('ui_confirm_mask')!.remove();
  await answer(reply({ model: 'x' }, { status: 1, message: null }));
  expect(shown()).toBe('温馨提示确定');
  elementById('ui_confirm_mask')!.remove();
  await answer(reply({ model: 'x' }, { status: 1, message: 404 }));
  expect(shown()).toBe('温馨提示404确定');
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  await answer(reply({ model: 'home', action: 'init' }));
  expect(alert).toHaveBeenCalledWith('系统暂未支持解析【home】模型，【init】行为的接口数据。');
  const document = reply({ model: 'bill', action: 'init' }) as PageDocument;
  const use = await answer(document, 'none');
  expect(use).toHaveBeenCalledWith(JSON.stringify(document));
});

test('a notice of a save tells the page and the others', async () => {
  const sent = vi.spyOn(app, 'sendMessage');
  const saved = vi.fn(() => void expect(app.net.getqvml()).not.toBeNull());
  page.onsaveok = saved;
  await answer(reply({ model: 'message', message: { uitype: 'tooltip', text: '保存成功' } }));
  expect(sent.mock.calls).toEqual([['ChildPageClose']]);
  expect(saved.mock.results).toEqual([{ type: 'return', value: undefined }]);
  vi.advanceTimersByTime(300);
  expect(elementById('__sys_ui_toast')!.textContent).toBe('保存成功');
  page.onSelfMessage = vi.fn();
  for (const text of [null, 7])
    await answer(reply({ model: 'message', message: { uitype: 'tooltip', text, target: 'self' } }));
  expect(page.onSelfMessage).toHaveBeenCalledTimes(2);
  page.onsaveok = page.onSelfMessage = undefined;
});

test('a chosen detail goes to the editor that asked for it, in the way that its list wants', () => {
  openOlderPage({ url: 'a.asp?x=1&clientwinid=w1&y=2' });
  const sent = vi.spyOn(app, 'sendMessage');
  ui.close = vi.fn();
  page.AddAtOnceEditListPage = vi.fn();
  const closings = ['', 'addsinglereturnatlisteditmore', 'addsinglereturnataddeditmore', 'x'].map((mode) => {
    info.setitem('CurrEditListPageConfig_w1', JSON.stringify({ ui: { mobileedituimodel: mode } }));
    page.SysAddNetListItem(7);
    return vi.mocked(ui.close).mock.calls.length;
  });
  info.setitem('CurrEditListPageConfig_w1', '{');
  page.SysAddNetListItem(7);
  const message = ['OnSysAddNetListItem', { clientwinid: 'w1', mxlistid: 7 }];
  expect([closings, sent.mock.calls]).toEqual([
    [0, 1, 1, 1],
    [message, message, message],
  ]);
  expect(vi.mocked(page.AddAtOnceEditListPage).mock.calls.map((call) => call.slice(1))).toEqual([
    [7, 'w1', 0, null, null],
  ]);
});
