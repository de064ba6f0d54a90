/*
 * Opens a list page run by LaborHome and shown by LaborHomeView.
 */
import { LaborHome } from '@/engineering/labor-home';
import LaborHomeView from '@/engineering/LaborHome.vue';
import { openListPage } from '@/list/open';

openListPage(new LaborHome(), LaborHomeView);
