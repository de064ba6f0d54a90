/*
 * Drives a list page through its tabs with a faked post, then checks the page's state and the last
 * request. Each test lets open finish the first load and empty the mock, so calls are counted from
 * the test's own first action. One-time answers are used up in the order of the posts, so they
 * must be queued before the action that needs them. Since lastRequest and valueOf look at the
 * latest post, each check has to come before the next action that sends one.
 */
import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ListAnswer } from '@/cards/list-script';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { type FakeList, listOf, openList, pageOf, posted, titles } from './fake-list';
import type { ListPage } from './list-page';
import { changeTabOrStay } from './list-tabs';
import { chooseSort } from './sort-bar';

// Vitest lifts this above the imports, so the page's modules get the faked post while the rest of
// the module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

// The void matters: mockReset returns the mock, and Vitest would call a function returned from
// beforeEach as clean-up after the test.
beforeEach(() => void posted.mockReset());

/**
 * A function, so that each report gets a filter field of its own and no selection carries over to
 * another test.
 */
const states = () => ({
  dbname: 'states',
  title: '状态',
  uitype: 'checkboxs',
  source: { options: [{ n: '草稿', v: 0 }, { n: '已入库', v: 5 }] }, // prettier-ignore
});
/**
 * Only the address of the third tab makes hasDocument true; the first two ask for rows at once.
 */
const sstabs = [{ title: '全部', url: 'all.asp' }, { title: '在途', url: 'open.asp' }, { title: '其他', url: 'other.ashx' }]; // prettier-ignore

async function open(report = {}, rows: ListAnswer = pageOf(1)): Promise<FakeList> {
  // The given report is spread last, so a test can replace the defaults, even with undefined.
  const list = openList(rows, { report: { sstabs, adsearchs: [states()], ...report } });
  // The opening requests must be over before the reset, or they could use up answers queued by the
  // test.
  await flushPromises();
  // Builds a new page of rows for each call, so no two answers share an object.
  posted.mockReset().mockImplementation(async () => pageOf(1));
  return list;
}

const choose = (page: ListPage, tab: number) => page.listTabChange(page.groups[tab]!, tab);

/** The document of a tab, with columns of its own. */
const tabDocument = () => ({
  header: {},
  body: {
    report: { title: '其他', sstabs, adsearchs: [states()], listview: listOf([], [{ dbname: 'own' }]) },
  },
});

test('each tab has its rows, its filter and, beside the first, a common keyword', async () => {
  const { page } = await open();
  // Tab 0 is open already, and choosing the open tab must send nothing.
  await choose(page, 0);
  expect(posted).not.toHaveBeenCalled();

  // This filter belongs to tab 0. Tab 1 has none stored, so startTab falls back to an empty one.
  await page.conditionChange({ states: '5' });
  await choose(page, 1);
  expect([lastRequest().url, page.filterNotes, page.sortData.condition[0]!.selVal]).toEqual([
    expect.stringMatching(/\/open\.asp$/),
    [],
    [],
  ]);
  // Searched in tab 1, so tab 0 must still have an empty keyword, and tab 1 must find 轴承 again.
  await page.search('轴承');
  await choose(page, 0);
  expect([page.searchData.val, valueOf('searchKey')]).toEqual(['', '']);
  await choose(page, 1);
  expect([page.searchData.val, valueOf('searchKey')]).toEqual(['轴承', '轴承']);
});

test('a filter is in force again, and on its sheet, when its tab is', async () => {
  const { page } = await open();
  await page.conditionChange({ states: '5' });
  await choose(page, 1);
  await choose(page, 0);
  // The text '5' was chosen, but the sheet marks the option's own number 5; the request below
  // carries the text again.
  expect([page.filterNotes, page.sortData.condition[0]!.selVal]).toEqual([
    [{ title: '状态', text: '已入库' }],
    [5],
  ]);
  expect(valueOf('__SearchDatas')).toContain('"v":"5"');
});

test('so is that of an older list', async () => {
  const answer = { header: {}, body: {} };
  // Without a listview, showReport sets pageType to 'source', and the filter travels as a value
  // named after its field, here states.
  const { page } = await open({ listview: undefined }, answer);
  posted.mockImplementation(async () => answer);
  await page.conditionChange({ states: '5' });
  await choose(page, 1);
  expect([page.filterNotes, valueOf('states')]).toEqual([[], undefined]);
  await choose(page, 0);
  expect([page.filterNotes, page.sortData.condition[0]!.selVal, valueOf('states')]).toEqual([
    [{ title: '状态', text: '已入库' }],
    [5],
    '5',
  ]);
});

