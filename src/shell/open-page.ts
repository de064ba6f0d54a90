import type { WebView, WebViewStyle } from '@/bridge/runtime';
import { currentWindow } from './surface';

interface Opening {
  /** The name of the web view. */
  id?: string;
  styles?: WebViewStyle;
  /** What the new page finds as members of its web view. */
  extras?: object;
}

/** The way from this page's folder up to the client's root; the build writes it into every page. */
export const clientRoot = () => document.documentElement.dataset.root ?? '../';

/** Opens a page that belongs to no server page of its own, such as the one behind a tool, over the page in front. */
export const openSubPage = (path: string, extras: object, zindex = 1111): WebView | undefined =>
  openPage(path, { id: `sub_${Math.floor(Math.random() * 1_000_000)}`, styles: { zindex }, extras });

let openedAt = 0;

/** The second tap of a double tap still reaches this page, though the new one is about to lie over it. */
const isDoubleTap = () =>
  window.event?.type === 'click' && Date.now() - openedAt < 1000 && pagesAbove().length > 0;

/**
 * Opens a page of the client in a web view of its own, which the host shows at once. The path is the page's
 * public one without the ending, with a query where the page takes one: "view/bill".
 */
export function openPage(
  path: string,
  { id, styles = { zindex: 1 }, extras }: Opening = {},
): WebView | undefined {
  if (isDoubleTap()) return undefined;
  openedAt = Date.now();
  const address = clientRoot() + path.replace(/(?=\?|$)/, '.html');
  return window.host?.webview.create(address, id, styles, extras);
}

/** What lies over this page in sight of the user. The host lists its web views in the order in which they were opened. */
export function pagesAbove(): WebView[] {
  const views = window.host?.webview.all() ?? [];
  const place = views.findIndex((view) => view === currentWindow());
  return views.slice(place + 1).filter((view) => view.isVisible());
}
