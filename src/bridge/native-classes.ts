/** The host's native classes by name, as far as a script can make and use their objects. */
import { host } from './globals';
import type { NativeClass } from './runtime';

/** The host's service for native classes. */
export const reflectionService = 'Invocation';

export const callNative = (action: string, args: unknown[], decoder?: string) =>
  host().bridge.execSync2(reflectionService, action, args, decoder);

/** A handle on a native class. It asks the host only when it is used. */
export function importClass(name: string): NativeClass | undefined {
  if (typeof name !== 'string') return undefined;
  const call = (...args: unknown[]) => callNative('importClass', [name, ...args]);

  // The host tells encoder and decoder classes apart by their name.
  return class {
    id = call();

    static encode = (text: string, charset: string) => call(text, charset);
    static decode = (text: string, charset: string) => call(text, charset);

    encode(text: string, charset: string) {
      return call(text, charset);
    }
    decode(text: string, charset: string) {
      return call(text, charset);
    }
    addAction(action: string) {
      return call(action, this.id);
    }
  };
}

export function invoke(target: unknown, method: string): unknown {
  return callNative('importClass', [method, target]);
}
