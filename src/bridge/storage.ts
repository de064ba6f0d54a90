/** The key-value store of texts that all pages share. */
import { host } from './globals';
import type { SharedStore } from './runtime';

export const createStorage = (): SharedStore => ({
  getItem: (key) => call('getItem', key) as string | null,
  setItem: (key, value) => call('setItem', key, value),
  removeItem: (key) => call('removeItem', key),
});

/** The store takes texts only; anything else gives false, and the host isn't asked. */
function call(action: string, ...texts: unknown[]): unknown {
  return (
    texts.every((text) => typeof text === 'string') &&
    host().bridge.execSync('Storage', action, texts, decode)
  );
}

/** An iOS host answers the value's type, a colon and the value. */
function decode(answer: string): string | null {
  const colon = answer.indexOf(':');
  return answer.slice(0, colon) === 'null' ? null : answer.slice(colon + 1);
}
