/** New cell values that the script of an answer names. They are read out of it; the script itself doesn't run. */
import type { EncodedCell } from '@/document/cells';
import { listsOf, shownList } from '@/document/detail-list';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { optionOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { amountPlaces } from '@/document/numbers';
import { CELL_UPDATE } from '@/document/questions';
import { readCall, readLiteral, split } from '@/shell/literals';
import type { Cell } from '@/shell/page-document';
import { withDecimals } from './card-columns';
import { form } from './editor-script';

/** Stands in answers that only renew the rows. */
const RENEWAL = "$('#NextProc');";

export const holdsCellUpdates = (script: string) => script.includes(CELL_UPDATE) || script.includes(RENEWAL);

/** New cells by the names of their columns. */
export type NewCells = Map<string, Cell>;

/** The new cells of each row, the rows in order. On pages with one list it may have any name. */
export function readCellUpdates(script: string, list?: string): Map<number, NewCells> {
  const updates = new Map<number, NewCells>();
  for (const statement of split(script, ';')) {
    const call = readCall(statement);
    if (call?.name !== CELL_UPDATE) continue;
    const args = call.args.map(readLiteral);
    const [name, row, column, value] = window.SVR_UpdateCellsValue?.(...args) ?? args;
    if (list !== undefined && name !== list) continue;
    const place = Number(Array.isArray(row) ? row[0] : row);
    if (!Number.isInteger(place) || place < 0) continue;
    updates.set(place, (updates.get(place) ?? new Map()).set(String(column), value as Cell));
  }
  const inOrder = [...updates];
  inOrder.sort(([one], [other]) => one - other);
  return new Map(inOrder);
}

/** What a server script says of a cell: its row, its column and what it holds now, maybe with other options. */
type CellUpdate = (name: string, rows: unknown, column: string, given: Cell | EncodedCell) => void;

/** For private scripts: takes a new cell of a row. Only what the row's card shows changes. */
export const updateCardCell: CellUpdate = (name, rows, column, given) =>
  updateCell(name, rows, column, given, ({ details, infos: { pName, pInfos, pNum } }) => [
    ...details,
    ...pInfos,
    pNum,
    pName,
  ]);

/** The same for what can be edited on the card. */
export const updateFieldCell: CellUpdate = (name, rows, column, given) =>
  updateCell(name, rows, column, given, ({ details, infos }) => [...details, infos.pNum]);

/** The same, where a choice that isn't among the new options is none. */
export const updateEditedCell: CellUpdate = (name, rows, column, given) =>
  updateFieldCell(name, rows, column, withoutLostChoice(given));

/** The same, but for the quantity. */
export const updateEnteredCell: CellUpdate = (name, rows, column, given) =>
  updateCell(name, rows, column, withoutLostChoice(given), ({ details }) => details);

/** The same, where any choice counts. An amount that comes alone gets the decimals of its column. */
export const updateAmountCell: CellUpdate = (name, rows, column, given) => {
  const write = (cell: CardField, value: Cell) =>
    cell.uitype === 'moneybox' && !isRecord(given) ? withDecimals(value, amountPlaces(cell)) : value;
  updateCell(name, rows, String(column), given, ({ details }) => details, write);
};

function withoutLostChoice(given: Cell | EncodedCell): Cell | EncodedCell {
  const { fieldvalue, source } = recordOf(given);
  return source && !optionOf(source, fieldvalue) ? { source, fieldvalue: '' } : given;
}

/** The same for what stands on the card beside its title and its quantity; a record is meant for what can be edited. */
export const updateShownCell: CellUpdate = (name, rows, column, given) => {
  updateCell(name, rows, column, given, ({ details, infos }) =>
    isRecord(given) ? details : [...details, ...infos.pInfos],
  );
};

const isRecord = (given: Cell | EncodedCell): given is EncodedCell =>
  typeof given === 'object' && given !== null;

const recordOf = (given: Cell | EncodedCell): EncodedCell =>
  isRecord(given) ? { fieldvalue: '', ...given } : {};

/** A 0 that isn't among the options takes a choice back. */
const isNoChoice = ({ uitype = '', source, value }: CardField) =>
  ['linkbox', 'selectbox'].includes(uitype) && String(value) === '0' && !optionOf(source, value);

function updateCell(
  ...[name, rows, column, given, cellsOf, write = (_cell, value) => value]: [
    ...Parameters<CellUpdate>,
    cellsOf: (card: DetailCard) => CardField[],
    write?: (cell: CardField, value: Cell) => Cell,
  ]
): void {
  const page = form();
  const list = listsOf(page).find(({ field }) => field.dbname === name) ?? shownList(page);
  const card = list.cards[Number(Array.isArray(rows) ? rows[0] : String(rows).split(',')[0])];
  if (!card) return;
  const { fieldvalue = given as Cell, source } = recordOf(given);
  for (const cell of cellsOf(card).filter(({ dbname }) => dbname === column)) {
    if (source) cell.source = source;
    const value = write(cell, fieldvalue);
    showValue(cell, value);
    if (isNoChoice(cell)) cell.text = '';
    if (list.field.dbname === name) list.set(card, column, value, source);
  }
}
