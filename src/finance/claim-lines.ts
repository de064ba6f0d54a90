/** The lines of a claim for expenses are filled in one after the other; two buttons lead from one to the next. */
import { lastNamed } from '@/document/form-fields';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { isFormReady } from '@/frame/page-tool';
import { nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import type { Carried, ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { ExpensePage } from './expense-page';

const BACK = 'App_OnPrePage';
const SAVE = 'bill.dosave';

/** Whether there is a line before this one. */
const isFurtherLine = ({ bxBtnType }: ExpensePage) => bxBtnType === 2 || bxBtnType === 3;

export function lineButtonTitle(page: ExpensePage, index: number): string {
  const { bxCmdBtns } = page;
  if (bxCmdBtns.length <= 2) return bxCmdBtns[index]?.title ?? '';
  if (index === 1 && !isFurtherLine(page)) return '';
  return lastNamed(bxCmdBtns, index ? SAVE : BACK)?.title ?? '';
}

function lineButton(page: ExpensePage, index: number): ToolButton | undefined {
  const { bxCmdBtns } = page;
  const isNamed = index === 0 || isFurtherLine(page);
  return (isNamed && lastNamed(bxCmdBtns, index ? SAVE : BACK)) || bxCmdBtns[index];
}

function commandOf({ cmdkey = '', dbname }: ToolButton): [key?: string, text?: string] {
  if (cmdkey === 'bill.callback') return ['SysBillCallBack', dbname];
  return cmdkey === '_url' ? [] : [app.actionReflect[cmdkey] ?? cmdkey];
}

/** The folder of invoices opens with its dialog after a button without a title. */
const marksDialog: ReplyStep = ({ document, command: { button } }) => {
  if (!button.title) (document as Carried).isShowDiaog = true;
};

export async function tapLineButton(page: ExpensePage, index: number): Promise<void> {
  const button = lineButton(page, index);
  if (!button || isBusy()) return;
  if (button.dbname !== BACK && !(await isFormReady())) return;
  button.cmdkey ||= button.dbname;
  const { model, action } = windowDocument()?.body ?? {};
  const envelope = window.getParams(Bill.NetVerGetBillCBParams(), model, action, ...commandOf(button));
  const url = window.getvirurl(button.url || button.openurl);
  await runCommand({ url, envelope, button }, [nothingCame, runsScript, tells, marksDialog, opensPage]);
}
