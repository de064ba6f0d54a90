import { beforeEach, expect, it } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { addButtons, type ButtonGroup } from './detail-buttons';

beforeEach(() => {
  openFakePage();
});

const children = [{ title: 'A', url: 'a.ashx' }, { title: 'B' }];
const offered = (variant: string, title = '明细', more: ButtonGroup = {}) => {
  const group = { title: '添加申请', formathtml: `<div>${variant}</div>`, ...more };
  return addButtons(group, title).map(({ text, event }) => `${text} ${event}`);
};

it.each<[variant: string, title: string | undefined, more: ButtonGroup, buttons: string[]]>([
  ['hidden', '明细', { children }, []],
  ['0', '明细', {}, []],
  ['0', '退货明细', {}, ['选择合同 htadd']],
  ['bx', '明细', {}, ['手动添加 sdadd', '选择发票 scanadd']],
  ['commonbutton', '明细', { children }, ['A sdadd', 'B scanadd']],
  ['scan', '明细', {}, ['手动添加 bjadd', '扫描添加 scanadd']],
  ['00', '明细', { children }, ['A sdadd']],
  ['00', '明细', {}, ['手动添加 sdadd']],
  ['onlyScan', '明细', {}, ['添加申请 scanadd']],
  ['', '明细', { children }, ['手动添加 sdadd', '扫描添加 scanadd']],
  ['commonbutton', '退货明细', {}, ['选择合同 htadd', '手动添加 sdadd']],
  ['x', '', {}, ['手动添加 sdadd']],
  ['x', '明细', { dbname: 'Buttons' }, ['手动添加 sdadd']],
])('rows are added to a list marked "%s" under "%s" with %j by %j', (variant, title, more, buttons) => {
  expect(offered(variant, title, more)).toEqual(buttons);
});

it('a terminal scans with its own key', () => {
  window.host!.device.vendor = 'alps';
  expect(offered('common')).toEqual(['手动添加 sdadd']);
  expect(offered('x')).toEqual(['手动添加 sdadd', '扫描添加 scanadd']);
  window.newApp = { topbar: { topbarTitle: '生产退料添加' } };
  expect(offered('x')).toEqual(['手动添加 sdadd']);
});
