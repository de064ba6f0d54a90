/** The lists of what employees apply for, borrow, return and claim. They differ in the names of their columns. */
import type { CardRule, Step } from '@/cards/card-rules';
import {
  amount,
  furtherStatus,
  line,
  ownLink,
  rowButtons,
  title,
  unitOf,
  unless,
  withUnit,
} from '@/cards/card-steps';
import { buttonList } from '@/list/button-list';

interface Columns {
  titles: string[];
  /** Each gives the first of its status words. */
  status: string[];
  /** Amounts with their decimals; without names, all numbers are. */
  amounts?: string[];
  /** How they are written. */
  written?: Step;
  /** Titles are shown whatever the rule of their column says. */
  keepsTitles?: boolean;
}

const unlessHidden = unless('hidden');

const rulesOf = ({ titles, status, amounts, written = amount, keepsTitles }: Columns): CardRule[] => [
  [{ column: titles }, ...(keepsTitles ? [] : [unlessHidden]), title],
  [{ column: status }, furtherStatus],
  [{ column: 'op' }, rowButtons('Id')],
  // What is counted in a unit stays as it came.
  [{ ...(amounts && { column: amounts }), when: (placing) => !unitOf(placing) }, written],
  [{}, ownLink, withUnit, unlessHidden, line],
];

export const expenseList = (columns: Columns): void => buttonList(rulesOf(columns));
