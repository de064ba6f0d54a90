import { expect, test } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { RichText } from '@/shell/rich-text';
import { installEditor } from './editor-page';

test('the host formats and fills the editor, and hears of the formats at the cursor', async () => {
  const { asked } = openFakePage({}, { hosturl: 'http://erp.example/sysa' });
  const area = document.createElement('div');
  document.body.append(area);
  const editor = new RichText(area);
  installEditor(editor);
  const host = window as unknown as Record<string, (...args: unknown[]) => void>;
  host.insertHTML!({ type: 'text', html: 'a' });
  expect(editor.markup).toBe('<p></p>');

  const text = area.querySelector<HTMLElement>('[contenteditable]')!;
  text.focus();
  getSelection()!.collapse(text.querySelector('p'), 0);
  host.insertHTML!({ type: 'other', html: 'b' });
  host.insertHTML!({ type: 'img', html: "<img src='a.png'>" });
  expect(editor.markup).toBe('<p><img src="http://erp.example/a.png"></p>');
  asked();
  host.setBold!(true);
  expect(asked()).toEqual([['getFormat', { bold: true }]]);
  // The editor looks at the moved cursor a moment later, and tells this page of it.
  await new Promise((resolve) => setTimeout(resolve, 20));
});
