/** The page on which a line of a sales document is edited by itself. What it costs depends on the quantity. */
import { formulaCall } from '@/document/line-formulas';
import { type EditorScript, form } from '@/editor/editor-script';
import type { LineKind, LineCalculation } from '@/editor/line-calculation';
import { rounding } from '@/editor/rounding';
import { LadderPrices, type PiecePrice, pricing, takePiecePrice } from './ladder-price';

/** The script of such a page. The server has a word for where the line stands. */
export function ladderLine(
  from: string,
  calculationWith: (end: LineKind['end']) => LineCalculation,
  takesLast = false,
): EditorScript {
  const ladder = new LadderPrices<PiecePrice>((price) => takePiecePrice(calculation, price), takesLast);
  const calculation = calculationWith((typed, numbers) => {
    if (typed !== 'num1') return;
    const quantity = numbers.get('num1');
    ladder.request({ kind: 'DetailQuantityChange', from, row: form().bill.ord, quantity });
  });
  return {
    ...calculation.calls,
    hooks: {
      ...rounding,
      handleFieldFormul(field) {
        if (pricing.has(formulaCall(field)?.column ?? '')) ladder.overrule(form().bill.ord);
        calculation.change(field);
      },
    },
  };
}
