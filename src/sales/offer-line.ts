/** The page on which a line of an offer is edited by itself: its price can also be told by the suggested one. */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { decimals, type Results } from '@/document/line-rules';
import { type EditorScript, form } from '@/editor/editor-script';
import { LineCalculation } from '@/editor/line-calculation';
import { ladderLine } from './ladder-line';
import { offeredLine } from './offer-rules';

/** Numbers whose fields may have decimals of their own; without any, these or those of prices. */
const usualPlaces: Record<string, number | 'salePrice'> = {
  priceIncludeTax: 'salePrice',
  AdjustmentAmount: 'salePrice',
  AdjustTheProportion: 2,
  discount: 2,
  taxRate: 2,
  suggestsaleprice: 'salePrice',
  moneyBeforeTax: 2,
  tsuggestsaleprice: 2,
};

function written(column: string, value: Results[string]): Results[string] {
  const usual = usualPlaces[column];
  if (usual === undefined) return value;
  const { numbit } = fieldNamed(fieldsOf(form().bill.groups), column) ?? {};
  return Bill.FormatNumber(value, Number(numbit) || (usual === 'salePrice' ? decimals(usual) : usual));
}

class OfferedLine extends LineCalculation {
  override take(column: string, value: Results[string], places: number): void {
    super.take(column, written(column, value), places);
  }

  protected override write(...[results, numbers, call]: Parameters<LineCalculation['write']>): void {
    const rewritten: Results = { ...results };
    for (const column of Object.keys(usualPlaces)) {
      const value = results[column] ?? numbers.get(column);
      if (value !== undefined) rewritten[column] = written(column, value);
    }
    super.write(rewritten, numbers, call);
  }
}

export const offerLine = (): EditorScript =>
  ladderLine('pricedetail', (end) => new OfferedLine({ ...offeredLine, end }), true);
