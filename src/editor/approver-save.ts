/** Saves a form again with the approvers that its first save has asked for. */
import type { ApproverChoice } from '@/frame/approver-layer';
import { addApprovers, saveButtonOf } from '@/frame/approvers';
import { nothingCame, runsScript } from '@/frame/reply-steps';
import { runCommand } from '@/frame/commands';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';

export async function saveWithApprovers(choice: ApproverChoice): Promise<void> {
  form().showSpLayer = false;
  const button = saveButtonOf(choice) ?? {};
  const values = addApprovers(Bill.NetVerGetBillCBParams(), choice);
  const envelope = window.getParams(values, 'bill', 'init', app.actionReflect[button.cmdkey ?? '']);
  await runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
    nothingCame,
    () => app.sendMessage('onRefreshMessage'),
    runsScript,
  ]);
}
