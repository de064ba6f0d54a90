/** Tools that are assigned to a report or a task: how their page saves them, and hands them to the form that asked. */
import { toRaw } from 'vue';
import { rowRecord } from '@/cards/card';
import { valuesWithList } from '@/document/bill-values';
import { plainCell } from '@/document/cells';
import { withoutNoise } from '@/document/numbers';
import { isBusy, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { runsScript } from '@/frame/reply-steps';
import { clone } from '@/shell/clone';
import { holdToEnd } from '@/shell/leaving';
import type { BillRecord, ListView } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';

/** What the form is told of each tool. */
const told = ['ProductID', 'Unit', 'PH', 'XLHID', 'TotalNum', 'NeedNum', 'UsedNum'];

function toolsIn({ headers, rows }: ListView): Record<string, unknown>[] {
  const places = headers.flatMap(({ dbname = '' }, place) => (told.includes(dbname) ? place : []));
  const columns = places.map((place) => headers[place]!);
  return rows.map((row) =>
    rowRecord(
      columns,
      places.map((place) => plainCell(row[place])),
    ),
  );
}

/** How many tools there are. The form says only whether there are any. */
export type CountTools = (numbers: number[]) => number;

const sumOf: CountTools = (numbers) => withoutNoise(numbers.reduce((sum, number) => sum + number, 0));
/** Only whole ones count, unless there is no other. */
export const countWhole: CountTools = (numbers) => sumOf(numbers.map(Math.trunc)) || sumOf(numbers);

function tellForm(list: ListView, count: CountTools): void {
  const oldData = toolsIn(list);
  const numbers = oldData.flatMap(({ UsedNum, NeedNum }) => [UsedNum, NeedNum]);
  app.sendMessage('utensilsManager', {
    encodeData: app1.base64.encode(JSON.stringify(oldData)),
    oldData,
    UsedNum: count(numbers.map((number) => Number(number) || 0)),
  });
}

/** Saves these rows of the list. The page closes when the server has taken them. */
export async function saveTools(
  bill: BillRecord,
  tools: ListView,
  rows = tools.rows,
  count = sumOf,
): Promise<void> {
  if (isBusy() || !maySave()) return;
  const list = clone({ ...toRaw(tools), rows: toRaw(rows) });
  const envelope = plainEnvelope(valuesWithList(bill, list), 'Bill', 'init', 'SysBillSave');
  const saved = runCommand({ url: windowDocument()?.url ?? '', envelope, button: {} }, [
    ({ script }) => void (script.includes('ui.close') && tellForm(list, count)),
    runsScript,
  ]);
  await holdToEnd(saved);
}
