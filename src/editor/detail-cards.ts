/** Shows the rows of a form's detail list as cards, and takes answers that change them. */
import { toRaw } from 'vue';
import { plainCell, withChoice } from '@/document/cells';
import { type DetailList, listsOf, shownList } from '@/document/detail-list';
import { type DetailCard, placeOf } from '@/document/detail-rows';
import { runScript } from '@/frame/reply-steps';
import { clone } from '@/shell/clone';
import type { CallbackRecord, Cell, Group, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { CardForm } from './card-builder';
import { distinctStamps } from './card-stamps';
import { holdsCellUpdates, readCellUpdates } from './cell-updates';
import type { EditorPage } from './editor-page';
import { takeDetailList } from './form-answers';
import { keepState } from './kept-fields';

const ADDS_ROWS = 'Bill.ListViewAddRows';

/**
 * Makes the cards of the page from the detail list in the given groups. Of an answer, the script counts; groups
 * without a detail list leave the cards as they are when they come with one.
 */
export function dealListview(page: EditorPage, given: Group[], answer?: CallbackRecord): void {
  const script = answer?.scripttext ?? '';
  const groups = adjusted(given);
  if (script.includes('window.clearLvwForManuPlanPre')) window.clearLvwForManuPlanPre?.();

  if (holdsCellUpdates(script)) {
    page.takeCells(script, script.includes(ADDS_ROWS));
  } else if (script.includes('__js_v_vr1')) {
    // The rows come as a message of their own.
    if (script.includes(ADDS_ROWS) || script.includes('ScanfResultAddList')) runScript(script);
  } else {
    runScript(script);
    const visible = page.visibleLists;
    const others = listsOf(page).filter((list) => !visible.includes(list) && list.cards.length);
    const rows = others.map(textOf);
    window.syncBill(groups);
    for (const list of visible) showRows(page, list, groups, answer);
    // Rows whose cards the user doesn't see may have changed, too.
    others.forEach((list, place) => {
      if (textOf(list) !== rows[place]) showRows(page, list, groups, answer);
    });
  }
}

const textOf = ({ list }: DetailList) => JSON.stringify(toRaw(list?.rows));

function adjusted(given: Group[]): Group[] {
  const groups = window.getSelectProductCallback?.(given) || given;
  const changed = window.dealFeildAttribute?.(groups);
  return Array.isArray(changed) && changed.length ? changed : groups;
}

const formOf = (page: EditorPage): CardForm => {
  const { header, url = '' } = windowDocument() ?? {};
  return {
    pageTitle: page.topbar.topbarTitle,
    isApproval: page.isApproval,
    url,
    numberbit: header?.numberbit,
    groups: toRaw(page.bill.groups ?? []),
    cardCount: shownList(page).cards.length,
  };
};

/** Makes cards for rows of a list as the page shows them. */
export const createBuilder = (page: EditorPage, list: ListView) => new page.CardBuilder(list, formOf(page));

function showRows(page: EditorPage, details: DetailList, groups: Group[], answer?: CallbackRecord): void {
  const field = page.linesIn(groups, details, 'shown');
  if (field) takeDetailList(page, details, field, groups);
  const form = formOf(page);
  const own = field && page.ownCards(toRaw(field), form);
  if (own) {
    details.cards = own;
  } else if (field?.listview?.headers && field.listview.showmaps) {
    const list = toRaw(field.listview);
    const before = details.rawCards();
    showCards(page, details, createBuilder(page, list).build(toRaw(list.rows ?? [])));
    page.takeTicks(details, before);
  } else if (!answer) {
    details.cards = [];
  }
}

/** Takes new cells into the list that the cards show, and shows what has changed. */
export function updateCells(page: EditorPage, script: string, adds: boolean): void {
  const details = shownList(page);
  const field = page.linesIn(page.bill.groups, details, 'shown');
  const list = toRaw(field?.listview);
  if (!field || !list) return;
  details.field = field;
  const updates = readCellUpdates(script);
  details.writeCards();
  if (!updates.size) return showCards(page, details, [], adds);
  const builder = createBuilder(page, list);
  // Gaps between the rows aren't posted, so the server doesn't count them.
  const rows = toRaw(list.rows ?? [])
    .filter(Boolean)
    .map((row) => toRaw(row));

  if (window.updateListviewRow) {
    let made = list.rows;
    for (const cells of updates.values()) made = window.updateListviewRow(newRow(list, cells)) ?? made;
    showCards(page, details, builder.build(toRaw(made)), adds);
  } else if (adds) {
    const added = [...updates.values()].map((cells) => newRow(list, cells));
    addCards(page, details, added);
  } else if (page.showsOnlyChanged) {
    const changed = [...updates].filter(([place]) => rows[place]);
    for (const [place, cells] of changed) setCells(list, rows[place]!, cells);
    const cards = changed.flatMap(([place]) => builder.build([rows[place]!], place));
    showCards(page, details, cards);
  } else {
    const added: Cell[][] = [];
    for (const [place, cells] of updates) {
      const row = rows[place];
      if (row) setCells(list, row, cells);
      else added.push(newRow(list, cells));
    }
    details.append(added);
    showCards(page, details, builder.build(toRaw(list.rows)));
  }
}

/** Adds rows at the end of a list, with their cards; the others stay as they are. */
export function addCards(
  page: EditorPage,
  details: DetailList,
  rows: readonly Cell[][],
  builder = details.list && createBuilder(page, details.list),
): void {
  if (!builder) return;
  const count = details.rows.length;
  details.append(rows);
  showCards(page, details, builder.build(toRaw(details.rows).slice(count), count), true);
}

function setCells({ headers }: ListView, row: Cell[], cells: Map<string, Cell>): void {
  headers.forEach(({ dbname = '' }, place) => {
    if (cells.has(dbname)) row[place] = withChoice(row[place], cells.get(dbname));
  });
}

/** A row of new cells; those without one are null. */
function newRow({ headers }: ListView, cells: Map<string, Cell>): Cell[] {
  return headers.map(({ dbname = '' }) =>
    dbname === 'OutkuPerson' && window.checkHasKuguan ? window.checkHasKuguan() : (cells.get(dbname) ?? null),
  );
}

/**
 * The card of a row that has been there before is told by the same stamp. Rows that the server hasn't stored yet may have
 * the same number, such as 0: then their order tells them apart.
 */
function tellApart(cards: DetailCard[], before: readonly DetailCard[]): void {
  const stamps = new Map(before.map(({ rowKey, timeStamp }) => [rowKey, timeStamp]));
  const isKnown = ({ rowKey }: DetailCard) => Boolean(rowKey) && stamps.has(rowKey);
  const known = cards.filter(isKnown);
  for (const card of known) card.timeStamp = stamps.get(card.rowKey)!;
  const keys = new Set(known.map(({ rowKey }) => rowKey));
  // Where some rows were found again, the others are new, and none takes the place of one that has gone.
  const gone = known.length ? before.filter(({ rowKey }) => !keys.has(rowKey)) : [];
  const inOrder = [...known, ...gone, ...cards.filter((card) => !isKnown(card))];
  distinctStamps(inOrder).forEach((stamp, place) => (inOrder[place]!.timeStamp = stamp));
}

/** Puts cards into a list, in the place of those that it has or after them. */
export function showCards(page: EditorPage, list: DetailList, made: DetailCard[], adds = false): void {
  const before = toRaw(list.cards);
  tellApart(adds ? [...before, ...made] : made, before);
  keepState(before, made);
  const cards = window.dealDataAgain?.(made, 0) ?? made;
  list.show(adds ? [...before, ...cards] : cards);
  if (window.originObj && list.cards.length === 1) {
    window.row = list.rows[0];
    window.originObj = clone(toRaw(list.cards[0]));
  }
  window.dealMobilePayBackSureBatchAdd?.();
  window.mxIsSupportEdit?.();
  window.dealFtData?.();
  page.sumvUpdate();
}

/**
 * Makes a change of the form that may bring the rows of its list anew. Cards whose rows came back stand for these, with
 * what was typed on them; where other rows came, the cards are made from them.
 */
export function keepCards(page: EditorPage, change: () => void): void {
  const lists = page.visibleLists;
  const before = lists.map(numbersOf);
  change();
  if (lists.some((list, place) => list.cards.length && numbersOf(list) !== before[place])) {
    window.dealListview?.(page, page.bill.groups ?? []);
  } else {
    // Joined now, the rows keep the keys under which it is noted what was typed.
    for (const list of lists) list.places();
  }
}

/** The numbers that the server gave the rows. */
function numbersOf({ list }: DetailList): string {
  const places = ['id', 'ord'].map((name) => placeOf(list?.headers ?? [], name));
  const rows = toRaw(list?.rows) ?? [];
  return rows.map((row) => places.map((place) => plainCell(row?.[place]) ?? '')).join(';');
}
