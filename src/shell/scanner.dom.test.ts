import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from '@/bridge/fake-host';
import { createMessagePoll, messageMembers } from './messages';

/** The host's web views, in the order in which they were opened. */
let views: string[];
let hidden: string[];
let fake: FakeHost;
let receiveScans: (onCode: (code: string) => void) => void;

const record = (uuid: string) => ({ uuid, id: uuid, extras: {} });

async function load(vendor: string) {
  fake = loadOnFakeHost({
    'Device.getVendor': vendor,
    'Invocation.getContext': '{"ID":1}',
    currentWebview: () => (views.includes('page-1') ? JSON.stringify(record('page-1')) : 'null'),
    enumWindow: () => JSON.stringify(views.map(record)),
    isVisible: (_kind: string, _method: string, [uuid]: [string]) => String(!hidden.includes(uuid)),
  });
  vi.resetModules();
  vi.stubGlobal('app', { ...messageMembers, MessagePoll: createMessagePoll() });
  ({ receiveScans } = await import('./scanner'));
}

beforeEach(() => {
  views = ['home', 'page-1'];
  hidden = [];
});

const registrations = () =>
  fake.calls.filter(
    ([, action, args]) => action === 'getContext' && String(args).includes('registerReceiver'),
  );

function scan(code: string | null) {
  const [, , args] = registrations()[0]!;
  const { callbackId } = JSON.parse(String(args))[2];
  fake.answer(callbackId, { message: { method: 'onReceive', arguments: code }, keepCallback: true });
}

test('codes reach the page in front once, and its latest handler', async () => {
  await load('alps');
  const [first, second] = [vi.fn(), vi.fn()];
  receiveScans(first);
  scan('1');
  receiveScans(second);
  scan('2');
  expect(registrations()).toHaveLength(1);
  expect([first.mock.calls, second.mock.calls]).toEqual([[['1']], [['2']]]);

  views.push('picker');
  scan('covered');
  hidden = ['picker'];
  scan('3');
  // Its own camera.
  views.push('layer');
  scan('4');
  scan(null);
  views = ['home'];
  scan('closed');
  expect(second.mock.calls).toEqual([['2'], ['3'], ['4']]);
});

test('a page that takes codes as messages has each at once', async () => {
  await load('alps');
  const take = vi.fn();
  app.addMessageEvent('scanBody', take);
  receiveScans((code) => app.sendMessage('scanBody', code));
  scan('1');
  expect(take.mock.calls).toEqual([['1']]);
});

test('a terminal whose host registers no receiver goes on without the scanner, and is asked once', async () => {
  await load('alps');
  fake.answers['Invocation.getContext'] = null;
  receiveScans(vi.fn());
  receiveScans(vi.fn());
  expect(fake.calls.filter(([service]) => service === 'Invocation')).toHaveLength(1);
});

test('phones have no scan engine', async () => {
  await load('browser');
  receiveScans(vi.fn());
  expect(registrations()).toEqual([]);
});

test('what a scan has found is for the page in front, and not for what lies over its camera', async () => {
  await load('browser');
  const { takesFindings } = await import('./scanner');
  const finds = () => takesFindings();
  expect(finds()).toBe(true);
  views.push('layer');
  expect(finds()).toBe(true);
  views.push('picker');
  expect(finds()).toBe(false);
});
