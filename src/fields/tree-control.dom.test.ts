/*
 * Checks how a two-level choice is read from stored values and written back by confirm, and how a
 * switch flips. Each tree case starts from the same two entries, one with children and one
 * without.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { type FakeForm, openFakeForm } from './fake-form';
import { SwitchControl } from './switch-control';
import { TreeControl } from './tree-control';

let form: FakeForm;
beforeEach(() => {
  form = openFakeForm();
});

const nodes = [
  {
    text: '华东',
    value: 1,
    nodes: [
      { text: '上海', value: 11 },
      { text: '杭州', value: 12 },
    ],
  },
  { text: '海外', value: 3, nodes: [] },
];
const show = (field: Field) => form.show(TreeControl, { source: { tree: { nodes } }, ...field });
/**
 * A name that the page counts as a custom field, which takes its start value by other rules.
 */
const custom = '!B__SysCusmf_1';

// Only the first arrow becomes a comma in the value, while the text keeps it. '0,0' counts as
// stored and blocks the default. An empty custom field takes the first entry and its first child,
// '1,11', or nothing when there is no tree.
it.each<[field: Field, text: string, value: string]>([
  [{ value: 'a->b->c' }, 'a->b->c', 'a,b->c'],
  [{ value: '1,12', text: '华东,杭州', defvalue: 'a->b' }, '华东,杭州', '1,12'],
  [{ defvalue: 'a->b' }, 'a->b', 'a,b'],
  [{ value: '0,0', defvalue: 'a->b' }, '', '0,0'],
  [{ dbname: custom }, '华东,上海', '1,11'],
  [{ dbname: custom, value: 'a', defvalue: 'b' }, 'b', 'b'],
  [{ dbname: custom, source: {} }, '', ''],
])('a choice of two levels starts with %j', (field, text, value) => {
  const { datas } = show(field);
  expect([datas.text ?? '', datas.value ?? '']).toEqual([text, value]);
});

it('an entry is chosen with one of those below it', () => {
  const control = show({ value: '3', text: '海外' });
  control.changeLayer(true);
  control.select(nodes[0]!.nodes[1]!, 1, 2);
  control.confirm();
  expect([control.datas.text, control.datas.value, control.show]).toEqual(['华东,杭州', '1,12', false]);

  // Reopening puts both highlights back to the first place, so 上海 is highlighted although 杭州 was
  // confirmed.
  control.changeLayer(true);
  expect(control.children[control.lvI2]!.text).toBe('上海');
  // 海外 has no children, so its name and value stand alone, without a comma.
  control.select(nodes[1]!, 1, 1);
  control.confirm();
  expect([control.datas.text, control.datas.value]).toEqual(['海外', '3']);
});

it('a switch is 1 or 0, and either will do for a required one', () => {
  const control = form.show(SwitchControl, { value: '1', notnull: 1 });
  control.changeValue();
  expect([control.datas.value, control.problem()]).toEqual([0, '']);
  control.changeValue();
  expect(control.datas.value).toBe(1);
});
