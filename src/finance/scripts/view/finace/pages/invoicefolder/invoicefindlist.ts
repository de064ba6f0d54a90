/** The list in which invoices of the folder are looked for. */
import { expenseList } from '@/finance/expense-lists';

expenseList({
  titles: ['invoiceSeller'],
  status: ['ApprovalStatus', 'Status'],
  amounts: ['Sqmoney'],
});
