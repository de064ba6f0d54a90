import { openForm } from '@/editor/open-form';
import { ScanReport } from '@/reporting/scan-report';
import ScanReportView from '@/reporting/ScanReportView.vue';

openForm(new ScanReport(), ScanReportView);
