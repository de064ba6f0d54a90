/** Requests of older pages. One is registered with its page and values, and then sent; the answer comes as text. */
import { leadsElsewhere } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { pushToken } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { addMembers, app, info, page, ui } from './surface';

declare module './surface' {
  interface OlderApp {
    net: Net;
  }
  interface OlderPage {
    __app_net_url: string;
    __app_net_senddata: Datum[] | null;
    __app_net_backdata: string | null;
    app_net_wait_thwnd: ReturnType<typeof setTimeout> | 0;
  }
}

interface Datum {
  id: string;
  val: unknown;
}

/** A request that has been answered, or given up. */
export interface Answered {
  statusText: string;
  responseText: string;
  /** The envelope. */
  posted: string;
  /** The server has taken it. */
  isGood: boolean;
}

/** Older pages also leave a text out as null. */
type Given = string | null;

export type TakeAnswer = (text: string, request: Answered) => void;

interface Net {
  /** What the wait box says during the next request. Nothing shows none; an empty text stands for the usual words. */
  WaitMessage: string | null;
  xhttpstate: 0 | 1;
  regEvent(url: string): void;
  addparam(key: string, value: unknown): void;
  addparamByPage(): void;
  send(
    backfun?: TakeAnswer | null,
    model?: Given,
    action?: Given,
    cmdkey?: Given,
    cmdtxt?: Given,
    timeout?: number,
  ): void;
  /** The page document in the answer that is being handled. */
  getqvml(): PageDocument | null;
}

const TIMEOUT = 50000;
const WAIT_AFTER = 500;
/** Before this mark, a model stands for the whole envelope. */
const WHOLE = 'qvml:';

/** What the user has tapped, as the server is told of it. */
function tappedElement(): string | undefined {
  const target = window.event?.target;
  if (!(target instanceof HTMLElement)) return undefined;
  const element = target.closest('button') ?? target;
  const attribute = (name: string) => element.getAttribute(name) ?? '';
  return JSON.stringify({
    TagName: element.tagName,
    ID: element.id || attribute('dbname'),
    Name: attribute('name'),
    InnerText: (element.innerText ?? element.textContent ?? '').slice(0, 50),
    Value: (element as HTMLInputElement).value || attribute('value'),
    Ico: attribute('ico'),
  });
}

function writeEnvelope(model?: Given, action?: Given, cmdkey?: Given, cmdtxt?: Given): string {
  const session = localStorage.getItem('sys.last.session');
  const envelope = model?.startsWith(WHOLE)
    ? (JSON.parse(model.slice(WHOLE.length)) as { datas?: Datum[] })
    : {
        ...(model && { model }),
        ...(action && { action }),
        ...(cmdkey && { cmdkey }),
        ...(cmdtxt && { cmdtxt }),
        ...(session !== null && { session }),
        datas: page.__app_net_senddata ?? [],
      };
  const tapped = tappedElement();
  if (tapped) envelope.datas = [...(envelope.datas ?? []), { id: '__RealDomJSON', val: tapped }];
  return JSON.stringify(envelope);
}

function headers(): Record<string, string> {
  const printer = localStorage.getItem('checkSMInfoSerial');
  localStorage.removeItem('checkSMInfoSerial');
  const token = pushToken();
  return {
    'Content-Type': 'application/json',
    'Quorvel-HostUrl': info.hosturl ?? '',
    'Machine-Type': info.IsIOS ? 'IPhone' : 'Android',
    ...(token && { 'Machine-Token': token }),
    ...(printer && { 'Printer-Sign': printer }),
  };
}

function showWaitingSoon(): void {
  const { WaitMessage } = app.net;
  if (WaitMessage === null) {
    app.net.WaitMessage = '';
    return;
  }
  page.app_net_wait_thwnd = setTimeout(() => {
    if (app.net.xhttpstate) ui.showWaiting(WaitMessage || '亲，努力加载中，请稍候..');
  }, WAIT_AFTER);
}

function finish(text: string, request: Answered, backfun?: TakeAnswer | null): void {
  clearTimeout(page.app_net_wait_thwnd);
  app.net.xhttpstate = 0;
  ui.closeWaiting();
  app.net.WaitMessage = '';
  page.__app_net_backdata = text;
  try {
    backfun?.(text, request);
  } finally {
    page.__app_net_backdata = null;
  }
}

const send: Net['send'] = (backfun, model, action, cmdkey, cmdtxt, timeout) => {
  const url = page.__app_net_url;
  // Who the user is concerns the company's own servers only.
  if (leadsElsewhere(url)) return ui.toast('该地址不属于公司的服务器，无法访问');
  const posted = writeEnvelope(model, action, cmdkey, cmdtxt);
  const request = new XMLHttpRequest();
  const answered = () => {
    const { status, statusText, responseText } = request;
    return { statusText, responseText, posted, isGood: status >= 200 && status < 300 };
  };
  request.open('POST', url);
  for (const [name, value] of Object.entries(headers())) request.setRequestHeader(name, value);
  request.timeout = timeout || TIMEOUT;
  const end = (text: string) => finish(text, answered(), backfun);
  request.addEventListener('load', () => end(request.responseText));
  request.addEventListener('error', () => end(''));
  request.addEventListener('timeout', () => end('连接超时'));
  app.net.xhttpstate = 1;
  showWaitingSoon();
  request.send(posted);
  return undefined;
};

export function installRequests(): void {
  Object.assign(page, {
    __app_net_url: '',
    __app_net_senddata: null,
    __app_net_backdata: '',
    app_net_wait_thwnd: 0,
  });
  addMembers(app, {
    net: {
      WaitMessage: '',
      xhttpstate: 0,
      regEvent(url) {
        page.__app_net_url = url;
        page.__app_net_senddata = [];
      },
      addparam: (id, val) => void (page.__app_net_senddata ??= []).push({ id, val }),
      addparamByPage() {},
      send,
      getqvml() {
        const answer = parseJson<PageDocument>(page.__app_net_backdata);
        return answer?.header || answer?.body ? answer : null;
      },
    },
  });
}

/** Posts values, as texts, to a page of the server. */
export function ask(url: string, values: Record<string, unknown>, ...request: Parameters<Net['send']>): void {
  app.net.regEvent(url);
  for (const [key, value] of Object.entries(values)) app.net.addparam(key, String(value));
  app.net.send(...request);
}
