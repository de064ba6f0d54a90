import { openForm } from '@/editor/open-form';
import { StockConfirmation } from '@/stock/confirmation';
import ConfirmationView from '@/stock/ConfirmationView.vue';

openForm(new StockConfirmation(), ConfirmationView, { doSaveCommit: () => newApp!.commit!() });
