/** The page on which a line of a contract is edited. */
import { formulaCall } from '@/document/line-formulas';
import { type EditorScript, form } from '@/editor/editor-script';
import { LineSums } from '@/editor/line-sums';
import { LadderPrices, type PiecePrice, pricing, takePiecePrice } from './ladder-price';
import { lineOfContract } from './line-matrix';

export function contractLine(): EditorScript {
  const ladder = new LadderPrices<PiecePrice>((price) => takePiecePrice(sums, price));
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
