/**
 * The detail list of a bill: the rows of its list view, and the cards that show them.
 *
 * The rows exist once. The page root's `lvwData` is the field record inside `bill.groups`, and `detailList`
 * holds its cards. A card carries the key of its row, so both lists may be changed, replaced and copied without
 * a value ever reaching another row.
 */
import { toRaw } from 'vue';
import type { Carried, Cell, ColumnHeader, Field, Group, ListView } from '@/shell/page-document';
import { fieldsOf } from './form-fields';
import { rowKey, rowKeys } from './row-key';
import { titleHolds } from './titles';

/** A cell as its card shows and edits it: a copy of the column's record, with the row's value. */
export interface CardField extends ColumnHeader {
  /** The title of columns in the older lists of expenses. */
  exectitle?: string;
  /** The unit that a quantity shows. */
  unitname?: string;
  /** The picture column of a product. */
  hasImg?: boolean;
  files?: Carried[];
  /** The cell offers to delete its row. */
  delete?: boolean;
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
  isShow: boolean;
  /** The arrow that opens and closes a parent row. */
  srcImg: string;
  /** What the view tells cards apart by. */
  timeStamp: string | number;
  isParentNode: boolean;
  /** Ticked in edit mode. */
  isChecked?: boolean;
  /** On stocktaking pages, the place of the row. */
  rowIndex?: number;
  hasPackCode?: boolean;
  packCode?: CardField;
  showWatchDetailUrl?: string;
  verifyMsg?: string;
}

declare global {
  interface PageRoot {
    detailList?: DetailCard[];
  }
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
  /** The list whose rows have edit pages. */
  edited: { accepts: ({ listview }) => Boolean(listview) && !listview?.id?.includes('address') },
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

/** Finds "the detail list" of a form. On forms with one list all rules agree; on others they differ. */
export function findDetailList(groups: Group[] = [], rule: keyof typeof listRules): Field | undefined {
  const { last, accepts }: ListRule = listRules[rule];
  const found = groups.flatMap((group) => (group.fields ?? []).filter((field) => accepts(field, group)));
  return last ? found[found.length - 1] : found[0];
}

/**
 * The place of the row that each card shows; a card whose row is gone has none. A card without a key stands
 * for the row at its own place, unless another card shows that one; `byPlace` is false for lists that the cards
 * weren't made from.
 */
export function placesOf(
  cards: readonly DetailCard[],
  rows: readonly Cell[][],
  byPlace = true,
): Map<DetailCard, number> {
  const keys = rowKeys(rows);
  const free = new Map(keys.map((key, place) => [key, place]));
  const places = new Map<DetailCard, number>();
  const take = (card: DetailCard, key = '') => {
    const place = key ? free.get(key) : undefined;
    if (place === undefined) return false;
    places.set(card, place);
    return free.delete(key);
  };
  const others = cards.map((card, place) => ({ card, place })).filter(({ card }) => !take(card, card.rowKey));
  const known = new Set(keys);
  for (const { card, place } of others) {
    if (card.rowKey === undefined) {
      if (byPlace) take(card, keys[place]);
    } else if (known.has(card.rowKey) && take(card, keys[place])) {
      // A copy of another card, beside the copy of its row.
      card.rowKey = keys[place]!;
    }
  }
  return places;
}

/** A row, named by its key or by its card. */
export type RowName = string | DetailCard;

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
    if (place >= 0) this.cells[place] = value;
    return place >= 0;
  }
}

function placeOf(headers: readonly ColumnHeader[], column: string): number {
  const place = headers.map(({ dbname }) => dbname).lastIndexOf(column);
  return headers[place]?.index ?? place;
}

/** Changes the detail list of a page, rows and cards together. */
export class DetailRows {
  constructor(private readonly page: PageRoot) {}

  /** The field that holds the list: the live record, also after the groups were replaced by a copy. */
  get field(): Field | undefined {
    const { bill, lvwData } = this.page;
    if (!lvwData) return undefined;
    const fields = fieldsOf(bill?.groups);
    const live =
      fields.find((field) => toRaw(field) === toRaw(lvwData)) ??
      fields.find(({ listview, dbname, id }) => listview && dbname === lvwData.dbname && id === lvwData.id);
    if (live && toRaw(live) !== toRaw(lvwData)) this.page.lvwData = live;
    return live ?? lvwData;
  }

  get list(): ListView | undefined {
    return this.field?.listview;
  }

  get rows(): Cell[][] {
    return this.list?.rows ?? [];
  }

