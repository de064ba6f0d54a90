import { scanAction } from '@/bridge/scanner-names';
import type { Page } from '../page.ts';
import { views } from '../web-views.ts';
import { direct } from './service.ts';

/** The native classes that pages use: intent filters, broadcast receivers, and the coding of URL texts. */
export const invocation = direct({
  /** Makes an object of the class, or calls the method that goes with the arguments. */
  importClass(page, className: string, text?: string, more?: string | number) {
    if (className === 'java.net.URLEncoder' && text !== undefined) return encode(text, String(more));
    if (className === 'java.net.URLDecoder' && text !== undefined) return decode(text, String(more));
    if (text === undefined) return ++made;
    page.filters.set(more, text);
    return null;
  },

  getContext(page, request: string, filter?: { id: number }, receiver?: { callbackId: string }) {
    if (request === 'getPackageName') return 'com.quorvel.erp';
    if (request !== 'registerReceiver') return JSON.stringify({ ID: 'main' });
    const added = { action: page.filters.get(filter!.id), callbackId: receiver!.callbackId };
    page.receivers = [...page.receivers, added];
    return null;
  },

  requestPermissions: (page, callbackId: string) => page.answer(callbackId, []),
  checkPermission: (page, callbackId: string) => page.answer(callbackId, 'authorized'),
});

let made = 0;

const waitsForScans = ({ action }: Page['receivers'][number]) => action === scanAction;

/** Whether any page takes the codes of the terminal's scan engine. */
export const scansAreReceived = () => views.some(({ page }) => page?.receivers.some(waitsForScans));

/** Broadcasts a code as the scan engine does: to every receiver of every page. */
export function broadcastScan(code: string): void {
  for (const { page } of views) {
    for (const { callbackId } of page?.receivers.filter(waitsForScans) ?? []) {
      page!.answer(callbackId, { method: 'onReceive', arguments: code }, undefined, true);
    }
  }
}

/** The form coding of the platform, which knows the character set of the bytes. */
function encode(text: string, charset: string): string {
  const bytes = /^utf-?8$/i.test(charset)
    ? new TextEncoder().encode(text)
    : Uint8Array.from(text, (character) => (character > 'ÿ' ? '?' : character).charCodeAt(0));
  return Array.from(bytes, (byte) => {
    const character = String.fromCharCode(byte);
    if (/[\w.*-]/.test(character)) return character;
    return character === ' ' ? '+' : `%${byte.toString(16).toUpperCase().padStart(2, '0')}`;
  }).join('');
}

function decode(text: string, charset: string): string {
  const bytes = text
    .replace(/\+/g, ' ')
    .replace(/%(..)/g, (_part, code: string) => String.fromCharCode(parseInt(code, 16)));
  return new TextDecoder(charset).decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0)));
}
