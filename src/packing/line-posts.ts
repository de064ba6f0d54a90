/** Lines of the package that the server is told of one by one: chosen ones, and those with other serial numbers. */
import { rowRecord } from '@/cards/card';
import { decimalText } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { form } from '@/editor/editor-script';
import { postForRows } from '@/editor/row-adding';
import { unasked } from '@/editor/scan-posts';
import { plainEnvelope } from '@/frame/plain-envelope';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** What the station says of itself, beside the lines. */
function formValues(): Record<string, unknown> {
  const [base] = form().bill.groups ?? [];
  const values: Record<string, unknown> = {};
  for (const { dbname = '', value, text } of base?.fields ?? []) {
    values[dbname] = typeof value === 'number' ? decimalText(value) : isEmpty(value) ? text : value;
  }
  return values;
}

/** Posts rows, and gives the script of the answer. The cell is the one that the server takes for changed. */
export async function postRows(
  event: string,
  rows: Cell[][],
  place: string | number,
  cell: number,
): Promise<string> {
  const { field, list } = form().details;
  const headers = list?.headers ?? [];
  const columns = headers.map(({ dbname = '' }) => ({ dbname: dbname.replace('@', '') }));
  const envelope = plainEnvelope({
    __sys_msgid: '',
    __msgid: event,
    __callname: `On${event}`,
    __lvwid: field.dbname,
    __rowindex: place,
    __rowindexs: '0,1',
    __cellindex: cell,
    __coldbname: 'Title',
    __lvwheaders: JSON.stringify(headers),
    __currrowdatas: JSON.stringify(rows.map((row) => rowRecord(columns, row))),
    ...formValues(),
  });
  const { body } = await postForRows(windowDocument()?.url ?? '', envelope, unasked);
  return body?.callback?.scripttext ?? '';
}
