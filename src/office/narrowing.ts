/** How the user narrows and sorts the lists of posts and notices. When an answer fails, what is shown stays. */
import type { FilterMap } from '@/list/filter-records';
import { loadAnew } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { type SearchAnswer, searchEvent } from '@/list/search-bar';

export function listenForKeyword(page: ListPage): void {
  app.addMessageEvent<SearchAnswer | null>(searchEvent, (answer) => void page.search(answer?.keywords ?? ''));
}

/** Asks anew, and gives whether there was an answer. */
export async function renew(page: ListPage, conditions?: Record<string, unknown>): Promise<boolean> {
  await loadAnew(page, conditions);
  if (page.loadState !== 'failed') return true;
  if (page.source.table) page.loadState = 'there';
  return false;
}

/** Shows what the user looks for. The bars say what is shown, so a failure leaves them as they were. */
export async function narrow(
  page: ListPage,
  keyword: string,
  filter: FilterMap | '',
  conditions: object,
): Promise<void> {
  const { searchData, sortData } = page;
  const [keywordBefore, filterBefore] = [searchData.val, sortData.conditionVal];
  [searchData.val, sortData.conditionVal] = [keyword, filter];
  if (await renew(page, { ...conditions })) return;
  [searchData.val, sortData.conditionVal] = [keywordBefore, filterBefore];
}
