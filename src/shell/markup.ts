/** The one cleaner for markup from outside: texts of the server, and notes and names that people typed. */
import DOMPurify from 'dompurify';
import { readCall } from './literals';
import { isCommand, runServerScript } from './server-script';

/** A recognised command of a link or button, kept as data until it is tapped. */
const COMMAND = 'data-command';

let purifier: typeof DOMPurify | undefined;

function createPurifier(): typeof DOMPurify {
  const created = DOMPurify(window);
  created.addHook('beforeSanitizeAttributes', (element) => {
    const href = element.getAttribute?.('href') ?? '';
    const script = element.getAttribute?.('onclick') ?? /^\s*javascript:(.*)/is.exec(href)?.[1];
    const command = script?.trim().replace(/^return\s+/, '');
    if (command && isCommand(readCall(command)?.name ?? '')) element.setAttribute(COMMAND, command);
  });
  return created;
}

/** Markup without scripts, handlers, frames, forms, style sheets and script addresses. */
export function cleanMarkup(markup: string): string {
  purifier ??= createPurifier();
  return purifier.sanitize(markup, {
    USE_PROFILES: { html: true },
    ADD_ATTR: ['url'],
    FORBID_TAGS: ['style', 'form', 'iframe', 'video', 'audio'],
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

/** A tap somewhere in cleaned markup: runs a link's command, or opens the server page that an element names. */
export function tapMarkup(event: Event): void {
  const target = event.target as Element;
  const element = target.closest<HTMLElement>(`[${COMMAND}], [url]`);
  if (!element) return;
  event.preventDefault();
  const command = element.getAttribute(COMMAND);
  if (command) runServerScript(command);
  else ui.CQVMLPage(element);
}
