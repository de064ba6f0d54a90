import DetailChecksView from '@/finance/DetailChecksView.vue';
import { RepairParts } from '@/finance/repair-parts';
import { openListPage } from '@/list/open';

openListPage(new RepairParts(), DetailChecksView);
