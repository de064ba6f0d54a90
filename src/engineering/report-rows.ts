/**
 * Rows join the lists of a construction report, and leave them. Workers are added by hand; materials and machines are
 * picked on pages of their own, and the server makes rows of them.
 */
import { plainCell } from '@/document/cells';
import type { DetailList } from '@/document/detail-list';
import { addCards } from '@/editor/detail-cards';
import { form } from '@/editor/editor-script';
import type { AddRecord } from '@/editor/row-adding';
import type { PendingDelete } from '@/editor/row-deleting';
import { fillFromBill } from '@/fields/link-address';
import { isBusy } from '@/frame/commands';
import type { Field } from '@/shell/page-document';
import type { ConstructionReport } from './construction-report';
import { addPicked } from './picked-rows';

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
export function takePicked(rows: unknown): Promise<void> {
  const { addProductType, details, machines } = report();
  const lists = { '': undefined, '1': details, '2': machines };
  return addPicked(rows, lists[addProductType], { values: { addProductType } });
}
