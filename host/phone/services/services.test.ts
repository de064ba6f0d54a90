import { beforeEach, expect, test, vi } from 'vitest';
import { scanAction } from '@/bridge/scanner-names';
import { createPage, type Page, type PageWindow } from '../page.ts';
import { closeView, findView, openView, stacked, views } from '../web-views.ts';
import { broadcastScan, invocation } from './invocation.ts';
import { ui } from './ui.ts';

const from = 'http://phone.example/view/page.html';

beforeEach(() => {
  vi.useFakeTimers();
  views.length = 0;
});

/** Puts a page into a web view that notes what the host hands to it. */
function load(uuid: string) {
  const received: unknown[] = [];
  const window = {
    JSON,
    host: { bridge: { callbackFromNative: (id: string, answer: object) => received.push([id, answer]) } },
    evalPopWindow: (text: string) => received.push(JSON.parse(text)),
  } as unknown as PageWindow;
  const view = findView(uuid)!;
  view.page = createPage(view, window);
  return { page: view.page, received };
}

function start(): { page: Page; received: unknown[] } {
  openView({ uuid: 'entry', name: 'entry', address: from });
  return load('entry');
}

function create(page: Page, uuid: string, style: object, extras: object | null = null): void {
  ui(
    'execMethod',
    ['NWindow', 'NWindow', [uuid, ['bill.html', style, `events-${uuid}`, from, extras]], null],
    page,
  );
}

const ask = (page: Page, kind: string, method: string, ...target: unknown[]) =>
  JSON.parse(String(ui('syncExecMethod', [kind, method, target], page)));

test('a new web view is found with its name, extras and opener, and others hear of its end', () => {
  const entry = start();
  create(entry.page, 'a', { name: 'h_same' });
  create(entry.page, 'b', { name: 'h_same' }, { qvml: { body: {} }, isback: 1 });
  const { page } = load('b');

  const record = { uuid: 'b', id: 'h_same', extras: { qvml: { body: {} }, isback: 1 } };
  expect(ask(page, 'UI', 'currentWebview', 'b')).toEqual(record);
  expect(ask(page, 'UI', 'findWindowByName', 'b', ['h_same'])).toEqual(record);
  expect(ask(page, 'NWindow', 'opener', 'b', [])).toMatchObject({ uuid: 'entry' });
  expect(findView('b')!.address).toBe('http://phone.example/view/bill.html');

  ui('execMethod', ['NWindow', 'addEventListener', ['b', ['close', 'entry']], null], entry.page);
  ui('execMethod', ['NWindow', 'close', ['b', [null, null, null]], null], page);
  vi.runAllTimers();
  const event = { status: 1, message: { evt: 'close', args: {} }, keepCallback: true };
  expect(entry.received).toEqual([['events-b', event], { __uuid__: 'b' }]);
  expect(ask(entry.page, 'UI', 'findWindowByName', 'entry', ['h_same'])).toMatchObject({ uuid: 'a' });
});

const order = () => stacked.value.map(({ uuid }) => uuid);

test('a web view lies over its opener whatever its z-index, and an overlay stays with the page below it', () => {
  const { page: entry } = start();
  create(entry, 'tool', { zindex: 1111 });
  const { page: tool } = load('tool');
  create(tool, 'layer', { zindex: 100000 });
  ui('execMethod', ['NWindow', 'append', ['tool', ['NWindow', 'layer']], null], tool);
  create(tool, 'picker', { zindex: 1 });
  create(entry, 'below', { zindex: 1 });
  expect(order()).toEqual(['entry', 'below', 'tool', 'layer', 'picker']);

  closeView(findView('tool')!);
  expect(order()).toEqual(['entry', 'below', 'picker']);
});

/** As the scanning scripts of the pages do. */
function register(page: Page, callbackId: string): void {
  const id = invocation('importClass', ['android.content.IntentFilter'], page);
  invocation('importClass', ['android.content.IntentFilter', scanAction, id], page);
  invocation('getContext', ['registerReceiver', { id }, { callbackId }], page);
}

test('a scan reaches every receiver of every open page once', () => {
  const entry = start();
  register(entry.page, 'first');
  register(entry.page, 'second');
  create(entry.page, 'gone', {});
  const gone = load('gone');
  register(gone.page, 'third');
  closeView(findView('gone')!);
  vi.runAllTimers();
  entry.received.length = 0;

  broadcastScan('6901');
  vi.runAllTimers();
  const answer = { status: 1, message: { method: 'onReceive', arguments: '6901' }, keepCallback: true };
  expect(entry.received).toEqual([
    ['first', answer],
    ['second', answer],
  ]);
  expect(gone.received).toEqual([]);
});

test('the URL coding of the platform knows the character set', () => {
  const { page } = start();
  const code = (name: string, text: string, charset: string) =>
    invocation('importClass', [`java.net.URL${name}`, text, charset], page);
  expect(code('Encoder', '合同 1*.doc', 'UTF-8')).toBe('%E5%90%88%E5%90%8C+1*.doc');
  expect(code('Decoder', '%E5%90%88%E5%90%8C+1*.doc', 'UTF-8')).toBe('合同 1*.doc');
  expect(code('Encoder', 'é同', 'ISO-8859-1')).toBe('%E9%3F');
});
