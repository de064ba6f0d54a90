import { openForm, rootFunctions } from '@/editor/open-form';
import { QuantityLines } from '@/reporting/quantity-lines';
import RowsFormView from '@/reporting/RowsFormView.vue';

openForm(new QuantityLines(), RowsFormView, rootFunctions('add', 'getLvwData'));
