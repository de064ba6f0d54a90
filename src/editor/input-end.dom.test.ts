import { beforeEach, expect, test, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { openEditor } from './fake-editor';

beforeEach(() => vi.unstubAllGlobals());

test.each<[formula: string, fields: Field[], result: unknown]>([
  ['@num2/@num1*100%', [{ dbname: 'num1', value: 4 }, { dbname: 'num2', value: '3' }], 75], // prettier-ignore
  ['@num+@num1', [{ dbname: 'num1', value: '', defvalue: 5 }, { dbname: 'num', value: 1 }], 6], // prettier-ignore
  ['@num*3', [{ dbname: 'num', value: 0.1 }], 0.3],
  ['@num-1', [{ dbname: 'num', value: '' }], -1],
  ['1/@num', [{ dbname: 'num', value: 0 }], 'old'],
  ['@other+1', [{ dbname: 'num', value: 1 }], 'old'],
])('on a quality check, %s is computed when an input ends', (formula, fields, result) => {
  const rate = { dbname: 'rate', value: 'old', formula };
  const page = openEditor({ caption: '质检添加', groups: [{ fields: [rate, ...fields] }] });
  page.updateProduct(fields[0]!);
  expect(page.bill.groups![0]!.fields[0]!.value).toBe(result);
});

test('functions of a script may take the end of an input over', () => {
  const page = openEditor({ groups: [] });
  const called: unknown[][] = [];
  const define = (name: string) =>
    vi.stubGlobal(name, (...args: unknown[]) => void called.push([name, ...args]));
  const field = { dbname: 'SerialNumber', value: 'a', callback: [{ procname: 'Change' }] };
  define('changeSelectBox');
  define('NumberCellChange');
  page.updateProduct(field, 1);
  define('serialNumberchange');
  page.updateProduct(field, 1);
  define('sumData');
  page.updateProduct(field, 1);
  expect(called).toEqual([
    ['NumberCellChange', field, 1],
    ['changeSelectBox', field, 1],
    ['serialNumberchange', 'a', 1],
    ['sumData', field, 1],
  ]);
});
