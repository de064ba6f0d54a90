/** What a scan posts. The posts of a page wait for one another, so each carries what the answers before it changed. */
import type { BillValues } from '@/document/bill-values';
import { codeEnvelope } from '@/document/code-envelope';
import { withoutUndoing } from '@/document/entered-since';
import { runScript } from '@/frame/reply-steps';
import { postAndAsk, postWithoutAsking } from '@/shell/consent';
import { inTurn } from '@/shell/in-turn';
import type { CallbackRecord, PageDocument } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import type { RequestOptions } from '@/shell/requests';

/** Runs something that posts for the scan. */
export const scanTask = inTurn();

/**
 * Posts an envelope. The answer is a document, or a question of the server. Whatever else comes back is a failure:
 * nobody knows what the server has done.
 */
export async function postForAnswer(
  ...question: [url: string, envelope: string | object, options?: RequestOptions]
): Promise<PageDocument | string> {
  const answer = await postWithoutAsking<PageDocument | string | undefined>(...question);
  if (!answer || (typeof answer !== 'object' && !isQuestion(answer)))
    throw new Error('The answer is no document');
  return answer;
}

/** The same where only a document helps: what the server asks is asked at once. */
export async function postForDocument(...question: Parameters<typeof postForAnswer>): Promise<PageDocument> {
  const answer = await postAndAsk(...question);
  if (!answer || typeof answer !== 'object') throw new Error('The answer is no document');
  return answer;
}

/**
 * For what a form posts by itself, as after a scan or a choice on another page: whoever taps right after it isn't kept
 * waiting.
 */
export const unasked: RequestOptions = { unguarded: true };

/** Asks what a scan changes in the form, whose values these are. What the user has entered since stays. */
export async function postForChanges(
  url: string,
  values: BillValues,
  ...command: [model: string, action: string, key?: string, text?: string]
): Promise<PageDocument> {
  const answer = await postForDocument(url, window.getParams(values, ...command), unasked);
  const callback = answer.body?.callback;
  if (callback) answer.body.callback = withoutUndoing(callback, values);
  return answer;
}

export const askAboutCode = (url: string, ...code: Parameters<typeof codeEnvelope>): Promise<PageDocument> =>
  postForDocument(url, codeEnvelope(...code), unasked);

/** Posts a code, runs the script of the answer, and gives what else it brings. */
export async function postCode(
  ...question: Parameters<typeof askAboutCode>
): Promise<CallbackRecord | undefined> {
  const { body } = await askAboutCode(...question);
  runScript(body?.callback?.scripttext);
  return body?.callback;
}

/** With this message, a page over the camera asks the form which lines have grown. It names the one for the answer. */
export const lostCodeMessage = (refresh: string) => `${refresh}_lost`;

/** With this one, it asks how many pieces more there are by now, on all lines. */
export const grownMessage = (refresh: string) => `${refresh}_grown`;

/** How many pieces these lines had when the camera started; or nothing is known yet, since the server can't be reached. */
export type GrownLines = Record<string, number> | 'unknown';
