/** The page that lists what employees have applied for, borrowed, returned and claimed, or on which one is chosen. */
import type { CardRule, Step } from '@/cards/card-rules';
import { button, filledLine, photo, picture, status, title } from '@/cards/card-steps';
import { expenseStatus } from '@/cards/status-tags';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { moneyCards, MoneyList, moneyQuery } from './money-list';

/** What the server calls these columns isn't what users do. */
const captions: Record<string, string | undefined> = {
  '{@bxdate}': '报销日期',
  '{@date1}': '计划日期',
  '{@bzcode} {@money1}': '计划金额',
  '{@sort1}': '报销分类',
  '{@spmoney}': '审批金额',
  '{@money2}': '审批金额',
  '{@spname}': '审批人员',
};

const recaptioned: Step = (placing) => {
  const { item, field } = placing;
  filledLine(placing);
  const caption = captions[field?.text ?? ''];
  if (caption) item.caption = t(caption);
  return true;
};

const tableRules: CardRule[] = [
  [{ caption: '头像' }, picture],
  [{ when: ({ item }) => item.url && item.text && !item.caption }, button],
  [{ when: ({ item, card }) => !item.caption && item.text && card.headers.length < 2 }, title],
  [{ caption: '状态' }, status],
  [{}, recaptioned],
];

export class ExpenseList extends MoneyList {
  queryProfile = {
    ...moneyQuery,
    // The number of the page goes last.
    pageName: undefined,
    more: (_: unknown, number: number): [string, unknown][] => [['pageindex', number]],
  };
  cardRules = { listview: [[{ caption: '头像' }, photo], ...moneyCards] as const, source: tableRules };
  keepsFilter = true;
  repeatsQuery = true;
  testStatus = expenseStatus;
  /** The order that the document came with. */
  private startOrder = '';

  pageReady(document: PageDocument): void {
    this.setSearchKey('');
    super.pageReady(document);
    this.startOrder = this.sortData.sortVal;
  }

  /** The order that the user has chosen stays. In a list view, it goes with every request. */
  startConditions(): Record<string, unknown> {
    const { isSorted, pageType, sortkey, sortData } = this;
    return isSorted && pageType === 'source' ? { [sortkey]: sortData.sortVal } : super.startConditions();
  }

  protected usualConditions(): Record<string, unknown> {
    return { [this.sortkey]: this.startOrder, ...super.usualConditions() };
  }

  /** The filter stays in force on all tabs. */
  listTabChange(tab: Parameters<MoneyList['listTabChange']>[0], index: number): Promise<void> | void {
    this.sortData[`conditionVal${index}`] = this.sortData.conditionVal;
    return super.listTabChange(tab, index);
  }
}
