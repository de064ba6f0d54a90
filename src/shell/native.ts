/** Calls of the host's plug-in services. */

/**
 * Asks a native service for something. The answer functions are registered before the call, and their
 * callback id is the first argument of every action. Outside the host nothing happens.
 */
export function callService<T = unknown>(
  service: string,
  action: string,
  args: unknown[] = [],
  success?: (answer: T) => void,
  fail?: (error: unknown) => void,
): void {
  const bridge = window.host?.bridge;
  if (!bridge) return;
  const id = bridge.callbackId(success, fail);
  bridge.exec(service, action, [id, ...args]);
  // Not every host answers each call: a page that stays open for days keeps nothing for those that none waits for.
  if (!success && !fail) delete bridge.callbacks[id];
}

/** Reads the store that all pages share with the host. */
export function stored(key: string): string | null {
  return window.host?.storage.getItem(key) ?? null;
}

export function store(key: string, value: string): void {
  window.host?.storage.setItem(key, value);
}

/** The hand-held terminals with a scan engine of their own. */
export function isTerminal(): boolean {
  return window.host?.device.vendor === 'alps';
}

/** Asks the host for what a page can do without: some hosts lack it, and throw. */
export function tryHost<T>(call: () => T): T | undefined {
  try {
    return call();
  } catch {
    return undefined;
  }
}

export const colourStatusBar = (colour: string) =>
  tryHost(() => window.host?.navigator.setStatusBarBackground(colour));

/** Under which the host's push service knows the device. */
export const pushToken = () => tryHost(() => window.host?.push.getClientInfo().token);
