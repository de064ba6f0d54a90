/** The object through which a page handles a web view: its own, or another. */
import { Callback } from './events';
import { host, isOwn } from './globals';
import type { NativeView, WebView, WebViewRecord, WebViewStyle } from './runtime';

type Listener = (event: never) => void;

/** A view of the host. Its events are sent only while somebody listens. */
class NView extends Callback implements NativeView {
  __IDENTITY__: string;
  __uuid__: string;

  constructor(identity: string) {
    super();
    this.__IDENTITY__ = identity;
    this.__uuid__ = host().tools.UUID(identity);
  }

  addEventListener(event: string, listener: Listener): boolean {
    const first = super.addEventListener(event, listener);
    if (first) tell(this, 'addEventListener', [event, window.__HtMl_Id__]);
    return first;
  }

  removeEventListener(event: string, listener: Listener): boolean {
    const last = super.removeEventListener(event, listener);
    if (last) tell(this, 'removeEventListener', [event, window.__HtMl_Id__]);
    return last;
  }
}

export class Webview extends NView implements WebView {
  __view_array__: WebView[] = [];
  id: string | null;

  /** The extras that the opener passed become properties of the object. */
  constructor(name?: string, extras?: object | null) {
    super('NWindow');
    this.id = name || null;
    Object.assign(this, extras);
  }

  onCallback(listener: Listener, event: string, data?: object): void {
    const record = event === 'popGesture' ? gesture(data as PopGesture) : { ...data, target: this };
    listener(record as never);
  }

  show(animation?: string, duration?: number, shown?: () => void, extras?: object): void {
    const shownId = shown && host().bridge.callbackId(() => shown());
    tell(this, 'show', [animation, duration, null, shownId, extras]);
  }

  close(animation?: string, duration?: number, extras?: object): void {
    // The page hears of its own end before the host takes its web view away.
    if (isOwn(this)) {
      const { bridge } = host();
      const message = { evt: 'close', args: {} };
      bridge.callbackFromNative(this.__callback_id__, { status: bridge.OK, message, keepCallback: true });
    }
    tell(this, 'close', [animation, duration, extras]);
  }

  hide(animation?: string, duration?: number, extras?: object): void {
    tell(this, 'hide', [animation, duration, extras]);
  }

  setStyle(styles: WebViewStyle): void {
    if (styles && typeof styles === 'object') tell(this, 'setOption', [styles]);
  }

  getStyle(): WebViewStyle {
    return isOwn(this) ? { zindex: 1 } : (decode<WebViewStyle>(ask(this, 'getOption')) ?? {});
  }

  evalJS(script: string): void {
    if (isText(script)) tell(this, 'evalJS', [script]);
  }

  append(child: WebView): void {
    if (!child) return;
    if (child.__IDENTITY__ === 'NWindow') {
      this.__view_array__.push(child);
      tell(this, 'append', [child.__IDENTITY__, child.__uuid__]);
    } else {
      const { IDENTITY = 'NWindow', __uuid__, id }: Partial<WebView> & { IDENTITY?: string } = child;
      tell(this, 'appendNativeView', [IDENTITY, __uuid__ || id]);
    }
  }

  opener(): WebView | null {
    return webviewOf(decode(ask(this, 'opener', []))) ?? null;
  }

  children(): WebView[] {
    return (decode<WebViewRecord[]>(ask(this, 'children', [])) ?? []).map(webviewOf) as WebView[];
  }

  opened(): WebView[] {
    const view = webviewOf(decode(ask(this, 'opened', [])));
    return view ? [view] : [];
  }

  getURL(): string {
    return ask(this, 'getUrl', []) as string;
  }

  getTitle(): string {
    return ask(this, 'getTitle', []) as string;
  }

  isVisible(): boolean {
    return String(ask(this, 'isVisible', [])) === 'true';
  }

  reload(force?: boolean): void {
    tell(this, 'reload', [force]);
  }

  loadURL(url: string, extras?: object): void {
    if (isText(url)) tell(this, 'load', [url, location.href, extras]);
  }

  nativeInstanceObject(): unknown {
    return host().android?.getWebviewById?.(this.__uuid__) ?? null;
  }
}

const tell = (view: NativeView, method: string, args: unknown[]) => host().webview.exec(view, method, args);

const ask = (view: NativeView, method: string, args?: unknown[]) =>
  host().webview.execSync(view, method, args);

/** Reads the JSON text of an answer; an empty one stands for nothing. */
export function decode<T = WebViewRecord>(answer: unknown): T | null {
  return answer ? JSON.parse(String(answer)) : null;
}

/** The object of the web view that the host's record tells of. */
export function webviewOf(record: WebViewRecord | null): WebView | undefined {
  return record ? host().webview._find__Window_By_UUID__(record.uuid, record.id, record.extras) : undefined;
}

export const isText = (value: unknown) => typeof value === 'string' && value !== '';

/** The gesture that goes back a page. */
interface PopGesture {
  type: string;
  progress: number;
  result?: unknown;
  private_args: WebViewRecord;
}

function gesture(data: PopGesture): object {
  const { type, progress, private_args } = data;
  const event = { target: webviewOf(private_args), type, progress };
  return 'result' in data ? { ...event, result: data.result } : event;
}
