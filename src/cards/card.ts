/** The cards of a list, each of which shows one row of a report. */
import type { Field, ListView, SourceTable, StoredFile } from '@/shell/page-document';

/** Private scripts make cards, too, and leave out what is empty. */
export interface ListCard {
  /** Pictures; the first one is shown. */
  avatar: CardItem[];
  headers: CardItem[];
  status: StatusTag[];
  rightStatus?: StatusTag[];
  fields: CardItem[];
  buttons: CardItem[];
  company?: CardItem;
  /** A quantity that is entered on the card, with the name of its unit. */
  infos?: (Field & { unitname?: string })[];
  table?: CardItem;
  sourceData: CardSource;
  checked?: boolean;

  /** A card among parents and children. A parent carries its own identifier, a child that of its parent. */
  isLevel?: boolean;
  parentId?: string | number;
  childs?: ListCard[];
  levelText?: string;

  /** "1" marks an urgent order. */
  showOrderUrgentLabel?: string;
  /** The processes of a work assignment. */
  gongxuList?: { WPName: string; Wgl: number | string; isYq?: number | string }[];
  /** New for each card that is built. */
  timeStamp?: number;
  /** Tells the receiver of a picker's answer what it is. */
  cbModel?: string;
}

/** A card that shows its items by the names of their columns. */
export interface NamedCard extends ListCard {
  dic: Record<string, CardItem>;
}

/** The cards of a list. Those of a long one may be made when they come near the screen. */
export interface CardSupply {
  readonly length: number;
  slice(start: number, end: number): ListCard[];
}

/** The row behind a card. */
export interface CardSource {
  /** The columns: those of a source table are known by their `id`, those of a list view by their `dbname`. */
  cols: readonly { id?: unknown; dbname?: unknown; dbtype?: unknown }[];
  row: readonly unknown[];
  layout?: TableLayout;
  /** The server page of the row. */
  url?: string;
  /** Whether the user may open it, in any of the forms in which servers write it. */
  hasPower?: unknown;
}

/** A text, picture, link or button of a card. */
export interface CardItem {
  caption?: string;
  /** What is shown; a choice of units or prices holds one text for each unit. */
  text?: string | number | Record<string, string | number>;
  dbname?: string;
  /** "html", "link", "listview", "productPrice", "textColor", "unitCanChange", "noCaption"; of buttons "message", "panel". */
  type?: string;
  /** "progressbar" for a fraction in `text`, "progress" for a percentage in `progress`. */
  uitype?: string;
  /** What a tap posts to; "callback" for a button that is posted with its row. */
  url?: string;
  /** The address stood in a text, where anybody may have written it. */
  isFromText?: boolean;

  value?: string | number;
  /** Stands before the text, which stays a number. */
  fronttext?: string;
  unit?: string;
  textColor?: string;
  singleLine?: boolean;
  /** Files to open, in place of the text. */
  files?: StoredFile[];
  /** The text lists many things: the first ones are shown, and a tap shows all. */
  isLong?: boolean;
  /** The text holds no markup: what looks like it is shown as it stands. */
  isWritten?: boolean;
  /** The pictures in the text may also come from other hosts. */
  anyPictures?: boolean;
  /** Stands under the numbers of the other cards. */
  isNumber?: boolean;
  progress?: string | number;
  progressText?: string | number;
  progressName?: string;
  progressValue?: string | number;
  /** A unit that the user may change: the stock in that unit, and the product. */
  kcNum?: string | number;
  canChange?: unknown;
  ord?: string | number;

  /** The links of an invoice folder. */
  editurl?: string;
  deleteurl?: string;

  /** Asked before a button of the type "message" is posted, and the values that go with it then. */
  remark?: string;
  params?: object;
  /** A button that is posted with its row: the message id, the label, and the cell that names the row. */
  callback?: string;
  commitText?: string;
  itemId?: unknown;
  itemIdIndex?: number;
  /** A button that calls an action of the page's script: the call, and what it is given. */
  formathtml?: string;
  rowIndex?: number;
  /** The table that the item shows, or the list view that belongs to a button. */
  data?: CardTable | ListView;
}

export interface StatusTag {
  text: string;
  className: string;
}

/** A small table inside a card: its captions, and the texts of its rows. */
export interface CardTable {
  table: RowTable;
  cap: string[];
  field: string[];
  type: string[];
  rows: string[][];
}

/** The rows of a list in the older server interface. */
export interface RowTable extends SourceTable {
  layout?: TableLayout;
  headers?: LayoutField[];
}

/** How they are laid out on cards. In its texts "{@name}" stands for the cell of a column. */
export interface TableLayout {
  /** The server page of a row. */
  url?: string;
  /** Nothing but a column's name: the right to open a row. */
  action?: string;
  fields?: LayoutField[];
}

export interface LayoutField {
  text?: string;
  caption?: string;
  type?: string;
  uitype?: string;
  url?: string;
  /** Names the column that says whether the link applies. */
  action?: string;
  /** What the user is asked before the address is posted to. */
  remark?: string;
  visible?: boolean;
}

/** A card for a row, with nothing on it yet. */
export const blankCard = (sourceData: CardSource): ListCard => ({
  avatar: [],
  headers: [],
  status: [],
  fields: [],
  buttons: [],
  sourceData,
});

/** The cell of a card's row in a column, which is named by its `id` or its `dbname`. */
export function cardCell({ sourceData: { cols, row } }: ListCard, column: string): unknown {
  return row[cols.findIndex(({ id, dbname }) => id === column || dbname === column)];
}

type Column = { dbname?: unknown };

/** A row as a record from the names of its columns to its cells. */
export function rowRecord(columns: readonly Column[], row: readonly unknown[]): Record<string, unknown> {
  const record: Record<string, unknown> = {};
  columns.forEach(({ dbname }, place) => (record[String(dbname)] = row[place]));
  return record;
}

/** All cards of a list, those inside other cards too. */
export const allCards = (cards: readonly ListCard[]): ListCard[] =>
  cards.flatMap((card) => [card, ...allCards(card.childs ?? [])]);
