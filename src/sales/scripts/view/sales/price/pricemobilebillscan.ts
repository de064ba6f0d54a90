/*
 * Runs a scan page whose finds go into a new QuotationScan.
 */
import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { QuotationScan } from '@/sales/quotation-scan';

scanScript(scanInto(new QuotationScan()));
