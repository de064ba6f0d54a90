/** Rows that were picked on a page of their own join a list of the form. The server makes them of what was picked. */
import type { RowSet } from '@/document/default-hooks';
import type { DetailList } from '@/document/detail-list';
import { writtenValue } from '@/document/numbers';
import { addCards } from '@/editor/detail-cards';
import { form } from '@/editor/editor-script';
import { bringRows, noRowsCame, postForRows } from '@/editor/row-adding';
import { unasked } from '@/editor/scan-posts';
import { firstStatement, tryLiteral } from '@/shell/literals';
import type { Cell, ListView } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';

interface Adding {
  /** What the server is told beside the form and what was picked. */
  values?: Record<string, unknown>;
  /** Leaves out rows that don't belong into the list. */
  select?(rows: Cell[][], list: ListView): Cell[][];
}

const COMMAND = 'ListViewRowAdd';
/** What the server calls the rows in its script. */
const ROWS = '__js_v_vr1';

export const addPicked = (
  picked: unknown,
  details: DetailList | undefined,
  { values, select = (rows) => rows }: Adding = {},
): Promise<void> =>
  bringRows(async () => {
    const posted = Bill.NetVerGetBillCBParams();
    const added = { __lvwcurrowdata: picked, __msgid: COMMAND, ...values };
    for (const [name, value] of Object.entries(added)) posted.set(name, value);
    const envelope = window.getParams(posted, 'bill', 'init', COMMAND);
    const { body } = await postForRows(windowDocument()?.url ?? '', envelope, unasked);
    const list = details?.list;
    if (!list) return;
    const script = body?.callback?.scripttext ?? '';
    const set = declaredRows(script);
    if (!set) return saysWhyNot(script) ? undefined : noRowsCame();
    addCards(form(), details, select(rowsFor(list, set), list));
  });

/** The rows that a script declares first. What it does with them on other clients isn't done here. */
function declaredRows(script: string): RowSet | undefined {
  const [, declared] = new RegExp(`^\\s*var ${ROWS}\\s*=([^]*)$`).exec(firstStatement(script)) ?? [];
  const set = tryLiteral<Partial<RowSet> | null>(declared);
  const { headers, rows } = set ?? {};
  // Servers have no empty lists.
  return headers && rows !== undefined ? { headers, rows: rows ?? [] } : undefined;
}

/** Whether a script that brings no rows tells the user why. */
function saysWhyNot(script: string): boolean {
  try {
    return !script.includes(ROWS) && runServerScript(script);
  } catch {
    return false;
  }
}

/** The columns of both go by the same names, whatever their case. */
function rowsFor({ headers }: ListView, set: RowSet): Cell[][] {
  const places = new Map(set.headers.map(({ name }, place) => [name.toLowerCase(), place]));
  const placeOf = headers.map(({ dbname = '' }) => places.get(dbname.toLowerCase()) ?? -1);
  return set.rows
    .filter(Boolean)
    .map((cells) => headers.map((header, at) => writtenValue(header, (cells[placeOf[at]!] ?? '') as Cell)));
}
