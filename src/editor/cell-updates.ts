/** New cell values that the script of an answer names. They are read out of it; the script itself doesn't run. */
import type { EncodedCell } from '@/document/cells';
import { listsOf, shownList } from '@/document/detail-list';
import { showValue } from '@/document/line-formulas';
import { readCall, readLiteral, split } from '@/shell/literals';
import type { Cell } from '@/shell/page-document';
import { form } from './editor-script';

const UPDATE = 'window.ListView.SVR_UpdateCellsValue';

/** Stands in answers that only renew the rows. */
const RENEWAL = "$('#NextProc');";

export const holdsCellUpdates = (script: string) => script.includes(UPDATE) || script.includes(RENEWAL);

/** The new cells of each row by the names of their columns, the rows in order. */
export function readCellUpdates(script: string): Map<number, Map<string, Cell>> {
  const updates = new Map<number, Map<string, Cell>>();
  for (const statement of split(script, ';')) {
    const call = readCall(statement);
    if (call?.name !== UPDATE) continue;
    const args = call.args.map(readLiteral);
    const [, row, column, value] = window.SVR_UpdateCellsValue?.(...args) ?? args;
    const place = Number(Array.isArray(row) ? row[0] : row);
    if (!Number.isInteger(place) || place < 0) continue;
    updates.set(place, (updates.get(place) ?? new Map()).set(String(column), value as Cell));
  }
  const inOrder = [...updates];
  inOrder.sort(([one], [other]) => one - other);
  return new Map(inOrder);
}

/**
 * For private scripts: takes a new cell of a row from a server script, which may bring other options. Only what the
 * row's card shows changes.
 */
export function updateCardCell(name: string, rows: unknown, column: string, given: Cell | EncodedCell): void {
  const page = form();
  const list = listsOf(page).find(({ field }) => field.dbname === name) ?? shownList(page);
  const card = list.cards[Number(Array.isArray(rows) ? rows[0] : String(rows).split(',')[0])];
  if (!card) return;
  const { fieldvalue, source } = typeof given === 'object' && given ? (given as EncodedCell) : {};
  const value = fieldvalue ?? (given as Cell);
  const { pName, pInfos, pNum } = card.infos;
  for (const cell of [...card.details, ...pInfos, pNum, pName]) {
    if (cell.dbname !== column) continue;
    if (source) cell.source = source;
    showValue(cell, value);
    if (list.field.dbname === name) list.set(card, column, value);
  }
}
