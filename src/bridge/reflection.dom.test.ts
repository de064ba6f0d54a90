import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from './fake-host';
import { receiverProxy, scanAction, scanExtra } from './scanner-names';

let fake: FakeHost;
let android: FakeHost['host']['android'];
beforeEach(() => {
  fake = loadOnFakeHost();
  ({ android } = fake.host);
});

/** Action and arguments of every call to the host's reflection service. */
const asked = () =>
  fake.calls
    .filter(([service]) => service === 'Invocation')
    .map(([, action, args]) => [action, JSON.parse(String(args))]);

test('a page receives the codes of the scan engine through a broadcast receiver', () => {
  Object.assign(fake.answers, {
    'Invocation.getContext': '{"ID":"activity"}',
    'Invocation.importClass': (...args: unknown[]) => (args.length === 1 ? 'filter' : null),
  });
  const codes: (string | null)[] = [];
  const activity = android.runtimeMainActivity();
  const receiver = android.implements(receiverProxy, {
    onReceive: (_context, intent) => codes.push(intent.getStringExtra(scanExtra)),
  }) as { __UUID__: string; callbackId: string };
  const Filter = android.importClass('android.content.IntentFilter')!;
  const filter = new Filter();
  filter.addAction(scanAction);
  activity.registerReceiver(receiver, filter);

  const { __UUID__, callbackId } = receiver;
  expect(__UUID__).toMatch(/^JSImplements\d+$/);
  expect(asked()).toEqual([
    ['getContext', [expect.stringMatching(/^plus/)]],
    ['implements', [__UUID__, receiverProxy, ['onReceive'], callbackId]],
    ['importClass', ['android.content.IntentFilter']],
    ['importClass', ['android.content.IntentFilter', scanAction, 'filter']],
    ['getContext', ['registerReceiver', { id: 'filter' }, { __UUID__, callback: {}, callbackId }]],
  ]);

  const deliver = (method: string, code: string, status = 1) =>
    fake.answer(callbackId, { status, message: { method, arguments: code }, keepCallback: true });
  deliver('onReceive', '6901234567892');
  deliver('toString', 'no handler');
  deliver('onReceive', 'failed', 9);
  deliver('onReceive', 'QR-2');
  expect(codes).toEqual(['6901234567892', 'QR-2']);
});

test('the main activity names the package and hands on activity results', () => {
  fake.answers['Invocation.getContext'] = (first: string) =>
    first === 'getPackageName' ? 'com.quorvel.erp' : '{"ID":7}';
  const activity = android.runtimeMainActivity();
  const [[, , args, decoder]] = fake.calls;
  expect(fake.host.bridge.callbacks).toHaveProperty(String(decoder));
  expect(activity.getPackageName()).toBe('com.quorvel.erp');
  expect(asked()[1]).toEqual(['getContext', ['getPackageName', 7]]);

  activity.onActivityResult = vi.fn();
  fake.answer(JSON.parse(String(args))[0], { message: [1, -1, 'data'] });
  expect(activity.onActivityResult).toHaveBeenCalledWith(1, -1, 'data');

  for (const answer of [null, '', '5', 'busy']) {
    fake.answers['Invocation.getContext'] = answer;
    expect(() => android.runtimeMainActivity()).toThrow();
  }
});

test('a class handle asks the host only when it is used', () => {
  fake.answers['Invocation.importClass'] = '%E9%87%87';
  expect(android.importClass(5 as never)).toBeUndefined();
  const Encoder = android.import('java.net.URLEncoder')!;
  expect(fake.calls).toEqual([]);
  expect(Encoder.encode('采', 'utf-8')).toBe('%E9%87%87');
  new Encoder().decode('采', 'utf-8');
  android.invoke('target', 'method');
  expect(asked().map(([, args]) => args)).toEqual([
    ['java.net.URLEncoder', '采', 'utf-8'],
    ['java.net.URLEncoder'],
    ['java.net.URLEncoder', '采', 'utf-8'],
    ['method', 'target'],
  ]);
});

test('classes of moved packages are asked for under their current name', () => {
  android.implements('com.quorvel.runtime.broadcast.ReceiverProxy', {});
  android.implements('android.view.View', {});
  expect(asked().map(([, args]) => args[1])).toEqual([receiverProxy, 'android.view.View']);
});

describe('native objects in general', () => {
  const object = { type: 'object', className: 'Bundle', value: 'o1' };

  test('arguments are wrapped and answers converted', () => {
    fake.answers['Invocation.__newObject'] = object;
    const made = android.newObject('Bundle', []);
    expect(made).toEqual({ __TYPE__: 'JSBObject', __UUID__: 'o1', className: 'Bundle' });

    const block = vi.fn();
    android.newObject('Pair', [
      made,
      null,
      'text',
      5,
      true,
      { type: 'rect', value: [1] },
      { plain: 1 },
      block,
    ]);
    const [name, args] = asked()[1][1];
    expect(name).toBe('Pair');
    expect(args).toEqual([
      { type: 'object', value: 'o1' },
      { type: 'null', value: null },
      { type: 'string', value: 'text' },
      { type: 'number', value: 5 },
      { type: 'boolean', value: true },
      { type: 'rect', value: [1] },
      { plain: 1 },
      { type: 'block', value: expect.any(String) },
    ]);
    const struct = { type: 'struct', value: { x: 1 } };
    fake.answer(args[7].value, { message: [object, struct, { type: 'list', value: [{ value: 2 }] }] });
    expect(block).toHaveBeenCalledWith(made, struct, [2]);

    fake.answers['Invocation.__newObject'] = 'plain text';
    expect(android.newObject('Bundle', 'a')).toEqual({ type: 'Bundle', value: 'a' });
  });

  test('only reflected objects have attributes and are released', () => {
    fake.answers['Invocation.__plusGetAttribute'] = { value: 'title' };
    const target = { __TYPE__: 'JSBObject', __UUID__: 'o1' };
    for (const each of [{}, null, target]) {
      expect(android.getAttribute(each, 'name')).toBe(each === target ? 'title' : null);
      android.setAttribute(each, 'name', 5);
      android.deleteObject(each);
      android.autoCollection(each);
    }
    expect(asked()).toEqual([
      ['__plusGetAttribute', ['o1', 'name']],
      ['__plusSetAttribute', ['o1', 'name', [{ type: 'number', value: 5 }]]],
      ['__release', ['o1']],
      ['__autoCollection', ['o1']],
    ]);
  });

  test('native web views are asked for once', () => {
    fake.answers['Invocation.getWebviewById'] = object;
    const own = android.currentWebview() as { requestFocus(): boolean };
    expect(android.getWebviewById('page-1')).toBe(own);
    expect(own.requestFocus()).toBe(true);
    expect(android.getWebviewById('page-2')).toBe(android.getWebviewById('page-2'));
    expect(asked()).toEqual([
      ['currentWebview', []],
      ['getWebviewById', ['page-2']],
    ]);
  });
});

test('permissions are asked for in the background', () => {
  const [success, fail] = [vi.fn(), vi.fn()];
  android.requestPermissions('CAMERA' as never, success, fail);
  expect(fail).toHaveBeenLastCalledWith({ code: '-1', message: 'Request permission must be array type' });
  android.checkPermission(['CAMERA'] as never, success, fail);
  expect(fail).toHaveBeenLastCalledWith();
  expect(fake.calls).toEqual([]);

  android.requestPermissions(['CAMERA'], success, fail);
  const [id, permissions] = fake.sent();
  expect(permissions).toEqual(['CAMERA']);
  fake.answer(id, { message: 'granted' });
  expect(success).toHaveBeenCalledWith('granted');
});
