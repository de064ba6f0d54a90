/** Prices of quoted lines: the numbers of a line follow each other, and the server knows what a quantity costs. */
import type { DetailCard } from '@/document/detail-rows';
import { formulaCall } from '@/document/line-formulas';
import { readNumber, withoutNoise } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { type LinePrices, type PricedLines, takeLinePrices } from '@/editor/line-prices';
import type { LineValues } from '@/editor/line-page';
import type { QuantityRecord } from '@/fields/quantity-control';
import type { Cell } from '@/shell/page-document';
import { LadderPrices, type PiecePrice, pricing, takePiecePrice } from './ladder-price';
import { PriceMatrix } from './price-matrix';
import { lineOfQuotation } from './price-matrix-rules';

/** What the lines take of the server's prices. */
const priced: PricedLines = {
  key: 'id',
  columns: [
    'Num1',
    'Money1',
    'PriceIncludeTax',
    'PriceAfterTax',
    'PriceAfterTaxClone',
    'Price1',
    'PriceAfterDiscount',
    'MoneyBeforeTax',
    'TaxValue',
    'SuggestSalePrice',
    'TSuggestSalePrice',
  ],
};

/** The tax of a line, where the server says what the line comes to with and without it. */
function taxOf({ Money1, MoneyBeforeTax }: LinePrices): number | undefined {
  if (isEmpty(Money1) || isEmpty(MoneyBeforeTax)) return undefined;
  const [taxed, untaxed] = [readNumber(Money1), readNumber(MoneyBeforeTax)];
  return untaxed || !taxed ? withoutNoise(taxed - untaxed) : undefined;
}

function takePrices(lines?: readonly LinePrices[] | null): void {
  if (!Array.isArray(lines)) return;
  const all: LinePrices[] = lines;
  takeLinePrices(
    priced,
    all.map((line) => ({ ...line, PriceAfterTaxClone: line.PriceAfterTax, TaxValue: taxOf(line) })),
  );
}

/** The prices of a quotation, or of a document like it. */
export function quotationPrices(kind = lineOfQuotation) {
  const ladder = new LadderPrices<PiecePrice | LinePrices[]>((prices, isCurrent) => {
    if (Array.isArray(prices)) takePrices(prices.filter(({ Id }) => isCurrent(Id)));
    else if (!form().details.list) takePiecePrice(matrix, prices);
  }, true);
  const matrix: PriceMatrix = new PriceMatrix({
    ...kind,
    end(typed, numbers, call) {
      if (typed !== 'num1') return;
      const question = { row: matrix.lineId(), card: matrix.card, quantity: numbers.get('num1') };
      if (matrix.isInRow(call))
        ladder.request({ ...question, kind: 'BillPriceDetailChangeQuantity', from: '0' });
      else ladder.request({ ...question, kind: 'DetailQuantityChange', from: 'pricedetail' });
    },
  });

  const takeNew = (lines?: readonly LinePrices[] | null) =>
    takePrices(Array.isArray(lines) ? ladder.withoutTyped<LinePrices>(lines) : undefined);

  const script: EditorScript = {
    hooks: {
      handleFieldFormul(field: QuantityRecord, position) {
        // The price stands that the user may have made since.
        if (field.isKnown) return;
        const column = formulaCall(field)?.column ?? '';
        if (pricing.has(column)) ladder.noteTyped(matrix.lineId(position));
        // Whoever empties a quantity is about to type another one.
        else if (column === 'num1') ladder.overrule(matrix.lineId(position));
        matrix.changeAt(field, position);
      },
      FormatNumber: (value, places = 0) =>
        places && Number.isNaN(readNumber(value)) ? '0' : Bill.FormatNumber(value, places),
    },
    commands: {
      ...matrix.calls.commands,
      UpdatePriceDetailFields: takeNew,
      RefreshDetailPrices: takeNew,
    },
    formulas: matrix.calls.formulas,
  };

  /** Has the server price a line that was edited on its own page. */
  function priceLine(card: DetailCard, line: LineValues): void {
    const { id, num1, priceIncludeTax, discount, taxRate } = line as Record<string, Cell>;
    const more = { priceIncludeTax, discount, taxrate: taxRate };
    ladder.request({ kind: 'MobilePriceDetailCommit', from: '', row: id, card, quantity: num1, more });
  }

  return { script, calls: matrix.calls, ladder, priceLine };
}
