/** What the user can do with a bill that is only shown: delete it, approve it, see more of its fields. */
import { changed, mergeAnswer } from '@/document/answer-merge';
import type { BillValues } from '@/document/bill-values';
import { titleHolds } from '@/document/titles';
import { ask, pageAddress } from '@/fields/show-more';
import type { ApproverChoice } from '@/frame/approver-layer';
import { opensPanel, panelAddress, postFormApprover } from '@/frame/approver-panel';
import { type Command, isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { closes, nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { ownEnvelope } from '@/frame/server-links';
import { asksForApprovers } from '@/frame/tool-replies';
import type { Tool } from '@/frame/tools';
import { withParameter } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { DetailPage } from './detail-page';
import { detailHooks } from './hooks';
import { openLink } from './links';

/** Opens the bill for editing, if that is what the tool is for. */
export function editsBill(tool: Tool): boolean {
  if (tool.title !== t('修改')) return false;
  const { onEdit } = detailHooks();
  if (onEdit) onEdit(tool.url);
  else void openLink(tool);
  return true;
}

/** A tool that the top bar leaves to the page: it edits the bill, or deletes it when the user agrees. */
export function tapTool(page: DetailPage, tool: Tool): void {
  page.curData = tool;
  if (editsBill(tool)) return;
  const isContact = tool.dbname?.includes('bill.dodelete') && page.topbar.topbarTitle.includes(t('联系人'));
  const question = isContact ? `${t('确定删除')}？` : t('确定要删除当前内容吗？');
  page.$refs.dialog?.creatDialog(questionDialog(question));
}

/** What such a tool posts. Of a bill that is only shown, the server needs no values. */
function commandOf(tool: Tool): Command {
  const { bill, model, action } = windowDocument()?.body ?? {};
  const isPosted = bill && !titleHolds(bill.caption, '详情');
  const values: BillValues = isPosted ? Bill.NetVerGetBillCBParams() : new Map();
  const address = window.getvirurl(tool.url || tool.openurl);
  return {
    url: values.get('fileupload') ? withParameter(address, 'resulttype=json') : address,
    envelope: window.getParams(values, model, action, app.actionReflect[tool.cmdkey ?? '']),
    button: tool,
  };
}

/** A script ends the command; the lists that are open look for what has changed. */
export const refreshesLists: ReplyStep = ({ script }) => {
  if (script) app.sendMessage('onRefreshMessage');
};

/** Runs the tool that the user has agreed to. Pages differ in what a sheet and a panel in the answer lead to. */
export async function runAgreed(tool: Tool | undefined, sheet: ReplyStep, panel: ReplyStep): Promise<void> {
  if (!tool || isBusy()) return;
  await runCommand(commandOf(tool), [
    nothingCame,
    refreshesLists,
    runsScript,
    sheet,
    closes,
    tells,
    panel,
    opensPage,
  ]);
}

export const runTool = (page: DetailPage): Promise<void> =>
  runAgreed(page.curData, asksForApprovers, opensPanel(page));

export const confirmApprover = (page: DetailPage, choice: ApproverChoice): Promise<void> =>
  postFormApprover(page, choice, panelAddress(page) ?? page.commitDataUrl);

const tellsOfProduct: ReplyStep = ({ message, answer }) => {
  if (!message?.text) return;
  ui.success(message.text);
  if (!message.text.includes(t('成功'))) return;
  app.sendMessage('SysRefreshAddToContract', answer);
  setTimeout(() => ui.close(), 2000);
};

/** Adds the product to the contract that the page was opened from, which learns of it from here. */
export async function addToContract({ url }: ToolButton): Promise<void> {
  if (isBusy()) return;
  const command = { url: window.getvirurl(url), envelope: ownEnvelope(), button: {} };
  await holdPage(runCommand(command, [nothingCame, tellsOfProduct]));
}

/** Asks for all fields of the bill, or for the usual ones. */
export async function toggleMore(page: DetailPage): Promise<void> {
  const wanted = page.setmoreStatus ? 0 : 1;
  const url = window.getvirurl(pageAddress());
  const values = Bill.NetVerGetBillCBParams().set('ismore', wanted);
  const isProduction = url.includes('/produceV2/');
  const answer = await ask(url, values, isProduction ? 'ShowMoreFields' : 'ShowBillMoreFields');
  const callback = answer?.body?.callback;
  if (!callback?.layouts) return;
  page.bill.groups = mergeAnswer(page.bill.groups ?? [], callback, {
    group: (group, { here }) =>
      here?.visible === undefined ? group : changed(group, { visible: here.visible }),
    field: (field, { here }) => (here ? changed(field, { visible: here.nshow, nshow: here.nshow }) : field),
  });
  page.setmoreStatus = wanted;
}

interface ProductCheck {
  data?: string;
}

/** What speaks against deleting a product, for the question of the top bar. */
export async function checkProduct(page: DetailPage): Promise<void> {
  const service = '/sysn/view/sales/product/ProductApi.ashx?fromtype=CheckProduct&productId=';
  const url = window.getvirurl(service + String(page.bill.value ?? ''));
  const answer = await postWithoutAsking<ProductCheck>(url, window.getParams(), {
    loadingAnim: 0,
    unguarded: true,
  });
  page.deleteInfo = { needCheck: true, title: t('您确定要删除该产品吗?'), content: answer?.data };
}
