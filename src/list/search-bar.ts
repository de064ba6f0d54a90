/** The search bar over a list, and the page for keywords that it opens. */
import { t } from '@/shell/language';
import { clientRoot, openPage } from '@/shell/open-page';
import { currentWindow } from '@/shell/surface';

declare global {
  interface ListHooks {
    /** Scans for something to search for; gets the search bar. */
    searchScanPage?(bar: unknown): void;
  }
  interface PageRoot {
    isFromPaigong?: boolean;
    isSupportScanToSearch?: boolean;
  }
}

/** What is searched for, as the page holds it. */
export interface SearchRecord {
  val: string;
  /** Keywords are typed on a page of their own. */
  readonly?: boolean;
  canScan?: boolean;
  maxl?: number | string;
  max?: number | string;
}

/** What the page for keywords is told: the name of its web view is the JSON text of this. */
export interface SearchRequest {
  /** Names the list whose earlier searches are offered. */
  historyKey: string;
  searchValue: string;
  /** The window message for the answer. */
  searchevent?: string;
  /** A scanned code is taken whole, and searched for as a code. */
  isScanAllTextSearch?: boolean;
  canScan?: boolean;
  /** Work assignments are scanned for: codes can't be typed in. */
  hideHandBar?: boolean;
}

export const searchEvent = 'onSearchkeyChange';

export interface SearchAnswer {
  keywords?: string;
  isScan?: boolean;
}

const searchPage = 'view/subpage/searchPage';

export function openSearchPage({ val }: SearchRecord, searchevent = searchEvent): void {
  if (!window.host) {
    location.href = `${clientRoot()}${searchPage}.html`;
    return;
  }
  const { topbar, isFromPaigong, isSupportScanToSearch } = window.newApp ?? {};
  const request: SearchRequest = {
    historyKey: currentWindow()?.url || 'searchKey',
    searchValue: val,
    searchevent,
    isScanAllTextSearch: false,
  };
  if (topbar?.topbarTitle === t('库存查看')) request.canScan = true;
  if (isFromPaigong) request.canScan = request.hideHandBar = true;
  if (isSupportScanToSearch) request.canScan = request.isScanAllTextSearch = true;
  openPage(searchPage, { id: JSON.stringify(request), styles: {} });
}
