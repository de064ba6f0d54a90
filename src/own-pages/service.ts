/** Services of the server that answer with data for a page to draw. */
import { t } from '@/shell/language';
import { post, type RequestOptions } from '@/shell/requests';

/** Asks a service. Whatever goes wrong, the user has been told of it when this rejects. */
export async function askService<Answer extends object>(
  url: string,
  body: string | object,
  options?: RequestOptions,
): Promise<Answer> {
  const answer = await post<Answer | string | undefined>(url, body, options);
  // The user has seen a text already, or it was a command and has been carried out.
  if (typeof answer !== 'object') throw answer;
  return answer;
}

/** An answer lacks what it was asked for: the user is told, and the caller has nothing to go on with. */
export function refuseAnswer(answer: unknown): never {
  ui.toast(t('访问不太顺畅，请稍后再试'));
  throw answer;
}
