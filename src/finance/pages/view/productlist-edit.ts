import { ContractProducts } from '@/finance/contract-products';
import DetailChecksView from '@/finance/DetailChecksView.vue';
import { openListPage } from '@/list/open';

openListPage(new ContractProducts(), DetailChecksView);
