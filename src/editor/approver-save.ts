/** Saves a form again with the approvers that its first save has asked for. */
import type { ApproverChoice } from '@/frame/approver-layer';
import { addApprovers, saveButtonOf } from '@/frame/approvers';
import { runCommand } from '@/frame/commands';
import { asksInPage, nothingCame, runsScript } from '@/frame/reply-steps';
import { consentValues } from '@/frame/second-confirmation';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';

/** A form that keeps the choice posts it with its further saves, also with the one that follows a question. */
export async function saveWithApprovers(choice: ApproverChoice): Promise<void> {
  form().showSpLayer = false;
  const button = saveButtonOf(choice) ?? {};
  const values = addApprovers(Bill.NetVerGetBillCBParams(), choice);
  const { ApproveData: kept } = window;
  if (kept) {
    for (const [name, value] of addApprovers(new Map(), choice)) kept[name] = value;
    for (const [name, value] of consentValues()) values.set(name, value);
  }
  const envelope = window.getParams(values, 'bill', 'init', app.actionReflect[button.cmdkey ?? '']);
  await runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
    nothingCame,
    () => app.sendMessage('onRefreshMessage'),
    ...(kept ? [asksInPage] : []),
    runsScript,
  ]);
}
