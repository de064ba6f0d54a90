/**
 * The text form in which cell callbacks post headers and rows. It looks like JSON but isn't: member names are
 * bare where they can be, and every plain value stands between double quotes.
 */
import { toRaw } from 'vue';

declare global {
  interface AppMembers {
    GetJSON(value: unknown): string;
  }
}

/** Members that only the client knows. */
const skipped = new Set(['CurrfieldHwnd', 'parentNode']);

const quoted = (text: string) => `"${text.replace(/[\\"]/g, '\\$&')}"`;
const memberName = (name: string) => (/[@\-'"./\\*]/.test(name) ? `"${name}"` : name);

export function GetJSON(value: unknown): string {
  return write(value, '');
}

function write(reactiveValue: unknown, path: string): string {
  const value = toRaw(reactiveValue);
  if (path.length > 80 && path.split(',').length > 30) {
    throw new Error(`GetJSON存在死递归,递归链: ${path.replace(/,/g, '->')}...`);
  }
  if (value === undefined || value === null) return 'null';
  if (Array.isArray(value)) {
    return `[${value.map((item, place) => write(item, `${path},arry${place}`)).join(',')}]`;
  }
  if (typeof value !== 'object' || value instanceof Date) return quoted(String(value));
  const members = Object.entries(value).filter(([name]) => !skipped.has(name));
  return `{${members.map(([name, member]) => `${memberName(name)}:${write(member, `${path},${name}`)}`).join(',')}}`;
}
