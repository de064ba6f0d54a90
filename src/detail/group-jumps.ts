/** Jumping between the groups of a page. The bar over them marks the one that is being read. */
/** A page with a bar of its groups. */
export interface GroupedPage {
  /** The group that is being read. */
  activeGI: number;
  /** The user has jumped to a group, and not scrolled since. */
  scrollByNav: boolean;
}

const blocks = () => Array.from(document.querySelectorAll('[data-group]'));

/** Where the bars at the top of the page end. */
const barsEnd = () => document.querySelector('.detail-bars')?.getBoundingClientRect().bottom ?? 0;

export function jumpTo(page: GroupedPage, index: number): void {
  page.scrollByNav = true;
  page.activeGI = index;
  const block = blocks()[index];
  if (!block) return;
  window.scrollBy({ top: block.getBoundingClientRect().top - barsEnd(), behavior: 'smooth' });
}

/** Until the user drags the page, the group that was jumped to stays marked. */
export function followScroll(page: GroupedPage): void {
  if (page.scrollByNav) return;
  const line = barsEnd() + 1;
  const passed = blocks().filter((block) => block.getBoundingClientRect().top <= line);
  page.activeGI = Math.max(0, passed.length - 1);
}
