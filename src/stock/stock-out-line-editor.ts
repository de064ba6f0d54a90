/** The pages on which a line of goods that go out is edited. */
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf, heldBy } from '@/document/form-fields';
import type { FormulaCall } from '@/document/line-formulas';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { type EditorScript, form } from '@/editor/editor-script';
import type { Results } from '@/document/line-rules';
import { type LineKind, LineCalculation } from '@/editor/line-calculation';
import { rounding } from '@/editor/rounding';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { lineOfStockIn } from './line-rules';

const moneyPlaces = () => Number(windowDocument()?.header.moneybit) || 0;

/** Some columns only say that the quantity has changed. */
function quantityChange(field: Field): FormulaCall | undefined {
  const isQuantity = eventName(field)?.split('client:').join('') === 'ChangeNum';
  return isQuantity ? { column: 'num1', places: moneyPlaces() } : undefined;
}

export function dispatchLineEditor(): EditorScript {
  const calculation = new LineCalculation(lineOfStockIn);
  return {
    ...calculation.calls,
    hooks: {
      ...rounding,
      loadScript: () => calculation.fillZeros(),
      handleFieldFormul: (field) => calculation.change(field, quantityChange(field)),
    },
  };
}

function numberOf(name: string): number {
  const field = fieldNamed(fieldsOf(form().bill.groups), name);
  const number = readNumber(heldBy(field));
  return Number.isNaN(number) ? readNumber(field?.defvalue) || 0 : number;
}

/** Only what follows from a change is written; a default counts where a field is empty, or holds no number. */
const lineOfRequest: LineKind = {
  rules: {},
  others: ['num1', 'price1', 'money1'],
  prepare(typed, numbers) {
    const [quantity, price, amount] = ['num1', 'price1', 'money1'].map(numberOf) as [number, number, number];
    numbers.clear();
    const results: Results = {};
    const places = moneyPlaces();
    if (typed === 'num1' || typed === 'price1') results.money1 = fixedDecimals(quantity * price, places);
    // Nothing is divided by 0.
    if (typed === 'money1' && quantity) results.price1 = fixedDecimals(amount / quantity, places);
    return results;
  },
};

export function requestLineEditor(): EditorScript {
  const calculation = new LineCalculation(lineOfRequest);
  return { ...calculation.calls, hooks: { handleFieldFormul: (field) => calculation.change(field) } };
}
