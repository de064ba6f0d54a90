/** A statistic whose report says for each tab which kind of view it has. */
import { checkSession } from '@/own-pages/session';
import type { PageDocument } from '@/shell/page-document';
import { readAmount, cellText, periodEntry, readEntries, type StatisticTable } from './answers';
import { DAY } from './bar-charts';
import { bigNumberTransform } from './number-text';
import type { RankingEntry } from './ranking';
import { serverPage } from './records-behind';
import { noBars, type StatisticTab } from './statistic';
import { type ChosenTab, type RankingKind, StatisticsPage } from './statistics-page';

/**
 * Kinds are compared as texts, which holds because tabsOf has turned every tab's value into one,
 * also where the server sent a number.
 */
const CHART = '1';
/** Several rankings, which the server lists. */
const GROUPS = '3';
const PROFIT = '6';
const TURNOVER = '7';
const WARNINGS = '8';
const rankings = [GROUPS, PROFIT, TURNOVER, WARNINGS];

const TOO_MUCH = '上限预警排行';
const TOO_LITTLE = '下限预警排行';

export class ReportStatistics extends StatisticsPage {
  /**
   * Follows the kind of the chosen tab. A kind outside the five, such as '0', has no view here and
   * gives undefined.
   */
  get view() {
    if (this.isDb === CHART) return 'chart';
    return rankings.includes(String(this.isDb)) ? 'ranking' : undefined;
  }

  get showsTabs(): boolean {
    return this.tabs.length > 1;
  }

  protected viewKey({ value }: ChosenTab): string {
    return String(value);
  }

  /**
   * Without tabs there is nothing to load, and only the conditions are asked for. Otherwise an
   * address with type=70 or type=71 picks the tab with the matching warning caption: type=71 gives
   * 1, hence TOO_LITTLE. The caption is sought as the user reads it, so it goes through word
   * first. The view is looked at only after super.loadFirst.
   */
  protected loadFirst(): void {
    if (!this.tabs.length) return void this.getContions(this.url);
    super.loadFirst();
    const caption = ['type=70', 'type=71'].findIndex((type) => this.url.includes(type));
    const wanted = this.word([TOO_MUCH, TOO_LITTLE][caption] ?? '');
    // Where several tabs have the wanted caption, the last one is opened; -1 means that none has
    // it.
    const index = this.tabs.map((tab) => tab.caption).lastIndexOf(wanted);
    if (index >= 0) this.tablineCur({ ...this.tabs[index]!, index });
    else if (this.view === 'ranking') void this.tabClickData(this.parmobj);
  }

  // The chart

  protected get loadsChart(): boolean {
    return true;
  }

  /**
   * Rows and bars are emptied before anything is asked, so that those of the earlier period don't
   * stay while the answer is on its way.
   */
  async dataFeath(period: number): Promise<void> {
    this.orgdata = null;
    this.chartObj = noBars();
    if (this.view === 'chart') return super.dataFeath(period);
    // The server hears of the period also where a ranking is shown; it need not have a chart then.
    await this.askPeriod(period).catch(console.warn);
    return undefined;
  }

  protected showChart(table: StatisticTable, period: number): void {
    super.showChart(table, period);
    this.chartObj.paramsPOP = this.paramsPOP;
  }

  // The ranking

  async tabClickData(tab: StatisticTab): Promise<void> {
    const url = serverPage(tab.url);
    if (tab.value === CHART) {
      this.urlDD = url;
      this.types = DAY;
      return this.openChart(tab, DAY);
    }
    // The settings start afresh before the groups are asked for, so nothing set for an earlier
    // ranking is left in them.
    if (tab.value === GROUPS) {
      this.objQIta = this.firstSettings();
      return this.askGroups(url, 'chart.list', []);
    }
    if (tab.value === PROFIT) return this.dataFet(tab);
    if (tab.value === TURNOVER || tab.value === WARNINGS) return this.rankData(tab, tab.value);
    return undefined;
  }

  protected loadRanking(page: number): Promise<void> {
    return this.isDb === TURNOVER
      ? this.rankData(this.parmobj, TURNOVER, page)
      : this.dataFet(this.parmobj, page);
  }

  /** Loads a ranking that may be long. */
  dataFet(tab: StatisticTab, page = 1): Promise<void> {
    this.setPage(page);
    if (tab.value === PROFIT) this.setKind(PROFIT);
    // Swaps the third heading in place. With three headings, doing so again for a later page
    // changes nothing.
    if (tab.caption === this.word(TOO_MUCH)) this.objQIta.header.splice(2, 1, this.word('紧急度'));
    return this.loadEntries(page, serverPage(tab.url), 'chart.list', (table) => {
      this.takeListUrl(table);
      return this.entries(table, tab.value);
    });
  }

  /** Loads a ranking that has a kind of its own. */
  private rankData({ url }: StatisticTab, kind: RankingKind, page = 1): Promise<void> {
    // A first page goes out without pageIndex, but keeps the other conditions.
    if (page > 1) this.setPage(page);
    else this.paramsPOP = this.paramsPOP.filter(({ id }) => id !== 'pageIndex');
    // The kind is set only once the answer is there, because setKind is given its table.
    return this.loadEntries(page, serverPage(url), 'chart.list3', (table) => {
      this.setKind(kind, table);
      return this.entries(table, kind);
    });
  }

  /**
   * Cells are taken by their place in the row: the second is the name, the third the share, the
   * fifth the colour. Warnings show the figure as it came, the kinds of turnover and profit a
   * shortened one, and other kinds leave it to periodEntry.
   */
  private entries(table: StatisticTable, kind = ''): RankingEntry[] {
    return readEntries(table, 'money1', (row, figure) => {
      const [, name, share, , colour] = row.map(cellText);
      if (kind === WARNINGS) return { name: name!, value: String(figure), MobBgColor: colour || '#282837' };
      const value = bigNumberTransform(readAmount(figure));
      if (kind === TURNOVER) return { name: name!, value, persent: share };
      return kind === PROFIT ? { name: name!, value } : periodEntry(row, figure, this.unit);
    });
  }

  // Conditions

  protected search(): void {
    // This makes a new array, so the chart, which holds the former one, has to be handed it again.
    this.paramsPOP = [...this.paramsPOP, { id: 'searchMode', val: 1 }];
    this.chartObj.paramsPOP = this.paramsPOP;
    if (this.isDb !== TURNOVER) return super.search();
    void this.tabClickData(this.parmobj);
    void this.getContions(serverPage(this.parmobj.url));
    return undefined;
  }

  /**
   * What checkSession returns, not the raw answer, is read for conditions.
   */
  protected takeConditions(answer: PageDocument): void {
    super.takeConditions(checkSession(this, answer));
  }
}
