/**
 * The one cleaner for markup from outside: texts of the server, and notes and names that people typed.
 *
 * What is kept can't run, leave its place on the page, pass for an element that the page or a script looks up
 * by name, or send anything to another host.
 */
import DOMPurify from 'dompurify';
import { leadsElsewhere } from './addresses';
import { markupTap } from './commands';
import { showPlain } from './formatted-text';
import { readCall, tryLiteral } from './literals';
import { isOpening } from './opening';
import { runServerScript } from './server-script';
import { followLink } from './web-links';
import { isOnlyShown, openWritten, OWN_LINK } from './written-links';

/**
 * What a link or button runs when it is tapped, kept as data until then: it may open a server page, or call what the
 * private script offers to markup, and no more.
 */
const COMMAND = 'data-command';
const OPENS_PAGE = /\bapp\.OpenUrl\(\s*(?:"[^"]*"|'[^']*')[^()]*\)/;
const CALLS_SCRIPT = /^(?:javascript:)?\s*(?:window\.)?(\w+)\(\s*this\s*\)\s*;?$/i;

const offeredTap = (script: string) => markupTap(CALLS_SCRIPT.exec(script)?.[1] ?? '');
/** The address of a link, kept as data too: a link that is followed would replace the page. */
const LINK = 'data-link';
const REFERRER = 'referrerpolicy';

const words = (text: string) => text.trim().split(/\s+/);

const tags = words(`
  a abbr address article b big blockquote br button caption center cite code col colgroup dd del dfn div dl dt em
  figcaption figure font footer h1 h2 h3 h4 h5 h6 header hr i img input ins kbd label li mark ol p pre q s samp section
  small span strike strong sub sup table tbody td tfoot th thead time tr tt u ul var wbr`);

/** No names: those belong to the page. */
const attributes = words(`
  align alt bgcolor border bordercolor cellpadding cellspacing checked class color colspan dir disabled face frame
  height isclick noscale nowrap rowspan rules size span src start style title type url valign value width`);

/** What formats words within their line. */
const wordStyles = /^(?:background-color|color|font-(?:family|size|style|weight)|text-decoration[a-z-]*)$/;

/** Words for sizes, and less than forty pixels. */
const wordSize = /^(?:(?!larger)[a-z-]+|[1-3]?\d(?:\.\d+)?(?:px|pt))$/i;

/** What a box and its content may look like; nothing that takes it to another place or layer. */
const boxStyles =
  /^(?:background|border|box-shadow|caption|clear|color|display|empty|float|font|letter|line|list|margin|max|min|opacity|overflow|padding|table|text|vertical|visibility|white|word)(?:-[a-z-]+)?$|^(?:width|height)$/;

/** Values that name no file: of the functions, those for colours and sums. */
const namesNoFile = (value: string) => !/[\\(]/.test(value.replace(/\b(?:rgba?|hsla?|calc)\(/gi, ''));

const declarationsOf = (style: string) =>
  style.split(';').flatMap((declaration) => {
    const [, name, value = ''] = /^\s*([\w-]+)\s*:\s*(.*?)\s*$/s.exec(declaration) ?? [];
    return name ? [{ name: name.toLowerCase(), value }] : [];
  });

const boxStyle = (style: string) =>
  declarationsOf(style)
    .filter(({ name, value }) => boxStyles.test(name) && namesNoFile(value))
    .map(({ name, value }) => `${name}:${value}`)
    .join(';');

/** A picture that a narrow screen makes narrower becomes lower, too. */
function keepShape(picture: HTMLImageElement): void {
  const width = picture.style.width || picture.getAttribute('width') || '';
  if (/^\d+(?:px)?$/.test(width) && parseInt(width) > 300) picture.style.height = 'auto';
}

/** Where pictures may come from. */
interface Pictures {
  isAllowed(address: string): boolean;
  /** Other hosts don't learn which page shows their pictures. */
  hidesPage?: boolean;
}

function createPurifier({ isAllowed, hidesPage }: Pictures): typeof DOMPurify {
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
    take(REFERRER);
    const href = take('href');
    const script = take('onclick') || (/^javascript:/i.test(href) ? href : '');
    const [command = offeredTap(script) && script] = OPENS_PAGE.exec(script) ?? [];
    if (command) put(COMMAND, command);
    else if (!/^(?:#|javascript:|$)/i.test(href)) put(LINK, href);
    // Pages of other hosts are only looked at, and the phone itself calls or writes.
    const page = element.getAttribute('url') ?? '';
    if (leadsElsewhere(page)) {
      take('url');
      if (element.tagName === 'A' && /^[a-z][a-z\d+.-]*:/i.test(page)) put(LINK, page);
    }

    put('style', boxStyle(take('style')));
    if (element.tagName === 'IMG') keepShape(element as HTMLImageElement);
    const source = take('src');
    if (/^data:image\//i.test(source) || isAllowed(source)) put('src', source);
    if (hidesPage && namesHost(source) && leadsElsewhere(source)) put(REFERRER, 'no-referrer');
  });
  return created;
}

const namesHost = (address: string) => /^(?:https?:)?\/\//i.test(address);

/** The company's servers act on addresses with the rights of whoever sees the text. */
const isOwnPicture = (address: string) => !leadsElsewhere(address) && isOnlyShown(address);

const sources = {
  company: { isAllowed: isOwnPicture },
  anyHost: {
    isAllowed: (address: string) => (leadsElsewhere(address) ? namesHost(address) : isOwnPicture(address)),
    hidesPage: true,
  },
  site: { isAllowed: () => true },
} satisfies Record<string, Pictures>;

const purifiers: { [source in keyof typeof sources]?: typeof DOMPurify } = {};

/**
 * Markup that only formats text, shows pictures, and opens pages when it is tapped. The element that shows it has the
 * attribute `data-markup`, which keeps what is large, or has classes of the page, within that element (`theme.css`).
 * Pictures come from the company's servers, and from any other host only where the page says so.
 */
export const cleanMarkup = (markup: string, anyPictures = false) =>
  clean(anyPictures ? 'anyHost' : 'company', markup);

/** The same for the page of another site that the user has opened: its pictures come from where it says. */
export const cleanSite = (markup: string) => clean('site', markup);

function clean(source: keyof typeof sources, markup: string): string {
  return (purifiers[source] ??= createPurifier(sources[source])).sanitize(markup, {
    ALLOWED_TAGS: ['#text', ...tags],
    ALLOWED_ATTR: [COMMAND, LINK, OWN_LINK, REFERRER, ...attributes],
    ADD_URI_SAFE_ATTR: [COMMAND],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  });
}

const wordTags = 'a,abbr,b,br,em,font,i,img,ins,mark,s,small,span,strike,strong,sub,sup,u'
  .split(',')
  .map((tag) => `:not(${tag})`)
  .join('');

/** Whether cleaned markup only formats words and shows pictures among them, and so stays in their line. */
function formatsWords(element: Element): boolean {
  if (element.querySelector(`${wordTags}, [class], ${THICK}`)) return false;
  return stylesIn(element).every(
    ({ name, value }) => wordStyles.test(name) && (name !== 'font-size' || wordSize.test(value)),
  );
}

const stylesIn = (element: Element) =>
  Array.from(element.querySelectorAll('[style]')).flatMap((part) =>
    declarationsOf(part.getAttribute('style')!),
  );

const THICK = '[border]:not([border="0"])';
const sized = `[width], [height], [size], [cellpadding], [cellspacing], ${THICK}, big, h1, h2`;
const sizeStyles =
  /^(?:width|height|(?:border|font|letter|line|margin|max|min|padding|text|word)(?!.*(?:color|family|weight))\b.*)$/;

/** Whether cleaned markup is larger than its text asks for. */
const setsSizes = (element: Element): boolean =>
  element.querySelector(sized) !== null ||
  stylesIn(element).some(({ name, value }) => sizeStyles.test(name) && /[1-9]|larger/.test(value));

/** Whether markup has lines of its own, so that those of its text mean nothing. */
export const hasLines = (markup: string) => /<(?:br|p|div|li|tr|h\d)\b/i.test(markup);

/** Shows markup in an element, cleaned. */
export function showFormatted(element: HTMLElement, markup: string, anyPictures?: boolean): void {
  element.innerHTML = cleanMarkup(markup, anyPictures);
  element.dataset.markup = formatsWords(element) ? 'words' : hasLines(markup) ? 'lines' : 'box';
  element.toggleAttribute('data-sized', setsSizes(element));
  element.style.whiteSpace = hasLines(markup) ? 'normal' : 'pre-line';
  // Something may only have looked like markup. Spaces that the server has written as markup are a text, too.
  if (!element.textContent && !element.querySelector('img')) showPlain(element, markup);
}

/** Opens the address of a link outside the client's pages. */
function openLink(href: string): void {
  const isWhole = /^[a-z][a-z\d+-]*:/i.test(href);
  followLink(isWhole ? href : window.getvirurl(href));
}

/** What a tap on an element opens: the server page of its command, the one that it names, or its link. */
function linkOf(element: Element): { address: string; open: () => unknown } {
  const command = element.getAttribute(COMMAND);
  if (command) {
    const address = tryLiteral<string>(readCall(command)?.args[0]) ?? '';
    return { address, open: () => runServerScript(command) };
  }
  const page = element.getAttribute('url');
  if (page !== null) return { address: page, open: () => ui.CQVMLPage(element) };
  const link = element.getAttribute(LINK)!;
  return { address: link, open: () => openLink(link) };
}

/**
 * A tap somewhere in cleaned markup: calls what the private script offers, or opens a link. One that tells the server to do
 * something opens once the user has agreed, unless the page itself has put it there.
 */
export function tapMarkup(event: Event): void {
  const target = event.target as Element;
  const element = target.closest<HTMLElement>(`[${COMMAND}], [url], [${LINK}]`);
  if (!element) return;
  event.preventDefault();
  const offered = offeredTap(element.getAttribute(COMMAND) ?? '');
  if (offered) return void offered(element as never);
  if (isOpening()) return;
  const { address, open } = linkOf(element);
  if (element.hasAttribute(OWN_LINK)) open();
  else void openWritten(address, open);
}
