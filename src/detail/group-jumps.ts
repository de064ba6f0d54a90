/** Jumping between the groups of a page. The bar over them marks the one that is being read. */

/** A group that the user can jump to. */
export interface GroupEntry {
  caption: string;
  id: string;
}

/** A page with a bar of its groups. */
export interface GroupedPage {
  billNavs: GroupEntry[];
  /** The group that is being read. */
  activeGI: number;
  /** The user has jumped to a group, and not scrolled since. */
  scrollByNav: boolean;
}

/** The blocks of the groups have the names of their entries. One that is hidden by now has no place. */
const blockOf = ({ id }: GroupEntry) =>
  Array.from(document.querySelectorAll<HTMLElement>('[data-group]')).find(
    (block) => block.dataset.group === id && block.offsetParent,
  );

/** Where the bars at the top of the page end. */
const barsEnd = () => document.querySelector('.detail-bars')?.getBoundingClientRect().bottom ?? 0;

/** How far the page has to scroll for each group to begin below the bars. */
export const groupTops = ({ billNavs }: Pick<GroupedPage, 'billNavs'>): (number | undefined)[] =>
  billNavs.map((entry) => {
    const block = blockOf(entry);
    return block && block.getBoundingClientRect().top + window.scrollY - barsEnd();
  });

/** The room that the bars take where a page gives them a fixed height. */
export function contentTop({ length: entries }: readonly unknown[], { length: tabs }: readonly unknown[]) {
  const bars = Number(entries > 3) + Number(tabs > 1);
  return ['48px', '92px', '140px'][bars]!;
}

export function jumpTo(page: GroupedPage, index: number): void {
  page.scrollByNav = true;
  page.activeGI = index;
  const top = groupTops(page)[index];
  if (top !== undefined) window.scrollTo({ top, behavior: 'smooth' });
}

/** Until the user drags the page, the group that was jumped to stays marked. */
export function followScroll(page: GroupedPage): void {
  if (page.scrollByNav) return;
  const passed = groupTops(page).map((top) => top !== undefined && top <= window.scrollY + 1);
  page.activeGI = Math.max(0, passed.lastIndexOf(true));
}
