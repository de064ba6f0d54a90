/** New cell values that the script of an answer names. They are read out of it; the script itself doesn't run. */
import { readCall, readLiteral, split } from '@/shell/literals';
import type { Cell } from '@/shell/page-document';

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
