/** What follows from choices on the forms of production: plans of processes, reports of work and their rows. */
import { listOfField } from '@/document/detail-list';
import { placeOf } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isProcessReport } from '@/document/known-forms';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage } from '@/frame/reply-steps';
import { addressValue } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { stored } from '@/shell/native';
import type { CallbackRecord, Cell, Field, FieldCallback } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { callbackOf, fieldEvent, tellServer } from '@/document/questions';

/** The fields of a form; those with children are looked through, not at. */
const innerFields = ({ bill }: EditorPage): Field[] =>
  fieldsOf(bill.groups).flatMap((field) => (field.children?.length ? field.children : field));

const namedLike = (page: EditorPage, name: string) =>
  innerFields(page).filter(({ dbname }) => dbname?.toLowerCase() === name.toLowerCase());

/** A chosen category is known to the form before the server is asked. */
export function takeProcess(page: EditorPage, field: Field): Promise<void> | void {
  if (field.dbname === 'CateName') {
    for (const category of namedLike(page, 'Cateid')) category.value = field.value;
  }
  const event = eventName(field);
  if (!event) return undefined;
  return tellServer(fieldEvent(event), (answer) => {
    if (typeof answer === 'string') return;
    const callback = callbackOf(answer);
    if (callback?.newbill?.groups) window.dealPageData(callback);
    page.updateBillDatasToDatas(answer);
  });
}

const REPORT_ROWS = 'ProcessInfoListView';
const reportRows = ({ bill }: EditorPage) => fieldNamed(fieldsOf(bill.groups), REPORT_ROWS)?.listview;

/** Asks what a choice in a cell changes in its row. The record of the column says how it is called. */
export function askAboutCell(page: EditorPage, cell: Field): Promise<void> | void {
  const { callback } = parseJson<{ callback?: FieldCallback[] }>(cell.typejson) ?? {};
  const name = Array.isArray(callback) ? callback[0]?.procname : undefined;
  if (!name) return undefined;
  const row = Number(cell.rowindex) || 0;
  const datas: [string, unknown][] = [
    ['__sys_msgid', ''],
    ['__rowindex', row],
    ['__cellindex', cell.index],
    ['__msgid', 'sys.listview.cellcallback'],
    ['__callname', name],
    ['__coldbname', name.split('.').pop()!.replace('Change', '')],
  ];
  const list = isProcessReport(page.topbar.topbarTitle) ? reportRows(page) : undefined;
  if (list) {
    datas.push(['__lvwheaders', JSON.stringify(list.headers)]);
    datas.push(['__currrowdata', JSON.stringify(list.rows[row])]);
  }
  const question = {
    event: `${name} ${row}`,
    complete: (posted: Map<string, unknown>) => datas.forEach(([name, value]) => posted.set(name, value)),
  };
  return tellServer(question, (answer) => {
    const changes = callbackOf(answer);
    if (changes?.newbill?.groups) window.dealPageData(changes);
    else if (changes?.newdatas) page.dealLvwDetailData(changes, row);
  });
}

/** New cells of one row of a process report. */
export function takeCells(page: EditorPage, { newdatas }: CallbackRecord, row: number): void {
  const list = isProcessReport(page.topbar.topbarTitle) ? reportRows(page) : undefined;
  const cells = list?.rows[row];
  if (!cells) return;
  page.details.writeCards();
  for (const { celldbname, newvalue } of newdatas ?? []) {
    const name = celldbname.toLowerCase();
    const place = list.headers.findIndex(({ dbname }) => dbname?.toLowerCase() === name);
    if (place >= 0) cells[place] = newvalue;
  }
  window.dealListview?.(page, page.bill.groups ?? []);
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

/** Opens the page on which the wages of a process are shared out. */
export function openWageShare(page: EditorPage, field: Field): Promise<void> | void {
  if (isBusy()) return undefined;
  const last = (name: string) => addressValue(namedLike(page, name).pop()?.value);
  const process = fieldsOf(page.bill.groups)
    .filter(({ dbname }) => dbname === 'WFPAID' || dbname === 'wfpaid')
    .pop();
  const query =
    `?cateIds=${last('Cateid')}&TaskId=${last('taskId')}` +
    `&wsRole=${addressValue(field.value)}&wfpId=${addressValue(process?.value || process?.defvalue)}`;
  const [own = ''] = (windowDocument()?.url ?? '').split('?');
  const url = own.replace('ProcessReport_Mobile.ashx', `ProcessReportWageShareRole_Mobile.ashx${query}`);
  const envelope = JSON.stringify({ ...field, model: 'bill', action: 'init', session: stored('session') });
  return runCommand({ url, envelope, button: {} }, [nothingCame, opensPage]);
}
