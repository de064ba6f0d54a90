import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { installNativeCommands } from './native-commands';

const say = vi.fn();
const userAgent = vi.spyOn(navigator, 'userAgent', 'get');

beforeEach(() => {
  say.mockReset();
  window.alert = say;
});

test('on Android a command goes to the host’s object, and its answer is shown', () => {
  userAgent.mockReturnValue('Android');
  const { calls } = openFakePage();
  window.alert = say;
  const native = installNativeCommands();
  history.replaceState(null, '', '?deep=2');
  native.CreateWindow();
  const [command, args, id] = calls[0] as [string, string[], string];
  expect([command, args, id]).toEqual([
    'createWindow',
    [expect.stringMatching(/^W\d+$/), 'index.html?deep=3'],
    expect.stringMatching(/^qv[\da-f]{13}$/),
  ]);
  window.callbacks[id]!.success('好');
  expect([say.mock.lastCall, calls[1]]).toEqual([['好'], [command, args, undefined]]);

  window.QVExt = undefined;
  native.OpenCamera();
  expect(say.mock.lastCall![0]).toMatch(/^js调用原生方法失败，错误描述：./);
});

test('elsewhere it goes to the message handler', () => {
  userAgent.mockReturnValue('X11; Linux');
  const postMessage = vi.fn();
  window.webkit = { messageHandlers: { QVExt: { postMessage } } };
  installNativeCommands();
  (window as unknown as { GenerateCode(): void }).GenerateCode();
  expect(postMessage).toHaveBeenCalledWith('["generateCode",[],null]');
});

test('a test that can’t begin says why', () => {
  installNativeCommands().ShowNavBar();
  expect(say.mock.lastCall![0]).toMatch(/^导航栏显示失败，错误描述：./);
});
