import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from './fake-host';
import type { WebViewRecord } from './runtime';

const own: WebViewRecord = { uuid: 'page-1', id: 'h_home', extras: { url: 'home.asp', qvml: { body: {} } } };
const list: WebViewRecord = { uuid: 'page-2', id: 'h_list', extras: {} };
const json = JSON.stringify;

let fake: FakeHost;
let webview: FakeHost['host']['webview'];
beforeEach(() => {
  fake = loadOnFakeHost({ currentWebview: json(own) });
  ({ webview } = fake.host);
});

describe("the page's own web view", () => {
  test('is asked for once, carries the extras and keeps what the page sets', () => {
    const view = webview.currentWebview()!;
    expect(view).toMatchObject({ id: 'h_home', __uuid__: 'page-1', ...own.extras });
    expect(fake.calls.map(([, , args]) => args)).toEqual([
      '["UI","currentWebview",["page-1"]]',
      json(['UI', 'setcallbackid', ['page-1', [view.__callback_id__]], null]),
    ]);
    Object.assign(view, { hasScanf: true });
    expect(webview.currentWebview()).toBe(view);
    expect(webview.currentWebview()).toHaveProperty('hasScanf', true);
    view.setStyle({ zindex: 9 });
    fake.calls.length = 0;
    expect(view.getStyle()).toEqual({ zindex: 1 });
    expect(fake.calls).toEqual([]);
  });

  test.each(['null', '', null])('is missing when the host answers %j', (answer) => {
    fake.answers.currentWebview = answer;
    expect(webview.currentWebview()).toBeUndefined();
  });

  test('is there without extras, too', () => {
    fake.answers.currentWebview = json({ ...own, extras: null });
    expect(webview.currentWebview()).toMatchObject({ id: 'h_home' });
  });

  test('hears of its end before the host is asked to close it', () => {
    const [view, other] = [webview.currentWebview()!, webview.create('a.html')];
    const heard: unknown[] = [];
    const listener = ({ target }: { target: unknown }) => heard.push(target, fake.calls.length);
    view.addEventListener('close', listener);
    other.addEventListener('close', listener);
    fake.calls.length = 0;
    view.close('pop-out', 300);
    other.close();
    expect(heard).toEqual([view, 0]);
    expect(fake.calls).toHaveLength(2);
    fake.calls.pop();
    expect(fake.sent()).toEqual(['NWindow', 'close', ['page-1', ['pop-out', 300, null]], null]);
  });
});

describe('creating', () => {
  test.each([
    ['a name', 'h_1', undefined, 'h_1', { name: 'h_1' }, null],
    ['no name', '', { zindex: 2 }, 'a.html', { name: 'a.html', zindex: 2 }, null],
    ['extras', '{"page":1}', {}, '{"page":1}', { name: '{"page":1}' }, { url: 'x', lMenuData: null }],
  ])('with %s', (_, name, styles, id, style, extras) => {
    const given = extras ? { ...extras, callback: () => {}, missing: undefined } : undefined;
    const view = webview.create('a.html', name, styles, given);
    expect(view).toMatchObject({ id, ...extras });
    const args = ['a.html', style, view.__callback_id__, location.href, extras];
    expect(fake.sent()).toEqual(['NWindow', 'NWindow', [view.__uuid__, args], null]);
  });
});

describe('finding', () => {
  test('gives one object for each web view, however it is found', () => {
    Object.assign(fake.answers, {
      findWindowByName: (_kind: string, _method: string, [, [name]]: [string, [string]]) =>
        json([own, list].find(({ id }) => id === name) ?? null),
      enumWindow: json([list, own]),
      opener: json(list),
      opened: json(list),
      children: json([list]),
      getLaunchWebview: json(own),
    });
    const [view, other] = [webview.currentWebview()!, webview.getWebviewById('h_list')!];
    expect(other).toMatchObject({ id: 'h_list', __uuid__: 'page-2' });
    expect(webview.getWebviewById('h_home')).toBe(view);
    expect(webview.getLaunchWebview()).toBe(view);
    expect(view.opener()).toBe(other);
    expect(view.opened()[0]).toBe(other);
    expect(view.children()[0]).toBe(other);
    expect(webview.all().map((each) => [other, view].indexOf(each))).toEqual([0, 1]);
    expect(fake.calls.filter(([, , args]) => String(args).includes('setcallbackid'))).toHaveLength(2);
  });

  test('a name that the host does not know finds what this page opened under it', () => {
    const [first] = [webview.create('a.html', 'twice'), webview.create('b.html', 'twice')];
    expect(webview.getWebviewById('twice')).toBe(first);
    expect(webview.getWebviewById('unknown')).toBeNull();
    webview.create('a.html', 'homebarcodehtml?datatype=url');
    expect(webview.getWebviewById('homebarcodehtml?datatype=url')).toBeNull();
    fake.calls.length = 0;
    expect(webview.getWebviewById('')).toBeUndefined();
    expect(fake.calls).toEqual([]);
  });

  test('nothing found is nothing, or an empty list', () => {
    const view = webview.currentWebview()!;
    for (const answer of ['null', '']) {
      Object.assign(fake.answers, {
        opener: answer,
        children: answer,
        opened: answer,
        getLaunchWebview: answer,
      });
      expect([view.opener(), view.children(), view.opened()]).toEqual([null, [], []]);
      expect(webview.getLaunchWebview()).toBeUndefined();
    }
    expect(() => webview.all()).toThrow();
  });

  test('a web view that is gone is forgotten', () => {
    fake.answers.enumWindow = json([own, list]);
    const [view, other] = webview.all();
    fake.answers.enumWindow = json([own]);
    expect(webview.all()).toEqual([view]);
    fake.answers.enumWindow = json([own, list]);
    const again = webview.all()[1];
    expect(again).not.toBe(other);

    const onclose = vi.fn();
    Object.assign(again, { onclose });
    webview.__Webview_LoadEvent_CallBack_({ WebviewID: 'page-2', Event: 'onclose' });
    expect(onclose).toHaveBeenCalledWith({ target: again });
    expect([...webview.__JSON_Window_Stack.values()]).toEqual([view]);
  });
});

