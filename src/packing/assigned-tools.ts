/** Tools that are assigned to a report or a task: how their page saves them, and hands them to the form that asked. */
import { toRaw } from 'vue';
import { rowRecord } from '@/cards/card';
import { type BillValues, layoutOf, nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { withoutNoise } from '@/document/numbers';
import { type Command, isBusy, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { asksAtOnce, runsScript } from '@/frame/reply-steps';
import { clone } from '@/shell/clone';
import type { BillRecord, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** What the form is told of each tool. */
const told = ['ProductID', 'Unit', 'PH', 'XLHID', 'TotalNum', 'NeedNum', 'UsedNum'];

function toolsIn({ headers, rows }: ListView): Record<string, unknown>[] {
  const places = headers.flatMap(({ dbname = '' }, place) => (told.includes(dbname) ? place : []));
  const columns = places.map((place) => headers[place]!);
  return rows.map((row) =>
    rowRecord(
      columns,
      places.map((place) => row[place]),
    ),
  );
}

/** The form says whether any tools are assigned. */
function tellForm(list: ListView): void {
  const oldData = toolsIn(list);
  const numbers = oldData.flatMap(({ UsedNum, NeedNum }) => [UsedNum, NeedNum]);
  app.sendMessage('utensilsManager', {
    encodeData: app1.base64.encode(JSON.stringify(oldData)),
    oldData,
    UsedNum: withoutNoise(numbers.reduce<number>((sum, number) => sum + (Number(number) || 0), 0)),
  });
}

function valuesOf({ ui, groups = [] }: BillRecord, list: ListView): BillValues {
  const values: BillValues = new Map();
  for (const field of fieldsOf(groups)) {
    const { uitype, value, defvalue, text } = field;
    values.set(
      nameOf(field),
      uitype === 'listview' ? Bill.GetLvwData(list) : value || defvalue || text || '',
    );
  }
  values.set('__billuiinfo', JSON.stringify(ui));
  return values.set('__uilayout', JSON.stringify(groups.map((group) => layoutOf(group))));
}

/** Saves these rows of the list. The page closes when the server has taken them. */
export async function saveTools(bill: BillRecord, tools: ListView, rows = tools.rows): Promise<void> {
  if (isBusy() || !window.commitBillVeriffields()) return;
  const list = clone({ ...toRaw(tools), rows: toRaw(rows) });
  const save = (command: Command): Promise<void> =>
    runCommand(command, [
      asksAtOnce(save),
      ({ script }) => void (script.includes('ui.close') && tellForm(list)),
      runsScript,
    ]);
  const envelope = plainEnvelope(valuesOf(bill, list), 'Bill', 'init', 'SysBillSave');
  await save({ url: windowDocument()?.url ?? '', envelope, button: {} });
}
