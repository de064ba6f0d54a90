/*
 * Opens the stock confirmation form with two hooks; newApp is looked up when a save runs, not on
 * loading.
 */
import { openForm } from '@/editor/open-form';
import { StockConfirmation } from '@/stock/confirmation';
import ConfirmationView from '@/stock/ConfirmationView.vue';
import { locationAddress } from '@/stock/location-address';

openForm(new StockConfirmation(), ConfirmationView, {
  doSaveCommit: () => newApp!.commit!(),
  dealWareHouse: locationAddress,
});
