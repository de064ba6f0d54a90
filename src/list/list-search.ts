/** What the user asks the list for: a keyword or a scanned code, an order, a filter. */
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { type FilterMap, type FilterRecord, filterText, isRange } from './filter-records';
import { beginQuery, loadAnew } from './list-data';
import type { ListPage } from './list-page';
import { type Condition, endScanSearch } from './report-query';
import type { SearchAnswer } from './search-bar';
import { markOrder } from './sort-options';

/** The bars say what the rows that are there were asked for by, and nothing that their request has left out. */
export function showAskedBy({ searchData, sortData, sortkey, shownBy, pageType }: ListPage): void {
  searchData.val = String(shownBy.searchKey ?? '');
  // In a list view, each request names the order.
  if (pageType === 'source') markOrder(sortData.sorts, String(shownBy[sortkey] ?? sortData.startVal));
}

/** Ends the filters of all tabs. */
function dropFilters(page: ListPage): void {
  const { sortData, productStatus } = page;
  page.clearSort();
  for (const name of Object.keys(sortData)) {
    if (name.startsWith('conditionVal')) sortData[name as 'conditionVal'] = '';
  }
  for (const chip of productStatus) chip.select = false;
}

/** A keyword takes the place of the filters, or goes beside them. */
function endFilters(page: ListPage, areKept = Boolean(page.keepsFilter)): void {
  if (areKept) page.clearSort();
  else dropFilters(page);
}

function setKeyword(page: ListPage, keyword: string): void {
  page.setSearchKey(keyword);
  page.searchData.val = keyword;
}

/** A keyword was spoken into the search bar, or the bar was cleared. */
export function searchFor(page: ListPage, keyword: string): Promise<void> {
  if (keyword) endFilters(page);
  else page.clearSort();
  endScanSearch(page);
  setKeyword(page, keyword);
  return loadAnew(page);
}

/** The page for keywords has answered. */
export function takeSearch(page: ListPage, { keywords = '', isScan }: SearchAnswer): void {
  endFilters(page, page.keepsFilter === true);
  if (!isScan || !page.takesCodes) return void searchFor(page, keywords);
  setKeyword(page, '');
  app.sendMessage('scanSearch', keywords);
}

export function searchForCode(page: ListPage, code: string): Promise<void> {
  dropFilters(page);
  Object.assign(page, { scanSearchText: code, isScanSearch: true, isScanJump: false });
  return loadAnew(page);
}

export function sortBy(page: ListPage, order = ''): Promise<void> {
  if (page.isTabOpen) {
    page.sortData.sortVal = order;
    page.isSorted = true;
  } else {
    // The document of the tab has yet to say which orders there are.
    page.tappedOrder = order;
  }
  return loadAnew(page);
}

/** The filter has been confirmed. It takes the place of the keyword, or goes beside it. */
export function filterBy(page: ListPage, map: FilterMap, asked?: Record<string, unknown>): Promise<void> {
  const { sortData, groupIndex, pageType, queryProfile } = page;
  const conditions = sortData.condition.map((record) => ({
    n: record.dbname,
    t: record.drformat,
    v: filterText(record, map),
  }));
  const filter =
    pageType === 'listview' ? JSON.stringify([...conditions, ...queryProfile.beside(page)]) : map;
  sortData.conditionVal = sortData[`conditionVal${groupIndex}`] = filter;
  if (pageType === 'listview' && page.productStatus.length && groupIndex === 0) page.getProductStatus('0');
  page.SearchMode = 1;
  endScanSearch(page);
  if (!page.keepsKeyword) setKeyword(page, '');
  return loadAnew(page, asked ?? page.startConditions());
}

/** Loads the list with the chosen statuses. They take the place of a search for a keyword. */
export async function filterByStatus(page: ListPage | undefined): Promise<void> {
  if (!page?.getListData) return;
  page.getProductStatus('0');
  page.SearchMode = 1;
  endScanSearch(page);
  setKeyword(page, '');
  beginQuery(page);
  // The user has been told of a failure by then.
  await page.getListData({}).catch(console.warn);
}

/** Shows all rows again, however they were chosen; but a keyword that goes beside the filter stays. */
export function clearFilter(page: ListPage): Promise<void> {
  page.$refs.sortbar?.reset();
  dropFilters(page);
  return searchFor(page, page.keepsKeyword ? page.getSearchKey() : '');
}

// What the list is filtered by, for the user to read

interface FilterNote {
  title: string;
  text: string;
}

/** The value of a condition in words; nothing where none is set. */
function textOf(record: FilterRecord, value: string): string {
  if (isRange(record)) {
    const [from, to] = value.split(',');
    if (from && to) return `${from} — ${to}`;
    return from ? `≥ ${from}` : to ? `≤ ${to}` : '';
  }
  const { source, names } = record;
  if (!source?.options && !names) return value;
  const nameOf = (one: string) =>
    source?.options?.find(({ v }) => String(v) === one)?.n ?? names?.[one] ?? one;
  return value.split(/[,|]/).filter(Boolean).map(nameOf).join(t('、'));
}

export function filterNotes({
  sortData: { condition, conditionVal, scanned },
}: {
  sortData: Pick<ListPage['sortData'], 'condition' | 'conditionVal' | 'scanned'>;
}): FilterNote[] {
  const posted = parseJson<Condition[]>(conditionVal);
  const valueOf = (record: FilterRecord) =>
    typeof conditionVal === 'string'
      ? String(posted?.find(({ n }) => n === record.dbname)?.v ?? '')
      : filterText(record, conditionVal);
  const notes = condition
    .map((record) => ({ title: record.caption || record.title || '', text: textOf(record, valueOf(record)) }))
    .filter(({ text }) => text);
  // The sheet may have no condition for what was scanned.
  const isSought = !notes.length && scanned && posted?.some(({ v }) => v === scanned);
  return isSought ? [{ title: t('扫码'), text: scanned }] : notes;
}
