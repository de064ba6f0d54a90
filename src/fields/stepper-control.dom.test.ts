/*
 * Tables of cases put a stepper into a fake form and check how its starting value is formatted,
 * how steps and typed texts change it within its limits, and when a required field counts as
 * filled.
 */
import { expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { edit, openFakeForm } from './fake-form';
import { StepperControl } from './stepper-control';

type Value = Field['value'];

// A default other than '0' wins over the value, and the field's numbit over the form's numberbit.
it.each<[field: Field, value: Value]>([
  [{}, ''],
  [{ value: '5', defvalue: '0' }, '5.00'],
  [{ value: '5', defvalue: '3' }, '3.00'],
  [{ value: '5', numbit: 1 }, '5.0'],
])('%j starts with %j', (field, value) => {
  expect(openFakeForm({ numberbit: 2 }).show(StepperControl, field).datas.value).toBe(value);
});

// A refused step keeps the value: 10 + 1 would pass 10.5, so 10 stays. Events are listed after the
// toasts, so none may be emitted either.
it.each<[field: Field, step: 'less' | 'more', value: Value, ...toasts: string[]]>([
  [{ value: 0.3 }, 'more', 1.3],
  [{}, 'more', 1],
  [{ value: 1 }, 'less', 0],
  [{ value: 0.5 }, 'less', 0],
  [{ value: 0, min: 0 }, 'less', 0],
  [{ value: 0, min: -3 }, 'less', -1],
  [{ value: 3, min: 2 }, 'less', 3, '不可低于下限:下限为2'],
  [{ value: 10, max: 10.5 }, 'more', 10, '不可高于上限:上限为10.5'],
  [{ value: 999999999999 }, 'more', 999999999999, '不可高于上限:999999999999'],
  [{ value: 3, display: 'readonly' }, 'more', 3],
])('from %j one %s gives %j', (field, step, value, ...toasts) => {
  const form = openFakeForm();
  const control = form.show(StepperControl, field);
  control[step]();
  expect([control.datas.value, ...form.toasts(), ...form.events()]).toEqual([value, ...toasts]);
});

// Texts are entered in order: '11' exceeds 10, so the earlier '1' remains, without a toast.
it.each<[field: Field, texts: string[], value: Value, ...toasts: string[]]>([
  [{ value: 5 }, [], '5.00'],
  [{ value: 5 }, ['-3'], '0.00'],
  [{ value: 5, max: 10 }, ['1', '11'], '1.00'],
  [{ min: 2 }, [], '2', '不可低于下限:2'],
  [{ min: 2 }, ['1'], '2', '不可低于下限:2'],
  [{}, [], ''],
])('%j after typing %j holds %j', (field, texts, value, ...toasts) => {
  const form = openFakeForm({ numberbit: 2 });
  const control = form.show(StepperControl, field);
  edit(control, ...texts);
  expect([String(control.datas.value), ...form.toasts()]).toEqual([value, ...toasts]);
});

it('a default stands in for a required value', () => {
  const form = openFakeForm();
  const problems = [{}, { defvalue: '0' }].map((more) =>
    form.show(StepperControl, { title: '数量', notnull: 1, ...more }).problem(),
  );
  expect(problems).toEqual(['数量不可为空', '']);
});

// Nothing is typed between focus and format, yet the empty field ends at the number 2.
it('a stepper that is left at once keeps to its minimum, too', () => {
  const control = openFakeForm().show(StepperControl, { min: 2 });
  control.focus();
  control.format();
  expect(control.datas.value).toBe(2);
});
