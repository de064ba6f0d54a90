/** The machines to choose from. */
import { headRules, inputButtons, lineRules, linkButtons, ownButtons } from '@/cards/caption-rules';
import { line } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

listScript({
  cards: [
    ...headRules(),
    [{ named: '按钮列', at: 7 }, inputButtons],
    [{ named: 'extBtn' }, ownButtons(linkButtons)],
    ...lineRules,
    [{}, line],
  ],
});
