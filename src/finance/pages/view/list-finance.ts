import { FinanceList } from '@/finance/finance-list';
import FinanceListView from '@/finance/FinanceListView.vue';
import { openListPage } from '@/list/open';

const page = new FinanceList();
openListPage(page, FinanceListView);
