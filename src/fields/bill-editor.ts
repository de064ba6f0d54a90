import type { DefineSetupFnComponent } from 'vue';
import type { InsertRequest } from '@/shell/editor-functions';
import type { Field } from '@/shell/page-document';
import { late } from './late';

export interface EditorProps {
  datas?: Pick<Field, 'display'>;
  /** The first content. What changes later is inserted at the cursor. */
  defaultval?: InsertRequest;
  /** Gets the id under which the page reaches the editor. */
  qid?: { id: number };
  placeholder?: string;
}

export type EditorEvents = { valChange: (html: string) => void };

/** The editor for formatted text. */
export const BillEditor: DefineSetupFnComponent<EditorProps, EditorEvents> = late(
  () => import('./BillEditor.vue'),
);
