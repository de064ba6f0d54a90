/** A list of all web views, where pages are tried out. */
import type { WebView } from '@/bridge/runtime';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { isDevelopmentApp } from './environment';
import { addMembers, app, elementById, ui } from './surface';

declare module './surface' {
  interface OlderUi {
    /** Puts the button for the list into the header. */
    addWindowListView(): void;
    showWindowList(): void;
  }
  interface OlderApp {
    /** What the host's tools do with the markup of a page. */
    sendPageHtmlToSVR?(): void;
  }
}

const BUTTON = 'kt_window_btn';

/** The path of a server page below the folder of the application. */
function serverPath(url = ''): string {
  const [, path] = /sysa(.*?)(?:sysa|$)/.exec(url) ?? /sysn(.*?)(?:sysn|$)/.exec(url) ?? [];
  return path || '----';
}

function cell(text: string, whole?: string): HTMLElement {
  const made = document.createElement('td');
  made.textContent = text;
  if (whole) made.addEventListener('click', () => window.alert(whole));
  return made;
}

function row(view: WebView): HTMLElement {
  const { url, qvml } = view as PageWindow;
  const path = serverPath(url || qvml?.url);
  const made = document.createElement('tr');
  made.append(
    cell(view.id ?? '', view.id ?? ''),
    cell(`${view.getStyle()?.zindex ?? ''}=[${view.getTitle()}]`),
    cell(view.getURL()?.slice(-20) || '----------'),
    cell(path, path),
  );
  return made;
}

function button(text: string, tapped: () => void): HTMLElement {
  const made = Object.assign(document.createElement('button'), { type: 'button' });
  made.textContent = text;
  made.addEventListener('click', tapped);
  return made;
}

function showWindowList(): void {
  const table = document.createElement('table');
  const heads = document.createElement('tr');
  heads.append(...['ID', '层级', '本地网址', '接口地址'].map((text) => cell(text)));
  table.append(heads, ...(window.host?.webview.all() ?? []).map(row));
  const place = document.createElement('p');
  place.append(
    `URL=【...${location.href.slice(-25)}】`,
    document.createElement('br'),
    `ID=【${currentWindow()?.id}】`,
  );
  const source = button('查看源码', () => {
    if (window.confirm(document.documentElement.outerHTML)) app.sendPageHtmlToSVR?.();
  });
  const json = button('查看JSON', () => window.alert(JSON.stringify(currentWindow()?.qvml)));
  app.alert('');
  document.querySelector('#ui_confirm_mask > :last-child .confirm-body')?.append(table, place, source, json);
}

export function installWindowList(): void {
  addMembers(ui, {
    addWindowListView() {
      const title = document.querySelector('#page-header .page-headertitle');
      if (!isDevelopmentApp() || !title || elementById(BUTTON)) return;
      document.title = title.textContent;
      const opener = button('窗口查看', () => ui.showWindowList());
      opener.id = BUTTON;
      title.append('\u00A0', opener);
    },
    showWindowList,
  });
}
