import type { Page } from '../page.ts';
import { direct } from './service.ts';

export const navigator = direct({
  setStatusBarBackground: (page, colour: string) => colourStatusBar(page, colour),
});

/** Colours may come with their opacity first, as "#7f000000". */
export function colourStatusBar(page: Page, colour: string): void {
  const before = page.statusBar;
  page.statusBar = colour?.replace(/^#(..)(.{6})$/, '#$2$1') || '#ffffff';
  page.regainStatusBar = () => (page.statusBar = before);
  setTimeout(() => (page.regainStatusBar = undefined));
}
