/*
 * Puts money fields on a fake form and checks the amount on creation, after typing, and when a
 * script overwrites it, along with the events at the end of input. The tests share `form`, opened
 * afresh before each one, and read toasts and events back from it.
 */
import { nextTick } from 'vue';
import { beforeEach, describe, expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { edit, type FakeForm, openFakeForm } from './fake-form';
import { MoneyControl } from './money-control';

type Value = Field['value'];

const custom = '!B__SysCusmf_1';

let form: FakeForm;

beforeEach(() => {
  form = openFakeForm({ numberbit: 2, moneybit: 2 });
});

describe('a money field', () => {
  // The type's 4 places win over a `numbit` of 3. The last row omits `numbit` because a custom
  // field without default keeps it undefined.
  it.each<[what: string, field: Field, value: Value, numbit?: number]>([
    ['has two places', { value: 12 }, '12.00', 2],
    ['takes those of its type', { value: 12, numbit: 3, typejson: '{"numbit":4}' }, '12.0000', 4],
    ['is never empty', {}, '0.00', 2],
    ['drops what is no number', { value: 'x' }, '', 2],
    ['leaves the remaining budget as it comes', { dbname: 'RemainingBudget', value: '1,200' }, '1,200', 2],
    ['leaves a custom field without default as it comes', { dbname: custom, value: '7' }, '7'],
  ])('%s', (_what, field, value, numbit) => {
    const { datas } = form.show(MoneyControl, field);
    expect([datas.value, datas.numbit]).toEqual([value, numbit]);
  });

  const payback = { dbname: 'PayPlanMoney', title: '回款金额' };

  // The 18 characters include the point: 11 whole digits leave 18 - 11 - 1 = 6 decimals, while
  // exactly 12 keep all 8. Above `max`, a last amount of 800 comes back, but 0.00 gives way to
  // 1000. Money paid back toasts while typing, with ！, and again at the end.
  it.each<[what: string, field: Field, texts: string[], value: Value, ...toasts: string[]]>([
    ['may be negative where a bound is 0', { min: 0 }, ['-5'], '-5.00'],
    ['may not without bounds', {}, ['-5'], '0.00'],
    ['unless it was so before', { value: -5 }, [], '-5.00'],
    ['undoes a nineteenth character', {}, ['1234567890.1', '1234567890.123456789'], '1234567890.10'],
    ['has fewer decimals where they don’t fit', { numbit: 8 }, ['12345678901.5'], '12345678901.500000'],
    ['but not behind twelve digits', { numbit: 8 }, ['123456789012.5'], '123456789012.50000000'],
    ['takes its maximum for a first amount', { max: 1000 }, ['5000'], '1000.00'],
    ['goes back to an earlier one', { max: 1000, value: 800 }, ['5000'], '800.00'],
    ['rises to its minimum', { min: 10 }, ['5'], '10.00', '不可低于下限:10'],
    [
      'has words of its own for money paid back',
      { ...payback, min: 10 },
      ['5'],
      '10.00',
      '回款金额必须大于0！',
      '回款金额必须大于0',
    ],
  ])('%s', (_what, field, texts, value, ...toasts) => {
    const control = form.show(MoneyControl, field);
    edit(control, ...texts);
    expect([control.datas.value, control.datas.text]).toEqual([value, value]);
    expect(form.toasts()).toEqual(toasts);
  });

  // `WipeMoney2` counts because it contains `WipeMoney`; a plain field emits nothing.
  it.each<[field: Field, ...events: string[]]>([
    [{}],
    [{ callback: [{ procname: 'x' }] }, 'inputtextend'],
    [{ dbname: 'WipeMoney2' }, 'inputtextend'],
    [{ dbname: 'c_zk' }, 'yhdivblur'],
  ])('%j tells of its end with %s', (field, ...events) => {
    edit(form.show(MoneyControl, field, { index: 2 }));
    expect(form.events()).toEqual(events.map((event) => [event, 2]));
  });

  it('turns what a script makes of it into a number', async () => {
    const { datas } = form.show(MoneyControl, { value: 5 });
    datas.value = NaN;
    // The watcher runs after the assignment, so the zero is there only a tick later.
    await nextTick();
    expect(datas.value).toBe('0.00');
  });
});
