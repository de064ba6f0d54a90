/** Prices of lines as the server has worked them out: for another customer, or for another quantity. */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { DetailCard } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';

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
  /** The cards go on showing what they did. It doesn't count any more. */
  staysUnseen?: boolean;
}

/** Takes prices into the lines, or only into that of one card. */
export function takeLinePrices(
  { key, columns, staysUnseen }: PricedLines,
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
  for (const [at, row] of toRaw(details.rows).entries()) {
    const card = shown.get(at);
    const number = Math.abs(Number(plainCell(row?.[placeOf(key)])));
    if (!row || !number || (only && card !== toRaw(only))) continue;
    for (const line of (lines as LinePrices[]).filter(({ Id }) => Number(Id) === number)) {
      for (const column of columns) {
        const place = placeOf(column);
        const price = written(column, line[column]);
        if (place < 0 || price === undefined) continue;
        row[place] = price;
        const field = staysUnseen && fieldNamed(card?.details, headers[place]!.dbname);
        if (field) field.outdated = field.value;
      }
    }
  }
  if (staysUnseen) form().sumvUpdate();
  else window.dealListview?.(form(), bill.groups ?? []);
}

/** With the decimals of its kind. A quantity stands as it is, and only if there is one. */
function written(column: Column, value: Price | null | undefined): Price | undefined {
  if (isEmpty(value)) return undefined;
  if (column === 'Num1') return isSet(value) ? value : undefined;
  const { pricebit, moneybit } = windowDocument()?.header ?? {};
  const places = column.startsWith('Price') ? pricebit?.sale : moneybit;
  return places === undefined ? value : Bill.FormatNumber(value, places);
}
