/** What the entry file of a form page does. */
import type { Component } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { installShell } from '@/shell/shell';
import { installEditor } from './editor';
import type { EditorPage } from './editor-page';
import EditorView from './EditorView.vue';

/** Sets a form up, with page functions of its own. Its private script is still to come, and may replace them. */
export function openForm(
  page: EditorPage,
  view: Component = EditorView,
  functions: Partial<FormHooks> = {},
): void {
  installShell();
  installDocumentHelpers();
  installEditor(page, view, { ...fieldComponents, ...frameComponents });
  Object.assign(window, functions);
}
