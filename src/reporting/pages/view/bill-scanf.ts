import { openForm, rootFunctions } from '@/editor/open-form';
import { reportFunctions, ScanReport } from '@/reporting/scan-report';
import ScanReportView from '@/reporting/ScanReportView.vue';

openForm(new ScanReport(), ScanReportView, rootFunctions(...reportFunctions));
