/** The list of products of which too little is in stock, or too much. */
import { markRaw } from 'vue';
import { namedLine } from '@/cards/card-steps';
import { ownPageStatus } from '@/cards/status-tags';
import { ListPage } from '@/list/list-page';
import { startTab } from '@/list/list-tabs';
import { formatted, reportRules } from '@/list/report-cards';
import { plainQuery } from '@/list/report-query';
import { type OrderFields, sortingFrom, type SortSettings } from '@/list/sort-options';
import WarningCard from './WarningCard.vue';

export class WarningList extends ListPage {
  queryProfile = { ...plainQuery, tabDocuments: ['.ashx'] };
  cardRules = {
    ...reportRules,
    listview: [[{}, formatted((places) => Number(places) > 0), namedLine]] as const,
  };
  cardView = markRaw(WarningCard);
  takesCodes = false;
  refreshesForAll = true;
  testStatus = ownPageStatus;
  /** 1 once the document of the first tab has been asked for. */
  isFirst = 0;

  pageReady(document: ListPage['qvml']): void {
    if (!this.isFirst) this.groupIndex = 0;
    super.pageReady(document);
    if (this.isFirst) return;
    this.isFirst = 1;
    // The page came with the columns of the report; the first tab may have others.
    if (this.groups[0]?.url?.includes('.ashx')) void startTab(this);
  }

  /** The order that the user has chosen stays. */
  dealSortData(data: SortSettings | OrderFields, kind: 'sorts' | 'orderfields') {
    const sorting = sortingFrom(this.sortData.sortVal, data, kind);
    this.sortData.sortVal = sorting.sortVal;
    return sorting.sorts;
  }

  /** There are no categories beside this list. */
  async getProductCategory(): Promise<void> {}

  /** The cards have nothing behind them. */
  liClick(): void {}
}
