/** How the user narrows and sorts the lists of posts and notices. When an answer fails, what is shown stays. */
import type { FilterMap } from '@/list/filter-records';
import { loadAnew } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { type SearchAnswer, searchEvent } from '@/list/search-bar';

export interface NarrowedList extends ListPage {
  /** Has the bars say again what they said when the rows on the screen came. */
  restoreBars(): void;
}

export function listenForKeyword(page: ListPage): void {
  app.addMessageEvent<SearchAnswer | null>(searchEvent, (answer) => void page.search(answer?.keywords ?? ''));
}

/** Gives what has the bars say again what they say now. */
export function keepBars({ searchData, sortData }: ListPage): () => void {
  const { val } = searchData;
  const { conditionVal } = sortData;
  return () => {
    searchData.val = val;
    sortData.conditionVal = conditionVal;
  };
}

/** Asks anew. Other requests may have been lost before this one, so the rows themselves tell what the bars go back to. */
export async function renew(page: NarrowedList, conditions?: Record<string, unknown>): Promise<void> {
  await loadAnew(page, conditions);
  if (page.loadState !== 'failed' || !page.source.table) return;
  page.loadState = 'there';
  page.restoreBars();
}

/** Shows what the user looks for. */
export function narrow(
  page: NarrowedList,
  keyword: string,
  filter: FilterMap | '',
  conditions: object,
): Promise<void> {
  page.searchData.val = keyword;
  page.sortData.conditionVal = filter;
  return renew(page, { ...conditions });
}
