/** The page that follows when an inspection is saved: the server's script begins with its address. */
import { nothingCame } from '@/frame/reply-steps';
import { runCommand } from '@/frame/commands';
import { tryLiteral } from '@/shell/literals';
import type { PageDocument } from '@/shell/page-document';

const DECLARED = 'var __js_v_vr1=';

export const declaresPage = (script: string): boolean => script.includes('__js_v_vr1');

/** The address in a script; that of the page itself where there is none. */
function nextAddress(script: string): string {
  const [declared = ''] = script.split(DECLARED).join('').split(';;');
  const address = tryLiteral(declared);
  return window.getvirurl(typeof address === 'string' ? address : declared.replace(/["\\]/g, ''));
}

/**
 * Opens the page that a script names; `prepare` may add to its document. Gives whether it is there: the page before
 * can close then.
 */
export async function openNextPage(
  script = '',
  prepare?: (document: PageDocument) => void,
): Promise<boolean> {
  const url = nextAddress(script);
  let isOpen = false;
  await runCommand({ url, envelope: window.getParams(null, 'bill', 'init'), button: {} }, [
    nothingCame,
    async ({ answer }) => {
      if (typeof answer === 'object') prepare?.(answer);
      isOpen = await ui.CQVMLPageHandle(answer, url);
    },
  ]);
  return isOpen;
}
