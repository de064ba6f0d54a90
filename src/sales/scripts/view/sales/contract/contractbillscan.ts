/*
 * Runs a scan page whose finds go into a new ContractScan.
 */
import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { ContractScan } from '@/sales/contract-scan';

scanScript(scanInto(new ContractScan()));
