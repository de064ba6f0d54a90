import { beforeEach, describe, expect, test } from 'vitest';
import { applicationRoot, clientHostUrl, isOwnServer, serverOrigin } from './addresses';
import { type FakePage, openFakePage } from './fake-page';

const server = 'http://erp.example';
let page: FakePage;

const listview = (extinfos: object) => ({ headers: [], rows: [], extinfos });

test.each([
  ['http://erp.example/sysa', 'http://erp.example/', 'http://erp.example/'],
  ['http://erp.example:80/app/sysa', 'http://erp.example:80/app/', 'http://erp.example:80/app/'],
  ['http://erp.example/sysa/', 'http://erp.example//', 'http://erp.example//'],
  ['http://sysa.example/sysa', 'http://sysa.example/', 'http://sysa.example/'],
  ['http://sysa/mysysa/sysa', 'http://sysa/mysysa/', 'http://sysa/mysysa/'],
  ['http://erp.example/SYSA', 'http://erp.example/SYSA', 'http://erp.example/'],
  ['http://erp.example/sysn', 'http://erp.example/sysn', 'http://erp.example/'],
  ['http://erp.example/app', 'http://erp.example/app', 'http://erp.example/app/'],
  [null, '', ''],
])('the host URL %s', (hosturl, forServer, root) => {
  openFakePage({}, { hosturl });
  expect([clientHostUrl(), applicationRoot()]).toEqual([forServer, root]);
  expect(serverOrigin()).toBe(hosturl ? hosturl.split('/').slice(0, 3).join('/') : '');
});

test('the company’s own servers', () => {
  openFakePage({}, { hosturl: `${server}/sysa`, mesb: 'http://mes.example:81/mesb' });
  expect([`${server}/x`, `${server}:80`, 'http://mes.example:81/y'].every(isOwnServer)).toBe(true);
  const others = [
    'https://erp.example/sysa',
    'http://erp.example.org/',
    'http://mes.example/mesb',
    'http://[',
  ];
  expect(others.some(isOwnServer)).toBe(false);
});

describe('the envelope', () => {
  beforeEach(() => void (page = openFakePage({}, { hosturl: `${server}/sysa`, session: 's1' })));
  const first = { id: 'ClientHostUrl', val: `${server}/` };

  test('carries values in their order, and empty ones as empty text', () => {
    const text = window.getParams(
      { a: 0, b: false, c: '', d: 'x', e: 5, f: [1] },
      'bill',
      'init',
      'Save',
      't',
    );
    expect(
      text.startsWith('{"model":"bill","action":"init","cmdkey":"Save","cmdtxt":"t","session":"s1","datas":'),
    ).toBe(true);
    expect(JSON.parse(text).datas).toEqual([
      first,
      { id: 'a', val: '' },
      { id: 'b', val: '' },
      { id: 'c', val: '' },
      { id: 'd', val: 'x' },
      { id: 'e', val: 5 },
      { id: 'f', val: [1] },
    ]);
    const ordered = new Map([
      ['z', 1],
      ['7', 2],
    ]);
    expect(JSON.parse(window.getParams(ordered)).datas.slice(1)).toEqual([
      { id: 'z', val: 1 },
      { id: '7', val: 2 },
    ]);
  });

  test('names nothing that is missing, and ends with what the list carries along', () => {
    page.store.session = null;
    for (const nothing of [[], '', null] as const)
      expect(JSON.parse(window.getParams(nothing, ''))).toEqual({ session: null, datas: [first] });
    window.newApp = { lvwData: { listview: listview({ b: 2 }) } };
    expect(JSON.parse(window.getParams({ a: 1 })).datas[2]).toEqual({ id: 'extinfos', val: '{"b":2}' });
    window.newApp.listview = listview({ a: 1 });
    expect(JSON.parse(window.getParams()).datas[1]).toEqual({ id: 'extinfos', val: '{"a":1}' });
  });
});

/** Opens a page that shows the server page at this path. */
const openAt = (path: string, virpath?: string) => {
  const qvml = { header: { virpath }, body: {}, url: server + path };
  page = openFakePage({ qvml }, { hosturl: `${server}/sysa` });
};
const up = (steps: number) => '../'.repeat(steps);

describe('getvirurl', () => {
  const price = '/erp/sysn/view/sales/price/Price.ashx';

  test.each<
    [what: string, page: string, virpath: string | undefined, url: string | undefined, result: string]
  >([
    ['the page itself', '/sysa/sysn/x.ashx?a=1', up(1), undefined, '//sysn/x.ashx?a=1'],
    ['a query alone', '/sysn/x.ashx', up(1), '?b=2', '/sysn/x.ashx?b=2'],
    [
      'a page beside it',
      `${price}?ord=1`,
      up(4),
      'List.ashx?d=2024/05/01',
      '/erp/sysn/view/sales/price/List.ashx?d=2024/05/01',
    ],
    ['steps up', price, up(4), '../contract/Add.ashx', '/erp/sysn/view/sales/contract/Add.ashx'],
    ['a script address', price, up(4), 'script:../x.ashx', '/erp/sysn/view/sales/x.ashx'],
    [
      'folders of the page',
      `${price}?ord=1`,
      up(4),
      'sysn/view/sales/contract/C.ashx',
      '/erp/price/sysn/view/sales/contract/C.ashx',
    ],
    [
      'a path from the root',
      '/erp/app/view/a/Price.ashx',
      up(3),
      'SYSN/json/x.ashx',
      '/erp/SYSN/json/x.ashx',
    ],
    ['too many steps up', price, up(4), `${up(6)}SYSN/view/x.ashx`, '/erp/SYSN/view/x.ashx'],
    [
      'a page with slashes in its query',
      `${price}?d=2024/05/01`,
      up(4),
      'x.ashx',
      '/erp/sysn/view/sales/price/x.ashx',
    ],
    ['no virtual path', price, undefined, 'sysn/view/x.ashx', '/sysn/view/x.ashx'],
    ['no virtual path, a name', price, undefined, 'x.ashx', '/erp/sysn/view/sales/price/x.ashx'],
  ])('%s', (_what, path, virpath, url, result) => {
    openAt(path, virpath);
    expect(window.getvirurl(url)).toBe(server + result);
  });

  test('takes whole addresses as they are, and another base', () => {
    openAt(price, up(4));
    expect(window.getvirurl('x?back=HTTPS://a.example/../b')).toBe('x?back=HTTPS://a.example/../b');
    expect(window.getvirurl('y.ashx', 'http://sysa.example/sysa/sysn/a/b.ashx')).toBe(
      'http://sysa.example/sysn/a/y.ashx',
    );
  });

  test('a host name is no folder', () => {
    openAt('/view/Price.ashx', up(1));
    expect(window.getvirurl('erp/List.ashx', 'http://erp/sysn/a/b.ashx')).toBe(
      'http://erp/sysn/a/erp/List.ashx',
    );
    expect(window.getvirurl('', 'http://oldsysa/sysn/a.ashx')).toBe('http://oldsysa/sysn/a.ashx');
  });

  test('a document without an address takes that of its web view', () => {
    const qvml = { header: { virpath: '../' }, body: {} };
    openFakePage({ qvml, url: `${server}/sysn/a.ashx` }, {});
    expect(window.getvirurl('b.ashx')).toBe(`${server}/sysn/b.ashx`);
    expect(window.host?.webview.currentWebview()).toHaveProperty('qvml.url', `${server}/sysn/a.ashx`);
  });
});
