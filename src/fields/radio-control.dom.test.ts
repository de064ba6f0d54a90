import { nextTick } from 'vue';
import { beforeEach, expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { type FakeForm, openFakeForm } from './fake-form';
import { RadioControl } from './radio-control';

let form: FakeForm;
beforeEach(() => {
  form = openFakeForm();
});

const options = () => [
  { n: 'A', v: 1 },
  { n: 'B', v: 'b' },
];
const show = (field: Field, place = {}) =>
  form.show(RadioControl, { source: { options: options() }, ...field }, place);

const callback = [{ procname: 'Change' }];
const action = 'sys.bill.action.callback.click: Next';

it.each<[field: Field, events: unknown[][], calls: unknown[][]]>([
  [{ callback, title: '审核结果' }, [['listcallback', 'src']], []],
  [{ callback, id: 'dk' }, [], [['Change', 'option']]],
  [{ id: 'member1', action }, [['sharechange', 'option']], []],
  [{ dbname: 'invoiceMode', action }, [], [['Next', 'field']]],
  [{ dbname: 'invoiceMode' }, [['paybackModeChange', 'option']], []],
  [{ dbname: 'PlanStageType' }, [['planstagetypechange', 'option']], []],
  [{ dbname: 'IsRectification' }, [], [['IsRectification', 'field', 3]]],
  [{ dbname: 'qc', title: '明细质检结果' }, [], [['qc', 'field']]],
  [{ dbname: 'qc' }, [], []],
])('a choice among radio buttons tells of %j', (field, events, calls) => {
  const control = show({ dbname: 'kind', ...field }, { index: 3 });
  const { datas } = control;
  const emit = (control.emit = vi.fn());
  const callBack = (Bill.doFieldCallBack = vi.fn());
  const option = control.options[1]!;
  control.choose(option);
  control.choose(option);
  expect([datas.value, option.dbname]).toEqual(['b', datas.dbname]);
  const records: Record<string, unknown> = { option, field: datas, src: { src: datas } };
  const filled = (list: unknown[][]) => list.map((call) => call.map((part) => records[String(part)] ?? part));
  expect([emit.mock.calls, callBack.mock.calls]).toEqual([filled(events), filled(calls)]);
});

it('a blocked option cannot be chosen, and readers see the chosen one alone', () => {
  const control = show({ defaultVal: 'b', discheckvalues: '1' });
  control.choose(control.options[0]!);
  expect(control.datas.value).toBe('b');
  control.datas.display = 'locked';
  expect(control.shownText).toBe('B');
  control.datas.value = '';
  control.datas.defvalue = '1';
  expect([control.shownText, control.isMissing]).toEqual(['A', false]);
});

it('a field without options shows none', () => {
  expect(form.show(RadioControl, { notnull: 1, title: '方式' }).problem()).toBe('方式不可为空');
});

it('the kind of a stocktaking follows its default', async () => {
  const { datas } = show({ dbname: 'QTType', value: 1 });
  const callBack = (Bill.doFieldCallBack = vi.fn());
  datas.defvalue = 'b';
  await nextTick();
  expect([datas.value, callBack.mock.calls]).toEqual(['b', [['radioQTClick', datas]]]);
});
