/** The list of loans. */
import { expenseList } from '@/finance/expense-lists';

expenseList({
  titles: ['Title', 'Borrower'],
  status: ['Status', 'PaymentStatus'],
  amounts: ['Amount'],
  keepsTitles: true,
});
