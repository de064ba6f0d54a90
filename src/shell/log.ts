/** The host's log, which reaches people who may not learn a user's session, tokens and passwords. */
import { parseJson } from './json';
import { callService } from './native';

/**
 * "MobTaken" carries the session in the addresses of files, "userid" in those of uploads; "sms" is the datum with the
 * user's imported messages.
 */
const secret = /session|token|mobtaken|userid|passw|pwd|"sms"/i;
const secretInText =
  /((?:session|token|mobtaken|userid|passw|pwd)\w*\\*["']?\s*[=:]\s*)(?:\\*"[^"]*"|'[^']*'|[^\s&"',;<>}]+)/gi;

/** Anything as text for the log: a document, an envelope, an address or plain text. */
export function withoutSecrets(value: unknown): string {
  if (typeof value !== 'string') return cleanJson(value) ?? '';
  if (!secret.test(value)) return value;
  const data = parseJson(value) ?? value;
  return typeof data === 'string' ? data.replace(secretInText, '$1') : (cleanJson(data) ?? '');
}

/**
 * The JSON text of data. Only parts that hold a secret are looked into: many answers carry the session in their
 * header, and a look at each value of a long list takes its time.
 */
function cleanJson(value: unknown): string | undefined {
  const text = JSON.stringify(value) as string | undefined;
  if (!text || !secret.test(text)) return text;
  if (typeof value === 'string') return JSON.stringify(withoutSecrets(value));
  if (Array.isArray(value)) return `[${value.map((item) => cleanJson(item) ?? 'null').join()}]`;
  const record = value as Record<string, unknown>;
  // A posted value or a field, which says its name inside.
  const { id, dbname } = record;
  if (secret.test(JSON.stringify([id, dbname]))) return JSON.stringify({ id, dbname });
  const members: string[] = [];
  for (const name of Object.keys(record)) {
    const json = secret.test(name) ? undefined : cleanJson(record[name]);
    if (json !== undefined) members.push(`${JSON.stringify(name)}:${json}`);
  }
  return `{${members.join()}}`;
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
