/** The list of production plans that are still prepared. */
import { bareText } from '@/cards/caption-rules';
import type { Step } from '@/cards/card-rules';
import {
  elementsIn,
  markupLink,
  openedBy,
  plainLine,
  status,
  textIn,
  title,
  withZero,
} from '@/cards/card-steps';
import { cardsByColumns, firstColumns } from '@/cards/column-cards';
import { listScript } from '@/cards/list-script';

/** What can be done with the plan. Whoever may only look at it finds that beside its name. */
const action: Step = (placing) => {
  const { card, item } = placing;
  const url = openedBy(elementsIn(textIn(item), '[onclick]')[0]);
  bareText(placing);
  if (!url || !item.text) return true;
  const list = url.includes('MobileManuPlanPreDetail.ashx') ? card.headers : card.buttons;
  return list.push({ text: item.text, url }) > 0;
};

listScript({
  cards: cardsByColumns(
    [
      [{}, withZero],
      [{ at: 0 }, markupLink, bareText, title],
      [{ at: 5 }, status],
      [{ at: 6 }, action],
      [{}, plainLine],
    ],
    firstColumns,
  ),
});
