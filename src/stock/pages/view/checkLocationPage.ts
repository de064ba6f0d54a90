/*
 * Opens the location picker as a list page with its own view.
 */
import { openListPage } from '@/list/open';
import { LocationPicker } from '@/stock/location-picker';
import LocationPickerView from '@/stock/LocationPicker.vue';

openListPage(new LocationPicker(), LocationPickerView);
