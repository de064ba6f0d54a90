/** The list of planned payments. */
import type { Step } from '@/cards/card-rules';
import { shownText, textIn } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { payoutRules } from '@/finance/payout-lists';

const button: Step = ({ card, item }) => {
  const text = shownText(textIn(item));
  return text && !item.caption ? card.buttons.push({ ...item, text }) > 0 : true;
};

listScript({ cards: payoutRules(button) });
