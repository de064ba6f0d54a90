/** The rows of the list page: asking for them, page by page, and making cards of what comes. */
import { toRaw } from 'vue';
import { cardCell } from '@/cards/card';
import { listHooks, type ListAnswer } from '@/cards/list-script';
import { rowCards } from '@/cards/row-cards';
import { isWord, t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { ListView, PageDocument } from '@/shell/page-document';
import type { ListPage } from './list-page';
import { quietPost } from './quiet-post';
import { endScanSearch } from './report-query';
import { renewStatusFilter } from './status-filter';
import { tickedRows, tickRows } from './ticks';

const ask = latest();
/** Asks for rows that were looked for in another way. They take the place of the list until it asks for its own. */
export { ask as askInstead };

/** Counts what the list was asked for. With a new query, the answers to earlier ones are of no use. */
let query = 0;

/** The answer to this is about to replace the list. */
let start: Promise<void> | undefined;

/**
 * Asks for a page of the list: the first one replaces what is there, a further one is added to it. While a first
 * one is on its way no further one is asked for, as it would belong to the list that is about to go.
 */
export function askForRows(
  page: ListPage,
  conditions: Record<string, unknown> = {},
  number = 1,
  isFurther = number > 1,
): Promise<void> {
  if (isFurther && start) return start;
  if (page.loadState === 'failed') page.loadState = 'waiting';
  const own = query;
  const { SearchMode, list } = page;
  const asked = ask(fetchPage(page, conditions, number), (answer) => {
    if (own !== query) return undefined;
    if (!isFurther) {
      start = undefined;
      page.shownBy = conditions;
      page.shownMode = SearchMode;
      page.shownTab = page.groupIndex;
      page.showQuery();
    }
    return takeAnswer(page, answer, number, isFurther);
  });
  if (!isFurther) {
    page.askedBy = conditions;
    start = asked;
    const end = (hasFailed: boolean) => () => {
      // A private script may fail when its cards are there already.
      const state = hasFailed && page.list === list ? 'failed' : 'there';
      if (own === query && page.loadState !== 'there') page.loadState = state;
      if (start === asked) start = undefined;
    };
    asked.then(end(false), end(true));
  }
  return asked;
}

async function fetchPage(
  page: ListPage,
  conditions: Record<string, unknown>,
  number: number,
): Promise<ListAnswer> {
  const { url, envelope } = page.listRequest(conditions, number);
  const answer = await quietPost<ListAnswer | string | undefined>(url, envelope);
  if (!answer || typeof answer !== 'object') throw new Error('No rows have come');
  fillRows(answer);
  return page.readAnswer(answer);
}

/** Servers send null where a list has no rows. An answer that says nothing of rows leaves the cards as they are. */
export function fillRows(answer: ListAnswer): void {
  const table = 'body' in answer ? answer.body?.source?.table : answer;
  if (table && 'rows' in table) table.rows ??= [];
}

type Rows = readonly (readonly unknown[])[];

/** What holds the rows of the list, and its paging record. */
const tableOf = ({ pageType, listview, source }: ListPage) =>
  toRaw(pageType === 'listview' ? listview : source.table);

const rowsOf = (page: ListPage): Rows => tableOf(page)?.rows ?? [];

/** Ends when the cards are there: some lists ask for more before they make them. */
async function takeAnswer(
  page: ListPage,
  answer: ListAnswer,
  number: number,
  isFurther: boolean,
): Promise<void> {
  const held = isFurther ? rowsOf(page) : [];
  const joined = keepAnswer(page, answer, held);
  page.pageIndex = number;
  // A new record each time tells the scroll area that rows have come.
  page.page = { ...(tableOf(page)?.page ?? page.page) };
  const makeCards = listHooks().dealPageData;
  let made: void | Promise<void> = undefined;
  if (makeCards) {
    const ticked = held.length ? tickedRows(page) : new Set();
    made = makeCards(joined, page);
    tickRows(page, ticked);
    runSingleHit(page);
  } else if (held.length) addCards(page, rowsOf(page).slice(held.length));
  else made = page.getList();
  listHooks().showMultiSelect?.();
  page.$refs.scrollArea?.loadEnd();
  await made;
}

/** Keeps what came as the page's list, its rows behind those that are held. Gives the answer with all rows. */
function keepAnswer(page: ListPage, answer: ListAnswer, held: Rows): ListAnswer {
  const joined = <T extends { rows?: unknown[][] }>(table: T, first?: T): T =>
    held.length ? { ...first, ...table, rows: [...held, ...(table.rows ?? [])] } : table;

  if (page.pageType === 'listview') return (page.listview = joined(answer as ListView));
  const { body } = answer as PageDocument;
  // What stands beside the rows may come with the first ones alone. Without a table, no further rows have come.
  page.source = {
    ...(held.length && page.source),
    ...body.source,
    ...(body.source?.table && { table: joined(body.source.table, page.source.table) }),
  };
  return { ...(answer as PageDocument), body: { ...body, source: page.source } };
}

/** Makes the cards of all rows; without rows the cards stay as they are. */
export function buildCards(page: ListPage): void {
  page.selectNum = 0;
  const table = tableOf(page);
  if (!table?.rows) return;
  page.list = [];
  page.page = table.page ?? page.page;
  addCards(page, table.rows);
}

function addCards(page: ListPage, rows: Rows): void {
  const isListView = page.pageType === 'listview';
  const rules = page.cardRules?.[isListView ? 'listview' : 'source'];
  if (!rules) return;
  const cards = rowCards(tableOf(page)!, rows, rules, page);
  if (isListView && listHooks().showMultiSelect) {
    for (const card of cards) card.checked = String(cardCell(card, 'ischoose')) === '1';
  }
  page.list.push(...cards);
  page.selectNum += cards.filter(({ checked }) => checked).length;
}

/** A scanned code that finds a single row runs its first button, when that takes goods in or out. Once. */
function runSingleHit(page: ListPage): void {
  const [card, ...others] = page.list;
  if (!page.isScanSearch || page.isScanJump || !card || others.length) return;
  // Scripts may leave a record there when the row has no status.
  const isToPack = Array.isArray(card.status) && card.status.some(({ text }) => isWord(text, '待打包'));
  const [button] = card.buttons ?? [];
  if (isToPack || !button) return;
  page.isScanJump = true;
  if (button.text === t('入库') || button.text === t('出库')) page.toOtherPage(button);
}

/** Asks with the conditions in force, or with others, and waits for the end. A failure has been told by the shell. */
export async function load(page: ListPage, number = 1, conditions = page.getQueryCondition()): Promise<void> {
  try {
    if (page.isTabOpen) await page.getListData(conditions, number);
    else await page.openTab();
  } catch (failure) {
    // The list stays as it was.
    console.warn(failure);
  }
  page.$refs.scrollArea?.loadEnd();
}

/** The user wants to see other rows, or another order: those that are there no longer answer him. */
export function beginQuery(page: ListPage): void {
  query += 1;
  page.loadState = 'waiting';
  page.$refs.scrollArea?.scollTop();
}

export function loadAnew(page: ListPage, conditions?: Record<string, unknown>): Promise<void> {
  beginQuery(page);
  return load(page, 1, conditions);
}

/** The list has been pulled down at its top: it starts anew. */
export function refreshList(page: ListPage): Promise<void> {
  if (page.isFromPaigong) renewStatusFilter(page, '1');
  const wasScanned = page.isScanSearch;
  endScanSearch(page);
  return wasScanned ? loadAnew(page) : load(page);
}

/** The same for lists that then ask for the keyword alone: the rows are in no order that the user has chosen. */
export async function refreshFound(page: ListPage): Promise<void> {
  const conditions = { searchKey: page.searchData.val };
  try {
    await page.getListData(conditions);
    // He may have chosen one since.
    if (toRaw(page.shownBy) === conditions) page.clearSort();
  } catch (failure) {
    // The list stays as it was.
    console.warn(failure);
  }
  page.$refs.scrollArea?.loadEnd();
}

/** The end of the list has come near. */
export function loadFurther(page: ListPage): Promise<void> {
  if (page.isFromPaigong) renewStatusFilter(page, '1');
  // Behind a query that has failed, the rows that are there are none of its own.
  return page.loadState === 'failed' ? load(page, 1, page.askedBy) : load(page, page.pageIndex + 1);
}
