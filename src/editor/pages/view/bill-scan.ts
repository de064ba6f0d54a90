import { installDocumentHelpers } from '@/document/document';
import { BillScan } from '@/editor/bill-scan';
import { installScanOverlay } from '@/editor/scan-overlay';
import ScanOverlay from '@/editor/ScanOverlay.vue';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
installScanOverlay(new BillScan(), ScanOverlay);
