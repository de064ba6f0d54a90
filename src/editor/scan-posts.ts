/** What a scan posts. The posts of a page wait for one another, so each carries what the answers before it changed. */
import { runScript } from '@/frame/reply-steps';
import { inTurn } from '@/shell/in-turn';
import { t } from '@/shell/language';
import { post } from '@/shell/requests';

/** Runs something that posts for the scan. */
export const scanTask = inTurn();

const SCAN = 'sys.global.pagescanfcallback';

/**
 * Posts a code with the values of the page's bill, and runs the script of the answer. The user learns of a failure.
 * Gives false when the request failed on its way: the server may have taken the code.
 */
export function postCode(url: string, code: string, more: Record<string, string>): Promise<boolean> {
  return scanTask(async () => {
    let isAnswered = true;
    const values = Bill.NetVerGetBillCBParams()
      .set('__srcdbname', 'sys_global_pages')
      .set('__currcodetext', code)
      .set('__cmdtag', '__sys_global_pagescanfcallback')
      .set('__msgid', SCAN);
    for (const name of Object.keys(more)) values.set(name, more[name]);
    const answer = await post(url, window.getParams(values, 'Bill', 'init', SCAN)).catch((failure) => {
      // A refusal names what it refuses. After a failed request nobody would know which code is missing.
      isAnswered = !(failure instanceof Error);
      if (!isAnswered) ui.toast(`${code} ${t('扫描失败，请重试')}`);
    });
    runScript(answer?.body?.callback?.scripttext);
    return isAnswered;
  });
}
