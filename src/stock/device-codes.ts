/**
 * Devices have two codes. The first one tells the product; what the server has found out by it goes with the second,
 * which tells the piece.
 */

import { FormScan, type ScanForm } from '@/editor/form-scan';

/** What the server says of a code. */
interface CodeSummary extends Partial<Record<DeviceMember, string | number>> {
  /** Asks for another code, or says what is wrong: no line has changed. */
  msg?: string;
  /** "1" when the device is complete. */
  clean?: string | number;
}

export const deviceMembers = ['CurrentProductId', 'scanCodeType', 'DiText', 'CurrentUnitId'] as const;
type DeviceMember = (typeof deviceMembers)[number];

class DeviceCodes {
  private known: CodeSummary = {};

  /** What goes with the next code. */
  values(): Record<string, string> {
    if (!this.known.CurrentProductId) return {};
    const values: Record<string, string> = {};
    for (const name of deviceMembers) values[name] = String(this.known[name] ?? '');
    return values;
  }

  /** Whether the code has changed the lines; what the server says instead is shown. */
  take(summary: CodeSummary): boolean {
    this.known = String(summary.clean) === '1' ? {} : summary;
    if (summary.msg) ui.toast(summary.msg);
    return !summary.msg;
  }
}

/** Scans into a form whose products may be devices, with the command in which the server says what a code has brought. */
export function deviceScan(form: ScanForm) {
  const device = new DeviceCodes();
  const codeValues = () => ({ ...device.values(), ...form.codeValues?.() });
  const scan = new FormScan({ ...form, codeValues });
  const commands = {
    AddScanfItem(summary?: CodeSummary | null) {
      if (device.take(summary || {})) scan.showLines();
    },
  };
  return { scan, commands };
}
