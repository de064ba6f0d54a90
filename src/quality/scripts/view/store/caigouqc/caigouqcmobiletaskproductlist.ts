/** The products of a delivery that is to be inspected. */
import type { Placing, Step } from '@/cards/card-rules';
import { followedBy, hidden, line, linkButton, title } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** The button's own label in this row; a number, or nothing in it, says that there is no button. */
const labelOf = ({ card }: Placing) => card.sourceData.row[7];
const hasNoButton = (placing: Placing) => labelOf(placing) === '' || typeof labelOf(placing) === 'number';

const labelled: Step = (placing) => {
  const label = labelOf(placing);
  if (typeof label === 'string') placing.item.text = label;
};

listScript({
  cards: [
    [{ column: 0 }, title],
    [{ column: 4 }, followedBy('ProductUnit', 9), line],
    [{ column: 6, when: hasNoButton }, hidden],
    [{ column: 6 }, labelled, linkButton],
    [{}, line],
  ],
});
