/**
 * A second way to the native host, beside the bridge: commands with which its functions and permission requests are tried
 * one by one. Test pages call them as global functions, and show each answer in an alert.
 */
import type { NativeHost } from '@/bridge/runtime';
import { isAppleDevice } from './apple-device';

declare global {
  interface Window {
    /** The host's objects, on Android. */
    QVExt?: { Win: NativeHost; File: NativeHost };
    /** The host calls one of the two, under the identifier that it was given. */
    callbacks: Record<string, { success: Answer; fail: Answer }>;
    callbackId(success: Answer, fail: Answer): string;
    /** A random identifier. */
    generateUUID(): string;
  }
}

type Answer = (value: unknown) => void;

export function platform(): 'android' | 'ios' | 'pc' {
  if (/Android|Adr/.test(navigator.userAgent)) return 'android';
  return isAppleDevice() ? 'ios' : 'pc';
}

const say = (value: unknown) => window.alert(String(value));

export function callNative(command: string, args: unknown[] = [], callback?: string): void {
  try {
    if (platform() === 'android') window.QVExt!.Win.receiveHtmlCmd(command, args, callback);
    else
      // oxlint-disable-next-line unicorn/require-post-message-target-origin -- It goes to the host, not to a window.
      window.webkit!.messageHandlers!.QVExt!.postMessage(JSON.stringify([command, args, callback ?? null]));
  } catch (error) {
    say(`js调用原生方法失败，错误描述：${(error as Error).message}`);
  }
}

const tools = {
  getUUID: (prefix: string) => prefix + window.generateUUID().replace(/-/g, '').slice(0, 13),
};

function callbackId(success: Answer, fail: Answer): string {
  const id = tools.getUUID('qv');
  window.callbacks[id] = { success, fail };
  return id;
}

function generateUUID(): string {
  const digits = Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  );
  return digits.join('').replace(/^(.{8})(.{4}).(.{3}).(.{3})/, '$1-$2-4$3-a$4-');
}

/** How many test windows lie below this one. */
const depth = () => parseInt(location.href.split('deep=')[1] ?? '', 10) || 0;
const windowId = () => `W${Date.now()}`;
const nextWindow = () => [windowId(), `index.html?deep=${depth() + 1}`];

/** Shows or hides the host's navigation bar, and turns the button round. */
function navigationBar(): string[] {
  const button = document.getElementById('titleBar') as HTMLButtonElement;
  const shown = button.value === 'on';
  button.value = shown ? 'off' : 'on';
  button.textContent = shown ? '隐藏原生导航栏' : '显示原生导航栏';
  return [String(shown), '#6679ca', 'true'];
}

interface Test {
  command: string;
  /** What is said when the command couldn't be sent, before the reason. */
  failure?: string;
  args?: () => unknown[];
  /** After its success the command is sent once more. */
  again?: boolean;
}

const NOT_CREATED = 'QVExt.Win.创建失败，错误描述：';

/** The commands that have an answer. */
const tests = {
  test: { command: 'test', failure: 'test方法调用失败，错误描述：', args: nextWindow },
  CreateWindow: { command: 'createWindow', args: nextWindow, again: true },
  CloseWindow: {
    command: 'closeWindow',
    failure: '没有打开窗口，或打开窗口失败，错误描述：',
    again: true,
  },
  ReadFile: { command: 'readAllFiles', failure: '读取文件失败，错误描述：' },
  OpenAlbum: { command: 'readAllAlbums' },
  OpenFinger: { command: 'openFinger', failure: '打开指纹失败，错误描述：' },
  OpenLocation: { command: 'openLocationSearch', failure: '打开定位失败，错误描述：' },
  OpenMap: { command: 'openMap', failure: '打开地图失败，错误描述：' },
  SpeechRecognition: { command: 'speechRecognition', failure: '语音识别失败，错误描述：' },
  OpenPush: { command: 'openPush', failure: '打开推送失败，错误描述：' },
  BluetoothPrint: { command: 'bluetoothPrint', failure: '蓝牙打印，错误描述状态：' },
  OpenScan: { command: 'openScan', failure: '打开扫码失败，错误描述：' },
  ShowNavBar: { command: 'showNavBar', failure: '导航栏显示失败，错误描述：', args: navigationBar },
  GetCurrWifiAddress: { command: 'getCurrWifiAddress', failure: '获取wifi地址失败，错误描述：' },
  GetDataByCard: { command: 'getDataByCard', failure: '名片识别失败，错误描述：' },
  saveContactPerson: {
    command: 'saveContactPerson',
    failure: NOT_CREATED,
    args: () => ['测试人员', '13800000000'],
  },
  ContactPermission: { command: 'contactPermission', failure: NOT_CREATED },
  OpenCamera: { command: 'openCamera', failure: NOT_CREATED },
  LocationPermission: { command: 'openLocation', failure: NOT_CREATED },
  FilePermission: { command: 'filePermission', failure: NOT_CREATED },
  SMSPermission: { command: 'smsPermission', failure: NOT_CREATED },
  SpeechPermission: { command: 'speechPermission', failure: NOT_CREATED },
} satisfies Record<string, Test>;

const withoutAnswer = {
  GenerateCode: 'generateCode',
  PermissionRequest: 'openPermission',
  GetIntoDeviceWifiPage: 'getIntoDeviceWifiPage',
};

function run({ command, failure = '', args = () => [], again }: Test): void {
  try {
    const given = args();
    const succeed: Answer = (answer) => {
      say(answer);
      if (again) callNative(command, given);
    };
    callNative(command, given, window.callbackId(succeed, say));
  } catch (error) {
    say(failure + (error as Error).message);
  }
}

/** Makes the commands global functions. Gives those that have an answer. */
export function installNativeCommands(): Record<keyof typeof tests, () => void> {
  const asking = functions(tests, run);
  const telling = functions(withoutAnswer, (command) => callNative(command));
  Object.assign(window, { callbacks: {}, callbackId, callNative, generateUUID, tools }, asking, telling);
  if (platform() === 'android') window.QVExt = { Win: window.quorvelWeb!, File: window.quorvelWeb! };
  setTimeout(showWindow, 500);
  return asking;
}

function functions<Name extends string, Made>(from: Record<Name, Made>, call: (made: Made) => void) {
  const made = {} as Record<Name, () => void>;
  for (const name of Object.keys(from) as Name[]) made[name] = () => call(from[name]);
  return made;
}

/** Test pages may have a place for the window's identifier and depth. */
function showWindow(): void {
  const texts = { winid: windowId(), windeep: `${depth()}级` };
  for (const [id, text] of Object.entries(texts)) {
    const element = document.getElementById(id);
    if (element) element.textContent = text;
  }
}
