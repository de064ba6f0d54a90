/*
 * Runs the inputs built on NumberInput with numbers that have thousands separators, as records may
 * bring them. Most tests want the separators gone before anything computes with the number; the
 * last one covers the money fields that keep them until something is typed.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import {
  DefaultNumberControl,
  NumberTextControl,
  ProductionNumberControl,
  WageShareControl,
} from './detailed-number';
import { type ControlKind, edit, type FakeForm, openFakeForm } from './fake-form';
import { IntegerControl } from './integer-control';
import { MoneyControl } from './money-control';
import { NumberControl } from './number-control';
import type { NumberInput } from './number-input';
import { QuantityControl } from './quantity-control';
import { StepperControl } from './stepper-control';

let form: FakeForm;

beforeEach(() => {
  form = openFakeForm({ numberbit: 2, moneybit: 2 });
});

const kinds: [name: string, Kind: ControlKind<NumberInput>][] = [
  ['number', NumberControl],
  ['money', MoneyControl],
  ['integer', IntegerControl],
  ['stepper', StepperControl],
  ['quantity', QuantityControl],
  ['number with details', DefaultNumberControl],
  ['number text', NumberTextControl],
  ['production number', ProductionNumberControl],
  ['wage share', WageShareControl],
];

// Both controls are of the same kind, so their whole records can be compared, however that kind
// writes its decimals.
it.each(kinds)('a %s with thousands separators is that number, whenever it is set', (_name, Kind) => {
  const numbers = { value: '1234.50', defvalue: '1234.50', max: '2000000', numbit: 2 };
  const control = form.show(Kind, { ...numbers, value: '1,234.50', defvalue: '1,234.50', max: '2,000,000' });
  const plain = form.show(Kind, numbers);
  expect(control.datas).toEqual(plain.datas);
  expect(Number(control.datas.value)).toBe(1234.5);
  // The watcher of follow() runs synchronously, so the commas are gone by the time the next lines
  // read the record.
  control.datas.value = '-2,345.60';
  control.datas.min = '1,000';
  expect([control.datas.value, control.datas.min]).toEqual(['-2345.60', '1000']);
});

// Only commas before groups of three digits are separators. "1,5" must not turn into 15: money
// becomes empty, an integer 0.
it('a comma elsewhere makes no number', () => {
  const values = ['1,5', '1234,500', '1,234,5'].map(
    (value) => form.show(MoneyControl, { value }).datas.value,
  );
  expect(values).toEqual(['', '', '']);
  expect(form.show(IntegerControl, { value: '1,5' }).datas.value).toBe(0);
});

it('buttons go on from a number with separators', () => {
  const control = form.show(StepperControl, { value: '2,345.60' });
  control.more();
  expect(control.datas.value).toBe(2346.6);
});

it.each<[what: string, field: Field, isSharing: boolean]>([
  ['the remaining budget', { dbname: 'RemainingBudget' }, false],
  ['an amount of cost sharing', {}, true],
])('%s keeps its separators when it is entered and left', (_what, field, isSharing) => {
  if (isSharing) window.dealFtData = () => {};
  const control = form.show(MoneyControl, { ...field, value: '1,234.50' });
  // Nothing is typed here, so neither the text nor the page may notice the visit.
  edit(control);
  expect([control.datas.value, form.events()]).toEqual(['1,234.50', []]);
  edit(control, '20');
  expect(control.datas.value).toBe('20.00');
  // The hook sits on window, which the tests of a file share.
  delete window.dealFtData;
});
