/*
 * Checks that the second field of a stage's status bar is visible only while its status isn't the
 * finished one. The stage script is loaded first, then a fake editor is opened, and updateProduct
 * repeats the check after a change.
 */
import { expect, test } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import type { Field } from '@/shell/page-document';

const options = [
  { n: '执行中', v: 1 },
  { n: '已执行完毕', v: 2 },
];
const statusBar = (value: number, title = '执行状态'): Field => ({
  dbname: 'execstatusbar',
  title,
  children: [{ dbname: 'Status', value, source: { options } }, { dbname: 'execValue' }],
});

const isAsked = ({ children }: Field) => children![1]!.visible;

test('how far the work on a stage is, is asked until it is finished', async () => {
  await import('./scripts/view/sale/chance/procnode');
  const bars = [statusBar(2), statusBar(2, '其他')];
  const page = openEditor({ groups: [{ fields: bars }] });
  const [bar, other] = page.bill.groups![0]!.fields;
  // The bar with another title is left alone, so its visibility stays undefined.
  expect([isAsked(bar!), isAsked(other!)]).toEqual([false, undefined]);
  bar!.children![0]!.value = 1;
  window.updateProduct!();
  expect(isAsked(bar!)).toBe(true);
});
