import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { ApplicationScan } from '@/stock/stock-out-scan';

scanScript(scanInto(new ApplicationScan()));
