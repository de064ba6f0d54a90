/** The web views of older pages: they are stacked by their levels, and a page that closes hands the screen back. */
import type { WebView, WebViewStyle } from '@/bridge/runtime';
import { parseJson } from '@/shell/json';
import { callService, colourStatusBar, stored } from '@/shell/native';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { showText } from '@/shell/formatted-text';
import { dialogMembers } from '@/shell/dialogs';
import { confirmVeil } from './dialogs';
import { isCubrel } from './environment';
import { ask } from './net';
import { addMembers, app, elementById, info, page, ui } from './surface';

declare module './surface' {
  interface OlderUi {
    /** Opens a page over this one, or brings it back. Gives its web view, unless it is in sight already. */
    OpenURL(
      url: string,
      id?: string,
      backfun?: () => void,
      qvml?: unknown,
      menuData?: unknown,
      dataurl?: string,
      lmsrlTop?: number,
      isback?: number,
    ): WebView | false | undefined;
    setTopWindow(winid?: string): void;
    getTopVisibleWindow(): WebView | undefined;
    close(hwnd?: string): void;
    closeEventList: (() => void)[];
    addCloseLister(fun: () => void): void;
    closeSelfAndParent(url: string): void;
    SetWindowFocus(): void;
    setCurrWindowFocus(): void;
    setTitle(title: string): void;
    GetOpenerWindowID(): string;
    reportlinkTouch(t: number, box: HTMLElement): void;
    getDataByUrl(url: string, parms?: Record<string, unknown> | TakeObject, callback?: TakeObject): void;
    onSendPosition(): void;
  }
  interface OlderApp {
    SysLoginout(disconfirm?: boolean): void;
    SysExit(): void;
    _SysLoginoutReg(): void;
    CloseAndroidService(): void;
  }
  interface OlderPage {
    __onback(): false | void;
    regHisData(): void;
    __AutoDisposeWindow(): void;
    /** Set by whatever handles a touch that moves. */
    __touchmoving?: 0 | 1;
  }
}

type TakeObject = (answer: object) => void;

const webViews = () => window.host?.webview;
const others = () =>
  webViews()
    ?.all()
    .filter((view) => view !== currentWindow()) ?? [];
const isLaunch = () => currentWindow() === webViews()?.getLaunchWebview();
/** The level that the host holds: a page's own web view says 1 of itself, wherever it lies. */
const levelOf = (view: WebView) =>
  Number(parseJson<WebViewStyle>(webViews()!.execSync(view, 'getOption'))?.zindex) || 0;
const extrasOf = (view: WebView) => view as PageWindow;

/** The level of a page that opens over this one. */
export const nextLevel = () => (levelOf(currentWindow()!) | 1) + 1;

/** The first of the highest; none lies at level 0. */
const highest = (views: WebView[]): WebView | undefined =>
  views.reduce<WebView | undefined>(
    (top, view) => (levelOf(view) > (top ? levelOf(top) : 0) ? view : top),
    undefined,
  );

const OpenURL: typeof ui.OpenURL = (url, id, backfun, qvml, menuData, dataurl, lmsrlTop, isback) => {
  if (!currentWindow()) {
    ui.toast('亲！网络异常，请检查您的WIFI或移动网络。');
    return false;
  }
  const name = id || url.replace(/[./]/g, '');
  const found = webViews()!.getWebviewById(name);
  if (found?.isVisible()) return undefined;
  const extras = {
    qvml,
    ...(menuData ? { lMenuData: menuData } : {}),
    ...(dataurl && { url: dataurl }),
    ...(lmsrlTop && { lmsrlTop }),
    ...(isback && { isback }),
  };
  const view = found ?? webViews()!.create(url, name, { zindex: nextLevel() }, extras);
  setTimeout(() => view.show('zoom-fade-out', 200, backfun), 200);
  return view;
};

