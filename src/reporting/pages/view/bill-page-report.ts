import { openForm, rootFunctions } from '@/editor/open-form';
import { OrderReport } from '@/reporting/order-report';
import RowsFormView from '@/reporting/RowsFormView.vue';

openForm(new OrderReport(), RowsFormView, rootFunctions('add', 'startscan', 'confirmDialog'));
