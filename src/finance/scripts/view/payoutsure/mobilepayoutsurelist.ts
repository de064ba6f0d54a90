/** The lists of payments that wait for approval, and of those that were made. */
import type { Step } from '@/cards/card-rules';
import { elementsIn, line, openedBy, shownText, textIn } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { payoutRules } from '@/finance/payout-lists';

const approval: Step = (placing) => {
  const { card, item, page } = placing;
  if (page.topbar?.topbarTitle === '实际付款列表') return true;
  const markup = textIn(item);
  const [element] = elementsIn(markup, '[onclick]');
  if (!element || shownText(markup) !== '审批') return line(placing);
  return card.buttons.push({ ...item, text: '审批', url: openedBy(element) }) > 0;
};

listScript({ cards: payoutRules(approval) });
