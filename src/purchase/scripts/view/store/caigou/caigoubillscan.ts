import { scanInto, ScanList } from '@/editor/scan-list';
import { privateScript } from '@/shell/private-script';

privateScript(scanInto(new ScanList()));
