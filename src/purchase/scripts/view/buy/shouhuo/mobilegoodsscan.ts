import { scanScript } from '@/editor/editor-script';
import { receiptScan } from '@/purchase/receipt-scan';

scanScript(receiptScan());
