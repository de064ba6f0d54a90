/*
 * Carries out the window calls of pages. Kind "UI" looks a method up in one table, the method
 * "NWindow" opens a web view, and all else finds the target web view first and looks the method up
 * in a second table. The methods read and change the shared list of views, the web views in it and
 * what the calling page watches. Records of web views go back as JSON text.
 */
import type { WebViewStyle } from '@/bridge/runtime';
import type { Page } from '../page.ts';
import {
  closeView,
  findView,
  type HostView,
  last,
  loadView,
  openView,
  recordOf,
  styleView,
  views,
} from '../web-views.ts';
import type { Service } from './service.ts';

/** The window service. A call names a kind ("UI" for the service itself), a method, and a target with arguments. */
export const ui: Service = (_action, call, page) => {
  const [kind, method, [target, args]] = call as [string, string, [string, unknown[]?]];
  if (kind === 'UI') return ofService[method]?.(page, target, ...((args ?? []) as never[])) ?? null;
  if (method === 'NWindow') return create(page, target, args as Creation);
  const view = findView(target);
  // An unknown uuid, an unknown method and a method without a result all give null. "??" lets
  // false and "" through, so isVisible can answer false.
  return (view && ofView[method]?.(view, page, ...((args ?? []) as never[]))) ?? null;
};

const ofService: Record<string, (page: Page, target: string, ...args: never[]) => unknown> = {
  currentWebview: (_page, uuid) => told(findView(uuid)),
  findWindowByName: (_page, _uuid, name: string) => told(last(views, (view) => view.name === name)),
  enumWindow: () => JSON.stringify(views.map(recordOf)),
  getLaunchWebview: () => told(views[0]),
  setcallbackid: (page, uuid, callbackId: string) => page.watch(uuid, callbackId),
};

const ofView: Record<string, (view: HostView, page: Page, ...args: never[]) => unknown> = {
  show(view, page, _animation: string, _duration: number, _none: null, shownId: string | null) {
    view.visible = true;
    page.answer(shownId);
  },
  hide(view) {
    view.visible = false;
  },
  close: closeView,
  setOption: (view, _page, style: WebViewStyle) => styleView(view, style),
  getOption: (view) => JSON.stringify(view.style),
  evalJS: (view, _page, script: string) => view.page?.evaluate(script),
  append(view, _page, _kind: string, uuid: string) {
    const child = findView(uuid);
    // A web view that was its own parent could not be reached from the roots of the stack, and
    // would drop out of it.
    if (child && child !== view) child.parent = view;
  },
  // The field still holds an opener that has closed; the search by uuid gives "null" for it.
  opener: ({ opener }) => told(opener && findView(opener.uuid)),
  children: (view) => JSON.stringify(views.filter(({ parent }) => parent === view).map(recordOf)),
  opened: (view) => told(last(views, ({ opener }) => opener === view)),
  getUrl: ({ address }) => address,
  getTitle: ({ page }) => page?.window.document.title ?? '',
  isVisible: ({ visible }) => visible,
  // Wrapped, because loadView would take the calling page, the second argument, for the new
  // address.
  reload: (view) => loadView(view),
  load(view, _page, url: string, from: string, extras: object | null) {
    view.extras = extras ?? view.extras;
    loadView(view, addressOf(url, from));
  },
  addEventListener: (view, page, event: string) => page.watched.get(view.uuid)?.events.add(event),
  removeEventListener: (view, page, event: string) => page.watched.get(view.uuid)?.events.delete(event),
};

type Creation = [url: string, style: WebViewStyle, callbackId: string, from: string, extras: object | null];

/** The new web view opens and shows at once. */
function create(page: Page, uuid: string, [url, style, callbackId, from, extras]: Creation): void {
  // The page may have coloured the status bar for the one that it opens.
  page.regainStatusBar?.();
  page.watch(uuid, callbackId);
  openView({
    uuid,
    name: style.name ?? url,
    address: addressOf(url, from),
    extras: extras ?? {},
    style,
    opener: page.view,
  });
}

/** Pages name addresses relative to their own. A script is no page. */
function addressOf(url: string, from: string): string {
  // "b.html" named by a page in "x/" becomes "x/b.html"; "javascript:" fails the test below and
  // gives a blank page.
  const { protocol, href } = new URL(url, from);
  return /^https?:$/.test(protocol) ? href : 'about:blank';
}

const told = (view?: HostView | null) => (view ? JSON.stringify(recordOf(view)) : 'null');
