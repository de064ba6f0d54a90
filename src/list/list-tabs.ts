/** The tabs of a list, each with a query of its own, and the categories that narrow the list down. */
import type { ListView } from '@/shell/page-document';
import { keepsPlace } from '@/shell/tidy-document';
import { prepareFilter } from './filter-records';
import { beginQuery, load, loadAnew } from './list-data';
import type { ListPage } from './list-page';
import { quietPost } from './quiet-post';
import type { ProductCategory, Report } from './report';
import { endScanSearch } from './report-query';
import { markOrder } from './sort-options';

/** The tabs to choose from; a single one of the older interface is none. */
export function shownTabs({ report: { group }, groups }: ListPage) {
  const count = groups.filter((tab) => !keepsPlace(tab)).length;
  if (count <= (group?.length ? 1 : 0)) return [];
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

/** The same, but when the tab can't be shown, the user is back at the one before. */
export async function changeTabOrStay(page: ListPage, index: number): Promise<void> {
  if (index === page.groupIndex) return;
  const { groupIndex, SearchMode, isTabOpen, loadState, sortData, searchData } = page;
  const { conditionVal } = sortData;
  const { val } = searchData;
  await changeTab(page, index);
  if (page.loadState !== 'failed' || page.groupIndex !== index) return;
  Object.assign(page, { groupIndex, SearchMode, isTabOpen, loadState });
  dropTappedOrder(page);
  page.searchData.val = val;
  sortData.conditionVal = conditionVal;
  prepareFilter(sortData.condition, conditionVal);
  // The user had left it before its own rows were there.
  if (loadState === 'waiting') await load(page);
}

/** An order that was tapped for a tab which never came is no other tab's. */
function dropTappedOrder(page: ListPage): void {
  const { sorts, sortVal } = page.sortData;
  if (page.tappedOrder !== undefined) markOrder(sorts, sortVal);
  page.tappedOrder = undefined;
}

/** The current tab has a document of its own. */
const hasDocument = ({ groups, groupIndex, queryProfile }: ListPage) =>
  queryProfile.tabDocuments.some((part) => groups[groupIndex]?.url?.includes(part));

/** Asks for the rows of the current tab, after its own document where it has one. */
export function startTab(page: ListPage): Promise<void> {
  const { sortData, groupIndex } = page;
  endScanSearch(page);
  dropTappedOrder(page);
  page.clearSort();
  page.searchData.val = page.getSearchKey();
  sortData.conditionVal = sortData[`conditionVal${groupIndex}`] ?? '';
  prepareFilter(sortData.condition, sortData.conditionVal);
  page.isTabOpen = !hasDocument(page);
  return page.isTabOpen ? loadAnew(page) : openTab(page);
}

/** Shows the current tab, once its document has come. */
export function openTab(page: ListPage): Promise<void> {
  beginQuery(page);
  return fetchTab(page);
}

/** Shows the current tab as the server has it by now. Until that has come, what is there stays. */
export const renewTab = (page: ListPage): Promise<void> => (hasDocument(page) ? fetchTab(page) : load(page));

/** Fetches the document of the current tab, which describes the page anew. */
async function fetchTab(page: ListPage): Promise<void> {
  const { groupIndex, groups, isTabOpen: isRenewal } = page;
  try {
    const url = window.getvirurl(groups[groupIndex]?.url);
    if (groupIndex === 1) page.groupUrl2 = url;
    const answer = await quietPost(url, window.getParams());
    // What the user chose meanwhile may have asked for the document once more.
    if (page.groupIndex !== groupIndex || (page.isTabOpen && !isRenewal)) return;
    const report = answer.body.report as Report;
    answer.url = page.qvml.url;
    page.listview = { ...page.listview, headers: report.listview?.headers } as ListView;
    page.isTabOpen = true;
    page.pageReady(answer);
  } catch (failure) {
    console.warn(failure);
    if (page.groupIndex === groupIndex && page.loadState !== 'there') page.loadState = 'failed';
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
