/** The web views of the host: finding them, and opening new ones. */
import { host } from './globals';
import type { WebView, WebViewRecord, WebViews } from './runtime';
import { decode, isText, webviewOf, Webview } from './webview';

/** The host's window service. */
const service = 'UI';

const askHost = (method: string, ...target: unknown[]) =>
  host().bridge.execSync(service, 'syncExecMethod', [service, method, target]);

export function createWebViews(): WebViews {
  // One object for each web view that the page has met, so that pages can compare them.
  const met = new Map<string, WebView>();

  /** The object of a web view that exists already; from now on the page receives its events. */
  function take(uuid: string, id: string, extras: object | null): WebView {
    const known = met.get(uuid);
    if (known) return known;
    const view = new Webview(undefined, extras);
    view.__uuid__ = uuid;
    view.id = id;
    met.set(uuid, view);
    const target = [uuid, [view.__callback_id__]];
    host().bridge.exec(service, 'execMethod', [service, 'setcallbackid', target]);
    return view;
  }

  return {
    __JSON_Window_Stack: met,

    currentWebview() {
      const pageId = window.__HtMl_Id__ as string;
      const known = met.get(pageId);
      if (known) return known;
      const record = decode(askHost('currentWebview', pageId));
      // They may be null: nothing was handed over to a page that the host has opened itself.
      return record && 'extras' in record ? take(pageId, record.id, record.extras) : undefined;
    },

    getWebviewById(name) {
      if (!isText(name)) return undefined;
      const record = decode(askHost('findWindowByName', window.__HtMl_Id__, [name]));
      if (record) return webviewOf(record);
      // Only the host knows whether the home page's scanner is open.
      if (name === 'homebarcodehtml?datatype=url') return null;
      return [...met.values()].find((view) => view.id === name) ?? null;
    },

    create(url, id, styles, extras) {
      const style = Object.assign(styles ?? {}, { name: id });
      const view = new Webview(id, extras);
      if (!view.id) view.id = style.name = url;
      met.set(view.__uuid__, view);
      host().webview.exec(view, 'NWindow', [url, style, view.__callback_id__, location.href, extras]);
      return view;
    },

    all() {
      const records = decode<WebViewRecord[]>(askHost('enumWindow', window.__HtMl_Id__)) as WebViewRecord[];
      const views = records.map(({ uuid, id, extras }) => take(uuid, id, extras));
      met.clear();
      for (const view of views) met.set(view.__uuid__, view);
      return views;
    },

    getLaunchWebview: () => webviewOf(decode(askHost('getLaunchWebview'))),

    _find__Window_By_UUID__: (uuid, id, extras) => (isText(uuid) ? take(uuid, id, extras) : undefined),

    __pushWindow__(view) {
      met.set(view.__uuid__, view);
    },
    __popWindow__(view) {
      met.delete(view.__uuid__);
    },

    __Webview_LoadEvent_CallBack_({ WebviewID, Event }) {
      const view = met.get(WebviewID) as (WebView & Record<string, unknown>) | undefined;
      if (!view || !loadEvents.includes(Event)) return;
      const handler = view[Event];
      if (typeof handler === 'function') handler.call(view, { target: view });
      if (Event === 'onclose') met.delete(WebviewID);
    },

    /** Tells the host how far the loading of the page has come. */
    __test__(...words) {
      const notice = [service, 'debug', [location.href, { ...words }]];
      if (words[0] === 'save') host().bridge.exec(service, 'execMethod', notice);
      else host().bridge.execSync(service, 'execMethod', notice);
    },

    exec(view, method, args) {
      host().bridge.exec(service, 'execMethod', [view.__IDENTITY__, method, [view.__uuid__, args]]);
    },
    execSync: (view, method, args) =>
      host().bridge.execSync(service, 'syncExecMethod', [view.__IDENTITY__, method, [view.__uuid__, args]]),
  };
}

const loadEvents = ['onloading', 'onerror', 'onloaded', 'onclose'];
