import { beforeEach, expect, test, vi } from 'vitest';
import type { CardField } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { BillRecord, Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { quotedValues as line } from './fake-line';
import { offerForm } from './offer-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/sales/price/';
const SAVED = 'PricemobileofferbillMingxiData';
let page: EditorPage;
let answers: ((response: object) => Promise<void>)[];
let listeners: Record<string, (data?: object) => void>;

beforeEach(() => {
  vi.unstubAllGlobals();
  answers = [];
  listeners = {};
  const answer = () =>
    new Promise((resolve) =>
      answers.push((response) => {
        resolve({ header: {}, body: { message: { data: JSON.stringify({ response }) } } });
        return new Promise((done) => void setTimeout(done));
      }),
    );
  vi.mocked(post)
    .mockReset()
    .mockImplementation(answer as never);
});

function open(bill: BillRecord): void {
  page = openEditor(bill, {
    url: `${folder}PriceMobileOffer.ashx`,
    header: { pricebit: { sale: 2 }, virpath: '../../../../' } as PageDocument['header'],
    script() {
      app.addMessageEvent = (name, take) => void (listeners[name] = take as never);
      editorScript(offerForm());
    },
  });
}

const event = (column: string, more = ''): Pick<Field, 'callback'> => ({
  callback: [{ procname: `client:HandleFieldFormul("${column}",2${more})` }],
});

const entered = ['num1', 'priceIncludeTax', 'priceAfterTax'];

function openForm(priceEvent = '', ...rows: object[]): void {
  const columns: Record<string, Omit<ColumnHeader, 'dbname'>> = { title: {} };
  for (const name of Object.keys(line)) {
    const more = name === 'priceAfterTax' ? priceEvent : '';
    if (entered.includes(name)) columns[name] = { display: 'editable', ...event(name, more) };
    else columns[`-${name}`] = {};
  }
  const cells = rows.map((row) => ['轴承', ...Object.values({ ...line, ...row })]);
  const company = { dbname: 'company', value: '3&4' };
  open({ caption: '报价添加', groups: [{ fields: [company] }, detailGroup(columns, cells)] });
}

const rowAt = (position: number) => {
  const row = page.details.line(page.detailList[position]!)!;
  return Object.fromEntries(Object.keys(line).map((name) => [name, row.get(name)]));
};

function type(column: string, value: string, position = 0): Record<string, Cell> {
  const { infos, details } = page.detailList[position]!;
  const field = [infos.pNum, ...details].find(({ dbname }) => dbname === column) as CardField;
  page.sumvUpdate(Object.assign(field, { value }), position);
  return rowAt(position);
}

const asked = () => vi.mocked(post).mock.calls.map(([url]) => url.replace('http://erp/sysn/view/sales/', ''));
const question = (id: number, quantity: number | string) =>
  `ladderPrice/MobileQuantityChange.ashx?__msgId=BillPriceDetailChangeQuantity&from=0&rowId=${id}&quantity=${quantity}`;

test('the row of a card takes what follows from its price with tax; from the discounted one if the server says so', () => {
  openForm('', {});
  const prices = { priceIncludeTax: 200, price1: '176.99', priceAfterTax: '180.00' };
  const changed = { ...prices, priceAfterTaxClone: '180.00', money1: '540.00' };
  expect(type('priceIncludeTax', '200')).toMatchObject(changed);
  expect(type('priceAfterTax', '90')).toMatchObject(changed);
  openForm(',"",true', {});
  expect(type('priceAfterTax', '90')).toMatchObject({ priceIncludeTax: '100.00', money1: '270.00' });
  expect(post).not.toHaveBeenCalled();
});

const priced = (Id: number, Num1: number, Price1: number) => ({ Id, Num1, Price1, Money1: 50 });

test('the server prices each quantity; only the answer to the last question about a line counts', async () => {
  openForm('', {}, { id: -8 });
  expect(type('num1', '2')).toMatchObject({ num1: 2, money1: '203.40' });
  type('num1', '4');
  type('num1', '5', 1);
  expect(asked()).toEqual([question(7, 2), question(7, 4), question(-8, 5)]);
  await answers[0]!([priced(7, 2, 90)]);
  expect(rowAt(0)).toMatchObject({ num1: 4, price1: 100 });
  await answers[1]!([priced(7, 0, 80), priced(8, 1, 1)]);
  expect([rowAt(0), rowAt(1)]).toMatchObject([{ num1: 4, price1: '80.00', money1: '50.00' }, { num1: 5, price1: 100 }]); // prettier-ignore
  await answers[2]!([priced(8, 5, 70)]);
  expect(rowAt(1)).toMatchObject({ num1: 5, price1: '70.00' });
});

const handBack = (more: object) =>
  listeners[SAVED]!(JSON.parse(JSON.stringify({ ...line, rowIndex: 0, ...more })) as object);

test('a line that comes back from its own page is taken at once, then priced for its quantity', async () => {
  openForm('', {}, { id: -8 });
  handBack({ num1: '6', formView: 'another' });
  expect([asked(), rowAt(0).num1]).toEqual([[], 3]);
  handBack({ id: '7', num1: '6.00', price1: '100.00', taxRate: undefined, TaxValue: '9' });
  const other = rowAt(1);
  expect([asked(), rowAt(0)]).toEqual([[question(7, '6.00')], expect.objectContaining({ id: 7, num1: '6.00', taxRate: 13, taxValue: '9' })]); // prettier-ignore
  expect(page.detailList[0]!.infos.pNum.value).toBe('6.00');
  await answers[0]!([{ Id: 7, Num1: 6, PriceAfterTax: 50, Money1: 500, MoneyBeforeTax: 442.48 }]);
  const prices = { priceAfterTax: '50.00', priceAfterTaxClone: '50.00', taxValue: '57.52' };
  expect([rowAt(0), rowAt(1)]).toEqual([expect.objectContaining({ num1: 6, ...prices }), other]);

  // The server may have opened the page by itself.
  handBack({ id: 8, num1: '4', rowIndex: undefined });
  expect(rowAt(1)).toMatchObject({ id: -8, num1: '4' });
  handBack({ id: 9, num1: '5', rowIndex: undefined });
  expect(asked().slice(1)).toEqual([question(8, 4), question(9, 5)]);
});

test.each([
  ['the quantity is the same', { num1: '3.00' }],
  ['the user has set the price', { num1: '6', PriceIncludeTax: '200.00' }],
  ['the user has granted a discount', { num1: '6', discount: '0.5' }],
])('the answer of the server leaves a line that was edited alone where %s', async (_, edited) => {
  openForm('', {}, { id: -8 });
  handBack({ priceIncludeTax: undefined, ...edited });
  const taken = rowAt(0);
  await answers[0]!([priced(7, 9, 71), priced(8, 3, 71)]);
  expect([rowAt(0), rowAt(1).price1]).toEqual([taken, '71.00']);
});

test('the page over the camera learns who buys, and what the offer comes to', async () => {
  openForm('', {});
  expect(page.bottomTools.btns).toMatchObject([{ text: '去确认', type: 'confirm' }]);
  const url = `${folder}PriceMobileBillScan.ashx?fromtype=priceofferbill&company=3%264&invoiceType=&pnum=&pmoney=&pcount=&plcount=`;
  window.LoadBillScanfBox = vi.fn();
  void window.getIntoScanfPage!({} as PageDocument);
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  await answers[0]!({});
  expect(vi.mocked(post).mock.lastCall![0]).toBe(url);
  expect(window.LoadBillScanfBox).toHaveBeenCalledWith(
    expect.objectContaining({ url, cbName: 'priceofferbillscan' }),
  );
});

function openLine(): void {
  // The copy of the discounted price is shown, and doesn't count.
  const values = { ...line, priceAfterTaxClone: 101.6 };
  const fields = Object.entries(values).map(([dbname, value]) => ({ dbname, value }));
  open({ caption: '报价明细编辑', groups: [{ fields }] });
}

const values = () =>
  Object.fromEntries(fieldsOf(page.bill.groups).map(({ dbname, value }) => [dbname, value]));

test('on the page of a line, the price with tax stands when the tax changes, and follows the quantity', async () => {
  openLine();
  expect(page.bottomTools.btns ?? []).toEqual([]);
  const enter = (dbname: string, value: string) =>
    page.sumvUpdate(
      Object.assign(fieldNamed(fieldsOf(page.bill.groups), dbname)!, { value, ...event(dbname) }),
    );
  enter('taxRate', '9');
  expect(values()).toMatchObject({ priceIncludeTax: 113, price1: '103.67', money1: '305.10' });
  enter('num1', '2');
  expect(asked()).toEqual([
    'ladderPrice/MobileQuantityChange.ashx?__msgId=DetailQuantityChange&from=pricedetail&rowId=7&quantity=2',
  ]);
  await answers[0]!({ IsTaxWithScheme: true, ReturnPriceTax: 109 });
  expect(values()).toMatchObject({ priceIncludeTax: '109.00', price1: '100.00', money1: '196.20' });
  // It hears of scanned lines, which it doesn't have.
  const before = Object.values(values()).map(String);
  listeners.priceofferbillscan!();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  await answers[1]!({});
  expect(Object.values(values())).toEqual(before);
  // The server may have opened it by itself: then the form doesn't know its place, but its number.
  const send = vi.spyOn(app, 'sendMessage').mockReturnValue();
  (window.productfinish as () => void)();
  expect(send).toHaveBeenCalledWith(SAVED, expect.objectContaining({ id: '7', num1: '2' }));
});
