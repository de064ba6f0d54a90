/** Sets the list page up. Its functions are there before the private script, which may replace them. */
import type { Component } from 'vue';
import { withoutTags } from '@/cards/card-steps';
import { bringCleaner } from '@/shell/formatted-text';
import * as markup from '@/shell/markup';
import { reviewTicked } from './batch-review';
import type { ListPage } from './list-page';
import { startPage, startscan } from './page-start';
import { toggleAll } from './ticks';

declare global {
  interface Window {
    /** Ticks all cards, or none. */
    selectAllData(): void;
    /** Reviews the ticked cards. */
    shenhe(): void;
    /** A text without its markup, for private scripts. */
    labelString(text: string): string;
  }
}

const page = () => window.newApp as ListPage;

export function installList(state: ListPage, view: Component, components: Record<string, Component>): void {
  bringCleaner(markup);
  const functions = {
    selectAllData: () => toggleAll(page()),
    shenhe: () => void reviewTicked(page()),
    startscan,
    labelString: withoutTags,
    onPageLoad: () => startPage(state, view, components),
  } satisfies Partial<Window>;
  Object.assign(window, functions);
}
