/**
 * Scanning with the phone's camera. The host shows its camera view and then asks the page to lay an overlay
 * over it, which shows the scanning screen; codes reach the overlay as window messages.
 */
import type { WebView } from '@/bridge/runtime';
import { lineToNewPage } from './messages';
import { colourStatusBar } from './native';
import { openPage } from './open-page';
import { getScanPermissionTips, type ScanDocument } from './scan-purposes';
import { currentWindow } from './surface';

declare global {
  interface Window {
    /** The scan that the camera was last started for. */
    barcodeObj?: { qvml: ScanDocument; type?: OverlayType };
    /** Starts the camera for a document; `fun` gets every code, typed ones and those in pictures included. */
    LoadBillScanfBox(document: ScanDocument, fun?: ((code: string) => void) | null, type?: OverlayType): void;
    /** Called by the host once its camera view is shown. */
    appendAndroidView(): void;
    /** What the host tells the user when it asks for the camera, as JSON text. */
    getScanPermissionTips(document: ScanDocument): string;
    /** Starts the camera for the start page of the production scan. */
    LoadScanfBox(): void;
    /** Closes the page's camera view. */
    closeBarcode(): void;
  }
}

/** The scanning screens; without a type the plain one is shown. */
const overlays: Partial<Record<OverlayType, string>> = {
  1: 'view/bill-scan-pandian',
  2: 'view/bill-serial-scan',
  3: 'view/bill-material-scan',
  4: 'view/list-loader-report?pageType=scan',
  5: 'view/bill-scan-window?pageType=scan',
};

export type OverlayType = 0 | 1 | 2 | 3 | 4 | 5 | '';

/** The host's numbers for the kinds of codes that are read. */
const formats = Object.values({
  CODE128: 10,
  QR: 0,
  AZTEC: 3,
  DATAMATRIX: 4,
  EAN13: 1,
  EAN8: 2,
  CODABAR: 7,
  CODE39: 8,
  CODE93: 9,
  ITF: 11,
  PDF417: 13,
  RSS14: 14,
  UPCA: 5,
  UPCE: 6,
});

const SETTLES_IN = 200;

/** The web view that lies over the camera. */
export const CAMERA_LAYER = 'layer';

/**
 * For a form over the camera: the picture shows through, on iOS also behind the status bar. Such a page gets nothing but its
 * document, which knows the address.
 */
export function lieOverCamera(): void {
  const view = currentWindow();
  if (view) view.url ||= view.qvml?.url;
  document.body.classList.add('over-camera');
  if (info.IsIOS()) colourStatusBar('');
}

function startCamera(onCode: (code: string) => void, permissionTips?: string): void {
  const view = window.host?.barcode.create('Scanfbody', formats, null, true, permissionTips);
  if (!view) return;
  view.onmarked = (_format, code) => onCode(code);
  view.start();
}

function layOverCamera(page: string, height: string | number, extras?: object): WebView | undefined {
  const styles = { background: 'transparent', top: '0px', left: '0', width: '100%', height, zindex: 100000 };
  const layer = openPage(page, { id: CAMERA_LAYER, styles, extras });
  if (layer) setTimeout(() => currentWindow()?.append(layer), SETTLES_IN);
  return layer;
}

/** Closes the camera view of the page that opened this one. Scan overlays call it when their scan has ended. */
export const closeOpenersCamera = () => currentWindow()?.opener()?.evalJS('closeBarcode()');

let startedAt = 0;

/** The second tap of a double tap still reaches the page: the one over the camera is yet to come. */
const isDoubleTap = () => window.event?.type === 'click' && Date.now() - startedAt < 1000;

export const scanningFunctions = {
  LoadBillScanfBox(document, fun, type) {
    if (isDoubleTap()) return;
    startedAt = Date.now();
    // A name of its own keeps the codes of this scan from an overlay that an earlier one left.
    const message = `markCb${Math.floor(Math.random() * 1000001)}`;
    document.markCb = message;
    // What the overlay reads without the camera comes on a name of its own.
    document.codeCb = fun ? `${message}code` : undefined;
    if (fun) app.addMessageEvent(document.codeCb!, fun);
    // The host may ask for the overlay as soon as the camera starts.
    window.barcodeObj = { qvml: document, type };
    // The camera reads codes before that page has loaded.
    const send = lineToNewPage(message);
    startCamera((code) => {
      send(code);
      fun?.(code);
    }, window.getScanPermissionTips(document));
  },

  appendAndroidView() {
    if (!window.barcodeObj) return;
    const { qvml, type } = window.barcodeObj;
    layOverCamera(overlays[type ?? 0] ?? 'view/bill-scan', '100%', { qvml });
  },

  getScanPermissionTips,

  LoadScanfBox() {
    // This scan lays its own overlay; there is none for the host to ask for.
    window.barcodeObj = undefined;
    startCamera((code) => {
      layer?.close();
      app.sendMessage('scanBody', code);
    });
    const layer = layOverCamera('view/ProcessReportScanfStart_Mobile', window.innerHeight);
  },

  closeBarcode: () => window.host?.bridge.exec('barcode', 'close'),
} satisfies Partial<Window>;
