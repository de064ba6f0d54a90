import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, languageText, openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { startEntryPage } from './entry-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const route = vi.fn();
const answer = { header: { status: 0 }, body: {} } as PageDocument;
const branded = { AppId: 'com.qvhrw.ledgerly' };

let fake: FakePage;

function open(store: FakePage['store'] = {}) {
  fake = openFakePage({}, { hosturl: 'http://erp.example/sysa', ...store });
  ui.CQVMLPageHandle = route;
  startEntryPage();
}

beforeEach(() => {
  vi.resetAllMocks();
  route.mockResolvedValue(true);
  posted.mockResolvedValue(answer);
  open();
});

/** Picture, its width, and the text below. */
function shown() {
  const image = document.querySelector<HTMLImageElement>('#loading-gif')!;
  const text = document.querySelector('#span-tips')!.textContent;
  return [image.src.replace(/.*assets\/img\//, ''), image.style.width, text];
}

const loading = ['gif_loading.gif', '4.2rem', '数据正在为您准备中'];

test('a server page opens over the entry page', async () => {
  expect(shown()).toEqual(loading);
  await window.initBrige('http://erp.example/home.ashx', { datas: [{ id: 'a', val: 1 }] });
  const url = 'http://erp.example/home.ashx';
  expect(lastRequest()).toEqual({
    url,
    options: { loadingAnim: 0 },
    pairs: [
      ['a', 1],
      ['ClientHostUrl', 'http://erp.example/'],
    ],
    values: expect.anything(),
  });
  expect(route).toHaveBeenCalledWith(answer, url);
  expect(shown()).toEqual(loading);
});

test('a page of the client opens at once', async () => {
  const create = vi.fn();
  fake.host.webview.create = create;
  await window.initBrige('view/about.html', { datas: [] });
  expect(create.mock.calls).toEqual([['view/about.html', '', { zindex: 2 }]]);
  expect(posted).not.toHaveBeenCalled();
});

test('tips are in the stored language', async () => {
  open({ language: languageText({ 数据正在为您准备中: 'Preparing your data' }) });
  await window.initBrige('x', { datas: [] });
  expect(shown()[2]).toBe('Preparing your data');
});

const noNetwork = '网络不太顺畅,请检查网络连接';
const failed = '访问不太顺畅，请稍后再试';

test.each<[string, () => void, typeof branded | object, string[]]>([
  [
    'no network',
    () => posted.mockRejectedValue(new Error('Network Error')),
    {},
    ['icon_net_error.png', '8.2rem', noNetwork],
  ],
  [
    'a time-out',
    () => posted.mockRejectedValue(new Error('timeout of 60000ms')),
    {},
    ['tui-sp.png', '4.2rem', failed],
  ],
  [
    'a refusal without a message',
    () => posted.mockRejectedValue(undefined),
    branded,
    ['tui-sp.png', '2.5rem', failed],
  ],
  [
    'an answer that opens nothing',
    () => route.mockResolvedValue(false),
    {},
    ['tui-sp.png', '4.2rem', failed],
  ],
  ['a failing router', () => route.mockRejectedValue(new TypeError()), {}, ['tui-sp.png', '4.2rem', failed]],
])('%s shows the failure, and ends the session of the construction tasks', async (_, fail, store, screen) => {
  open({ ...store });
  fail();
  await window.initBrige('http://erp.example/home.ashx', { datas: [] });
  expect(shown()).toEqual(screen);
  expect(fake.asked()).toEqual([]);
  await window.initBrige('Construction/ConstructionMobileTaskList.ashx?a=1', { datas: [] });
  expect(fake.asked()).toEqual([['logOut', screen[2]]]);
});
