/** The page for keywords: they are typed, spoken, scanned, or taken from those of earlier searches. */
import { answerOpener } from '@/frame/picker-answer';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { store, stored } from '@/shell/native';
import type { ScanDocument } from '@/shell/scan-purposes';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { keywordIn } from './scanned-keyword';
import { type SearchAnswer, searchEvent, type SearchRequest } from './search-bar';

/** Stands behind every search that is remembered. */
const END = '{%Searchkey%}';

/** The file of the server page; the whole text where it names none. */
function historyKeyOf(list: string): string {
  // "sales/list.ashx?id=3" gives "list.ashx", so the same page shares one history whatever its
  // query. A text whose last slash is its first character, or that ends in a slash, comes back
  // whole.
  const place = list.lastIndexOf('/');
  const [file] = list.slice(place + 1).split('?');
  return place === 0 || !file ? list : file;
}

/** What the page over the camera is told. */
export interface KeywordScan extends ScanDocument {
  isFromPaigong: boolean;
  isFromSearch?: boolean;
  tips?: string;
}

export class SearchPage {
  canBack = true;
  canScan = false;
  keywords = '';
  /** The searches that are offered, the latest first. */
  key_list: string[] = [];
  /** Where they are kept. */
  cacheKey = '';
  searcheventName = searchEvent;
  isScanAllTextSearch = false;
  hideHandBar = false;

  start(): void {
    document.addEventListener('plusready', () => this.pageReady(currentWindow()), { once: true });
  }

  pageReady(view?: PageWindow): void {
    // The request is JSON in the id of the window; where that yields nothing, the defaults below
    // hold.
    const request = parseJson<Partial<SearchRequest>>(view?.id) ?? {};
    const { historyKey = '', searchValue = '', searchevent = '' } = request;
    this.cacheKey = historyKeyOf(historyKey);
    this.canScan = Boolean(request.canScan);
    this.hideHandBar = Boolean(request.hideHandBar);
    this.isScanAllTextSearch = Boolean(request.isScanAllTextSearch);
    this.keywords = searchValue;
    this.searcheventName = searchevent || searchEvent;
    this.getSearchHistory(this.cacheKey);
  }

  back(): void {
    const view = currentWindow();
    if (view) view.close();
    else history.back();
  }

  // Searching

  searchKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    this.search();
  }

  search(keywords = this.keywords, isScan?: boolean): void {
    if (!keywords) return ui.toast(t('请输入搜索内容'));
    // True only for a scan while isScanAllTextSearch is set; a scan without that setting is
    // answered with false.
    const answer: SearchAnswer = { keywords, isScan: this.isScanAllTextSearch && isScan };
    // Typed and spoken keywords are remembered, scanned codes are not.
    if (!isScan) this.saveSearchData(keywords);
    answerOpener(this.searcheventName, answer);
  }

  clearKey(): void {
    this.keywords = '';
  }

  takeSpeech(text: string): void {
    this.keywords = text;
    this.search(text);
  }

  // Earlier searches

  getSearchHistory(key: string): void {
    const kept = stored(key) ?? '';
    // Text without the end mark counts as no history. The mark also stands behind the last search,
    // so splitting leaves an empty piece, which the filter drops.
    this.key_list = kept.includes(END) ? kept.split(END).filter(Boolean) : [];
  }

  saveSearchData(keywords: string): void {
    // A repeated search moves to the front instead of appearing twice: with "a" and "b" kept,
    // searching "b" stores "b", "a". Only the store changes; key_list stays as it was last read.
    const earlier = (stored(this.cacheKey) ?? '').split(END).filter((one) => one && one !== keywords);
    store(this.cacheKey, [keywords, ...earlier].map((one) => one + END).join(''));
  }

  clearHistory(): void {
    window.host?.storage.removeItem(this.cacheKey);
    // Read again, so that key_list shows what is really kept, also when there is no host to remove
    // anything.
    this.getSearchHistory(this.cacheKey);
  }

  // Scanning

  openScan(): void {
    const scan: KeywordScan = this.hideHandBar
      ? {
          isFromPaigong: true,
          tips: t('请扫派工单码/产品码'),
          header: {},
          body: {},
          isFromSearch: true,
        }
      : { isFromPaigong: false };
    window.LoadBillScanfBox(scan, (code) => this.takeCode(code));
  }

  takeCode(code: string): void {
    const search = (keywords: string) => this.search(keywords, true);
    // With hideHandBar a code is searched as it stands if "view.asp?V" is absent (-1) or at its
    // very start (0). In "x/view.asp?V7" it is at 2, so keywordIn gets the code, unless
    // isScanAllTextSearch is set.
    const isWhole = this.isScanAllTextSearch || (this.hideHandBar && code.indexOf('view.asp?V') <= 0);
    if (isWhole) search(code);
    else keywordIn(code, search);
  }
}
