/*
 * Checks the lists in which advances and payables are chosen for deduction from a payment. `open`
 * builds an ExpensePage with a total in its head and rows of the given columns, and runs the
 * advances or payables script on it. Entries then reach the page through updateProduct, either
 * directly or from a real MoneyControl, and the total is read from caiWuObj or from the head
 * field. The last cases cover the values that the server's script hands back and the titles of
 * payables.
 */
import { expect, test, vi } from 'vitest';
import { editorScript, type EditorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { edit } from '@/fields/fake-form';
import type { Emit } from '@/fields/field-control';
import { MoneyControl } from '@/fields/money-control';
import type { Cell, ColumnHeader, Field } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { currentWindow } from '@/shell/surface';
import { advances, payables } from './deductions';
import { ExpensePage } from './expense-page';

const money: ColumnHeader = { display: 'editable', uitype: 'moneybox', numbit: 2, cansave: 1 };
const text: ColumnHeader = { display: 'readonly', uitype: 'textbox' };

function open(script: () => EditorScript, columns: Record<string, ColumnHeader>, rows: Cell[][], page = '') {
  // The formula decides what counts: Used and Fee are summed, and any other column is left out as
  // long as one of these is there.
  const total: Field = { title: '本次抵扣合计', dbname: 'SumMoney', formula: "sum('Used')+sum('Fee')" };
  return openEditor(
    { groups: [{ title: '', fields: [total] }, detailGroup(columns, rows, { dbname: 'Bankin2' })] },
    {
      page: new ExpensePage(),
      url: `http://erp/MobilePayBackSure${page}List.ashx`,
      script: () => editorScript(script()),
    },
  );
}

test('what is deducted is added up over the lines, at first and with each entry', () => {
  // 0.1 + 0.2 + 1.05 makes 1.35; the empty Fee adds nothing, and the two 5s under Other aren't
  // named in the formula.
  const page = open(advances, { Used: money, Fee: money, Other: money }, [
    [0.1, '', 5],
    ['0.2', 1.05, 5],
  ]);
  const total = () => page.bill.groups![0]!.fields[0]!.value;
  expect([page.isCaiwuTitle, page.caiWuObj, total()]).toEqual([
    true,
    { title: '本次抵扣合计', value: '1.35' },
    '1.35',
  ]);
  const [used, fee] = page.detailList[1]!.details;
  // Passes on just the event for a finished entry, with the record and the row, as the list does
  // for its controls.
  const tell: Emit = (event, record, place) =>
    event === 'inputtextend' && page.updateProduct(record as Field, place as number);
  const enter = (field: Field, amount: string) => edit(new MoneyControl(field, { index: 1 }, tell), amount);
  // The second row now has 7.5 in place of 0.2: 0.1 + 7.5 + 1.05 = 8.65. With Fee at 2.05 it
  // becomes 9.65.
  enter(used!, '7.5');
  expect([page.caiWuObj.value, total()]).toEqual(['8.65', '8.65']);
  enter(fee!, '2.05');
  expect(total()).toBe('9.65');
  // Neither of these calls names a row, so no line is changed, not even by the field called Used.
  page.updateProduct({ dbname: 'Date1', value: '2024-05-06' });
  page.updateProduct({ dbname: 'Used', value: 9 });
  expect(total()).toBe('9.65');
  // The server has changed the form: what was entered still counts.
  window.updateProduct!();
  expect(total()).toBe('9.65');
});

test('without columns that the total names, the one counts in which something was entered', () => {
  const page = open(advances, { Amount: money, More: money }, [
    [1, 5],
    [2, 5],
  ]);
  const [amount] = page.detailList[1]!.details;
  amount!.value = '7.5';
  // Only the column of the entry is added up: 1 + 7.5 = 8.50, without the 5s under More.
  page.updateProduct(amount, 1);
  expect(page.caiWuObj.value).toBe('8.50');
});

// The header goes before the company, and a 0 there is a setting of its own: it gives '1295'
// although the company has 3. Empty text counts as no setting, so the company's 1 applies and
// 1294.95 is rounded to '1295.0'. With neither there are two decimals.
test.each([
  [undefined, undefined, '1294.95'],
  ['', 1, '1295.0'],
  [0, 3, '1295'],
  ['3', 1, '1294.950'],
])('amounts have decimals where the header names %o, and the company %o', (moneybit, setting, total) => {
  const page = open(advances, { Used: money }, [[1000.5], [294.45]]);
  // Set after opening, so the total has to be made anew by the hook below before they show.
  Object.assign(page.qvml.header, { moneybit });
  Bill.dot = { money: setting };
  window.updateProduct!();
  expect(page.caiWuObj.value).toBe(total);
});

test('the server hands the result to the payment, and the list closes', () => {
  // There was nothing to deduct.
  expect(open(advances, { Used: money }, null as never).caiWuObj.value).toBe('0.00');
  const close = vi.spyOn(currentWindow()!, 'close');
  const send = vi.spyOn(app, 'sendMessage');
  runServerScript('window.UpdateFieldValue({"AdvancesRecMoney1": "7.60", "AdvancesRecSaveInfo": "3:7.60"})');
  // The values are passed on unchanged, as text, in one message; the window closes once.
  const values = { AdvancesRecMoney1: '7.60', AdvancesRecSaveInfo: '3:7.60' };
  expect(send.mock.calls).toEqual([['updateHuipiaoDetailValue', values]]);
  expect(close).toHaveBeenCalledOnce();
});

test('payables say what they come from; a purchase can be opened', () => {
  // Faked before the page is opened, since the titles are looked at only after 100 ms have been
  // run through.
  vi.useFakeTimers();
  const columns = {
    CaigouTitle: { ...text, title: '主题' },
    '-Cls': {},
    '-ExchangeGoodsID': {},
    '-cgUrl': {},
  };
  // The cells are title, Cls, ExchangeGoodsID and cgUrl. A Cls of 0, '0' or '' makes a purchase,
  // and an ExchangeGoodsID above 0 turns that into an exchange. Just a purchase that isn't an
  // exchange and has an address can be opened: 'b' can, while 'a' and 'd' can't in spite of
  // theirs. A Cls without a name of its own, like 7, leaves the title as it was.
  const rows: Cell[][] = [
    ['a', 0, 3, '/buy.asp'],
    ['b', '0', 0, '/buy.asp'],
    ['c', '', '', ''],
    ['d', 5, 0, '/buy.asp'],
    ['e', 4, 0, ''],
    ['f', 16, 0, ''],
    ['g', 7, 0, ''],
  ];
  const page = open(payables, columns, rows, 'Payout');
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  const subjects = page.detailList.map(({ details }) => details[0] as Field & { jumpurl?: string });
  expect(subjects.map(({ title, jumpurl }) => [title, jumpurl])).toEqual([
    ['采购换货主题  ', undefined],
    ['采购主题  ', '/buy.asp'],
    ['采购主题  ', undefined],
    ['整单委外主题', undefined],
    ['工序委外主题', undefined],
    ['分包主题', undefined],
    ['主题', undefined],
  ]);
});
