/** The list of requisitions of material. */
import { approver, headRules, inputButtons, lineRules, ownButtons } from '@/cards/caption-rules';
import type { Step } from '@/cards/card-rules';
import { elementsIn, hidden, line, openedBy, withoutTags, withPlaces } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';

/** Whoever is to approve it has a button for that; all others read who it is. */
const approval: Step = (placing) => {
  const markup = textOf(placing.cell('extBtn'));
  if (!markup.includes('MobileApproval.ashx')) return approver(placing);
  const url = openedBy(elementsIn(markup, '[onclick]')[0]);
  // The page for approvals lies beside the folder that the list is in.
  const address = url && window.getvirurl(url)?.replace('/SYSN/view', '').replace('%27', '');
  return placing.card.buttons.push({ text: withoutTags(markup), type: 'html', url: address }) > 0;
};

listScript({
  cards: [
    ...headRules(),
    [{ named: '按钮列', at: 7 }, inputButtons],
    [{ named: 'extBtn' }, ownButtons(hidden, approval)],
    ...lineRules,
    [{ named: '领料数量' }, withPlaces(Number)],
    [{}, line],
  ],
});
