/** What follows from what on the page of a stock-in line. */
import type { Rules } from '@/document/line-rules';
import type { LineKind } from '@/editor/line-calculation';

/** What follows from the change of a column. */
const sums: Rules = {
  num1: { money1: ['@price1*@num1', 'money'], AssistNum: ['@num1*@assistBl', 'number'] },
  price1: { money1: ['@price1*@num1', 'asCalled'] },
  money1: { price1: ['@money1/@num1', 'price'] },
};

/** Some lines have a second price. */
const secondSums: Rules = {
  ...sums,
  num1: { ...sums.num1, money2: ['@price2*@num1', 'money'] },
  price2: { money2: ['@price2*@num1', 'price'] },
  money2: { price2: ['@money2/@num1', 'price'] },
};

const aliases = { Num1: 'num1', Price1: 'price1', Money1: 'money1', AssistBl: 'assistBl' };
const zeros = ['assistBl', 'AssistNum', 'js'];

export const lineOfApplication: LineKind = { rules: sums, aliases, zeros, quantity: 'Num1' };
export const lineOfStockIn: LineKind = { rules: sums, zeros, quantity: 'num1' };
export const lineOfList: LineKind = { rules: secondSums, zeros };
