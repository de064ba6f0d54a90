/** The one editor that the host drives with a toolbar of its own. The page has nothing else. */
import './editor-page.css';
import { type InsertRequest, readRequest } from '@/shell/editor-functions';
import { beginAnew } from '@/shell/lost-scripts';
import { callService } from '@/shell/native';
import type { RichText } from '@/shell/rich-text';
import { installShell } from '@/shell/shell';

export async function startEditor(): Promise<void> {
  installShell();
  const area = Object.assign(document.createElement('div'), { id: 'editor' });
  document.getElementById('app')!.append(area);
  // The library stays out of what other pages load.
  const { RichText } = await import('@/shell/rich-text').catch(beginAnew);
  installEditor(new RichText(area));
}

export function installEditor(editor: RichText): void {
  const formatter = (name: string) => (value: unknown) => editor.format(name, value);
  Object.assign(window, {
    setColor: formatter('color'),
    setBold: formatter('bold'),
    setFontSize: formatter('size'),
    insertHTML(request: InsertRequest) {
      const { selection } = editor;
      const isKnown = ['img', 'file', 'text'].includes(request.type ?? '');
      if (selection && isKnown) editor.insert(readRequest(request), selection.index);
    },
  });
  editor.onSelect((_place, formats) => callService('ServiceManager', 'getFormat', [formats]));
}
