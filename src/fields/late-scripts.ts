/**
 * Loads scripts where they are used, also after one was lost on its way. Older web views remember that until the page ends,
 * and don't ask for the script again, unless it has another address.
 */
import { t } from '@/shell/language';
import { isThere } from '@/shell/lost-scripts';

declare global {
  interface Window {
    /** The address at which the build asks for a late script, in the place of its path. */
    lateScript?(path: string): string;
  }
}

const nameOf = (address: string) => /[^/?]+(?=\?|$)/.exec(address)![0];

/** The names of scripts that have another address. It stays, so that none loads twice. */
const moved = new Set<string>();

/** Who has asked for the script again is told where only a page that is opened anew can load it. */
export async function loadLate<Script>(load: () => Promise<Script>, isRetry = false): Promise<Script> {
  try {
    return await load();
  } catch (failure) {
    const [address] = /https?:\S+$/.exec(String(failure)) ?? [];
    if (!address || !(await isThere(address))) throw failure;
    return load().catch(() => loadMoved(load, nameOf(address), isRetry));
  }
}

async function loadMoved<Script>(
  load: () => Promise<Script>,
  name: string,
  isRetry: boolean,
): Promise<Script> {
  moved.add(name);
  window.lateScript = (path) => (moved.has(nameOf(path)) ? `${path}?again` : path);
  try {
    return await load();
  } catch (failure) {
    // What was lost is another script, which this one needs.
    moved.delete(name);
    if (isRetry) ui.toast(t('加载失败，请重新打开此页面'));
    throw failure;
  }
}
