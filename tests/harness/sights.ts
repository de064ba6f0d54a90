/** A text, a picture or a field in a page, in its colour on the colour of its ground. */
export interface Sight {
  text: string;
  left: number;
  right: number;
  top: number;
  colours: string;
  /** Whether it lies on the screen, and not above or below. */
  isInView: boolean;
}

/** All that a frame's page shows, here or when it is scrolled. Runs in browsers, and so stands alone. */
export function seeAll(frame: string): Sight[] {
  const page = document.querySelector<HTMLIFrameElement>(frame)!.contentDocument!;
  const sights: Sight[] = [];
  const styleOf = (element: Element) => page.defaultView!.getComputedStyle(element);

  function note(text: string, element: Element, place: Element | Range): void {
    const { left, right, top, bottom } = place.getBoundingClientRect();
    if (!text || left === right) return;
    let ground = element;
    while (styleOf(ground).backgroundColor === 'rgba(0, 0, 0, 0)' && ground.parentElement) {
      ground = ground.parentElement;
    }
    const colours = `${styleOf(element).color} on ${styleOf(ground).backgroundColor}`;
    const isInView = bottom > 0 && top < page.documentElement.clientHeight;
    sights.push({ text, left, right, top, colours, isInView });
  }

  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { currentNode } = texts;
    // What goes with the time differs: the browsers come to it one after the other.
    if (currentNode.parentElement!.getAttribute('aria-live') === 'off') continue;
    const range = page.createRange();
    range.selectNodeContents(currentNode);
    note(currentNode.textContent!.trim(), currentNode.parentElement!, range);
  }
  for (const element of Array.from(page.querySelectorAll('img, svg, input, textarea'))) {
    note(element.tagName.toLowerCase(), element, element);
  }
  return sights;
}

/** Whether two sights stand in the same place. Old browsers round the height of each line: down a page it adds up. */
function isSamePlace(one: Sight, other: Sight): boolean {
  const left = one.left - other.left;
  const right = one.right - other.right;
  // A text may be broken into other lines.
  const aside = Math.min(Math.abs(left), Math.abs(right), Math.abs(left + right) / 2);
  return aside < 2 && Math.abs(one.top - other.top) < 16;
}

const describe = ({ left, top, colours }: Sight) =>
  `at ${Math.round(left)}, ${Math.round(top)} in ${colours}`;

/** The first sight on the screen that is missing elsewhere, or has another place or other colours there. */
export function firstDifference(expected: Sight[], found: Sight[]): string | undefined {
  for (const sight of expected.filter(({ isInView }) => isInView)) {
    const same = found.filter(({ text }) => text === sight.text);
    if (same.some((other) => other.colours === sight.colours && isSamePlace(sight, other))) continue;
    return `“${sight.text}” belongs ${describe(sight)}, but is ${same.map(describe).join(', or ') || 'missing'}`;
  }
  return undefined;
}
