import { ExpenseList } from '@/finance/expense-list';
import { openListPage } from '@/list/open';

openListPage(new ExpenseList());
