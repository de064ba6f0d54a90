/**
 * A detail list: the field that holds its rows, the cards that show them, and the ticks of the cards.
 *
 * The rows exist once, in the field of the form. A card carries the key of its row, so rows and cards may be changed,
 * replaced and copied without a value ever reaching another row. A page registers its lists; private scripts know
 * their members by names of the page root, such as `detailList`.
 */
import { toRaw } from 'vue';
import type { Cell, Field, FieldSource, ListView } from '@/shell/page-document';
import { cardWriter } from './card-writer';
import { cellContent, withChoice } from './cells';
import { type DetailCard, DetailLine, findDetailList, placeOf, placesOf } from './detail-rows';
import { fieldsOf } from './form-fields';
import { rowKey, rowKeys } from './row-key';

/** A row, named by its key or by its card. */
export type RowName = string | DetailCard;

export class DetailList {
  /** The positions of the ticked cards, in the order in which they were ticked. */
  ticks: number[] = [];
  areAllTicked = false;

  constructor(
    private readonly page: PageRoot,
    private given: Field = {},
    public cards: DetailCard[] = [],
  ) {}

  // Rows

  /** The field that holds the rows: the form's own record, also after its groups were replaced by a copy. */
  get field(): Field {
    const { given } = this;
    const { dbname, id } = given;
    const fields = fieldsOf(this.page.bill?.groups);
    const isNamed = (field: Field) => field.listview && field.dbname === dbname && field.id === id;
    return (
      fields.find((field) => toRaw(field) === toRaw(given)) ??
      (dbname || id ? fields.find(isNamed) : undefined) ??
      given
    );
  }

  set field(field: Field | null | undefined) {
    this.given = field ?? {};
  }

  get list(): ListView | undefined {
    return this.field.listview;
  }

  get rows(): Cell[][] {
    return this.list?.rows ?? [];
  }

  /** The place of a row in the list; -1 when it is gone. */
  place(row: RowName): number {
    const places = this.places();
    return typeof row === 'string' ? rowKeys(toRaw(this.rows)).indexOf(row) : (places.get(toRaw(row)) ?? -1);
  }

  /** The place of the row that each card shows, also in a copy of the rows. */
  places(rows: readonly Cell[][] = toRaw(this.rows)): Map<DetailCard, number> {
    return placesOf(this.rawCards(), rows);
  }

  /** The cells of a row, to read and set several of them; nothing when the row is gone. */
  line(row: RowName): DetailLine | undefined {
    const cells = this.rows[this.place(row)];
    return cells && new DetailLine(toRaw(this.list!.headers), cells);
  }

  /** The card at a position, and its line; nothing where there is no such card. */
  lineAt(position = -1): { card: DetailCard; line: DetailLine } | undefined {
    const card = this.cards[position];
    const line = card && this.line(card);
    return line && { card, line };
  }

  /**
   * Sets a cell, its column given by name or by its place in the row; whether there is such a cell. The options that it
   * carries may be others from now on.
   */
  set(row: RowName, column: string | number, value: Cell, source?: FieldSource): boolean {
    const place = this.place(row);
    const at = typeof column === 'number' ? column : this.column(column);
    if (place < 0 || at < 0) return false;
    const cells = this.rows[place]!;
    cells[at] = withChoice(cells[at], value, source && { source });
    return true;
  }

  private column(name: string): number {
    return placeOf(this.list?.headers ?? [], name);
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
    const shown = [...this.places().keys()];
    list.rows = rows;
    const keys = new Set(rowKeys(toRaw(rows)));
    this.show(shown.filter(({ rowKey = '' }) => keys.has(rowKey)));
  }

  /** Removes rows and the cards that show them. */
  remove(gone: readonly RowName[]): void {
    const { list } = this;
    if (!list) return;
    const cards = this.rawCards();
    const rows = toRaw(this.rows);
    const places = this.places();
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
    this.show(left);
  }

  /**
   * Counts the labels of later blocks down after the block at `removed` has left: "明细3" becomes "明细2". The
   * labels stand in a column of the rows and in the cards. Some lists have another word for their blocks.
   */
  renumber(column: string, removed: number, label = '明细'): void {
    const word = window.loadInternationalWord(label);
    const at = this.column(column);
    const places = this.places();
    function relabel<Label>(label: Label, place: number): Label | string {
      if (typeof label !== 'string' || place < removed) return label;
      return label.replace(`${word}${place + 2}`, `${word}${place + 1}`);
    }
    if (at >= 0) this.rows.forEach((row, place) => row && (row[at] = relabel(row[at], place)));
    for (const card of this.cards) {
      const place = places.get(toRaw(card)) ?? -1;
      for (const cell of card.details.filter(({ dbname }) => dbname === column)) {
        cell.value = relabel(cell.value, place);
        cell.text = relabel(cell.text, place);
      }
    }
  }

