import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { StockOutScan } from '@/stock/stock-out-scan';
import StockOutBar from '@/stock/StockOutBar.vue';

scanScript(scanInto(new StockOutScan('DirectKuoutScan.ashx?fromtype=kuoutbill'), StockOutBar));
