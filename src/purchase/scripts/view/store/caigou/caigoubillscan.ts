import { scanScript } from '@/editor/editor-script';
import { scanInto, ScanList } from '@/editor/scan-list';

scanScript(scanInto(new ScanList()));
