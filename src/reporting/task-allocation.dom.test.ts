import { expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import { ScanWindow } from '@/editor/scan-window';
import type { Field } from '@/shell/page-document';
import { taskAllocation } from './task-allocation';

const order = { dbname: 'WAtitle', value: 'PG1' };
const process = { dbname: 'wpTitle', value: '车削' };
const nothing = { value: '' };

test.each<[link: string, fields: Field[], notice?: string]>([
  ['wpTitle', [{ ...order, ...nothing }], '请先扫描派工单码/返工单码'],
  ['wpTitle', [order]],
  ['wpTitle', []],
  ['CateID', [order, { ...process, ...nothing }], '请先添加派工单/返工单和工序'],
  ['MachineID', [order, process]],
  ['other', [{ ...order, ...nothing }]],
])('%s opens once what it depends on is known', (dbname, fields, notice) => {
  openEditor(
    { caption: '派工', groups: [{ fields }] },
    { page: new ScanWindow(), script: () => editorScript(taskAllocation()) },
  );
  const toast = vi.spyOn(ui, 'toast').mockImplementation(() => {});
  expect(window.linkboxFieldsNotNull!({ dbname })).toBe(!notice);
  expect(toast.mock.calls).toEqual(notice ? [[notice]] : []);
});
