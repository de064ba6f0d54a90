/** Steps of a command's reply that several controls share. Each control lists those that it takes, in its order. */
import { tellSoon } from '@/shell/refresh';
import { readsAsSuccess } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { expectClose, type ReplyStep } from './commands';
import { endConsent } from './second-confirmation';
import { asks } from './server-questions';

/** Runs the script of an answer. One that can't be run stops nothing else. */
export function runScript(script: string | undefined): void {
  if (!script) return;
  try {
    if (runServerScript(script) && script.includes('ui.close(')) expectClose();
  } catch (error) {
    console.warn(error);
  }
}

/** The same on a page that stays: what ends a scan is meant for the page over the camera. */
export const runAndStay = (script: string | undefined) => runScript(script?.replace('ui.close()', ''));

/**
 * The user's consent has been used, or its command has failed. While a script keeps a choice of approvers, the
 * consent goes with their command too.
 */
export const consentEnds: ReplyStep = ({ answer }) => {
  if (window.btmToolsBtnEventConfirmData && !(answer && window.ApproveData)) endConsent();
};

/** There is no answer to look at. */
export const nothingCame: ReplyStep = ({ answer }) => (answer ? undefined : 'ends');

/** There is no document, either: a text that stands for none has been shown by then. */
export const noDocumentCame: ReplyStep = ({ answer }) => (typeof answer === 'object' ? undefined : 'ends');

/** A question for the page, which handles the button again when the user agrees. */
export const asksInPage = asks((answer, { button }) => window.confirmDialog(answer, button));

/** The server's script ends the command. It may have the page make its detail list anew, from the same answer. */
export const runsScript: ReplyStep = ({ script, answer }) => {
  if (!script) return undefined;
  runScript(script);
  if (script.includes("app.RefreshPage('detailList');")) app.sendMessage('bingfa_refres_detailList', answer);
  return 'ends';
};

/** The command is done: the user reads so, other pages hear of it, and this one closes. */
export const closesTelling =
  (tellOthers: () => void): ReplyStep =>
  ({ message }) => {
    if (message?.target !== 'close') return undefined;
    ui.success(message.text);
    expectClose(1000);
    tellSoon(1000, tellOthers, () => ui.close());
    return 'last';
  };

export const closes = closesTelling(() => {
  refreshLists();
  app.RefreshPage();
});

/** The server says that it is done. What it refuses, the shell has mostly shown by then. */
export const tells: ReplyStep = ({ message }) => {
  if (!message?.text) return undefined;
  if (readsAsSuccess(message.text)) ui.success(message.text);
  else ui.error(message.text);
  return 'ends';
};

/** After a while, in which the user reads a notice, the lists that are open refresh. */
export const refreshListsSoon = () => tellSoon(1000, refreshLists);

function refreshLists(): void {
  app.sendMessage('onRefreshMessage');
  app.sendMessage('SysRefreshOpenerPage');
}

/** Whatever else came is a page of its own. */
export const opensPage: ReplyStep = async ({ answer, command: { url } }) => {
  await ui.CQVMLPageHandle(answer, url);
};
