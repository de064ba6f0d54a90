/** A statistic with a bar for each category. */
import { Loading } from '@/own-pages/loading';
import { latest } from '@/shell/latest';
import { readCategories, readTable, type StatisticTable } from './answers';
import { totalText } from './number-text';
import { serverPage } from './records-behind';
import { noBars, Statistic, type StatisticTab } from './statistic';

/**
 * Opening, changing tabs and searching all end in dataFeath, which empties the chart, asks the
 * server and hands the table to showChart.
 */
export class BarStatistics extends Statistic {
  /** The tab that is shown. */
  objPOP: StatisticTab = { caption: '' };
  chartObj = noBars();
  totalNum = '';
  unit = '';
  loading = new Loading();
  private readonly askChart = latest();

  protected begin(): void {
    const [first] = this.tabs;
    if (first) void this.dataFeath((this.objPOP = first));
    else this.orgdata = [];
    // Asked for even when there are no tabs, with the statistic's own address instead of a tab's.
    void this.getContions(this.url);
  }

  dataFeath({ url }: StatisticTab): Promise<void> {
    this.unit = '';
    // Null lasts until an answer is shown; a statistic without tabs gets an empty list instead.
    this.orgdata = null;
    this.chartObj = noBars();
    return this.loading.run(() =>
      this.askChart(this.ask(serverPage(url), 'chart.hopper').then(readTable), (table) =>
        this.showChart(table),
      ),
    );
  }

  private showChart(table: StatisticTable): void {
    const bars = readCategories(table);
    this.orgdata = table.rows;
    this.unit = table.unit ?? '';
    this.totalNum = totalText(bars.ydata);
    // The conditions go along with the bars, so that openBar can narrow the records behind one in
    // the same way.
    this.chartObj = { ...bars, paramsPOP: this.paramsPOP };
  }

  /** Shows another tab, by its place from 1 on. */
  typeClick(place: number): void {
    this.turn += 1;
    this.tabIndex = place - 1;
    this.objPOP = this.tabs[this.tabIndex]!;
    // Conditions belong to the tab that is left, so they are emptied before the new one is asked
    // for.
    this.paramsPOP = [];
    void this.dataFeath(this.objPOP);
    void this.getContions(serverPage(this.objPOP.url));
  }

  /**
   * Keeps the tab and its conditions, unlike typeClick.
   */
  protected search(): void {
    void this.dataFeath(this.objPOP);
  }
}
