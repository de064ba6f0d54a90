/** For tests: an older page, over a host that records what it is asked. */
import { loadOnFakeHost } from '@/bridge/fake-host';
import type { WindowExtras } from '@/shell/surface';
import { installOlderShell } from './shell';
import { app } from './surface';

/**
 * Null counts as a missing entry.
 */
type Store = Record<string, string | null>;

/**
 * The store is used as it is, not copied, so a test can read from it what the page has written.
 */
export function openOlderPage(extras: WindowExtras = {}, store: Store = {}, body = '') {
  const fake = loadOnFakeHost({
    currentWebview: JSON.stringify({ uuid: 'page-1', id: 'h_page', extras }),
    'Storage.getItem': (key: string) => store[key] ?? null,
    'Storage.setItem': (key: string, value: string) => void (store[key] = value),
    'Storage.removeItem': (key: string) => void delete store[key],
  });
  // The markup has to be there before the shell is installed over it.
  document.body.innerHTML = body;
  installOlderShell();
  // Stops the message poll, which would otherwise go on during the test.
  clearInterval(app.MessagePoll.TimerHank);
  return { ...fake, store };
}
