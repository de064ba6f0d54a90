import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from './fake-host';

let fake: FakeHost;
beforeEach(() => {
  fake = loadOnFakeHost();
});

describe('calls to an Android host', () => {
  test.each([
    ['no list', undefined, undefined, '[]'],
    ['an empty list', [], undefined, '[null]'],
    ['a callback id', ['id'], undefined, '["id",null]'],
    ['an extra', ['id'], { cbid: 'id' }, '["id",{"cbid":"id"}]'],
  ])('exec with %s', (_, args, extra, text) => {
    fake.host.bridge.exec('ServiceManager', 'logOut', args, extra);
    expect(fake.calls).toEqual([['ServiceManager', 'logOut', text]]);
  });

  test.each([
    ['no list', undefined, undefined, '[]', 'window.execSyncB'],
    ['an empty list', [], undefined, '[]', 'window.execSyncB'],
    ['a text as decoder', ['a'], 'id', '["a"]', 'id'],
    ['a function as decoder', ['a'], () => 'decoded', '["a"]', null],
  ])('execSync with %s', (_, args, decoder, text, reference) => {
    fake.answers['Storage.getItem'] = 'as it stands';
    for (const method of ['execSync', 'execSync2'] as const) {
      expect(fake.host.bridge[method]('Storage', 'getItem', args, decoder)).toBe('as it stands');
      expect(fake.calls.pop()).toEqual(['Storage', 'getItem', text, reference]);
      expect(window.execSyncB).toBe(decoder);
    }
  });
});

describe('answers', () => {
  test.each([
    ['success reaches the success function', { status: 1 }, 'success'],
    ['any other status is a failure', { status: 0 }, 'fail'],
    ['an error is a failure', { status: 9 }, 'fail'],
  ])('%s, once', (_, answer, called) => {
    const heard: unknown[] = [];
    const { bridge } = fake.host;
    const id = bridge.callbackId(
      (message) => heard.push(['success', message]),
      (message) => heard.push(['fail', message]),
    );
    fake.answer(id, { ...answer, message: 'm' });
    fake.answer(id, { ...answer, message: 'late' });
    expect(heard).toEqual([[called, 'm']]);
  });

  test('without a success function, success reaches the failure function; without both, nobody', () => {
    const fail = vi.fn();
    fake.answer(fake.host.bridge.callbackId(null, fail), { message: 'm' });
    expect(fail).toHaveBeenCalledWith('m');
    const id = fake.host.bridge.callbackId();
    fake.answer(id, { status: 9 });
    expect(fake.host.bridge.callbacks).not.toHaveProperty(id);
  });

  test('a kept callback takes further answers, and so does one whose function throws', () => {
    const success = vi.fn();
    const id = fake.host.bridge.callbackId(success);
    fake.answer(id, { keepCallback: true });
    success.mockImplementationOnce(() => {
      throw new Error('page error');
    });
    expect(() => fake.answer(id, {})).toThrow('page error');
    fake.answer(id, {});
    fake.answer(id, {});
    expect(success).toHaveBeenCalledTimes(3);
  });

  test('ids made in the same millisecond differ by one counter', () => {
    const now = vi.spyOn(Date, 'now').mockReturnValue(1700000000000);
    const { UUID } = fake.host.tools;
    expect([UUID('plus'), UUID('NWindow')]).toEqual(['plus01700000000000', 'NWindow11700000000000']);
    now.mockRestore();
  });
});

describe('event-callback objects', () => {
  test('an event reaches its listeners in order, counted when it arrives', () => {
    const object = new fake.host.obj.Callback();
    const heard: unknown[] = [];
    object.onCallback = (listener, event, data) => listener([event, data] as never);
    const late = () => heard.push('late');
    object.addEventListener('move', (event) => {
      heard.push(event);
      object.addEventListener('move', late);
    });
    object.addEventListener('move', () => heard.push('second'));

    const send = (evt: string) =>
      fake.answer(object.__callback_id__, { message: { evt, args: 7 }, keepCallback: true });
    send('unheard');
    send('move');
    expect(heard).toEqual([['move', 7], 'second']);
    send('move');
    expect(heard.slice(2)).toEqual([['move', 7], 'second', 'late']);
  });

  test('adding and removing tell whether the host must start or stop sending', () => {
    const object = new fake.host.obj.Callback();
    const [one, other] = [() => {}, () => {}];
    expect(object.addEventListener('move', undefined as never)).toBe(false);
    expect(object.removeEventListener('move', one)).toBe(false);
    expect(object.addEventListener('move', one)).toBe(true);
    expect(object.addEventListener('move', other)).toBe(false);
    expect(object.removeEventListener('move', one)).toBe(false);
    expect(object.removeEventListener('move', other)).toBe(true);
    expect(object.addEventListener('move', one)).toBe(true);
  });
});

describe('calls to an iOS host', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  beforeEach(() => {
    fake.host.tools.platform = fake.host.tools.IOS;
  });
  afterEach(() => {
    delete window.webkit;
    delete window.hostExec;
    delete window.hostExecSync;
    log.mockClear();
  });

  test('a call goes to the message handler, or else to the command function, or nowhere', () => {
    const { exec } = fake.host.bridge;
    const postMessage = vi.fn();
    exec('UI', 'lost', ['a']);
    window.hostExec = vi.fn();
    exec('UI', 'command', ['a'], { cbid: 'id' });
    window.webkit = { messageHandlers: { hostBridge: { postMessage } } };
    exec('UI', 'message', ['a']);
    expect(window.hostExec).toHaveBeenCalledExactlyOnceWith(
      '["page-1","UI","command",{"cbid":"id"},["a",{"cbid":"id"}]]',
    );
    expect(postMessage).toHaveBeenCalledExactlyOnceWith('["page-1","UI","message",null,["a",null]]');
    expect(fake.calls).toEqual([]);
  });

  test.each([
    ['"text"', 'text'],
    ['{"id":1}', { id: 1 }],
    ['', null],
  ])('a synchronous answer %s is read as a literal', (answer, value) => {
    window.hostExecSync = vi.fn(() => answer);
    expect(fake.host.bridge.execSync('Device', 'getVendor', ['a'])).toEqual(value);
    expect(window.hostExecSync).toHaveBeenCalledWith('["page-1","Device","getVendor",null,["a"]]');
  });

  test.each([
    ['string:a:b', 'a:b'],
    ['string:', ''],
    ['null:', null],
  ])('the store reads %s', (answer, value) => {
    window.hostExecSync = () => answer;
    expect(fake.host.storage.getItem('key')).toBe(value);
  });

  test('without the entry function the text prompt carries the call; its failure is logged', () => {
    expect(fake.host.bridge.execSync('Device', 'getVendor')).toBeNull();
    window.webkit = { messageHandlers: {} };
    const prompt = vi.spyOn(window, 'prompt').mockReturnValueOnce('5');
    expect(fake.host.bridge.execSync('Device', 'getVendor')).toBe(5);
    prompt.mockImplementation(() => {
      throw new Error('no dialogs');
    });
    expect(fake.host.bridge.execSync('Device', 'getVendor')).toBeNull();
    expect(log).toHaveBeenCalledWith('sf:getVendor-Device');
  });

  test('execSync2 logs a failure and asks again', () => {
    window.hostExecSync = vi.fn(() => '"second"').mockImplementationOnce(() => 'unreadable');
    expect(fake.host.bridge.execSync2('Device', 'getVendor')).toBe('second');
    expect(log).toHaveBeenCalledExactlyOnceWith('sf:getVendor-Device');
  });
});
