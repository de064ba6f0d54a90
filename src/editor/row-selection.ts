/** The ticks of the cards. Some forms keep them in their rows too, where the server reads which rows it gets. */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import { type DetailList, ownerOf } from '@/document/detail-list';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { ListView } from '@/shell/page-document';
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

/** The list whose rows hold the ticks, and their column. */
function tickColumn({ bill, tickedList }: EditorPage): { list?: ListView; column: number } {
  const list = tickedList ? toRaw(fieldNamed(fieldsOf(bill.groups), tickedList)?.listview) : undefined;
  return { list, column: list?.headers.findIndex(({ dbname }) => dbname === '@allselectcol') ?? -1 };
}

/** Takes the ticks over that the server gave the rows. Their cards are still to come; gaps between the rows have none. */
export function takeTicks(page: EditorPage): void {
  const { list, column } = tickColumn(page);
  if (!list) return;
  const rows = (list.rows ?? []).filter(Boolean);
  page.selectDi = rows.flatMap((row, position) => (String(plainCell(row[column])) === '1' ? [position] : []));
  page.allPdCheck = rows.length > 0 && page.selectDi.length === rows.length;
}

export function writeSelection(page: EditorPage): void {
  const { list, column } = tickColumn(page);
  if (list && column >= 0) ownerOf(page, list)?.writeTicks(column, Number);
}
