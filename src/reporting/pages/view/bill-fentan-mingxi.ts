import { openForm } from '@/editor/open-form';
import RowsFormView from '@/reporting/RowsFormView.vue';
import { WageShareForm } from '@/reporting/wage-share-form';

openForm(new WageShareForm(), RowsFormView);
