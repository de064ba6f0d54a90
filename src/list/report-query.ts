/**
 * What list pages ask the server for: the address of a list, and the values that go with the request, in the order
 * in which servers read them.
 */
import { toRaw } from 'vue';
import { addressValue, storedHostUrl, withParameter } from '@/shell/addresses';
import type { PostedValues } from '@/shell/envelope';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import type { ListPage } from './list-page';
import { reportTabs } from './report';

/** How the lists of one kind of page differ from one another. */
export interface QueryProfile {
  /** The columns as they are posted. */
  headers(headers: ListView['headers']): string;
  /** Conditions that the address of the page, or the page itself, adds to the filter. */
  conditionsIn(url: string, page: ListPage): Condition[];
  /** What goes along as attributes of the request's address. */
  attributes(page: ListPage, url: string, mode: ListPage['SearchMode']): Condition[];
  /** What the page asks in any case, before the keyword or the filter. */
  first(page: ListPage): Condition[];
  /** The condition that stands for a keyword, where there is no filter. */
  keyword(keyword: unknown, page: ListPage): Condition;
  /** What is asked beside the keyword, and beside the filter. */
  beside(page: ListPage): Condition[];
  /** Further values, after all others. */
  more(page: ListPage, number: number): [string, unknown][];
  /** The name under which older lists are told the number of the page. */
  pageName?: string;
  /** A tab with one of these in its address has a document of its own. */
  tabDocuments: string[];
  /** The server isn't told for which field a row is chosen. */
  hidesField?: boolean;
}

/** A condition as servers read it: name, value and kind. */
export interface Condition {
  n: string;
  v?: unknown;
  t: string;
  /** What a page says of its own condition. */
  data?: object;
}

const STATUS = 'ConstructionStatus';

/** A query without anything special. */
export const plainQuery: QueryProfile = {
  headers: (headers) => JSON.stringify(headers),
  conditionsIn: () => [],
  attributes: (_page, _url, mode) => [{ n: 'SearchMode', v: String(mode), t: '' }],
  first: () => [],
  keyword: (v, { report }) => ({ n: report.searchs?.[0]?.dbname ?? 'searchKey', v, t: 'none' }),
  beside: () => [],
  more: () => [],
  pageName: 'pageindex',
  tabDocuments: ['.ashx', 'equipment'],
};

export const reportQuery: QueryProfile = {
  ...plainQuery,
  // Filters before the server refuse requests with steps up a path.
  headers: (headers) => JSON.stringify(headers).split('../').join('{zr.01}'),
  conditionsIn: (url) => queryOf(url).getAll(STATUS).map(ofStatus),
  attributes: (page, url, mode) =>
    page.report.title === t('选择盘点产品') ? valuesIn(url) : plainQuery.attributes(page, url, mode),
  more({ upPageParams, NotExis, idProductClass }) {
    const values = Object.entries(upPageParams).filter(([name]) => !formValues.includes(name));
    if (NotExis) values.push(['NotExis', NotExis]);
    if (idProductClass) values.push(['quickcpfl', idProductClass]);
    return values;
  },
};

/** What the form that opened the page knows about itself. */
const formValues = ['title', '__billuiinfo', '__uilayout'];

const ofStatus = (v: string): Condition => ({ n: STATUS, t: 'selectvalue', v });

