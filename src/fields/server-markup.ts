/**
 * Markup of the server on its way to a read-only page: pictures and links get their whole addresses, those on the
 * company's servers the session, without which these give out nothing. Links carry their address as `url`, so that
 * the web view doesn't follow them.
 */
import { serverOrigin } from '@/shell/addresses';
import { isMarkup } from '@/shell/formatted-text';
import { hasLines } from '@/shell/markup';
import { withSession } from './stored-files';

type Resolve = (path: string, isLink: boolean) => string;

const isWhole = (address: string) => /^(?:[a-z][a-z\d+.-]*:|\/\/|#)/i.test(address);

/** Parses the markup, where nothing of it runs or loads, and writes its addresses anew. */
function withAddresses(markup: string, resolve: Resolve, linkName = 'url'): HTMLElement {
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  for (const element of Array.from(body.querySelectorAll('[src], [href]'))) {
    for (const name of ['src', 'href']) {
      const address = element.getAttribute(name);
      // The commands in links are left to the cleaner.
      if (!address || /^javascript:/i.test(address)) continue;
      const whole = isWhole(address) ? address : resolve(address, name === 'href');
      element.removeAttribute(name);
      element.setAttribute(name === 'href' ? linkName : name, withSession(whole));
    }
  }
  return body;
}

/** The parts of the host URL: a path that begins with one of them begins at the server's root. */
const isFromRoot = (path: string) =>
  info.hosturl.split('/').includes((path.split('/')[1] ?? '').toLowerCase());

const fromPage: Resolve = (address, isLink) => {
  if (isLink && address.includes('../../')) return window.getvirurl(address);
  const path = address.replace(/^(?!\/)/, '/');
  const lies = isLink ? /WebSource\.ashx/ : /WebSource\.ashx|SYSN/;
  return isFromRoot(path) || lies.test(path) ? serverOrigin() + path : info.hosturl + path;
};

/** A text that stands among others. */
export const textMarkup = (text: string): string =>
  /<[^>]+\s(?:src|href)\s*=/i.test(text) ? withAddresses(text, fromPage).innerHTML : text;

export function pageMarkup(text = ''): string {
  if (!isMarkup(text)) return text;
  const lines = hasLines(text) ? text : text.replace(/\r?\n/g, '<br>');
  return `<div>${withAddresses(lines, fromPage).innerHTML}</div>`;
}

/** Replies come in the form of the older interface, whose addresses all begin at the host URL. */
export const replyMarkup = (text = ''): string =>
  isMarkup(text)
    ? withAddresses(text, (address) => info.hosturl + address.replace(/^(?!\/)/, '/')).innerHTML
    : text;

/** Files that employees have attached: their addresses begin at the server's root, with a slash or without. */
export const attachedMarkup = (text = ''): string =>
  isMarkup(text)
    ? withAddresses(text, (address) => serverOrigin() + address.replace(/^(?!\/)/, '/')).innerHTML
    : text;

/** Records of other pages keep their links; what begins with a slash begins at the server's root. */
export const recordMarkup = (text = ''): string =>
  isMarkup(text)
    ? withAddresses(text, (address) => address.replace(/^(?=\/)/, serverOrigin()), 'href').innerHTML
    : text;
