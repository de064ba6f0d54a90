import { expect, it } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { needsExpenses } from './expense-forms';

it('lists of expenses are known wherever they stand', () => {
  openEditor({ groups: [detailGroup({}, [], { dbname: 'appPaylist' })] });
  expect(needsExpenses()).toBe(true);
  openEditor({ groups: [detailGroup({}, [])] });
  expect(needsExpenses()).toBe(false);
});
