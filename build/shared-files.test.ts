import { expect, test, vi } from 'vitest';
import { sharedFile } from './shared-files.ts';

vi.mock('./settings.ts', () => ({ alias: { '@': '/node_modules/project/src' } }));

test('files are shared by what lies below the project, whatever its folder is called', () => {
  const page = '/node_modules/project/src/main/pages/view/order.ts';
  const modules = {
    getModuleInfo: (id: string) => ({ isEntry: id === page, importers: [page], importedIds: [] }) as never,
  };
  expect(sharedFile('/node_modules/project/src/list/rows.ts', modules)).toBe('list');
  expect(sharedFile('/node_modules/project/src/editor/lines.ts', modules)).toBe('editor-more');
});
