/** The cards of lists around customers' payments: what was paid with, and what was paid ahead. */
import type { CardRule, Step } from '@/cards/card-rules';
import { markupLink, plainLine, textIn, title, withoutMarkup, withZero } from '@/cards/card-steps';

/** Of markup only the text is shown, and what it opens. */
const heading: Step = (placing) => {
  if (textIn(placing.item).includes('</')) {
    markupLink(placing);
    withoutMarkup(placing);
  }
  return title(placing);
};

/** Titles have one of these words in their caption, or none at all. */
export const paymentCards = (titles: string[], ...others: CardRule[]): CardRule[] => [
  [{}, withZero],
  [{ when: ({ item }) => !item.caption }, heading],
  [{ caption: ['Subject', ...titles] }, heading],
  ...others,
  [{}, plainLine],
];
