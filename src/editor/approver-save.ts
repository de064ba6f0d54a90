/** Saves a form again with the approvers that its first save has asked for. */
import type { BillValues } from '@/document/bill-values';
import { fieldNamed } from '@/document/form-fields';
import type { ApproverChoice } from '@/frame/approver-layer';
import { runCommand } from '@/frame/commands';
import { asksInPage, nothingCame, runsScript } from '@/frame/reply-steps';
import { consentValues } from '@/frame/second-confirmation';
import type { ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';

/** The button of the server's sheet that saves. */
export const saveButtonOf = ({ datas }: ApproverChoice): ToolButton | undefined =>
  fieldNamed(datas.commandbuttons, 'bill.dosave');

/** Adds the fields of the server's sheet to what is posted, the chosen approvers among them. */
export function addApprovers(values: BillValues, { selectData, datas }: ApproverChoice): BillValues {
  for (const { dbname = '', value } of window.newApp?.newApproversDatas ?? []) {
    values.set(dbname, dbname === datas.dbname ? selectData.map(({ v }) => v).join(',') : value);
  }
  return values;
}

/** A form that keeps the choice posts it with its further saves; the server may have a question first. */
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
    (reply) => kept && asksInPage(reply),
    runsScript,
  ]);
}
