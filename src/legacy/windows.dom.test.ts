import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { beforeEach, expect, test, vi } from 'vitest';
import { openOlderPage } from './fake-older-page';
import { currentWindow } from '@/shell/surface';
import type { Answered } from './net';
import { app, elementById, info, page, ui } from './surface';

let host: ReturnType<typeof openOlderPage>;
beforeEach(() => {
  localStorage.clear();
  vi.spyOn(console, 'log').mockReturnValue();
  host = openOlderPage();
});

const view = (uuid: string, extras = {}) => ({ uuid, id: uuid, extras });

/** What the host was asked to do with web views. */
const commands = () =>
  host.calls
    .filter(([service, , args]) => service === 'UI' && /"(?:close|evalJS|show)"/.test(String(args)))
    .map(([, , args]) => {
      const [, method, [uuid, given]] = JSON.parse(String(args));
      return [method, uuid, ...(method === 'evalJS' ? given : [])] as unknown[];
    });

test('a page that closes hands the screen back to its opener, and to the highest page without one', () => {
  const listener = vi.fn(() => {
    throw new Error('broken');
  });
  ui.addCloseLister(listener);
  host.answers.opener = JSON.stringify(view('opener'));
  ui.close();
  expect(commands()).toEqual([
    ['evalJS', 'opener', 'ui.SetWindowFocus()'],
    ['close', 'page-1'],
  ]);
  expect(listener).toHaveBeenCalledTimes(1);
  host.calls.length = 0;
  host.answers.opener = 'null';
  host.answers.enumWindow = JSON.stringify([view('low'), view('page-1')]);
  host.answers.getOption = '{"zindex":3}';
  ui.close();
  expect(commands()[0]).toEqual(['evalJS', 'low', 'ui.SetWindowFocus()']);
  currentWindow()!.close = () => {
    throw new Error('gone');
  };
  expect(() => ui.close()).not.toThrow();
});

const sendBoth = () => [ui.onSendPosition, app._SysLoginoutReg].forEach((post) => post());

test('places and log-outs go to the pages that the host has named, and nowhere else', () => {
  const key = 'ServiceMangeParamGPS';
  host.store[key] = '{"x":1}\n\n{"x":2}\n';
  info.hosturl = 'http://erp/sysa';
  info.curr.url = 'http://erp/own';
  const sent: unknown[] = [];
  app.net.send = (take) => {
    sent.push([page.__app_net_url, page.__app_net_senddata]);
    host.store[key] += '{"x":3}';
    take!('', { isGood: true } as Answered);
  };
  sendBoth();
  expect(sent).toEqual([]);
  info.setitem('sys.info.gpssaveurl', 'gps.asp');
  info.setitem('sys.info.exiturl', 'exit.asp');
  sendBoth();
  expect(sent).toEqual([
    ['http://erp/sysa/gps.asp', [{ id: 'point', val: '[{"x":1},{"x":2}]' }]],
    ['http://erp/sysa/exit.asp', []],
  ]);
  expect(host.store[key]).toBe('{"x":3}{"x":3}');
});

const offered = () => [...elementById('toloaddiv_body')!.children].map(({ textContent }) => textContent);

test('the sheet of a number offers what the phone can do', () => {
  ui.toloadDiv('0512-1');
  expect(offered()).toEqual(['0512-1(0512-1)', '呼叫']);
  info.setitem('sys.info.savephone', 1);
  info.setitem('sys.info.dhmanage', 1);
  ui.toloadDiv('136', 1, '<b>赵</b>', 'callbox=t');
  expect(offered()).toEqual([
    '<b>赵</b>(136)',
    '呼叫',
    '发送信息',
    '保存至联系人',
    '保存至现有联系人',
    '导入短信记录',
    '导入通话记录',
  ]);
  elementById('toloaddiv')!.click();
  expect(elementById('toloaddiv')).toBeNull();
});

const shown = () => ['wait', 'toast'].map((name) => elementById(`__sys_ui_${name}`)?.textContent);

test('the photo of a business card: taken late, and given up at once', () => {
  vi.useFakeTimers();
  const take = vi.fn();
  info.photograph(take);
  const [first] = host.sent();
  vi.advanceTimersByTime(1000);
  expect([page.isPhotoRecCard, ...shown()]).toEqual([1, '正在拍照名片，请稍后...', undefined]);
  vi.advanceTimersByTime(14300);
  expect([page.isPhotoRecCard, shown()[0]]).toEqual([0, undefined]);
  expect(shown()[1]).toContain('该名片无法识别');
  host.answer(first, { message: '/card.jpg' });
  expect([take.mock.calls, shown()[0]]).toEqual([[['/card.jpg']], '正在识别名片，请稍后...']);
  info.photograph(take);
  host.answer(host.sent()[0], { status: 9 });
  vi.advanceTimersByTime(20000);
  expect([take.mock.calls.length, ...shown()]).toEqual([1, undefined, undefined]);
  vi.useRealTimers();
});

test('text boxes are emptied by a tap at their end', () => {
  document.body.innerHTML = '<input value="a"><textarea readonly>b</textarea>';
  page.addInputCloseBtnHock();
  page.addInputCloseBtnHock();
  const [box, fixed] = document.querySelectorAll<HTMLInputElement>('input, textarea');
  expect(box!.style.backgroundImage).toContain('boxclsx.png');
  for (const one of [box!, fixed!])
    vi.spyOn(one, 'getBoundingClientRect').mockReturnValue({ right: 300, top: 0, height: 40 } as DOMRect);
  const typed = vi.fn();
  box!.addEventListener('input', typed);
  box!.dispatchEvent(new MouseEvent('click', { clientX: 240 }));
  expect(box!.value).toBe('a');
  for (const one of [box!, fixed!]) one.dispatchEvent(new MouseEvent('click', { clientX: 280, clientY: 20 }));
  expect([box!.value, typed.mock.calls.length]).toEqual(['', 1]);
  expect([fixed!.value, fixed!.style.backgroundImage]).toEqual(['b', '']);
  expect(box!.style.backgroundImage).toContain('boxclsx_232.png');
});

