import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { openEditor } from '@/editor/fake-editor';
import { fieldNamed } from '@/document/form-fields';
import { lineOfOrder } from '@/purchase/line-chain';
import { lineEditor as purchaseLineEditor } from '@/purchase/line-editor';
import { privateScript } from '@/shell/private-script';
import { lineEditor } from './line-editor';
import type { LineKind } from '@/editor/line-calculation';
import { lineOfApplication, lineOfList, lineOfStockIn } from './line-rules';
import { dispatchLineEditor } from './stock-out-line-editor';

let page: EditorPage;
const fields = () => page.bill.groups![0]!.fields;

function open(kind: LineKind, values: Record<string, string | number>): void {
  const given = Object.entries(values).map(([dbname, value]) => ({ dbname, value }));
  page = openEditor(
    { caption: '明细编辑', groups: [{ title: '产品信息', fields: given }] },
    { header: { pricebit: { store: 4 } }, script: () => privateScript(lineEditor(kind)) },
  );
}

/** Types into a field, whose event names what follows. */
function type(dbname: string, value: string, more = ''): Record<string, unknown> {
  const field = fieldNamed(fields(), dbname)!;
  Object.assign(field, { value, callback: [{ procname: `client:HandleFieldFormul("${dbname}",3${more})` }] });
  page.sumvUpdate(field);
  return Object.fromEntries(fields().map(({ dbname, value }) => [dbname, value]));
}

beforeEach(() => vi.unstubAllGlobals());

test('quantity, price and amount follow each other, and what is typed stands', () => {
  open(lineOfApplication, { Num1: '3.00', price1: 2.5, Money1: '', AssistBl: 0.5, AssistNum: '', js: '' });
  expect(fieldNamed(fields(), 'js')!.value).toBe('0');
  expect(type('Num1', '3.')).toMatchObject({ Num1: '3.', price1: 2.5, Money1: '7.50', AssistNum: '1.50' });
  expect(type('price1', '2')).toMatchObject({ Num1: 3, Money1: '6.000', AssistNum: 1.5 });
  expect(type('Money1', '10')).toMatchObject({ Money1: '10', price1: '3.3333' });
  // The action of a field may ask for it, too.
  fieldNamed(fields(), 'Num1')!.value = 2;
  Bill.doFieldCallBack('client:HandleFieldFormul("Num1",3)');
  expect(fieldNamed(fields(), 'Money1')!.value).toBe('6.67');
  // Nothing is divided by 0, and no word is a number.
  type('Num1', '0');
  expect(type('Money1', '5')).toMatchObject({ price1: 3.3333, Money1: '5' });
  expect(type('Num1', 'x')).toMatchObject({ Num1: 'x', Money1: 5 });
});

test('a formula of the server may set the quantity, and with it all that follows', () => {
  open(lineOfStockIn, {
    num1: 1,
    price1: 2,
    money1: 2,
    formula_a: 4,
    formula_b: 5,
    assistBl: 1,
    AssistNum: 1,
  });
  expect(type('formula_a', '6', ',"@num1=@formula_a*(@formula_b-1)"')).toMatchObject({
    formula_a: '6',
    formula_b: '5.00',
    num1: '24.00',
    money1: '48.00',
  });
  const before = fields().map(({ value }) => value);
  for (const formula of ['@num1=alert(1)', '@num1=@price1*2', '@num1=@formula_b%2'])
    type('formula_a', '6', `,"${formula}"`);
  expect(fields().map(({ value }) => value)).toEqual(before);

  open(lineOfApplication, { Num1: 1, formula_a: 4, Price1: 2, Money1: 2 });
  const result = type('formula_a', '6', ',"@Num1=@formula_a*4"');
  expect(result).toMatchObject({ Num1: '24.00', Money1: '48.00' });
});

test('a line of the list has a second price', () => {
  open(lineOfList, { num1: 2, price1: 1, money1: 2, price2: 3, money2: 6 });
  expect(type('num1', '4')).toMatchObject({ money1: '4.00', money2: '12.00' });
  expect(type('price2', '5')).toMatchObject({ money1: 4, money2: '20.0000' });
  expect(type('money2', '2')).toMatchObject({ price1: 1, price2: '0.5000' });
});

test.each([
  ['is bought', () => purchaseLineEditor(lineOfOrder)],
  ['comes in', () => lineEditor(lineOfStockIn)],
  ['goes out', dispatchLineEditor],
])('what the measures of a unit come to has the decimals of the document where a line %s', (_, script) => {
  const unit = { dbname: 'commUnitAttr', defvalue: '{vformula:{area:1}}' };
  const area = { dbname: 'formula_area', uitype: 'textbox', formula: '@long*@wide' };
  const measures = [{ dbname: 'long', value: 1.234 }, { dbname: 'wide', value: 2.345 }]; // prettier-ignore
  const bill = { caption: '明细编辑', groups: [{ fields: [unit, ...measures, area] }] };
  page = openEditor(bill, { script: () => privateScript(script()) });
  expect(fieldNamed(fields(), 'formula_area')!.value).toBe('2.89');
});
