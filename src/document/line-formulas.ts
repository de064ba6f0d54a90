/** Values of a detail line that the phone works out by itself while the user types on the line's card. */
import { toRaw } from 'vue';
import { readCall, tryLiteral } from '@/shell/literals';
import type { Cell, Field } from '@/shell/page-document';
import { postsAs } from './cells';
import { shownList } from './detail-list';
import type { CardField, DetailCard, DetailLine } from './detail-rows';
import { eventName } from './field-callback';
import { optionOf } from './form-fields';
import { isEmpty } from './values';

/** How a column's event asks for it: `client:HandleFieldFormul("num1",2)`. */
export interface FormulaCall {
  /** The column that has changed. */
  column: string;
  /** The decimals of what follows from it. */
  places?: number;
  formula?: string;
  /** The line stands on the form, not on a page of its own. */
  isOnForm?: boolean;
}

/** What the event of a field asks the phone to work out; nothing for any other event. */
export function formulaCall(field: Field): FormulaCall | undefined {
  const call = readCall((eventName(field) ?? '').split('client:').join(''));
  if (call?.name !== 'HandleFieldFormul') return undefined;
  const args = call.args.map((arg) => tryLiteral(arg));
  return typeof args[0] === 'string' ? callOf(...(args as FormulaArguments)) : undefined;
}

export type FormulaArguments = [column: string, places?: number, formula?: string, isOnForm?: unknown];

/** The arguments of the event, as a record. */
export function callOf(...[column, places, formula, isOnForm]: FormulaArguments): FormulaCall {
  return { column, places, formula, isOnForm: Boolean(isOnForm) };
}

/** Cells by the names of their columns. */
export type Cells = Record<string, Cell>;

/** Writes cells into a row, and into its card where that shows them. The field being typed into stays as it is. */
export function writeCells(line: DetailLine, card: DetailCard, cells: Cells, typedInto: Field): void {
  for (const column of Object.keys(cells)) line.set(column, cells[column]);
  const follows = (field: CardField) =>
    Object.prototype.hasOwnProperty.call(cells, field.dbname ?? '') && toRaw(field) !== toRaw(typedInto);

  const { pNum, pInfos } = card.infos;
  for (const field of [pNum, ...card.details].filter(follows)) showValue(field, cells[field.dbname!]);
  for (const field of pInfos.filter(follows)) {
    field.value = field.text = shownText(field, cells[field.dbname!] as Field['value']);
  }
}

/** Writes what was entered on the card at a position into its row. */
export function writeEntry(field: Field, position = -1): void {
  const { line } = shownList(window.newApp ?? {}).lineAt(position) ?? {};
  const column = formulaCall(field)?.column ?? field.dbname ?? '';
  line?.set(column, field.value ?? '');
}

/** Gives a field a value, with the text that stands for it. The name of a link is known only to whoever has set it. */
export function showValue(field: Field, value: Cell): void {
  const isNamed = field.uitype === 'linkbox' && !isEmpty(value) && postsAs(field.value, value);
  field.value = value as Field['value'];
  if (!isNamed) field.text = shownText(field, field.value);
}

/** A choice shows the name of its option. */
function shownText({ source }: Field, value: Field['value']): Field['value'] {
  return optionOf(source, value)?.n ?? value;
}
