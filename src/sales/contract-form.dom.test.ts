import { mount } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import type { EditorPage } from '@/editor/editor-page';
import { type EditorScript, editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { LinesBefore } from '@/editor/lines-before';
import type { CardField } from '@/document/detail-rows';
import { completeForm } from '@/document/form-changes';
import type { Cell, ColumnHeader, Field, FieldOption, PageDocument } from '@/shell/page-document';
import { fieldComponents } from '@/fields/components';
import { changeDiscount } from '@/fields/discount-box';
import { SheetPlans } from '@/frame/sheet-plans';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';
import { contractForm, newContractForm } from './contract-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/sales/contract/';
const calls = (column: string): ColumnHeader => ({
  display: 'editable',
  cansave: 1,
  callback: [{ procname: `client:HandleFieldFormul("${column}",2)` }],
});
const columns = (isNew: boolean) => ({
  [isNew ? '-mxid' : '-id']: { cansave: 1 } as const,
  title: {},
  num1: calls('num1'),
  '-discount': {},
  PriceIncludeTax: calls('PriceIncludeTax'),
  priceAfterTax: isNew ? ({ display: 'readonly' } as const) : calls('priceAfterTax'),
  MoneyAfterTax: { display: 'readonly' } as const,
  '-money1': {},
});

let page: EditorPage;
let answers: ((lines: object[]) => Promise<void>)[];

beforeEach(() => {
  vi.unstubAllGlobals();
  answers = [];
  vi.mocked(post)
    .mockReset()
    .mockImplementation(
      () =>
        new Promise((resolve) =>
          answers.push((response) => {
            resolve({ header: {}, body: { message: { data: JSON.stringify({ response }) } } } as never);
            return new Promise((done) => void setTimeout(done));
          }),
        ) as never,
    );
});

function open(script: () => EditorScript, ...rows: Cell[][]): void {
  const name = script === newContractForm ? 'MobilContract.ashx' : 'ContractBill.ashx';
  const base = { title: '基本信息', fields: [{ dbname: 'company', value: 3 }] };
  page = openEditor(
    { caption: '合同添加', groups: [base, detailGroup(columns(script === newContractForm), rows)] },
    {
      url: folder + name,
      header: { pricebit: { sale: 2 }, virpath: '../../../../' } as PageDocument['header'],
      script: () => editorScript(script()),
    },
  );
}

const fieldOf = (column: string, position = 0): CardField => {
  const { infos, details } = page.detailList[position]!;
  return [infos.pNum, ...details, ...infos.pInfos].find(({ dbname }) => dbname === column)!;
};

function type(column: string, value: string, more: object = {}, position = 0): void {
  page.setEditDetailIndex(position);
  const field = Object.assign(fieldOf(column, position), { value }, more);
  page.sumvUpdate(field, position);
}

const row = (position = 0) => page.details.rows[position]!.slice(2).map(String);
const asked = () => vi.mocked(post).mock.calls.map(([url]) => url.replace('http://erp/sysn/view/sales/', ''));

test('either price of a line follows the other, on its card, too; without a number, nothing does', () => {
  open(contractForm, [1, '螺栓', 3, 0.9, 50, 45, 135, 135]);
  type('PriceIncludeTax', '100.00');
  expect(row().slice(2, 5)).toEqual(['100.00', '90.00', '270.00']);
  expect([fieldOf('priceAfterTax').value, fieldOf('MoneyAfterTax').value]).toEqual(['90.00', '270.00']);
  type('priceAfterTax', '45');
  expect(row().slice(2, 5)).toEqual(['50.00', '45', '135.00']);
  expect(fieldOf('PriceIncludeTax').value).toBe('50.00');
  type('PriceIncludeTax', '');
  expect(row().slice(2, 5)).toEqual(['50.00', '45', '135.00']);
});

test('on a new contract, a line without a price costs nothing; its discounted price is only read', () => {
  open(newContractForm, [1, '螺栓', 4, 0.5, 10, 5, 20, 20]);
  type('PriceIncludeTax', '80');
  expect([...row().slice(2, 5), fieldOf('priceAfterTax').text]).toEqual(['80', '40.00', '160.00', '40.00']);
  type('PriceIncludeTax', '');
  expect(row().slice(2, 5)).toEqual(['', '0.00', '0.00']);
});

const price = 'ladderPrice/MobileQuantityChange.ashx?__msgId=BillContractDetailChangeQuantity&from=billContractDetailChangeQuantity'; // prettier-ignore

test('a quantity is priced when it has been typed; an answer that comes too late is dropped', async () => {
  open(contractForm, [-12, '螺栓', 1, 1, 10, 10, 10, 10], [13, '螺母', 1, 1, 10, 10, 10, 10]);
  type('num1', '2', { isInFocus: true });
  expect(asked()).toEqual([]);
  type('num1', '20', { isInFocus: false });
  type('num1', '200', { isInFocus: false });
  expect(asked()).toEqual([20, 200].map((count) => `${price}&rowId=-12&quantity=${count}`));

  await answers[1]!([{ Id: 12, Num1: 200, PriceAfterTax: 8, Money1: 1600 }]);
  await answers[0]!([{ Id: 12, Num1: 20, PriceAfterTax: 9, Money1: 180 }]);
  expect([row()[0], row()[3], row()[5], fieldOf('priceAfterTax').value]).toEqual(['200', '8.00', '1600.00', '8.00']); // prettier-ignore

  // Whoever only taps into the quantity keeps the price.
  type('num1', '200', { isInFocus: false, isKnown: true });
  expect(answers).toHaveLength(2);
  type('num1', '300', { isInFocus: true, isKnown: false });
  type('num1', '300', { isInFocus: false, isKnown: true });
  expect(asked()[2]).toBe(`${price}&rowId=-12&quantity=300`);

  // What is typed meanwhile stands.
  type('num1', '30', { isInFocus: false, isKnown: false });
  type('priceAfterTax', '7');
  await answers[3]!([{ Id: 12, Num1: 30, PriceAfterTax: 9, Money1: 270 }]);
  expect(row()[3]).toBe('7');
  // A scan has brought one more, at a price of its own.
  type('num1', '99', { isInFocus: false, isKnown: false });
  window.dealListview!(page, [detailGroup(columns(false), [[-12, '螺栓', 100, 1, 6, 6, 600, 600]])]);
  await answers[4]!([{ Id: 12, Num1: 99, PriceAfterTax: 9, Money1: 891 }]);
  expect([row()[0], row()[3]]).toEqual(['100', '6']);
});

test('another customer has other prices for all lines; else the server reprices the line that was touched last', () => {
  open(contractForm, [-12, '螺栓', 3, 0.9, 113, 101.7, 305.1, 305.1], [13, '螺母', 1, 0.9, 10, 9, 9, 9]);
  type('num1', '3', { isInFocus: true });
  const lines = [
    { Id: 12, Num1: 0, PriceIncludeTax: 55.556, PriceAfterTax: 50, Money1: 150 },
    { Id: 13, Num1: 2, PriceIncludeTax: '0.00', PriceAfterTax: 8, Money1: 16 },
  ];
  const change = (command: string) => runServerScript(`window.${command}(${JSON.stringify(lines)})`);
  change('RefreshDetailPrices');
  const first = ['3', '0.9', '55.56', '50.00', '305.1', '150.00'];
  expect([row(), row(1)]).toEqual([first, ['1', '0.9', '10', '9', '9', '9']]);
  change('UpdateContractBillDetailFields');
  expect([row(), row(1)]).toEqual([first, ['2', '0.9', '10', '8.00', '9', '16.00']]);
});

const pricedLines = (Num1: number) =>
  [1, 2].map((Id) => ({ Id, Num1, PriceIncludeTax: 8, PriceAfterTax: 8, Money1: Num1 * 8 }));

test('what is entered on lines while another customer is chosen stands, and is priced for him', async () => {
  open(contractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10], [2, '螺母', 1, 1, 10, 10, 10, 10]);
  const answers: ((count: number) => void)[] = [];
  vi.mocked(post).mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((count) => {
          const scripttext = `window.UpdateContractBillDetailFields(${JSON.stringify(pricedLines(count))})`;
          resolve({ header: {}, body: { callback: { scripttext } } } as never);
        }),
      ) as never,
  );
  const company = { dbname: 'company', value: 4, callback: { procname: 'CompanyChange' } };
  void page.listCallback({ src: company } as never);
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  type('num1', '20', { isInFocus: true });
  type('PriceIncludeTax', '7', {}, 1);
  answers[0]!(1);
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]!(20);
  await vi.waitFor(() => expect(row()[2]).toBe('8.00'));
  expect([row()[0], row()[5], row(1)[2], row(1)[3]]).toEqual(['20', '160.00', '7', '7.00']);
});

