/** The short list of contracts, from which one is chosen. */
import type { Step } from '@/cards/card-rules';
import { line, ownLink, textIn, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { statusTags, withoutTag } from '@/cards/status-tags';
import { t } from '@/shell/language';

/** What is being exchanged has the colour of that, whatever else its status says. */
const status: Step = ({ card, item, page }) => {
  const exchange = t('换货中');
  const words = textIn(item).split('|').map(withoutTag).join('|');
  card.status = statusTags(words, (word) => page.testStatus(word.includes(exchange) ? exchange : word));
  return true;
};

listScript({
  cards: [
    [{ column: [1, 7] }, title],
    [{ column: 6 }, status],
    [{}, ownLink, line],
  ],
});
