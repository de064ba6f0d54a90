/** A page is a class, which holds its state and rules, and a view, which draws it. */
import { type Component, createApp, reactive } from 'vue';
import { t } from './language';

declare module 'vue' {
  /** What templates give to any component for its root element. */
  interface ComponentCustomProps {
    role?: string;
    inert?: boolean;
  }
  interface HTMLAttributes {
    /** The name by which page code clicks a tool. */
    taction?: string;
    /** The server page that a tap opens. */
    url?: string;
  }
}

declare global {
  interface PageRoot {
    /** The word in the user's language: private scripts ask the page for it, too. */
    loadInternationalWord?(word: string): string;
    /** The Chinese word behind one in the user's language. */
    loadChineseWord?(word: string): string;
  }
}

/**
 * Makes the page's state reactive, publishes it as the page root `newApp` and draws it. The view gets it as
 * its property `page`. Components given by name can be chosen by name anywhere on the page.
 */
export function mountPage<T extends object>(
  state: T,
  view: Component,
  components: Record<string, Component> = {},
): T {
  const page = reactive(state) as T & PageRoot;
  page.loadInternationalWord ??= t;
  page.loadChineseWord ??= (word) => window.loadChineseWord(word);
  window.newApp = page;
  const vue = createApp(view, { page });
  for (const name of Object.keys(components)) vue.component(name, components[name]!);
  vue.config.globalProperties.$app = app;
  vue.mount('#app');
  return page;
}
