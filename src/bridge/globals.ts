/** The page globals through which the script layer meets the host and the page's scripts. */
import type { Runtime, WebView } from './runtime';

declare global {
  interface Window {
    /** A second name of the runtime object. */
    hostRuntime?: Runtime;

    _____isDebug_____?: boolean;
    _____platform_____?: number;
    _____platform_os_version_____?: number;
    __NWin_Enable__?: boolean;
    __nativeparamer__?: { debug?: boolean };
    /** The service that the reflection calls go to. */
    _Server?: string;
    /** The decoder of the latest synchronous call. */
    execSyncB?: unknown;
    /** The methods of the host's plug-ins, each marked ":sync" or ":async". */
    __NATIVE_PLUGINS__?: Record<string, string[]>;
    __NATIVE_PLUGINS_REGISTERED__?: boolean;

    /** Called by the host when the page has finished loading. */
    onPageFinish?(): void;
    /** Called by the host when a web view is gone. */
    evalPopWindow?(text: string): void;
    __load__plus__?(): void;
  }

  interface Navigator {
    host?: Runtime;
  }

  interface Location {
    /** Set once the script layer has been put into the document. */
    __plusready__?: boolean;
    __page__load__over__?: boolean;
  }
}

/**
 * The runtime object. Services look each other up through it at every call: a page may replace a member, and
 * a second load of the script layer builds all of them anew.
 */
export function host(): Runtime {
  return window.host as Runtime;
}

/** Whether a web view is the one that this page runs in. */
export function isOwn(view: Pick<WebView, '__uuid__'>): boolean {
  return view.__uuid__ === window.__HtMl_Id__;
}
