/** What the lists of expenses and of money have in common: how they are searched, and asked for page by page. */
import type { CardRule } from '@/cards/card-rules';
import { line, status, title, withZero } from '@/cards/card-steps';
import { ListPage } from '@/list/list-page';
import { plainQuery, type QueryProfile } from '@/list/report-query';
import { searchEvent } from '@/list/search-bar';
import type { PageDocument } from '@/shell/page-document';

export const moneyQuery: QueryProfile = {
  ...plainQuery,
  keyword: () => ({ n: 'Title', v: '', t: 'none' }),
  tabDocuments: ['.ashx'],
  hidesField: true,
};

/** The cards of rows in a list view. */
export const moneyCards: CardRule[] = [
  [{}, withZero],
  [{ caption: ['主题', '申请人'] }, title],
  [{ caption: '状态' }, status],
  [{}, line],
];

export class MoneyList extends ListPage {
  queryProfile = moneyQuery;
  searchEventName = searchEvent;
  takesCodes = false;
  refusals = ['false', '_none'];
  plainWhileChoosing = true;

  get isSearch(): boolean {
    return true;
  }
  /** A single tab is none. */
  get tabs(): ListPage['tabs'] {
    return this.groups.length > 1 ? super.tabs : [];
  }

  pageReady(document: PageDocument): void {
    super.pageReady(document);
    const { tools = [] } = this.report;
    if (tools.length) this.topbar.tools = this.dealTools(tools);
  }

  startConditions(): Record<string, unknown> {
    return {};
  }

  /** The conditions of further rows, where the first ones had none. */
  protected usualConditions(): Record<string, unknown> {
    return { searchKey: '' };
  }

  /** Further rows are those behind the first ones, whatever has been chosen since. */
  getListData(conditions?: Record<string, unknown>, number = 1): Promise<void> {
    const asked = number > 1 ? { ...this.usualConditions(), ...this.shownBy } : conditions;
    return super.getListData(asked, number);
  }
}
