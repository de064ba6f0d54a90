import { beforeEach, expect, test, vi } from 'vitest';
import type { CardField } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { Cell, DocumentHeader, Group } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';
import { quotedValues, type Values } from './fake-line';
import { PriceMatrix } from './price-matrix';
import { lineOfQuotation } from './price-matrix-rules';

let page: EditorPage;
const priced = vi.fn();

beforeEach(() => {
  vi.unstubAllGlobals();
  priced.mockReset();
});

function open(...groups: Group[]): void {
  const matrix: PriceMatrix = new PriceMatrix({
    ...lineOfQuotation,
    end: (typed, numbers, { isOnForm }) => {
      if (typed === 'num1') priced(matrix.lineId(), numbers.get('num1'), Boolean(isOnForm));
    },
  });
  page = openEditor(
    { caption: '报价', groups },
    {
      header: { pricebit: { sale: 2 } } as DocumentHeader,
      script: () =>
        editorScript({
          ...matrix.calls,
          hooks: { handleFieldFormul: (field, position) => matrix.changeAt(field, position) },
        }),
    },
  );
}

const line: Values = {
  ...quotedValues,
  pricejy: 4,
  tpricejy: 12,
  suggestsaleprice: 5,
  tsuggestsaleprice: 15,
};

const openLine = (more: Values = {}) =>
  open({
    fields: Object.entries({ ...line, ...more }).map(([dbname, value]) => ({
      dbname,
      value: value as string,
    })),
  });

const values = () =>
  Object.fromEntries(fieldsOf(page.bill.groups).map(({ dbname, value }) => [dbname, value]));

function type(dbname: string, value: string, formula = ''): Values {
  const field = fieldNamed(fieldsOf(page.bill.groups), dbname)!;
  const procname = `client:HandleFieldFormul("${dbname}",2${formula && `,"${formula}"`})`;
  page.sumvUpdate(Object.assign(field, { value, callback: [{ procname }] }));
  return values();
}

const prices = { priceIncludeTax: '113.00', price1: '100.00', priceAfterDiscount: '90.00' };
const total = { moneyBeforeTax: '270.00', money1: '305.10', taxValue: '35.10' };

test.each<[typed: string, value: string, expected: Values, given?: Values]>([
  ['price1', '100', { ...prices, ...total, price1: '100', priceAfterTax: '101.70', priceAfterTaxClone: '101.70' }],
  ['price1', '12.', { price1: '12.', priceIncludeTax: '13.56', money1: '36.61' }],
  ['price1', 'abc', { priceIncludeTax: '0', money1: '0', discount: 0.9 }],
  ['discount', '1', { priceAfterDiscount: '100.00', priceAfterTax: '113.00', moneyBeforeTax: '300.00', money1: '339.00', taxValue: '39.00', priceIncludeTax: 113 }],
  ['priceIncludeTax', '113', { ...prices, ...total, priceIncludeTax: '113', priceAfterTaxClone: '101.70' }],
  ['priceAfterTax', '101.7', { ...prices, ...total, priceAfterTax: '101.7', priceAfterTaxClone: '101.70' }],
  ['priceAfterTaxClone', '101.7', { ...prices, ...total, priceAfterTax: '101.70' }],
  ['taxRate', '9', { priceIncludeTax: '109.00', priceAfterTax: '98.10', money1: '294.30', moneyBeforeTax: '270.00', taxValue: '24.30', price1: 100 }],
  ['taxRate', '9', { price1: '103.67', priceAfterDiscount: '93.30', moneyBeforeTax: '279.91', taxValue: '25.19', priceIncludeTax: 113, money1: 305.1, includeTax: 1 }, { includeTax: 1 }],
  ['moneyBeforeTax', '270', { ...prices, money1: '305.10', taxValue: '35.10', priceAfterTax: '101.70' }],
  // A tax is worked out from its rate: halves may fall to either side.
  ['num1', '3', { taxValue: '1.21' }, { price1: 7.5, taxRate: 6 }],
  ['moneyBeforeTax', '32.5', { taxValue: '4.23' }],
  ['priceAfterTax', '8.34', { taxValue: '1.21' }, { num1: 5, taxRate: 3 }],
  ['money1', '305.1', { ...prices, moneyBeforeTax: '270.00', taxValue: '35.10', priceAfterTax: '101.70' }],
  // Nothing is divided by a quantity of 0.
  ['money1', '100', { price1: 100, moneyBeforeTax: '88.50' }, { num1: 0 }],
  ['pricejy', '2.5', { tpricejy: '7.50' }],
  ['num1', '2', { tpricejy: '8.00', tsuggestsaleprice: '10.00', moneyBeforeTax: '180.00', money1: '203.40', taxValue: '23.40' }],
])('%s %s: the other numbers of a line follow', (typed, value, expected, given) => {
  openLine(given);
  expect(type(typed, value)).toMatchObject(expected);
}); // prettier-ignore

