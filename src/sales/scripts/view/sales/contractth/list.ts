/** The list of goods that customers have returned. */
import type { Step } from '@/cards/card-rules';
import { line, ownLink, shownText, status, textIn, title, withZero } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { fillAddress } from '@/cards/row-cards';

/** A word under no caption is a button, in whatever markup it stands. */
const rowButton: Step = ({ card, item, column, cell }) => {
  const { caption } = item;
  const text = shownText(textIn(item));
  const link = column?.mobileui?.linkurl;
  if (text && !caption) card.buttons.push({ caption, text, ...(link && { url: fillAddress(link, cell) }) });
  return true;
};

listScript({
  cards: [
    [{}, withZero],
    [{ column: [0, 1] }, title],
    [{ column: 5 }, status],
    [{ column: 7 }, rowButton],
    [{}, ownLink, line],
  ],
});
