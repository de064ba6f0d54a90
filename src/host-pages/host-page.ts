import type { Component } from 'vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

/** Starts a page that begins its work when the host reports that it has loaded. */
export function startHostPage(state: { onPageLoad(): void }, view: Component): void {
  installShell();
  const page = mountPage(state, view);
  window.onPageLoad = () => page.onPageLoad();
}
