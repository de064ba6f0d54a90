/**
 * Texts that the server may have formatted. The cleaner of markup is large, and most forms have plain texts alone: there
 * it loads with the first text that needs it. Pages that show many such texts bring it along.
 */
type Cleaner = Pick<typeof import('./markup'), 'showFormatted' | 'tapMarkup'>;

let cleaner: Cleaner | undefined;

export function bringCleaner(brought: Cleaner): void {
  cleaner = brought;
}

/** People write names and sizes in angle brackets, too: "<DN50>". */
const TAG =
  /<\/[a-z]|<(?:br|hr|img|input|wbr|p|li)(?:[\s/][^<>]*)?>|<[a-z](?=[^<>]*>)[^<>]*[\s/][^\s/=<>]+\s*=/i;

/** Whether a text is markup, and not just words with angle brackets. */
export const isMarkup = (text: string): boolean => TAG.test(text);

/** A text as markup that can go on: words in angle brackets stay. */
export const toMarkup = (text: string): string => (isMarkup(text) ? text : text.replace(/</g, '&lt;'));

const looksFormatted = (text: string) => isMarkup(text) || /&(?:[a-z]+\d*|#\d+|#x[\da-f]+);/i.test(text);

/** The words of a text, without what formats them. */
export const wordsOf = (text: string): string =>
  looksFormatted(text) ? new DOMParser().parseFromString(text, 'text/html').body.textContent : text;

export function showPlain(element: HTMLElement, text: string): void {
  delete element.dataset.markup;
  element.textContent = text;
  element.style.whiteSpace = 'pre-line';
}

/** Another text may come while the cleaner loads. */
const latest = new WeakMap<HTMLElement, string>();

/** Shows a text in an element, line breaks included; as cleaned markup when the server formatted it. */
export function showText(element: HTMLElement, text: string, anyPictures?: boolean): void {
  latest.set(element, text);
  if (!looksFormatted(text)) return showPlain(element, text);
  if (cleaner) return cleaner.showFormatted(element, text, anyPictures);
  const show = (work: () => void) => latest.get(element) === text && work();
  void import('./markup').then(
    (loaded) => {
      bringCleaner(loaded);
      show(() => loaded.showFormatted(element, text, anyPictures));
    },
    // Without the cleaner, the words are shown as they are.
    () => show(() => showPlain(element, wordsOf(text))),
  );
  return undefined;
}

export const tapMarkup = (event: Event): void => cleaner?.tapMarkup(event);
