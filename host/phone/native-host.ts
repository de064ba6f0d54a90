/*
 * Gives a page the object through which its script reaches the phone. A call names a service and
 * an action with arguments as JSON text; `call` finds the service in the table and hands it the
 * page that asked. Commands go to `carryOut` instead.
 */
import type { NativeHost } from '@/bridge/runtime';
import { carryOut } from './commands.ts';
import type { Page } from './page.ts';
import { barcode } from './services/barcode.ts';
import { bluetoothPrint } from './services/bluetooth-print.ts';
import { dateManager } from './services/date-manager.ts';
import { device } from './services/device.ts';
import { gallery } from './services/gallery.ts';
import { invocation } from './services/invocation.ts';
import { navigator } from './services/navigator.ts';
import { push } from './services/push.ts';
import type { Service } from './services/service.ts';
import { serviceManager } from './services/service-manager.ts';
import { storage } from './services/storage.ts';
import { ui } from './services/ui.ts';
import { loadView, openClientPage } from './web-views.ts';

/**
 * The keys are the names that pages call, so their uneven case has to stay.
 */
const services: Record<string, Service> = {
  UI: ui,
  Storage: storage,
  Device: device,
  Push: push,
  Navigator: navigator,
  Invocation: invocation,
  Gallery: gallery,
  barcode,
  ServiceManager: serviceManager,
  DateManager: dateManager,
  BluetoothPrint: bluetoothPrint,
};

/** Pages look in it for what the host can do. */
const version = '3210.001';

/** The object `quorvelWeb`, on which a page's script layer stands. */
export function nativeHost(page: Page): NativeHost {
  // An unknown service gives null, and its arguments aren't even parsed. A service that returns
  // nothing gives null too.
  const call = (service: string, args: string, action: string) =>
    services[service]?.(action, JSON.parse(args), page) ?? null;
  return {
    // The page's script goes on meanwhile.
    execCallback: (service, args, action) => void setTimeout(call, 0, service, args, action),
    execSyncCallback: call,
    // Answers with the id of the view that the page stands in.
    getHtmlId: () => page.view.uuid,
    getHtmlResourceVersion: () => version,
    refreshPage: () => loadView(page.view),
    openActivity: openClientPage,
    // `void` drops the promise: the outcome reaches the page through `callbackId`.
    receiveHtmlCmd: (command, args, callbackId) => void carryOut(page, command, args, callbackId),
  };
}
