/**
 * The one cleaner for markup from outside: texts of the server, and notes and names that people typed.
 *
 * What is kept can't run, leave its place on the page, pass for an element that the page or a script looks up
 * by name, or send anything to another host.
 */
import DOMPurify from 'dompurify';
import { leadsElsewhere } from './addresses';
import { readCall } from './literals';
import { callService } from './native';
import { isCommand, runServerScript } from './server-script';

/** A recognised command of a link or button, kept as data until it is tapped. */
const COMMAND = 'data-command';
/** The address of a link, kept as data too: a link that is followed would replace the page. */
const LINK = 'data-link';

const words = (text: string) => text.trim().split(/\s+/);

const tags = words(`
  a abbr b blockquote br button caption center code col colgroup dd del div dl dt em font h1 h2 h3 h4 h5 h6 hr i img
  input ins label li mark ol p s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul`);

/** Neither names nor classes: those belong to the page. */
const attributes = words(`
  align alt bgcolor checked color colspan disabled face height isclick noscale rowspan size src start style title type
  url valign value width`);

const styles = words(`
  background-color color font-family font-size font-style font-weight text-align text-decoration vertical-align`);

/** Words, colours, weights, and sizes of less than forty pixels. */
const plainStyle =
  /^(?:(?:#[\da-f]+|rgba?\([\d\s.,%]+\)|(?!larger)[a-z-]+|[1-9]00|[1-3]?\d(?:\.\d+)?(?:px|pt)|"[^"\\]*"|'[^'\\]*')(?:[\s,]+|$))+$/i;

/** What keeps an element in its place, whatever its own style says. */
const ownStyle = ({ tagName }: Element) => {
  if (tagName === 'IMG') return ['max-width:100%'];
  return /^H\d$/.test(tagName) ? ['font-size:inherit'] : [];
};

/** The declarations that only change how a text looks. */
const textStyles = (style: string) =>
  style.split(';').filter((declaration) => {
    const [, name = '', value = ''] = /^\s*([\w-]+)\s*:\s*(.*?)\s*$/s.exec(declaration) ?? [];
    return styles.includes(name.toLowerCase()) && plainStyle.test(value);
  });

/** Sizes that fit into any cell. */
const smallSize = /^\+?\d{1,2}(?:px)?$|^(?:\d{1,2}|100)%$/;

/** `isForbidden` tells from where no picture may come. */
function createPurifier(isForbidden: (address: string) => boolean): typeof DOMPurify {
  const created = DOMPurify(window);
  created.addHook('beforeSanitizeAttributes', (element) => {
    const take = (name: string) => {
      const value = element.getAttribute(name) ?? '';
      element.removeAttribute(name);
      return value.trim();
    };
    const put = (name: string, value: string) => value && element.setAttribute(name, value);
    if (!element.getAttribute) return;

    take(COMMAND);
    take(LINK);
    const href = take('href');
    const script = take('onclick') || /^javascript:(.*)/is.exec(href)?.[1];
    const command = script?.trim().replace(/^return\s+/, '');
    if (command && isCommand(readCall(command)?.name ?? '')) put(COMMAND, command);
    else if (!/^(?:#|javascript:|$)/i.test(href)) put(LINK, href);

    put('style', [...ownStyle(element), ...textStyles(take('style'))].join(';'));
    for (const name of ['width', 'height', 'size']) {
      const size = take(name);
      if (smallSize.test(size)) put(name, size);
    }
    if (leadsElsewhere(element.getAttribute('url') ?? '')) take('url');
    const source = take('src');
    if (/^data:image\//i.test(source) || !isForbidden(source)) put('src', source);
  });
  return created;
}

let purifier: typeof DOMPurify | undefined;
let sitePurifier: typeof DOMPurify | undefined;

/** Markup that only formats text, shows pictures, and opens pages when it is tapped. */
export const cleanMarkup = (markup: string) => clean((purifier ??= createPurifier(leadsElsewhere)), markup);

/** The same for the page of another site that the user has opened: its pictures come from where it says. */
export const cleanSite = (markup: string) => clean((sitePurifier ??= createPurifier(() => false)), markup);

function clean(by: typeof DOMPurify, markup: string): string {
  return by.sanitize(markup, {
    ALLOWED_TAGS: ['#text', ...tags],
    ALLOWED_ATTR: [COMMAND, LINK, ...attributes],
    ADD_URI_SAFE_ATTR: [COMMAND],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  });
}

const looksFormatted = (text: string) => /<\/?[a-z][^<>]*>|&(?:[a-z]+|#\d+);/i.test(text);

const hasLines = (markup: string) => /<(?:br|p|div|li|tr|h\d)\b/i.test(markup);

/** Shows a text in an element, line breaks included; as cleaned markup when the server formatted it. */
export function showText(element: HTMLElement, text: string): void {
  if (looksFormatted(text)) {
    element.innerHTML = cleanMarkup(text);
    element.style.whiteSpace = hasLines(text) ? 'normal' : 'pre-line';
    if (element.textContent?.trim() || element.querySelector('img')) return;
  }
  // Plain text, or something that only looked like markup.
  element.textContent = text;
  element.style.whiteSpace = 'pre-line';
}

/** Opens the address of a link outside the client's pages. */
function openLink(href: string): void {
  if (/^(?:tel|sms|mailto):/i.test(href)) {
    location.href = href;
    return;
  }
  const address = window.getvirurl(href);
  if (/^https?:/i.test(address)) callService('ServiceManager', 'openWebVC', [address]);
}

/**
 * A tap somewhere in cleaned markup: runs a link's command, opens the server page that an element names, or
 * follows a link.
 */
export function tapMarkup(event: Event): void {
  const target = event.target as Element;
  const element = target.closest<HTMLElement>(`[${COMMAND}], [url], [${LINK}]`);
  if (!element) return;
  event.preventDefault();
  const command = element.getAttribute(COMMAND);
  const link = element.getAttribute(LINK);
  if (command) runServerScript(command);
  else if (element.hasAttribute('url')) ui.CQVMLPage(element);
  else if (link) openLink(link);
}
