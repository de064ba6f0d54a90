/** Prices of lines as the server has worked them out: for another customer, or for another quantity. */
import { reactive, toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { DetailCard } from '@/document/detail-rows';
import { isEmpty, isSet } from '@/document/values';
import { focusedField } from '@/fields/present-fields';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';
import { isBeingTyped, showAnswered } from './kept-fields';

type Price = number | string;

/** What the server says of a line; what it leaves out stays. */
export interface LinePrices {
  /** The number of the line; rows may have it with a minus. */
  Id: Price;
  Num1?: Price;
  PriceIncludeTax?: Price;
  PriceAfterTax?: Price;
  Money1?: Price;
  MoneyAfterTax?: Price;
  PriceAfterTaxClone?: Price;
  Price1?: Price;
  PriceAfterDiscount?: Price;
  MoneyBeforeTax?: Price;
  TaxValue?: Price;
  SuggestSalePrice?: Price;
  TSuggestSalePrice?: Price;
}

type Column = Exclude<keyof LinePrices, 'Id'>;

/** What a form takes of them. */
export interface PricedLines {
  /** The column with the number of the line. */
  key: 'id' | 'mxid';
  /** Lists write their names with small letters, too. */
  columns: readonly Column[];
  /** Of these, a 0 says nothing. */
  neverFree?: readonly Column[];
  /** The cards aren't made anew: their quantities may still be typed. */
  keepsCards?: boolean;
}

/** Takes prices into the lines, or only into that of one card. */
export function takeLinePrices(
  { key, columns, neverFree = [], keepsCards }: PricedLines,
  lines: readonly LinePrices[] | null | undefined,
  only?: DetailCard,
): void {
  const { details, bill } = form();
  const headers = details.list?.headers;
  if (!Array.isArray(lines) || !headers || !details.rows.length) return;
  details.writeCards();
  const names = headers.map(({ dbname = '' }) => dbname.toLowerCase());
  const placeOf = (column: string) => names.indexOf(column.toLowerCase());
  const shown = new Map<number, DetailCard>();
  details.places().forEach((place, card) => shown.set(place, card));
  const typed = typedPrice(columns);
  for (const [at, row] of toRaw(details.rows).entries()) {
    const card = shown.get(at);
    const number = Math.abs(Number(plainCell(row?.[placeOf(key)])));
    if (!row || !number || (only && card !== toRaw(only))) continue;
    // What was typed stands, with all that follows from it.
    if (typed && card?.details.some((field) => toRaw(field) === typed)) continue;
    for (const line of (lines as LinePrices[]).filter(({ Id }) => Number(Id) === number)) {
      for (const column of columns) {
        const place = placeOf(column);
        const price = written(column, line[column]);
        const isUnknown = price === undefined || (neverFree.includes(column) && Number(line[column]) === 0);
        if (place < 0 || isUnknown) continue;
        row[place] = price;
        if (keepsCards && card) showPrice(reactive(card), headers[place]!.dbname, price);
      }
    }
  }
  if (keepsCards) form().sumvUpdate();
  else window.dealListview?.(form(), bill.groups ?? []);
}

/** The price that somebody is typing. */
function typedPrice(columns: readonly Column[]): Field | undefined {
  const control = focusedField();
  if (!isBeingTyped(control)) return undefined;
  const name = control.datas.dbname?.toLowerCase();
  const isPrice = columns.some((column) => column !== 'Num1' && column.toLowerCase() === name);
  return isPrice ? toRaw(control.datas) : undefined;
}

function showPrice({ details, infos }: DetailCard, column: string | undefined, price: Price): void {
  for (const field of [...details, ...infos.pInfos]) if (field.dbname === column) showAnswered(field, price);
}

/** With the decimals of its kind. A quantity stands as it is, and only if there is one. */
function written(column: Column, value: Price | null | undefined): Price | undefined {
  if (isEmpty(value)) return undefined;
  if (column === 'Num1') return isSet(value) ? value : undefined;
  const { pricebit, moneybit } = windowDocument()?.header ?? {};
  const places = column.startsWith('Price') ? pricebit?.sale : moneybit;
  return places === undefined ? value : Bill.FormatNumber(value, places);
}
