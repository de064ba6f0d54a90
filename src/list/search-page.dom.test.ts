import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { mountPage } from '@/shell/page';
import { currentWindow } from '@/shell/surface';
import type { SearchRequest } from './search-bar';
import { SearchPage } from './search-page';

let now = Date.now();
const [sent, close, toast] = [vi.fn(), vi.fn(), vi.fn()];

beforeEach(() => {
  // Long after the last test, whose page may have been closing.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
  vi.clearAllMocks();
});
afterAll(() => void vi.useRealTimers());

function open(request: Partial<SearchRequest> = {}, store: FakePage['store'] = {}): SearchPage {
  vi.setSystemTime((now += 100_000));
  openFakePage({}, store);
  const view = currentWindow()!;
  view.id = JSON.stringify({ historyKey: 'http://erp/list.ashx?a=1', searchValue: '', ...request });
  view.close = close;
  app.sendMessage = sent;
  ui.toast = toast;
  const page = mountPage(new SearchPage(), { render: () => null });
  page.pageReady(view);
  return page;
}

test('earlier searches of the same server page are offered, the latest first and each once', () => {
  const store = {};
  for (const keywords of ['轴承', ' ', '轴承']) open({}, store).search(keywords);
  expect(store).toEqual({ 'list.ashx': '轴承{%Searchkey%} {%Searchkey%}' });
  expect(open({}, store).key_list).toEqual(['轴承', ' ']);
  expect(open({ historyKey: 'searchKey' }, { searchKey: 'old' }).key_list).toEqual([]);
});

test.each([
  ['http://erp/a/list.ashx?b=1', 'list.ashx'],
  ['searchKey', 'searchKey'],
  ['/list.ashx', '/list.ashx'],
  ['http://erp/?a=1', 'http://erp/?a=1'],
])('the searches of %s are kept under %s', (historyKey, key) => {
  expect(open({ historyKey }).cacheKey).toBe(key);
});

test('the keyword goes to whoever asked; an empty one to nobody', () => {
  const page = open({ searchevent: 'search7', searchValue: '阀门' });
  page.clearKey();
  page.search();
  expect([toast.mock.calls, sent.mock.calls, close.mock.calls]).toEqual([[['请输入搜索内容']], [], []]);
  page.keywords = '阀门';
  page.searchKey(new KeyboardEvent('keydown', { key: 'Enter' }));
  expect(sent.mock.calls).toEqual([['search7', { keywords: '阀门', isScan: false }]]);
  expect(close).toHaveBeenCalledOnce();
});

const label = '产品：轴承\r\n流水号：88\r\n';

test.each<[what: string, request: Partial<SearchRequest>, code: string, keywords: string, isScan: boolean]>([
  ['a code as it is', {}, 'CG1', 'CG1', false],
  ['the address of a product', {}, 'http://a/view.asp?V1=2', 'QrUrl=V1=2', false],
  ['the number on a label', {}, label, '流水号：88', false],
  ['all of a code', { isScanAllTextSearch: true }, 'http://a/view.asp?V1=2', 'http://a/view.asp?V1=2', true],
  ['a work assignment', { hideHandBar: true }, label, label, false],
  ['a product of an assignment', { hideHandBar: true }, 'http://a/view.asp?V1=2', 'QrUrl=V1=2', false],
])('scans %s', (_, request, code, keywords, isScan) => {
  const store = {};
  const page = open({ canScan: true, ...request }, store);
  window.GB2312ToUtf8 = (text, use) => use(text);
  window.LoadBillScanfBox = vi.fn((_scan, take) => take?.(code));
  page.openScan();
  expect(sent.mock.calls).toEqual([['onSearchkeyChange', { keywords, isScan }]]);
  expect([store, close.mock.calls.length]).toEqual([{}, 1]);
});
