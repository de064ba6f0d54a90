/**
 * Prices, tax, discount and concession of a line on the page on which it is edited: the user changes any of them, and
 * the others follow.
 */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { decimals, type Follows, type Results, type Rules } from '@/document/line-rules';
import { readNumber } from '@/document/numbers';
import { form } from '@/editor/editor-script';
import type { LineKind, Numbers } from '@/editor/line-calculation';
import { parseJson } from '@/shell/json';
import type { Field } from '@/shell/page-document';

/** One and the tax. */
export const TAXED = '(1+@taxRate*0.01)';
/** With tax and discount, before the concession and after it; and without the tax. */
const GROSS = '@priceIncludeTax*@discount*@num1';
const NET = `(${GROSS}-@concessions)`;
const UNTAXED = `@priceIncludeTax/${TAXED}*@discount`;
/** What the user makes of the total before the concession, or after it. */
const TYPED_NET = '(@moneyAfterTax-@concessions)';
const TYPED_GROSS = '(@money1+@concessions)';

export const even = 'half to even';

/** The price after the concession stands in two fields. */
export const finalPrice = (formula: string): Follows => ({
  priceAfterTax: [formula, 'salePrice'],
  priceAfterTaxClone: [formula, 'salePrice'],
});

const untaxed = (net: string): Follows => ({
  moneyAfterConcessions: [`${net}/${TAXED}`, 'asCalled'],
  taxValue: [`${net}-${net}/${TAXED}`, 'asCalled'],
});

/** What a total after the concession comes to. */
const amounts = (net: string): Follows => ({
  money1: [net, 'asCalled', even],
  ...untaxed(net),
  ...finalPrice(`${net}/@num1`),
});

const totals: Follows = { moneyAfterTax: [GROSS, 'asCalled'], ...amounts(NET) };
const discounted: Follows = { priceAfterTaxPre: ['@priceIncludeTax*@discount', 'salePrice'] };

/** The prices that a total before the concession comes to. */
const prices = (gross: string): Follows => ({
  priceAfterTaxPre: [`${gross}/@num1`, 'salePrice'],
  priceIncludeTax: [`${gross}/@num1/@discount`, 'salePrice'],
  price1: [`${gross}/@num1/@discount/${TAXED}`, 'salePrice'],
  priceAfterDiscount: [`${gross}/@num1/${TAXED}`, 'salePrice'],
});

export const untaxedPrices: Follows = {
  price1: [`@priceIncludeTax/${TAXED}`, 'salePrice'],
  priceAfterDiscount: [UNTAXED, 'salePrice'],
};

/** A final price that was typed leaves the concession out. */
export const ofFinalPrice = (typed: string, other: string): Follows => ({
  [other]: [`@${typed}`, 'salePrice'],
  priceIncludeTax: [`@${typed}/@discount`, 'salePrice'],
  ...untaxedPrices,
  moneyBeforeTax: [`${UNTAXED}*@num1`, 'asCalled'],
  money1: [GROSS, 'asCalled', even],
  taxValue: [`${UNTAXED}*@num1*@taxRate*0.01`, 'asCalled'],
});

const beforeTax: Follows = { moneyBeforeTax: [`${GROSS}/${TAXED}`, 'asCalled'] };
const afterConcession: Follows = {
  moneyAfterConcessions: [`${NET}/${TAXED}`, 'asCalled'],
  taxValue: ['@money1-@moneyAfterConcessions', 'asCalled'],
};

const { priceAfterTaxClone: _, ...ofQuantity } = totals;
export const purchaseTotal: Follows = { tpricejy: ['@pricejy*@num1', 'salePrice'] };

/** What a total without tax comes to, before any concession. */
export const ofUntaxedTotal: Follows = {
  money1: [`@moneyBeforeTax*${TAXED}`, 'asCalled', even],
  priceAfterDiscount: ['@moneyBeforeTax/@num1', 'salePrice'],
  ...finalPrice(`@moneyBeforeTax*${TAXED}/@num1`),
  price1: ['@moneyBeforeTax/@num1/@discount', 'salePrice'],
  priceIncludeTax: [`@moneyBeforeTax*${TAXED}/@num1/@discount`, 'salePrice'],
  taxValue: ['@moneyBeforeTax*@taxRate*0.01', 'asCalled'],
};

