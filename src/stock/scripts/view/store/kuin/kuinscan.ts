import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { StockScan } from '@/stock/stock-scan';

scanScript(scanInto(new StockScan()));
