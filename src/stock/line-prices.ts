/** Another customer has other prices: the server names those of each line. */
import { plainCell } from '@/document/cells';
import { form } from '@/editor/editor-script';
import { isSet } from '@/document/values';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

interface LinePrices {
  /** The number of the line; rows may have it with a minus. */
  Id: number | string;
  Num1?: number | string;
  PriceIncludeTax?: number | string;
  PriceAfterTax?: number | string;
  Money1?: number | string;
  MoneyAfterTax?: number | string;
}

const prices = ['PriceIncludeTax', 'PriceAfterTax'] as const;
const amounts = ['Money1', 'MoneyAfterTax'] as const;

export function takeLinePrices(lines?: LinePrices[] | null): void {
  const { details, bill } = form();
  const { list, rows } = details;
  if (!lines || !list?.headers || !rows.length) return;
  const { pricebit, moneybit } = windowDocument()?.header ?? {};
  const names = list.headers.map(({ dbname = '' }) => dbname.toLowerCase());
  const placeOf = (column: string) => names.indexOf(column.toLowerCase());
  const numberOf = (row: Cell[]) => Math.abs(Number(plainCell(row?.[placeOf('mxid')]))) || 0;
  details.writeCards();
  for (const line of lines) {
    for (const row of rows.filter((row) => numberOf(row) && numberOf(row) === Number(line.Id))) {
      const set = (column: string, value: Cell) => {
        if (placeOf(column) >= 0) row[placeOf(column)] = value;
      };
      const write = (column: (typeof prices | typeof amounts)[number], places?: number | string) =>
        set(column, places === undefined ? line[column] : Bill.FormatNumber(line[column], places));
      if (isSet(line.Num1)) set('num1', line.Num1);
      for (const column of prices) write(column, pricebit?.sale);
      for (const column of amounts) write(column, moneybit);
    }
  }
  window.dealListview?.(form(), bill.groups ?? []);
}
