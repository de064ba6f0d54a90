/**
 * The rich-text editors of a page, by their ids. The host's toolbar, the pages and private scripts reach into an editor with
 * these functions. The editor itself, and the library under it, loads where a page shows one.
 */
import { store, stored } from './native';
import { toPost, toShow } from './rich-markup';
import type { RichText } from './rich-text';

declare global {
  interface Window {
    editorMap: Record<number, RichText | undefined>;
    setColor(colour: unknown, id: number): void;
    setBold(isBold: unknown, id: number): void;
    setFontSize(size: unknown, id: number): void;
    /**
     * Inserts markup at the cursor, and tells the editor's component. With `canInsert` the editor needn't have the focus;
     * a default value takes the place of all that is there.
     */
    insertHTML(request: InsertRequest, id: number, canInsert?: boolean, isDefaultValue?: boolean): void;
    insertHTMLEditor(request: InsertRequest, id: number, canInsert?: boolean): void;
    /** Replaces the content by a plain text. */
    setEditorHTML(text: string, id: number): void;
    /** The content as it is posted. */
    getEditorContents(id: number): string;
    editorBlur(id: number): void;
  }
}

export interface InsertRequest {
  /** A picture, a link to a file, or a text. */
  type?: string;
  html?: string | null;
}

/** The markup of a request with whole addresses: those of pictures, and for files also those of links. */
export function readRequest({ type, html }: InsertRequest): string {
  const markup = html ?? '';
  return type === 'text' ? markup : toShow(markup, type === 'img' ? ['src'] : ['src', 'href']);
}

const formatter = (name: string) => (value: unknown, id: number) => window.editorMap[id]?.format(name, value);

export const editorFunctions = {
  setColor: formatter('color'),
  setBold: formatter('bold'),
  setFontSize: formatter('size'),

  insertHTML(request, id, canInsert, isDefaultValue) {
    const editor = window.editorMap[id];
    const cursor = editor?.selection?.index;
    if (!editor || (cursor === undefined && !canInsert)) return;
    if (isDefaultValue) {
      editor.replace(readRequest(request));
    } else {
      const end = editor.insert(readRequest(request), cursor ?? (Number(stored('editorindex')) || 0));
      // What comes next, without the focus too, stands behind it.
      store('editorindex', String(end));
    }
    window.insertHTMLEditor(request, id, canInsert);
  },
  insertHTMLEditor: (obj, id, canInsert) => app.sendMessage(`insertHTMLEditor_${id}`, { obj, id, canInsert }),

  setEditorHTML: (text, id) => window.editorMap[id]?.replaceText(text),
  getEditorContents: (id) => toPost(window.editorMap[id]?.markup ?? ''),
  editorBlur: (id) => window.editorMap[id]?.blur(),
} satisfies Partial<Window>;
