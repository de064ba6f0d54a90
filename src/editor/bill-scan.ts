/** The scan that most forms and lists start: the document and the private script of its scan page say what it offers. */
import { runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { store, stored } from '@/shell/native';
import { type OverlayDocument, type ScanBill, ScanOverlay } from './scan-overlay';

declare global {
  interface Window {
    /** The totals that the scan starts with; the document's script sets them. */
    ScanfItem?: object;
  }
}

export class BillScan extends ScanOverlay {
  dialogTitle = '请输入产品条码';
  longestCode = 200;

  arrange(document: OverlayDocument): void {
    super.arrange(document);
    const { isFromPaigong, noSdsr, body } = document;
    if (isFromPaigong || scansOneCode(body?.bill ?? {})) this.hasFoot = this.hasManualEntry = false;
    if (noSdsr) this.hasManualEntry = false;
    this.isBelowStatusBar = stored('systemos') === 'HarmonyOS';
  }

  begin({ scripttext, isFromPaigong, tips = '' }: OverlayDocument): void {
    window.loadScript();
    runScript(scripttext);
    if (window.ScanfItem) this.show(window.ScanfItem);
    if (isFromPaigong) this.tip = tips;
  }

  read(code: string, document: OverlayDocument): void {
    if (!document.isFromPaigong) {
      super.read(code, document);
      return;
    }
    // The list of work assignments opens a single result at once.
    store('isNeedDirectJumpDetail', '1');
    if (!document.isFromSearch) app.sendMessage('searchMobileWorkAssignList', code);
    this.end();
  }
}

/** Scans of a single code that names a place or a parcel: nothing is collected, and nothing typed. */
function scansOneCode({ ui, hasManualInput }: ScanBill): boolean {
  const title = ui?.title ?? '';
  const isNamed = title === t('仓库扫描') || title === t('快递单扫描') || title.includes(t('打包台'));
  return isNamed || String(hasManualInput) === '0';
}
