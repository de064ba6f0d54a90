/**
 * Scan buttons. The server puts one into the markup of a field: its click calls a function of the page's private
 * script by name, which starts the scan. Nothing else in the markup runs.
 */
import { readCall, tryLiteral } from '@/shell/literals';

/** A field as the scan functions know it. */
export interface ScanningField {
  datas: object;
  /** The window message that brings the field what was scanned. */
  scanEvent: string;
}

type ScanFunction = (field: ScanningField, ...args: unknown[]) => void;

declare global {
  interface PageHooks {
    /** Scans a warehouse. */
    getIntoCkScanfPage?: ScanFunction;
    /** Scans a storage location. */
    getIntoKwScanfPage?: ScanFunction;
    /** Scans a process. */
    getIntoGXScanfPage?: ScanFunction;
    /** Scans a person. */
    getIntoRYScanfPage?: ScanFunction;
    /** Scans a purchase order or a task of the quality control. */
    getIntoZJScanfPage?: ScanFunction;
  }
}

const scans = [
  'getIntoCkScanfPage',
  'getIntoKwScanfPage',
  'getIntoGXScanfPage',
  'getIntoRYScanfPage',
  'getIntoZJScanfPage',
] as const;

export const offersScan = (markup?: string) => scans.some((name) => markup?.includes(name));

/** Starts the scan that the markup names. The field takes the place of the tapped element, "this". */
export function startScan(field: ScanningField, markup = ''): void {
  const button = new DOMParser().parseFromString(markup, 'text/html').querySelector('[onclick]');
  const script = button?.getAttribute('onclick') ?? '';
  const call = readCall(script.replace(/^\s*(?:return\s+)?(?:window\.)?/, ''));
  const name = scans.find((scan) => scan === call?.name);
  const args = (call?.args ?? []).filter((arg, place) => place > 0 || arg !== 'this');
  const values = args.map((arg) => tryLiteral(arg));
  if (name && !values.includes(undefined)) window[name]?.(field, ...values);
}
