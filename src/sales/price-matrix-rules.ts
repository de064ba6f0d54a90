/** What follows from each number of a quoted line: prices, discount, tax and totals. */
import type { Follows, Results, Rules } from '@/document/line-rules';
import { even, finalPrice, ofFinalPrice, ofUntaxedTotal, purchaseTotal, TAXED, taxRule, untaxedPrices } from './line-matrix'; // prettier-ignore
import { windowDocument } from '@/shell/surface';
import type { MatrixKind } from './price-matrix';

/** One number: in another order, halves would fall to the other side. */
const TAX = '(@taxRate*0.01)';
/** With tax and discount. */
const GROSS = '@priceIncludeTax*@discount*@num1';
const UNTAXED = `@priceIncludeTax/${TAXED}*@discount*@num1`;

const totals: Follows = {
  moneyBeforeTax: ['@price1*@discount*@num1', 'asCalled'],
  money1: [`@price1*${TAXED}*@discount*@num1`, 'asCalled', even],
  taxValue: [`@price1*@discount*@num1*${TAX}`, 'asCalled'],
};

const taxOfPrice: Follows = { taxValue: [`${UNTAXED}*${TAX}`, 'asCalled'] };

const untaxedTotal: Follows = { moneyBeforeTax: [`${GROSS}/${TAXED}`, 'asCalled'] };

export const priceRules: Rules = {
  pricejy: purchaseTotal,
  num1: {
    ...purchaseTotal,
    tsuggestsaleprice: ['@suggestsaleprice*@num1', 'salePrice'],
    ...totals,
  },
  price1: {
    priceAfterDiscount: ['@price1*@discount', 'salePrice'],
    priceIncludeTax: [`@price1*${TAXED}`, 'salePrice'],
    ...finalPrice(`@price1*${TAXED}*@discount`),
    ...totals,
  },
  discount: {
    priceAfterDiscount: ['@price1*@discount', 'salePrice'],
    ...finalPrice('@priceIncludeTax*@discount'),
    ...totals,
    money1: [GROSS, 'asCalled', even],
  },
  priceIncludeTax: {
    ...untaxedPrices,
    ...finalPrice('@priceIncludeTax*@discount'),
    moneyBeforeTax: [UNTAXED, 'asCalled'],
    money1: [GROSS, 'asCalled', even],
    ...taxOfPrice,
  },
  // The row has the typed price with its decimals.
  priceAfterTax: {
    ...ofFinalPrice('priceAfterTax', 'priceAfterTaxClone'),
    ...taxOfPrice,
    priceAfterTax: ['@priceAfterTax', 'salePrice'],
  },
  priceAfterTaxClone: { ...ofFinalPrice('priceAfterTaxClone', 'priceAfterTax'), ...taxOfPrice },
  taxRate: {
    priceIncludeTax: [`@price1*${TAXED}`, 'salePrice'],
    ...finalPrice('@priceIncludeTax*@discount'),
    money1: [GROSS, 'asCalled'],
    ...untaxedTotal,
    taxValue: [`${GROSS}-@moneyBeforeTax`, 'asCalled'],
  },
  taxRateIncluded: {
    ...untaxedPrices,
    ...untaxedTotal,
    taxValue: [`@money1-${GROSS}/${TAXED}`, 'asCalled'],
  },
  moneyBeforeTax: { ...ofUntaxedTotal, taxValue: [`@moneyBeforeTax*${TAX}`, 'asCalled'] },
  money1: {
    moneyBeforeTax: [`@money1/${TAXED}`, 'asCalled'],
    priceAfterDiscount: [`@money1/${TAXED}/@num1`, 'salePrice'],
    ...finalPrice('@money1/@num1'),
    price1: [`@money1/${TAXED}/@num1/@discount`, 'salePrice'],
    priceIncludeTax: ['@money1/@num1/@discount', 'salePrice'],
    taxValue: [`@money1/${TAXED}*${TAX}`, 'asCalled'],
  },
};

const purchase = ['pricejy', 'tpricejy'];
const amounts = ['moneyBeforeTax', 'money1', 'taxValue'];
/** What a row takes of a price that was typed on its card, beside that price. */
export const pricesOfRow = [
  'priceAfterTaxClone',
  'priceIncludeTax',
  'price1',
  'priceAfterDiscount',
  ...amounts,
];

/** What a line of a quotation or of an offer holds, whatever follows from it. */
export const quotedLine = {
  // Without their decimals, prices would be cut to whole numbers.
  accepts: () => Boolean(windowDocument()?.header.pricebit),
  quantity: 'num1',
  startsWithFormula: true,
  keepsDecimals: true,
  others: ['priceAfterDiscount', 'taxValue'],
  zeros: [...purchase, 'suggestsaleprice', 'tsuggestsaleprice'],
  given: ['includeTax', 'id'],
  row: ['id', 'num1', 'discount', 'taxRate', 'includeTax', 'priceAfterTax', ...pricesOfRow, ...purchase],
} satisfies Partial<MatrixKind>;

export const lineOfQuotation: MatrixKind = {
  ...quotedLine,
  rules: priceRules,
  ruleFor: taxRule,
  noNumber: '0',
  rowTakes: {
    num1: ['num1', 'tpricejy', ...amounts],
    priceAfterTax: ['priceAfterTax', ...pricesOfRow],
  },
  prepare(typed, numbers): Results {
    // The page shows the working copy of the price.
    const shown = numbers.get('priceAfterTaxClone');
    return shown && typed !== 'priceAfterTax' ? { priceAfterTax: shown } : {};
  },
};
