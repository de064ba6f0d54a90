/** The list of counts. */
import type { Step } from '@/cards/card-rules';
import { hidden, line, plainButtons, status } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';

const PERSON = 2;

/** Whoever counts stands behind the title. */
const titleAndPerson: Step = ({ card, item }) =>
  card.headers.push(item, { text: textOf(card.sourceData.row[PERSON]) }) > 0;

listScript({
  cards: [
    [{ column: [0, 1] }, titleAndPerson],
    [{ column: 4 }, status],
    [{ column: 10 }, plainButtons],
    [{ caption: '审批状态', when: ({ item }) => !item.text }, hidden],
    [{}, line],
  ],
});
