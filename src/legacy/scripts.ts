/** Scripts of the host that older pages load while they run, and the host's log. */
import { callService, store, stored } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { isDevelopmentApp, readsNoFiles } from './environment';
import { addMembers, app, elementById, fill, info, page } from './surface';

declare module './surface' {
  interface OlderApp {
    /** Loads and runs a script; one that mustn't wait is there when this returns. */
    loadScriptFile(ScriptPath: string, Asyn?: unknown): void;
    getScriptCode(ScriptPath: string, func?: (code: string) => void): string;
    /** Puts the script of a document aside for the page that opens next; gives the parameter that names it. */
    CreateScriptUrl(urlsign: string, qvml?: PageDocument | null): string;
    callStack(): void;
    printCallStack(): void;
  }
  interface OlderPage {
    FileJsInfo: {
      getFileString(filePath: string): string;
      setFileString(filePath: string, value: string): void;
    };
    /** Puts the texts of the host's scripts aside, for devices that can't read them when they are needed. */
    PreloadFileJS(): Promise<void>;
    /** Turns off the log-in by fingerprint. */
    UpdateComplete(): void;
    GetLogText(fun: (text: unknown) => void): void;
    ClearLogText(): void;
    showAppLog(): void;
  }
}

const SIGN = 'PageScriptCacheSign';
const BODY = 'PageScriptCacheBody';

function CreateScriptUrl(separator: string, document?: PageDocument | null): string {
  const header = document?.header;
  if (!header?.scripttext) return '';
  const sign = `${Date.now()}${1 + Math.floor(Math.random() * 1_000_000)}`;
  localStorage.setItem(SIGN, sign);
  localStorage.setItem(BODY, header.scripttext);
  header.scripttext = '';
  return `${separator}${SIGN}=${sign}`;
}

/** Runs the script that the page before has put aside for this one. */
export function takeScript(): void {
  const sign = localStorage.getItem(SIGN);
  if (!sign || !location.href.includes(`${SIGN}=${sign}`)) return;
  const script = localStorage.getItem(BODY);
  localStorage.removeItem(SIGN);
  localStorage.removeItem(BODY);
  runServerScript(script);
}

const kept = {
  getFileString: (path: string) => stored(path) ?? '',
  setFileString: store,
};

/** Scripts come from the app itself, whatever address is given. */
function ownAddress(path: string): string {
  const { origin, href } = new URL(path, location.href);
  if (origin !== location.origin) throw new Error(`${href} is no script of the app`);
  return href;
}

function addScript(content: Partial<HTMLScriptElement>): void {
  document.head.append(Object.assign(document.createElement('script'), content));
}

/** Runs at once, and may define what the next line calls. */
const run = (code: string) => code && addScript({ text: code });

function request(path: string, isAsync: boolean): XMLHttpRequest {
  const file = new XMLHttpRequest();
  file.open('GET', ownAddress(path), isAsync);
  return file;
}

function readNow(path: string): string {
  const file = request(path, false);
  file.send();
  if (file.status !== 200) throw new Error(`${path} ${file.status}`);
  return file.responseText;
}

/** The text of a file; nothing when it can't be read. */
const readLater = (path: string) =>
  new Promise<string>((resolve) => {
    const file = request(path, true);
    file.addEventListener('loadend', () => resolve(file.status === 200 ? file.responseText : ''));
    file.send();
  });

function loadScriptFile(path: string, isAsync?: unknown): void {
  try {
    if (isAsync ?? true) addScript({ src: ownAddress(path) });
    else if (!readsNoFiles()) run(readNow(path));
    else if (kept.getFileString(path)) run(kept.getFileString(path));
    else void readLater(path).then(run);
  } catch (error) {
    const { message, stack } = error as Error;
    // Some devices don't find the files of the host.
    if (!message.includes('/skin/script')) window.alert(`${message}\r\n${stack}`);
  }
}

function getScriptCode(path: string, use?: (code: string) => void): string {
  if (!readsNoFiles()) return readNow(path);
  const code = kept.getFileString(path);
  if (!code) {
    void readLater(path).then((text) => {
      if (!text) return;
      run(text);
      use?.(text);
    });
  }
  return code;
}

