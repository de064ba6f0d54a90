/**
 * The runtime object: what the script layer offers a page of the native host's services.
 *
 * The host puts the script layer into every page; from the page-ready event ("plusready") on, the page reaches
 * all of it as `window.host`. Outside a host the object is missing.
 */

declare global {
  interface Window {
    host?: Runtime;
    /** The native host's own object, on which the transport stands. */
    quorvelWeb?: NativeHost;
    /** The identifier under which the host keeps the page's web view. */
    __HtMl_Id__?: string;
    __HtMl_Version?: string;
  }
}

export interface NativeHost {
  execCallback(service: string, args: string, action: string): void;
  execSyncCallback(service: string, args: string, action: string, decoder: unknown): unknown;
  getHtmlId(): string;
  getHtmlResourceVersion(): string;
  /** Loads the page again that couldn't be loaded. */
  refreshPage(): void;
  /** Opens a page of the client in a screen of its own, by its path from the folder "view". */
  openActivity(path: string): void;
  /** A command of the test pages; the answer goes to the page's own `callbacks`. */
  receiveHtmlCmd(command: string, args: unknown[], callbackId?: string): void;
}

export interface Runtime {
  isReady: boolean;
  tools: Tools;
  bridge: Bridge;
  obj: { Callback: new () => EventCallbacks };
  webview: WebViews;
  storage: SharedStore;
  device: Device;
  os: { name: string; language: string; vendor: string; version: string };
  screen: Resolution;
  display: Resolution;
  networkinfo: { getCurrentType(): number };
  push: { getClientInfo(): { token: string } };
  navigator: { getStatusbarHeight(): number; setStatusBarBackground(colour: string): void };
  barcode: Barcode;
  gallery: Gallery;
  android: Reflection;
  ios: Reflection;
  runtime: RuntimeRecord;
}

/** What the host says about itself. */
export interface RuntimeRecord {
  /** The version of the page resources, dotted. */
  version: string;
  innerVersion: string;
  versionCode: number;
  appid: string;
  arguments: string;
  launcher: string;
  channel: string;
  origin: string;
  startupTime: string;
  launchLoadedTime: string;
  processId: string;
}

export interface Tools {
  UNKNOWN: -1;
  IOS: 0;
  ANDROID: 1;
  platform: number;
  debug: boolean;
  isDebug(): boolean;
  UUID(prefix: string): string;
  extend<T extends object, S extends object>(target: T, source: S): T & S;
  typeName(value: unknown): string;
  isDate(value: unknown): value is Date;
  isArray(value: unknown): value is unknown[];
  isNumber(value: unknown): boolean;
  stringify(value: unknown): string;
  getElementOffsetXInWebview(element: HTMLElement): number;
  getElementOffsetYInWebview(element: HTMLElement): number;
  execJSfile(url: string): void;
  copyObjProp2Obj(target: object, source: object, except?: string[]): void;
  clone<T>(value: T): T;
}

export type Answer = (message: never) => void;

/** What the host hands back for a callback id. */
export interface BridgeAnswer {
  status: number;
  message: unknown;
  keepCallback?: boolean;
}

export interface Bridge {
  NO_RESULT: 0;
  OK: 1;
  CLASS_NOT_FOUND_EXCEPTION: 2;
  ILLEGAL_ACCESS_EXCEPTION: 3;
  INSTANTIATION_EXCEPTION: 4;
  MALFORMED_URL_EXCEPTION: 5;
  IO_EXCEPTION: 6;
  INVALID_ACTION: 7;
  JSON_EXCEPTION: 8;
  ERROR: 9;
  callbacks: Record<string, { success?: Answer | null; fail?: Answer | null }>;
  exec(service: string, action: string, args?: unknown[] | null, extra?: object): void;
  execSync(
    service: string,
    action: string,
    args?: unknown[] | null,
    decoder?: unknown,
    force?: boolean,
  ): unknown;
  execSync2: Bridge['execSync'];
  callbackId(success?: Answer | null, fail?: Answer | null): string;
  callbackFromNative(id: string, answer: BridgeAnswer): void;
  toJson(list: unknown[]): string | null;
  importClass: Reflection['importClass'];
  runtimeMainActivity: Reflection['runtimeMainActivity'];
  invoke: Reflection['invoke'];
}

export interface EventCallbacks {
  __callbacks__: Record<string, ((event: never) => void)[]>;
  __callback_id__: string;
  onCallback?(listener: (event: never) => void, event: string, data: unknown): void;
  /** Whether the listener is the event's first. */
  addEventListener(event: string, listener: (event: never) => void, capture?: boolean): boolean;
  /** Whether the event has no listener left. */
  removeEventListener(event: string, listener: (event: never) => void): boolean;
}

