/** What the two pages with a list of the staff have in common. */
import { markRaw } from 'vue';
import type { TopBarRecord } from '@/frame/top-bar';
import type { SearchRecord } from '@/list/search-bar';
import { Loading } from '@/own-pages/loading';
import { latest } from '@/shell/latest';
import { groupByLetter, type LetterGroup } from './address-book-groups';
import { addressBookReport, fetchStaff } from './address-book-service';

export class StaffList {
  topbar: TopBarRecord = { topbarTitle: '', tools: [] };
  searchData: SearchRecord = { val: '', readonly: false, canScan: false };
  rows: LetterGroup[] = [];
  /** The list that is in front. */
  readonly loading = new Loading();
  private readonly ask = latest();

  /**
   * Only the first group of the report is asked for. Without one nothing is loaded, and the rows
   * and the waiting state stay as they were.
   */
  requestData(): Promise<void> {
    const [staff] = addressBookReport().group ?? [];
    if (!staff) return Promise.resolve();
    // The keyword is read inside the work, so a later retry searches for what searchData holds by
    // then.
    return this.loading.run(() =>
      this.ask(fetchStaff(staff, this.searchData.val).then(groupByLetter), (groups) => {
        // Vue doesn't look into raw groups: the page is redrawn when rows is replaced, not when a
        // group is changed in place.
        this.rows = markRaw(groups);
      }),
    );
  }

  search(keyword: string): Promise<void> {
    this.searchData.val = keyword;
    return this.requestData();
  }
}
