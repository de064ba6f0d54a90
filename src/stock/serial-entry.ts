/**
 * The page on which serial numbers are entered runs the script of the form that opened it, too. With these hooks and
 * commands, the server looks at each scanned number before it counts.
 */
import { postCode } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { t } from '@/shell/language';
import { currentWindow, type PageWindow } from '@/shell/surface';

declare global {
  interface PageRoot {
    /** The title of a page for serial numbers. */
    topbarTitle?: string;
    /** Whether numbers are entered there, or chosen. */
    pageModel?: 'add' | 'search';
    /** Takes a number, or tells the user what speaks against it. */
    addSerial?(number: string): void;
  }
}

const LONGEST = 50;

export const isSerialEntry = () => window.newApp?.pageModel === 'add';

/** What goes with a number: as a rule none of this is known. */
const noCompany = () => ({ company: '0', invoiceType: '0' });

/** Gives the function that takes scanned numbers to the server. */
export function takeSerials(
  valuesFor: (address: string) => Record<string, string> = noCompany,
): (number: string) => void {
  const codes = scannedCodes(async (number) => {
    const { xlhUrl = '' } = currentWindow() as PageWindow & { xlhUrl?: string };
    await postCode(xlhUrl, number, valuesFor(xlhUrl));
  });
  return (number) => {
    if (!number || !isSerialNumber(number)) return;
    void codes.send(number);
    codes.holdForm();
  };
}

/** Whether a number may be sent; whoever scans it over the camera reads there why not. */
function isSerialNumber(number: string): boolean {
  if (number.length <= LONGEST) return true;
  const notice = t('序列号超长');
  ui.toast(notice);
  app.sendMessage('tipMsg', notice);
  return false;
}

/** What the server says of a number that may count. */
export const serialCommands = {
  CAddXlhItem: (number: string | number) => window.newApp?.addSerial?.(String(number ?? '')),
};
