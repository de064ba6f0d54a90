/*
 * Drives the multi-choice controls on a fake form, without drawing them. Ticks live in the
 * control's list, while the record's text and value change when a choice is stored, so most cases
 * compare the two before and after confirm. Changes that go through Vue watchers show only after
 * nextTick. The later cases cover the one-box switch, the check before a save and the sheet that
 * saves by itself.
 */
import { nextTick } from 'vue';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { type FakeForm, openFakeForm } from './fake-form';
import { MultiControl, MultiPopControl } from './tick-control';

let form: FakeForm;
beforeEach(() => {
  form = openFakeForm();
});

/**
 * A has the string '1', B and C the numbers 2 and 3, so the cases also prove that values are
 * matched as text.
 */
const source = () => ({ options: ['A', 'B', 'C'].map((n, place) => ({ n, v: place ? place + 1 : '1' })) });
const callback = [{ procname: 'Change' }];
/**
 * A source in the field replaces the default one. Opening renews the ticks from the record.
 */
const open = (field: Field) => {
  const control = form.show(MultiControl, { source: source(), ...field });
  control.changeStatus(true);
  return control;
};

// Starting up leaves a stored value as it is: '3,1' stays although its names come out in list
// order as 'A,C'. '23' is one value, not 2 and 3, so nothing is ticked. An empty value doesn't
// tick even an option whose own value is empty.
it.each<[field: Field, text: string, value: Field['value']]>([
  [{ value: '3,1' }, 'A,C', '3,1'],
  [{ value: 2 }, 'B', 2],
  [{ value: '23' }, '', '23'],
  [{ value: '', defaultVal: '1' }, 'A', '1'],
  [{ source: { options: [{ n: '', v: '' }] } }, '', ''],
])('several options start with %j', (field, text, value) => {
  const { datas, list } = open(field);
  expect([datas.text, datas.value]).toEqual([text, value]);
  expect(list.filter(({ checked }) => checked).length).toBe(text ? text.split(',').length : 0);
});

describe('ticked options', () => {
  it('count when they are confirmed, in the order of the list', () => {
    const control = open({ value: '3', callback, action: 'sys.bill.action.callback.click: Next ' });
    const emit = (control.emit = vi.fn());
    Bill.doFieldCallBack = vi.fn();
    control.toggle(control.list[0]!);
    expect(emit.mock.calls).toEqual([['checkoptionchange', control.list[0], control.datas]]);
    // Closing without confirm leaves the record at '3', and reopening ticks from it again, so the
    // tick on A is gone.
    control.changeStatus(false);
    control.changeStatus(true);
    expect(control.joined('v')).toBe('3');

    // C was ticked before A, yet the stored value is '1,3', because joined walks the list.
    control.toggle(control.list[0]!);
    control.confirm();
    const { text, value, defvalue } = control.datas;
    expect([text, value, defvalue, control.showOptions]).toEqual(['A,C', '1,3', '1,3', false]);
    expect(emit.mock.lastCall).toEqual(['listcallback', { src: control.datas }]);
    expect(Bill.doFieldCallBack).toHaveBeenCalledWith('Next');
  });

  it('leave out those that the server blocks, also when all are ticked or cleared', () => {
    // B is ticked and blocked, so it stays through both calls; A is blocked and never gets ticked.
    // Only C changes, giving '2,3' and then '2'.
    const control = open({ value: '2', discheckvalues: '1,2' });
    control.toggle(control.list[0]!);
    control.toggleAll(true);
    expect(control.joined('v')).toBe('2,3');
    control.toggleAll(false);
    expect(control.joined('v')).toBe('2');
  });

  it('follow what the page makes of the field', async () => {
    const control = open({ value: '2' });
    // Value 2 now belongs to another name, so the watcher must rebuild the list and rewrite the
    // text.
    control.datas.source = { options: [{ n: 'D', v: 2 }] };
    await nextTick();
    expect(control.datas.text).toBe('D');
  });

  it('stand on the form for the kinds of a payment, where they count at once', async () => {
    const control = open({ dbname: 'PaybackType', callback });
    const emit = (control.emit = vi.fn());
    const [first] = control.list;
    // The event goes out at once, but the value is stored by a watcher on the joined ticks, hence
    // the wait before it is read.
    control.toggle(first!);
    await nextTick();
    expect(control.datas.value).toBe('1');
    expect(emit).toHaveBeenCalledWith('checkoptionchange', first, control.datas, control.list);
    // The server has refused it.
    control.list[0]!.checked = false;
    await nextTick();
    expect([control.datas.value, control.datas.text]).toEqual(['', '']);
  });
});

/** The field inside the composite field that is the form's first. */
const child = () => newApp!.bill!.groups![0]!.fields[0]!.children![0];

it('a cost of several periods has no day of its own', () => {
  const day: Field = { dbname: 'FeeDate', value: '2024-06-07', text: '2024-06-07' };
  const frame: Field = { dbname: 'IsMultiplePeriods_Html', children: [day] };
  // This form replaces the one from beforeEach. The frame has to be the first field of the first
  // group, where child looks.
  form = openFakeForm({}, { bill: { groups: [{ fields: [frame] }] } });
  const control = open({ dbname: 'IsMultiplePeriods', value: '0' });
  control.turn();
  expect([control.datas.value, control.isOn]).toEqual(['1', true]);
  expect(child()).toMatchObject({ display: 'readonly', notnull: false, value: '', text: '' });
  control.turn();
  expect([control.datas.value, child()]).toMatchObject(['0', { display: 'editable', notnull: true }]);
});

// Value '9' fits no option and leaves the text empty, which passes only with the tag. The last
// field is required only while it is visible.
it.each<[field: Field & { tag?: string; jccheck?: number }, problem: string]>([
  [{ title: '人员' }, '人员不可为空'],
  [{ id: 'NextNode' }, '下级节点不可为空'],
  [{ value: '9', tag: 'QCFieldsTag' }, ''],
  [{ jccheck: 1 }, ''],
  [{ dbname: 'OutkuPerson', visible: false }, ''],
])('a save finds in several options %j: %s', (field, problem) => {
  expect(open({ notnull: 1, ...field }).problem()).toBe(problem);
});

it('a choice that is only a sheet saves with each save button', () => {
  const save = { dbname: 'bill.dosave' };
  const commandbuttons = [save, { dbname: 'bill.back' }, { ...save, title: '2' }];
  const field = { dbname: 'persons', source: source(), value: '2', commandbuttons };
  const control = form.show(MultiPopControl, field);
  const emit = (control.emit = vi.fn());
  control.toggleAll(true);
  control.confirm();
  const choice = { n: 'A,B,C', v: '1,2,3', dbname: 'persons' };
  // The back button between the two is passed over, and both save buttons get the same choice.
  expect(emit.mock.calls).toEqual([
    ['btndosave', commandbuttons[0], choice],
    ['btndosave', commandbuttons[2], choice],
  ]);
  expect(control.hidden).toBe(true);
});