describe('a web view object', () => {
  test.each<[string, (view: ReturnType<typeof webview.create>) => void, string, unknown]>([
    ['hide', (view) => view.hide('none'), 'hide', ['none', null, null]],
    [
      'setStyle',
      (view) => view.setStyle({ mask: 'rgba(0,0,0,0.5)' }),
      'setOption',
      [{ mask: 'rgba(0,0,0,0.5)' }],
    ],
    ['evalJS', (view) => view.evalJS('run()'), 'evalJS', ['run()']],
    ['reload', (view) => view.reload(true), 'reload', [true]],
    ['loadURL', (view) => view.loadURL('b.html'), 'load', ['b.html', location.href, null]],
    ['show', (view) => view.show('pop-in', 200), 'show', ['pop-in', 200, null, null, null]],
    ['append', (view) => view.append(webview.currentWebview()!), 'append', ['NWindow', 'page-1']],
    [
      'append',
      (view) => view.append({ IDENTITY: 'Map', id: 'm' } as never),
      'appendNativeView',
      ['Map', 'm'],
    ],
  ])('%s tells the host', (_, act, method, args) => {
    const view = webview.create('a.html');
    act(view);
    expect(fake.sent()).toEqual(['NWindow', method, [view.__uuid__, args], null]);
  });

  test('what makes no sense is not sent', () => {
    const view = webview.create('a.html');
    fake.calls.length = 0;
    view.evalJS('');
    view.loadURL('');
    view.setStyle(undefined as never);
    view.append(undefined as never);
    view.addEventListener('loaded', undefined as never);
    expect(fake.calls).toEqual([]);
  });

  test('show reports once when the host has shown the view', () => {
    const shown = vi.fn();
    webview.create('a.html').show('none', 0, shown);
    const [, , [, args]] = fake.sent() as [string, string, [string, string[]]];
    fake.answer(args[3], { message: 'ignored' });
    fake.answer(args[3], {});
    expect(shown).toHaveBeenCalledExactlyOnceWith();
  });

  test('asks the host for its state', () => {
    Object.assign(fake.answers, {
      getOption: '{"zindex":3}',
      isVisible: 'false',
      getUrl: 'a.html',
      getTitle: '采购',
    });
    const view = webview.create('a.html');
    expect(view.getStyle()).toEqual({ zindex: 3 });
    expect(fake.sent()).toEqual(['NWindow', 'getOption', [view.__uuid__, null]]);
    expect([view.isVisible(), view.getURL(), view.getTitle()]).toEqual([false, 'a.html', '采购']);
  });

  test('the host sends an event from its first listener to its last', () => {
    const view = webview.create('a.html');
    const heard: unknown[] = [];
    const listener = (event: object) => heard.push(event);
    fake.calls.length = 0;
    view.addEventListener('loaded', listener);
    view.addEventListener('loaded', listener);
    fake.answer(view.__callback_id__, { message: { evt: 'loaded' }, keepCallback: true });
    expect(heard).toEqual([{ target: view }, { target: view }]);
    view.removeEventListener('loaded', listener);
    view.removeEventListener('loaded', listener);
    expect(fake.calls.map(([, , args]) => JSON.parse(String(args)).slice(1, 3))).toEqual([
      ['addEventListener', [view.__uuid__, ['loaded', 'page-1']]],
      ['removeEventListener', [view.__uuid__, ['loaded', 'page-1']]],
    ]);
  });

  test('the back gesture names the web view that it moves', () => {
    const listener = vi.fn();
    webview.currentWebview()!.addEventListener('popGesture', listener);
    const args = { type: 'end', progress: 100, result: true, private_args: list };
    fake.answer(webview.currentWebview()!.__callback_id__, { message: { evt: 'popGesture', args } });
    const target = webview.__JSON_Window_Stack.get('page-2');
    expect(target).toMatchObject({ id: 'h_list' });
    expect(listener).toHaveBeenCalledExactlyOnceWith({ target, type: 'end', progress: 100, result: true });
  });
});
