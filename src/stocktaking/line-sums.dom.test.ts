/*
 * Opens an editor with a CountedLine, enters quantities through updateProduct and checks which
 * fields follow. The helpers share the form that is open at the moment, so a test has to open its
 * own before it reads or changes a field. The last two tests let values come by takeNewGroups
 * instead, as after a choice, and the very last follows the line back to the form of the count.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { completeChange } from '@/document/form-changes';
import { fieldNamed } from '@/document/form-fields';
import { form } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import { CountedLine } from './counted-line';

beforeEach(() => vi.unstubAllGlobals());

type Values = Record<string, string>;

/**
 * The name of the group lets the calculation find its fields, and its title lets the page find
 * them when it gets ready.
 */
function open(values: Values): void {
  const fields = Object.entries(values).map(([dbname, value]) => ({ dbname, value }));
  const title = '盘点明细编辑';
  const groups = [{ dbname: 'base', title: '基本信息', fields }];
  openEditor({ ui: { title }, groups }, { page: new CountedLine() });
}

const field = (name: string) => fieldNamed(form().bill.groups![0]!.fields, name)!;

/** What the line holds when a quantity has been entered. */
function after(name: string, value: string, names: string[]) {
  field(name).value = value;
  form().updateProduct(field(name));
  return names.map((one) => field(one).value);
}

test('the difference follows from what was counted, and opens the batch of a surplus', () => {
  // There is no AssistUnit, so only the plain difference is worked out: 12 - 10 = 2.00. The serial
  // number outlasts the surplus of 2, but not the difference of zero below.
  open({ sort1: '1', IsNoKu: '0', num1: '10', num2: '', num3: '1', ph: '', scph: '', pyxlh: 'S1' });
  expect(after('num2', '12', ['num3', 'pyxlh'])).toEqual(['2.00', 'S1']);
  expect([field('ph').display, field('scph').display]).toEqual(['editable', 'editable']);
  expect(after('num2', '10', ['num3'])).toEqual(['0.00']);
  expect([field('ph').display, field('scph').display, field('pyxlh').value]).toEqual([
    'readonly',
    'readonly',
    expect.stringContaining('"SerialNumbers":""'),
  ]);
  expect(after('num2', '', ['num3'])).toEqual(['']);
});

test.each([
  // What was counted when the page opened, with its batch; then the batch after each further quantity.
  ['10', 'B1', ['B1', 'P9', 'B1', 'P9']],
  ['11', 'P8', ['P8', 'P9', '', 'P9']],
])('the batch of a surplus on %s of 10 comes and leaves with it', (num2, ph, expected) => {
  // The first row opens without a surplus, so B1 is the batch of the books. The second opens with
  // a surplus of 1, so P8 belongs to that, and the other batch is unknown.
  open({ sort1: '1', IsNoKu: '0', num1: '10', num2, num3: String(Number(num2) - 10), ph });
  const [first] = after('num2', '12', ['ph']);
  field('ph').value = 'P9';
  // 13 keeps P9 as the surplus goes on, 8 brings back the batch of the books, or an empty one in
  // the second row, and 11 finds P9 again.
  expect([first, ...['13', '8', '11'].flatMap((quantity) => after('num2', quantity, ['ph']))]).toEqual(
    expected,
  );
});

const assist = ['num2', 'num3', 'ConfirmAssistNum', 'AssistNum'];

test.each([
  // Floating or not, the field, its value; then quantity, difference, both in the assist unit; whether that is open.
  ['0', 'num2', '30', ['30', '6.00', '2.50', '0.50'], 'editable'],
  ['0', 'ConfirmAssistNum', '3.00', ['36.00', '12.00', '3.00', '1.00'], 'editable'],
  ['1', 'num2', '20', ['20', '-4.00', '', ''], 'readonly'],
  ['1', 'ConfirmAssistNum', '2.00', ['24.00', '0.00', '2.00', '0.00'], 'readonly'],
  ['1', 'ConfirmAssistNum', '5.00', ['9', '', '5.00', '3.00'], 'editable'],
])('with the mode %s, %s of %s', (IsOpenAssistUnitConversion, name, value, expected, display) => {
  // num2 starts at 9, which follows from no other quantity here. In the last row it is still
  // there, since 5.00 differs from the 2.00 of the books and the ratio floats.
  const quantities = {
    num1: '24',
    num2: '9',
    num3: '',
    ConfirmAssistNum: '',
    AssistNum: '',
    BookAssistNum: '',
  };
  open({ sort1: '1', AssistUnit: '3', ubl: '1', abl: '12', IsOpenAssistUnitConversion, ...quantities });
  expect(after(name, value, assist)).toEqual(expected);
  // 24 / 12 = 2.00 in every row, whatever was entered.
  expect([field('BookAssistNum').value, field('ConfirmAssistNum').display]).toEqual(['2.00', display]);
});

test('another unit brings another ratio', () => {
  open({ AssistUnit: '3', ubl: '1', abl: '12', num1: '24', num2: '24', num3: '', ConfirmAssistNum: '' });
  // The value is empty, so the default of 6 has to be taken: 24 / 6 = 4.00.
  form().takeNewGroups([{ dbname: 'base', fields: [{ dbname: 'abl', value: '', defvalue: '6' }] }]);
  expect(field('ConfirmAssistNum').value).toBe('4.00');
});

test('a line goes back with what the server says of a choice', async () => {
  open({ AssistUnit: '3', ubl: '1', abl: '12', num1: '24', num2: '24', ConfirmAssistNum: '' });
  const sent = vi.fn();
  Object.assign(form().qvml, { rowIndex: 3 });
  // The field is read when the message arrives, which shows whether the answer was already worked
  // in by then.
  app.addMessageEvent<unknown[]>('refreshListItem', ([, ...places]) =>
    sent(field('ConfirmAssistNum').value, ...places),
  );
  let answer!: () => void;
  // This isn't awaited: the choice must still be open when the button is tapped. Its callback has
  // to start at once, though, because answer is only set inside it.
  void completeChange('unit', async () => {
    await new Promise<void>((resolve) => (answer = resolve));
    form().takeNewGroups([{ dbname: 'base', fields: [{ dbname: 'abl', value: '6' }] }]);
  });
  form().topBarClick();
  answer();
  // Messages are fetched by polling, so each attempt polls once before it looks. Exactly one call
  // is expected, with the new 4.00 and the row in both places.
  await vi.waitFor(() => {
    app.MessagePoll.TryRecSystemMessage();
    expect(sent.mock.calls).toEqual([['4.00', 3, 3]]);
  });
});