function setTopWindow(winid?: string): void {
  const view = winid ? webViews()?.getWebviewById(winid) : currentWindow();
  const levels =
    webViews()
      ?.all()
      .map((one) => levelOf(one) || 1) ?? [];
  view?.setStyle({ zindex: Math.max(1, ...levels) });
  view?.show('none');
}

function close(hwnd?: string): void {
  app.sendMessage('ChildPageClose');
  for (const listener of ui.closeEventList) {
    try {
      listener?.();
    } catch {
      // The page closes all the same.
    }
  }
  const current = currentWindow();
  if (!current) return;
  const previous = current.opener() ?? highest(others());
  const closing = hwnd ? webViews()!.getWebviewById(hwnd) : current;
  if (!previous) {
    if (isLaunch()) current.close('pop-out', 300);
    return;
  }
  if (isCubrel() && previous.id === 'h_mobilephonehome2asp') colourStatusBar('#55596e');
  if (info.IsIOS) {
    setTimeout(() => {
      previous.show('none', 120);
      setTimeout(() => closing?.close('pop-out', 300), 120);
    }, 100);
  } else {
    previous.evalJS('ui.SetWindowFocus()');
    try {
      closing?.close('pop-out', 120);
    } catch {
      // It may be gone already.
    }
  }
}

function closeSelfAndParent(url: string): void {
  const current = currentWindow();
  const opener = current?.opener();
  const target = opener?.opener();
  if (!target) return;
  const { model } = extrasOf(target).qvml?.body ?? {};
  opener!.evalJS('ui.close()');
  if (model === 'report') {
    app.sendMessage('SysRefreshOpenerPage', { recid: target.id });
    current!.close();
  } else {
    ui.Redirect(withoutOlderFolder(info.curr.mapurl(url)), 'self');
  }
}

/** The newer pages lie beside the folder of the older ones, at which the host URL ends. */
export function withoutOlderFolder(url: string): string {
  if (url.includes('sysn')) return url.replace('/sysa/..', '');
  return url.includes('SYSN') ? url.replace('/sysa', '') : url;
}

function onBack(): false | void {
  const views = webViews()?.all() ?? [];
  const below = views[views.length - 2];
  const leadsHome = /(?:login|newindex_cubrel)\.html/.test(below?.getURL() ?? '');
  if (isCubrel() && (views.length === 2 || views.length === 3) && leadsHome) colourStatusBar('#55596e');
  const veil = confirmVeil();
  if (isLaunch() && !info.IsIOS) {
    const overlay = elementById('bill_floatWebview');
    if (overlay) overlay.remove();
    else ui.close();
    return false;
  }
  if (!veil) return ui.close();
  veil.remove();
  return false;
}

/** The pages with a menu that the user came through, each with its request and its address. */
function regHisData(): void {
  const view = currentWindow() as (PageWindow & { querystring?: string }) | undefined;
  if (!view?.lMenuData || isLaunch()) return;
  const history = info.items('sys.temp.historyData') || '';
  const entries = history ? history.split('\u0001') : [];
  if (view.isback === 1) entries.pop();
  else entries.push(`${view.querystring ?? ''}\u0002${view.url ?? ''}`);
  info.setitem('sys.temp.historyData', entries.join('\u0001'));
}

function disposeWindows(): void {
  const current = currentWindow();
  if (!current || (!current.lMenuData && !isLaunch())) return;
  const top = ui.getTopVisibleWindow();
  const topOpener = top && !extrasOf(top).lMenuData ? top.opener() : null;
  const kept = [webViews()!.getLaunchWebview(), top, current, topOpener];
  const views = webViews()!.all();
  for (let view = views.pop(); view; view = views.pop()) {
    const isMenu = extrasOf(view).lMenuData && levelOf(view);
    if (isMenu && !kept.includes(view) && view.getTitle() !== '工作台') view.close('none');
  }
}

