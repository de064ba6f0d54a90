/**
 * The page over the camera. Codes come from the camera, are typed, or are read from a picture, and go to `getResult`
 * of the scan page's private script. What was scanned is shown at the foot, by a component that the script brings.
 */
import { type Component, createApp, reactive } from 'vue';
import { runScript } from '@/frame/reply-steps';
import { scriptCommand } from '@/shell/commands';
import { t } from '@/shell/language';
import { callService, store, stored } from '@/shell/native';
import type { BillRecord, Flag } from '@/shell/page-document';
import { closeOpenersCamera } from '@/shell/scanning';
import type { ScanDocument } from '@/shell/scan-purposes';
import { currentWindow, windowDocument } from '@/shell/surface';
import { scanTask } from './scan-posts';

export interface OverlayDocument extends ScanDocument {
  /** Codes can't be typed in: the page below has a search box for that. */
  noSdsr?: boolean;
  /** One code is scanned to find work assignments. */
  isFromPaigong?: boolean;
  /** The page below takes that code itself. */
  isFromSearch?: boolean;
  /** What to scan, over the camera's picture. */
  tips?: string;
}

interface ScanBill extends BillRecord {
  isNeedInput?: Flag;
  hasManualInput?: Flag;
}

declare global {
  interface Window {
    /** The page over the camera. It has no page root: scripts that serve a form as well tell the two apart by that. */
    scanOverlay?: ScanOverlay;
    /** The totals that the scan starts with; the document's script sets them. */
    ScanfItem?: object;
    /** Ticks or unticks all rows of the sheet. */
    checkBoxSelect?(isTicked: boolean): void;
    /** Takes the ticked rows of the sheet. */
    confirmSelect?(): void;
  }
}

/** A part of the screen that a private script draws. */
export interface ScanView {
  view: Component;
  /** The properties of the component. */
  given: object;
}

const closePage = () => currentWindow()?.close();

export class ScanOverlay {
  hasManualEntry = true;
  hasFoot = true;
  /** At the foot: what was scanned, and the way to finish. */
  foot: ScanView | undefined = undefined;
  /** A line above the foot that says what to scan, and one over the camera's picture. */
  hint = '';
  tip = '';

  dialogTitle = '请输入产品条码';
  isEntering = false;
  typed = '';

  /** Rows to tick, where a code may mean several things. */
  sheet: { isOpen: boolean; title: string; rows?: ScanView; isAllTicked: boolean; count: string | number } = {
    isOpen: false,
    title: '选择收货明细',
    isAllTicked: false,
    count: '0',
  };

  isLeaving = false;
  /** On some systems the page reaches below the status bar. */
  isBelowStatusBar = false;

  start(): void {
    const document: OverlayDocument = windowDocument() ?? {};
    const { markCb = '', scripttext, isFromPaigong, noSdsr, tips = '' } = document;
    const bill: ScanBill = document.body?.bill ?? {};
    const isForOneCode = scansOneCode(bill);
    this.hasFoot = !isForOneCode && !isFromPaigong;
    this.hasManualEntry = !isForOneCode && !isFromPaigong && !noSdsr && !bill.isNeedInput;
    this.isBelowStatusBar = stored('systemos') === 'HarmonyOS';
    app.addMessageEvent<string>(markCb, (code) => this.read(code, document));
    window.loadScript();
    runScript(scripttext);
    if (window.ScanfItem) scriptCommand('AddScanfItem')?.(window.ScanfItem as never);
    if (isFromPaigong) this.tip = tips;
  }

  /** The camera has read a code. */
  private read(code: string, { isFromPaigong, isFromSearch }: OverlayDocument): void {
    if (!isFromPaigong) {
      window.getResult(code);
      return;
    }
    // A list with a single result opens it at once.
    store('isNeedDirectJumpDetail', '1');
    if (!isFromSearch) app.sendMessage('searchMobileWorkAssignList', code);
    this.back();
  }

  /**
   * Ends the scan: closes the camera, and this page as soon as the codes that were read are with the server. Who
   * doesn't want to wait for that goes back once more.
   */
  back(): void {
    closeOpenersCamera();
    if (this.isLeaving) closePage();
    else void scanTask(async () => closePage());
    this.isLeaving = true;
  }

  selectPic(): void {
    callService<string | { message: string } | null>('ServiceManager', 'selectPic', [], (answer) => {
      const code = answer && typeof answer === 'object' ? answer.message : answer;
      if (code) window.getResult(code);
      else ui.toast(t('未识别到相关信息'));
    });
  }

  // Typing a code

  handlerEnter(): void {
    this.isEntering = true;
  }

  /** What was typed stays for the next time. */
  cancel(): void {
    this.isEntering = false;
  }

  sure(): void {
    this.isEntering = false;
    const code = this.typed;
    this.typed = '';
    if (code) window.getResult(code);
  }

  // The sheet

  checkAll(isTicked: boolean): void {
    this.sheet.isAllTicked = isTicked;
    window.checkBoxSelect?.(isTicked);
  }

  confirm(): void {
    window.confirmSelect?.();
  }

  closeDialog(): void {
    this.sheet.isOpen = false;
  }
}

/** Scans of a single code that names a place or a parcel: nothing is collected, and nothing typed. */
function scansOneCode({ ui, hasManualInput }: ScanBill): boolean {
  const title = ui?.title ?? '';
  const isNamed = title === t('仓库扫描') || title === t('快递单扫描') || title.includes(t('打包台'));
  return isNamed || String(hasManualInput) === '0';
}

/** Puts the page over the camera, once the shell has loaded its private script. */
export function installScanOverlay(view: Component): void {
  window.onPageLoad = () => {
    window.__currwin = currentWindow();
    document.title = t('扫码');
    document.body.classList.add('over-camera');
    const page = (window.scanOverlay = reactive(new ScanOverlay()) as ScanOverlay);
    page.start();
    createApp(view, { page }).mount('#app');
  };
}
