/** Texts, numbers, dates and addresses, as older pages write and read them. */
import { GetJSON } from '@/document/get-json';
import { GB2312ToUtf8 } from '@/shell/encoding';
import { currentWindow } from '@/shell/surface';
import { addMembers, app, elementById, info, page } from './surface';

declare module './surface' {
  interface OlderApp {
    GetJSON(value: unknown): string;
    HtmlConvert(value: unknown): string;
    /** Hands the readable form of a scanned text to `fun`, with the server's help where needed. */
    GB2312ToUtf8(data: string, fun: (text: string) => void): void;
  }
  interface OlderInfo {
    FormatNumber(srcStr: string | number, nAfterDot: string | number, sxfw?: boolean): string;
  }
  interface CurrentPage {
    /** Resolves against the host URL, ... */
    mapurl(url?: string | null): string;
    /** ... and against the URL of the page's document. */
    getvirurl(url: string): string;
  }
  interface OlderPage {
    $ID(id: string): HTMLElement | null;
    _clrurl(url: string): string;
    _cinnerText(markup: string): string;
    ForamtDate_TimesTamps(time: number): string;
  }
}

/** The words of a markup text. Nothing in it is loaded or run. */
export const plainText = (markup: string): string =>
  new DOMParser().parseFromString(markup, 'text/html').body.textContent;

function HtmlConvert(value: unknown): string {
  return String(value)
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, ' &gt;')
    .replace(/"/g, '&quot;')
    .replace(/'/g, '&#39;');
}

/** The search is a pattern in which brackets and points stand for themselves. */
function ReplaceAll(this: string, find: string, replacement: string): string {
  return this.replace(new RegExp(find.replace(/[[.()]/g, '\\$&'), 'gm'), replacement);
}

function FormatNumber(source: string | number, places: string | number, grouped?: boolean): string {
  const text = String(source).replace(/,/g, '');
  if (Number(places) === 0) return String(Number.parseInt(text, 10));
  const value = Number(text);
  if (Number.isNaN(value)) return '0';
  const power = 10 ** Number(places);
  const rounded = Math.round(value * power) / power;
  // The shortest form of a tiny number is a power of ten.
  const shortest = Math.abs(rounded) < 1e-6 ? rounded.toFixed(Number(places)) : String(rounded);
  const [whole = '', fraction = ''] = shortest.split('.');
  const digits = (fraction + '0'.repeat(12)).slice(0, Number(places));
  return `${grouped === true ? whole.replace(/\B(?=(?:\d{3})+$)/g, ',') : whole}.${digits}`;
}

function format(this: Date, pattern: string): string {
  const fields: [letters: RegExp, value: number][] = [
    [/M+/, this.getMonth() + 1],
    [/d+/, this.getDate()],
    [/h+/, this.getHours()],
    [/m+/, this.getMinutes()],
    [/s+/, this.getSeconds()],
    [/q+/, Math.floor(this.getMonth() / 3) + 1],
    [/S/, this.getMilliseconds()],
  ];
  const start = pattern.replace(/y+/, (run) => String(this.getFullYear()).slice(-run.length));
  return fields.reduce(
    (text, [letters, value]) =>
      text.replace(letters, (run) => (run.length === 1 ? String(value) : `0${value}`.slice(-2))),
    start,
  );
}

function mapurl(url?: string | null): string {
  if (/^https?:/i.test(String(url))) return url!;
  return url ? `${info.hosturl}/${url}` : info.curr.url;
}

function getvirurl(url: string): string {
  if (/https?:\/\//i.test(url)) return url;
  const view = currentWindow();
  const document = view?.qvml;
  if (document) document.url ||= view.url;
  const base = document?.url ?? view?.url ?? '';
  if (url.startsWith('?')) return base + url;
  return new URL(
    base.replace(/[^/]*$/, () => url),
    location.href,
  ).href;
}

export function installTexts(): void {
  addMembers(app, { GetJSON, HtmlConvert, GB2312ToUtf8 });
  addMembers(info, { FormatNumber });
  Object.assign(info.curr, { mapurl, getvirurl });
  Object.assign(page, {
    $ID: elementById,
    _clrurl: (url: string) => url,
    _cinnerText: plainText,
    ForamtDate_TimesTamps: (time: number) => format.call(new Date(time), 'yyyy-MM-dd hh:mm:ss'),
  });
  // Older pages call these on texts and dates.
  // oxlint-disable-next-line no-extend-native
  Object.defineProperty(String.prototype, 'ReplaceAll', {
    configurable: true,
    writable: true,
    value: ReplaceAll,
  });
  // oxlint-disable-next-line no-extend-native
  Object.defineProperty(Date.prototype, 'format', { configurable: true, writable: true, value: format });
}
