/** A statistic that is a single ranking. */
import { windowDocument } from '@/shell/surface';
import { periodEntry, readEntries } from './answers';
import { WITHOUT_GROUPS } from './ranking';
import { StatisticsPage } from './statistics-page';

export class ListStatistics extends StatisticsPage {
  get view() {
    return this.isDb === undefined ? undefined : 'ranking';
  }

  get showsTabs(): boolean {
    return false;
  }

  protected firstSettings() {
    // Spread last, so that these settings win over those of the base class.
    return { ...super.firstSettings(), ...WITHOUT_GROUPS };
  }

  protected loadFirst(): void {
    const { tools } = windowDocument()?.body.report ?? {};
    // A missing document, report or list of tools counts like an empty list.
    if (!(tools as unknown[] | undefined)?.length) this.topObj.isshow = false;
    void this.getContions(this.url);
    void this.loadRanking(1);
  }

  tabClickData(): Promise<void> {
    // The tab makes no difference here: there is one ranking, and it starts again at its first
    // page.
    return this.loadRanking(1);
  }

  protected loadRanking(page: number): Promise<void> {
    // The page is set before its entries are asked for.
    this.setPage(page);
    return this.loadEntries(page, this.url, 'chart.hopper', (table) => {
      this.takeListUrl(table);
      return readEntries(table, 'num1', (row, figure) => periodEntry(row, figure, this.unit));
    });
  }
}
