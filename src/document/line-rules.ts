/**
 * What follows when a number of a line changes, told as a table. One engine works it out, be the line a form or the row
 * of a card.
 */
import { windowDocument } from '@/shell/surface';
import { arithmetic } from './expressions';

/** The decimals of a result: those of the document for its kind, or those that the column's event names. */
export type Places = 'money' | 'number' | 'price' | 'salePrice' | 'asCalled';

/** Halves go up, or to the even digit. */
type Formula = readonly [formula: string, places: Places, rounding?: 'half to even'];

/** The columns that follow, in order: a later formula counts with the results of those before. */
export type Follows = Record<string, Formula>;

/** For each changed column, those that follow. */
export type Rules = Record<string, Follows>;

export type Results = Record<string, string | number>;

/**
 * Works out what follows, from the numbers of the line. What has no finite result is left out, unless the line says what
 * stands for no number at all.
 */
export function follow(
  follows: Follows,
  number: (column: string) => number,
  called?: number,
  noNumber?: string,
): Results {
  const results: Results = {};
  const operand = (name: string) => (name in results ? Number(results[name]) : number(name));
  for (const [column, [formula, places, rounding]] of Object.entries(follows)) {
    const result = arithmetic(formula, operand);
    const write = rounding ? Bill.FormatRound : Bill.FormatNumber;
    if (Number.isFinite(result)) results[column] = write(result!, decimals(places, called));
    else if (Number.isNaN(result) && noNumber !== undefined) results[column] = noNumber;
  }
  return results;
}

export function decimals(places: Places, called = 0): number {
  const { moneybit, numberbit, pricebit } = windowDocument()?.header ?? {};
  const known = {
    money: moneybit,
    number: numberbit,
    price: pricebit?.store,
    salePrice: pricebit?.sale,
    asCalled: called,
  };
  return Number(known[places]) || 0;
}
