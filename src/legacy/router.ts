/** The router of older pages: opens the host's page that shows an answer of the server, or does what the answer says. */
import type { WebView } from '@/bridge/runtime';
import { businessCardMembers } from '@/shell/business-card';
import type { MessageRecord, PageDocument } from '@/shell/page-document';
import { writeShared } from '@/shell/page-storage';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { isCubrel } from './environment';
import type { Answered, TakeAnswer } from './net';
import { addMembers, app, info, page, ui } from './surface';
import { nextLevel } from './windows';

type Use = (answer: PageDocument | string, view?: WebView) => void;

declare module './surface' {
  interface OlderUi {
    /** What follows the answer to a request. */
    CQVMLPageHandle(
      url: string,
      isback?: unknown,
      mustmenu?: unknown,
      lmTop?: number,
      func?: Use | null,
      target?: string,
      opentype?: string,
      msgid?: string,
      initfun?: (document: PageDocument | null) => void,
    ): TakeAnswer;
    onCQVMLPageHandle(document: PageDocument | null): Promise<void> | void;
    showButtonDiv(document: PageDocument): void;
  }
  interface OlderApp {
    doReresh?(): void;
  }
  interface OlderPage {
    /** Takes over the document with which this page has been loaded anew. */
    ___handleRedirectData(): void;
    /** The host's log-in page takes its answers itself. */
    SetUpstopLogining?: number;
    onQVMLSource?(document: PageDocument): void;
    onQVMLApprove?(document: PageDocument): void;
    onQVMLMessage?(document: PageDocument): void;
    onsaveok?(message: MessageRecord): void;
    ondeleteok?(message: MessageRecord): void;
    onSelfMessage?(message: MessageRecord): void;
    onPageShowComplete?(view: WebView): void;
    repairDealNodesUI?(document: PageDocument): void;
  }
}

const NO_NETWORK = '亲，网络不给力!';
const isOffline = () => window.host?.networkinfo.getCurrentType() === 1;

/** What the answer handler was told when the request went out. */
interface Request {
  url: string;
  isback: unknown;
  mustmenu: unknown;
  lmTop: number;
  use?: Use | null;
  target: string;
  opentype?: string;
  msgid: string;
  posted: string;
  initfun?: (document: PageDocument | null) => void;
}

/** A page of the host for a document, and the name and the extras of its web view. */
interface Opening {
  path: string;
  name: string;
  extras: object;
  styles?: object;
  /** The page gets the document's script by its address. */
  takesScript?: boolean;
}

function windowKey({ header }: PageDocument, { url, msgid }: Request): string {
  if (header.pagesign) return header.pagesign;
  const path = url
    .replace(info.hosturl ?? '', '')
    .replace(/[/.]/g, '')
    .split('?')[0]!;
  return path.slice(-20) + msgid;
}

const extrasFor = (document: PageDocument, request: Request, qvmodel: string) => ({
  lmsrlTop: request.lmTop,
  qvml: document,
  querystring: request.posted,
  url: request.url,
  qvmodel,
  qvaction: qvmodel === 'home' ? '' : 'init',
  isback: request.isback ? 1 : 0,
  ...(qvmodel === 'report'
    ? { opentype: request.opentype }
    : { lMenuData: request.mustmenu ? currentWindow()?.lMenuData : null }),
});

const editedLists = [
  'mobilephonesalesmanagecontractcontractlist_list',
  'mobilephonefinancemanageapplymxlist_list',
  'mobilephonefinancemanageemploymxlist_list',
  'mobilephonefinancemanageexpendituremxlist_list',
  'mobilephonesalesmanagerepairdealprolist_list',
];
const contacts = 'mobilephoneofficemanagebusinesscardlist_list';
const attendance = 'mobilephoneofficemanageattendancesignin_list';

/** The page for a report, and whether it runs the document's script. */
function reportPage({ header, body }: PageDocument): Pick<Opening, 'path' | 'takesScript'> {
  const { id, caption } = body.report ?? {};
  const name = `mobilephone${(id ?? '').toLowerCase().split('mobilephone').slice(1).join('mobilephone')}`;
  if (editedLists.includes(name)) return { path: 'report/listedit', takesScript: true };
  if (name === contacts) return { path: 'report/contacts' };
  if (caption === '考勤签到' || name === attendance) return { path: 'report/signIn' };
  return { path: header.version === 'net' ? 'report/report' : 'report/list', takesScript: true };
}

const findView = (name: string) => window.host?.webview.getWebviewById(name);

/** An open page is built anew from the document that its next start finds. */
const handOver = {
  pending: 'sys.temp.selfrefresh',
  url: 'sys.temp.selfrefreshUrl',
  answer: 'sys.temp.selfrefreshQVML',
  /** The web view that it is for: another page may start before. */
  view: 'sys.temp.selfrefreshView',
};

function addressOf(document: PageDocument, { path, name, takesScript }: Opening): string {
  const wide = (document.header as { commviewport?: boolean }).commviewport && name.startsWith('b_i_');
  const query = wide ? '?commviewport=1' : '';
  const script = takesScript ? app.CreateScriptUrl(query ? '&' : '?', document) : '';
  return `../${path}.html${query}${script}`;
}

