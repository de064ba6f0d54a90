/** For tests: the numbers of a quoted line, which fit together. */
import type { Cell } from '@/shell/page-document';

export type Values = Record<string, Cell>;

export const quotedValues = {
  id: 7,
  num1: 3,
  price1: 100,
  discount: 0.9,
  priceAfterDiscount: 90,
  priceIncludeTax: 113,
  priceAfterTax: 101.7,
  priceAfterTaxClone: 101.7,
  taxRate: 13,
  includeTax: 0,
  moneyBeforeTax: 270,
  taxValue: 35.1,
  money1: 305.1,
};
