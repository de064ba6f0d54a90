/** The ticks of the cards. Some forms keep them in their rows too, where the server reads which rows it gets. */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import type { Cell } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

declare global {
  interface FormHooks {
    /** The ticks have changed. */
    updateToolsSelect?(): void;
  }
}

export function selectRow(page: EditorPage, list: DetailList, position: number): void {
  list.tick(position);
  tellTicks(page);
}

export function selectAll(page: EditorPage, list: DetailList, isWanted = !list.areAllTicked): void {
  list.tickAll(isWanted);
  tellTicks(page);
}

function tellTicks(page: EditorPage): void {
  window.updateToolsSelect?.();
  page.syncRowsChecked();
  page.sumvUpdate();
}

/** The rows that hold the ticks, and the place of the tick in each. */
function tickedRows({ bill, tickedList = '' }: EditorPage): { rows: Cell[][]; column: number } | undefined {
  const [group = -1, field = -1] = window.allFieldsIndex?.[tickedList] ?? [];
  const list = toRaw(bill.groups?.[group]?.fields[field]?.listview);
  if (!list) return undefined;
  return {
    rows: list.rows ?? [],
    column: list.headers.findIndex(({ dbname }) => dbname === '@allselectcol'),
  };
}

/** Takes the ticks over that the server gave the rows. */
export function takeTicks(page: EditorPage): void {
  const ticked = tickedRows(page);
  if (!ticked) return;
  const { rows, column } = ticked;
  page.selectDi = rows.flatMap((row, place) => (String(plainCell(row?.[column])) === '1' ? [place] : []));
  page.allPdCheck = rows.length > 0 && page.selectDi.length === rows.length;
}

export function writeSelection(page: EditorPage): void {
  const ticked = tickedRows(page);
  if (!ticked || ticked.column < 0) return;
  const chosen = new Set(page.selectDi);
  ticked.rows.forEach((row, place) => row && (row[ticked.column] = chosen.has(place) ? 1 : 0));
}
