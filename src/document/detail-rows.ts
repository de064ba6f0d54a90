/**
 * The rows of detail lists and the cards that show them: which card shows which row, and which of a form's lists is
 * "the detail list".
 */
import type { Cell, ColumnHeader, Field, Group } from '@/shell/page-document';
import { withChoice } from './cells';
import { rowKeys, setRowKey } from './row-key';
import { titleHolds } from './titles';

/** A cell as its card shows and edits it: a copy of the column's record, with the row's value. */
export interface CardField extends ColumnHeader {
  /** The title of columns in the older lists of expenses. */
  exectitle?: string;
  /** The unit that a quantity shows. */
  unitname?: string;
  /** The picture column of a product. */
  hasImg?: boolean;
  /** The cell offers to delete its row. */
  delete?: boolean;
  /** What the card showed when its row got a newer value: as long as it shows that, the row stays. */
  outdated?: Field['value'];
}

/** One row, shown as a card. */
export interface DetailCard {
  /** The key of the row that the card shows. Cards that older scripts make have none and go by their place. */
  rowKey?: string;
  infos: {
    /** The title. */
    pName: CardField;
    pInfos: CardField[];
    /** The quantity. */
    pNum: CardField;
    pImg?: CardField;
  };
  /** What is edited on the card. */
  details: CardField[];
  /** Names the group of rows that were added together: the number of cards before them. */
  index: number;
  /** The position in its list, where the page shows only a part of that. */
  rowIndex?: number;
  isShow: boolean;
  /** The arrow that opens and closes a parent row. */
  srcImg: string;
  /** What the view tells cards apart by. */
  timeStamp: string | number;
  isParentNode: boolean;
  /** Ticked in edit mode. */
  isChecked?: boolean;
  hasPackCode?: boolean;
  packCode?: CardField;
  showWatchDetailUrl?: string;
  /** What the server says about the row. */
  verifyMsg?: string;

  // Shares of expenses stand in classes, each with its total.

  classTitls?: Field['value'];
  isFirstInGroup?: boolean;
  isLastInGroup?: boolean;
  /** The positions of the first and the last share of the class. */
  startIndex?: number;
  endIndex?: number;
  /** The total as a number has it, and with commas. */
  totalAmount?: string;
  dotTotalAmount?: string;
}

interface ListRule {
  /** The last list that fits, not the first. */
  last?: boolean;
  accepts(field: Field, group: Group): boolean;
}

const isListView = (field: Field) => field.uitype === 'listview';
const isDetails = (title: string | undefined) => titleHolds(title, '明细');

/** Lists that are shown as cards whatever their group is called. */
const shownLists = [
  'ProcessInfoListView',
  'nextnodeList',
  'paybacklist',
  'Bankin2',
  'bankout2',
  'ghlistlvw',
  'payBackSureList',
];

const listRules = {
  /** The list that the page shows as cards. */
  shown: {
    accepts(field, group) {
      if (isListView(field)) return isDetails(group.title) || shownLists.includes(field.dbname ?? '');
      if (field.type !== 'listview') return false;
      if (field.uitype === 'bill.listinfo.hidden.paybxlist') return isDetails(group.caption);
      return field.uitype === 'bill.list.hidden.payjk' && titleHolds(group.caption, '抵扣详情');
    },
  },
  /** The list that is kept in step with the page document. */
  synced: {
    last: true,
    accepts(field, group) {
      if (!isListView(field)) return field.type === 'listview' && isDetails(group.caption);
      const names = ['ProcessInfoListView', 'nextnodeList', 'payBackSureList'];
      return isDetails(group.title) || names.includes(group.dbname ?? '');
    },
  },
  /** Any list but one of addresses. */
  any: { accepts: ({ listview }) => Boolean(listview) && !listview?.id?.includes('address') },
  /** The list that the server deletes rows of. */
  deleted: {
    last: true,
    accepts: ({ listview }, group) => Boolean(listview?.rows?.length) && isDetails(group.title),
  },
  /** The list whose cells link to other documents and that the totals are taken from. */
  linked: {
    last: true,
    accepts: (field) => isListView(field) && !field.dbname?.includes('addresslist'),
  },
} satisfies Record<string, ListRule>;

/** All lists of a form that a rule accepts. */
export const findDetailLists = (groups: Group[] = [], rule: keyof typeof listRules): Field[] =>
  groups.flatMap((group) => (group.fields ?? []).filter((field) => listRules[rule].accepts(field, group)));

/** Finds "the detail list" of a form. On forms with one list all rules agree; on others they differ. */
export function findDetailList(groups: Group[] | undefined, rule: keyof typeof listRules): Field | undefined {
  const found = findDetailLists(groups, rule);
  const { last }: ListRule = listRules[rule];
  return last ? found[found.length - 1] : found[0];
}

/**
 * The place of the row that each card shows; a card whose row is gone has none. Scripts copy rows in ways that lose
 * their keys, and make cards without one: a card that no key joins with a row stands for the row at its own place,
 * unless another card shows that one. From then on they share a key.
 */
export function placesOf<Card extends Pick<DetailCard, 'rowKey'>>(
  cards: readonly Card[],
  rows: readonly Cell[][],
): Map<Card, number> {
  const places = new Map<Card, number>();
  if (!cards.length) return places;
  const keys = rowKeys(rows);
  // Most often rows and cards are in step.
  const moved: [number, Card][] = [];
  cards.forEach((card, place) => {
    if (card.rowKey && card.rowKey === keys[place]) places.set(card, place);
    else moved.push([place, card]);
  });
  if (!moved.length) return places;

  const taken = new Set(places.values());
  const free = new Map(keys.flatMap((key, place) => (key && !taken.has(place) ? [[key, place]] : [])));
  const take = (card: Card, key = '') => {
    const place = free.get(key);
    if (place === undefined) return false;
    places.set(card, place);
    return free.delete(key);
  };
  const known = new Set(keys);
  // Gaps between the rows have no cards.
  const present = keys.filter(Boolean);
  for (const [place, card] of moved.filter(([, card]) => !take(card, card.rowKey))) {
    if (!take(card, present[place])) continue;
    // The card's key may have been noted elsewhere; but another row may have it.
    if (card.rowKey && !known.has(card.rowKey)) setRowKey(rows[places.get(card)!]!, card.rowKey);
    else card.rowKey = present[place]!;
    known.add(card.rowKey);
  }
  return places;
}

/** One row; its cells have the names of their columns. Of columns with the same name the last one counts. */
export class DetailLine {
  constructor(
    private readonly headers: readonly ColumnHeader[],
    private readonly cells: Cell[],
  ) {}

  /** Nothing at all for a column that the list lacks. */
  get(column: string): Cell {
    const place = placeOf(this.headers, column);
    return place < 0 ? undefined : (this.cells[place] ?? null);
  }

  /** Whether the list has the column. */
  set(column: string, value: Cell): boolean {
    const place = placeOf(this.headers, column);
    if (place >= 0) this.cells[place] = withChoice(this.cells[place], value);
    return place >= 0;
  }
}

export function placeOf(headers: readonly ColumnHeader[], column: string): number {
  const place = headers.map(({ dbname }) => dbname).lastIndexOf(column);
  return headers[place]?.index ?? place;
}
