/** The statistics of products: a chart of periods under the first tab, rankings under the others. */
import { readAmount, type StatisticTable, cellText, readEntries } from './answers';
import { bigNumberTransform } from './number-text';
import { WITHOUT_GROUPS } from './ranking';
import { serverPage } from './records-behind';
import type { StatisticTab } from './statistic';
import { StatisticsPage } from './statistics-page';

export class ProductStatistics extends StatisticsPage {
  get view() {
    return this.isDb === undefined ? undefined : this.isDb === 0 ? 'chart' : 'ranking';
  }

  /** Rankings under the later tabs come whole. */
  get isWhole(): boolean {
    return Number(this.isDb) > 1;
  }

  /** The page is in Chinese for everyone. */
  word(text: string): string {
    return text;
  }

  protected firstSettings() {
    return { ...super.firstSettings(), ...WITHOUT_GROUPS, isHeader: true };
  }

  protected get chartUrl(): string {
    return this.url;
  }

  async tabClickData(tab: StatisticTab, page = 1): Promise<void> {
    this.orgdata = null;
    if (tab.value === '1') {
      this.types = 1;
      return this.openChart(tab, 1);
    }
    const isProfit = tab.value === '6';
    if (isProfit) this.setKind('6');
    this.setPage(page);
    return this.loadEntries(page, serverPage(tab.url), isProfit ? 'chart.bar' : 'chart.list3', (table) => {
      if (!isProfit) this.setKind('7', table);
      return this.entries(table, !isProfit && this.isWhole);
    });
  }

  private entries(table: StatisticTable, withShare: boolean) {
    return readEntries(table, 'money1', ([, name, share], figure) => ({
      name: cellText(name),
      value: bigNumberTransform(readAmount(figure)),
      ...(withShare && { persent: cellText(share) }),
    }));
  }

  protected loadRanking(page: number): Promise<void> {
    return this.tabClickData(this.parmobj, page);
  }

  /** There are no group tabs. */
  async typezu(): Promise<void> {}
}
