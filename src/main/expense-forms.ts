/** Forms about expenses have more to show and to do than others. All that loads only for them. */
import { fieldsOf } from '@/document/form-fields';
import type { OpenedForm } from '@/editor/page-start';
import { t } from '@/shell/language';
import { windowDocument } from '@/shell/surface';

/** Lists of expenses may stand on the pages of other subsystems, such as those for approvals. */
const lists =
  /^(?:BxDetailList|DetailSharingList|paysqList|appPaylist|BxApproveDetailList|bxlist|ghlistlvw)$/;
const kinds = /paybxlist|payjk/;

const isExpenseList = ({ dbname = '', uitype = '' }) => lists.test(dbname) || kinds.test(uitype);

/** Older approvals have tables instead. */
const titles = ['费用报销审批', '报销出账'];

export function needsExpenses(): boolean {
  const { url = '', body } = windowDocument() ?? {};
  const { caption, ui, groups } = body?.bill ?? {};
  return (
    /\/finan?ce/i.test(url) ||
    titles.some((title) => t(title) === (caption || ui?.title)) ||
    fieldsOf(groups).some(isExpenseList)
  );
}

export async function openExpenses(): Promise<OpenedForm> {
  try {
    const { ExpensePage, ExpenseView } = await import('@/finance/expense-page');
    return { page: new ExpensePage(), view: ExpenseView };
  } catch {
    await ui.confirm(t('加载失败，点击重试'), { btns: [t('确定')] });
    return openExpenses();
  }
}
