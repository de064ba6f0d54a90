import { beforeEach, expect, test, vi } from 'vitest';
import { fieldNamed } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { contractLine } from './contract-line';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

type Values = Record<string, string | number>;

let page: EditorPage;
let answer: (response: object) => Promise<void>;

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post)
    .mockReset()
    .mockImplementation(
      () =>
        new Promise((resolve) => {
          answer = (response) => {
            const data = JSON.stringify(JSON.stringify({ response }));
            resolve({ header: {}, body: { message: { data } } } as never);
            return new Promise((done) => void setTimeout(done));
          };
        }) as never,
    );
});

const names = 'num1 price1 discount priceAfterDiscount priceIncludeTax priceAfterTaxPre priceAfterTax priceAfterTaxClone taxRate includeTax moneyBeforeTax moneyAfterTax concessions money1 moneyAfterConcessions taxValue pricejy tpricejy suggestsaleprice tsuggestsaleprice formula_a formula_b'; // prettier-ignore

function open(given: Values, places = 2, more: Field[] = []): void {
  const fields = names.split(' ').map((dbname) => ({ dbname, value: given[dbname] ?? '' }));
  page = openEditor(
    { caption: '明细编辑', ord: 7, groups: [{ fields: [...fields, ...more] }] },
    {
      url: 'http://erp/sysn/view/sales/contract/ContractMxEdit.ashx',
      header: { pricebit: { sale: places }, virpath: '../../../../' } as PageDocument['header'],
      script: () => editorScript(contractLine()),
    },
  );
}

const values = () =>
  Object.fromEntries(
    page.bill.groups!.flatMap(({ fields }) => fields.map((field) => [field.dbname, field.value])),
  );

function type(dbname: string, value: string, formula = ''): Record<string, unknown> {
  const field = fieldNamed(page.bill.groups![0]!.fields, dbname)!;
  const event = `client:HandleFieldFormul("${dbname}",2${formula && `,"${formula}"`})`;
  Object.assign(field, { value, callback: [{ procname: event }] });
  page.sumvUpdate(field);
  return values();
}

test.each<[typed: string, value: string, given: Values, expected: Values, places?: number]>([
  ['num1', '2', { priceIncludeTax: 113, discount: 1, concessions: 10, taxRate: 13, pricejy: 50, suggestsaleprice: 120, price1: 100, priceAfterTaxClone: 5 }, { tpricejy: '100.00', tsuggestsaleprice: '240.00', moneyAfterTax: '226.00', money1: '216.00', moneyAfterConcessions: '191.15', taxValue: '24.85', priceAfterTax: '108.00', price1: 100, priceIncludeTax: '113.00', priceAfterTaxClone: 5 }],
  ['money1', '226', { num1: 2, discount: 1, taxRate: 13 }, { moneyAfterTax: '226.00', priceAfterTax: '113.00', priceAfterTaxClone: '113.00', priceAfterTaxPre: '113.00', priceIncludeTax: '113.00', price1: '100.00', priceAfterDiscount: '100.00', moneyAfterConcessions: '200.00', moneyBeforeTax: '200.00', taxValue: '26.00' }],
  ['moneyAfterConcessions', '200', { num1: 2, discount: 1, taxRate: 13, concessions: 10 }, { money1: '226.00', priceAfterTax: '113.00', taxValue: '26.00', moneyAfterTax: '236.00', priceAfterTaxPre: '118.00', priceIncludeTax: '118.00', price1: '104.42', priceAfterDiscount: '104.42', moneyBeforeTax: '200.00' }],
  ['discount', '1', { priceIncludeTax: 0.125, num1: 1, taxRate: 0 }, { moneyAfterTax: '0.13', money1: '0.12', priceAfterTax: '0.125' }, 3],
  ['taxRate', '6', { includeTax: 1, priceIncludeTax: 113, discount: 1, num1: 2, money1: 226, moneyAfterTax: 226 }, { price1: '106.60', priceAfterDiscount: '106.60', moneyBeforeTax: '213.21', moneyAfterConcessions: '213.21', taxValue: '12.79', priceIncludeTax: '113.00', money1: 226, moneyAfterTax: 226 }],
  ['taxRate', '6', { includeTax: 0, price1: 100, discount: 1, num1: 2 }, { priceIncludeTax: '106.00', priceAfterTaxPre: '106.00', priceAfterTax: '106.00', moneyAfterTax: '212.00', money1: '212.00', moneyBeforeTax: '200.00', moneyAfterConcessions: '200.00', taxValue: '12.00' }],
  ['priceAfterTax', '90', { discount: 0.9, num1: 2, taxRate: 13, concessions: 10 }, { priceAfterTax: '90', priceAfterTaxClone: '90.00', priceIncludeTax: '100.00', price1: '88.50', priceAfterDiscount: '79.65', moneyBeforeTax: '159.29', money1: '180.00', taxValue: '20.71' }],
  ['price1', '12.', { discount: 1, num1: 1, taxRate: 0 }, { price1: '12.', priceIncludeTax: '12.00', money1: '12.00' }],
])('%s %s: the other numbers of the line follow', (typed, value, given, expected, places) => {
  open(given, places);
  expect(type(typed, value)).toMatchObject(expected);
}); // prettier-ignore

