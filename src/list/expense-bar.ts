/** The bar under the list of expense claims: the claims, a button to add something, and the folder of invoices. */
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import { commandKey } from '@/frame/tool-command';
import type { Tool } from '@/frame/tools';
import type { ToolButton } from '@/shell/page-document';
import type { ListPage } from './list-page';

export interface ExpenseButton extends ToolButton {
  isSel: boolean;
  icons: [plain: string, selected: string];
}

export const expenseButtons = (chosen: '报销单' | '发票夹' = '报销单'): ExpenseButton[] => [
  { title: '报销单', isSel: chosen === '报销单', icons: ['balance-list-o', 'balance-list'] },
  { title: '', isSel: false, icons: ['add', 'add'] },
  { title: '发票夹', isSel: chosen === '发票夹', icons: ['coupon-o', 'coupon'] },
];

const taken = ['commtypesign', 'uitype', 'cmdkey', 'url', 'openurl', 'opentypeenum', 'dbname'];

/** Moves tools of the top bar into the bar below, for those who may see invoices. */
export function takeExpenseTools(page: ListPage): void {
  const tools = page.topbar.tools ?? [];
  const add = tools.filter(({ dbname }) => dbname === 'addbtn');
  page.topbar.tools = add;
  page.isAddProduct = false;
  if (!tools.some(({ dbname }) => dbname === 'invoicebtn')) return;
  page.isShowBxBtn = page.isAddProduct = true;
  page.isNeedShowLeftBar = false;
  const [first, ...others] = tools;
  const sources: (Tool | undefined)[] = tools.length > 3 ? others : [first, ...others];
  page.bxBtnTools.forEach((button, place) => {
    const source = sources[place] as (Tool & Record<string, unknown>) | undefined;
    if (!source) return;
    for (const name of taken) Object.assign(button, { [name]: source[name] });
    if (button.title) button.title = source.title;
  });
}

export async function tapExpenseButton(page: ListPage, button: ExpenseButton): Promise<void> {
  if (isBusy()) return;
  const { model, action } = page.qvml.body;
  const url = window.getvirurl(button.url || button.openurl);
  const envelope = window.getParams(null, model, action, ...commandKey(button));
  const opens: ReplyStep = (reply) => {
    // The folder of invoices asks at once what to add.
    if (!button.title) Object.assign(reply.document, { isShowDiaog: true });
    return opensPage(reply);
  };
  await runCommand({ url, envelope, button }, [nothingCame, runsScript, tells, opens]);
}
