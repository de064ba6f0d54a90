/** The list of stocktakings. */
import type { Step } from '@/cards/card-rules';
import { line, shownText, status, textIn, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** The text of a link, without its address. */
const button: Step = ({ card, item }) => {
  const text = shownText(textIn(item));
  return text && !item.caption ? card.buttons.push({ ...item, text }) > 0 : true;
};

listScript({
  cards: [
    [{ column: [0, 1] }, title],
    [{ column: 5 }, status],
    [{ column: 27 }, button],
    [{}, line],
  ],
});
