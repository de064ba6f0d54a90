import { watch } from 'vue';
import LogIn from './components/LogIn.vue';
import { askErp } from './erp.ts';
import { ask, screens } from './screens.ts';
import { firstPage, homePage, language, root } from './settings.ts';
import { forget, store, stored } from './store.ts';
import { closeView, openView, topView, views } from './web-views.ts';

interface LogInAnswer {
  session: string;
  /** What the phone keeps for its pages, by name. */
  settings?: Record<string, string>;
}

/** The host's older pages look for what they need in the storage that all pages share. */
function keepForOlderPages(): void {
  const kept = {
    hosturl: `${root}sysa`,
    'sys.server.info': JSON.stringify({ uniqueName: 'example' }),
    'sys.last.session': stored('session') ?? '',
    'sys.info.savephone': '1',
  };
  for (const [name, text] of Object.entries(kept)) localStorage.setItem(name, text);
}

async function logIn(): Promise<void> {
  const { session = '', settings = {} } =
    (await askErp<Partial<LogInAnswer>>('login', { method: 'POST' })) ?? {};
  for (const [name, text] of Object.entries({ ...settings, session })) store(name, text);
  keepForOlderPages();
}

/** Logs in and opens the client's entry page, through which the first server page comes. */
export async function start(): Promise<void> {
  const chinese = { languageType: 'cn', languageList: '{}' };
  const [words] = await Promise.all([
    language === chinese.languageType ? chinese : askErp<object>(`language?type=${language}`),
    logIn(),
  ]);
  store('hosturl', `${root}sysa`);
  store('language', JSON.stringify(words ?? chinese));
  openView({ uuid: `entry${Date.now()}`, name: 'entry', address: `${location.origin}/view/brige.html` });
}

const entry = () => views[0]?.page;

/** A server page below the application's root, or a page of the client. */
export function openFirst(path: string): void {
  const envelope = { model: 'home', session: stored('session'), datas: [] };
  entry()?.call('initBrige', (path.endsWith('.html') ? '/' : root) + path, envelope);
}

watch(
  () => entry()?.loaded,
  (loaded) => loaded && openFirst(firstPage),
);

// The entry page has nothing to show of its own: whoever comes back to it gets the home.
watch(
  () => views.length,
  (count, before) => count === 1 && before > 1 && openFirst(homePage),
);

/** The phone's back key. Gives false when there is nothing to go back from. */
export function back(): boolean {
  const screen = screens[screens.length - 1];
  const view = topView.value;
  if (screen) screen.cancel();
  else if (view?.page?.loaded && !offerBack(view.page.window)) return true;
  else if (!view || isHome()) return false;
  else if (view === views[0]) openFirst(homePage);
  else {
    // The page hears of its end when it closes itself.
    const own = view.page?.loaded && view.page.window.host?.webview.currentWebview();
    if (own) own.close();
    else closeView(view);
  }
  return true;
}

/** A page may have something open to go back from: it gets the key first. Gives false when it took it. */
const offerBack = ({ document }: Window) =>
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }));

function isHome(): boolean {
  const { url = '' } = (views[1]?.extras ?? {}) as { url?: string };
  return views.length === 2 && url.endsWith(homePage);
}

let isLoggedOut = false;

/**
 * Ends the session. Several answers of the server may ask for it in a row. The pages wait under the log-in
 * screen, so that nobody loses what they were writing.
 */
export async function logOut(message: string): Promise<void> {
  if (isLoggedOut) return;
  isLoggedOut = true;
  forget('session');
  await ask(LogIn, { message }).catch(() => {});
  await logIn();
  isLoggedOut = false;
  if (views.length === 1) openFirst(homePage);
}
