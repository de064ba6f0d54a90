/** The lists of payments that wait for approval, and of those that were made. */
import type { Step } from '@/cards/card-rules';
import { elementsIn, line, openedBy, shownText, textIn } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { payoutRules } from '@/finance/payout-lists';
import { isWord } from '@/shell/language';

const approval: Step = (placing) => {
  const { card, item, page } = placing;
  if (isWord(page.topbar?.topbarTitle, '实际付款列表')) return true;
  const markup = textIn(item);
  const text = shownText(markup);
  const [element] = elementsIn(markup, '[onclick]');
  if (!element || !isWord(text, '审批')) return line(placing);
  return card.buttons.push({ ...item, text, url: openedBy(element) }) > 0;
};

listScript({ cards: payoutRules(approval) });
