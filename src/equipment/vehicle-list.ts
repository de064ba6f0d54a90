/** The vehicles of the company: which are free on a day, and all that is known of each. Forms have one chosen here. */
import { markRaw } from 'vue';
import type { CardItem, ListCard } from '@/cards/card';
import type { CardRule } from '@/cards/card-rules';
import { status } from '@/cards/card-steps';
import { vehicleStatus } from '@/cards/status-tags';
import { runScript } from '@/frame/reply-steps';
import { loadAnew } from '@/list/list-data';
import type { ListPage } from '@/list/list-page';
import { listViewRules, plainTables } from '@/list/report-cards';
import { type Condition, plainQuery, type QueryProfile } from '@/list/report-query';
import { longDay } from '@/shell/date-text';
import { captionHolds } from './captions';
import { TabbedList } from './tabbed-list';
import VehicleCard from './VehicleCard.vue';

const SCRIPT = 'Script:';

/** Only the first tab is about a day. */
function dayOf(page: ListPage): Condition[] {
  const { groupIndex, carTimeData } = page as VehicleList;
  const { value } = carTimeData;
  return groupIndex === 0 ? [{ n: 'UseTime', v: value, t: '', data: { text: value, title: null } }] : [];
}

const vehicleQuery: QueryProfile = {
  ...plainQuery,
  first: dayOf,
  keyword: (text, page) => plainQuery.keyword(text ?? '', page),
  tabDocuments: ['.ashx'],
};

/** In English captions, a status may be written in small letters. What is left for the last rule may be one. */
const withStates = (rules: readonly CardRule[]): CardRule[] => [
  ...rules.slice(0, -1),
  [{ when: captionHolds('状态') }, status],
  ...rules.slice(-1),
];

export class VehicleList extends TabbedList {
  override queryProfile = vehicleQuery;
  override cardRules = {
    listview: withStates(listViewRules((places) => Number(places) > 0)),
    source: withStates(plainTables),
  };
  override cardView = markRaw(VehicleCard);
  override testStatus = vehicleStatus;
  plainWhileChoosing = true;
  /** The day that the week strip shows as chosen. */
  carTimeData = { value: longDay(new Date()) };

  /** Another day was chosen. It begins without a keyword. */
  dayChange(): Promise<void> {
    this.setSearchKey('');
    this.searchData.val = '';
    return loadAnew(this, {});
  }

  /** Where a vehicle is chosen, only the buttons do so. */
  override liClick(card: ListCard): unknown {
    return this.model ? undefined : super.liClick(card);
  }

  override toOtherPage(button: CardItem): unknown {
    const { url = '' } = button;
    const start = url.indexOf(SCRIPT);
    return start < 0 ? super.toOtherPage(button) : runScript(url.slice(start + SCRIPT.length));
  }
}
