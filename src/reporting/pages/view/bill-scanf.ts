import { openForm } from '@/editor/open-form';
import { ScanReport } from '@/reporting/scan-report';
import ScanReportView from '@/reporting/ScanReportView.vue';

const page = new ScanReport();
openForm(page, ScanReportView, { startscan: () => void page.startscan() });
