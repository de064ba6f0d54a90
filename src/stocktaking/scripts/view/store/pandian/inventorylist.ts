/** The list of stocktakings. */
import type { Step } from '@/cards/card-rules';
import { line, status, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** The text of a link, without its address. */
const button: Step = ({ card, item }) => {
  const { text = '', caption } = item;
  const markup = String(text).includes('</') ? String(text) : undefined;
  const label = markup ? new DOMParser().parseFromString(markup, 'text/html').body.textContent?.trim() : text;
  return label && !caption ? card.buttons.push({ ...item, text: label }) > 0 : true;
};

listScript({
  cards: [
    [{ column: [0, 1] }, title],
    [{ column: 5 }, status],
    [{ column: 27 }, button],
    [{}, line],
  ],
});
