/*
 * Opens the batch list as a list page with its own view.
 */
import { openListPage } from '@/list/open';
import { BatchList } from '@/stock/batch-list';
import BatchListView from '@/stock/BatchListView.vue';

openListPage(new BatchList(), BatchListView);
