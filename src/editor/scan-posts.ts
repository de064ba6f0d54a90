/** What a scan posts. The posts of a page wait for one another, so each carries what the answers before it changed. */
import { runScript } from '@/frame/reply-steps';
import { inTurn } from '@/shell/in-turn';
import type { CallbackRecord, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

/** Runs something that posts for the scan. */
export const scanTask = inTurn();

const SCAN = 'sys.global.pagescanfcallback';

/** Posts an envelope. Whatever comes back instead of a document is a failure: nobody knows what the server has done. */
export async function postForDocument(url: string, envelope: string | object): Promise<PageDocument> {
  const answer = await post<PageDocument | string | undefined>(url, envelope);
  if (!answer || typeof answer !== 'object') throw new Error('The answer is no document');
  return answer;
}

/** Posts a code, as a rule with the values of the page's bill. */
export function askAboutCode(
  url: string,
  code: string,
  more: Record<string, string> = {},
  values = Bill.NetVerGetBillCBParams(),
): Promise<PageDocument> {
  values
    .set('__srcdbname', 'sys_global_pages')
    .set('__currcodetext', code)
    .set('__cmdtag', '__sys_global_pagescanfcallback')
    .set('__msgid', SCAN);
  for (const name of Object.keys(more)) values.set(name, more[name]);
  return postForDocument(url, window.getParams(values, 'Bill', 'init', SCAN));
}

/** Posts a code, runs the script of the answer, and gives what else it brings. */
export async function postCode(
  ...question: Parameters<typeof askAboutCode>
): Promise<CallbackRecord | undefined> {
  const { body } = await askAboutCode(...question);
  runScript(body?.callback?.scripttext);
  return body?.callback;
}
