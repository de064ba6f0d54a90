import { DetailChecks } from '@/finance/detail-checks';
import DetailChecksView from '@/finance/DetailChecksView.vue';
import { openListPage } from '@/list/open';

openListPage(new DetailChecks(), DetailChecksView);