/**
 * Shows another document in a web view that is open. Not every host gives it other extras, so its next start finds the
 * document in the storage.
 */
function load(
  view: WebView,
  document: PageDocument,
  { url }: Request,
  opening: Opening,
  extras?: object,
): WebView {
  const address = addressOf(document, opening);
  writeShared(() => {
    localStorage.setItem(handOver.url, url);
    localStorage.setItem(handOver.answer, JSON.stringify(document));
    localStorage.setItem(handOver.view, view.__uuid__);
    localStorage.setItem(handOver.pending, '1');
  });
  view.loadURL(address, extras);
  return view;
}

function open(document: PageDocument, request: Request, opening: Opening): WebView {
  const { name, styles, extras } = opening;
  if (name.startsWith('r_i_') && request.target === 'self' && document.header.version === 'net') {
    return load(currentWindow()!, document, request, opening);
  }
  const address = addressOf(document, opening);
  return window.host!.webview.create(address, name, { zindex: nextLevel(), ...styles }, extras);
}

/** Brings a page back that is open already. */
function reuse(view: WebView, refresh: () => void): WebView {
  refresh();
  view.setStyle({ zindex: nextLevel() });
  return view;
}

const hasMenu = (view?: PageWindow) => Boolean(view?.lMenuData);

function showReport(document: PageDocument, request: Request, key: string): Shown {
  const name = `r_i_${key}`;
  const found = findView(name) as PageWindow | undefined;
  if (found && hasMenu(found) === hasMenu(currentWindow()) && found.getURL().indexOf('report/listedit') > 0) {
    return { view: reuse(found, () => found.evalJS('qvListEdit.refreshPage()')), isReused: true };
  }
  const extras = extrasFor(document, request, 'report');
  return { view: open(document, request, { ...reportPage(document), name, extras }) };
}

/** Forms that are made anew each time, and those that take a new document without loading again. */
const service = 'roductbillserviceasp';
const neverReused = [service, 'remanagecaigouaddasp'];
const takeDocument = 'managecontractaddasp|ncemanageapplyaddasp|cemanageemployaddasp';

function showBill(document: PageDocument, request: Request, key: string): Shown | undefined {
  if ((document.body.bill?.uitype ?? '').indexOf('showbottondiv') > 0) {
    ui.showButtonDiv(document);
    return undefined;
  }
  const name = `b_i_${key}`;
  const extras = extrasFor(document, request, 'bill');
  const styles = { contentAdjust: false };
  const opening = { path: 'bill/bill', name, extras, styles, takesScript: true };
  const found = findView(name) as PageWindow | undefined;
  if (found && found !== currentWindow() && !neverReused.includes(key.toLowerCase())) {
    const refresh = () => {
      if (takeDocument.includes(key)) found.qvml = document;
      else load(found, document, request, opening, extras);
    };
    return { view: reuse(found, refresh), isReused: true };
  }
  if (key === service) found?.close('none');
  return { view: open(document, request, opening) };
}

function showHome(document: PageDocument, request: Request, key: string): Shown {
  const path = isCubrel() ? 'newhome/newindex_cubrel' : 'newhome/newindex';
  const extras = extrasFor(document, request, 'home');
  return { view: open(document, request, { path, name: `h_${key}`, extras }) };
}

interface Shown {
  view: WebView;
  isReused?: boolean;
}

/** A member of the host's page for forms, by its path. */
function billMember(path: unknown): ((argument: unknown) => void) | undefined {
  let owner: unknown = page.bill;
  let member: unknown = owner;
  for (const step of String(path ?? '').split('.')) {
    owner = member;
    member = (owner as Record<string, unknown> | undefined)?.[step];
  }
  return typeof member === 'function' ? (member.bind(owner) as (argument: unknown) => void) : undefined;
}

function takePanel(document: PageDocument): void {
  billMember(document.body.panel?.uitype)?.(document);
  page.onQVMLApprove?.(document);
}

function takeCallback({ body }: PageDocument): void {
  try {
    const handler = billMember('NetVerHandleBillCallBack');
    if (handler) handler(body.callback);
    else runServerScript(body.callback?.scripttext);
  } catch (error) {
    window.alert(`执行回执过程失败，问题描述：${error instanceof Error ? error.message : String(error)}`);
  }
}

type OlderMessage = MessageRecord & { uitype?: string };

/** Gives whether the page closes. */
function tellOf(message: OlderMessage, text: string): boolean {
  const { url, target } = message;
  if (url) {
    app.net.WaitMessage = null;
    app.net.regEvent(`${(info.hosturl ?? '').replace(/\/$/, '')}/${url}`);
    app.net.send();
  }
  if (/保存成功|修改成功/.test(text)) {
    app.sendMessage('ChildPageClose');
    page.onsaveok?.(message);
  }
  if (text.includes('删除成功')) page.ondeleteok?.(message);
  ui.toast(text.replace('\\n', ''), 1.5);
  if (target === 'self') page.onSelfMessage?.(message);
  if (target === '_refresh') app.doReresh?.();
  if (target === 'close') ui.close();
  return target === 'close';
}

