/** What the server is told of single rows of a list: to open one on a page of its own, or to delete some. */
import type { Cell, ColumnHeader, Field, ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import type { BillValues } from './bill-values';
import { plainCell } from './cells';
import { isEmpty } from './values';

/** The text in which a cell goes out. */
export function cellText(cell: Cell): string | undefined {
  const value = plainCell(cell);
  return isEmpty(value) ? undefined : String(value);
}

/** Asks for the page on which a row is edited. The page that has changed the row may know its cells better. */
export function rowToEdit(
  { headers, rows, clientlvwsign, ui }: ListView,
  place: number,
  cellOf = (_header: ColumnHeader, cell: Cell): Cell => cell,
): BillValues {
  const values: BillValues = new Map<string, unknown>([
    ['__msgid', 'SysBillMobileShowMoreEditPage'],
    ['__srclistheaders', JSON.stringify(headers)],
    ['__clientwinid', currentWindow()?.id],
    ['__clientlvwsign', clientlvwsign],
    ['__selectlistid', 0],
    ['__isupdatedModel', 1],
    ['__listrowindex', place],
  ]);
  headers.forEach((header, column) => {
    const { dbname = '' } = header;
    const value = cellText(cellOf(header, rows[place]?.[column]));
    values.set(dbname, value);
    if (dbname === ui?.mobileaddlinkkey) values.set('__selectlistid', value);
  });
  return values;
}

/** A row by the names of its columns. */
function recordOf(list: ListView | undefined, row: Cell[] | undefined): Record<string, Cell> {
  const record: Record<string, Cell> = {};
  if (row) list?.headers.forEach(({ dbname = '' }, place) => (record[dbname] = row[place]));
  return record;
}

function deletion(
  __msgId: string,
  field: Field | undefined,
  rows: Record<string, Cell> | Record<string, Cell>[],
): Record<string, unknown> {
  const [last = {}] = [rows].flat().slice(-1);
  const key = plainCell(last.id ?? last.ID);
  return {
    listviewid: field?.dbname,
    ...(key !== undefined && { keyfieldvalue: key }),
    currrowdata: JSON.stringify(rows),
    buttontext: '删除',
    __msgId,
  };
}

export const rowToDelete = (field: Field | undefined, row: Cell[] | undefined) =>
  deletion('sys.listview.handlebtnclick', field, recordOf(field?.listview, row));

export const rowsToDelete = (field: Field | undefined, rows: (Cell[] | undefined)[]) =>
  deletion(
    'MobileBatchDelete',
    field,
    rows.map((row) => recordOf(field?.listview, row)),
  );
