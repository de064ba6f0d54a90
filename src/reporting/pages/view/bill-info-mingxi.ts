import { openForm } from '@/editor/open-form';
import { quantityFields } from '@/reporting/line-quantity';
import { ReportLines } from '@/reporting/report-lines';
import RowsFormView from '@/reporting/RowsFormView.vue';

openForm(new ReportLines(), RowsFormView, {}, quantityFields);
