import { beforeEach, expect, it, vi } from 'vitest';
import { isRefused } from '@/shell/save-check';
import type { Field } from '@/shell/page-document';
import { type ControlKind, type FakeForm, openFakeForm } from './fake-form';
import { leaveInput } from './leave-input';
import { NumberControl } from './number-control';
import type { NumberInput } from './number-input';
import { QuantityControl } from './quantity-control';

let form: FakeForm;

beforeEach(() => {
  vi.useFakeTimers();
  form = openFakeForm({ numberbit: 2 });
  ui.toast = (text) => ui.showToast(text);
  return () => vi.useRealTimers();
});

const tap = () => document.dispatchEvent(new Event('pointerdown'));

it.each<[typed: string, became: string, Kind: ControlKind<NumberInput>, field: Field, isSaved: boolean]>([
  ['8', '3', QuantityControl, { value: '5', max: 3 }, false],
  ['1', '2.00', QuantityControl, { value: '5', min: 2 }, false],
  ['3', '3.00', QuantityControl, { value: '5' }, true],
  ['', '5.00', NumberControl, { value: '5' }, true],
])('"%s" that becomes %s when a tap leaves its input', (typed, became, Kind, field, isSaved) => {
  const control = form.show(Kind, { ...field, title: '数量' });
  control.focus();
  if (typed) control.typed = typed;
  vi.advanceTimersByTime(1000);
  tap();
  leaveInput(control);
  expect([control.typed, isRefused()]).toEqual([became, !isSaved]);
  tap();
  expect(isRefused()).toBe(!isSaved);
  vi.advanceTimersByTime(1000);
  tap();
  expect(isRefused()).toBe(false);
});

it('what the page says of a number that nobody has changed keeps no save back', () => {
  const control = form.show(QuantityControl, { value: '5' });
  control.emit = () => ui.toast('库存不足');
  control.focus();
  leaveInput(control);
  expect([control.typed, isRefused()]).toEqual(['5.00', false]);
});
