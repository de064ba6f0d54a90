/*
 * Checks how the amounts on one line of an order or a request follow from each other. Each test
 * opens an editor with the fields of a line, changes one as the user would and compares the values
 * of all of them. The open page is shared state: `open` replaces it, and `change` works on it and
 * leaves its results there, so later changes in a test start from the earlier ones.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fieldNamed } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { openEditor } from '@/editor/fake-editor';
import type { LineKind } from '@/editor/line-calculation';
import { privateScript } from '@/shell/private-script';
import { lineOfOrder, lineOfRequest } from './line-chain';
import { lineEditor } from './line-editor';

let page: EditorPage;
const fields = () => page.bill.groups![0]!.fields;

const table = JSON.stringify([
  { TypeId: 1, TaxRate: 13 },
  { TypeId: 2, TaxRate: 6 },
]);
/**
 * The amounts agree for a quantity of 2: 100 with 13 percent tax is 113, two of them cost 226,
 * less a concession of 6 that is 220, or 110 each. The quantity is left out because orders and
 * requests spell its column differently.
 */
const line = {
  pricejy: '13.00',
  price1: 100,
  discount: 1,
  priceAfterDiscount: '',
  taxRate: 13,
  priceAfterTax: 113,
  priceAfterDiscountTaxPre: 113,
  TaxDstMoney: 226,
  Concessions: 6,
  priceAfterDiscountTax: 110,
  moneyAfterDiscount: '',
  taxValue: '',
  money1: 220,
  invoiceTypeJson: table,
};

function open(kind: LineKind, values: Record<string, string | number>): void {
  const given = Object.entries(values).map(([dbname, value]) => ({ dbname, value }));
  const options = [{ n: '专票', v: 1 }, { n: '普票', v: 2 }]; // prettier-ignore
  const type = { dbname: 'invoiceType', uitype: 'selectbox', value: 1, text: '专票', source: { options } };
  // Prices get two decimals, which is why calculated values are expected as texts such as 226.00.
  page = openEditor(
    { caption: '明细编辑', groups: [{ fields: [...given, type] }] },
    { header: { pricebit: { store: 2 } }, script: () => privateScript(lineEditor(kind)) },
  );
}

/**
 * Sets a field and runs its formula, then returns the values of all fields by column. A chosen
 * option goes through `listCallback`, a typed value through `sumvUpdate`.
 */
function change(dbname: string, value: string | number, isChosen = false): Record<string, unknown> {
  const field = fieldNamed(fields(), dbname)!;
  Object.assign(field, { value, callback: [{ procname: `client:HandleFieldFormul("${dbname}",2)` }] });
  if (isChosen)
    void page.listCallback({ ...field, callback: { procname: `client:HandleFieldFormul("${dbname}",2)` } });
  else page.sumvUpdate(field);
  return Object.fromEntries(fields().map(({ dbname, value }) => [dbname, value]));
}

beforeEach(() => vi.unstubAllGlobals());

// The chain runs both ways. A new discount of 0.5 works downwards: 50 before tax, 56.50 with it,
// 113 for two, 107 after the concession. A new `money1` of 446 works back: plus 6 is 452, halved
// 226, without tax 200. A new tax rate keeps the total of 220 and changes the share of tax in it.
// The typed 2. keeps its point, so the user can go on typing decimals.
test.each<[column: string, value: string, follows: Record<string, unknown>]>([
  ['num1', '2.', { num1: '2.', TaxDstMoney: '226.00', money1: '220.00', moneyAfterDiscount: '194.69', taxValue: '25.31', priceAfterDiscountTax: '110.00', pricejy: 13 }],
  ['taxRate', '6', { moneyAfterDiscount: '207.55', taxValue: '12.45', price1: '106.60', priceAfterDiscount: '106.60', TaxDstMoney: 226, money1: 220, priceAfterTax: 113 }],
  ['price1', '200', { priceAfterTax: '226.00', TaxDstMoney: '452.00', money1: '446.00' }],
  ['discount', '0.5', { priceAfterDiscount: '50.00', priceAfterDiscountTaxPre: '56.50', TaxDstMoney: '113.00', money1: '107.00', priceAfterTax: 113 }],
  ['priceAfterTax', '226', { price1: '200.00', priceAfterDiscount: '200.00', TaxDstMoney: '452.00' }],
  ['TaxDstMoney', '452', { money1: '446.00', priceAfterDiscountTax: '223.00', priceAfterTax: '226.00', price1: '200.00' }],
  ['Concessions', '26', { money1: '200.00', priceAfterDiscountTax: '100.00', moneyAfterDiscount: '176.99', taxValue: '23.01', TaxDstMoney: 226 }],
  ['moneyAfterDiscount', '200', { money1: 226, taxValue: '26.00', TaxDstMoney: '232.00', priceAfterTax: '116.00', price1: '102.65' }],
  ['money1', '446', { TaxDstMoney: '452.00', priceAfterTax: '226.00', price1: '200.00', moneyAfterDiscount: '394.69', taxValue: '51.31' }],
  ['pricejy', '20', { price1: 100, priceAfterDiscount: 0, money1: 220 }],
])('when %s of an order line becomes %s, the others follow', (column, value, follows) => {
  open(lineOfOrder, { num1: 2, ...line });
  expect(change(column, value)).toMatchObject(follows);
}); // prettier-ignore

