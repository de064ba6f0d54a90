/** The end of the user's session, as services tell of it that answer with data. */
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import type { DocumentHeader } from '@/shell/page-document';

const ended = ['会话异常', '重新登录'];

/** Some services say in an answer that is good otherwise that the session has ended. */
export const tellsOfLogOut = ({ header }: { header?: DocumentHeader }): boolean =>
  ended.some((words) => [words, t(words)].some((text) => header?.message?.includes(text)));

/** Has the host log the user out. It knows what to say. */
export const logOut = () => callService('ServiceManager', 'logOut');
