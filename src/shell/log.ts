/** The host's log, which reaches people who may not learn a user's session, tokens and passwords. */
import { parseJson } from './json';
import { callService } from './native';

/** "MobTaken" carries the session in the addresses of files. */
const secret = /session|token|mobtaken|passw|pwd/i;
const secretInText =
  /((?:session|token|mobtaken|passw|pwd)\w*\\*["']?\s*[=:]\s*)(?:\\*"[^"]*"|'[^']*'|[^\s&"',;<>}]+)/gi;

/** Anything as text for the log: a document, an envelope, an address or plain text. */
export function withoutSecrets(value: unknown): string {
  const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '');
  // Most texts hold none, and a look at each value of a long list takes its time.
  if (!secret.test(text)) return text;
  const data = parseJson(text) ?? text;
  return typeof data === 'string' ? data.replace(secretInText, '$1') : JSON.stringify(data, hideSecrets);
}

function hideSecrets(name: string, value: unknown): unknown {
  if (secret.test(name)) return undefined;
  if (typeof value === 'string') return withoutSecrets(value);
  // A posted value or a field, which says its name inside.
  const { id, dbname } = (value ?? {}) as { id?: unknown; dbname?: unknown };
  return secret.test(`${String(id)} ${String(dbname)}`) ? { id, dbname } : value;
}

const SEPARATOR = '  --####--  ';

/** Writes a line; one that can't be written is no reason to stop. */
export function log(...parts: string[]): void {
  try {
    window.writeLogToNavi(parts.join(SEPARATOR));
  } catch (error) {
    console.warn(error);
  }
}

export function writeLogToNavi(text: string): void {
  callService('ServiceManager', 'writeLogInfo', [text]);
}
