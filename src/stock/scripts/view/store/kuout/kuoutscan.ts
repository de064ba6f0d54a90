import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { StockInScan } from '@/stock/stock-in-scan';

scanScript(scanInto(new StockInScan()));