const rules: Rules = {
  num1: {
    ...purchaseTotal,
    tsuggestsaleprice: ['@suggestsaleprice*@num1', 'salePrice'],
    ...ofQuantity,
  },
  price1: {
    priceAfterDiscount: ['@price1*@discount', 'salePrice'],
    priceIncludeTax: [`@price1*${TAXED}`, 'salePrice'],
    ...discounted,
    ...totals,
  },
  discount: { priceAfterDiscount: ['@price1*@discount', 'salePrice'], ...discounted, ...totals },
  priceIncludeTax: { ...discounted, ...untaxedPrices, ...totals },
  priceAfterTax: ofFinalPrice('priceAfterTax', 'priceAfterTaxClone'),
  priceAfterTaxClone: ofFinalPrice('priceAfterTaxClone', 'priceAfterTax'),
  taxRate: {
    priceIncludeTax: [`@price1*${TAXED}`, 'salePrice'],
    ...discounted,
    moneyAfterTax: [GROSS, 'asCalled'],
    priceAfterTax: [`${NET}/@num1`, 'salePrice'],
    money1: [NET, 'asCalled'],
    ...beforeTax,
    ...afterConcession,
  },
  /** The price includes the tax, and stands. */
  taxRateIncluded: { ...untaxedPrices, ...beforeTax, ...afterConcession },
  moneyAfterTax: { ...amounts(TYPED_NET), ...prices('@moneyAfterTax') },
  moneyAfterConcessions: {
    money1: [`@moneyAfterConcessions*${TAXED}`, 'asCalled', even],
    ...finalPrice('@money1/@num1'),
    taxValue: ['@money1-@moneyAfterConcessions', 'asCalled', even],
    moneyAfterTax: [TYPED_GROSS, 'asCalled'],
    ...prices(TYPED_GROSS),
    priceAfterTaxPre: ['@moneyAfterTax/@num1', 'salePrice'],
    moneyBeforeTax: [`@money1/${TAXED}`, 'asCalled', even],
  },
  moneyBeforeTax: ofUntaxedTotal,
  money1: {
    ...finalPrice('@money1/@num1'),
    moneyAfterTax: [TYPED_GROSS, 'asCalled'],
    ...untaxed('@money1'),
    ...prices(TYPED_GROSS),
    moneyBeforeTax: [`@money1/${TAXED}`, 'asCalled'],
  },
  concessions: amounts(NET),
  pricejy: purchaseTotal,
};

function held(name: string): Field['value'] {
  const { value, defvalue } = fieldNamed(fieldsOf(form().bill.groups), name) ?? {};
  return readNumber(value) ? value : defvalue;
}

/** The quantity in the other unit, from the table of the product's units. */
function assistQuantity(numbers: Numbers, places: number): Results {
  const units = parseJson<{ UnitId: number | string; Bl: number | string }[]>(held('unitBl'));
  if (!Array.isArray(units)) return {};
  const ratio = (unit: unknown) =>
    Number(units.filter(({ UnitId }) => Number(UnitId) === Number(unit)).pop()?.Bl) || 0;
  const other = ratio(held('AssistUnit'));
  if (!other) return {};
  const quantity = ((numbers.get('num1') ?? 0) * ratio(held('unit'))) / other;
  return { AssistNum: Bill.FormatRound(quantity, places) };
}

/** The tax on a price that includes it leaves that price as it is. */
export const taxRule: LineKind['ruleFor'] = (typed, numbers) =>
  typed === 'taxRate' && numbers.get('includeTax') === 1 ? 'taxRateIncluded' : typed;

export const lineOfContract: LineKind = {
  rules,
  zeros: [
    'pricejy',
    'tpricejy',
    'suggestsaleprice',
    'tsuggestsaleprice',
    'moneyAfterConcessions',
    'concessions',
    'includeTax',
    'priceAfterTaxPre',
  ],
  others: ['priceAfterDiscount', 'taxValue', 'AssistNum'],
  takesDefaults: true,
  quantity: 'num1',
  startsWithFormula: true,
  rewritesFormulas: true,
  ruleFor: taxRule,
  prepare: (typed, numbers, places) => ({
    priceIncludeTax: Bill.FormatNumber(numbers.get('priceIncludeTax') ?? 0, decimals('salePrice')),
    ...(typed === 'num1' && assistQuantity(numbers, places)),
  }),
};
