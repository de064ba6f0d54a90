/*
 * Mounts the sort bar and the search bar on a fake page, taps and types in them, and compares what
 * they emit, what they write to their record and which web views they open. Each record is
 * reactive and is shared by test and bar, so a test can change it later and see the bar follow,
 * after `nextTick` where conditions are replaced. Page and hooks live on `window`; the set-up
 * before each test gives a new page and removes two hooks that a test may have registered.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils';
import { nextTick, reactive } from 'vue';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listScript } from '@/cards/list-script';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { listComponents } from './components';
import { type FilterRecord, renewConditions } from './filter-records';
import type { SearchRecord } from './search-bar';
import type { SortRecord } from './sort-bar';

enableAutoUnmount(afterEach);

let fake: FakePage;
beforeEach(() => {
  fake = openFakePage({ url: 'http://erp/sysn/view/list.ashx?a=1' });
  // Takes the calls of an observer and never reports a size, so nothing in these tests depends on
  // a layout.
  vi.stubGlobal('ResizeObserver', class { observe() {} disconnect() {} }); // prettier-ignore
  delete (window as unknown as ListHooks).assignList;
  // Hooks outlast the test that registers them. The scan test counts on this one being absent at
  // its first tap, and a leftover `assignList` would change what the orders emit.
  delete (window as unknown as ListHooks).searchScanPage;
});

/**
 * With the teleport stubbed, the content of the sheet stays inside the wrapper, where `findAll`
 * and `get` can reach it.
 */
const global = { components: listComponents, stubs: { teleport: true, transition: true } };

/**
 * The bar gets the very object that is returned as `record`, so tests read its writes there and
 * make their own.
 */
function showSorts(datas: Partial<SortRecord>) {
  const record: SortRecord = reactive({ sorts: [], condition: [], ...datas });
  const bar = mount(listComponents['sort-bar'], { props: { datas: record }, global });
  // Finds a button by its whole text, and throws when there is none, so a missing button fails the
  // test at the tap.
  const tap = (text: string) =>
    bar
      .findAll('button')
      .find((button) => button.text() === text)!
      .trigger('click');
  return { record, bar, tap };
}

test('an order rises first, and turns with every tap; the list begins anew', async () => {
  const scollTop = vi.fn();
  // The bar reaches the scroll area through the page on `window`; the spy counts how often the
  // list goes back to its top.
  window.newApp = { $refs: { scrollArea: { scollTop } } } as PageRoot;
  const { bar, tap, record } = showSorts({
    sorts: [
      { name: '日期', val: ['+d', '-d'], selVal: '' },
      { name: '金额', val: ['+m', '-m'], selVal: '' },
    ],
  });
  // The second tap on 日期 turns it to "-d". Choosing 金额 clears it, so the last tap starts at "+d"
  // again.
  for (const name of ['日期', '日期', '金额', '日期']) await tap(name);
  expect(bar.emitted('sortchange')).toEqual([['+d'], ['-d'], ['+m'], ['+d']]);
  // `selVal` is the index into `val`: 0 for the rising 日期, empty for 金额, which is no longer
  // chosen. Four taps scroll four times.
  expect([record.sorts.map(({ selVal }) => selVal), scollTop.mock.calls.length]).toEqual([[0, ''], 4]);
  expect(bar.text()).not.toContain('筛选');
});

const sort = (name: string, value: string) => ({
  name,
  val: ['', ''] as [string, string],
  selVal: '' as const,
  fie: { value },
});

test('where a script assigns stock, each order is a field of its own', async () => {
  listScript({ hooks: { assignList: true } });
  const { bar, tap, record } = showSorts({ sorts: [sort('日期', '0'), sort('金额', '1')] });
  for (const name of ['日期', '日期', '金额']) await tap(name);
  // The first tap on 金额 gives "-1", unlike the first on 日期, and both orders end with `selVal` 1:
  // here choosing one does not clear the other.
  expect(bar.emitted('sortchange')).toEqual([['1', 0], ['-1', 0], ['-1', 1]]); // prettier-ignore
  expect(record.sorts.map(({ selVal }) => selVal)).toEqual([1, 1]);
});

