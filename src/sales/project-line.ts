/** What a line of a sales project costs: on its card, and on the page on which it is edited. */
import { eventName } from '@/document/field-callback';
import { type FormulaCall, formulaCall } from '@/document/line-formulas';
import type { Follows } from '@/document/line-rules';
import type { CardKind } from '@/editor/card-calculation';
import type { LineKind } from '@/editor/line-calculation';
import type { Cell, Field } from '@/shell/page-document';

const total: Follows = { money2: ['@price1*@num1', 'asCalled'] };
const price: Follows = { price1: ['@money2/@num1', 'asCalled'] };
/** What the company would pay for it. */
const suggested: Follows = { tpricejy: ['@pricejy*@num1', 'asCalled'] };

const columns = ['num1', 'price1', 'money2', 'pricejy', 'tpricejy'];

/** With the decimals that it lacks; it keeps those that it has. */
const padded = (value: Cell, places: number): Cell =>
  Bill.getDotNum(value as string) < places ? Bill.FormatNumber(value as string, places) : value;

/** The suggested total of a card is left to the server. */
const ofCard = { num1: total, price1: total, money2: price };

export const cardOfProject: CardKind = {
  needs: [...columns, 'id'],
  rules: ofCard,
  prepare: ({ column, places = 2 }, cell) =>
    column in ofCard
      ? {
          cells: {
            num1: padded(cell('num1'), places),
            price1: padded(cell('price1'), places),
            money2: Bill.FormatRound(cell('money2') as string, places),
          },
        }
      : undefined,
};

export const lineOfProject: LineKind = {
  rules: { ...ofCard, num1: { ...total, ...suggested }, pricejy: suggested },
  zeros: columns,
  keepsDecimals: true,
};

/** What a change means: quantity and price count without an event of the server, the suggested price with any. */
export function changeOf(field: Field): FormulaCall | undefined {
  const { dbname: column = '' } = field;
  const isKnown = column === 'pricejy' || (!eventName(field) && ['num1', 'price1'].includes(column));
  return isKnown ? { column, places: 2 } : formulaCall(field);
}
