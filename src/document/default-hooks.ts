/**
 * What bill pages do where their private script is silent, and the list-view commands of server scripts. A
 * private script loads later and replaces any of these under its name.
 */
import { type ShowVerifyInfo, tellTexts, tellVerifyInfo } from '@/shell/dialogs';
import { closeOpenersCamera } from '@/shell/scanning';
import type { ScanDocument } from '@/shell/scan-purposes';
import { currentWindow, windowDocument } from '@/shell/surface';
import { type DetailList, listNamed } from './detail-list';
import { positionNamed } from './posted-lines';
import { titleHolds } from './titles';

/** Rows that a server script hands to a page, which matches the columns by name. */
export interface RowSet {
  headers: { name: string }[];
  rows: unknown[][];
}

declare global {
  interface BillMembers {
    /** Hands rows to the page that shows the detail list. */
    ListViewAddRows(list: unknown, rows: RowSet): void;
  }
  interface PageHooks {
    /** Sets the page root up, before the page takes its document. */
    loadScript(): void;
    /** Starts a scan for the document of a scan page. */
    getIntoScanfPage(document: ScanDocument): void;
    /** Handles one scanned code. */
    getResult(code: string): void;
    /** Called before the page's values are posted; scripts that keep rows of their own write them back. */
    updateListviewOfOrigin(): void;
    SVR_ShowCellsVerifyInfo: ShowVerifyInfo;
    /** Hands the rows of a stocktaking scan, or of products that the user added, to the stocktaking page. */
    ScanfResultAddList(
      status: string,
      list: string,
      rows: RowSet,
      keyColumns: string | null,
      changedValue: unknown,
      refusesKnown: boolean,
    ): void;
  }
}

/**
 * Puts texts below the fields of a column, on the cards at some places of a list. Of several texts for one place, the first
 * or the last counts. Gives the first card that has one now; -1 when there is none.
 */
export function showTexts(
  list: DetailList,
  placeText: string | number,
  column: string,
  text = '',
  counts: 'first' | 'last' = 'first',
): number {
  const places = String(placeText).split(',');
  const texts = places.length > 1 ? text.split('|@@|') : [text];
  const textAt = (place: string) =>
    texts[counts === 'first' ? places.indexOf(place) : places.lastIndexOf(place)] ?? '';
  let first = -1;
  for (const place of places) {
    const position = positionNamed(list, Number(place));
    const card = list.cards[position];
    if (!card) continue;
    for (const cell of [...card.details, card.infos.pNum]) {
      if (cell?.dbname !== column) continue;
      cell.hint = textAt(place);
      if (cell.hint && first < 0) first = position;
      // A cell that was drawn has a name, to which scripts listen, too.
      if (cell.eventMsgName) app.sendMessage(cell.eventMsgName, cell.hint);
    }
  }
  return first;
}

/** What server scripts put below the fields of single rows. */
export function verifyTexts(counts?: 'first' | 'last'): Window['ListView'] {
  const show: ShowVerifyInfo = (name, places, column, text = '') => {
    const page = window.newApp ?? {};
    const list = listNamed(page, name);
    const first = showTexts(list, places, column, text, counts);
    if (first < 0) return;
    // Nobody sees what stands on cards under another tab.
    if (page.currentList && page.currentList !== list) tellTexts(text);
    else page.shownCard = { position: first };
  };
  return { SVR_ShowCellsVerifyInfo: show, SVR_ShowCellsVerifyInfoAndScroll: show };
}

export const defaultHooks = {
  loadScript() {
    if (window.newApp) window.newApp.fromtype = 'kuinbill';
  },

  getIntoScanfPage: (document) => window.LoadBillScanfBox(document),

  getResult(code) {
    if (!code) return;
    // Whoever started the scan for itself has got the code.
    if (!windowDocument()?.codeCb) app.sendMessage('kuinApply', code);
    closeOpenersCamera();
    currentWindow()?.close();
  },

  SVR_ShowCellsVerifyInfo: tellVerifyInfo,

  ListView: verifyTexts(),

  ScanfResultAddList(...result) {
    const rows = result[2];
    if (!rows?.rows?.length) return app.sendMessage('pdplanNotAllow', true);
    const isPlan = titleHolds(window.newApp?.bill?.ui?.title, '盘点计划');
    app.sendMessage(isPlan ? 'pandianPlanlistViewAddRows' : 'pandianlistViewAddRows', result);
  },

  updateListviewOfOrigin() {},
} satisfies Partial<Window>;

export const rowCommands = {
  ListViewAddRows: (_list, rows) => app.sendMessage('listViewAddRows', rows),
} satisfies Partial<BillMembers>;
