/** The start of an older page, once the host reports that it is ready. */
import { takePageBackKey } from '@/shell/back-key';
import { colourStatusBar, store } from '@/shell/native';
import { runServerScript } from '@/shell/server-script';
import { repairHostUrl } from '@/shell/start';
import { currentWindow } from '@/shell/surface';
import { isCubrel, isDevelopmentApp } from './environment';
import { app, elementById, info, page, ui } from './surface';

declare module './surface' {
  interface OlderUi {
    clientHeight: number;
    clientWidth: number;
  }
  interface OlderPage {
    ___plusReady(): void;
    tryInitMachineSN(): void;
    /** The page takes the taps on its report. */
    onListClick?(data: unknown): void;
    /** The document as text, where pages are tried out. */
    QVMLJSON?: string;
  }
}

/** The device's number, of which the server knows it. */
function tryInitMachineSN(): void {
  if ((info.sn ?? '').length >= 6) return;
  const number = (window.host?.device.uuid ?? '').replace(/[^a-z\d]/gi, '').slice(0, 16);
  if (number) store('info.config.sn', number);
}

function measure(): void {
  ui.clientHeight = document.documentElement.clientHeight;
  ui.clientWidth = document.documentElement.clientWidth;
}

/** What the page was opened with. */
function takeSurroundings(): void {
  const view = currentWindow();
  try {
    info.curr.config = JSON.parse(info.items('sys.server.info') ?? 'null') as typeof info.curr.config;
  } catch {
    // The page does without it.
  }
  const host = info.items('hosturl');
  info.hosturl = host && repairHostUrl(host, (repaired) => info.setitem('hosturl', repaired));
  info.curr.url = view?.url ?? '';
  info.curr.model = view?.qvmodel ?? info.curr.model;
  info.curr.action = view?.qvaction ?? info.curr.action;
}

function runDocumentScript(): void {
  const document = currentWindow()?.qvml;
  if (!document) return;
  try {
    runServerScript(document.scripttext);
    if (isDevelopmentApp()) page.QVMLJSON = JSON.stringify(document);
  } catch {
    // The page starts without it.
  }
}

function listenForTaps(): void {
  if (!page.onListClick) return;
  app.addMessageEvent<{ recid?: string; data?: unknown } | null>('ASPReportListClickMessage', (message) => {
    if (message?.recid === currentWindow()?.id) page.onListClick!(message?.data);
  });
}

function prepareHeader(): void {
  const home = document.querySelector('button[ico="home"]');
  home?.setAttribute('ico', 'back');
  home?.addEventListener('click', () => ui.close());
  page._SysExtTagHandle();
  page._SysExtTagHandle2();
  const header = elementById('page-header');
  if (header) header.style.position = 'fixed';
}

/** The content ends where the footer begins. */
function fitContent(): void {
  const [footer, content] = [elementById('page-footer'), elementById('page-content')];
  if (!footer || !content) return;
  const fit = () => (content.style.bottom = `${footer.offsetHeight}px`);
  setTimeout(fit, 10);
  window.addEventListener('resize', fit);
}

function ___plusReady(): void {
  tryInitMachineSN();
  page.___handleRedirectData();
  const keepsColour = /newindex_cubrel|navigation_cubrel/.test(location.href);
  if (!isCubrel()) colourStatusBar('#075387');
  else if (!keepsColour) colourStatusBar('#3B3E50');
  takePageBackKey({ isOpen: () => true, leave: page.__onback });
  takeSurroundings();
  measure();
  runDocumentScript();
  page.onPageInit?.();
  listenForTaps();
  const view = currentWindow();
  if (view) view.lMenuData = null;
  prepareHeader();
  page.onPageLoad?.();
  fitContent();
  page.handleWindowPos();
  setTimeout(() => page.__handleSilderBars(), 50);
  setTimeout(() => page.__AutoDisposeWindow(), 6000);
  page.addSoftKeyHack();
  page.addInputCloseBtnHock();
  page.regHisData();
  page.handleBillUIFields();
  ui.addWindowListView();
  measure();
}

export function installStart(): void {
  Object.assign(page, { ___plusReady, tryInitMachineSN });
  document.addEventListener('plusready', () => {
    page.__currwin = currentWindow() ?? null;
    page.___plusReady();
  });
}
