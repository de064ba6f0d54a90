/** Opens the list page, or another one that extends it. */
import type { Component } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { installShell } from '@/shell/shell';
import { listComponents } from './components';
import { installList } from './list';
import type { ListPage } from './list-page';
import ReportList from './ReportList.vue';

/** The page may have functions of its own. Its private script is still to come, and may replace them. */
export function openListPage(
  state: ListPage,
  view: Component = ReportList,
  functions: Partial<Window> = {},
): void {
  installShell();
  installDocumentHelpers();
  installList(state, view, { ...fieldComponents, ...frameComponents, ...listComponents });
  Object.assign(window, functions);
}
