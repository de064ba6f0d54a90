/** The lists of what employees have applied for or appealed against, and of what waits for approval or an answer. */
import { markRaw } from 'vue';
import type { CardItem, ListCard } from '@/cards/card';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import { hidden, line, status, textIn, title, withZero } from '@/cards/card-steps';
import { pictureAddress } from '@/cards/pictures';
import { fillAddress, textOf } from '@/cards/row-cards';
import { financeStatus } from '@/cards/status-tags';
import { MoneyList, moneyQuery } from '@/finance/money-list';
import { beginQuery, load, loadAnew } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { quietPost } from '@/list/quiet-post';
import type { Report, ReportTab } from '@/list/report';
import { reportRules } from '@/list/report-cards';
import { type SearchAnswer, searchEvent } from '@/list/search-bar';
import { openServerPage } from '@/shell/server-pages';
import { applicationRoot } from '@/shell/addresses';
import { t } from '@/shell/language';
import { openPage } from '@/shell/open-page';
import type { ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { besidePage, pageRequest } from './requests';
import PersonCard from './PersonCard.vue';

interface LinkedItem extends CardItem {
  /** The page behind the item, beside that of the list. */
  linkurl?: string;
}

/** The cell of a column that never is the first one. */
function cellBehind({ card }: Placing, column: string): unknown {
  const { cols, row } = card.sourceData;
  const place = cols.map(({ dbname }) => dbname).lastIndexOf(column);
  return place > 0 ? row[place] : undefined;
}

/** Only rows that are known by a number lead anywhere. */
const linked: Step = (placing) => {
  const { column, item, cell } = placing;
  const link = column?.mobileui?.linkurl;
  if (link && cellBehind(placing, 'ID') !== undefined) (item as LinkedItem).linkurl = fillAddress(link, cell);
};

/** Puts the cell of another shown column behind the text; columns count from 0. */
const joinedWith =
  (place: number, join: (text: unknown, other: string) => string): Step =>
  ({ page, card, item }) => {
    const [column = -1] = (page as AttendanceList).listview.showmaps?.slice(place) ?? [];
    item.text = join(item.text, textOf(card.sourceData.row[column]));
  };

const said =
  (word: string): Step =>
  ({ item }) =>
    void (item.text = `${String(item.text)}${t(word)}`);

/** Not everyone has a picture. */
const portrait: Step = ({ card, item }) => {
  const path = textIn(item);
  return card.avatar.push({ ...item, text: path && pictureAddress(path) }) > 0;
};

const firstTitle: Step = ({ card, item }) => card.headers.unshift(item) > 0;
const firstLine: Step = ({ card, item }) => card.fields.unshift(item) > 0;

/** A button for those who have the right that another column holds. */
const buttonFor =
  (right: string): Step =>
  (placing) => {
    const { card, item } = placing;
    if (textOf(cellBehind(placing, right)) === '1') card.buttons.push({ ...item, text: item.caption });
    return true;
  };

const rules: CardRule[] = [
  [{}, withZero, linked],
  [{ caption: '头像' }, portrait],
  [{ when: ({ name }) => name.includes('Photos') }, portrait],
  [{ caption: '申请类型' }, hidden],
  [{ caption: '申诉人' }, said('提交的申诉'), firstTitle],
  [{ caption: '申请人' }, joinedWith(3, (name, kind) => `${String(name)}${t('提交的')}${kind}`), firstTitle],
  [{ caption: '申诉时间' }, title],
  [{ caption: '星期' }, hidden],
  [{ caption: '日期' }, joinedWith(1, (date, weekday) => `${String(date)} ${weekday}`), line],
  [{ caption: '申诉内容' }, firstLine],
  [{ caption: '状态' }, status],
  [{ named: '审批' }, buttonFor('ApproveURL')],
  [{ named: '处理' }, buttonFor('DisponseProcess')],
  [{ named: '修改' }, buttonFor('DisponseUpdate')],
  [{}, line],
];

export class AttendanceList extends MoneyList {
  override queryProfile = {
    ...moneyQuery,
    keyword: (_: unknown, { searchData }: ListPage) => ({ n: 'Title', v: searchData.val, t: 'none' }),
    // Where the rows are no list view, the filter goes along as values of its own.
    more: ({ pageType, sortData }: ListPage) =>
      pageType === 'listview' ? [] : Object.entries(sortData.conditionVal),
  };
  override cardRules = { ...reportRules, listview: rules };
  override cardView = markRaw(PersonCard);
  noPicture = '../document/img/icon_default_avatar.png';
  override keepsKeyword = true;
  override refreshesForAll = true;

  override testStatus(status: string): string {
    return financeStatus(status);
  }

  override listen(): void {
    // A keyword is looked for among the rows that the filter has left.
    app.addMessageEvent<SearchAnswer>(searchEvent, ({ keywords = '' }) => void this.lookFor(keywords));
    super.listen();
  }

  // What is asked for

  override getSearchKey(): string {
    return this.searchData.val;
  }
  override setSearchKey(keyword: string): void {
    this.searchData.val = keyword;
  }
  override getQueryCondition(): Record<string, unknown> {
    return { searchKey: this.searchData.val };
  }
  /** The keyword stays in force, whatever else is chosen. */
  override startConditions(): Record<string, unknown> {
    return this.searchData.val ? this.getQueryCondition() : {};
  }
  protected override usualConditions(): Record<string, unknown> {
    return this.getQueryCondition();
  }

  private lookFor(keyword: string): Promise<void> {
    this.setSearchKey(keyword);
    return loadAnew(this);
  }
  /** A keyword was spoken into the search bar, or the bar was cleared: that ends the filter. */
  override search(keyword: string): Promise<void> {
    this.$refs.sortbar?.reset();
    this.sortData.conditionVal = '';
    this.clearSort();
    return this.lookFor(keyword);
  }
  override clearSort(): void {
    super.clearSort();
    for (const option of this.sortData.sorts) option.selVal = '';
  }
  override sortChange(order = ''): Promise<void> {
    this.sortData.sortVal = order;
    return loadAnew(this, { ...this.startConditions(), [this.sortkey]: order });
  }

  // Tabs

  override listTabChange(_tab: ReportTab | undefined, index: number): Promise<void> | void {
    if (index === this.groupIndex) return undefined;
    this.groupIndex = index;
    this.isTabOpen = false;
    return this.openTab();
  }

  /** The document of a tab says how its rows are asked for. All that the user has chosen stays. */
  override async openTab(): Promise<void> {
    const { groupIndex } = this;
    const isCurrent = () => groupIndex === this.groupIndex;
    beginQuery(this);
    const { url } = this.listRequest({}, 1);
    const answer = await quietPost(url, window.getParams()).catch(console.warn);
    const report = answer?.body?.report as Report | undefined;
    if (!isCurrent()) return;
    if (!report) {
      this.loadState = 'failed';
      return;
    }
    const { group, sstabs } = this.report;
    const first = this.qvml.body.report?.listview;
    this.report = { ...report, listview: { ...first, ...report.listview } as ListView, group, sstabs };
    this.listview = { headers: first?.headers, page: first?.page } as ListView;
    this.isTabOpen = true;
    await load(this, 1, this.startConditions());
  }

  // Taps

  /** A line may lead to a page of its own; the rest of the card leads where its first line does. */
  override liClick({ headers, fields }: ListCard, line: LinkedItem = {}): void {
    const items: LinkedItem[] = [line, ...fields, ...headers];
    this.itemClickFun(items.find(({ linkurl }) => linkurl)?.linkurl);
  }
  override toOtherPage({ linkurl }: LinkedItem): Promise<void> | void {
    return this.itemButtonClickFun(linkurl);
  }

  /** The page of a record fetches its document itself. */
  itemClickFun(link?: string): void {
    if (!link) return;
    const url = besidePage(currentWindow()?.url ?? '', link);
    const extras = {
      lmsrlTop: false,
      lMenuData: null,
      qvml: null,
      url,
      qvmodel: '',
      isback: 1,
      qvaction: '',
    };
    openPage('document/attendance_list_details', { id: 'h_', extras });
  }

  itemButtonClickFun(link?: string): Promise<void> | void {
    if (!link) return undefined;
    return openServerPage(applicationRoot() + link.replace(/^\/+/, ''), pageRequest());
  }
}
