/*
 * Opens the list of older records in its own view.
 */
import { openListPage } from '@/list/open';
import { OlderRecords } from '@/sales/older-records';
import OlderRecordsView from '@/sales/OlderRecords.vue';

openListPage(new OlderRecords(), OlderRecordsView);
