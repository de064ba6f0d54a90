/*
 * Opens the vehicle list by giving its state and view to openListPage.
 */
import { VehicleList } from '@/equipment/vehicle-list';
import VehicleListView from '@/equipment/VehicleListView.vue';
import { openListPage } from '@/list/open';

openListPage(new VehicleList(), VehicleListView);
