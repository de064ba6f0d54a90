/** The documents of the company, and those that wait for the user's approval. */
import { blankCard, type CardItem, type ListCard } from '@/cards/card';
import type { MakeCards } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { heldClass, type StatusWords, statusTags } from '@/cards/status-tags';
import { plainEnvelope } from '@/frame/plain-envelope';
import { filterText, type FilterMap } from '@/list/filter-records';
import { ListPage } from '@/list/list-page';
import type { Report } from '@/list/report';
import type { Condition, ListRequest } from '@/list/report-query';
import { searchEvent } from '@/list/search-bar';
import type { OrderFields, SortOption } from '@/list/sort-options';
import { openServerPage } from '@/shell/server-pages';
import { addressValue, changePath, storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { ColumnHeader, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { documentEnvelope } from './document-envelope';

const withoutSteps = (path: string) => path.replace(/\.\.\//g, '');

const states: StatusWords['exact'] = [
  ['ing', ['未审批', '审批中']],
  ['success', ['审批通过', '已归档']],
  ['failed', ['审批未通过']],
];

interface DocumentReport extends Report {
  /** The order until the user chooses one. */
  defultsortkey?: string;
}

export class DocumentList extends ListPage {
  override searchEventName = searchEvent;
  override takesCodes = false;
  override testStatus = (status: string) => heldClass(status, [], states);
  declare report: DocumentReport;
  /** What the user has set in the filter, as it is posted. */
  searchDatas: Condition[] = [];

  override get isSort(): boolean {
    return Boolean(this.report.orderfields);
  }

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    const { title = '', commandbuttons } = this.report;
    const add = { caption: t('添加'), ico: 'add', action: '_page' };
    this.topbar = { topbarTitle: title, tools: commandbuttons?.length ? [add] : [], privateBtnEvent: true };
  }

  /** The first order is marked at the start, when the server's own counts. */
  override dealSortData(fields: OrderFields): SortOption[] {
    this.sortData.sortVal = '';
    return Object.keys(fields)
      .filter((key) => !key.includes('defaultsortkey'))
      .map((key, place) => ({ name: fields[key]!, val: [`+${key}`, `-${key}`], selVal: place ? '' : 1 }));
  }

  /** The state of the list is always that with which the page came. */
  override listRequest(_conditions: Record<string, unknown>, pageindex: number): ListRequest {
    const { listview, defultsortkey } = this.report;
    const { selpos, recordcount, pagesize, pagecount } = listview?.page ?? {};
    const values = {
      __msgid: 'ReportCallBack',
      __Command: '',
      __ViewState: listview?.viewstate,
      __ListViewPageInfo: JSON.stringify({ selpos, recordcount, pagesize, pageindex, pagecount }),
      __SortKey: this.sortData.sortVal || defultsortkey,
      __SearchDatas: JSON.stringify(this.asked),
      __UrlAttributes: JSON.stringify([{ n: 'SearchMode', v: '0', t: '' }]),
      __HeadersConfig: JSON.stringify(listview?.headers),
    };
    return { url: currentWindow()?.url ?? this.qvml.url ?? '', envelope: plainEnvelope(values, 'home') };
  }

  private get asked(): Condition[] {
    if (this.sortData.conditionVal) return this.searchDatas;
    const keyword = this.getSearchKey();
    return keyword ? [{ n: 'searchkey', v: keyword, t: 'none' }] : [];
  }

  override search(keyword: string) {
    this.sortData.conditionVal = '';
    return super.search(keyword);
  }

  /** The bar goes on showing the keyword, which no longer counts. */
  override conditionChange(map: FilterMap) {
    const { searchData, sortData } = this;
    const { val } = searchData;
    this.searchDatas = sortData.condition.map((record) => ({
      n: record.dbname ?? '',
      // What the user has emptied is empty, whatever it began with.
      v: filterText({ ...record, defvalue: '' }, map),
      t: record.drformat ?? '',
    }));
    const filtered = super.conditionChange(map);
    searchData.val = val;
    return filtered;
  }

  // Further pages

  override liClick({ sourceData }: ListCard) {
    return this.itemClickFun(sourceData.url);
  }
  override toOtherPage({ url }: CardItem) {
    return this.itemClickFun(url);
  }
  async itemClickFun(link = '') {
    if (link.includes('http')) await openServerPage(link, documentEnvelope());
  }

  addDoucmentData([button]: ToolButton[] = this.report.commandbuttons ?? []) {
    const root = changePath(info.hosturl, (path) => path.replace('/sysa', '/'));
    return openServerPage(root + withoutSteps(button?.url ?? ''), plainEnvelope({}, 'report', 'init'));
  }
}

// The cards. Servers send the columns of these lists in one order, and under no names to rely on.

const lines: [caption: string, column: number][] = [
  ['文档分类', 3],
  ['文档编号', 1],
  ['有效期限', 5],
  ['机密级别', 4],
];
/** The columns whose links a tap on the card may follow; the last one that has a link counts. */
const linked = [0, 2, 6, 3, 1, 4, 5];

/** The server's root; before some links, servers are used to a doubled slash. */
const root = (slash = '') => changePath(storedHostUrl(), (path) => path.replace('sysa', slash));

/** The column of the button has no name. */
const actionColumn = (headers: ColumnHeader[]) =>
  [12, 7].find((place) => headers[place] && !headers[place].dbname) ?? -1;

export const documentCards: MakeCards = (answer, page) => {
  const { headers = [], rows } = answer as ListView;
  // The pickers of the filter post this.
  Object.assign(answer, { extinfos: page.qvml?.body.report?.listview?.extinfos });
  const action = actionColumn(headers);
  const id = headers.findIndex(({ dbname }) => dbname === 'id');
  const link = (place: number, row: readonly unknown[]) =>
    headers[place]?.mobileui?.linkurl?.replace('{@id}', () => addressValue(textOf(row[id])));
  const isApproval = headers[action]?.title === t('审批');

  page.list = (rows ?? []).map((row) => {
    const text = (place: number) => textOf(row[place]).replace('<a>', '').replace('</a>', '');
    const own = [...linked, ...(isApproval ? [] : [action])].flatMap((place) => link(place, row) ?? []).pop();
    const approval = isApproval ? link(action, row) : undefined;
    return {
      ...blankCard({
        cols: headers,
        row,
        url: own && `${root()}sysn/json/officeManage/document/${own}`,
      }),
      headers: [{ text: text(0) }, { text: text(2) }],
      fields: lines.map(([caption, place]) => ({ caption: t(caption), text: text(place) })),
      status: statusTags(text(6), (status) => page.testStatus(status)),
      buttons: [{ text: text(action), url: approval && root('/') + withoutSteps(approval) }],
    };
  });
};