const inFolder = (folder: string, names: string) =>
  names
    .trim()
    .split(/\s+/)
    .map((name) => `../skin/script/${folder}${name}.js`);

const hostScripts = [
  ...inFolder(
    'billtablelayouts/bill.',
    `content.kc.kcinfo.showtop list.hidden.contract.add.contractlist list.hidden.moneyback list.hidden.mxlist
     list.hidden.paybxlist list.hidden.payjk list.hidden.setrklist list.plan.blue list.plan.reply list.plan.tel
     list.tel.dp list.tel.person list.tel.reply`,
  ),
  ...inFolder(
    'view/store/kuout/',
    `directkuoutedit directkuoutscan directkuoutxlh kuoutexec kuoutmxedit kuoutscan kuoutxlhlist mcontractkuout
     mobileaddaddress mobilechoseaddress`,
  ),
  ...inFolder(
    'view/store/kuin/',
    'directkuinedit directkuinscan kuinexec kuinscan mobilekuin mobilekuinedit',
  ),
  ...inFolder(
    '',
    'bill.contract.listedit billplanmonthPage bill.datepicker comm.SilderLeftRight bill.radiobox',
  ),
];

async function PreloadFileJS(): Promise<void> {
  for (const path of hostScripts) {
    const code = await readLater(path);
    if (!code) return;
    kept.setFileString(path, code);
  }
}

function UpdateComplete(): void {
  const user = stored('Biometric.username');
  if (isDevelopmentApp() || !user || stored(`BiometricStatus_${user}`) !== '1') return;
  store(`BiometricStatus_${user}`, '0');
  callService('ServiceManager', 'UpdateComplete');
}

function GetLogText(use: (text: unknown) => void): void {
  if (!isDevelopmentApp()) callService('ServiceManager', 'GetLogText', [], use, use);
}

const tell = (answer: unknown) => window.alert(String(answer));

function ClearLogText(): void {
  if (!isDevelopmentApp()) callService('ServiceManager', 'ClearLogText', [], tell, tell);
}

const LOG = 'qvsyslog';

/** The host's log over the page, from where it can be sent to the server. */
function showLog(text: unknown): void {
  const layer = elementById(LOG) ?? Object.assign(document.createElement('div'), { id: LOG });
  const form = Object.assign(document.createElement('form'), {
    method: 'post',
    enctype: 'multipart/form-data',
    action: `${info.items('hosturl')}/mobilephone/applog.asp?isfile=1`,
    target: 'xxf',
  });
  form.append(
    Object.assign(document.createElement('textarea'), { name: 'data', value: String(text), wrap: 'off' }),
  );
  const buttons = document.createElement('p');
  const actions: [string, () => void][] = [
    ['提交', () => form.submit()],
    ['关闭', () => (layer.hidden = true)],
    ['清除日志', () => window.confirm('确定要清除?') && ClearLogText()],
  ];
  for (const [caption, onclick] of actions) {
    const button = Object.assign(document.createElement('button'), { type: 'button', onclick });
    button.textContent = caption;
    buttons.append(button);
  }
  const answer = Object.assign(document.createElement('iframe'), { name: 'xxf', width: '1', height: '1' });
  fill(layer, form, buttons, answer);
  layer.hidden = false;
  document.documentElement.append(layer);
}

const callers = () => (new Error().stack ?? '').split('\n').slice(3);

export function installScripts(): void {
  addMembers(app, {
    loadScriptFile,
    getScriptCode,
    CreateScriptUrl,
    callStack: () => console.log(`functions on stack:\n${callers().join('\n')}`),
    printCallStack: () =>
      [...callers(), null].forEach((line, place) => console.log(`QVAppStack${place + 1}: ${line}`)),
  });
  Object.assign(page, {
    FileJsInfo: kept,
    PreloadFileJS,
    UpdateComplete,
    GetLogText,
    ClearLogText,
    showAppLog: () => GetLogText(showLog),
  });
}
