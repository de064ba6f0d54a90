import { back } from './life.ts';
import { nativeHost } from './native-host.ts';
import { createPage, type PageWindow } from './page.ts';
import { log } from './screens.ts';
import { findView, type HostView, raise, views } from './web-views.ts';

let scriptLayer = '';

export async function fetchScriptLayer(): Promise<void> {
  const answer = await fetch('/bridge.js');
  scriptLayer = `${await answer.text()}\n//# sourceURL=/bridge.js`;
}

/** Called by the first script of every page: puts the host's object and the script layer into it. */
export function enterPage(window: PageWindow): void {
  const frame = window.frameElement as HTMLElement;
  const view = findView(frame.dataset.view);
  if (!view) return;
  view.page = createPage(view, window);
  window.quorvelWeb = nativeHost(view.page);
  window.eval(scriptLayer);
  window.addEventListener('keydown', goBackOnEscape);
}

/** Called when a frame has loaded. Without a new page in it, there is none at the address. */
export function finishLoading(view: HostView): void {
  // The user may have left before.
  if (!views.includes(view)) return;
  const { page } = view;
  const { origin, pathname } = new URL(view.address);
  const outside = origin !== location.origin;
  view.state = (page && !page.loaded) || outside ? 'shown' : 'failed';
  log(`${view.state === 'failed' ? '无法加载' : '打开'} ${pathname}`);
  if (view.state === 'failed' || !page) return;
  page.loaded = true;
  page.window.onPageFinish?.();
  raise(view, 'loaded');
}

export function goBackOnEscape(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.defaultPrevented) back();
}
