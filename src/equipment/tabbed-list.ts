import type { FilterMap } from '@/list/filter-records';
import { ListPage } from '@/list/list-page';
import { filterBy } from '@/list/list-search';
import { changeTabOrStay } from '@/list/list-tabs';
import type { ReportTab } from '@/list/report';

/** A list with a filter for each tab. When a tab can't be shown, the user is back at the one before. */
export class TabbedList extends ListPage {
  override takesCodes = false;
  override keepsFilter = 'spoken' as const;

  /** A single tab is none. */
  override get tabs(): ListPage['tabs'] {
    return this.groups.length > 1 ? super.tabs : [];
  }

  override conditionChange(map: FilterMap): Promise<void> {
    return filterBy(this, map, {});
  }
  override listTabChange(_tab: ReportTab | undefined, index: number): Promise<void> {
    return changeTabOrStay(this, index);
  }
}
