/** What the work of a person costs: the price follows from a code that is picked on the card, the total from the hours. */
import { cellContent } from '@/document/cells';
import { type DetailList, listOfField } from '@/document/detail-list';
import type { CardField } from '@/document/detail-rows';
import { optionOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { fixedDecimals, readNumber, withoutNoise, writtenValue } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { isOnlyTouched } from '@/editor/input-end';
import { readRule } from '@/fields/fill-rule';
import type { LinkRecord } from '@/fields/link-address';
import type { CallbackRecord, Cell, Field } from '@/shell/page-document';
import { report } from './report-rows';

/** A row that was picked for a field of a card. */
interface Picked extends Record<string, unknown> {
  src?: LinkRecord;
  position?: number;
}

type Cells = Map<string | undefined, CardField>;

/** The fields of a worker's card by their names, if it is one on which this field stands. */
function cellsAround(field: Field | undefined, position = -1): Cells | undefined {
  const { workers } = report();
  if (!field || listOfField(report(), field, position) !== workers) return undefined;
  return new Map(workers.cards[position]!.details.map((cell) => [cell.dbname, cell]));
}

const numberIn = (cells: Cells, name: string) => readNumber(cells.get(name)?.value as Cell as string) || 0;

function showTotal(cells: Cells, hasOwnPlaces: boolean): void {
  const total = cells.get('TotalPrice');
  if (!total) return;
  const product = withoutNoise(numberIn(cells, 'UnitPrice') * numberIn(cells, 'WorkHour'));
  const places = Bill.dot.money;
  if (!places) showValue(total, product);
  else if (hasOwnPlaces && Bill.isSupportFormatNumber(total)) showValue(total, writtenValue(total, product));
  else showValue(total, fixedDecimals(product, places));
}

export function takePick({ src, position, ...row }: Picked): void {
  const cells = cellsAround(src, position);
  if (!cells) return;
  if (src!.dbname === 'UserId') {
    // Everybody has prices of his own.
    for (const name of ['WorkPriceDetailId', 'WorkUnit', 'WorkType', 'UnitPrice', 'TotalPrice']) {
      const cell = cells.get(name);
      if (cell) showValue(cell, '');
    }
  } else if (src!.dbname === 'WorkPriceDetailId') {
    dropLimit(cells);
    takePrice(cells, row, src!.autocomplete?.returndatacols || 'UnitPrice=Price');
    showTotal(cells, true);
    window.mxFeildChangeCallback(src!, position!);
  }
}

/** The limit was for another price. Until the server has named the new one, that of the column holds. */
function dropLimit(cells: Cells): void {
  const hours = cells.get('WorkHour');
  if (!hours?.isMaxLate) return;
  const column = report().workers.list?.headers.find(({ dbname }) => dbname === 'WorkHour');
  Object.assign(hours, { max: column?.max, isMaxLate: false });
}

function takePrice(cells: Cells, row: Record<string, unknown>, rule: string): void {
  const valueOf = (column: string) => (cellContent(row[column]).value ?? '') as Cell;
  for (const { field, text, value = '' } of readRule(rule)) {
    const cell = field === undefined ? undefined : cells.get(field);
    if (!cell) continue;
    showValue(cell, text === undefined ? writtenValue(cell, valueOf(value)) : valueOf(value));
    if (text !== undefined) cell.text = valueOf(text) as Field['text'];
  }
  for (const [name, column] of [
    ['WorkUnit', 'Unit'],
    ['WorkType', 'WorkTypeID'],
  ] as const) {
    const cell = cells.get(name);
    const option = optionOf(cell?.source, valueOf(column));
    if (option) showValue(cell!, option.v as Cell);
  }
}

/** An input has ended: the total follows from the hours, and from a price that was changed. */
export function takeEntry(field: Field, position?: number): void {
  const isNewPrice = field.dbname === 'UnitPrice' && !isEmpty(field.value) && !isOnlyTouched(field);
  const cells = (field.dbname === 'WorkHour' || isNewPrice) && cellsAround(field, position);
  if (cells) showTotal(cells, false);
}

/** The server says how much work there can be at a price. */
export function takeLimit(values: CallbackRecord['newdatas'], position: number, list?: DetailList): void {
  const limit = values?.find(({ celldbname }) => celldbname === 'maxnum');
  const card = list === report().workers && list.cards[position];
  if (!limit || !card) return;
  for (const cell of card.details) {
    if (cell.dbname === 'WorkHour') Object.assign(cell, { max: Number(limit.newvalue), isMaxLate: true });
  }
  list.set(card, 'MaxNum', limit.newvalue);
}