/** A web view; the extras that its opener passed are further properties. */
export interface WebView extends EventCallbacks {
  __IDENTITY__: string;
  __uuid__: string;
  __view_array__: WebView[];
  id: string | null;
  show(animation?: string, duration?: number, shown?: () => void, extras?: object): void;
  close(animation?: string, duration?: number, extras?: object): void;
  hide(animation?: string, duration?: number, extras?: object): void;
  setStyle(styles: WebViewStyle): void;
  getStyle(): WebViewStyle;
  evalJS(script: string): void;
  append(child: WebView): void;
  opener(): WebView | null;
  children(): WebView[];
  opened(): WebView[];
  getURL(): string;
  getTitle(): string;
  isVisible(): boolean;
  reload(force?: boolean): void;
  loadURL(url: string, extras?: object): void;
  nativeInstanceObject(): unknown;
}

export interface WebViewStyle {
  name?: string;
  zindex?: number;
  background?: string;
  top?: string | number;
  left?: string | number;
  width?: string | number;
  height?: string | number;
  mask?: string | boolean;
  scrollIndicator?: string;
  contentAdjust?: boolean;
}

/** What the host says about a web view, as JSON text. */
export interface WebViewRecord {
  uuid: string;
  id: string;
  extras: object | null;
}

export interface WebViews {
  currentWebview(): WebView | undefined;
  getWebviewById(name: string): WebView | null | undefined;
  create(url: string, id?: string, styles?: WebViewStyle, extras?: object): WebView;
  all(): WebView[];
  getLaunchWebview(): WebView | undefined;

  /** The web views that this page has met, by uuid. */
  __JSON_Window_Stack: Map<string, WebView>;
  __pushWindow__(view: WebView): void;
  __popWindow__(view: Pick<WebView, '__uuid__'>): void;
  _find__Window_By_UUID__(uuid: string, id: string, extras: object | null): WebView | undefined;
  __Webview_LoadEvent_CallBack_(event: { WebviewID: string; Event: string }): void;
  __test__(...words: string[]): void;
  /** Calls of the host's window service for one view. */
  exec(view: NativeView, method: string, args?: unknown[]): void;
  execSync(view: NativeView, method: string, args?: unknown[]): unknown;
}

/** The host-side kind and identity of a view. */
export type NativeView = Pick<WebView, '__IDENTITY__' | '__uuid__'>;

/** The host's key-value store of texts, common to all pages. */
export interface SharedStore {
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
}

export interface Device {
  /** "alps" for the hand-held terminals with a scan engine of their own. */
  vendor: string;
  uuid: string;
  imei: string;
  imsi: string[];
  model: string;
  dial(phone: string, confirm?: boolean): void;
}

export interface Resolution {
  readonly resolutionHeight: number;
  readonly resolutionWidth: number;
}

/** A decoded code, as the host delivers it. */
export interface BarcodeMark {
  format: number;
  code: string;
  file?: string;
}

/** The camera view that reads codes. */
export interface BarcodeView {
  onmarked?: (format: number, code: string, file?: string) => void;
  start(options?: object): void;
  close(): void;
}

export interface Barcode {
  /** Creates the view over a page element; `id` carries what the host tells the user about the camera. */
  create(
    element: string,
    formats: number[],
    styles?: object | null,
    autoDecode?: boolean,
    id?: string,
  ): BarcodeView;
}

export interface Gallery {
  pick(success: Answer, fail?: Answer, options?: { multiple?: boolean; onmaxed?: () => void }): void;
  save(path: string, success?: Answer, fail?: Answer): boolean;
  compress(path: string, success?: Answer, fail?: Answer): boolean;
}

/** A native class, or an object made from it. */
export interface NativeClass {
  new (): NativeObject;
  encode(text: string, charset: string): unknown;
  decode(text: string, charset: string): unknown;
}

export interface NativeObject {
  id: unknown;
  encode(text: string, charset: string): unknown;
  decode(text: string, charset: string): unknown;
  addAction(action: string): unknown;
}

/** What a broadcast carries, as a receiver's handler gets it. */
export interface Intent {
  getStringExtra(name: string): string | null;
}

export interface MainActivity {
  ID: unknown;
  getPackageName(): unknown;
  registerReceiver(receiver: object, filter: object): void;
  onActivityResult?(request: unknown, result: unknown, data: unknown): void;
}

/** The host's native classes, reached by name. */
export interface Reflection {
  importClass(name: string): NativeClass | undefined;
  import(name: string): NativeClass | undefined;
  implements(name: string, handlers: Record<string, (context: unknown, intent: Intent) => void>): object;
  runtimeMainActivity(): MainActivity;
  invoke(target: unknown, method: string): unknown;
  newObject(name: string, args?: unknown): unknown;
  currentWebview(): object;
  getWebviewById(id: string): unknown;
  getAttribute(target: unknown, name: string): unknown;
  setAttribute(target: unknown, name: string, value: unknown): void;
  deleteObject(target: unknown): void;
  autoCollection(target: unknown): void;
  load(library: string): void;
  requestPermissions(permissions: string[], success?: Answer, fail?: Answer): void;
  checkPermission(permission: string, success?: Answer, fail?: Answer): void;
}
