/** What pages of any statistic have: its title, the conditions that narrow it, and questions about it. */
import type { FilterMap } from '@/list/filter-records';
import type { SortRecord } from '@/list/sort-bar';
import { readService } from '@/own-pages/service';
import { withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import { clientRoot } from '@/shell/open-page';
import type { PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { cellText, type StatisticAnswer, type StatisticTable } from './answers';
import type { BarData } from './bar-charts';
import type { Condition } from './records-behind';

/** A view of the statistic. */
export interface StatisticTab {
  caption: string;
  /** A server page below the host URL. */
  url?: string;
  /** The kind of the view. */
  value?: string;
}

interface Question {
  datas?: Condition[];
  cmdkey?: string;
}

/** The tabs of a report. A kind is a text, also where the server writes it as a number. */
export const tabsOf = ({ body }: Pick<PageDocument, 'body'>): StatisticTab[] => {
  const tabs = body?.report?.group as StatisticTab[] | null | undefined;
  return (tabs ?? []).map((tab) => ({ ...tab, value: cellText(tab.value) }));
};

export const noBars = (): BarData => ({ xdata: [], ydata: [] });

export abstract class Statistic {
  tabs: StatisticTab[] = [];
  tabIndex = 0;
  /** Counts the choices of tabs. What was asked for under an earlier one isn't shown any more. */
  turn = 0;
  /** The page has its document. */
  hasBegun = false;
  /** The server page of the document. */
  url = '';
  /** What requests say beyond the address: the conditions, and the page of a list. */
  paramsPOP: Condition[] = [];
  topObj = { text: '', isshow: true, imgUrl: `${clientRoot()}assets/img/top-filt1.png` };
  sortData: SortRecord = { sorts: [], condition: [] };
  /** The rows of the last answer; nothing while one is on its way. */
  orgdata: StatisticTable['rows'] | null = null;

  /** Asks for what is shown first. */
  protected abstract begin(): void;

  /** Loads what is shown again, with new conditions. */
  protected abstract search(): void;

  onPageLoad(document = windowDocument()): void {
    this.url = document?.url ?? '';
    this.tabs = document ? tabsOf(document) : [];
    this.topObj.text = document?.body.report?.caption ?? '';
    this.hasBegun = true;
    this.begin();
  }

  /** The page's own words, as the user reads them. */
  word(text: string): string {
    return t(text);
  }

  protected ask(
    url: string,
    action: string,
    { datas = this.paramsPOP, cmdkey = 'refresh' }: Question = {},
  ): Promise<StatisticAnswer> {
    const body = { action, cmdkey: cmdkey || undefined, datas, model: 'report', session: stored('session') };
    return readService(url, body, { unguarded: true });
  }

  /** Has something done unless the user has gone to another tab meanwhile. */
  protected inTurn<Answer>(use: (answer: Answer) => void): (answer: Answer) => void {
    const { turn } = this;
    return (answer) => {
      if (turn === this.turn) use(answer);
    };
  }

  conditionChange(map: FilterMap): void {
    this.paramsPOP = Object.keys(map).map((id) => ({ id, val: map[id] }));
    this.search();
  }

  /** Asks by what a view can be narrowed. */
  async getContions(url: string): Promise<void> {
    this.sortData.condition = [];
    const address = withParameter(url, '__msgId=adsearch');
    const question = readService<PageDocument>(address, window.getParams({}), { unguarded: true });
    // Without an answer the statistic is shown as it is.
    await question.then(this.inTurn((answer) => this.takeConditions(answer))).catch(console.warn);
  }

  protected takeConditions({ body }: PageDocument): void {
    const [group] = body?.bill?.groups ?? [];
    if (group) this.sortData.condition = group.fields;
    else this.topObj.isshow = false;
  }
}
