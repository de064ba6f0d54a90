import { nextTick } from 'vue';
import { beforeEach, expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { type FakeForm, openFakeForm } from './fake-form';
import { ProductionSelectControl } from './production-select-control';

let form: FakeForm;
beforeEach(() => {
  form = openFakeForm();
});

const options = () => ['A', 'B', 'C'].map((n, v) => ({ n, v }));
const show = (field: Field) =>
  form.show(ProductionSelectControl, { source: { options: options() }, ...field });
const encoded = (fieldvalue: number, ...values: number[]) => {
  const options = values.map((v) => ({ n: `N${v}`, v }));
  return `__json:${JSON.stringify({ fieldvalue, source: { options } })}`;
};

it.each<[field: Field, text: Field['text'], value: Field['value']]>([
  [{ value: '2' }, 'C', 2],
  [{ value: '9' }, 'A', 0],
  [{ defaultVal: 1 }, 'B', 1],
  [{ source: {}, defvalue: encoded(7, 5, 6, 7) }, 'N7', 7],
  [{ source: {}, defvalue: encoded(7, 5, 6) }, 'N6', 7],
])('a choice of a production report starts with %j', (field, text, value) => {
  const { datas } = show(field);
  expect([datas.text, datas.value]).toEqual([text, value]);
});

it('always holds an option, tells the page alone, and keeps a chosen 0', async () => {
  const control = show({ value: '1', defvalue: '1', callback: undefined });
  const { datas } = control;
  const emit = (control.emit = vi.fn());
  control.changeStatus(true);
  control.select(datas.source!.options![0]!);
  await nextTick();
  expect([datas.text, String(datas.value), control.showOptions]).toEqual(['A', '0', false]);
  expect(emit.mock.calls).toEqual([['applytypecallback', datas]]);
  datas.value = datas.defvalue = '9';
  datas.text = '';
  await nextTick();
  expect([datas.text, datas.value]).toEqual(['A', 0]);
});