  /** The place of a row in the list; -1 when it is gone. */
  place(row: RowName): number {
    const rows = toRaw(this.rows);
    if (typeof row === 'string') return rowKeys(rows).indexOf(row);
    return placesOf(this.cards(), rows).get(toRaw(row)) ?? -1;
  }

  /** The cells of a row, to read and set several of them; nothing when the row is gone. */
  line(row: RowName): DetailLine | undefined {
    const cells = this.rows[this.place(row)];
    return cells && new DetailLine(toRaw(this.list!.headers), cells);
  }

  /** The key of the row that the card at a position shows. */
  keyAt(position: number): string | undefined {
    const card = this.page.detailList?.[position];
    const row = card && this.rows[this.place(card)];
    return row && rowKey(row);
  }

  /** The position of the card that shows a row; -1 when there is none. */
  position(row: RowName): number {
    const cards = this.cards();
    const places = placesOf(cards, toRaw(this.rows));
    const place = this.place(row);
    return place < 0 ? -1 : cards.findIndex((card) => places.get(card) === place);
  }

  /** Sets a cell, its column given by name or by its place in the row; whether there is such a cell. */
  set(row: RowName, column: string | number, value: Cell): boolean {
    const place = this.place(row);
    const at = typeof column === 'number' ? column : this.column(column);
    if (place < 0 || at < 0) return false;
    this.rows[place]![at] = value;
    return true;
  }

  /** Values that were typed on cards go into their rows, as they do whenever the list is posted. */
  writeCards(): void {
    if (this.list) Bill.GetLvwData(this.list);
  }

  /** Adds rows at the end and gives their keys, for the cards that will show them. */
  append(rows: readonly Cell[][]): string[] {
    const { list } = this;
    if (!list) return [];
    // The copies carry no key, so that a copied row isn't taken for its original.
    const added = rows.map((row) => Array.from(row));
    (list.rows ??= []).push(...added);
    return added.map(rowKey);
  }

  /** Puts other rows in the place of all; cards whose row isn't among them leave. */
  replaceAll(rows: Cell[][]): void {
    const { list } = this;
    if (!list) return;
    list.rows = rows;
    const cards = this.cards();
    const places = placesOf(cards, toRaw(rows));
    this.page.detailList = cards.filter((card) => places.has(card));
  }

  /** Removes rows and the cards that show them. */
  remove(gone: readonly RowName[]): void {
    const { list } = this;
    if (!list) return;
    const rows = toRaw(this.rows);
    const cards = this.cards();
    const places = placesOf(cards, rows);
    const names = new Set<RowName>(gone.map((name) => toRaw(name)));
    const removed = new Set<number | undefined>();
    rowKeys(rows).forEach((key, place) => names.has(key) && removed.add(place));
    places.forEach((place, card) => names.has(card) && removed.add(place));

    list.rows = rows.filter((_, place) => !removed.has(place));
    const leaves = (card: DetailCard) => names.has(card) || removed.has(places.get(card));
    const left = cards.filter((card) => !leaves(card));
    const leaving = cards.flatMap((card, place) => (leaves(card) ? [place] : []));
    for (const card of left) {
      if (card.index) card.index -= leaving.filter((place) => place < card.index).length;
    }
    this.page.detailList = left;
  }

  /**
   * Counts the labels of later blocks down after the block at `removed` has left: "明细3" becomes "明细2". The
   * labels stand in a column of the rows and in the cards.
   */
  renumber(column: string, removed: number): void {
    const word = window.loadInternationalWord('明细');
    const at = this.column(column);
    const places = placesOf(this.cards(), toRaw(this.rows));
    function relabel<Label>(label: Label, place: number): Label | string {
      if (typeof label !== 'string' || place < removed) return label;
      return label.replace(`${word}${place + 2}`, `${word}${place + 1}`);
    }
    if (at >= 0) this.rows.forEach((row, place) => (row[at] = relabel(row[at], place)));
    for (const card of this.page.detailList ?? []) {
      const place = places.get(toRaw(card)) ?? -1;
      for (const cell of card.details.filter(({ dbname }) => dbname === column)) {
        cell.value = relabel(cell.value, place);
        cell.text = relabel(cell.text, place);
      }
    }
  }

  /** The cards, free of the view's tracking, in a list of its own. */
  private cards(): DetailCard[] {
    return toRaw(this.page.detailList ?? []).map((card) => toRaw(card));
  }

  private column(name: string): number {
    return placeOf(this.list?.headers ?? [], name);
  }
}
