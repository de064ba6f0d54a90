/** For tests: a page with the shell, over a host that records what it is asked. */
import { bringCleaner } from './formatted-text';
import * as markup from './markup';
import type { WebView } from '@/bridge/runtime';
import { type FakeHost, loadOnFakeHost } from '@/bridge/fake-host';
import type { LanguageObject } from './page-document';
import { installShell } from './shell';
import { currentWindow, type WindowExtras } from './surface';

export interface FakePage extends FakeHost {
  /** What the host keeps for all pages. */
  store: Record<string, string | null>;
  /** The calls of plug-in services since the last look: the action and its arguments. */
  asked(): unknown[][];
}

export function openFakePage(extras: WindowExtras = {}, store: FakePage['store'] = {}): FakePage {
  bringCleaner(markup);
  const page = { uuid: 'page-1', id: 'h_page', extras };
  const fake = loadOnFakeHost({
    currentWebview: JSON.stringify(page),
    enumWindow: JSON.stringify([page]),
    'Storage.getItem': (key: string) => store[key] ?? null,
    'Storage.setItem': (key: string, value: string) => void (store[key] = value),
  });
  document.body.innerHTML = '<div id="app"></div>';
  window.newApp = window.__currwin = undefined;
  installShell();
  clearInterval(app.MessagePoll.TimerHank);
  const asked = () =>
    fake.calls
      .splice(0)
      .filter(([service]) => ['ServiceManager', 'DateManager'].includes(service as string))
      .map(([, action, args]) => [action, ...JSON.parse(args as string).slice(1, -1)]);
  return { ...fake, store, asked };
}

/** Another page lies over this one. */
export function layOver(uuid: string): void {
  const above = { __uuid__: uuid, isVisible: () => true } as WebView;
  window.host!.webview.all = () => [currentWindow()!, above];
}

/** The text of a language object, as the host stores it. */
export const languageText = (
  list: Record<string, string>,
  languageType: LanguageObject['languageType'] = 'en',
) => JSON.stringify({ languageType, languageList: JSON.stringify(list) });