test('where the page knows no decimals for prices, a change stands alone', () => {
  openLine();
  delete windowDocument()!.header.pricebit;
  const before = values();
  expect(type('price1', '12.5')).toEqual({ ...before, price1: '12.5' });
});

test('formulas of the server go with the quantity, or lead to it', () => {
  openLine({ formula_a: 2, formula_b: 1 });
  expect(type('num1', '3', '@formula_b=@num1*@num1')).toMatchObject({ formula_b: '9.00', formula_a: '2.00' });
  expect(type('formula_a', '4', '@num1=@formula_a*2')).toMatchObject({
    formula_a: '4',
    num1: '8.00',
    money1: '813.60',
  });
  expect(priced).toHaveBeenLastCalledWith(7, 8, false);
  // What was typed into it stands.
  expect(type('price1', '10')).toMatchObject({ formula_a: '4', formula_b: '9.00' });
  const before = values();
  expect(type('num1', '9', '@formula_b=@discount*2')).toEqual({ ...before, num1: '9' });
  expect(priced).toHaveBeenCalledTimes(2);
});

const event = (column: string) => ({
  display: 'editable',
  callback: [{ procname: `client:HandleFieldFormul("${column}",2,"",true)` }],
});

function openForm(rows: Cell[][]): void {
  const hidden = Object.keys(line).filter((name) => name !== 'num1' && name !== 'priceAfterTax');
  const columns = Object.fromEntries(hidden.map((name) => [`-${name}`, {}]));
  const shown = { title: {}, num1: event('num1'), priceAfterTax: event('priceAfterTax') };
  open(detailGroup({ ...columns, ...shown }, rows));
}

const rowOf = ({ num1, priceAfterTax, ...rest }: Values) => [
  ...Object.values(rest),
  '轴承',
  num1,
  priceAfterTax,
];

const rows = () => page.details.rows.map((row) => [...row]);

function typeOnCard(column: string, value: string, position: number): Values {
  const { infos, details } = page.detailList[position]!;
  const field = [infos.pNum, ...details].find(({ dbname }) => dbname === column) as CardField;
  page.sumvUpdate(Object.assign(field, { value }), position);
  const row = page.details.line(page.detailList[position]!)!;
  return Object.fromEntries(Object.keys(line).map((name) => [name, row.get(name)]));
}

test('on the form, the row of a card takes what follows from its quantity and its price', () => {
  openForm([rowOf(line), rowOf({ ...line, id: -8 })]);
  expect(typeOnCard('num1', '2', 1)).toMatchObject({ num1: 2, tpricejy: '8.00', money1: '203.40' });
  expect(priced).toHaveBeenLastCalledWith(-8, 2, true);
  expect(typeOnCard('priceAfterTax', '90', 1)).toMatchObject({ priceAfterTax: '90.00', price1: '88.50', num1: 2, money1: '180.00' }); // prettier-ignore
  const before = rows();
  typeOnCard('num1', '', 1);
  expect(rows()).toEqual(before);
  expect(before[0]).toEqual(rowOf(line));
  expect(priced).toHaveBeenCalledOnce();
});

test.each<[empty: string, expected: Values]>([
  ['pricejy', { num1: 2, tpricejy: '0.00', moneyBeforeTax: '180.00', money1: '203.40', taxValue: '23.40' }],
  ['taxRate', { num1: 2, moneyBeforeTax: '180.00', money1: '180.00', taxValue: '0.00' }],
  // Without it, the line would cost nothing.
  ['discount', { ...line, discount: '' }],
])('the row of a card takes what follows from its quantity while its %s is empty', (empty, expected) => {
  openForm([rowOf({ ...line, [empty]: '' })]);
  expect(typeOnCard('num1', '2', 0)).toMatchObject(expected);
});

test('while a quantity is empty to be typed anew, its line has the one before', () => {
  openForm([rowOf(line)]);
  page.detailList[0]!.infos.pNum.value = '';
  expect(typeOnCard('priceAfterTax', '90', 0)).toMatchObject({ num1: 3, money1: '270.00' });
});

test('on a form without lines, nothing follows from the quantity of one', () => {
  openForm([]);
  runServerScript('HandleFieldFormul("num1",2,"",true)');
  expect(priced).not.toHaveBeenCalled();
});
