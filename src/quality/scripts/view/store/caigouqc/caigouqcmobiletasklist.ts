/** The list of deliveries that are to be inspected. */
import type { CellOf, Step } from '@/cards/card-rules';
import {
  beforeBlank,
  captioned,
  columnText,
  line,
  textIn,
  title,
  withoutTags,
  withZero,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { statusTags } from '@/cards/status-tags';
import { fillTemplate } from '@/document/templates';
import { t } from '@/shell/language';

const STATE = 1;

/** The state stands among the lines, too. */
const taskState: Step = ({ card, page }) => {
  const state = withoutTags(textOf(card.sourceData.row[STATE]));
  card.status = statusTags(state, (word) => page.testStatus(word));
};

/** What the button is about: the places of the cells that its column knows by name. */
const known: Record<string, number | undefined> = { ID: 10, Power15: 12, canqc: 17 };

/** Its column says whether the user may inspect the goods now. */
const inspect: Step = ({ card, item: { caption }, column = {}, cell }) => {
  const knownCell: CellOf = (name) => {
    const place = known[name];
    return place === undefined ? cell(name) : (card.sourceData.row[place] ?? '');
  };
  const text = columnText(column, knownCell);
  const url = fillTemplate(column.mobileui?.linkurl ?? '', knownCell, {
    placeholders: ['{@name}', '@name'],
    url: true,
  });
  if (text) card.buttons.push({ caption, text: t(text), url });
  return true;
};

const worked: Step = ({ item, column = {}, cell }) =>
  void (item.text = columnText(column, cell) ?? item.text);

listScript({
  cards: [
    [{ at: 0 }, taskState],
    [{}, withZero],
    [{ column: 0 }, title],
    [{ column: 6 }, inspect],
    [{}, worked],
    [{ column: 3, when: ({ item }) => !textIn(item).includes('</') }, captioned('时间'), beforeBlank],
    [{}, line],
  ],
});
