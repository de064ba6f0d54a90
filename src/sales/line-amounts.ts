/** What follows on the card of a line when its price or its quantity changes. */
import type { Follows } from '@/document/line-rules';
import type { CardKind } from '@/editor/card-calculation';

const columns = ['num1', 'PriceIncludeTax', 'MoneyAfterTax', 'id', 'mxid'];

const amount: Follows = { MoneyAfterTax: ['@priceAfterTax*@num1', 'money'] };
const discounted: Follows = { priceAfterTax: ['@PriceIncludeTax*@discount', 'salePrice'], ...amount };

/** On a contract, either price follows the other one; the server prices another quantity. */
export const ofContract: CardKind = {
  needs: [...columns, 'discount', 'priceAfterTax'],
  rules: {
    PriceIncludeTax: discounted,
    priceAfterTax: { PriceIncludeTax: ['@priceAfterTax/@discount', 'salePrice'], ...amount },
  },
};

/** On a new contract, a line without a price costs nothing. */
export const ofNewContract: CardKind = { rules: { PriceIncludeTax: discounted }, waits: 'num1' };

const total: Follows = { MoneyAfterTax: ['@PriceIncludeTax*@num1', 'asCalled'] };

export const ofReturn: CardKind = {
  needs: columns,
  rules: { num1: total, PriceIncludeTax: total },
  waits: 'num1',
};
