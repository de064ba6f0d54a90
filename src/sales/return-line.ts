/** Price, tax and amounts of a returned line on the page on which it is edited. */
import type { Follows } from '@/document/line-rules';
import type { EditorScript } from '@/editor/editor-script';
import { type LineKind, LineCalculation } from '@/editor/line-calculation';
import { rounding } from '@/editor/rounding';

/** One and the tax. */
const TAXED = '(1+@taxRate/100)';
const even = 'half to even';

/** What a price with tax comes to. */
const amounts = (price: string): Follows => ({
  InitMoney: [`${price}/${TAXED}*@num1`, 'asCalled'],
  money1: [`${price}*@num1`, 'asCalled'],
  taxValue: [`${price}*@num1-${price}*@num1/${TAXED}`, 'asCalled'],
});

const untaxedPrice: Follows = { InitPrice: [`@price1/${TAXED}`, 'salePrice'] };

const lineOfReturn: LineKind = {
  rules: {
    num1: { ...amounts('@price1'), InitMoney: [`@price1*@num1/${TAXED}`, 'asCalled'] },
    InitPrice: { price1: [`@InitPrice*${TAXED}`, 'salePrice'], ...amounts(`@InitPrice*${TAXED}`) },
    price1: { ...untaxedPrice, ...amounts('@price1') },
    // Only here, the amount comes from the price as it is written.
    taxRate: { ...untaxedPrice, ...amounts('@price1'), InitMoney: ['@InitPrice*@num1', 'asCalled'] },
    money1: {
      price1: ['@money1/@num1', 'salePrice', even],
      InitPrice: [`@money1/@num1/${TAXED}`, 'salePrice', even],
      InitMoney: [`@money1/${TAXED}`, 'asCalled', even],
      taxValue: [`@money1-@money1/${TAXED}`, 'asCalled', even],
    },
    InitMoney: {
      price1: ['@money1/@num1', 'salePrice', even],
      InitPrice: ['@InitMoney/@num1', 'salePrice', even],
      taxValue: ['@InitMoney*@taxRate/100', 'asCalled', even],
    },
  },
  zeros: ['num1', 'price1', 'InitPrice', 'taxRate', 'money1', 'InitMoney', 'taxValue'],
};

export function returnLine(): EditorScript {
  const calculation = new LineCalculation(lineOfReturn);
  return {
    ...calculation.calls,
    hooks: {
      ...rounding,
      handleFieldFormul: (field) => calculation.change(field),
    },
  };
}
