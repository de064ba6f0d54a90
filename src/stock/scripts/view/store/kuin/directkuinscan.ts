import { scanInto } from '@/editor/scan-list';
import { privateScript } from '@/shell/private-script';
import { StockInScan } from '@/stock/stock-in-scan';

privateScript(scanInto(new StockInScan('DirectKuinScan.ashx?fromtype=kuinbill')));
