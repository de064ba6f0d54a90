/** The end of the user's session, as services tell of it that answer with data. */
import { t } from '@/shell/language';
import type { DocumentHeader } from '@/shell/page-document';

const ended = ['会话异常', '重新登录'];

/** Some services say in an answer that is good otherwise that the session has ended. */
const tellsOfLogOut = ({ header }: { header?: DocumentHeader }): boolean =>
  ended.some((words) => [words, t(words)].some((text) => header?.message?.includes(text)));

/**
 * Nothing is made of an answer that tells of it. The host is asked once to log the user out, however many answers say
 * the same.
 */
export function checkSession<Answer extends { header?: DocumentHeader }>(
  page: { isNoLogin: boolean },
  answer: Answer,
): Answer {
  const hasEnded = tellsOfLogOut(answer);
  // The host knows what to say, as long as it is given nothing at all.
  if (hasEnded && !page.isNoLogin) window.host?.bridge.exec('ServiceManager', 'logOut', []);
  page.isNoLogin = hasEnded;
  if (hasEnded) throw answer;
  return answer;
}
