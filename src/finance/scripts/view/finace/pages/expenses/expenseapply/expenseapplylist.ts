/** The list of expenses that employees apply for. */
import { expenseList } from '@/finance/expense-lists';

expenseList({
  titles: ['Title', 'SqName'],
  status: ['ApprovalStatus', 'Status'],
  amounts: ['Sqmoney'],
});
