/** A ranking: its entries, of which the first three stand on a podium, and what is shown around them. */
import type { Paging } from '@/shell/page-document';

export interface RankingEntry {
  name: string;
  /** As it is shown. */
  value: string;
  /** A percentage, which is drawn as a bar. */
  persent?: string;
  /** The period whose records are behind the entry. */
  tdate1?: string;
  tdate2?: string;
  /** The colour of the value. */
  MobBgColor?: string;
}

/** One of several rankings that stand in one place. */
export interface GroupTab {
  type: number;
  caption: string;
  url?: string;
  value?: string;
}

export interface RankingSettings {
  rankName: string;
  /** The least height of the part with the podium. */
  heightH: string;
  /** Its picture, in place of the common one. */
  bg?: string;
  isZuArr: boolean;
  tabZuArr: GroupTab[];
  isTypeMon: boolean;
  tyoeMon: string;
  isTypeDate: boolean;
  typeDate: string;
  isHeader: boolean;
  header: string[];
  isProgbar: boolean;
  /** Nothing until the server has said how many entries there are. */
  page?: Paging;
}

export interface RankingMethods {
  /** What the page was asked to load has come, or has failed. */
  loadEnd(): void;
}

/** The part with the podium, with and without a row of group tabs. */
export const WITH_GROUPS = { isZuArr: true, heightH: '3.06rem' };
export const WITHOUT_GROUPS = { isZuArr: false, heightH: '2.61rem' };

const PODIUM = 3;

/** The entries on the podium, and those of the list below it. */
export const splitRanking = (entries: RankingEntry[]): [top: RankingEntry[], rest: RankingEntry[]] => [
  entries.slice(0, PODIUM),
  entries.slice(PODIUM),
];
