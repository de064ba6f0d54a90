/** The list of quotations. */
import type { Step } from '@/cards/card-rules';
import { elementsIn, line, openedBy, ownLink, shownText, status, textIn, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { t } from '@/shell/language';

/** A link with which the user approves the quotation stands there as a button. */
const approval: Step = ({ card, item }) => {
  const markup = textIn(item);
  if (!markup) return true;
  const text = shownText(markup);
  const url = text === t('审批') && openedBy(elementsIn(markup, '[onclick]')[0]);
  return url ? card.buttons.push({ caption: item.caption, text, url }) > 0 : false;
};

listScript({
  cards: [
    [{ column: [0, 1] }, title],
    [{ column: 5 }, status],
    [{ column: 7 }, approval, line],
    [{}, ownLink, line],
  ],
});
