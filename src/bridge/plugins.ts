/** The host's plug-ins and their methods, for scripts that ask what they may call. */
export const nativePlugins = {
  Device: ['getVendor:sync', 'getUUID:sync', 'getVersion:sync', 'getCurrentType:sync', 'dial:async'],
  Gallery: ['pick:async', 'save:async', 'compress:async'],
  Navigator: ['setStatusBarBackground:async'],
  Push: ['getClientInfo:sync'],
  Storage: ['getItem:sync', 'setItem:sync', 'removeItem:sync'],
  barcode: ['create:async', 'start:async', 'close:async'],
};
