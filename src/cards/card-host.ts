import type { Component } from 'vue';
import type { Paging, StoredFile } from '@/shell/page-document';
import { openWritten } from '@/shell/written-links';
import type { CardItem, ListCard } from './card';

/** A page that shows cards: what it does with a tap, and how it wants them. */
export interface CardHost extends PageRoot {
  list: ListCard[];
  /** How many pages of them the server has. */
  page?: Paging;
  /** The class of a status word. */
  testStatus(status: string): string;
  /** A card has been tapped, perhaps on one of its lines. */
  liClick(card: ListCard, line?: CardItem): unknown;
  /** A button or a link on a card has been tapped. */
  toOtherPage(item: CardItem): unknown;

  /** What draws a card, where the cards of reports don't do. It gets the page, the card and its place in the list. */
  cardView?: Component;
  /** Stands for pictures that are missing; without it, that of a product does. */
  noPicture?: string;
  /** The buttons of cards are left out. */
  hidesButtons?: boolean;
  /** The tabs, and the one that is open. */
  groups?: readonly { url?: string }[];
  groupIndex?: number;
  /** Not empty where cards are there to choose from: texts with an address are no links then. */
  model?: string;
  /** Not even formatted ones are links then, which stay so on other pages. */
  plainWhileChoosing?: boolean;
  /** Cards have a box for a tick. */
  canTick?: boolean;
  checkClick?(card: ListCard): void;
  /** The unit of a product has been tapped: the card's place, the item's, and all items beside it. */
  openUnitList?(item: CardItem, li: number, fi: number, items: CardItem[]): void;
  /** All parts of a text that is cut to one line. */
  showMoreUDI?(text: string): void;
  /** A file on a card has been tapped. */
  showFileFunNative?(file: StoredFile): void;
  /** Cards that are folders of invoices. */
  editItem?(item: CardItem): unknown;
  deleteItem?(item: CardItem, position: number): void;

  /** Style classes of the tables inside cards and of captions. */
  tableClass?: string;
  classEn?: string;
  /** The size of process chips, and the margin of their names in px. */
  scale?: number;
  processMargin?: number;
}

/** A tap on what a card links to. A link inside its words has taken its own. */
export function tapLink(page: CardHost, item: CardItem, tap: Event): void {
  tap.stopPropagation();
  if (tap.defaultPrevented) return;
  const open = () => page.toOtherPage(item);
  void (item.isFromText ? openWritten(item.url ?? '', open) : open());
}