function takeMessage(document: PageDocument): void {
  const message = (document.body.message ?? {}) as OlderMessage;
  const { uitype, data, script } = message;
  const text = String(message.text ?? '');
  if (uitype === 'tooltip') {
    if (tellOf(message, text)) return;
  } else if (uitype === 'scripttxt') runServerScript(script);
  else if (uitype === 'script') runServerScript(text);
  else if (data) ui.ShowErrorDlg('系统消息', text, String(data));
  else app.alert(text);
  page.onQVMLMessage?.(document);
}

const routes: Record<
  string,
  ((document: PageDocument, request: Request, key: string) => Shown | undefined | void) | undefined
> = {
  'report.init': showReport,
  'bill.init': showBill,
  home: showHome,
  panel: takePanel,
  message: takeMessage,
  callback: takeCallback,
};

function reportNoDocument({ statusText, responseText }: Answered): void {
  if (isOffline()) return app.alert(NO_NETWORK);
  const details = `网络状态:${statusText}\n\n${responseText}`;
  return ui.ShowErrorDlg(info.alertTitle, NO_NETWORK, details);
}

function reportStatus(message: string): void {
  if (message.indexOf('发生错误') > 0) {
    ui.ShowErrorDlg(info.alertTitle, '请求失败，服务器发生内部错误！', message);
  } else app.alert(message, () => app.SysLoginout(true));
}

/** Shows a page that has opened, once it has loaded, and then lets go of the one that it replaces. */
function showPage({ view, isReused }: Shown, document: PageDocument, { use, target }: Request): void {
  const current = currentWindow()!;
  if (view === current) return;
  const done = () => {
    use?.(document, view);
    page.onPageShowComplete?.(view);
    if (target !== 'self') return;
    current.hide('none');
    setTimeout(() => current.close('none'), 200);
  };
  if (isReused) view.show('none', 0, done);
  else view.addEventListener('loaded', () => view.show('zoom-fade-out', 200, done));
}

async function route(document: PageDocument | null, request: Request, answer: Answered): Promise<void> {
  const filling = ui.onCQVMLPageHandle(document);
  // As long as nothing is waited for, what the page does now can read the answer.
  if (filling) await filling;
  request.initfun?.(document);
  if (!document?.header) return reportNoDocument(answer);
  const { model = '', action = '' } = document.body ?? {};
  const { target, use } = request;
  if ((model === 'bill' || model === 'report') && (target === 'none' || target === 'close')) {
    use?.(answer.responseText);
    if (target === 'close') currentWindow()?.close();
    return undefined;
  }
  const { status, message } = document.header;
  if (String(status) !== '0') return reportStatus(String(message ?? ''));
  if (model === 'source') return page.onQVMLSource?.(document);
  const handler = routes[action ? `${model}.${action}` : model];
  if (!handler) {
    return window.alert(`系统暂未支持解析【${model}】模型，【${action}】行为的接口数据。`);
  }
  const shown = handler(document, request, windowKey(document, request));
  if (shown) showPage(shown, document, request);
  return undefined;
}

function takeHandOver(): void {
  const view = currentWindow();
  const meant = localStorage.getItem(handOver.view);
  if (localStorage.getItem(handOver.pending) !== '1' || (meant && meant !== view?.__uuid__)) return;
  try {
    const document = JSON.parse(localStorage.getItem(handOver.answer)!) as PageDocument;
    const url = localStorage.getItem(handOver.url) ?? '';
    document.url = url;
    if (view) Object.assign(view, { qvml: document, url });
  } catch {
    // The page keeps the document that it has.
  }
  localStorage.setItem(handOver.pending, '');
  localStorage.setItem(handOver.answer, '');
}

export function installRouter(): void {
  page.___handleRedirectData = takeHandOver;
  addMembers(ui, {
    CQVMLPageHandle(
      url,
      isback,
      mustmenu,
      lmTop = 0,
      use = undefined,
      target = 'self',
      opentype = undefined,
      msgid = '',
      initfun = undefined,
    ) {
      return (text, answer) => {
        if (page.SetUpstopLogining === 1) return use?.(text);
        const document = app.net.getqvml();
        const { posted } = answer;
        const request = { url, isback, mustmenu, lmTop, use, target, opentype, msgid, posted, initfun };
        return void route(document, request, answer);
      };
    },
    onCQVMLPageHandle(document) {
      if (!window.ScanObject || !document) return undefined;
      if (document.header && document.body) return businessCardMembers.onCQVMLPageHandle(document);
      window.ScanObject = null;
      if (!document.header && isOffline()) app.alert(NO_NETWORK);
      return undefined;
    },
    showButtonDiv(document) {
      const isDealt = document.body.bill?.uitype === 'bill.showbottondiv.dealNodeUI';
      if (isDealt) page.repairDealNodesUI?.(document);
    },
  });
}
