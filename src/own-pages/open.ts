import type { Component } from 'vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

/** Opens a page that is neither form nor list. It draws itself at once, and begins its work when the host is ready. */
export function openOwnPage(
  state: { onPageLoad(): void },
  view: Component,
  components?: Record<string, Component>,
): void {
  installShell();
  const page = mountPage(state, view, components);
  window.onPageLoad = () => page.onPageLoad();
}
