/** Services of the server, which answer with data. Whatever goes wrong, the user has been told of it when a call rejects. */
import { postAndAsk, postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';

async function dataOf<Answer extends object>(request: Promise<Answer | string | undefined>): Promise<Answer> {
  const answer = await request;
  // The user has seen a text already, or it was a command and has been carried out.
  if (typeof answer !== 'object') throw answer;
  return answer;
}

type Request = Parameters<typeof postAndAsk>;

/** Has a service change something, and asks what it wants to know first. */
export const postToService = <Answer extends object>(...request: Request): Promise<Answer> =>
  dataOf(postAndAsk<Answer>(...request));

/** Has a service tell something that a page shows, or print it: there is nothing to ask then. */
export const readService = <Answer extends object>(...request: Request): Promise<Answer> =>
  dataOf(postWithoutAsking<Answer | string | undefined>(...request));

/** An answer lacks what it was asked for: the user is told, and the caller has nothing to go on with. */
export function refuseAnswer(answer: unknown): never {
  ui.toast(t('访问不太顺畅，请稍后再试'));
  throw answer;
}
