/** What a report says about the page: its tabs, tools, orders and filters. */
import type { Tool } from '@/frame/tools';
import { storedHostUrl, withParameter } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import type { Field, ReportRecord } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { type FilterRecord, renewConditions } from './filter-records';
import type { ListPage } from './list-page';
import { quietPost } from './quiet-post';
import { markOrder, type OrderFields, type SortSettings } from './sort-options';

export interface Report extends ReportRecord {
  /** The tabs: one of the two. */
  group?: ReportTab[];
  sstabs?: ReportTab[];
  tools?: Tool[];
  /** What a keyword is looked for in. */
  searchs?: Pick<Field, 'dbname' | 'source'>[];
  search?: unknown;
  /** Orders with labels, or else the columns to order by. */
  sorts?: SortSettings;
  /** JSON text when the router hands it over, so that the columns keep their order. */
  orderfields?: OrderFields | string;
  /** The fields of the filter. */
  adsearchs?: FilterRecord[];
}

export interface ReportTab {
  caption?: string;
  title?: string;
  url?: string;
}

/** The tabs of a list. Servers may send an empty list beside the one that counts. */
export const reportTabs = ({ group, sstabs }: Report): ReportTab[] =>
  group?.length ? group : (sstabs ?? []);

const isFilter = ({ caption }: Tool) => Boolean(caption?.includes(t('高级检索')));

/** The tools that the top bar shows. The one for the filter only says that the server has filter fields. */
export function shownTools(page: ListPage, tools: Tool[]): Tool[] {
  if (tools.some(isFilter)) page.hasComplexSearch = true;
  return tools.filter((tool) => !isFilter(tool) && tool.visible !== false);
}

/** Takes over how the report can be sorted and filtered. */
export function takeConditions(page: ListPage, { sorts, orderfields, adsearchs }: Report): void {
  const { sortData } = page;
  const columns = typeof orderfields === 'string' ? parseJson<OrderFields>(orderfields) : orderfields;
  if (sorts) {
    page.sortkey = sorts.id ?? '';
    sortData.sorts = page.dealSortData(sorts, 'sorts');
  } else if (columns) {
    page.sortkey = '__SortKey';
    sortData.sorts = page.dealSortData(columns, 'orderfields');
  } else {
    page.sortkey = sortData.sortVal = '';
    sortData.sorts = [];
  }
  takeTappedOrder(page);
  if (page.hasComplexSearch) void page.getConditions();
  else if (adsearchs) takeFilterFields(page, adsearchs);
}

/** An order that the user didn't wait to choose counts, if the document offers it. */
function takeTappedOrder(page: ListPage): void {
  const { sortData, tappedOrder } = page;
  page.tappedOrder = undefined;
  page.isSorted = false;
  if (!tappedOrder || !sortData.sorts.some(({ val }) => val.includes(tappedOrder))) return;
  page.isSorted = true;
  sortData.sortVal = tappedOrder;
  markOrder(sortData.sorts, tappedOrder);
}

function takeFilterFields({ sortData }: ListPage, fields: FilterRecord[]): void {
  sortData.condition = renewConditions(sortData.condition, fields);
}

/** What a request gives; nothing when it failed, which the user has been told. */
const answerTo = (url: string) => quietPost(url, window.getParams()).catch(() => undefined);

/** Asks the server for the fields of the filter: they come as a form, or in a report. */
export async function fetchFilterFields(page: ListPage, url = currentWindow()?.url ?? ''): Promise<void> {
  const { bill, report } = (await answerTo(withParameter(url, '__msgId=adsearch')))?.body ?? {};
  const fields = bill?.groups?.[0]?.fields ?? (report as Report | undefined)?.adsearchs;
  if (fields) takeFilterFields(page, fields);
}

/** The same for older lists, whose filter has a server page of its own. It is asked for once. */
export async function fetchOlderFilter({ sortData }: ListPage, path = ''): Promise<void> {
  const address = withParameter(`${storedHostUrl()}/${path.replace(/&$/, '')}`, '__msgId=adsearch');
  const envelope = JSON.stringify({ session: stored('session') });
  // Without an answer there is no filter.
  const answer = await quietPost(address, envelope).catch(() => undefined);
  const fields = answer?.body?.bill?.groups?.[0]?.fields;
  if (fields && !sortData.condition.length) sortData.condition = fields;
}

export interface ProductCategory {
  text: string;
  value: string;
}

const CATEGORIES = 'mobilephone/systemManage/product_sort_list.asp?stype=check&controlRange=1';

export async function fetchCategories(page: ListPage): Promise<void> {
  const answer = await answerTo(`${storedHostUrl()}/${CATEGORIES}`);
  const trees = answer?.body?.source?.trees as { nodes?: ProductCategory[] } | undefined;
  page.productCategoryList = trees?.nodes ?? [];
}