test('a price that is typed after the choice of a customer got lost stands; the other lines are repriced', async () => {
  open(contractForm, [-12, '螺栓', 3, 1, 10, 10, 30, 30], [13, '螺母', 1, 1, 10, 10, 10, 10]);
  const lines = [12, 13].map((Id) => ({ Id, PriceIncludeTax: 8, PriceAfterTax: 8, Money1: 8 }));
  const scripttext = `window.UpdateContractBillDetailFields(${JSON.stringify(lines)})`;
  vi.mocked(post)
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockResolvedValue({ header: {}, body: { callback: { scripttext } } });
  await page.listCallback({ dbname: 'company', callback: [{ procname: 'CompanyChange' }] });
  type('PriceIncludeTax', '333');
  expect(await completeForm()).toBe(true);
  expect([row()[2], row(1)[2]].map(Number)).toEqual([333, 8]);
});

test.each([contractForm, newContractForm])(
  'each line gets its price, though the next one has been changed since (%#)',
  async (script) => {
    open(script, [1, '螺栓', 1, 1, 10, 10, 10, 10], [2, '螺母', 1, 1, 10, 10, 10, 10]);
    type('num1', '5');
    type('num1', '6', {}, 1);
    await answers[0]!([
      { Id: 1, Num1: 5, PriceIncludeTax: 9, PriceAfterTax: 9, Money1: 45, MoneyAfterTax: 45 },
    ]);
    await answers[1]!([
      { Id: 2, Num1: 6, PriceIncludeTax: 8, PriceAfterTax: 8, Money1: 48, MoneyAfterTax: 48 },
    ]);
    expect([row()[3], row(1)[3]]).toEqual(['9.00', '8.00']);
  },
);

