/**
 * How the rows of a list become cards, told as a table: which items, and what is done with them. The rules are
 * tried from the top. A step either changes the item, which then goes on, or puts it in its place on the card.
 */
import { t } from '@/shell/language';
import type { ColumnHeader } from '@/shell/page-document';
import type { CardItem, LayoutField, ListCard } from './card';
import type { CardHost } from './card-host';

/** Gives the cell of a column: null for an empty one, nothing when the list has no such column. */
export type CellOf = (column: string) => unknown;

/** An item on the way to its place. */
export interface Placing {
  page: CardHost;
  card: ListCard;
  item: CardItem;
  /** Its place among the items of the row, from 0. */
  at: number;
  /** The cells of the row. */
  cell: CellOf;
  /** The column that it shows; empty for an item that shows several. */
  name: string;
  /** In a list view, the column's header, its place in the row, and the cell. */
  column?: ColumnHeader;
  index?: number;
  value?: unknown;
  /** In a source table, what the layout says of it. */
  field?: LayoutField;
}

type OneOrMore<T> = T | readonly T[];

/** The items that a rule is for: those for which all of this holds. Of several values, any may hold. */
export interface Which {
  /** The column: its name, or its place in the rows of a list view. */
  column?: OneOrMore<string | number>;
  /** The place among the items of a card, from 0. */
  at?: OneOrMore<number>;
  /** A word of the caption, in Chinese. */
  caption?: OneOrMore<string>;
  /** The whole caption, in Chinese. */
  named?: OneOrMore<string>;
  /** A part of the template in the layout of a source table. */
  template?: OneOrMore<string>;
  /** The kind of control that the layout names. */
  control?: OneOrMore<string>;
  /** The title of the page, in Chinese. */
  title?: OneOrMore<string>;
  /** A part of the address of the server page. */
  url?: OneOrMore<string>;
  /** The open tab, from 0. */
  tab?: number;
  /** Anything else. */
  when?: (placing: Placing) => unknown;
}

/** Gives true when the item is in its place, or stays away from the card. */
export type Step = (placing: Placing) => boolean | void;

export type CardRule = readonly [which: Which, ...steps: Step[]];

const tests: { [Key in keyof Which]-?: (wanted: never, placing: Placing) => unknown } = {
  column: (wanted: string | number, { name, index }) => wanted === name || wanted === index,
  at: (wanted: number, { at }) => wanted === at,
  caption: (wanted: string, { item: { caption = '' } }) => caption.includes(t(wanted)),
  named: (wanted: string, { item }) => item.caption === t(wanted),
  template: (wanted: string, { field }) => field?.text?.includes(wanted),
  control: (wanted: string, { field }) => field?.uitype === wanted,
  title: (wanted: string, { page }) => page.topbar?.topbarTitle === t(wanted),
  url: (wanted: string, { page }) => page.qvml?.url?.includes(wanted),
  tab: (wanted: number, { page }) => page.groupIndex === wanted,
  when: (wanted: NonNullable<Which['when']>, placing) => wanted(placing),
};

const applies = (which: Which, placing: Placing): boolean =>
  (Object.keys(which) as (keyof Which)[]).every((key) =>
    [which[key]].flat().some((wanted) => tests[key](wanted as never, placing)),
  );

/** Puts an item where the rules say; one that no rule places is left out. */
export function placeItem(placing: Placing, rules: readonly CardRule[]): void {
  for (const [which, ...steps] of rules) {
    if (applies(which, placing) && steps.some((step) => step(placing))) return;
  }
}
