/** The list of inspections of work orders. */
import { anyButtons, headRules, lineRules, ownButtons } from '@/cards/caption-rules';
import { line } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [...headRules(), [{ named: 'extBtn' }, ownButtons(anyButtons)], ...lineRules, [{}, line]],
});
