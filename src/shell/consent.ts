/**
 * How pages post. What the server asks before it does what was posted, the user answers, and the same goes out again with
 * the consent. What only reads, or mustn't ask, says so by its name.
 */
import { agrees } from './dialogs';
import { withValues } from './envelope';
import type { PageDocument } from './page-document';
import { consentValue, isQuestion, readQuestion } from './questions';
import { post, type RequestOptions } from './requests';

/** Posts to read something, or to tell the server what it needn't agree to. A question is an answer like any other. */
export { post as postWithoutAsking };

/** Asks a question. Gives the envelope with its sign, or nothing when the user doesn't agree. */
export async function withConsent(question: string, envelope: string): Promise<string | undefined> {
  const { sign, text } = readQuestion(question);
  return (await agrees(text)) ? withValues(envelope, [consentValue({ id: sign, value: '1' })]) : undefined;
}

/** What a post fails with when the user says no. */
export const DECLINED = 'declined';

/** Posts a change, and asks what the server wants to know. Each consent goes alone; who says no has refused the post. */
export async function postAndAsk<Answer = PageDocument>(
  url: string,
  envelope: string | object,
  ...options: [options?: RequestOptions]
): Promise<Answer | string | undefined> {
  const send = (body: string | object) => post<Answer | string | undefined>(url, body, ...options);
  const unasked = typeof envelope === 'string' ? envelope : JSON.stringify(envelope);
  let answer = await send(envelope);
  while (isQuestion(answer)) {
    const agreed = await withConsent(answer, unasked);
    if (!agreed) throw DECLINED;
    answer = await send(agreed);
  }
  return answer;
}

/**
 * Posts a change of which the server only has to say that it is done. Whatever else it says is a failure, which the user has
 * read by then. Gives the document, where one came.
 */
export const postChange = (url: string, envelope: string | object, options?: RequestOptions) =>
  postAndAsk(url, envelope, { ...options, onlyConfirms: true }) as Promise<PageDocument | undefined>;