  // Cards

  /** The cards, free of the view's tracking: for work on all of them. */
  rawCards(): DetailCard[] {
    return toRaw(this.cards).map((card) => toRaw(card));
  }

  /** The key of the row that the card at a position shows. */
  keyAt(position: number): string | undefined {
    const card = this.cards[position];
    const row = card && this.rows[this.place(card)];
    return row && rowKey(row);
  }

  /** The position of the card that shows a row; -1 when there is none. */
  position(row: RowName): number {
    const places = this.places();
    const place = this.place(row);
    return place < 0 ? -1 : this.rawCards().findIndex((card) => places.get(card) === place);
  }

  /** A card as it is now: when the list was made anew since, the one that shows the same row. */
  current(card: DetailCard | undefined): DetailCard | undefined {
    if (!card) return undefined;
    return this.rawCards()[positionsOf(this.cards)(card) ?? -1];
  }

  /** Values that were typed on cards go into their rows, as they do whenever the list is posted. */
  writeCards(): void {
    if (this.list) this.writeInto(toRaw(this.list));
  }

  /** The same for a copy of the list. Gives the place of the row that each card shows. */
  writeInto(list: ListView): Map<DetailCard, number> {
    const rows = toRaw(list.rows ?? []);
    const places = this.places(rows);
    // The view has no need to follow the cells that are read and written here, and lists are long.
    const page = toRaw(this.page);
    const write = cardWriter(page, list);
    places.forEach((place, { details, infos }) => {
      write(page.postsQuantities ? [...details, infos.pNum] : details, toRaw(rows[place]!));
    });
    return places;
  }

  /** Puts other cards in the place of these; a tick stays with its row. Rows may have been ticked before they had cards. */
  show(cards: DetailCard[]): void {
    const before = toRaw(this.cards);
    this.cards = cards;
    if (!before.length) {
      for (const position of this.ticks) if (cards[position]) cards[position].isChecked = true;
      return;
    }
    const positionOf = positionsOf(cards);
    this.setTicks(this.ticks.flatMap((position) => positionOf(before[position]) ?? []));
  }

  // Ticks

  tick(position: number): void {
    const isTicked = !this.ticks.includes(position);
    const others = this.ticks.filter((other) => other !== position);
    this.setTicks(isTicked ? [...others, position] : others);
    const card = this.cards[position];
    if (card) card.isChecked = isTicked;
  }

  tickAll(isWanted: boolean): void {
    this.ticks = isWanted ? [...this.cards.keys()] : [];
    this.areAllTicked = isWanted;
    for (const card of this.cards) card.isChecked = isWanted;
  }

  /** Ticks the cards whose rows say so in a column. Those that were there before are as the user has left them. */
  readTicks(column: number, before: readonly DetailCard[] = []): void {
    const places = this.places();
    const isKnown = positionsOf(before);
    this.rawCards().forEach((card, position) => {
      const { value } = cellContent(this.rows[places.get(card) ?? -1]?.[column]);
      const isNew = isKnown(card) === undefined && !this.ticks.includes(position);
      if (isNew && String(value) === '1') this.tick(position);
    });
  }

  /** Writes into a column of each row whether its card is ticked. */
  writeTicks(column: number, cellFor: (isTicked: boolean) => Cell): void {
    const ticked = this.tickedPlaces();
    this.rows.forEach((row, place) => row && (row[column] = cellFor(ticked.has(place))));
  }

  /** The places of the rows whose cards are ticked, also in a copy of the rows. */
  tickedPlaces(rows?: readonly Cell[][]): ReadonlySet<number | undefined> {
    const cards = this.rawCards();
    const places = this.places(rows);
    return new Set(this.ticks.map((position) => places.get(cards[position]!)));
  }

  private setTicks(positions: number[]): void {
    this.ticks = positions;
    this.areAllTicked = positions.length > 0 && positions.length === this.cards.length;
  }
}

/** Finds the position of a card, or of the one that was made in its place. */
function positionsOf(cards: readonly DetailCard[]): (card?: DetailCard) => number | undefined {
  const positions = new Map<unknown, number>();
  cards.forEach((card, position) => positions.set(toRaw(card), position).set(card.timeStamp, position));
  return (card) =>
    positions.get(toRaw(card)) ?? (card?.timeStamp ? positions.get(card.timeStamp) : undefined);
}