const posted = () => String(Bill.NetVerGetBillCBParams().get('lines'));

test('a new contract shows and posts the price of a quantity', async () => {
  open(newContractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10], [2, '螺母', 1, 1, 10, 10, 10, 10]);
  type('num1', '');
  type('num1', '1');
  type('num1', '12');
  expect(asked()).toEqual([1, 12].map((count) => `${price}&rowId=1&quantity=${count}`));
  const line = { Id: 1, Num1: 5, PriceIncludeTax: 8, PriceAfterTax: 8, Money1: 96, MoneyAfterTax: 96 };
  await answers[1]!([line]);
  expect([fieldOf('PriceIncludeTax').value, posted()]).toEqual(['8.00', expect.stringContaining('8.00')]);
  // The quantity comes into the row when its input is left.
  expect(row()).toEqual(['1', '1', '8.00', '8.00', '96.00', '96.00']);
  // The same price as before is a price, too, once somebody types it.
  type('PriceIncludeTax', '10');
  posted();
  expect(row()[2]).toBe('10');

  const lines = [line, { ...line, Id: 2 }];
  runServerScript(`window.RefreshDetailPrices(${JSON.stringify(lines)})`);
  expect([row()[2], row(1)[2]]).toEqual(['8.00', '10']);
  runServerScript(`window.UpdateMobilContractDetailFields(${JSON.stringify(lines)})`);
  expect([row(1)[2], fieldOf('PriceIncludeTax', 1).value]).toEqual(['8.00', '8.00']);
});

test('a price that comes while the user is in its input waits there', async () => {
  open(newContractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10]);
  const line = { Id: 1, PriceAfterTax: 8, Money1: 8, MoneyAfterTax: 8 };
  const bring = (PriceIncludeTax: number) =>
    runServerScript(`window.RefreshDetailPrices([${JSON.stringify({ ...line, PriceIncludeTax })}])`);
  const props = { datas: fieldOf('PriceIncludeTax'), index: 0 };
  const input = mount(fieldComponents['money-box'], { props, attachTo: document.body }).get('input');
  input.element.focus();
  bring(8);
  await nextTick();
  expect(input.element.value).toBe('');
  input.element.blur();
  await nextTick();
  expect(input.element.value).toBe('8.00');

  // What was typed stands, also over another price.
  input.element.focus();
  await input.setValue('12');
  bring(9);
  await nextTick();
  expect(input.element.value).toBe('12');
  input.element.blur();
  expect(posted()).toContain('12');
  expect(posted()).not.toContain('9.00');
});

