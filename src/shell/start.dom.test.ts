import { beforeEach, expect, test, vi } from 'vitest';
import type { FakePage } from './fake-page';
import { privateScriptPath } from './start';

test.each([
  [
    'SYSN/view/finace/Pages/MobilePhone/Expenses/DetailInfoAdd.ashx?ord=5',
    'assets/js/view/finace/pages/mobilephone/expenses/detailinfoadd',
  ],
  ['http://h/sysa/mobilephone/moneyback/list.asp?sort=1', 'assets/js/view/moneyback/list'],
  ['http://h/extrasys/mesb/navigation/getFaultDetail?id=3', 'assets/js/view/navigation/getfaultdetail'],
  ['http://h/mes/appandenglongterm/LongTermInsert?id=1', 'assets/js/view/appandenglongterm/longterminsert'],
  ['http://h/sysc/view/a/B.ashx', 'assets/js/groupsjituan/a/b'],
  ['http://h/sysn/view/a.ashx?back=sysa/json/b.ashx', 'assets/js/view/a'],
  ['http://h/sysn/view', ''],
  ['http://h/other/a.ashx', ''],
  ['http://h/sysn/view/../../../evil.ashx', ''],
  ['http://h/sysn/view/%2e%2e/%2E%2E/evil.ashx', ''],
])('the private script of %s', (url, path) => {
  expect(privateScriptPath(url)).toBe(path);
});

let openFakePage: typeof import('./fake-page').openFakePage;
beforeEach(async () => {
  // A page starts only once.
  vi.resetModules();
  delete window.onPageInit;
  ({ openFakePage } = await import('./fake-page'));
});

async function start(hosturl: string | null): Promise<FakePage> {
  const page = openFakePage({}, { hosturl });
  await window.___plusReady();
  return page;
}

test.each([
  ['http://Erp.example/App/SYSA/sysa', 'http://erp.example/app/sysa'],
  ['http://erp.example/sysn/sysa', 'http://erp.example/sysa'],
  ['http://Erp.example/sysa', 'http://Erp.example/sysa'],
  ['http://sysa/sysa', 'http://sysa/sysa'],
])('the stored host URL %s is used as %s', async (hosturl, used) => {
  const { store } = await start(hosturl);
  expect([info.hosturl, store.hosturl]).toEqual([used, used]);
  expect(window.__hosturl).toBe(`${hosturl}/`);
});

test('a page starts once, after its private script, even when that fails to load', async () => {
  const steps: string[] = [];
  const qvml = { header: {}, body: {}, url: 'http://h/sysn/view/a.ashx' };
  // The host has opened the page, with what servers send for nothing.
  openFakePage({ qvml: { ...qvml, body: { callback: null as never } } }, {});
  window.onPageInit = () => steps.push('init');
  window.onPageLoad = () => steps.push('load');
  const started = window.___plusReady();
  expect(window.__currwin).toEqual(qvml);
  expect(info.hosturl).toBe('http://default.example/sysa');
  expect(steps).toEqual([]);
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
  expect(loseScript().getAttribute('src')).toBe('../assets/js/view/a.js');
  await started;
  await window.___plusReady();
  expect(steps).toEqual(['init', 'load']);
  expect(window.__currwin).toBe(window.host!.webview.currentWebview());
});

function loseScript(): HTMLScriptElement {
  const script = [...document.head.querySelectorAll('script')].pop()!;
  script.dispatchEvent(new Event('error'));
  return script;
}

const typed = (type: string) => new Response('', { headers: { 'Content-Type': type } });

test.each([
  ['asks', 'nothing was heard', undefined],
  ['asks', 'the server was busy', new Response('', { status: 503 })],
  ['asks', 'it is there after all', typed('application/javascript')],
  ['begins', 'the host sends its start page for what is missing', typed('text/html')],
])('a page %s where its private script has failed to load, and %s', async (outcome, _, answer) => {
  const fetch = vi.fn(async () => answer ?? Promise.reject(new TypeError()));
  vi.stubGlobal('fetch', fetch);
  openFakePage({ url: 'http://h/sysn/view//b.ashx' });
  const seen: string[] = [];
  window.onPageLoad = () => seen.push('begins');
  ui.confirm = () => new Promise(() => seen.push('asks'));
  void window.___plusReady();
  const script = loseScript();
  await vi.waitFor(() => expect(seen).toEqual([outcome]));
  // The browser has kept the answer under the address that it has asked.
  expect(fetch.mock.calls).toEqual([[script.src, { cache: 'force-cache' }]]);
});

test('a page may begin before its private script, which then brings an `onPageLoad` of its own', async () => {
  const steps: string[] = [];
  openFakePage({ url: 'http://h/sysn/view/a.ashx' });
  window.addScript = (_urls, done) => {
    steps.push('script');
    window.onPageLoad = () => steps.push('own');
    setTimeout(done!);
  };
  window.onPageLoad = () => {
    expect(window.__currwin).toBe(window.host!.webview.currentWebview());
    steps.push('page');
  };
  const { beginBeforeScript } = await import('./start');
  beginBeforeScript();
  document.dispatchEvent(new Event('plusready'));
  await vi.waitFor(() => expect(steps).toContain('own'));
  expect(steps).toEqual(['script', 'page', 'own']);
});

test('a page that has begun before its private script goes on without it', async () => {
  openFakePage({ url: 'http://h/sysn/view/c.ashx' });
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError()));
  window.onPageLoad = () => {};
  const { beginBeforeScript } = await import('./start');
  beginBeforeScript();
  const started = window.___plusReady();
  loseScript();
  await expect(started).resolves.toBeUndefined();
});

test('a page in a deeper folder has no private script', () => {
  document.documentElement.dataset.root = '../../';
  openFakePage({ url: 'http://h/sysn/view/deep.ashx' });
  expect(window.loadPageScript()).toBeUndefined();
  delete document.documentElement.dataset.root;
});

test('a private script may bring a text function of its own', () => {
  openFakePage();
  expect('a.b.c'.ReplaceAll('.', '$&')).toBe('a$&b$&c');
  const { ReplaceAll } = String.prototype;
  Object.assign(String.prototype, { ReplaceAll: () => 'own' });
  expect('a'.ReplaceAll('a', 'b')).toBe('own');
  Object.assign(String.prototype, { ReplaceAll });
});
