/** The page on which a line of a contract is edited. */
import { formulaCall } from '@/document/line-formulas';
import { decimals } from '@/document/line-rules';
import { type EditorScript, form } from '@/editor/editor-script';
import { LineSums } from '@/editor/line-sums';
import { LadderPrices } from './ladder-price';
import { lineOfContract } from './line-matrix';

/** What one piece costs at another quantity. */
interface LadderPrice {
  ReturnPrice: number | string;
  ReturnPriceTax: number | string;
  /** The prices of the product were agreed with tax. */
  IsTaxWithScheme: boolean;
}

/** Whoever types one of these sets the price. Discount, tax and concession go with any price. */
const pricing = new Set([
  'price1',
  'priceIncludeTax',
  'priceAfterTax',
  'priceAfterTaxClone',
  'moneyBeforeTax',
  'moneyAfterTax',
  'moneyAfterConcessions',
  'money1',
]);

export function contractLine(): EditorScript {
  const ladder = new LadderPrices<LadderPrice>(({ IsTaxWithScheme, ReturnPrice, ReturnPriceTax }) => {
    const [column, price] = IsTaxWithScheme ? ['priceIncludeTax', ReturnPriceTax] : ['price1', ReturnPrice];
    sums.take(column as string, Bill.FormatNumber(price, decimals('salePrice')), decimals('money'));
  });
  const sums = new LineSums({
    ...lineOfContract,
    end(typed, numbers) {
      if (typed !== 'num1') return;
      const quantity = numbers.get('num1');
      ladder.request({
        kind: 'DetailQuantityChange',
        from: 'contractdetail',
        row: form().bill.ord,
        quantity,
      });
    },
  });
  return {
    ...sums.calls,
    hooks: {
      handleFieldFormul(field) {
        if (pricing.has(formulaCall(field)?.column ?? '')) ladder.overrule(form().bill.ord);
        sums.change(field);
      },
      FormatNumber: (value, places = 0) => Bill.FormatNumber(value, places),
      /** The quantity in the other unit keeps its decimals. */
      contractmxedit: () => {},
    },
  };
}