test('the sheet keeps what was set until it is reset, and other conditions start anew', async () => {
  const options = [{ n: '逾期', v: 1 }];
  const { bar, tap, record } = showSorts({
    condition: [
      { dbname: 'due', title: '到货', uitype: 'radiosearch', source: { options } },
      { dbname: 'name', title: '名称', uitype: 'textbox', value: 'old' },
      { dbname: 'kind', title: '分类', uitype: 'selectbox', source: { options }, defvalue: 1 },
    ],
  });
  // A `value` that comes with a condition is not taken over, so "old" is gone, while `defvalue`
  // counts. The radio condition is missing because it stands in the bar itself and is emitted on
  // its own.
  expect(bar.vm.getConditions()).toEqual({ name: '', kind: 1 });
  await tap('筛选');
  await bar.get('textarea').setValue('轴承');
  // Closing does not discard the typed text: 确定 still emits 轴承 afterwards.
  await tap('关闭');
  await tap('确定');
  await tap('逾期');
  expect(bar.emitted('conditionchange')).toEqual([[{ name: '轴承', kind: 1 }], [{ due: 1 }]]);
  // A reset empties `kind` as well and does not go back to its default of 1.
  await tap('重置');
  expect(bar.vm.getConditions()).toEqual({ name: '', kind: '' });

  // A new array makes the bar start over: `kind` has its default 1 again, and the "x" of the added
  // condition is ignored like "old" above.
  record.condition = [...record.condition, { dbname: 'more', uitype: 'textbox', value: 'x' }];
  await nextTick();
  expect(bar.vm.getConditions()).toEqual({ name: '', kind: 1, more: '' });
});

/**
 * Builds a source with one option for each number, so that tests can drop or add options by value.
 */
const options = (...values: number[]) => ({ options: values.map((v) => ({ n: `option ${v}`, v })) });

test('conditions that come anew under the open sheet keep what the user has just set', async () => {
  const { bar, tap, record } = showSorts({
    condition: [
      { dbname: 'name', title: '名称', uitype: 'textbox' },
      { dbname: 'colours', uitype: 'checkboxs', source: options(1, 2) },
      { dbname: 'kind', uitype: 'selectbox', source: options(1, 2), defvalue: 1 },
      { dbname: 'state', uitype: 'selectbox', source: options(1, 2) },
      { dbname: 'price', uitype: 'rangefield' },
      { dbname: 'note', uitype: 'textbox' },
    ],
    conditionVal: { note: 'a' },
  });
  // Differs from the first set on purpose: `name` moves from first to fourth place, `colours`
  // loses option 1, `kind` loses option 2 and gets another default, and `state` changes its type.
  // A new array each time keeps the rounds apart.
  const renewed = (): FilterRecord[] => [
    { dbname: 'colours', uitype: 'checkboxs', source: options(2, 3) },
    { dbname: 'kind', uitype: 'selectbox', source: options(1, 3), defvalue: 3 },
    { dbname: 'state', uitype: 'checkboxs', source: options(1, 2) },
    { dbname: 'name', title: '名称', uitype: 'textbox', value: null as never },
    { dbname: 'price', uitype: 'rangefield' },
    { dbname: 'note', uitype: 'textbox' },
  ];
  await tap('筛选');
  const [input] = bar.findAll('textarea');
  await input!.setValue('22');
  // These are taken through the reactive record, so writing to them counts as the user's input in
  // the open sheet.
  const [, colours, kind, state, price] = record.condition;
  // Option 1 is not among the renewed ones, so of [1, 2] only "2" survives.
  colours!.selVal = [1, 2];
  // Emptied by the user, which must hold against the new default of 3.
  kind!.value = '';
  // Is lost in the renewal, although option 2 still exists, because the type of the condition has
  // changed.
  state!.value = 2;
  price!.endV = '1,200';
  record.conditionVal = '';
  // The second round starts from conditions that were themselves renewed, and shows that what was
  // kept once is kept again.
  for (let time = 0; time < 2; time++) {
    record.condition = renewConditions(record.condition, renewed());
    await nextTick();
    expect(bar.vm.getConditions()).toEqual({ colours: '2', kind: '', state: '', name: '22', price_0: '', price_1: '1,200', note: '' }); // prettier-ignore
  }
  // Whoever types goes on.
  expect(bar.get('textarea').element).toBe(input!.element);

  await tap('关闭');
  // With the sheet closed the same renewal keeps nothing: `kind` takes its default 3, and the rest
  // is empty.
  record.condition = renewConditions(record.condition, renewed());
  await nextTick();
  expect(bar.vm.getConditions()).toEqual({ colours: '', kind: 3, state: '', name: '', price_0: '', price_1: '', note: '' }); // prettier-ignore
});