/** Goes back to the first page of the app, which asks for the next user. */
function leave(animation: string): void {
  app._SysLoginoutReg();
  const launch = webViews()!.getLaunchWebview();
  for (const view of others()) if (view !== launch) view.close('none');
  const current = currentWindow()!;
  if (animation !== 'none') current.setStyle({ zindex: 1, mask: 'rgba(0,0,0,0.5)' });
  launch?.show(animation, 200, () => (animation === 'none' ? current.close('none') : current.close()));
}

function logOut(disconfirm?: boolean): void {
  if (isLaunch()) return;
  if (disconfirm) leave('none');
  else askToLeave('您确定要退出系统吗?', () => leave('zoom-fade-out'));
}

const askToLeave = (question: string, leave: () => void) =>
  app.confirm(question, ({ index }) => index === 1 && leave(), info.alertTitle, ['取消', '退出']);

function exit(): void {
  askToLeave('您确定要退出系统吗？', () => {
    app._SysLoginoutReg();
    for (const view of others()) view.close();
    currentWindow()?.close('slide-out-right', 300);
  });
}

function onSendPosition(): void {
  const key = 'ServiceMangeParamGPS';
  const points = stored(key);
  const path = info.items('sys.info.gpssaveurl');
  // Without a place to go to, the points stay.
  if (!points || !path) return;
  const list = points.split('\n').filter((line) => line.trim());
  ask(info.curr.mapurl(path), { point: `[${list.join(',')}]` }, (_, request) => {
    // What the host has added since stays.
    if (request.isGood) window.host?.storage.setItem(key, (stored(key) ?? '').replace(points, ''));
  });
}

const place = (element: HTMLElement) => {
  const { left, top } = element.getBoundingClientRect();
  return `${left}===${top}`;
};

export function installWindows(): void {
  addMembers(ui, {
    OpenURL,
    setTopWindow,
    getTopVisibleWindow: () =>
      highest(
        webViews()
          ?.all()
          .filter((view) => view.isVisible()) ?? [],
      ) ?? currentWindow(),
    close,
    closeEventList: [],
    addCloseLister: (fun) => void ui.closeEventList.push(fun),
    closeSelfAndParent,
    SetWindowFocus: dialogMembers.SetWindowFocus,
    setCurrWindowFocus() {
      if (info.IsIOS) return;
      const { android } = window.host!;
      android.invoke(android.currentWebview(), 'requestFocus');
    },
    setTitle(title) {
      const header = elementById('page-header')!;
      header.setAttribute('title', title);
      showText(header.querySelector<HTMLElement>('.page-headertitle')!, title);
    },
    GetOpenerWindowID: dialogMembers.GetOpenerWindowID,
    reportlinkTouch(t, box) {
      if (t === 1) box.setAttribute('touchlinkattr', place(box));
      else if (!page.__touchmoving && box.getAttribute('touchlinkattr') === place(box)) ui.CQVMLPage(box);
    },
    getDataByUrl(url, parms, callback) {
      const [values, take] = typeof parms === 'function' ? [{}, parms] : [parms ?? {}, callback];
      const use = (text: string) => {
        const answer = parseJson(text);
        if (!answer || typeof answer !== 'object') return ui.toast('网络连接失败，请稍候重试');
        try {
          take?.(answer);
        } catch (error) {
          console.log(`回调函数错误：${String(error)}`);
        }
      };
      ask(info.curr.mapurl(url), values, use, 'report', 'init', '', '', 5000);
    },
    onSendPosition,
  });
  addMembers(app, {
    SysLoginout: logOut,
    SysExit: exit,
    _SysLoginoutReg() {
      const path = info.items('sys.info.exiturl');
      if (!path) return app.CloseAndroidService();
      app.net.WaitMessage = null;
      return ask(`${info.hosturl}/${path}`, {}, () => app.CloseAndroidService());
    },
    CloseAndroidService: () => callService('ServiceManager', 'Close'),
  });
  Object.assign(page, { __onback: onBack, regHisData, __AutoDisposeWindow: disposeWindows });
}