const queryIn = (url: string) => /\?([^#]*)/.exec(url)?.[1] ?? '';
const queryOf = (url: string) => new URLSearchParams(queryIn(url));

/** The values in an address, as they are written there. */
const valuesIn = (url: string): Condition[] =>
  queryIn(url)
    .split('&')
    .filter(Boolean)
    .map((pair) => {
      const [n = '', ...value] = pair.split('=');
      return { n, v: value.length ? value.join('=') : undefined, t: '' };
    });

/** The address of the rows: that of the current tab, or the page's own. */
function listUrl({ report, groupIndex, qvml, rowBase }: ListPage): string {
  const tabs = reportTabs(report);
  if (!tabs.length) return qvml.url ?? '';
  const { url = '' } = tabs[groupIndex] ?? {};
  // Only what is called a group lies below the host URL.
  return tabs === report.group ? `${storedHostUrl()}/${url}` : window.getvirurl(url, rowBase);
}

/** The address with what the server has to know when the list is there to choose from. */
function requestUrl(page: ListPage, url: string): string {
  const view = currentWindow();
  let address = url;
  const namesField = page.qvml.header.version === 'net' && !page.queryProfile.hidesField;
  if (namesField && url.includes('cbName')) {
    const field = addressValue(view?.querystring?.dbname);
    const id = addressValue(view?.id);
    address += `&__fielddbname=${field}&__webviewid=${id}&__displayuitype=urlpage`;
  }
  const category = page.idProductClass;
  return category ? withParameter(address, `idProductClass=${addressValue(category)}`) : address;
}

export interface ListRequest {
  url: string;
  envelope: string;
}

/** The request for one page of the list. */
export function listRequest(
  page: ListPage,
  conditions: Record<string, unknown>,
  number: number,
): ListRequest {
  const url = listUrl(page);
  const isListView = page.pageType === 'listview';
  const values = new Map(Object.entries(conditions));
  const add = (entries: Iterable<readonly [string, unknown]>) => {
    for (const [name, value] of entries) values.set(name, value);
  };
  const { pageName, more } = page.queryProfile;
  if (isListView) add(listViewValues(page, conditions, number, url));
  else if (pageName) add([[pageName, number]]);

  const { conditionVal } = page.sortData;
  const filter = typeof conditionVal === 'string' ? parseJson<object>(conditionVal) : conditionVal;
  if (filter && url.includes('.asp')) add(Object.entries(filter));
  add(more(page, number));

  const { model, action } = page.qvml.body;
  const envelope = isListView
    ? window.getParams(values as PostedValues)
    : window.getParams(values as PostedValues, model, action, 'refresh');
  return { url: requestUrl(page, url), envelope };
}

function listViewValues(
  page: ListPage,
  conditions: Record<string, unknown>,
  number: number,
  url: string,
): [string, unknown][] {
  const { report, sortkey, sortData, queryProfile } = page;
  const start = toRaw(report.listview);
  const current = toRaw(page.listview);
  // Further rows are asked for like those that are there.
  const mode = number > 1 ? page.shownMode : page.SearchMode;
  const pageInfo = current.page ? { ...current.page, pageindex: number } : start?.page;
  return [
    ['__msgid', 'ReportCallBack'],
    ['__Command', ''],
    ['__ViewState', start?.viewstate],
    ['__ListViewPageInfo', JSON.stringify(pageInfo)],
    [
      '__HeadersConfig',
      queryProfile.headers(current.headers?.length ? current.headers : (start?.headers ?? [])),
    ],
    [sortkey, sortData.sortVal || sortData.sorts[0]?.val[1]],
    ['__SearchDatas', searchText(page, conditions)],
    ['__UrlAttributes', JSON.stringify(queryProfile.attributes(page, url, mode))],
  ];
}

/** The filter in force, or else the keyword; and what the address of the page asks for. */
function searchText(page: ListPage, { searchKey }: Record<string, unknown>): string {
  const { sortData, qvml, queryProfile } = page;
  const keyword = queryProfile.keyword(searchKey, page);
  const asked = parseJson<Condition[]>(sortData.conditionVal) ?? [keyword, ...queryProfile.beside(page)];
  const named = queryProfile.conditionsIn(qvml.url || currentWindow()?.url || '', page);
  return JSON.stringify([...queryProfile.first(page), ...asked, ...named]);
}

/** The order and the keyword, or the code, that the next request goes by. */
export function queryConditions(page: ListPage): Record<string, unknown> {
  const { sortkey, sortData, isScanSearch, scanSearchText } = page;
  return {
    [sortkey]: sortData.sortVal,
    ...(isScanSearch ? { txmCode: scanSearchText } : { searchKey: page.getSearchKey() }),
  };
}

export function endScanSearch(page: ListPage): void {
  page.isScanSearch = false;
  page.scanSearchText = '';
}
