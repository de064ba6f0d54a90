/*
 * Opens the tracking pages on a fake host and checks what they show and what they ask for.
 * Requests end in a mocked `post`: a test puts answers into `answers` by the start of the
 * question, and whatever has none stays pending in `waiting` until the test answers it by hand.
 * `open` starts a page, `settle` lets answers arrive, and `asked` tells which questions went out.
 * The mocks are shared by all tests, so they are set up anew before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { createPgPage, type DispatchRecord, openProgress } from './tracked-dispatches';
import { createProduct, openDispatches, type ProductRecord } from './tracked-products';
import { SEARCH, TrackingHome } from './tracking-home';
import { ProductTracking } from './tracking-lists';

// Only `post` is replaced, the rest of the module stays real. Vitest lifts this call above the
// imports, so the pages get the mock too.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
const [route, create, alert] = [vi.fn(), vi.fn(), vi.fn()];

const service = 'http://sysa.example/SYSN/json/sale/Contract/ContractBoardApp.ashx?actionName=';
/**
 * A turn of the timer comes after all promise reactions that are already due, so a page has worked
 * through its answers by then.
 */
const settle = () => new Promise((done) => void setTimeout(done));
/**
 * Taking the calls out empties the log: each use tells only what was asked since the one before.
 * An address that doesn't start with the service stays whole.
 */
const asked = () => posted.mock.calls.splice(0).map(([url]) => url.replace(service, ''));

/** What the service answers, by the start of a question; the others wait. */
let answers: Record<string, unknown>;
/**
 * Questions without a prepared answer, in the order they were asked, so that a test can answer
 * them late or in another order.
 */
let waiting: { url: string; answer: (data: object) => void }[];

/** Makes a page that was opened with these data. */
function open<Page extends { onPageLoad(): void }>(state: Page, data?: object): Page {
  // The data hang on the fake window, where `openedWith` looks for them.
  const fake = openFakePage({ data } as object, { hosturl: 'http://sysa.example/sysa' });
  fake.host.webview.create = create.mockReturnValue({ show: vi.fn() });
  ui.CQVMLPageHandle = route;
  window.alert = alert;
  // The page is loaded through its Vue proxy, so what it sets on itself later goes through the
  // proxy as well.
  const page = reactive(state) as Page;
  page.onPageLoad();
  return page;
}

beforeEach(() => {
  // This drops implementations along with the recorded calls, which is why `post` gets its own
  // again below and `open` sets the result of `create` each time.
  vi.resetAllMocks();
  answers = {};
  waiting = [];
  posted.mockImplementation((url) => {
    // A key matches whatever parameters follow it, so one answer serves every page of a list.
    const known = Object.keys(answers).find((start) => url.startsWith(service + start));
    if (!known) return new Promise((answer) => void waiting.push({ url, answer: answer as never }));
    // An Error among the answers makes the request fail instead of being delivered.
    return answers[known] instanceof Error ? Promise.reject(answers[known]) : Promise.resolve(answers[known]);
  });
});

/**
 * The amounts mix numbers with texts that have thousands separators, as a page must read both. Of
 * the 1,000 needed, 1500 planned would be 150 percent and is capped at 100, and 250 assigned make
 * 25. Status 9 has no entry in `pro_status`, so its text stays without a state.
 */
const product = (more: Partial<ProductRecord> = {}): ProductRecord => ({
  ProID: 7,
  ProName: '减速 电机',
  IsLink: true,
  DeadLineType: 3,
  DeadLineText: '按期',
  Status: '9',
  StatusText: '?',
  ContractNum: '1,200',
  NeedNum: '1,000',
  PlanNum: 1500,
  AssginNum: '250',
  Role: '1',
  InNum: 0,
  ...more,
});
/**
 * There are 3 pages however many products are asked for here.
 */
const products = (count: number) => ({
  Data: { PgInfo: Array.from({ length: count }, () => product()), TotalPage: 3 },
});
const counts = (name: string, IsShow = true) => ({
  Data: { ContractName: name, IsShow, ContractList: { CPSL: 3, SXSL: 20, XCSL: 10 } },
});

