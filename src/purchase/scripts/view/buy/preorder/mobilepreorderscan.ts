import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { RequestScan } from '@/purchase/request-scan';

scanScript(scanInto(new RequestScan()));
