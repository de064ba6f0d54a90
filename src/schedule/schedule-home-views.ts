/** The views of the schedule home, and the user's choice among them, which outlives the page. */
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { store, stored } from '@/shell/native';

/** The calendar, the quadrants and the reports. */
type ViewId = 'rc' | 'sxx' | 'lb';

/** What a view shows: plans of a time, or a report. */
export interface TimeEntry {
  parents: ViewId;
  id: string;
  name: string;
  /** A server page. */
  url: string;
}

export interface ViewEntry {
  id: ViewId;
  name: string;
  list: TimeEntry[];
}

const quadrants = 'sysn/json/officeManage/plan/ListOfPlan.ashx';
const report = (sort: number) => `mobilephone/officemanage/plan/list.asp?sort=${sort}&checktype=1`;

const views: [id: ViewId, name: string, times: [id: string, name: string, url: string][]][] = [
  ['rc', '日程', []],
  [
    'sxx',
    '四象限',
    [
      ['day', '今天', quadrants],
      ['week', '本周', quadrants],
      ['month', '本月', quadrants],
    ],
  ],
  [
    'lb',
    '列表',
    [
      ['rb', '日报', report(0)],
      ['zb', '周报', report(1)],
      ['yb', '月报', report(2)],
      ['nb', '年报', report(3)],
    ],
  ],
];

/** In the user's language. */
export const viewEntries = (): ViewEntry[] =>
  views.map(([id, name, times]) => ({
    id,
    name: t(name),
    list: times.map(([time, name, url]) => ({ parents: id, id: time, name: t(name), url })),
  }));

export interface Choice {
  view: ViewEntry;
  /** Nothing for the calendar. */
  time?: TimeEntry;
}

/** The last choice; the calendar when there is none. */
export function storedChoice(entries: ViewEntry[]): Choice {
  const { onesID, twosID } = parseJson<{ onesID?: string; twosID?: string }>(stored('viewCurObj')) ?? {};
  const view = entries.find(({ id }) => id === onesID);
  const time = view?.list.find(({ id }) => id === twosID);
  return view && time ? { view, time } : { view: entries[0]! };
}

export function storeChoice({ view, time }: Choice): void {
  store('viewCurObj', JSON.stringify({ onesID: view.id, twosID: time?.id ?? '' }));
  store('viewOneObj', JSON.stringify(view));
  if (time) store('viewTwoObj', JSON.stringify(time));
}
