import { beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { HomeEntry, HomeRecord } from './home-record';
import { ManagerHome } from './manager-home';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const [route, toast] = [vi.fn(), vi.fn()];
const server = 'http://sysa.example/erp/';

const entry = (title: string, more: Partial<HomeEntry> = {}): HomeEntry => ({ title, url: title, ...more });
const documentOf = (chome?: HomeRecord, header = {}): PageDocument => ({
  header: { status: 0, ...header },
  body: { model: 'chome', chome: chome as Record<string, unknown> | undefined },
});
const full: HomeRecord = {
  title: '远岫精工',
  header: { uitype: 'icos', icos: [entry('a'), entry('b')] },
  areas: [
    { uitype: 'list', rowitem: [entry('old')] },
    { uitype: 'icos', icos: [entry('c')] },
    { uitype: 'chart' },
    { uitype: 'list', rowitem: [entry('d')] },
  ],
  footer: { icos: [entry('e')] },
};

let fake: FakePage;
let page: ManagerHome;

function open(qvml = documentOf(full), language?: string) {
  const url = `${server}sysn/home.ashx`;
  fake = openFakePage(
    { qvml: { ...qvml, url }, url, qvmodel: 'home', qvaction: '' },
    { hosturl: `${server}sysa` },
  );
  Object.assign(ui, { CQVMLPageHandle: route, toast });
  window.languageObj = language ? { languageType: language } : {};
  page = new ManagerHome();
  page.start();
  document.dispatchEvent(new Event('plusready'));
}

beforeEach(() => {
  vi.resetAllMocks();
  posted.mockResolvedValue(documentOf());
  open();
});

const titles = (entries: HomeEntry[]) => entries.map(({ title }) => title).join('');

describe('what the page shows', () => {
  test('follows the newest document that has a home', () => {
    expect([document.title, titles(page.headerIcons), titles(page.groups.flat())]).toEqual([
      '远岫精工',
      'ab',
      'c',
    ]);
    expect(titles([...page.rows, ...page.footer])).toBe('de');
    page.pageReady(documentOf());
    expect(page.title).toBe('远岫精工');
    page.pageReady(documentOf({ header: { uitype: 'text', textitem: [{ text: 12 }] } }));
    expect([page.headerIcons, page.groups, page.rows, page.footer]).toEqual([[], [], [], []]);
    expect(page.headerTexts).toEqual([{ text: 12 }]);
  });

  test.each([
    [['small', 'big', 'small'], [3]],
    [
      ['small', 'big', 'small', 'big'],
      [2, 2],
    ],
    [
      ['big', 'small', 'small', 'big'],
      [3, 1],
    ],
    [[], []],
  ])('header texts %j stand in columns of %j', (types, columns) => {
    page.headerTexts = types.map((texttype) => ({ text: 1, texttype }));
    expect(page.figures.map(({ length }) => length)).toEqual(columns);
  });

  test.each([
    ['comico', 1, undefined, 'comico-item'],
    ['longico', 2, 'cn', 'longico-item'],
    ['comico', 3, 'cn', 'comico-item1'],
    ['comico', 2, 'en', 'comico-item-en'],
    ['longico', 7, 'en', 'longico-item1-en'],
  ])('%s in a group of %i, language %s: %s', (icotype, size, language, style) => {
    open(undefined, language);
    expect(page.tileStyle(entry('', { icotype }), Array(size))).toBe(style);
  });

  test.each([
    [undefined, '', ''],
    [0, '', ''],
    ['0', '', ''],
    [99, '99', '共99单'],
    ['100', '99+', '共100单'],
  ])('a count of %j: badge "%s", end of a row "%s"', (number, badge, total) => {
    expect(page.badge(entry('', { number }))).toBe(badge);
    expect(page.total(entry('', { number, unit: '单' }))).toBe(total);
  });
});

describe('a tap on an entry', () => {
  test('opens its server page', async () => {
    await page.toPage(entry('SYSN/view/Subscription.ashx?a=1'));
    const url = `${server}SYSN/view/Subscription.ashx?a=1`;
    expect(lastRequest()).toMatchObject({ url, model: 'home', pairs: [['ClientHostUrl', server]] });
    expect(route).toHaveBeenCalledWith(documentOf(), url, posted.mock.lastCall?.[1]);

    posted.mockRejectedValue('没有权限');
    await page.toPage(entry('x'));
    expect(route).toHaveBeenCalledTimes(1);
  });

  test('goes to the equipment server from its pages', async () => {
    open(documentOf(full, { ismes: true }));
    await page.toPage(entry('../andon/../list'));
    expect(posted.mock.lastCall?.[0]).toBe(`${server}extrasys/mesb/andon/../list`);
  });

  test('runs the only command that there is', async () => {
    await page.toPage(entry('script:alert'));
    expect(page.cardMenuShown).toBe(false);
    await page.toPage(entry('script:App_Sys'));
    expect(page.cardMenuShown).toBe(true);
    // The phone's back key closes the menu, not the home.
    const back = new KeyboardEvent('keydown', { key: 'Escape', cancelable: true });
    expect([document.dispatchEvent(back), page.cardMenuShown]).toEqual([false, false]);
    expect(posted).not.toHaveBeenCalled();
  });

  test.each([
    ['x.ashx?contractid=12&hasmodule=1', { contractid: '12', hasmodule: '1' }],
    ['x.ashx?ord=7', { contractid: '7', hasmodule: 0 }],
    ['x.ashx', undefined],
  ])('opens the production tracking of %s', async (url, data) => {
    const create = vi.fn();
    fake.host.webview.create = create;
    await page.toPage(entry('', { url, action: '_board' }));
    const opened = ['../view/produce/pg-home.html', expect.stringMatching(/^sub_\d+$/), { zindex: 1111 }];
    expect(create.mock.calls).toEqual(data ? [[...opened, { data }]] : []);
    expect(posted).not.toHaveBeenCalled();
  });
});

test('asks for its document again when another page has changed something', async () => {
  posted.mockResolvedValue(documentOf({ title: 'new' }));
  for (const message of ['onRefreshMessage', 'onRefreshMessageFromBill']) {
    page.title = 'old';
    app.sendMessage(message);
    app.MessagePoll.TryRecSystemMessage();
    await vi.waitFor(() => expect(page.title).toBe('new'));
  }
  // Taps needn't wait for it.
  expect(posted).toHaveBeenLastCalledWith(`${server}sysn/home.ashx`, expect.anything(), { unguarded: true });
  expect(lastRequest().model).toBe('home');

  // Of two answers that change places, the newer one stays.
  const answers: ((answer: PageDocument) => void)[] = [];
  posted.mockImplementation(() => new Promise((resolve) => void answers.push(resolve)));
  const refreshes = [page.refresh(), page.refresh()];
  answers[1]!(documentOf({ title: 'newest' }));
  answers[0]!(documentOf({ title: 'older' }));
  await Promise.all(refreshes);
  expect(page.title).toBe('newest');
});

/** The host answers the scan for a person's form. */
async function scan(answer: object) {
  page.__sys_doscan(1, 2);
  const [id, notice] = fake.sent() as [string, string];
  expect(JSON.parse(notice).msg).toContain('扫描个人名片');
  fake.answer(id, answer);
  await new Promise((done) => void setTimeout(done));
}

describe('a business card', () => {
  test('is there for the form that opens, and only for it', async () => {
    const card = { type: 2, result: { name: ["O'Neil"] } };
    const seen: unknown[] = [];
    posted.mockImplementation(async (url) => void seen.push(url, window.ScanObject));
    await scan({ message: `{name: ['O\\'Neil']}` });
    expect(seen).toEqual([`${server}b`, card]);
    expect(JSON.parse(fake.store.scanCardData!)).toEqual(card);
    expect(window.ScanObject).toBeNull();
  });

  test.each([
    { status: 9, message: 3 },
    { message: 'err:blurred' },
    { message: '{a:[1]}' },
    { message: 'alert(document)' },
  ])('that the host could not read says so: %j', async (answer) => {
    await scan(answer);
    expect(toast).toHaveBeenCalledWith(expect.stringContaining('该名片无法识别'));
    expect([posted.mock.calls, fake.store.scanCardData]).toEqual([[], undefined]);
  });
});
