import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import type { Cells } from '@/document/line-formulas';
import { CardCalculation, cellsAfter } from '@/editor/card-calculation';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { openFakePage } from '@/shell/fake-page';
import type { Cell } from '@/shell/page-document';
import { linePrices } from './line-prices';

const columns = { price: 'price', quantity: 'num', amount: 'money' };
const taxTable = JSON.stringify([
  { TypeId: 1, TaxRate: 0 },
  { TypeId: '3', TaxRate: 13 },
]);
const steps = JSON.stringify([
  { StartF: 0, EndF: 5, TempPrice: 10 },
  { StartF: 5, EndF: '10', TempPrice: 9 },
]);
const agreed = { IsTax: 1, StairPriceJson: steps, FixedPrice: 8, PriceInvoiceType: 3 };

beforeEach(() => {
  vi.unstubAllGlobals();
  openFakePage();
  installDocumentHelpers();
});

const change = (line: Cells, column: string, value: Cell) =>
  cellsAfter(linePrices(columns), (name) => ({ invoiceTypeJson: taxTable, ...line })[name], {
    column,
    value,
    places: 2,
  });

test.each<[string, line: Cells, changed: string, value: Cell, after: Cells]>([
  ['a quantity', { price: '2.50' }, 'num', '3', { num: 3, money: '7.50' }],
  ['a quantity that is still being typed', { price: 2 }, 'num', '12.', { num: 12, money: '24.00' }],
  ['no quantity', { price: 2 }, 'num', '', { num: 0, money: '0.00' }],
  ['a price, which stands against the agreed one', { ...agreed, num: 4 }, 'price', '7', { money: '28.00' }],
  ['a discount', { premoney: '100', price: 1 }, 'yhmoney', '12.5', { money: '87.50' }],
  ['a discount factor', { premoney: '100', price: 1 }, 'zk', '0.85', { money: '85.00' }],
  [
    'a discount on a line without a price',
    { premoney: '100', price: '' },
    'zk',
    '0.5',
    { price: 0, money: '50.00' },
  ],
  ['an amount', { price: 1, num: 2 }, 'money', '5', {}],
  ['a quantity beside a price that is no number', { price: '面议' }, 'num', 2, { num: 2 }],
])('what follows from %s', (_case, line, column, value, after) => {
  expect(change(line, column, value)).toEqual(after);
});

test.each<
  [string, line: Cells, quantity: number, price: string, rate: string, invoice: Cell, amount: string]
>([
  ['in the first step', agreed, 4, '10.00', '13.00', 3, '40.00'],
  ['where the next step begins', agreed, 5, '9.00', '13.00', 3, '45.00'],
  ['beyond all steps', agreed, 12, '8.00', '13.00', 3, '96.00'],
  [
    'without tax',
    { IsTax: '2', FixedPrice: 100, PriceInvoiceType: '3' },
    1,
    '113.00',
    '13.00',
    '3',
    '113.00',
  ],
  ['of an unknown invoice', { IsTax: 2, FixedPrice: 9, PriceInvoiceType: 7 }, 1, '9.00', '0.00', 7, '9.00'],
  [
    'to fall back on',
    { IsTax: 1, PriceStrategy: 100, InvoiceTypeStrategy: 3 },
    2,
    '113.00',
    '13.00',
    3,
    '226.00',
  ],
  ['of more decimals', { IsTax: 1, FixedPrice: 10.123, PriceInvoiceType: 1 }, 3, '10.12', '0.00', 1, '30.37'],
])('the price agreed %s', (_case, line, quantity, price, taxRate, InvoiceType, money) => {
  expect(change(line, 'num', quantity)).toEqual({ num: quantity, price, taxRate, InvoiceType, money });
});

const follows = (column: string) => ({ callback: [{ procname: `client:HandleFieldFormul("${column}",2)` }] });
const editable = { cansave: 1, display: 'editable' } as const;

function openLines(ladder = steps) {
  const prices = new CardCalculation(linePrices({ ...columns, quantity: 'num1' }));
  const options = [
    { n: '普通发票', v: 1 },
    { n: '专用发票', v: 3 },
  ];
  const list = detailGroup(
    {
      title: { cansave: 1 },
      num1: { cansave: 1, uitype: 'numberbox', ...follows('num1') },
      price: { ...editable, uitype: 'moneybox', dbtype: 'money', ...follows('price') },
      money: { cansave: 1, display: 'readonly', uitype: 'moneybox', numbit: 2 },
      InvoiceType: { cansave: 1, display: 'readonly', uitype: 'selectbox', source: { options } },
      note: editable,
      '-IsTax': {},
      '-StairPriceJson': {},
      '-PriceInvoiceType': {},
      '-invoiceTypeJson': {},
    },
    ['a', 'b'].map((title) => [title, '1', 10, 10, 1, '', 1, ladder, 3, taxTable]),
  );
  const script = () => {
    window.handleFieldFormul = (field, position) => prices.change(field, position);
  };
  const page = openEditor({ groups: [list] }, { script });
  const posted = () => Bill.GetLvwData(page.lvwData.listview!)!.split('\u0002\u0004').slice(1).map((row) => row.split('\u0001\u0003').join(' ')); // prettier-ignore
  return { page, posted };
}

test('what is typed on a card reaches its own row, and card and row show what follows', () => {
  const { page, posted } = openLines();
  const { infos, details } = page.detailList[1]!;
  infos.pNum.value = '6.';
  page.sumvUpdate(infos.pNum, 1);
  expect([infos.pNum, ...details, ...infos.pInfos].map(({ value }) => value)).toEqual([
    '6.',
    '9.00',
    '',
    '54.00',
    '专用发票',
  ]);
  expect(posted()).toEqual(['a 1 10 10 1 ', 'b 6 9.00 54.00 3 ']);

  const [price, note] = details;
  price!.value = '8';
  page.sumvUpdate(price, 1);
  // The quantity was only tapped into.
  page.sumvUpdate(Object.assign(infos.pNum, { isKnown: true }), 1);
  note!.value = '急';
  page.sumvUpdate(note, 1);
  expect(posted()[1]).toBe('b 6 8 48.00 3 急');
});

test('agreed prices that cannot be read leave the price alone, and the typed quantity counts', () => {
  const { page, posted } = openLines('[{');
  const { pNum } = page.detailList[0]!.infos;
  pNum.value = '7';
  page.sumvUpdate(pNum, 0);
  expect(posted()[0]).toBe('a 7 10 10 1 ');
});
