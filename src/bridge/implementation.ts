/** Page-side objects that the host sees as native objects, implementing a native class or interface. */
import { host } from './globals';
import { callNative } from './native-classes';
import type { Intent } from './runtime';

type Handlers = Record<string, (context: unknown, intent: Intent) => void>;

/** The host's packages that have moved: scripts may still name their classes by the old prefix. */
const movedPackages = [
  'activity',
  'album',
  'barcode',
  'broadcast',
  'device',
  'invocation',
  'navigator',
  'permission',
  'push',
  'storage',
  'ui',
  'webview',
].map((name) => [`com.quorvel.runtime.${name}.`, `com.quorvel.host.${name}.`]);

export function implement(name: string, handlers: Handlers): object {
  const { bridge, tools } = host();
  const methods = Object.keys(handlers);
  const callbackId = bridge.callbackId((call: { method: string; arguments: string }) => {
    if (methods.includes(call.method)) handlers[call.method]('', { getStringExtra: () => call.arguments });
  });
  const implementation = { __UUID__: tools.UUID('JSImplements'), callback: handlers, callbackId };
  const className = tools.platform === tools.ANDROID ? currentName(name) : name;
  callNative('implements', [implementation.__UUID__, className, methods, callbackId]);
  return implementation;
}

function currentName(name: string): string {
  const moved = movedPackages.find(([old]) => name.startsWith(old));
  return moved ? moved[1] + name.slice(moved[0].length) : name;
}
