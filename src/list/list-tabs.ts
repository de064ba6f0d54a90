/** The tabs of a list, each with a query of its own, and the categories that narrow the list down. */
import type { ListView } from '@/shell/page-document';
import { keepsPlace } from '@/shell/tidy-document';
import { prepareFilter } from './filter-records';
import { beginQuery, loadAnew } from './list-data';
import type { ListPage } from './list-page';
import { quietPost } from './quiet-post';
import type { ProductCategory, Report } from './report';
import { endScanSearch } from './report-query';

/** The tabs to choose from; a single one of the older interface is none. */
export function shownTabs({ report: { group }, groups }: ListPage) {
  const count = groups.filter((tab) => !keepsPlace(tab)).length;
  if (count <= (group ? 1 : 0)) return [];
  return groups.map((tab) =>
    keepsPlace(tab) ? { caption: '', hidden: true } : { caption: tab.caption || tab.title || '' },
  );
}

/** Shows another tab, with the keyword and the filter that it had. */
export function changeTab(page: ListPage, index: number): Promise<void> | void {
  if (index === page.groupIndex) return;
  page.groupIndex = index;
  return startTab(page);
}

/** Asks for the rows of the current tab, after its own document where it has one. */
export function startTab(page: ListPage): Promise<void> {
  const { sortData, groupIndex, groups, queryProfile } = page;
  endScanSearch(page);
  page.clearSort();
  page.searchData.val = page.getSearchKey();
  sortData.conditionVal = sortData[`conditionVal${groupIndex}`] ?? '';
  const { url = '' } = groups[groupIndex] ?? {};
  page.isTabOpen = !queryProfile.tabDocuments.some((part) => url.includes(part));
  if (!page.isTabOpen) return openTab(page);
  prepareFilter(sortData.condition, sortData.conditionVal);
  return loadAnew(page);
}

/** Fetches the document of the current tab, which describes the page anew. */
export async function openTab(page: ListPage): Promise<void> {
  const { groupIndex, groups } = page;
  beginQuery(page);
  try {
    const url = window.getvirurl(groups[groupIndex]?.url);
    const answer = await quietPost(url, window.getParams());
    if (page.groupIndex !== groupIndex) return;
    const report = answer.body.report as Report;
    answer.url = page.qvml.url;
    page.listview = { ...page.listview, headers: report.listview?.headers } as ListView;
    page.isTabOpen = true;
    page.pageReady(answer);
  } catch (failure) {
    console.warn(failure);
    if (page.groupIndex === groupIndex) page.loadState = 'failed';
  }
}

/** Shows the products of a category, or all of them. */
export function changeCategory(
  page: ListPage,
  category: ProductCategory | undefined,
  index: number,
): Promise<void> {
  page.pCActiveIndex = index;
  page.idProductClass = category?.value ?? '';
  page.searchData.val = page.getSearchKey();
  return loadAnew(page);
}