test.each([
  ['stands when its line is scanned, with all that follows from it', ['7'], 8, 7],
  ['gives way where nothing was typed', [], 8, 8],
  ['gives way where it is deleted again', ['7', ''], 8, 8],
  ['is as before where it is deleted again, and the server only says what he was told', ['7', ''], 7, 10],
])('a price with the cursor in it %s', async (_, [typed, ...later], answered, price) => {
  const line = [1, '螺栓', 1, 1, 10, 10, 10, 10];
  open(newContractForm, line, [2, ...line.slice(1)]);
  const props = { datas: fieldOf('PriceIncludeTax', 1), index: 1 };
  const attrs = { onInputtextchange: (field: Field, position: number) => page.sumvUpdate(field, position) };
  const input = mount(fieldComponents['money-box'], { props, attrs, attachTo: document.body }).get('input');
  const lines = new LinesBefore();
  input.element.focus();
  if (typed) await input.setValue(typed);
  lines.withoutSteps(() => undefined);
  const scanned = [2, '螺栓', 2, 1, answered, answered, 2 * answered, 2 * answered];
  lines.update([detailGroup(columns(true), [line, scanned])]);
  for (const text of later) await input.setValue(text);
  input.element.blur();
  await nextTick();
  expect(Number(input.element.value)).toBe(price);
  expect([row(), row(1)].map((cells) => cells.slice(0, 5).map(Number))).toEqual([
    [1, 1, 10, 10, 10],
    [2, 1, price, price, 2 * price],
  ]);
});

const children = () => window.showYHlayer!()!.children!.map(({ value, max }) => [value, max]);

test('the bar offers a discount, whose amount ends at what the server allows', () => {
  open(contractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10]);
  expect((page.bottomTools.btns as { text?: string }[]).map(({ text }) => text)).toEqual(['优惠', '去结算']);
  expect(children()).toEqual([['0', undefined], ['0.00', 99999999], ['1.00', 1]]); // prettier-ignore
  runServerScript('var KDsumv=5');
  expect(children()[1]).toEqual(['0.00', 5]);
});

test.each([
  [4, '0.8765', '0.8765'],
  [0, '0.876', '0.87'],
])('a header with %i places for discounts lets the rate %s be %s', async (discountbit, typed, taken) => {
  open(contractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10]);
  windowDocument()!.header.discountbit = discountbit;
  const [, , datas] = window.showYHlayer!()!.children!;
  const input = mount(fieldComponents['money-box'], { props: { datas: datas! } }).get('input');
  await input.trigger('focus');
  for (let end = 1; end <= typed.length; end++) await input.setValue(typed.slice(0, end));
  await input.trigger('blur');
  const posted: Field = { dbname: 'zk' };
  page.bill.groups![0]!.fields.push({ dbname: 'yhinfo', children: [posted] });
  changeDiscount(datas!);
  expect([datas!.value, posted.value]).toEqual([taken, taken]);
});

test('the server changes what can be entered on a card, but not the quantity', () => {
  open(contractForm, [1, '螺栓', 3, 1, 10, 10, 30, 30]);
  for (const column of ['num1', 'MoneyAfterTax', 'PriceIncludeTax']) {
    runServerScript(`window.ListView.SVR_UpdateCellsValue("lines",[0],"${column}","7",false)`);
  }
  expect(row()).toEqual(['3', '1', '7', '10', '30', '30']);
});

test('the sheet opens the instalments with its values, and shows how they were planned', () => {
  open(newContractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10]);
  const plan = { dbname: 'plan_hk', text: '' };
  const way = { dbname: 'paybackstagetype', value: 1 };
  page.commitLayerData.body.fields = [plan, way, { dbname: 'money1', value: '10&5' }];
  const address = 'Plan.ashx?type={@paybackstagetype}&money={@money1}&again={@money1}&other={@none}';
  expect(window.getPlanUrl!(address)).toBe('Plan.ashx?type=1&money=10%265&again={@money1}&other={@none}');
  window.updatePlan_hk!({ dbname: 'paybackstagetype', value: 2 });
  expect([plan, way]).toEqual([
    { dbname: 'plan_hk', value: '已设置', text: '按执行进度分期' },
    { dbname: 'paybackstagetype', value: 2 },
  ]);
  window.updatePlan_hk!({ dbname: 'none', value: 1 });
  expect(plan.text).toBe('按执行进度分期');
});

const mayOpen = () => ['plan_hk', 'company'].map((dbname) => window.linkboxFieldsNotNull!({ dbname }));

test('no instalments are set while the server still drops those before', async () => {
  open(newContractForm, [1, '螺栓', 1, 1, 10, 10, 10, 10]);
  const toast = vi.spyOn(ui, 'toast');
  const callback = [{ procname: 'HandlePlanTypeCallBack' }];
  new SheetPlans([]).listCallback({ n: '分期回款', v: 2, dbname: 'plan', callback } as FieldOption);
  expect(mayOpen()).toEqual([false, true]);
  expect(toast).toHaveBeenCalledExactlyOnceWith('数据正在加载中，亲稍后~');
  await answers[0]!([]);
  expect(mayOpen()).toEqual([true, true]);
});
