/*
 * Opens the journey list by giving its state and view to openListPage.
 */
import { JourneyList } from '@/equipment/journey-list';
import JourneyListView from '@/equipment/JourneyListView.vue';
import { openListPage } from '@/list/open';

openListPage(new JourneyList(), JourneyListView);
