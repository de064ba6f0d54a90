/** The base of everything that receives events from the host. */
import { host } from './globals';
import type { EventCallbacks } from './runtime';

type Listener = (event: never) => void;

export class Callback implements EventCallbacks {
  __callbacks__: Record<string, Listener[]> = {};

  /** The host sends every event of this object as an answer to this one callback. */
  __callback_id__ = host().bridge.callbackId(({ evt, args }: { evt: string; args: unknown }) => {
    const listeners = [...(this.__callbacks__[evt] ?? [])];
    for (const listener of listeners) this.onCallback?.(listener, evt, args);
  });

  /** Each kind of object calls its listeners in its own way. */
  onCallback?(listener: Listener, event: string, data: unknown): void;

  addEventListener(event: string, listener: Listener): boolean {
    if (!listener) return false;
    const listeners = this.__callbacks__[event];
    if (listeners) listeners.push(listener);
    else this.__callbacks__[event] = [listener];
    return !listeners;
  }

  removeEventListener(event: string, listener: Listener): boolean {
    const listeners = this.__callbacks__[event];
    if (!listeners) return false;
    const at = listeners.indexOf(listener);
    if (at >= 0) listeners.splice(at, 1);
    if (listeners.length) return false;
    delete this.__callbacks__[event];
    return true;
  }
}
