/** What lists and their filter consist of, for pages that load it late. */
import { type Component, getCurrentInstance } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { pagePlaces } from '@/document/numbers';
import { listComponents } from './components';

/** Brings the components, under their global names, with the first view that needs them. */
export function useListComponents(more: Record<string, Component> = {}): void {
  const { app } = getCurrentInstance()!.appContext;
  if (app.component('filter-text')) return;
  installDocumentHelpers();
  Bill.dot = pagePlaces();
  for (const [name, component] of Object.entries({ ...more, ...listComponents }))
    app.component(name, component);
}
