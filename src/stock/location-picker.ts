/** The page on which a storage location is chosen: from the list, or by the code on its label. */
import { markRaw } from 'vue';
import { listHooks } from '@/cards/list-script';
import { ListPage } from '@/list/list-page';
import { searchFor, takeSearch } from '@/list/list-search';
import { plainQuery } from '@/list/report-query';
import type { SearchAnswer } from '@/list/search-bar';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import { receiveScans } from '@/shell/scanner';
import { windowDocument } from '@/shell/surface';
import { locationRules } from './location-cards';
import LocationLine from './LocationLine.vue';

const STATUS = 'ConstructionStatus';

export class LocationPicker extends ListPage {
  queryProfile = {
    ...plainQuery,
    // The value goes on as it stands in the address.
    conditionsIn: (url: string) =>
      url
        .split(/[?&#]/)
        .filter((part) => part.startsWith(`${STATUS}=`))
        .map((part) => ({ n: STATUS, t: 'selectvalue', v: part.slice(STATUS.length + 1) })),
  };
  cardRules = { listview: locationRules, source: [] };
  cardView = markRaw(LocationLine);
  model = 'callback';
  takesCodes = false;
  /** What is searched for names one location, which is then chosen at once. */
  isNeedShowToast = false;

  get isSort(): boolean {
    return false;
  }
  get tabs(): ListPage['tabs'] {
    return [];
  }

  listen(): void {
    app.addMessageEvent<SearchAnswer>(this.searchEventName, (answer) => {
      this.isNeedShowToast = false;
      takeSearch(this, answer);
    });
    listHooks().searchScanPage ??= () => this.scan();
    receiveScans((code) => this.take(code));
  }

  pageReady(document: ListPage['qvml']): void {
    this.groupIndex = 0;
    super.pageReady(document);
    this.topbar.tools = [];
    this.searchData.canScan = !isTerminal();
  }

  scan(): void {
    const document = windowDocument();
    if (document) window.LoadBillScanfBox(clone(document), (code) => this.take(code));
  }

  /** A label has been scanned. */
  take(code: string): void {
    if (code) void this.search(code);
  }

  search(keyword: string): Promise<void> {
    this.isNeedShowToast = true;
    return searchFor(this, keyword);
  }

  async getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    await super.getListData(conditions, number);
    this.lookUp();
  }

  /** As long as nothing has been found, pulling the list down looks for it again. */
  private lookUp(): void {
    if (!this.isNeedShowToast || !this.isListShown || !this.listview.rows) return;
    const [location, ...others] = this.list;
    if (!location) return ui.toast(t('无法识别，请核查！'));
    this.isNeedShowToast = false;
    if (!others.length) void this.liClick(location);
  }
}
