/** Serial numbers to choose from: a card shows nothing else, and its row goes to the field that opened the list. */
import type { Step } from '@/cards/card-rules';
import { plainLine } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';

/** Numbers stay numbers. */
const asItCame: Step = ({ item, value }) => {
  if (typeof value === 'number') item.text = value;
};

export const serialList = () => listScript({ cards: [[{ at: 0 }, asItCame, plainLine]] });
