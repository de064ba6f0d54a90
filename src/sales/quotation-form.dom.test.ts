import { AxiosError } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CardField } from '@/document/detail-rows';
import { completeForm } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { Cell, ColumnHeader, DocumentHeader, Field, Group } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';
import { quotationForm } from './quotation-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let page: EditorPage;
/** Answers the request that went out at a place. */
let answers: ((body: object) => Promise<void>)[];
let fail: (failure: Error) => void;

const price = (response: object) => ({ message: { data: JSON.stringify({ response }) } });

beforeEach(() => {
  vi.unstubAllGlobals();
  answers = [];
  vi.mocked(post)
    .mockReset()
    .mockImplementation(
      () =>
        new Promise((resolve, reject) => {
          fail = reject;
          answers.push((body) => {
            resolve({ header: {}, body } as never);
            return new Promise((done) => void setTimeout(done));
          });
        }) as never,
    );
});

// A page waits for the prices that it has asked for.
afterEach(async () => {
  vi.useRealTimers();
  for (const answer of answers) await answer({});
});

const folder = 'http://erp/sysn/view/sales/';
const asked = () => vi.mocked(post).mock.calls.map(([url]) => url.replace(folder, ''));

function open(title: string, groups: Group[], more: object = {}): void {
  page = openEditor(
    { caption: title, groups },
    {
      url: `${folder}price/Price.ashx`,
      header: { pricebit: { sale: 2 }, discountbit: 2, virpath: '../../../../' } as DocumentHeader,
      script() {
        Object.assign(windowDocument()!, more);
        editorScript(quotationForm());
      },
    },
  );
}

const event = (column: string): ColumnHeader => ({
  display: 'editable',
  cansave: 1,
  callback: [{ procname: `client:HandleFieldFormul("${column}",2,"",true)` }],
});
const columns = {
  '-id': {},
  title: {},
  num1: event('num1'),
  priceAfterTax: event('priceAfterTax'),
  '-priceAfterTaxClone': {},
  '-PriceIncludeTax': {},
  '-money1': {},
  '-commUnitAttr': {},
};
const bolt = [-5, '螺栓', 1, 10, 10, 10, 10, ''];
const nut = [6, '螺母', 1, 10, 10, 10, 10, ''];

const openForm = (...rows: Cell[][]) => open('报价添加', [detailGroup(columns, rows)]);
const row = (position = 0) => page.details.rows[position]!.slice(2).map(String);

function typeQuantity(value: string, position = 0): void {
  const field = page.detailList[position]!.infos.pNum as CardField;
  page.sumvUpdate(Object.assign(field, { value }), position);
}

const ladder = 'ladderPrice/MobileQuantityChange.ashx?__msgId=';

test('a quantity is priced by the server; only the last question about a line counts', async () => {
  openForm(bolt, nut);
  typeQuantity('1');
  typeQuantity('12');
  typeQuantity('3', 1);
  expect(asked()[1]).toBe(`${ladder}BillPriceDetailChangeQuantity&from=0&rowId=-5&quantity=12`);
  await answers[0]!(price([{ Id: 5, Num1: 1, PriceAfterTax: 99 }]));
  expect(row().slice(0, 2)).toEqual(['12', '10']);
  await answers[1]!(
    price([
      { Id: 5, Num1: 0, PriceAfterTax: 9, PriceIncludeTax: 9.5, Money1: 108 },
      { Id: 6, Num1: 1, PriceAfterTax: 99 },
    ]),
  );
  expect(row().slice(0, 5)).toEqual(['12', '9.00', '9.00', '9.50', '108.00']);
  expect(row(1).slice(0, 2)).toEqual(['3', '10']);
  // Whoever has emptied the quantity is typing the next one.
  typeQuantity('');
  await answers[2]!(price([{ Id: 6, Num1: 3, PriceAfterTax: 8 }]));
  expect(row(1)[1]).toBe('8.00');
  runServerScript('window.RefreshDetailPrices([{"Id":6,"PriceAfterTax":7}])');
  expect(row(1).slice(0, 4)).toEqual(['3', '7.00', '7.00', '10']);
});

test('a price that comes late is let go when a scan has brought another quantity meanwhile', async () => {
  openForm(bolt, nut);
  typeQuantity('99');
  typeQuantity('5', 1);
  const scanned = [[-5, '螺栓', '100.00', 8, 8, 8, 800, ''], [6, '螺母', '5.00', 10, 10, 10, 50, '']]; // prettier-ignore
  window.dealListview!(page, [detailGroup(columns, scanned)]);
  await answers[0]!(price([{ Id: 5, Num1: 99, PriceAfterTax: 9, Money1: 891 }]));
  await answers[1]!(price([{ Id: 6, Num1: 5, PriceAfterTax: 7, Money1: 35 }]));
  expect([row().slice(0, 2), row(1).slice(0, 2)]).toEqual([
    ['100.00', '8'],
    ['5', '7.00'],
  ]);
});

test('a price that got lost is asked for once more before the form is saved, which can do without it', async () => {
  openForm(bolt);
  typeQuantity('99');
  fail(new AxiosError('lost'));
  const isComplete = completeForm();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  await answers[1]!(price([{ Id: 5, Num1: 99, PriceAfterTax: 9, Money1: 891 }]));
  await isComplete;
  expect(row().slice(0, 2)).toEqual(['99', '9.00']);

  typeQuantity('100');
  fail(new AxiosError('lost'));
  const isCompleteWithout = completeForm();
  await vi.waitFor(() => expect(answers).toHaveLength(4));
  fail(new AxiosError('lost'));
  expect(await isCompleteWithout).toBe(true);
});

