/**
 * The page over the camera. Codes come from the camera, are typed, or are read from a picture, and go to `getResult`
 * of the scan page's private script. What was scanned is shown at the foot, by a component that the script brings.
 *
 * Kinds of scans extend this class: they set what the page offers, and replace the steps of its start that differ.
 */
import { type Component, createApp, markRaw, reactive } from 'vue';
import { scriptCommand } from '@/shell/commands';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import type { BillRecord, Flag } from '@/shell/page-document';
import { isLeaving, isOnWay, leavePage, leaveWith } from '@/shell/leaving';
import { takeLine } from '@/shell/messages';
import { closeOpenersCamera } from '@/shell/scanning';
import type { ScanDocument } from '@/shell/scan-purposes';
import { currentWindow, windowDocument } from '@/shell/surface';
import { newRowSheet, type ScriptView } from './row-sheet';

/** The document of a scan, as the page below hands it over. */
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

export interface ScanBill extends BillRecord {
  isNeedInput?: Flag;
  hasManualInput?: Flag;
}

declare global {
  interface Window {
    /** The page over the camera. It has no page root: scripts that serve a form as well tell the two apart by that. */
    scanOverlay?: ScanOverlay;

    // Its regions, which private scripts may hide, show and fill.

    handBtn?: HTMLElement | null;
    mainContent?: HTMLElement | null;
    infoDialog?: HTMLElement | null;
    inputContent?: HTMLElement | null;
  }
}

const READING = 500;

export class ScanOverlay {
  // What the page offers

  hasManualEntry = true;
  hasFoot = true;
  dialogTitle = '请输入识别内容';
  /** The most characters that a typed code may have. */
  longestCode: number | undefined = undefined;
  /** What the user reads about a picture without a code; some scans pass it over. */
  unreadNotice = '未识别到相关信息';
  /** On some systems the page reaches below the status bar. */
  isBelowStatusBar = false;

  // What it shows

  /** At the foot: what was scanned, and the way to finish. */
  foot: ScriptView | undefined = undefined;
  /** A line above the foot that says what to scan, and one over the camera's picture. */
  hint = '';
  tip = '';
  /** How far down that stands. */
  tipTop = '70%';
  isEntering = false;
  typed = '';
  /** Rows to tick, where a code may mean several things. */
  sheet = newRowSheet();
  hasCamera = true;

  // The start, step by step

  start(document: OverlayDocument): void {
    this.arrange(document);
    this.listen(document);
    this.begin(document);
  }

  /** Leaves out what this scan doesn't offer. */
  arrange({ body }: OverlayDocument): void {
    if ((body?.bill as ScanBill | undefined)?.isNeedInput) this.hasManualEntry = false;
  }

  /** Listens to the camera and to other pages. */
  listen(document: OverlayDocument): void {
    takeLine<string>(document.markCb ?? '', (code) => this.read(code, document));
  }

  /** Shows what the scan starts with. */
  begin(_document: OverlayDocument): void {}

  /** For private scripts: puts a component at the foot, and leaves it there. */
  draw(view: Component, given: object): void {
    this.foot ??= { view: markRaw(view), given };
  }

  /** Has the private script show something at the foot. */
  show(...items: unknown[]): void {
    scriptCommand('AddScanfItem')?.(...(items as never[]));
  }

  /** The camera has read a code. */
  read(code: string, _document: OverlayDocument): void {
    window.getResult(code);
  }

  /**
   * The user ends the scan. Nothing more is read while codes are on their way; who is only asked about missed ones may
   * scan them again.
   */
  back(step: 'leave' | 'end' = 'leave'): void {
    if (isOnWay()) this.closeCamera();
    const close = () => {
      this.closeCamera();
      currentWindow()?.close();
    };
    void leavePage(close, step);
  }

  private closeCamera(): void {
    closeOpenersCamera();
    this.hasCamera = false;
  }

  /** The scan has ended by itself. A user who is leaving already isn't hurried. */
  end(): void {
    if (!isLeaving()) this.back('end');
  }

  selectPic(): void {
    callService<string | { message: string } | null>('ServiceManager', 'selectPic', [], (answer) => {
      const code = answer && typeof answer === 'object' ? answer.message : answer;
      if (code) this.take(code);
      else if (this.unreadNotice) ui.toast(t(this.unreadNotice));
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
    if (code) this.take(code);
  }

  /** Takes a code that the camera knows nothing of. */
  private take(code: string): void {
    const { codeCb } = windowDocument() ?? {};
    if (codeCb) app.sendMessage(codeCb, code);
    window.getResult(code);
  }
}

/** Puts the page over the camera, once the shell has loaded its private script. */
export function installScanOverlay(state: ScanOverlay, view: Component): void {
  window.onPageLoad = () => {
    window.__currwin = currentWindow();
    document.title = t('扫码');
    document.body.classList.add('over-camera');
    const page = (window.scanOverlay = reactive(state) as ScanOverlay);
    // A server that ends the scan means the camera, too. The user reads first what it has said.
    ui.close = () => void setTimeout(() => page.end(), READING);
    leaveWith(() => page.back());
    // Private scripts look for its regions as soon as they are called.
    createApp(view, { page }).mount('#app');
    Object.assign(window, {
      handBtn: document.getElementById('hand-btn'),
      mainContent: document.getElementById('main-content'),
      infoDialog: document.getElementById('info-dialog'),
      inputContent: document.getElementById('input-content'),
    });
    page.start(windowDocument() ?? {});
  };
}
