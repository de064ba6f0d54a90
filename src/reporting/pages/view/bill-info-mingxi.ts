import { openForm } from '@/editor/open-form';
import { quantityFields } from '@/reporting/line-quantity';
import { ReportLines } from '@/reporting/report-lines';
import ReportLinesView from '@/reporting/ReportLinesView.vue';

openForm(new ReportLines(), ReportLinesView, {}, quantityFields);