/**
 * `more` holds props besides the record, such as `showSearch`.
 */
function showSearch(datas: Partial<SearchRecord>, more = {}) {
  const record: SearchRecord = reactive({ val: '', ...datas });
  return { record, bar: mount(listComponents['search-bar'], { props: { datas: record, ...more } }) };
}

/** The names of the web views that were opened. */
const opened = () =>
  fake.calls
    .map(([, , args]) => JSON.parse(args as string) as [string, string, [string, [string, { name: string }]]])
    .filter(([, method]) => method === 'NWindow')
    .map(([, , [, [, { name }]]]) => JSON.parse(name) as unknown);

/**
 * What each opened page is told in the table below; the rows add only what differs. The key of the
 * history is the address of the fake page.
 */
const request = {
  historyKey: 'http://erp/sysn/view/list.ashx?a=1',
  searchValue: '轴承',
  searchevent: 'onSearchkeyChange',
};

// The second column becomes `window.newApp`: its title or flags alone decide whether scanning is
// offered and whether all text is searched.
test.each<[what: string, page: PageRoot, request: object]>([
  ['a list', {}, { isScanAllTextSearch: false }],
  ['the stock', { topbar: { topbarTitle: '库存查看' } }, { isScanAllTextSearch: false, canScan: true }],
  [
    'work assignments',
    { isFromPaigong: true },
    { isScanAllTextSearch: false, canScan: true, hideHandBar: true },
  ],
  [
    'a list that is searched by codes',
    { isSupportScanToSearch: true },
    { isScanAllTextSearch: true, canScan: true },
  ],
])('a tap on the bar of %s opens the page for keywords', async (_, page, more) => {
  window.newApp = page;
  const { bar } = showSearch({ val: '轴承', readonly: true });
  await bar.get('input').trigger('click');
  expect(opened()).toEqual([{ ...request, ...more }]);
  await bar.get('[aria-label=清空]').trigger('click');
  // Emptying the keyword searches at once with an empty text and does not open the page a second
  // time.
  expect([opened().length, bar.emitted('search')]).toEqual([1, [['']]]);
});

test('a keyword can be typed, spoken or scanned in the bar itself', async () => {
  const searchScanPage = vi.fn();
  const { bar, record } = showSearch({ canScan: true, max: 10 }, { showSearch: true });
  await bar.get('[aria-label=语音输入]').trigger('click');
  // The spoken text comes as the answer to the message that the tap has sent, and is searched
  // without Enter.
  fake.answer(fake.sent()[0], { message: '阀门' });
  await bar.get('input').setValue('轴承');
  // The first one ends a word of the input method.
  await bar.get('input').trigger('keydown', { key: 'Enter', isComposing: true });
  await bar.get('input').trigger('keydown', { key: 'Enter' });
  // There are two searches, not three: the Enter pressed while composing is ignored.
  expect([bar.emitted('search'), record.val]).toEqual([[['阀门'], ['轴承']], '轴承']);
  expect([bar.get('input').element.maxLength, opened()]).toEqual([10, []]);

  // No hook is registered yet, so this tap cannot reach the spy; the one after `listScript` is the
  // single call expected.
  await bar.get('[aria-label=扫一扫]').trigger('click');
  listScript({ hooks: { searchScanPage } });
  await bar.get('[aria-label=扫一扫]').trigger('click');
  expect(searchScanPage).toHaveBeenCalledOnce();

  // Without a sort bar the button emits `adsearch`. Once it has one, it opens the conditions there
  // and emits nothing more.
  await bar.get('.search-filter').trigger('click');
  const openCondition = vi.fn();
  await bar.setProps({ sortBar: { openCondition } });
  await bar.get('.search-filter').trigger('click');
  expect([bar.emitted('adsearch')?.length, openCondition.mock.calls.length]).toEqual([1, 1]);
});
