import { beforeEach, expect, test, vi } from 'vitest';
import { fieldNamed } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { quotedValues, type Values } from './fake-line';
import { offerLine } from './offer-line';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const line = {
  ...quotedValues,
  SuggestionPrice: 200,
  AdjustTheProportion: 10,
  AdjustmentAmount: 5,
  formula_a: 2,
  formula_b: 1.5,
};

let page: EditorPage;

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post)
    .mockReset()
    .mockReturnValue(new Promise(() => {}) as never);
});

const places: Record<string, Field> = { priceIncludeTax: { numbit: 4 } };

function open(more: Values = {}): void {
  const fields = Object.entries({ ...line, ...more }).map(([dbname, value]) => ({
    dbname,
    value: value as Field['value'],
    ...places[dbname],
  }));
  page = openEditor(
    { caption: '报价明细编辑', ord: 7, groups: [{ fields }] },
    {
      url: 'http://erp/sysn/view/sales/price/PriceMobileOfferEdit.ashx',
      header: { pricebit: { sale: 3 }, virpath: '../../../../' } as PageDocument['header'],
      script: () => editorScript(offerLine()),
    },
  );
}

const values = () =>
  Object.fromEntries(page.bill.groups![0]!.fields.map(({ dbname, value }) => [dbname, value]));

function type(dbname: string, value: string, formula?: string): Record<string, unknown> {
  const field = fieldNamed(page.bill.groups![0]!.fields, dbname)!;
  const event = `client:HandleFieldFormul("${dbname}",2${formula === undefined ? '' : `,"${formula}"`})`;
  page.sumvUpdate(Object.assign(field, { value, callback: [{ procname: event }] }));
  return values();
}

test.each<[typed: string, value: string, expected: Values, given?: Values]>([
  // The price follows from the suggested one; its decimals are those of its field.
  ['AdjustmentAmount', '5', { priceIncludeTax: '25.0000', price1: '22.124', priceAfterTax: '22.500', money1: '67.50', moneyBeforeTax: '59.73', AdjustTheProportion: '10.00' }],
  ['AdjustTheProportion', '12.3456', { priceIncludeTax: '29.6912', AdjustmentAmount: '5.000' }],
  ['priceIncludeTax', '30', { AdjustmentAmount: '10.000', priceIncludeTax: '30', priceAfterTax: '27.000' }],
  ['taxRate', '9', { priceIncludeTax: '109.0000', price1: 100, money1: '294.30', discount: '0.90', taxRate: '9' }],
  ['taxRate', '9', { priceIncludeTax: '113.0000', price1: '103.670', money1: 305.1 }, { includeTax: 1 }],
  ['SuggestionPrice', '500', { priceIncludeTax: '113.0000', discount: '0.13', price1: 100 }, { discount: 0.125 }],
])('%s %s: the other numbers of the line follow', (typed, value, expected, given) => {
  open(given);
  expect(type(typed, value)).toMatchObject(expected);
}); // prettier-ignore

test('a quantity may be the product of two numbers', () => {
  open();
  const product = '@num1=@formula_a*@formula_b';
  expect(type('formula_b', '4', product)).toMatchObject({ num1: '8.000', money1: 305.1 });
  expect(type('formula_a', '4', product)).toMatchObject({ num1: '8.000', formula_b: '2.000' });
  expect(type('formula_a', '2', '@num1=@formula_a')).toMatchObject({ num1: '8.000', formula_b: '2.000' });
  expect(post).not.toHaveBeenCalled();
  expect(type('num1', '5', '')).toMatchObject({ formula_b: '2.500', money1: '508.50' });
  expect(type('num1', '6')).toMatchObject({ formula_b: '2.500', money1: '610.20' });
  expect(post).toHaveBeenCalledTimes(2);
  // Formulas of the server count with the quantity alone.
  const before = values();
  expect(type('num1', '7', '@formula_b=@num1/@formula_a')).toEqual({ ...before, num1: '7' });
  expect(post).toHaveBeenCalledTimes(2);
});

test('the price of another quantity takes the place of the one before', async () => {
  open();
  const response = { IsTaxWithScheme: true, ReturnPriceTax: 105.5, ReturnPrice: 90 };
  const data = JSON.stringify({ response });
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { message: { data } } } as never);
  type('num1', '2');
  expect(vi.mocked(post).mock.lastCall![0]).toBe(
    'http://erp/sysn/view/sales/ladderPrice/MobileQuantityChange.ashx?__msgId=DetailQuantityChange&from=pricedetail&rowId=7&quantity=2',
  );
  await vi.waitFor(() => expect(values()).toMatchObject({ priceIncludeTax: '105.5000', money1: '189.90' }));
  expect(post).toHaveBeenCalledOnce();
});
