/** Shows the rows of a form's detail list as cards, and takes answers that change them. */
import { toRaw } from 'vue';
import { type DetailCard, DetailRows, findDetailList } from '@/document/detail-rows';
import { runScript } from '@/frame/reply-steps';
import { clone } from '@/shell/clone';
import type { CallbackRecord, Cell, Group, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { CardBuilder, type CardForm } from './card-builder';
import { distinctStamps } from './card-stamps';
import { holdsCellUpdates, readCellUpdates } from './cell-updates';
import type { EditorPage } from './editor-page';
import { buildExpenseCards } from './expense-cards';
import { takeDetailList } from './form-answers';
import { keepState } from './kept-fields';
import { followCards } from './row-selection';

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
    updateCells(page, script);
  } else if (script.includes('__js_v_vr1')) {
    // The rows come as a message of their own.
    if (script.includes(ADDS_ROWS)) runScript(script);
  } else {
    runScript(script);
    window.syncBill(groups);
    showRows(page, groups, answer);
  }
}

function adjusted(given: Group[]): Group[] {
  const groups = window.getSelectProductCallback?.(given) || given;
  const changed = window.dealFeildAttribute?.(groups);
  return Array.isArray(changed) && changed.length ? changed : groups;
}

const formOf = (page: EditorPage): CardForm => {
  const { header, body, url = '' } = windowDocument() ?? {};
  return {
    pageTitle: page.topbar.topbarTitle,
    billTitle: body?.bill?.ui?.title ?? '',
    url,
    numberbit: header?.numberbit,
    groups: toRaw(page.bill.groups ?? []),
    cardCount: page.detailList.length,
  };
};

function showRows(page: EditorPage, groups: Group[], answer?: CallbackRecord): void {
  const field = findDetailList(groups, 'shown');
  if (field) takeDetailList(page, field, groups);
  const form = formOf(page);
  const expenses = field && buildExpenseCards(toRaw(field), form.pageTitle, form.cardCount);
  if (expenses) {
    page.detailList = expenses;
  } else if (field?.listview?.headers && field.listview.showmaps) {
    const list = toRaw(field.listview);
    show(page, new CardBuilder(list, form).build(toRaw(list.rows ?? [])));
  } else if (!answer) {
    page.detailList = [];
  }
}

/** Takes new cells into the list that the cards show, and shows what has changed. */
function updateCells(page: EditorPage, script: string): void {
  const field = findDetailList(page.bill.groups, 'shown');
  const list = toRaw(field?.listview);
  if (!field || !list) return;
  page.lvwData = field;
  const lines = new DetailRows(page);
  lines.writeCards();
  const adds = script.includes(ADDS_ROWS);
  const updates = readCellUpdates(script);
  const builder = new CardBuilder(list, formOf(page));

  if (window.updateListviewRow) {
    let rows = list.rows;
    for (const cells of updates.values()) rows = window.updateListviewRow(newRow(list, cells));
    show(page, builder.build(toRaw(rows)), adds);
  } else if (adds) {
    const count = list.rows.length;
    lines.append([...updates.values()].map((cells) => newRow(list, cells)));
    show(page, builder.build(toRaw(list.rows).slice(count), count), adds);
  } else {
    const added: Cell[][] = [];
    for (const [place, cells] of updates) {
      const row = toRaw(toRaw(list.rows)[place]);
      if (row) setCells(list, row, cells);
      else added.push(newRow(list, cells));
    }
    lines.append(added);
    show(page, builder.build(toRaw(list.rows)));
  }
}

function setCells({ headers }: ListView, row: Cell[], cells: Map<string, Cell>): void {
  headers.forEach(({ dbname = '' }, place) => {
    if (cells.has(dbname)) row[place] = cells.get(dbname);
  });
}

/** A row of new cells; those without a value are empty. */
function newRow({ headers }: ListView, cells: Map<string, Cell>): Cell[] {
  return headers.map(({ dbname = '' }) =>
    dbname === 'OutkuPerson' && window.checkHasKuguan ? window.checkHasKuguan() : cells.get(dbname) || null,
  );
}

/** Rows that the server hasn't stored yet may have the same number, such as 0: then their order tells them apart. */
function tellApart(cards: DetailCard[]): void {
  distinctStamps(cards).forEach((stamp, place) => (cards[place]!.timeStamp = stamp));
}

/** Puts cards on the page, in the place of those that it shows or after them. */
function show(page: EditorPage, made: DetailCard[], adds = false): void {
  const before = toRaw(page.detailList);
  tellApart(adds ? [...before, ...made] : made);
  keepState(before, made);
  const cards = window.dealDataAgain ? window.dealDataAgain(made, 0) : made;
  page.detailList = adds ? [...before, ...cards] : cards;
  followCards(page, before);
  if (window.originObj && page.detailList.length === 1) {
    window.row = page.lvwData?.listview?.rows?.[0];
    window.originObj = clone(toRaw(page.detailList[0]));
  }
  window.dealMobilePayBackSureBatchAdd?.();
  window.mxIsSupportEdit?.();
  window.dealFtData?.();
  page.sumvUpdate();
}
