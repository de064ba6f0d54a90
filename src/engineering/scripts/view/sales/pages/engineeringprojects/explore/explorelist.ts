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
import { parseJson } from '@/shell/json';

const link: Step = ({ item }) => {
  const markup = textIn(item);
  if (!markup.includes('</')) return;
  item.text = shownText(markup);
  item.url = openedBy(elementsIn(markup, '[onclick]')[0]);
};

interface Action {
  Name?: string;
  Url?: string;
}

const actions: Step = ({ card, item }) => {
  const held = parseJson<(Action | null)[]>(item.text);
  if (Array.isArray(held)) card.buttons = held.map((action) => ({ text: action?.Name, url: action?.Url }));
  return true;
};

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