// The last column is the number of requests. Without a contract nothing is asked, and the page
// speaks of contracts; with one, only a `hasmodule` of 0 keeps that wording, and a missing one
// counts like 1.
test.each([
  [undefined, '合同生产进度追踪', '合同数量', 0],
  [{ contractid: '', hasmodule: '' }, '合同生产进度追踪', '合同数量', 0],
  [{ contractid: 5, hasmodule: '0' }, '合同生产进度追踪', '合同数量', 2],
  [{ contractid: 5, hasmodule: '1' }, '订单生产进度追踪', '订单数量', 2],
  [{ contractid: 5 }, '订单生产进度追踪', '订单数量', 2],
])('opened with %j, the first page speaks of contracts or orders', (data, title, caption, requests) => {
  const page = open(new TrackingHome(), data);
  expect([page.topObj.text, page.captions.SXSL, page.hasCounts]).toEqual([title, caption, requests > 0]);
  // With 2 requests the slice starts at 0 and expects both; with none it starts at 2 and expects
  // an empty list.
  expect(asked()).toEqual(
    ['GetContractNumInfo&contractid=5', 'GetContractProList&contractid=5&pageIndex=1&pageSize=10'].slice(
      2 - requests,
    ),
  );
});

test('what comes for a contract that is no longer the chosen one is dropped', async () => {
  const page = open(new TrackingHome(), { contractid: 5 });
  // Both questions about contract 5 are set aside here, to be answered only after those about
  // contract 6.
  const old = waiting.splice(0);
  Object.assign(answers, { GetContractNumInfo: counts('新', false), GetContractProList: products(2) });
  app.sendMessage('NetAutoCompleteSelected', { sourceData: { row: [6, '新'] } });
  app.MessagePoll.TryRecSystemMessage();
  await settle();
  // The late answers differ in name, in `IsShow` and in the number of products, so any of them
  // getting through would show below.
  old[0]!.answer(counts('旧'));
  old[1]!.answer(products(9));
  await settle();
  expect([page.contractName, page.hasCounts, page.products?.length, page.hasMore]).toEqual([
    '新',
    false,
    2,
    false,
  ]);
  expect(asked().pop()).toContain('contractid=6');
});

test('the first page shows three products, and keeps the way to all of them', async () => {
  Object.assign(answers, { GetContractNumInfo: counts('甲'), GetContractProList: products(4) });
  const page = open(new TrackingHome(), { contractid: 5 });
  await settle();
  // Of four products three are shown, and the fourth makes `hasMore` true.
  expect([page.products?.length, page.hasMore, page.counts.XCSL]).toEqual([3, true, 10]);
  // A null list that comes with `IsShow` false is taken as an empty one: no alert, and `hasMore`
  // keeps its value.
  answers.GetContractProList = { Data: { IsShow: false, PgInfo: null } };
  await page.initPage();
  expect([page.products, page.hasMore, alert.mock.calls]).toEqual([[], true, []]);
  // A text in place of the list is an error that the user is told of. `initPage` still resolves,
  // or the await would fail the test.
  answers.GetContractProList = { Data: { PgInfo: 'none' } };
  await page.initPage();
  expect(alert).toHaveBeenCalledWith(expect.stringMatching(/^错误信息：./));
});

test('a name that the user types while the contract loads stands', async () => {
  const page = open(new TrackingHome(), { contractid: 5 });
  page.contractName = '泵';
  // The first pending question is the one for the counts. Its numbers are taken over, its name is
  // not.
  waiting[0]!.answer(counts('甲'));
  await settle();
  expect([page.contractName, page.counts.CPSL]).toEqual(['泵', 3]);
});

test('a search waits until the control has been left alone for two seconds', async () => {
  const page = open(new TrackingHome());
  const control = document.createElement('button');
  control.setAttribute('url', SEARCH);
  page.contractName = '泵 & 阀';
  posted.mockResolvedValue({ body: {} });
  // Only the clock is faked. `settle` needs the real setTimeout, which would otherwise never fire.
  vi.useFakeTimers({ now: 1e12, toFake: ['Date'] });
  // Two of the four touches search. The third comes 3000 ms after the first but only 1500 after
  // the second, so it is still held back: the wait counts from the last touch, not from the last
  // search.
  for (const pause of [0, 1500, 1500, 2000]) {
    vi.setSystemTime(Date.now() + pause);
    ui.CQVMLPage(control);
    await settle();
  }
  vi.useRealTimers();
  const url = 'http://sysa.example/SYSN/view/sales/contract/ContractSimpleList_Mobile.ashx?query=泵 %26 阀';
  expect(asked()).toEqual([url, url]);
  // The name of the callback is added for the page's handler only; the request goes out without
  // it.
  expect(route).toHaveBeenCalledWith({ body: {} }, `${url}&cbName=NetAutoCompleteSelected`);
});

