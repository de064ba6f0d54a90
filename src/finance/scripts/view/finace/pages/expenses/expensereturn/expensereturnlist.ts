/** The list of what employees have returned of their loans. */
import { expenseList } from '@/finance/expense-lists';

expenseList({
  titles: ['Title', 'CateName'],
  status: ['ApprovalStatus', 'RevStatus'],
  keepsTitles: true,
});