test('a tab with a document of its own fetches that first, and anew when it did not come', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page } = await open();
  const { url } = page.qvml;
  // Only the document is asked for: when it fails, no request for rows may follow, hence one call.
  posted.mockRejectedValueOnce(new Error('no connection'));
  await choose(page, 2);
  expect([page.loadState, posted.mock.calls.length]).toEqual(['failed', 1]);

  posted.mockResolvedValueOnce(tabDocument());
  // After the failure, pulling up asks for the document again, not for more rows.
  await page.pullUp();
  await flushPromises();
  // fetchTab writes the page's own address onto the answer, so url stays the same although the
  // document came from the tab's address.
  expect([page.topbar.topbarTitle, page.qvml.url, page.loadState]).toEqual(['其他', url, 'there']);
  expect(valueOf('__HeadersConfig')).toBe('[{"dbname":"own"}]');
  expect(lastRequest().url).toMatch(/other\.ashx$/);
});

test('the document of a tab that the user has left again changes nothing', async () => {
  const { page } = await open();
  let answer!: (document: unknown) => void;
  // Holds the document back until the test calls answer, by which time tab 1 is open.
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const other = choose(page, 2);
  await choose(page, 1);
  answer(tabDocument());
  // fetchTab now finds groupIndex 1 instead of the 2 it started with, and drops the answer.
  await other;
  expect([page.topbar.topbarTitle, titles(page), page.loadState]).toEqual(['', ['row 1', 'row 2'], 'there']);
});

test('an order that is tapped before the document of its tab comes counts there, if it is offered', async () => {
  const orderfields = { date: '日期', sum: '金额', __defaultsortkey: '-date' };
  const { page } = await open({ orderfields });
  const order = () => [
    page.sortData.sortVal,
    page.sortData.sorts.map(({ selVal }) => selVal),
    valueOf('__SortKey'),
  ];
  /** Opens the tab and taps an order at once, which asks for the document again. Gives what answers both times. */
  const openAndSort = (chosen: string) => {
    // Each entry releases one held document and then flushes, so that awaiting it also covers the
    // rows that follow.
    const answers: (() => Promise<unknown>)[] = [];
    const wait = () =>
      posted.mockReturnValueOnce(
        new Promise((resolve) => {
          const { header, body } = tabDocument();
          const document = { header, body: { report: { ...body.report, orderfields } } };
          answers.push(() => (resolve(document), flushPromises()));
        }),
      );
    // Queued before each of the two actions, as each takes the next held answer when it posts.
    wait();
    void choose(page, 2);
    wait();
    // Marks the second order, sum, as a tap would; sortChange isn't awaited, because its document
    // is still held back.
    chooseSort(page.sortData, 1);
    void page.sortChange(chosen);
    return answers;
  };
  // The default -date: its entry has index 1 for descending, and sum has no mark.
  const own = ['-date', [1, ''], '-date'];

  // Left before any document came, so dropTappedOrder must take the mark off sum again.
  openAndSort('+sum');
  await choose(page, 0);
  expect(order()).toEqual(own);
  // The tab doesn't offer +other, so its default order stays in force.
  const [answer] = openAndSort('+other');
  await answer!();
  expect(order()).toEqual(own);

  await choose(page, 0);
  const [first, second] = openAndSort('+sum');
  await first!();
  // The first document is enough to put +sum in force, with index 0 for ascending.
  expect(order()).toEqual(['+sum', ['', 0], '+sum']);
  await page.sortChange('-sum');
  // The tab is open by now, so fetchTab ignores the second document; otherwise it would undo the
  // newer -sum.
  await second!();
  expect(page.sortData.sortVal).toBe('-sum');
});

test('where a tab must be there at once, one that fails leaves the user at the tab before', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page } = await open();
  await page.conditionChange({ states: '5' });
  const shown = () => [page.groupIndex, page.SearchMode, page.filterNotes.length, titles(page).length];
  // Tab 1 fails on its rows and tab 2 on its document; both must lead back to tab 0 with its
  // filter and its two rows.
  for (const tab of [1, 2]) {
    posted.mockRejectedValueOnce('no');
    await changeTabOrStay(page, tab);
    expect([...shown(), page.loadState]).toEqual([0, 1, 1, 2, 'there']);
  }
  // The second tab fails only after the user has gone on to the third.
  posted.mockRejectedValueOnce('no').mockResolvedValueOnce(tabDocument());
  // The failure is for tab 1, but groupIndex is 2 by then, so changeTabOrStay must not put the
  // user back at tab 0.
  await Promise.all([changeTabOrStay(page, 1), changeTabOrStay(page, 2)]);
  await flushPromises();
  expect([page.groupIndex, page.topbar.topbarTitle, page.loadState]).toEqual([2, '其他', 'there']);
});

test('a category narrows the list down until all are wanted again', async () => {
  const { page } = await open();
  await page.changeProductCategory({ text: '轴承', value: '7' }, 1);
  expect([lastRequest().url, valueOf('quickcpfl')]).toEqual([
    expect.stringMatching(/idProductClass=7$/),
    '7',
  ]);
  // Without a category, idProductClass becomes empty, and neither the address nor the values may
  // mention one.
  await page.changeProductCategory(undefined, 0);
  expect([lastRequest().url, valueOf('quickcpfl')]).toEqual([
    expect.not.stringContaining('Class'),
    undefined,
  ]);
});
