/** The journeys of employees, and the track of each. */
import { markRaw } from 'vue';
import { cardCell, type ListCard, type NamedCard } from '@/cards/card';
import type { Step } from '@/cards/card-rules';
import { namedLine, picture, textIn } from '@/cards/card-steps';
import { ownPageStatus } from '@/cards/status-tags';
import { showPictures } from '@/frame/previews';
import { startTab } from '@/list/list-tabs';
import { formatted, plainTables } from '@/list/report-cards';
import { plainQuery, reportQuery } from '@/list/report-query';
import { type OrderFields, sortingFrom, type SortSettings } from '@/list/sort-options';
import { Loading } from '@/own-pages/loading';
import { t } from '@/shell/language';
import JourneyCard from './JourneyCard.vue';
import { TabbedList } from './tabbed-list';
import { fetchTrack, type TrackPoint } from './track';

const entries = [
  'ord',
  'Name',
  'PrevData',
  'StartAddr',
  'StartDate',
  'During',
  'EndAddr',
  'EndDate',
] as const;

export interface Journey extends ListCard {
  /** What the card shows, by the names of the columns, and the colours of its state. */
  dic: Record<(typeof entries)[number], NamedCard['dic'][string]> & { txtColor?: string; BgColor?: string };
}

const begin: Step = ({ card }) => {
  const dic = {} as Journey['dic'];
  for (const name of entries) dic[name] = {};
  (card as Journey).dic = dic;
};

const colours = { done: ['#2BA471', '#EAF5F0'], open: ['#FF792E', '#FFF2EA'] };
const state: Step = ({ card, item }) => {
  const isDone = window.loadChineseWord(textIn(item).trim()) === '已完成';
  const [txtColor, BgColor] = colours[isDone ? 'done' : 'open'];
  Object.assign((card as Journey).dic, { txtColor, BgColor });
};

export class JourneyList extends TabbedList {
  override queryProfile = { ...plainQuery, attributes: reportQuery.attributes, tabDocuments: ['.ashx'] };
  override cardRules = {
    listview: [
      [{ at: 0 }, begin],
      [{}, formatted((places) => Number(places) > 0)],
      [{ column: 'PrevData' }, state],
      [{}, namedLine],
    ] as const,
    source: [[{ caption: '头像' }, picture] as const, ...plainTables],
  };
  override cardView = markRaw(JourneyCard);
  override refreshesForAll = true;
  override testStatus = ownPageStatus;
  /** 1 once the first tab has been read again. */
  isFirst = 0;

  showTrackInfo = false;
  trackInfoList: TrackPoint[] = [];
  track = new Loading();
  /** The journey whose track is shown. */
  private line: unknown;

  /** The order that the user has chosen stays. */
  override dealSortData(data: SortSettings | OrderFields, kind: 'sorts' | 'orderfields') {
    const { sorts, sortVal } = sortingFrom(this.sortData.sortVal, data, kind);
    this.sortData.sortVal = sortVal;
    return sorts;
  }

  /** Shows the first tab as the server has it by now. */
  reloadSort(): Promise<void> {
    this.isFirst = 1;
    this.groupIndex = 0;
    return startTab(this);
  }

  override liClick(card: ListCard): unknown {
    if (this.refusals.includes(String(card.sourceData.hasPower))) return ui.toast(t('无详情查看权限'));
    const line = (this.line = cardCell(card, 'ord'));
    this.showTrackInfo = true;
    return this.track.run(async () => {
      const points = await fetchTrack(this, line);
      if (this.line === line) this.trackInfoList = points;
    });
  }

  closeCondition(): void {
    this.showTrackInfo = false;
    this.trackInfoList = [];
    this.line = undefined;
  }

  imgclick(address: string, place: number, all: string[]): void {
    showPictures(address, place, all);
  }

  /** What was said of a place, behind its name. */
  getExplain(text?: string | null): string {
    return text ? ` (${text})` : '';
  }

  /** Pictures with words on them are there in two languages. */
  getLangImg(path: string): string {
    return this.languageType === 'en' ? path.replace('.png', '-en.png') : path;
  }
}