test('an iPhone opens its keyboard for a box that a script has chosen', () => {
  document.body.innerHTML = '<input>';
  const [box] = document.querySelectorAll('input');
  host.answers['Invocation.currentWebview'] = { type: 'object', className: 'WebView', value: 'w1' };
  const agent = vi
    .spyOn(navigator, 'userAgent', 'get')
    .mockReturnValue('Mozilla/5.0 (iPhone; CPU iPhone OS 16_4 like Mac OS X)');
  ui.autoPopKeyboard(box!);
  agent.mockRestore();
  const setting = ['w1', 'setKeyboardDisplayRequiresUserAction', [{ type: 'boolean', value: false }]];
  expect(host.sent()).toEqual(setting);
  expect(document.activeElement).toBe(box);
});

test('older pages leave out what they don’t know as null, and write numbers as texts', () => {
  document.body.innerHTML = '<input>';
  page.addInputCloseBtnHock(null);
  expect(document.querySelector('input')!.getAttribute('clsbtn')).toBe('1');
  app.loadScriptFile('a.js', null);
  const script = document.head.querySelector<HTMLScriptElement>('script:last-of-type')!;
  expect(script.getAttribute('src')).toMatch(/a\.js$/);
  script.remove();

  app.net.send = vi.fn();
  page.__leftmenumoveEndTime = 0;
  app.RegEvent('asked', null);
  expect(page.__app_net_senddata![0]).toEqual({ id: '__msgId', val: 'asked' });
  ui.Redirect('a.asp', null);
  expect(app.net.send).toHaveBeenCalledTimes(2);
  expect(app.CreateScriptUrl('?', null)).toBe('');
  currentWindow()!.qvml = {} as never;
  expect(app.CLinkHtml('T', 'sysa/a', 1, 1)).toContain('url="sysa/a"');

  info.setcontacts('赵', '136', '1');
  expect(host.calls.pop()![1]).toBe('saveContactPerson');
  info.setperson('7', '136', 0, '1');
  expect(host.sent().slice(1, 5)).toEqual(['7', '136', '电话', true]);
});

test('entries of the left menu may lack anything', () => {
  const nodes = [{ text: '销售', nodes: [null, { text: '合同', url: null, ico: null }] }, { text: null }];
  openOlderPage({ lMenuData: { body: { sys: { trees: { nodes } } } } as never });
  expect(page.__sys_tryLoadLeftMenuDiv().querySelector('#menubody')!.textContent).toBe('销售合同');
});

test('the left menu opens also when swipes are followed after it was there', () => {
  vi.useFakeTimers();
  openOlderPage({ lMenuData: { body: {} } as never });
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(400);
  const { style } = document.body;
  ui.ShowLeftMenu();
  ui.HideLeftMenu();
  page._SysTouchHandle();
  expect(style.transform).toBe('translate3d(0px,0,0)');
  ui.AutoShowHideMenu();
  expect(style.transform).toBe('translate3d(284px,0,0)');
  vi.useRealTimers();
});

test('styles may have the names that they have in scripts', () => {
  app.animate(document.body, { marginLeft: '3px', 'margin-top': '4px' });
  const { marginLeft, marginTop } = document.body.style;
  expect([marginLeft, marginTop]).toEqual(['3px', '4px']);
  document.body.removeAttribute('style');
});

const ask = (page: string, model: string | null, timeout?: number) =>
  new Promise<unknown[]>((resolve) => {
    app.net.regEvent(`${info.hosturl}/${page}.asp`);
    app.net.addparam('n', 0);
    const take = (answer: string) => resolve([answer, app.net.getqvml()]);
    app.net.send(take, model, null, null, null, timeout);
  });

test('requests carry the session and end once, answered or not', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const posted: [IncomingMessage, string][] = [];
  const answers: Record<string, ((response: ServerResponse) => void) | undefined> = {
    '/sysa/good.asp': (response) => response.end('{"header":{},"body":{}}'),
    '/sysa/cut.asp': (response) => response.destroy(),
  };
  const server = createServer(async (request, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Access-Control-Allow-Headers', '*');
    if (request.method === 'OPTIONS') return void response.end();
    posted.push([request, await text(request)]);
    return answers[request.url!]?.(response);
  });
  await new Promise((resolve) => server.listen(0, () => resolve(0)));
  info.hosturl = `http://localhost:${(server.address() as AddressInfo).port}/sysa`;
  info.setitem('sys.last.session', 's1');
  expect(await ask('good', 'bill')).toEqual(['{"header":{},"body":{}}', { header: {}, body: {} }]);
  expect(posted[0]![1]).toBe('{"model":"bill","session":"s1","datas":[{"id":"n","val":0}]}');
  expect(posted[0]![0].headers).toMatchObject({
    'quorvel-hosturl': info.hosturl,
    'machine-type': 'Android',
  });
  expect(await ask('late', null, 50)).toEqual(['连接超时', null]);
  expect(await ask('cut', null)).toEqual(['', null]);
  const sent = vi.spyOn(XMLHttpRequest.prototype, 'send');
  app.net.regEvent('http://other.example/a');
  app.net.send();
  expect(sent).not.toHaveBeenCalled();
  server.closeAllConnections();
  server.close();
});
