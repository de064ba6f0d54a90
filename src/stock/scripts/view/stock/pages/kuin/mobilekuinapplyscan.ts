import { scanInto } from '@/editor/scan-list';
import { privateScript } from '@/shell/private-script';
import { StockInScan } from '@/stock/stock-in-scan';

privateScript(scanInto(new StockInScan('MobileKuinApplyScan.ashx', '扫码完毕')));
