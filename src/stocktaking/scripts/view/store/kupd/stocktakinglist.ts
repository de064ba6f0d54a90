/** The list of counts. */
import type { CardItem } from '@/cards/card';
import type { Step } from '@/cards/card-rules';
import { hidden, line, status } from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { parseJson } from '@/shell/json';

const PERSON = 2;

/** Whoever counts stands behind the title. */
const titleAndPerson: Step = ({ card, item }) =>
  card.headers.push(item, { text: textOf(card.sourceData.row[PERSON]) }) > 0;

const buttons: Step = ({ card, item: { caption, text } }) => {
  const list = parseJson<CardItem[]>(text);
  if (Array.isArray(list)) card.buttons.push(...list.map(({ text, url }) => ({ caption, text, url })));
  return true;
};

listScript({
  cards: [
    [{ column: [0, 1] }, titleAndPerson],
    [{ column: 4 }, status],
    [{ column: 10 }, buttons],
    [{ caption: '审批状态', when: ({ item }) => !item.text }, hidden],
    [{}, line],
  ],
});
