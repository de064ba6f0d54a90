import type { Component } from 'vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';
import { beginBeforeScript } from '@/shell/start';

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

/** The same for a page that hosts open themselves: it also begins where they know of no web view for it. */
export function openHostPage(...page: Parameters<typeof openOwnPage>): void {
  openOwnPage(...page);
  beginBeforeScript();
}