declare global {
  interface PageRoot {
    /** The detail lists of the page. The first is the form's own. */
    lists?: DetailList[];
    /** The list that the user sees, on pages that show one at a time. */
    currentList?: DetailList;
    /** The cards of the first list. */
    detailList?: DetailCard[];
    /** The card that comes into view. Another record brings it there again. */
    shownCard?: { position: number };
  }
}

/** The names under which private scripts know the members of a list. */
export type ScriptNames = Partial<Record<'cards' | 'field' | 'ticks', string>>;

/** Adds a list to a page. What scripts read and write under its names is the list's own. */
export function registerList(page: PageRoot, names: ScriptNames): DetailList {
  const list = new DetailList(page);
  const place = (page.lists ??= []).push(list) - 1;
  for (const member of Object.keys(names) as (keyof ScriptNames)[]) {
    // Scripts come through the reactive page, and get the reactive list.
    Object.defineProperty(page, names[member]!, {
      configurable: true,
      enumerable: true,
      get(this: PageRoot) {
        return this.lists![place]![member];
      },
      set(this: PageRoot, value: never) {
        this.lists![place]![member] = value;
      },
    });
  }
  return list;
}

/** The lists of a page. A page that registers none may still hold the cards of one. */
export const listsOf = (page: PageRoot): DetailList[] =>
  page.lists ?? [new DetailList(page, page.lvwData ?? {}, page.detailList ?? [])];

/** The list that a server script names. Pages with one list have it under whatever name. */
export const listNamed = (page: PageRoot, name: unknown): DetailList =>
  listsOf(page).find(({ field }) => field.dbname === name) ?? listsOf(page)[0]!;

/** The list that commands without a list of their own are meant for. */
export const shownList = (page: PageRoot): DetailList => page.currentList ?? listsOf(page)[0]!;

/** The list that a card belongs to. */
export const listOfCard = (page: PageRoot, card: DetailCard): DetailList =>
  listsOf(page).find((list) => list.rawCards().includes(toRaw(card))) ?? shownList(page);

/** The cards on which fields were seen last. */
const cardsSeen = new WeakMap<Field, DetailCard>();

/**
 * Where a field stands: its list, and the position of the card that shows its row by now; -1 once the row has gone.
 * Fields that never stood on a card themselves, such as parts of others, go by the position that is given.
 */
export function findField(
  page: PageRoot,
  field: Field,
  position = -1,
): { list: DetailList; position: number } {
  const lists = listsOf(page);
  const seen = cardsSeen.get(toRaw(field));
  // As a rule, nothing has moved: this is asked at every key.
  const same = seen && lists.find(({ cards }) => toRaw(cards[position]) === seen);
  if (same) return { list: same, position };
  const list = lists.find(({ cards }) => {
    const { details = [], infos } = toRaw(cards[position]) ?? {};
    const fields = [...details, infos?.pNum, ...(infos?.pInfos ?? [])];
    return fields.some((one) => toRaw(one) === toRaw(field));
  });
  if (list) cardsSeen.set(toRaw(field), toRaw(list.cards[position]!));
  if (list || !seen) return { list: list ?? shownList(page), position };
  const row = seen.rowKey ?? seen;
  const home = lists.find((list) => list.place(row) >= 0);
  return { list: home ?? shownList(page), position: home?.position(row) ?? -1 };
}

/** The list on whose card at a position a field stands. */
export const listOfField = (page: PageRoot, field: Field, position?: number): DetailList =>
  findField(page, field, position).list;

/** The list whose rows a list view holds, or a copy of them; nothing for a list view that isn't shown as cards. */
export function ownerOf(page: PageRoot, view: ListView): DetailList | undefined {
  if (view.id?.toLowerCase() === 'addresslist') return undefined;
  const lists = listsOf(page);
  const isItself = (list?: ListView) => toRaw(list) === toRaw(view);
  const isNamed = (list?: ListView) => Boolean(view.id) && list?.id === view.id;
  const owner = lists.find(({ list }) => isItself(list)) ?? lists.find(({ list }) => isNamed(list));
  const [first] = lists;
  if (owner || !first || first.list) return owner;
  // Scripts that make the cards themselves needn't say from which field.
  const groups = page.bill?.groups;
  const list = (findDetailList(groups, 'shown') ?? findDetailList(groups, 'any'))?.listview;
  return !groups?.length || isItself(list) || isNamed(list) ? first : undefined;
}
