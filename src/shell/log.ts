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

/** Every envelope has one, as many answers do, and most hold nothing else that is secret. */
const ownSession = /,"session":"(?:[^"\\]|\\.)*"|"session":"(?:[^"\\]|\\.)*",?/;

/** Anything as text for the log: a document, an envelope, an address or plain text. */
export function withoutSecrets(value: unknown): string {
  if (typeof value !== 'string') return cleanJson(value) ?? '';
  const open = value.replace(ownSession, '');
  if (!secret.test(open)) return open;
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

type Line = () => string[];

/** Lines that are still to be written. */
const waiting: Line[] = [];

function writeWaiting(): void {
  for (const line of waiting.splice(0)) {
    // One that can't be written is no reason to stop.
    try {
      window.writeLogToNavi(line().join(SEPARATOR));
    } catch (error) {
      console.warn(error);
    }
  }
}

/** Writes a line. */
export function log(...parts: string[]): void {
  waiting.push(() => parts);
  writeWaiting();
}

/** By then a quick answer has come, and a slow terminal has drawn what it brought. */
const SETTLED = 1000;

const writeWhenIdle = () => requestIdleCallback(writeWaiting, { timeout: SETTLED });

/** Writes a line once the page has nothing better to do, but before any other line, and before the page closes. */
export function logSoon(line: Line): void {
  waiting.push(line);
  // Not every web view says when it is idle.
  setTimeout('requestIdleCallback' in window ? writeWhenIdle : writeWaiting, SETTLED);
  window.addEventListener('pagehide', writeWaiting);
}

export function writeLogToNavi(text: string): void {
  callService('ServiceManager', 'writeLogInfo', [text]);
}
