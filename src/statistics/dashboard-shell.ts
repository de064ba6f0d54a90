/**
 * The little of the shell that the operations dashboard has. It stays open for days: no messages are polled, nothing goes
 * into the host's log, and an answer that can't be read leaves no box behind that someone has to close.
 */
import '@/shell/theme.css';
import { registerCommands } from '@/shell/commands';
import { closeAfter, dialogFunctions, dialogMembers } from '@/shell/dialogs';
import { envelopeFunctions } from '@/shell/envelope';
import { languageMembers, pageLanguage, storedLanguage, t } from '@/shell/language';
import { requestFunctions, requestMembers } from '@/shell/requests';
import { infoMembers } from '@/shell/start';

declare global {
  interface Window {
    /** The user's language as the host keeps it; empty until the dashboard begins. */
    language: string;
    /** The word in the user's language. */
    loadWord(word: string): string;
    /** Leaves the dashboard. */
    back(): void;
    /** Asks for all figures of the dashboard. */
    init(): void;
  }
}

const ShowErrorLog = () => ui.toast(t('访问不太顺畅，请稍后再试'));

export function installDashboardShell(): void {
  const { showToast, toast, close } = dialogMembers;
  window.info = infoMembers;
  window.app = { ...requestMembers } as AppMembers;
  window.ui = { showToast, toast, close, ShowErrorLog } as Partial<UiMembers> as UiMembers;
  Object.assign(window, languageMembers, envelopeFunctions, requestFunctions, {
    noStop: dialogFunctions.noStop,
    writeLogToNavi: () => {},
    loadWord: t,
    language: '',
    back: () => closeAfter(0),
  });
  registerCommands({
    'app.loadingAnim': requestMembers.loadingAnim,
    'app.loginOut': requestMembers.loginOut,
  });
  window.addRequestHeaders();
}

/** Takes the user's language as the host keeps it now, and gives its type. */
export function readLanguage(): string {
  window.languageData = '';
  const stored = storedLanguage();
  window.language = stored?.text ?? '';
  window.languageObj = stored?.language ?? {};
  window.jsonObj = stored?.list ?? {};
  return pageLanguage();
}
