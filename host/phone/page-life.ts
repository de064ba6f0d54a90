import type { NativeHost } from '@/bridge/runtime';
import { back } from './life.ts';
import { nativeHost } from './native-host.ts';
import { createPage, type PageWindow } from './page.ts';
import { log } from './screens.ts';
import { failView, findView, type HostView, raise, views } from './web-views.ts';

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
  const host = nativeHost(view.page);
  window.quorvelWeb = host;
  // Pages that don't take the phone for an Android one send their commands this way.
  const postMessage = (text: string) => host.receiveHtmlCmd(...(JSON.parse(text) as Command));
  window.webkit = { messageHandlers: { QVExt: { postMessage } } };
  window.eval(scriptLayer);
  window.addEventListener('keydown', goBackOnEscape);
}

type Command = Parameters<NativeHost['receiveHtmlCmd']>;

/**
 * Called when a frame has loaded. Without a new page in it, there is none at the address: the client's page for this case
 * takes its place.
 */
export function finishLoading(view: HostView): void {
  // The user may have left before.
  if (!views.includes(view)) return;
  const { page } = view;
  if (view.state === 'failed') return;
  const { origin, pathname } = new URL(view.address);
  const outside = origin !== location.origin;
  const isThere = (page && !page.loaded) || outside;
  log(`${isThere ? '打开' : '无法加载'} ${pathname}`);
  if (!isThere) failView(view);
  else view.state = 'shown';
  if (!isThere || !page) return;
  page.loaded = true;
  page.window.onPageFinish?.();
  raise(view, 'loaded');
}

export function goBackOnEscape(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.defaultPrevented) back();
}