test('a field that is emptied counts as what it started with', () => {
  open({ priceIncludeTax: 100, num1: 1, taxRate: 0, discount: 0.5 });
  fieldNamed(page.bill.groups![0]!.fields, 'discount')!.defvalue = 0.9;
  expect(type('discount', '')).toMatchObject({ discount: '', priceAfterTax: '90.00' });
});

test('a line may be taxed at 0 %, which another quantity and its price leave as it is', async () => {
  open({ price1: 100, priceIncludeTax: 113, discount: 1, taxRate: 13, num1: 1 });
  const taxRate = fieldNamed(page.bill.groups![0]!.fields, 'taxRate')!;
  taxRate.defvalue = 13;
  expect(type('taxRate', '0')).toMatchObject({ money1: '100.00', taxValue: '0.00' });
  expect(type('num1', '2')).toMatchObject({ taxRate: 0, money1: '200.00', taxValue: '0.00' });
  await answer({ IsTaxWithScheme: false, ReturnPrice: 90 });
  expect(values()).toMatchObject({ taxRate: 0, priceIncludeTax: '90.00', money1: '180.00' });
  // Nothing isn't 0.
  for (const empty of ['', null]) {
    Object.assign(taxRate, { value: empty });
    expect(type('price1', '100')).toMatchObject({ taxRate: 13, priceIncludeTax: '113.00' });
  }
});

test('another quantity has a price of its own, from which the line is worked out anew', async () => {
  open({ price1: 100, priceIncludeTax: 113, discount: 1, taxRate: 13 });
  type('num1', '2');
  expect(vi.mocked(post).mock.calls.map(([url]) => url)).toEqual([
    'http://erp/sysn/view/sales/ladderPrice/MobileQuantityChange.ashx?__msgId=DetailQuantityChange&from=contractdetail&rowId=7&quantity=2',
  ]);
  await answer({ IsTaxWithScheme: true, ReturnPriceTax: 105.5, ReturnPrice: 90 });
  expect(values()).toMatchObject({ num1: '2', priceIncludeTax: '105.50', money1: '211.00' });
  expect(post).toHaveBeenCalledOnce();
  type('num1', '3');
  await answer({ IsTaxWithScheme: false, ReturnPriceTax: 105.5, ReturnPrice: 90 });
  expect(values()).toMatchObject({ price1: '90.00', priceIncludeTax: '101.70', money1: '305.10' });
  // Not every quantity has a price of its own.
  type('num1', '2');
  await answer({ IsTaxWithScheme: false, ReturnPrice: null });
  expect(values()).toMatchObject({ priceIncludeTax: '101.70', money1: '203.40' });
  // A price that was typed meanwhile stands.
  type('num1', '4');
  type('price1', '80');
  await answer({ IsTaxWithScheme: false, ReturnPrice: 70 });
  expect(values()).toMatchObject({ price1: '80', money1: '361.60' });
  // A discount goes with the price of the quantity, and may be half typed when that comes.
  type('num1', '5');
  type('discount', '1.');
  await answer({ IsTaxWithScheme: false, ReturnPrice: 60 });
  expect(values()).toMatchObject({ price1: '60.00', discount: '1.', money1: '339.00' });
});

test('formulas of the server go with the quantity, or lead to it', () => {
  open({ formula_a: 3, formula_b: 1, discount: 1, priceIncludeTax: 10, taxRate: 0, num1: 1 });
  expect(type('num1', '5', '@formula_b=@num1*@formula_a')).toMatchObject({
    formula_b: '15.00',
    formula_a: '3.00',
  });
  expect(type('formula_a', '4', '@num1=@formula_a*2')).toMatchObject({
    formula_a: '4',
    num1: '8.00',
    money1: '80.00',
  });
  const before = values();
  expect(type('num1', '9', '@formula_b=@discount*2')).toEqual({ ...before, num1: '9' });
});

test('the quantity in the other unit follows from the table of units', () => {
  const units = JSON.stringify([{ UnitId: 1, Bl: 1 }, { UnitId: 2, Bl: 12 }]); // prettier-ignore
  const unit = { dbname: 'unit', value: 1 };
  open({ discount: 1 }, 2, [unit, { dbname: 'unitBl', defvalue: units }, { dbname: 'AssistUnit', value: 2 }, { dbname: 'AssistNum', value: 1 }]); // prettier-ignore
  expect(type('num1', '30').AssistNum).toBe('2.50');
  fieldNamed(page.bill.groups![0]!.fields, 'unit')!.value = 3;
  expect(type('num1', '30').AssistNum).toBe('0.00');
});
