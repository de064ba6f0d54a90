/**
 * Rows join the lists of a construction report, and leave them. Workers are added by hand; materials and machines are
 * picked on pages of their own, and the server makes rows of them.
 */
import { AxiosError } from 'axios';
import { plainCell } from '@/document/cells';
import type { RowSet } from '@/document/default-hooks';
import type { DetailList } from '@/document/detail-list';
import { writtenValue } from '@/document/numbers';
import { addCards } from '@/editor/detail-cards';
import { form } from '@/editor/editor-script';
import { type AddRecord, bringRows } from '@/editor/row-adding';
import type { PendingDelete } from '@/editor/row-deleting';
import { fillFromBill } from '@/fields/link-address';
import { isBusy } from '@/frame/commands';
import { split, tryLiteral } from '@/shell/literals';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import type { ConstructionReport } from './construction-report';

export const report = () => form() as ConstructionReport;

export function addWorker(): void {
  const { workers } = report();
  if (workers.list) addCards(report(), workers, [workers.list.headers.map(() => '')]);
}

/** Without a block, the card goes whose buttons were uncovered. */
export function removeRow(block?: PendingDelete): void {
  const { card, list } = block ?? report().delateDetailsItem;
  const meant = list?.current(card);
  if (!list || !meant) return;
  list.remove([meant]);
  report().hideDetailInfoBox();
  report().numberCards();
}

// Picking

/** The machines that are listed already; the page to pick on leaves them out. */
function listedMachines({ list }: DetailList): string {
  const place = list?.headers.findIndex(({ dbname }) => dbname === 'ListID') ?? -1;
  return place < 0 ? '' : (list!.rows ?? []).map((row) => plainCell(row[place]) ?? '').join(',');
}

export function pickRows(record: AddRecord = {}): Promise<void> | void {
  const url = fillFromBill((record as Field).htmlattrs ?? '');
  // While one page to pick on opens, no other does.
  if (!url || isBusy()) return undefined;
  const page = report();
  const isMachine = record.dbname === 'ScanfButtonSB';
  page.addProductType = isMachine ? '2' : '1';
  const NotExis = isMachine && listedMachines(page.machines);
  return page.sdSelect({ ...record, url, ...(NotExis && { NotExis }) } as AddRecord);
}

/** They go into the list for which they were picked, also when others are being picked by then. */
export function addPicked(rows: unknown): Promise<void> {
  const { addProductType } = report();
  return bringRows(async () => {
    const values = Bill.NetVerGetBillCBParams();
    const picked = { __lvwcurrowdata: rows, __msgid: 'ListViewRowAdd', addProductType };
    for (const [name, value] of Object.entries(picked)) values.set(name, value);
    const envelope = window.getParams(values, 'bill', 'init', 'ListViewRowAdd');
    const answer = await post<PageDocument | undefined>(windowDocument()?.url ?? '', envelope);
    if (!addProductType) return;
    const set = declaredRows(answer?.body?.callback?.scripttext);
    if (!set) throw new AxiosError('No rows have come');
    const list = addProductType === '1' ? report().details : report().machines;
    if (list.list) addCards(report(), list, rowsFor(list.list, set));
  });
}

/** The rows that a script declares first. What it does with them on other clients isn't done here. */
function declaredRows(script = ''): RowSet | undefined {
  const [, declared] = /^\s*var __js_v_vr1\s*=([^]*)$/.exec(firstStatement(script)) ?? [];
  const set = tryLiteral<Partial<RowSet> | null>(declared);
  return set?.headers && set.rows ? (set as RowSet) : undefined;
}

function firstStatement(script: string): string {
  try {
    return split(script, ';')[0]!;
  } catch {
    return '';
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
