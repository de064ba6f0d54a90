/** The statistics of expenses: a ranking for each kind of expense under the sixth tab, charts under all others. */
import { plainEntry, readEntries } from './answers';
import { serverPage } from './records-behind';
import type { StatisticTab } from './statistic';
import { StatisticsPage } from './statistics-page';

const RANKING = 5;

export class ExpenseStatistics extends StatisticsPage {
  get view() {
    return this.isDb === undefined ? undefined : this.isDb === RANKING ? 'ranking' : 'chart';
  }

  /** The page is in Chinese for everyone. */
  word(text: string): string {
    return text;
  }

  protected firstSettings() {
    return { ...super.firstSettings(), isTypeMon: true, tyoeMon: '费用类型：使用' };
  }

  tabClickData(tab: StatisticTab): Promise<void> {
    this.urlDD = serverPage(tab.url);
    if (this.view === 'chart') return this.openChart(tab, this.types);
    return this.askGroups(this.urlDD, 'chart.bar', [{ id: 'pageIndex', val: this.pageIndex }]);
  }

  /** A page of the chosen kind of expense. */
  protected loadRanking(page: number): Promise<void> {
    this.setPage(page);
    return this.loadEntries(page, serverPage(this.parmobj.url), 'chart.list', (table) => {
      this.objQIta.tyoeMon = table.name;
      return readEntries(table, 'money1', (row, figure) => plainEntry(row, figure, this.unit));
    });
  }
}
