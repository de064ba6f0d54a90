/** What follows from each number of an offered line: on its card, and on the pages on which it is edited. */
import { calculate } from '@/document/expressions';
import type { Rules } from '@/document/line-rules';
import type { LineKind, Numbers } from '@/editor/line-calculation';
import { taxRule } from './line-matrix';
import type { MatrixKind } from './price-matrix';
import { lineOfQuotation, pricesOfRow, priceRules, quotedLine } from './price-matrix-rules';

const { taxRate, taxRateIncluded, ...otherRules } = priceRules;
const { moneyBeforeTax, taxValue, price1, priceAfterDiscount } = priceRules.priceIncludeTax!;

/** The quantity may be the product of two numbers, such as a length and a count. */
const FACTORS = ['formula_a', 'formula_b'];

const rules: Rules = {
  ...otherRules,
  formula_a: { formula_b: ['@num1/@formula_a', 'salePrice'] },
  formula_b: { num1: ['@formula_a*@formula_b', 'salePrice'] },
  num1WithFactors: { formula_b: ['@num1/@formula_a', 'salePrice'], ...priceRules.num1 },
  /** The price includes the tax, and stands. */
  taxRate: {
    moneyBeforeTax: moneyBeforeTax!,
    taxValue: taxValue!,
    price1: price1!,
    priceAfterDiscount: priceAfterDiscount!,
    money1: ['@priceAfterTax*@num1', 'asCalled'],
  },
};

function ruleFor(typed: string, _numbers: Numbers, formula?: string): string {
  if (typed === 'num1' && formula === '') return 'num1WithFactors';
  if (!FACTORS.includes(typed)) return typed;
  return FACTORS.every((name) => formula?.includes(name)) ? typed : '';
}

/** The server's own formulas count with the quantity alone; nothing follows where one needs more. */
const accepts: LineKind['accepts'] = ({ column, formula }, numbers) => {
  if (!quotedLine.accepts()) return false;
  if (!formula || (column !== 'num1' && column in rules)) return true;
  const quantity = (name: string) => (name === 'num1' ? numbers.get(name)! : null);
  return calculate(formula.split('=')[1] ?? '', quantity) !== undefined;
};

const offered = { ...quotedLine, quantity: undefined, startsWithFormula: false, rules, ruleFor, accepts };

/** On an offer, and on the page of a line that belongs to it. */
export const lineOfOffer: MatrixKind = {
  ...offered,
  prepare: lineOfQuotation.prepare,
  rowTakes: {
    ...lineOfQuotation.rowTakes,
    // The totals count with the discounted price.
    priceIncludeTax: ['priceAfterTax', ...pricesOfRow],
    priceAfterTax: pricesOfRow,
  },
  always: ['num1', 'priceIncludeTax'],
};

/** The price can also be told by what is suggested: a share of that in percent, and an amount. */
const adjusted = otherRules.priceIncludeTax!;

export const offeredLine: LineKind = {
  ...offered,
  rules: {
    ...rules,
    taxRate: taxRate!,
    taxRateIncluded: taxRateIncluded!,
    AdjustTheProportion: adjusted,
    AdjustmentAmount: adjusted,
  },
  zeros: [...quotedLine.zeros, 'AdjustTheProportion', 'AdjustmentAmount'],
  given: [...quotedLine.given, 'SuggestionPrice'],
  ruleFor: (typed, numbers, formula) => taxRule!(ruleFor(typed, numbers, formula), numbers),
  prepare(typed, numbers) {
    const share = (numbers.get('AdjustTheProportion') ?? 0) * (numbers.get('SuggestionPrice') ?? 0) * 0.01;
    if (typed === 'priceIncludeTax') numbers.set('AdjustmentAmount', numbers.get(typed)! - share);
    if (typed.startsWith('Adjust'))
      numbers.set('priceIncludeTax', share + (numbers.get('AdjustmentAmount') ?? 0));
    return {};
  },
};
