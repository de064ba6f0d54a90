import { installDocumentHelpers } from '@/document/document';
import { scanScript } from '@/editor/editor-script';
import { installScanOverlay } from '@/editor/scan-overlay';
import ScanOverlay from '@/editor/ScanOverlay.vue';
import { pictureScan, PictureScan } from '@/reporting/picture-scan';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
scanScript(pictureScan);
installScanOverlay(new PictureScan(), ScanOverlay);
