/** Statistics that show the widgets with data of their own, without a server. */
import { installShell } from '@/shell/shell';
import { mountPage } from '@/shell/page';
import type { PageDocument } from '@/shell/page-document';
import type { Component } from 'vue';
import { cellText, readAmount, readEntries, type StatisticAnswer } from './answers';
import { BarStatistics } from './bar-statistics';
import { statisticsComponents } from './components';
import { bigNumberTransform, format } from './number-text';
import { type RankingSettings, WITHOUT_GROUPS } from './ranking';
import { ReportStatistics } from './report-statistics';
import { RingStatistics } from './ring-statistics';
import {
  dayData,
  hordata,
  monthData,
  piedata,
  rankdata,
  type SampleSource,
  weekData,
  yearData,
} from './samples-data';
import { type ChosenTab, StatisticsPage } from './statistics-page';

/** Opens a model page, which is in Chinese for everyone and needs no host. */
export function openSample<State extends object>(state: State, view: Component, title: string): State {
  installShell();
  window.loadInternationalWord = (word) => word;
  Object.assign(window, { bigNumberTransform, format });
  document.title = title;
  return mountPage(state, view, statisticsComponents);
}

/** Opens the model of a statistic, with the document that a server would have sent. */
export const openModel = (
  state: { onPageLoad(document: PageDocument): void },
  view: Component,
  title: string,
  document: PageDocument,
) => openSample(state, view, title).onPageLoad(document);

/** A sample as an answer. It comes whole, and its figures lead nowhere: no server has the records behind them. */
const answerWith = ({ table }: SampleSource): Promise<StatisticAnswer> => {
  const layout = { ...table.layout, url: '' };
  return Promise.resolve({ body: { source: { table: { ...table, page: undefined, layout } } } });
};

export class BarSample extends BarStatistics {
  protected begin(): void {
    this.tabs = [{ caption: '项目数量' }, { caption: '预计金额' }];
    super.begin();
  }

  protected ask(): Promise<StatisticAnswer> {
    const { source } = hordata();
    // The first row is to stand at the top, where a statistic has the last one.
    source.table.rows!.reverse();
    return answerWith(source);
  }

  async getContions(): Promise<void> {}

  /** There is one set of data. */
  typeClick(place: number): void {
    this.tabIndex = place - 1;
  }
}

export class RingSample extends RingStatistics {
  protected ask(): Promise<StatisticAnswer> {
    return answerWith(piedata().source);
  }

  async getContions(): Promise<void> {}
}

const periods = [dayData, weekData, monthData, yearData];

export class PeriodSample extends ReportStatistics {
  protected ask(): Promise<StatisticAnswer> {
    return answerWith(periods[this.types - 1]!().body.source);
  }

  async getContions(): Promise<void> {}

  tablineCur({ index }: ChosenTab): void {
    this.tabIndex = index;
  }
}

const groupTabs = ['部门', '小组', '人员'].map((caption, place) => ({ caption, type: place + 1 }));

/** What surrounds the ranking of expenses, and that of products. */
export const expenseRanking: Partial<RankingSettings> = {
  isHeader: true,
  isTypeMon: true,
  tyoeMon: '费用类型：使用',
  tabZuArr: groupTabs,
};
export const productRanking: Partial<RankingSettings> = {
  ...WITHOUT_GROUPS,
  isHeader: true,
  header: ['排名', '名称', '周转天数'],
  isTypeDate: true,
  typeDate: '自2023-6-20 至 2023-6-2',
  isProgbar: true,
  rankName: '畅销产品排行榜',
};

export class RankingSample extends StatisticsPage {
  constructor(private readonly settings: Partial<RankingSettings>) {
    super();
  }

  get view() {
    return this.isDb === undefined ? undefined : 'ranking';
  }

  get isWhole(): boolean {
    return true;
  }

  protected firstSettings(): RankingSettings {
    return { ...super.firstSettings(), ...this.settings };
  }

  protected loadFirst(): void {
    void this.loadRanking();
  }

  protected ask(): Promise<StatisticAnswer> {
    return answerWith(rankdata());
  }

  protected loadRanking(): Promise<void> {
    return this.loadEntries(1, '', '', (table) =>
      readEntries(table, 'money1', ([name, , share], figure) => ({
        name: cellText(name),
        value: bigNumberTransform(readAmount(figure)),
        persent: cellText(share),
      })),
    );
  }

  tablineCur({ index }: ChosenTab): void {
    this.tabIndex = index;
  }

  async tabClickData(): Promise<void> {}

  async typezu(): Promise<void> {}
}
