/*
 * Runs a scan page on a new ProjectScan, which shares QuotationScan's module.
 */
import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { ProjectScan } from '@/sales/quotation-scan';

scanScript(scanInto(new ProjectScan()));
