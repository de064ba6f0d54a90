/*
 * Mounts number and money fields in a fake form, changes the fields around them and checks what
 * their formulas leave behind. Each test calls `open` first, since that makes the form on which
 * `form.show` then mounts a control. From there a change goes through the live fields to the
 * watchers of `followFormula`, and the assertions wait a tick for them. Edits by the user need a
 * real delay as well.
 */
import { nextTick } from 'vue';
import { expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { type ControlKind, edit, type FakeForm, openFakeForm } from './fake-form';
import type { InputControl } from './input-control';
import { MoneyControl } from './money-control';
import { NumberControl } from './number-control';

type Value = Field['value'];

let form: FakeForm;

/** Edits a field, and waits until its formula no longer rests. */
async function editAndWait(control: InputControl, ...texts: string[]): Promise<void> {
  edit(control, ...texts);
  await new Promise((resolve) => setTimeout(resolve, 60));
}

/** A form with a price of 10, a count of 3 and a field that computes with them. */
function open(formula: Partial<Field>, page: PageRoot = {}) {
  const price: Field = { dbname: 'price', value: '10' };
  const fields = [price, { dbname: 'num1', value: 3 }, { dbname: 'num', value: 9 }, formula];
  form = openFakeForm({ numberbit: 2 }, { ...page, bill: { groups: [{ fields }] } });
  // Read back from the page, because writing to the plain objects above would not wake Vue's
  // watchers.
  const live = newApp!.bill!.groups![0]!.fields;
  const change = async (place: 0 | 1, value: Value) => {
    live[place]!.value = value;
    await nextTick();
  };
  return { live, change, field: live[3]! };
}

it('follows the fields that it names, also when an answer puts others in their place', async () => {
  const { live, change, field } = open({ formula: '@price * @num1' });
  form.show(NumberControl, field);
  // The field has no value yet, so the formula is computed at once: 10 * 3, with the two decimal
  // places of the header.
  expect(field.value).toBe('30.00');
  await change(1, '4');
  expect([field.value, field.text]).toEqual(['40.00', '40.00']);
  // A new object under the same name is found too, since operands are looked up by name each time:
  // 10 * 5.
  live[1] = { dbname: 'num1', value: 5 };
  await nextTick();
  expect(field.value).toBe('50.00');
  // An empty operand counts as 0; only a field that the form lacks has no value.
  await change(1, '');
  expect(field.value).toBe('0.00');
});

it('rests while its own field is edited, and where a script computes it', async () => {
  const { live, change, field } = open({ formula: '@price * @num1' });
  const control = form.show(NumberControl, field);
  control.focus();
  await change(1, 4);
  expect(field.value).toBe('30.00');
  await editAndWait(control, '7');
  // "10.00" and 10 are the same number to the watcher, so nothing is computed and the typed 7
  // stays.
  await change(0, '10.00');
  expect(field.value).toBe('7.00');
  // What was typed over the result stands until the form changes, wherever that is.
  live[2]!.value = 8;
  // The formula doesn't name `num`, but its change from 9 to 8 is one in the form, so 10 * 4
  // replaces the typed 7.
  await nextTick();
  expect(field.value).toBe('40.00');
  await change(1, 5);
  expect(field.value).toBe('50.00');
  field.noNeedEvalFormula = true;
  await change(1, 6);
  expect(field.value).toBe('50.00');
});

it('leaves a result of the server alone, until an answer changes the form', () => {
  const { field } = open({ formula: '@price * @num1', value: '29.99' });
  form.show(NumberControl, field);
  expect(field.value).toBe('29.99');
  // The copy still holds 29.99, so it isn't computed for want of a result, but because the field's
  // object was replaced.
  const copy = { ...field };
  form.show(NumberControl, copy);
  expect(copy.value).toBe('30.00');
});

it('rests where the page works the numbers out, until its field was edited', async () => {
  const { change, field } = open({ formula: '@num1' }, { formulasRest: true });
  const control = form.show(NumberControl, field);
  await change(1, 4);
  expect(field.value).toBe('');
  // No text is passed: visiting the field is enough to wake its formula.
  await editAndWait(control);
  await change(1, 5);
  expect(field.value).toBe('5.00');
});

it.each<[formula: string, Kind: ControlKind<InputControl>]>([
  ['@price / @num1', NumberControl],
  ['@price / @num1', MoneyControl],
  ['@price % @num1', NumberControl],
  ['@price * @missing', MoneyControl],
])('%s without a result changes nothing', async (formula, Kind) => {
  const { change, field } = open({ formula, value: '7' });
  form.show(Kind, field);
  await change(1, 0);
  expect([field.value, form.toasts()]).toEqual(['7.00', []]);
});

it('may wait for one field', async () => {
  const waiting = { title: '金额', formula: '@price * @num1', formulatiggerdbnames: '@num1', value: '7' };
  const number = open({ ...waiting });
  form.show(NumberControl, number.field);
  expect(number.field.value).toBe('30.00');
  // Only `num1` is watched here, so 20 * 3 isn't computed; the new price counts once `num1`
  // changes, as 20 * 4.
  await number.change(0, 20);
  expect(number.field.value).toBe('30.00');
  await number.change(1, 4);
  expect(number.field.value).toBe('80.00');
  // The field still exists, so the formula is tried and fails: a number field falls to 0 and says
  // so, while the money field below is emptied.
  await number.change(1, 'x');
  expect([number.field.value, form.toasts()]).toEqual(['0.00', ['金额 公式无法计算']]);

  const money = open({ ...waiting, formula: '@price * 0.1 + @num1 * 0.1' });
  form.show(MoneyControl, money.field);
  expect(money.field.value).toBe('7.00');
  // In binary floating point 0.1 + 0.2 is 0.30000000000000004, which must not reach the field.
  await money.change(0, 1);
  await money.change(1, 2);
  expect(money.field.value).toBe(0.3);
  await money.change(1, 'x');
  expect([money.field.value, money.field.text]).toEqual(['', '']);
});

it('that depends on itself through another doesn’t keep the page busy', async () => {
  const { live, change, field } = open({ dbname: 'a', formula: '@num + @num1' });
  live[2]!.formula = '@a + 1';
  form.show(NumberControl, live[2]!);
  form.show(NumberControl, field);
  // Each result changes the other field's operand, so both keep rising until the limit in
  // `followFormula` stops them. Where they stop isn't fixed, hence the loose bounds.
  await change(1, 4);
  const { value } = field;
  expect(Number(value)).toBeGreaterThan(4);
  // The count of results starts again after a tick, so a later change must move the value once
  // more.
  await change(1, 5);
  expect(field.value).not.toBe(value);
});
