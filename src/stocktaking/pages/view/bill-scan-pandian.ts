/*
 * Sets up the shell and the document helpers, then installs the scan overlay with a CountScan
 * behind it.
 */
import { installDocumentHelpers } from '@/document/document';
import { installScanOverlay } from '@/editor/scan-overlay';
import ScanOverlay from '@/editor/ScanOverlay.vue';
import { installShell } from '@/shell/shell';
import { CountScan } from '@/stocktaking/count-scan';

installShell();
installDocumentHelpers();
installScanOverlay(new CountScan(), ScanOverlay);