test('a product tells by colours and bars where it stands, and leads to its dispatches', () => {
  open(new TrackingHome());
  const [own, other] = createProduct([product(), product({ Role: 2, IsLink: undefined, NeedNum: 0 })]);
  expect(own).toMatchObject({
    deadline: { state: 'finish-prod' },
    state: { text: '?', state: undefined },
    quantity: '1,200/1,000',
    figures: [
      { caption: '已下计划', value: 1500, share: 100 },
      { caption: '已派工', value: '250', share: 25 },
      { caption: '已入库', value: 0, share: 0 },
    ],
  });
  // Role 2 changes the caption of the second figure from 已派工 to 已委外.
  expect(other!.figures[1]!.caption).toBe('已委外');
  // Without `IsLink` a product opens nothing, so the single call of `create` below belongs to the
  // other one.
  openDispatches(other!);
  openDispatches(own!);
  const [, id, styles, extras] = create.mock.lastCall!;
  expect([create.mock.calls.length, id, styles, extras]).toEqual([
    1,
    expect.stringMatching(/^sub_\d+$/),
    { zindex: 2 },
    { data: { id: 7, pname: '减速 电机' } },
  ]);
});

// The last column is how many pages a tap opens. In the second row the 1 is enough for the
// processes to show, yet nothing opens. In the third, a `LeftDaysType` of 0 gets its state from
// `head_status`.
test.each([
  [{ IsShowWgl: true, type: 1 }, { processes: 40, captions: ['派工入库数量', '加工数量'] }, 1],
  [{ IsShowWgl: 1, type: 2 }, { processes: 40, captions: ['委外入库数量', '委外数量'] }, 0],
  [{ IsShowWgl: false, IsShowLeftDays: true }, { processes: undefined, time: { state: 'over-prod' } }, 0],
])('a dispatch with %j shows what is known of it', (record, card, opened) => {
  open(new TrackingHome());
  const known = { WAID: 3, LeftDaysType: 0, LeftDays: '超期', Wgl: 40 };
  const [shown] = createPgPage([{ ...known, ...record } as DispatchRecord]);
  expect(shown).toMatchObject(card);
  openProgress(shown!);
  expect(create).toHaveBeenCalledTimes(opened);
});

test('a list grows page by page, and asks again for one that has failed', async () => {
  answers.GetContractProList = products(10);
  const page = open(new ProductTracking(), { id: 5 });
  // Scrolls twice in a row, as a finger does: the second call finds the first still loading and
  // must ask for nothing. Returns the pages asked for, the last page that has come and the number
  // of cards.
  const scroll = async (distance: number) => {
    page.scrolled(distance);
    page.scrolled(distance);
    await settle();
    return [
      asked()
        .map((url) => /pageIndex=(\d)/.exec(url)![1])
        .join(),
      page.pageIndex,
      page.cards.length,
    ];
  };
  await settle();
  // Forgets the question for page 1, which loading the page has asked.
  asked();
  // 50 px is not yet near enough, as the distance must be below `NEAR`.
  expect(await scroll(50)).toEqual(['', 1, 10]);
  answers.GetContractProList = new Error('offline');
  // `pageIndex` rises only once a page has come. After the failure it is still 1, so the next
  // scroll asks for page 2 again.
  expect(await scroll(49)).toEqual(['2', 1, 10]);
  answers.GetContractProList = products(10);
  expect(await scroll(0)).toEqual(['2', 2, 20]);
  expect(await scroll(0)).toEqual(['3', 3, 30]);
  // Page 3 of 3 has come, so the end of the list asks for nothing more.
  expect(await scroll(0)).toEqual(['', 3, 30]);
});
