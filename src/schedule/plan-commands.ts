/** What the commands of a plan post, and what their answers lead to. */
import { refreshesLists } from '@/detail/bill-commands';
import type { BillValues } from '@/document/bill-values';
import type { Command, ReplyStep } from '@/frame/commands';
import { closesTelling, nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import type { Tool } from '@/frame/tools';
import { withParameter } from '@/shell/addresses';
import { callService } from '@/shell/native';
import { windowDocument } from '@/shell/surface';

export function planCommand(tool: Tool, isToRead: boolean): Command {
  const { model, action, bill } = windowDocument()?.body ?? {};
  // The form's values are collected only if the window's document has a bill and the page is not
  // just for reading; otherwise none are sent. A value called fileupload makes the address ask for
  // a JSON answer.
  const values: BillValues = bill && !isToRead ? Bill.NetVerGetBillCBParams() : new Map();
  const address = window.getvirurl(tool.url || tool.openurl);
  const url = values.has('fileupload') ? withParameter(address, 'resulttype=json') : address;
  const envelope = window.getParams(values, model, action, app.actionReflect[tool.cmdkey ?? '']);
  return { url, envelope, button: tool };
}

/** Instead of a script, the answer may hold what the host prints. */
const prints: ReplyStep = ({ script, document: { header } }) => {
  // A script that begins with ui is left to the later steps, even when the header speaks of
  // printing.
  if (!script || script.startsWith('ui') || !header?.pagesign?.startsWith('apptemplateprint')) {
    return undefined;
  }
  callService('ServiceManager', 'templatePrint', [script]);
  return 'ends';
};

const closes = closesTelling(() => {
  // The calendar listens to this one alone.
  app.sendMessage('refreshPlan');
  app.sendMessage('onRefreshMessage');
  app.RefreshPage();
});

/**
 * The order matters. `prints` stands before `runsScript`, so that what is to be printed is not
 * run, and `closes` before `tells`, as a closing answer has a message too. A panel ends here and
 * never reaches `opensPage`.
 */
export const planReplySteps: ReplyStep[] = [
  nothingCame,
  refreshesLists,
  prints,
  runsScript,
  closes,
  tells,
  ({ document: { body } }) => (body?.model === 'panel' ? 'ends' : undefined),
  opensPage,
];
