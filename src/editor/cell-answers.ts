/** What follows from choices that go into the rows of a form. */
import type { BillValues } from '@/document/bill-values';
import { listOfField } from '@/document/detail-list';
import { placeOf } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { callbackOf, fieldEvent, tellServer } from '@/document/questions';
import { parseJson } from '@/shell/json';
import type { Cell, Field, FieldCallback } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

/** Tells the server of a choice of several, which may change any field. */
export function tellOfChoices(page: EditorPage, field: Field): Promise<void> | void {
  const event = eventName(field);
  if (!event) return undefined;
  return tellServer(fieldEvent(event), (answer) => {
    if (typeof answer === 'string') return;
    const callback = callbackOf(answer);
    if (callback?.newbill?.groups) window.dealPageData(callback);
    page.updateBillDatasToDatas(answer);
  });
}

/** Asks what a choice in a cell changes in its row. The record of the column says how it is called. */
export function askAboutCell(
  page: EditorPage,
  cell: Field,
  more: BillValues = new Map(),
): Promise<void> | void {
  const { callback } = parseJson<{ callback?: FieldCallback[] }>(cell.typejson) ?? {};
  const name = Array.isArray(callback) ? callback[0]?.procname : undefined;
  if (!name) return undefined;
  const row = Number(cell.rowindex) || 0;
  const values = new Map<string, unknown>([
    ['__sys_msgid', ''],
    ['__rowindex', row],
    ['__cellindex', cell.index],
    ['__msgid', 'sys.listview.cellcallback'],
    ['__callname', name],
    ['__coldbname', name.split('.').pop()!.replace('Change', '')],
    ...more,
  ]);
  const question = {
    event: `${name} ${row}`,
    complete: (posted: Map<string, unknown>) => values.forEach((value, name) => posted.set(name, value)),
  };
  return tellServer(question, (answer) => {
    const changes = callbackOf(answer);
    if (changes?.newbill?.groups) window.dealPageData(changes);
    else if (changes?.newdatas) page.dealLvwDetailData(changes, row);
  });
}

/** A row that was picked for a cell: a product, or a serial number with its text. */
export interface PickedForCell {
  codeProductID?: Cell;
  codeProduct?: Cell;
  src?: Field;
  position?: number;
}

export function takeIntoRow(page: EditorPage, picked: PickedForCell): void {
  const { codeProductID, codeProduct, src, position = -1 } = picked;
  const name = src?.dbname;
  const list = src && listOfField(page, src, position);
  const card = list?.cards[position];
  if (!name || !list || !card) return;
  const headers = list.list?.headers ?? [];
  const place = placeOf(headers, name);
  const take = (place: number, picked: Cell) => {
    if (!list.set(card, place, picked)) return;
    const column = headers[place]?.dbname;
    for (const cell of card.details) if (cell.dbname === column) cell.value = picked as Field['value'];
  };
  take(place, codeProductID || codeProduct);
  // The text of a serial number stands in the next column.
  if (name === 'OriSeralNumber' && place >= 0) take(place + 1, codeProduct);
}
