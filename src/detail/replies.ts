/** What was talked about with a customer, as cards: when, what, how, and what colleagues say of it. */
import type { CardItem, CardTable, ListCard, RowTable } from '@/cards/card';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import {
  button,
  captioned,
  captionedAtLeast,
  filledLine,
  hidden,
  line,
  linkByAction,
  picture,
  title,
} from '@/cards/card-steps';
import { rowCards } from '@/cards/row-cards';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { type BillPage, quantity } from './product-cards';

export interface Comment {
  name: string;
  date: string;
  intro: string;
}

export interface ReplyCard extends ListCard {
  /** The quantity. Pages to read don't show it. */
  nums?: CardItem;
  replys: Comment[];
}

export const comments: Step = ({ card, item }) => {
  const document = parseJson<{ source?: { table?: CardTable['table'] } }>(item.text);
  const rows = (document?.source?.table?.rows ?? []) as unknown[][];
  (card as ReplyCard).replys = rows.map(([intro, name, date]) => ({
    name: String(name ?? '').replace(t('点评'), ''),
    date: String(date ?? ''),
    intro: String(intro ?? ''),
  }));
  return true;
};

const tableRules: CardRule[] = [
  [{}, linkByAction],
  [{ at: 2 }, captionedAtLeast('洽谈内容')],
  [{ at: 5 }, comments],
  [{ caption: '头像' }, picture],
  [{ when: ({ item }) => item.url && item.text && !item.caption }, button],
  [{ when: ({ item, card }) => !item.caption && item.text && card.headers.length < 2 }, title],
  [{ caption: '数量' }, quantity],
  [{}, filledLine],
];

/** Replies of the current interface have a form of their own. */
const asReply: Step = ({ page, item }) => {
  if (page.qvml?.header.version === 'net') item.type = 'netintro';
};

/** The cell is a button, with its address. */
const buttonInMarkup: Step = ({ card, item }) => {
  const { body } = new DOMParser().parseFromString(String(item.text ?? ''), 'text/html');
  const url = body.firstElementChild?.getAttribute('url') ?? undefined;
  return item.text ? card.buttons.push({ text: body.textContent ?? '', url }) > 0 : true;
};

/** The cell is what a button says; its address stands in the details of the column. */
const describedButton: Step = ({ card, item, column }: Placing) => {
  const details = column?.typejson?.replace('@cells[id]', String(card.sourceData.row[0] ?? ''));
  return card.buttons.push({ text: item.text, url: parseJson<{ url?: string }>(details)?.url }) > 0;
};

const listRules: CardRule[] = [
  [{ at: [0, 1] }, title],
  [{ at: 2 }, captioned('洽谈内容'), asReply, line],
  [{ at: 3 }, captioned('跟进方式'), line],
  [{ at: 5 }, captioned('点评'), line],
  [{ column: 'dpBtn' }, buttonInMarkup],
  [{ at: 4 }, describedButton],
  [{}, hidden],
];

export function replyCards(page: BillPage, { source, listview }: Field = {}): ReplyCard[] {
  const isTable = source?.type === 'table';
  const list = isTable
    ? (source.table as RowTable | undefined)
    : page.pageType === 'listview'
      ? listview
      : undefined;
  if (!list?.rows) return [];
  const cards = rowCards(list, list.rows, isTable ? tableRules : listRules, page);
  return cards.map((card) => ({ replys: [], ...card }));
}
