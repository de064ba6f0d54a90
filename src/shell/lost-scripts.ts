/** What becomes of a page whose scripts were lost on their way. */
import { agrees } from './dialogs';
import { t } from './language';
import { pause } from './pause';
import { currentWindow } from './surface';

/** No answer within this time is none: the user has nothing to look at meanwhile. */
const PATIENCE = 10_000;

const answerAt = (address: string, cache?: RequestCache): Promise<Response | void> =>
  Promise.race([fetch(address, { cache }), pause(PATIENCE)]).catch(() => {});

export const isThere = async (address: string): Promise<boolean> => Boolean((await answerAt(address))?.ok);

/**
 * Whether a private script that has failed to load exists, as far as one can tell. Most server pages have none: the
 * browser still has the answer that says so, and doesn't ask again.
 */
export async function wasLost(address: string): Promise<boolean> {
  const answer = await answerAt(address, 'force-cache');
  if (!answer?.ok) return !answer || answer.status >= 500;
  // Some hosts send their start page in the place of what is missing.
  return /script/i.test(answer.headers.get('Content-Type') ?? '');
}

/**
 * Before anything has been entered, the page is loaded again as soon as the user agrees and it can be reached, or else
 * closed. Older web views remember a lost script until then. Never ends.
 */
export async function beginAnew(): Promise<never> {
  const isWanted = await agrees(t('加载失败，点击重试'));
  if (isWanted && !(await isThere(location.href))) return beginAnew();
  if (isWanted) location.reload();
  else currentWindow()?.close();
  return new Promise(() => {});
}
