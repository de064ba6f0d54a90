/** The list of surveys of building sites. */
import type { Step } from '@/cards/card-rules';
import {
  elementsIn,
  line,
  openedBy,
  ownLink,
  shownText,
  status,
  textIn,
  title,
  withUnit,
} from '@/cards/card-steps';
import { listScript } from '@/cards/list-script';
import { namedButtons } from '@/engineering/project-lists';

const link: Step = ({ item }) => {
  const markup = textIn(item);
  // Text without a closing tag is no markup: it stays as it is and goes on to the title step.
  if (!markup.includes('</')) return;
  item.text = shownText(markup);
  // The address comes from the first element with an onclick. It is sought in the saved markup, as
  // item.text has been replaced by now.
  item.url = openedBy(elementsIn(markup, '[onclick]')[0]);
  item.isFromText = true;
};

/**
 * The list of buttons is replaced, not added to. True settles the column even when there are no
 * buttons, so its raw text never becomes a line.
 */
const actions: Step = ({ card, item }) => {
  card.buttons = namedButtons(item);
  return true;
};

/**
 * True ends the rule before line, which leaves an empty Approver off the card. Other empty columns
 * still get a line from the last rule.
 */
const isEmpty: Step = ({ item }) => !item.text;

listScript({
  cards: [
    [{ column: ['Title', 'CateName'] }, link, title],
    [{ column: 'Status' }, status],
    [{ column: 'mobileCol' }, actions],
    [{ column: 'Approver' }, isEmpty, line],
    [{}, ownLink, withUnit, line],
  ],
});
