/** Saves a form again with the approvers that its first save has asked for. */
import type { ApproverChoice } from '@/frame/approver-layer';
import { nothingCame, runsScript } from '@/frame/reply-steps';
import { runCommand } from '@/frame/commands';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';

export async function saveWithApprovers({ selectData, datas }: ApproverChoice): Promise<void> {
  const page = form();
  page.showSpLayer = false;
  const button = datas.commandbuttons?.find(({ dbname }) => dbname === 'bill.dosave') ?? {};
  const values = Bill.NetVerGetBillCBParams();
  for (const { dbname = '', value } of page.newApproversDatas) {
    values.set(dbname, dbname === datas.dbname ? selectData.map(({ v }) => v).join(',') : value);
  }
  const envelope = window.getParams(values, 'bill', 'init', app.actionReflect[button.cmdkey ?? '']);
  await runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
    nothingCame,
    () => app.sendMessage('onRefreshMessage'),
    runsScript,
  ]);
}