const receive = (line: object) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'PricebillMingxiData')!.fun(line as never);

test('a line that was edited is taken at once, then priced with what it costs now', () => {
  openForm(bolt);
  const unit = JSON.stringify({ v: { x_a: '1', x_b: 'G2', x_c: '3' } });
  const line = { rowIndex: 0, id: -5, num1: '4', commUnitAttr: unit, formula_a: '7.00', formula_b: '8.00' };
  const prices = { priceIncludeTax: '11', discount: '0.9', taxRate: '13' };
  receive({ ...line, ...prices, priceAfterTax: '9.90' });
  expect(row().slice(0, 2)).toEqual(['4', '9.90']);
  expect(JSON.parse(row()[5]!)).toEqual({ v: { x_a: '7.00', x_b: 'G2', x_c: '3' } });
  expect(asked()).toEqual([
    `${ladder}MobilePriceDetailCommit&from=&rowId=-5&quantity=4&priceIncludeTax=11&discount=0.9&taxrate=13`,
  ]);
  expect(() => receive({ ...line, num1: '5', commUnitAttr: '{' })).toThrow();
  expect([row()[0], asked().length]).toEqual(['4', 1]);
});

const field = (dbname: string, value: Field['value']): Field => ({ dbname, value });
const entered = (name: string) => fieldNamed(fieldsOf(page.bill.groups), name)!;

test('the page of a line is priced anew, and closes once the server knows the line', async () => {
  const line = { id: 7, num1: 1, discount: 1, taxRate: 13, price1: 100, priceIncludeTax: 113, money1: 113 };
  const fields = Object.entries(line).map(([dbname, value]) => field(dbname, value));
  // Further fields may go by the same names.
  const others = [field('unit', 'box'), field('unit', 'piece')];
  open('编辑明细项', [{ fields }, { fields: others }], { rowIndex: 2 });
  expect(page.bottomTools.btns ?? []).toEqual([]);
  const callback = [{ procname: 'client:HandleFieldFormul("num1",2)' }];
  page.sumvUpdate(Object.assign(entered('num1'), { value: '2', callback }));
  expect(asked()).toEqual([`${ladder}DetailQuantityChange&from=pricedetail&rowId=7&quantity=2`]);
  await answers[0]!(price({ IsTaxWithScheme: true, ReturnPriceTax: 56.5, ReturnPrice: 1 }));
  expect([entered('priceIncludeTax').value, entered('price1').value]).toEqual(['56.50', '50.00']);

  vi.useFakeTimers();
  const send = vi.spyOn(app, 'sendMessage').mockImplementation(() => {});
  const close = vi.spyOn(ui, 'close').mockImplementation(() => {});
  const finish = window.productfinish as () => void;
  finish();
  finish();
  await vi.advanceTimersByTimeAsync(500);
  expect(asked().slice(1)).toEqual(['price/Price.ashx']);
  fail(new Error('lost'));
  await vi.advanceTimersByTimeAsync(0);
  expect(close).not.toHaveBeenCalled();

  finish();
  await vi.advanceTimersByTimeAsync(500);
  void answers[2]!({});
  await vi.advanceTimersByTimeAsync(0);
  const saved = expect.objectContaining({ rowIndex: 2, num1: '2', priceIncludeTax: '56.50', unit: 'box' }) as object; // prettier-ignore
  expect(send).toHaveBeenCalledExactlyOnceWith('PricebillMingxiData', saved);
  expect(close).toHaveBeenCalledOnce();
});

test('the sheet grants a concession as an amount or as a rate, and keeps the rate', () => {
  openForm();
  const children = [field('yhtype', 0), field('yhmoney', 0), field('zk', 1)];
  const total = field('money1', 1000);
  window.addBillLayer([
    {
      groups: [{ fields: [{ dbname: 'yhdiv', children }, { children: [field('premoney', 1000)] }, total] }],
      commandbuttons: [{}],
    },
  ]);
  const sheet = page.commitLayerData!;
  const values = () => {
    const [, amount, rate] = sheet.body.fields[0]!.children!;
    return [amount!.value, rate!.value, sheet.body.fields[2]!.value, sheet.footers!.info!.money1];
  };
  const [kind, amount, rate] = sheet.body.fields[0]!.children!;
  rate!.value = 0.9;
  window.HandleYHDivFormul(Object.assign(amount!, { value: '100' }));
  expect(values()).toEqual(['100', '0.90', '900.00', '900.00']);
  kind!.value = 1;
  window.HandleSaleType();
  expect(values()).toEqual(['100.00', '0.90', '900.00', '900.00']);
  window.HandleYHDivFormul(Object.assign(rate!, { value: '0.85' }));
  expect(values()).toEqual(['150.00', '0.85', '850.00', '850.00']);
  [kind!.value, amount!.value] = [0, '200'];
  runServerScript('window.HandleSaleType()');
  expect(values()).toEqual(['200', '0.85', '800.00', '800.00']);
});

test('a number may come with thousands separators; what is none counts as 0', () => {
  openForm();
  expect(['1,234.5', 'abc'].map((text) => window.FormatNumber!(text, 2))).toEqual(['1234.50', '0']);
});

test.each([
  ['报价添加', 1],
  ['报价审批执行', 0],
])('%s: the bar at the foot has %i buttons', (title, count) => {
  open(title, [detailGroup(columns, [])]);
  expect(page.bottomTools.btns ?? []).toHaveLength(count);
});
