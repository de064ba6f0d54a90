/** How the user narrows and sorts the lists of posts and notices. When an answer fails, what is shown stays. */
import { loadAnew } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { type SearchAnswer, searchEvent } from '@/list/search-bar';

/** What one request asks by: an order, a keyword or a filter. */
export type Conditions = Record<string, unknown>;

export function listenForKeyword(page: ListPage): void {
  app.addMessageEvent<SearchAnswer | null>(searchEvent, (answer) => void page.search(answer?.keywords ?? ''));
}

export const ORDER = '_rpt_sort';

export const isFilter = (conditions: Conditions) => !('searchKey' in conditions || ORDER in conditions);

/** The bars say what a list is narrowed by. */
export function showNarrowing({ searchData, sortData }: ListPage, conditions: Conditions): void {
  searchData.val = String(conditions.searchKey ?? '');
  sortData.conditionVal = isFilter(conditions) ? conditions : '';
}

/** The rows that are there stay, and the bars say again what they were asked for by. */
export function keepRows(page: ListPage): void {
  if (!page.source.table) return;
  page.loadState = 'there';
  page.showQuery();
}

export async function renew(page: ListPage, conditions: Conditions): Promise<void> {
  await loadAnew(page, conditions);
  if (page.loadState === 'failed') keepRows(page);
}

/** Shows what the user looks for. */
export function narrow(page: ListPage, conditions: Conditions): Promise<void> {
  showNarrowing(page, conditions);
  return renew(page, conditions);
}
