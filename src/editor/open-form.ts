/** What the entry file of a form page does. */
import type { Component } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import type { Callable } from '@/shell/commands';
import { installShell } from '@/shell/shell';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { installEditor } from './editor';
import { EditorPage } from './editor-page';
import EditorView from './EditorView.vue';
import { broughtForm, type FormKind } from './form-kind';
import type { OpenedForm } from './page-start';

/** Sets a page up that is chosen when its document and its private script are there. */
function install(
  choose: () => OpenedForm | Promise<OpenedForm>,
  components: Record<string, Component> = {},
): void {
  installShell();
  installDocumentHelpers();
  installEditor(choose, { ...fieldComponents, ...frameComponents, ...components });
}

/** Members of the page's root that are page functions, too, under the same names. */
export function rootFunctions(...names: string[]): Partial<FormHooks> {
  const functions: Record<string, Callable> = {};
  for (const name of names) {
    functions[name] = (...args) => (window.newApp as unknown as Record<string, Callable>)[name]!(...args);
  }
  return functions as Partial<FormHooks>;
}

/**
 * Sets a form up, with page functions of its own, and components in the place of others. Its private script is still
 * to come, and may replace the functions.
 */
export function openForm(
  page: EditorPage,
  view: Component = EditorView,
  functions: Partial<FormHooks> = {},
  components?: Record<string, Component>,
): void {
  install(() => ({ page, view }), components);
  Object.assign(window, functions);
}

/** Makes the page of a form. */
type MakePage = (form: FormKind) => OpenedForm;
const asItIs: MakePage = ({ page: Page, ...form }) => ({ view: EditorView, ...form, page: new Page() });

/**
 * Sets the page up that shows any bill. Its private script has loaded when the page is chosen, and may bring one. Some
 * documents have a page of their own, whatever sends them.
 */
export const openAnyForm = (
  known: (document: PageDocument) => Promise<FormKind> | undefined,
  make: MakePage = asItIs,
): void =>
  install(() => {
    const document = windowDocument()!;
    const brought = broughtForm(document);
    const found = brought ? undefined : known(document);
    return found ? found.then(make) : make(brought ?? { page: EditorPage });
  });
