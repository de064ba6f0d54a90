/** Builds the runtime object of a page. */
import { createBarcode } from './barcode';
import { createDevice, createNetworkInfo, createOs, createResolution } from './device';
import { Callback } from './events';
import { createGallery } from './gallery';
import { createNavigator } from './navigator';
import { createPush } from './push';
import { createReflection } from './reflection';
import type { Runtime } from './runtime';
import { createRuntimeRecord } from './runtime-record';
import { createStorage } from './storage';
import { createTools } from './tools';
import { createBridge } from './transport';
import { createWebViews } from './web-views';

export function load(): void {
  window._____isDebug_____ = true;
  window._____platform_____ = 1;
  window._____platform_os_version_____ = 29;

  const native = window.quorvelWeb;
  if (!native) throw new Error('The page runs outside the native host');
  window.__HtMl_Id__ = native.getHtmlId();
  window.__HtMl_Version = native.getHtmlResourceVersion();

  const host = runtimeObject();
  // Every service stands on these three.
  host.tools = createTools();
  host.bridge = createBridge();
  host.obj = { ...host.obj, Callback };

  host.barcode = createBarcode();
  host.gallery = createGallery();
  host.storage = createStorage();
  host.navigator = createNavigator();
  host.push = createPush();
  host.runtime = createRuntimeRecord(window.__HtMl_Version);
  host.android = host.ios = createReflection();
  host.webview = createWebViews();
  host.networkinfo = createNetworkInfo();
  host.screen = createResolution('s');
  host.display = createResolution('d');
  host.device = createDevice();
  host.os = createOs();
  window.__NWin_Enable__ = true;

  host.webview.__test__('save');
  host.webview.__test__('update');
}

/** The page's runtime object; a second load builds on the first one's, so that references to it stay good. */
function runtimeObject(): Runtime {
  if (window.host?.isReady) return window.host;
  const runtime = Object.assign(window.host ?? {}, { isReady: true }) as Runtime;
  window.host = window.hostRuntime = navigator.host = runtime;
  return runtime;
}
