/** Forms about expenses have more to show and to do than others. All that loads only for them. */
import { fieldsOf } from '@/document/form-fields';
import { t } from '@/shell/language';
import { windowDocument } from '@/shell/surface';
import type { OpenedForm } from './page-start';

/** Lists of expenses may stand on the pages of other subsystems, such as those for approvals. */
const lists = /^(?:BxDetailList|DetailSharingList|paysqList|appPaylist|BxApproveDetailList|bxlist)$/;
const kinds = /paybxlist|payjk/;

const isExpenseList = ({ dbname = '', uitype = '' }) => lists.test(dbname) || kinds.test(uitype);

export function needsExpenses(): boolean {
  const { url = '', body } = windowDocument() ?? {};
  return /\/finan?ce/i.test(url) || fieldsOf(body?.bill?.groups).some(isExpenseList);
}

export async function openExpenses(): Promise<OpenedForm> {
  try {
    const { ExpensePage, ExpenseView } = await import('./expense-page');
    return { page: new ExpensePage(), view: ExpenseView };
  } catch {
    await ui.confirm(t('加载失败，点击重试'), { btns: [t('确定')] });
    return openExpenses();
  }
}