test('a type of invoice brings its tax; without a table, nothing changes', () => {
  open(lineOfOrder, { num1: 2, ...line });
  // The price with tax stays at 113, so at 6 percent the price before tax becomes 113 / 1.06 =
  // 106.60.
  expect(change('invoiceType', 2, true)).toMatchObject({ taxRate: '6.00', price1: '106.60', money1: 220 });
  // Type 9 isn't in the table and counts as untaxed, which makes both prices equal.
  expect(change('invoiceType', 9, true)).toMatchObject({ taxRate: '0.00', price1: '113.00' });
  fieldNamed(fields(), 'invoiceTypeJson')!.value = '';
  // Type 1 would bring 13 percent, but with the table gone the rate stays as it was.
  expect(change('invoiceType', 1, true)).toMatchObject({ taxRate: '0.00' });
  // The action of a field may ask for what follows from another one.
  fieldNamed(fields(), 'taxRate')!.value = 13;
  Bill.doFieldCallBack('client:HandleFieldFormul("taxRate",2)');
  expect(fieldNamed(fields(), 'price1')!.value).toBe('100.00');
});

test('a quantity takes the price and the type of invoice that were agreed for it', () => {
  // `IsTax` 2 means agreed without tax. There are no steps, so the fixed price of 50 holds; type 2
  // adds 6 percent, which gives 53, and 4 × 53 − 6 = 206.
  const scheme = { IsTax: 2, FixedPrice: 50, StairPriceJson: '', PriceInvoiceType: 2 };
  open(lineOfOrder, { num1: 2, ...line, ...scheme });
  expect(change('num1', 4)).toMatchObject({ invoiceType: 2, taxRate: '6.00', price1: '50.00', priceAfterTax: '53.00', money1: '206.00' }); // prettier-ignore
  expect(fieldNamed(fields(), 'invoiceType')!.text).toBe('普票');
  // Steps that can't be read make `agreedPrice` fail. The line then keeps its 206.00, where a
  // quantity of 5 would have given 259.
  fieldNamed(fields(), 'StairPriceJson')!.value = '[{';
  expect(change('num1', 5)).toMatchObject({ money1: '206.00' });
});

test('nothing is divided by a quantity of 0', () => {
  open(lineOfOrder, { num1: 2, ...line });
  // The total becomes 0, but the price of one piece keeps its 110, as it can't be derived from a
  // quantity of 0.
  expect(change('num1', 0)).toMatchObject({ TaxDstMoney: '0.00', priceAfterDiscountTax: 110 });
});

test('a request knows no discount, and no tax of a typed price', () => {
  // A request has the same amounts, with three of its columns spelled with a capital.
  const { price1: Price1, money1: Money1, ...more } = line;
  open(lineOfRequest, { Num1: 2, Price1, Money1, ...more, discount: 0.5 });
  // The discount of 0.5 is set back to 1, and 3 × 100 − 6 = 294.
  expect(change('Num1', 3)).toMatchObject({ discount: 1, priceAfterTax: '100.00', Money1: '294.00' });
  // The price is rounded before it is multiplied: 9.996 becomes 10.00 and three cost 30.00, not
  // 29.99.
  expect(change('Price1', 9.996)).toMatchObject({
    priceAfterTax: '10.00',
    Money1: '30.00',
    taxValue: '0.00',
  });
  // Backwards from the total: 54 plus the concession of 6 is 60, a third of it 20. Without tax,
  // the amount before tax is the same 54.
  expect(change('Money1', 54)).toMatchObject({
    Price1: '20.00',
    TaxDstMoney: '60.00',
    moneyAfterDiscount: '54.00',
  });
});
