/** What the answer to a command of the top bar leads to. */
import { withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Carried } from '@/shell/page-document';
import { closeOpenersCamera } from '@/shell/scanning';
import { windowDocument } from '@/shell/surface';
import { approversOf, showApprovers } from './approvers';
import { expectClose, type ReplyStep, tellOpener } from './commands';
import { closes, nothingCame, opensPage, runScript, runsScript } from './reply-steps';
import { asks } from './server-questions';
import type { SecondaryRecord } from './secondary-dialog';
import type { TopBar } from './top-bar';

const REFRESH = 'app.RefreshPage(';

/** Pages over the camera close it as they go; elsewhere than on iOS the host does. */
const closesCamera = (isCameraPage: unknown) => {
  if (isCameraPage && info.IsIOS()) closeOpenersCamera();
};

/** The record was changed elsewhere, or the page has to refresh for another reason. */
const refreshes: ReplyStep = (reply) => {
  const { script, document } = reply;
  if (script.includes(REFRESH)) {
    const { mobilematerialuseedit, barcodeIosClose } = window;
    const closesPage = script.includes(`${REFRESH}"opener");ui.close()`);
    if (closesPage) closesCamera(mobilematerialuseedit || barcodeIosClose);
    if (mobilematerialuseedit) app.sendMessage('closeMsg');
    return runsScript(reply);
  }
  if (!document.scripttext?.includes(REFRESH)) return undefined;
  runScript(document.scripttext);
  return 'ends';
};

export const tellsOpener: ReplyStep = () => tellOpener();

/** A claim for expenses goes on with the record that it has just saved: its address names it from now on. */
function keepRecord(script: string): void {
  const document = windowDocument();
  const [, ord] = /ord=(\d+)/.exec(script) ?? [];
  if (!document?.url || !ord || document.url.includes('ord')) return;
  document.url = withParameter(document.url, `ord=${ord}`);
}

/** The server's script ends the command, or asks for a few fields first. */
const scripted =
  (bar: TopBar): ReplyStep =>
  ({ script, layers: [layer] }) => {
    if (!script) return undefined;
    if (window.bxBaseEdit) keepRecord(script);
    if (layer && script.includes('button') && script.includes('Array.from')) {
      bar.askForFields(layer);
      return 'ends';
    }
    if (!script.includes('window.QuestionExec')) app.sendMessage('onRefreshMessage');
    if (script.includes('ui.close()')) closesCamera(window.mobilematerialuseedit);
    // Material that couldn't be loaded is listed in a dialog of the page.
    runScript(script.includes('MaterialUseLayer') ? script.replace('ui.toast', 'app.PopMessage') : script);
    return 'ends';
  };

export const asksForApprovers: ReplyStep = ({ layers: [layer], command }) => {
  if (!layer) return undefined;
  showApprovers(approversOf(layer, ['selectbox', 'radioboxs']), command);
  return 'last';
};

/** Asks whether an order becomes urgent ("Urgent=1|Top=1"); the second name is the sign. */
const asksForUrgency =
  (bar: TopBar): ReplyStep =>
  ({ message, command }) => {
    const data = typeof message?.data === 'string' ? message.data : '';
    if (data.includes('Urgent=')) {
      const [sign] = data.split('|')[1]?.split('=') ?? [];
      bar.sysbreakscriptConfirmDialog(message?.script ?? '', command.button, sign);
    } else if (data === 'ok') {
      runScript(message?.script);
    } else {
      return undefined;
    }
    return 'last';
  };

const tells =
  (bar: TopBar): ReplyStep =>
  async ({ message, document }) => {
    if (!document.header && !document.body) return 'ends';
    if (!message?.text) return undefined;
    const { text } = message;
    ui.success(text);
    if (text.includes(t('加入合同成功'))) {
      expectClose(2100);
      setTimeout(() => ui.close(), 2100);
    }
    // The message names the page on which the approvers are set.
    if (text.includes(t('该客户需要审核'))) await bar.toolsClick(message);
    return 'ends';
  };

const opensPanel =
  (bar: TopBar): ReplyStep =>
  ({ document: { body }, answer, command: { url } }) => {
    if (body?.model !== 'panel') return undefined;
    const panel = body.panel as (SecondaryRecord & Carried) | undefined;
    if (panel?.caption?.includes(t('客户删除'))) bar.askForFields(panel);
    else bar.emit('panelcallback', answer, url);
    return 'ends';
  };

/** The page on which approvers are set takes the place of this one. */
const opensNextPage: ReplyStep = async (reply) => {
  await opensPage(reply);
  if (reply.document.body?.bill?.uitype === 'bill.custom.setapprove') ui.close();
};

export const toolReplySteps = (bar: TopBar): ReplyStep[] => [
  nothingCame,
  ({ answer }) => window.dealSavePageData?.(answer!),
  refreshes,
  asks((answer, { button }) => bar.sysbreakscriptConfirmDialog(answer, button)),
  tellsOpener,
  scripted(bar),
  asksForApprovers,
  closes,
  asksForUrgency(bar),
  tells(bar),
  opensPanel(bar),
  opensNextPage,
];
