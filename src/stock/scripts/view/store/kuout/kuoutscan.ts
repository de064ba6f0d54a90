import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { DispatchScan } from '@/stock/stock-out-scan';
import StockOutBar from '@/stock/StockOutBar.vue';

scanScript(scanInto(new DispatchScan(), StockOutBar));
