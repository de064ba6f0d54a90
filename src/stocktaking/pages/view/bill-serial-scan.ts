import { installDocumentHelpers } from '@/document/document';
import { installScanOverlay } from '@/editor/scan-overlay';
import ScanOverlay from '@/editor/ScanOverlay.vue';
import { scanScript } from '@/editor/editor-script';
import { installShell } from '@/shell/shell';
import { serialScan, SerialScan } from '@/stocktaking/serial-scan';

installShell();
installDocumentHelpers();
// The script of the page below comes later, and may replace its hooks.
scanScript(serialScan());
installScanOverlay(new SerialScan(), ScanOverlay);
