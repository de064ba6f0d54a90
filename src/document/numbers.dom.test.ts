import { beforeEach, expect, it, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import type { DocumentHeader, Field } from '@/shell/page-document';
import { installDocumentHelpers } from './document';
import { decimalText, fixedDecimals } from './numbers';

const settings = { floatbit: 2, moneybit: 3, disbit: 4, commpricebit: 5, salespricebit: 6 };

function open(header: DocumentHeader) {
  const page = openFakePage({ qvml: { header, body: {} } }, { 'body.sys.info': JSON.stringify(settings) });
  installDocumentHelpers();
  document.dispatchEvent(new Event('plusready'));
  return page;
}

beforeEach(() => void open({ moneybit: 2, numberbit: 3 }));

test('places come from the document, then from the settings of the system', () => {
  open({ numberbit: 0, moneybit: '' as never, hlbit: 6, pricebit: { comm: 3 } });
  expect(Bill.dot).toEqual({
    number: 0,
    money: 3,
    zk: 4,
    hl: 6,
    commprice: 3,
    salesprice: 6,
    zero: 0,
    default: { number: 2, money: 2, zk: 2, hl: 2 },
  });
});

it.each<
  [value: number | string, places: number | string, halfUp: number | string, halfToEven: number | string]
>([
  [2.45, 1, '2.5', '2.4'],
  [1.015, 2, '1.01', '1.02'],
  [1.025, 2, '1.02', '1.02'],
  [0.125, 2, '0.13', '0.12'],
  [3.5, 0, 3, 4],
  [3.5, '0', 3, 4],
  [2.5, 0, 2, 2],
  [-2.5, 0, -2, -2],
  [-3.5, 0, -3, -4],
  [-0.25, 1, '-0.2', '-0.2'],
  [-0.001, 2, '0.00', '0.00'],
  ['', 2, '0.00', '0.00'],
  ['', 0, 0, 0],
  ['1,234.5', 2, '1234.50', '1234.50'],
  ['1,234,567.5', 2, '1234567.50', '1234567.50'],
  ['1,234', 0, 1234, 1234],
  ['a,b,c', 2, 'ab,c', '0'],
  [7, 12, '7.000000000000', '7.000000000000'],
  [98765432101234.56, 4, '98765432101234.5600', '98765432101234.5600'],
])('rounds %s to %s places: half up %s, half to even %s', (value, places, halfUp, halfToEven) => {
  expect(Bill.FormatNumber(value, places)).toBe(halfUp);
  expect(Bill.FormatRound(value, places)).toBe(halfToEven);
});

it.each([
  [2.5, 0, '3'],
  [5, '0', '5'],
  [-2.5, 0, '-2'],
  [1.005, 2, '1.00'],
  [7, 2, '7.00'],
  ['', 2, '0.00'],
  ['x', 2, ''],
  [undefined, 2, ''],
  [1e-7, 8, '0.00000010'],
  [1e21, 1, '1000000000000000000000.0'],
  [0.07, 20, '0.07000000000000000000'],
])('pads %s to %s places: %s', (value, places, text) => {
  expect(app.NumberToFixed(value, places)).toBe(text);
  if (text) expect(app.NumberToFixed(value, places, true)).toBe(Number(text));
});

test('only 0 to 20 places can be asked for', () => {
  expect(() => app.NumberToFixed(1, 21)).toThrow('precision must be between 0 and 20');
});

test('fixed decimals follow the exact binary value', () => {
  const texts = [1.125, 1.005, -1.125, -0.001].map((value) => fixedDecimals(value, 2));
  expect(texts).toEqual(['1.13', '1.00', '-1.13', '0.00']);
  expect([0, 1e-7, -2.5e21].map(decimalText)).toEqual(['0', '0.0000001', '-2500000000000000000000']);
});

const typejson = (details: object) => JSON.stringify(details);

it.each<[Field, allowed: number | undefined]>([
  [{ dbtype: 'money' }, 2],
  [{ dbtype: 'money', numbit: 4 }, 4],
  [{ dbtype: 'money', numbit: 0 }, 2],
  [{ dbtype: 'money', typejson: typejson({ numbit: 1 }) }, 1],
  [{ dbtype: 'money', typejson: 'no json' }, 2],
  [{ dbtype: 'none', uitype: 'numberbox' }, 3],
  [{ uitype: 'zero', numbit: 2 }, 0],
  [{ dbtype: 'changenum', uitype: 'changenum' }, 3],
  [{ dbtype: 'changenum', uitype: 'ratebitbox' }, undefined],
  [{ dbtype: 'salesprice' }, 6],
  [{ dbtype: 'storeprice' }, undefined],
  [{ dbtype: 'other' }, 2],
])('checks the decimals of %o against %s places', (field, allowed) => {
  ui.toast = vi.fn();
  const isOut = (places: number) =>
    Bill.isOutOfDot({ title: '单价', ...field, value: `1${places ? '.' : ''}${'1'.repeat(places)}` });
  expect(isOut(allowed ?? 12)).toBe(false);
  expect(ui.toast).not.toHaveBeenCalled();
  if (allowed === undefined) return;
  expect(isOut(allowed + 1)).toBe(true);
  expect(ui.toast).toHaveBeenCalledWith('单价 小数位超长');
});

it.each<[Field, string, string]>([
  [{ uitype: 'numberbox' }, '', '0.000'],
  [{ uitype: 'numberbox', dbtype: 'money' }, '1,234.567', '1234.57'],
  [{ uitype: 'moneybox', typejson: typejson({ applytype: 'storeprice', numbit: 4 }) }, '1.5', '1.5000'],
  [{ uitype: 'moneybox', typejson: typejson({ applytype: 'commtotal' }) }, '1.5', '2'],
  [{ uitype: 'moneybox', typejson: typejson({ applytype: 'other', numbit: 4 }) }, '1.5', '1.50'],
  [{ uitype: 'intbox' }, '12.5', '13'],
  [{ dbtype: 'financeprice' }, '12.5', '13'],
  [{ uitype: 'textbox' }, '12.4', '12'],
])('writes a value of %o: %s as %s', (field, text, written) => {
  expect(Bill.FormatDecimalStr(field, text)).toBe(written);
  expect(Bill.isSupportFormatNumber(field)).toBe(field.uitype !== 'textbox');
});
