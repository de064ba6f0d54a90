/*
 * Runs the tree picker on a fake window, from the document it opens with to the answer it gives.
 * The open helper builds the window, puts spies on closing and sending, mounts the page and shows
 * it; the tests then tap nodes or search and read the spies. These spies are shared by the tests,
 * so they are reset at every opening. The last test mounts the node component alone.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { mount } from '@vue/test-utils';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { allRequests } from '@/shell/fake-post';
import { mountPage } from '@/shell/page';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow, type WindowExtras } from '@/shell/surface';
import type { Tree, TreeNode } from './tree';
import { TreePicker } from './tree-picker';
import TreeNodes from './TreeNodes.vue';

// Only post is replaced; the rest of the module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
let now = Date.now();
beforeEach(() => {
  // Long after the last test, whose page may have been closing.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
  posted.mockReset();
});
afterAll(() => void vi.useRealTimers());

const node = (text: string, ...nodes: TreeNode[]): TreeNode => ({ text, value: text, nodes });
/**
 * The first root holds a branch and a leaf, so a page that hides the root shows 原料仓 and 外仓, and
 * one that shows roots has 公司 and 分公司.
 */
const tree = (): Tree => ({
  nodes: [node('公司', node('原料仓', node('五金')), node('外仓')), node('分公司')],
});
const picker = (title: string, field: object = { tree: tree() }) => ({
  ui: { title },
  groups: [{ fields: [field] }],
});

let fake: FakePage;
const [sent, close] = [vi.fn(), vi.fn()];

function open(body: PageDocument['body'], extras: WindowExtras = {}): TreePicker {
  const url = extras.url ?? 'http://erp/tree.ashx?cbName=link1';
  // The address goes into the window and into the document: show() reads the query from the first
  // and looks for pages with several roots in the second.
  fake = openFakePage({ qvml: { header: {}, body, url }, ...extras, url }, { hosturl: 'http://erp/sysa' });
  currentWindow()!.close = close;
  app.sendMessage = sent;
  sent.mockReset();
  close.mockReset();
  const page = mountPage(new TreePicker(), { render: () => null });
  // Called directly, since start() would wait for "plusready".
  page.show();
  return page;
}

const names = ({ nodes }: TreePicker) => nodes.map(({ text }) => text);

test.each<[string, string[], string, PageDocument['body'], string?]>([
  ['of a source', ['原料仓', '外仓'], '选择人员', { source: { trees: tree() } }],
  ['of the first field', ['原料仓', '外仓'], '仓库选择', { bill: picker('仓库选择') }],
  [
    'of the second field for departments',
    ['原料仓', '外仓'],
    '所属部门',
    { bill: { ui: { title: '所属部门' }, groups: [{ fields: [{}, { tree: tree() } as object] }] } },
  ],
  [
    'of the second group under other titles',
    ['原料仓', '外仓'],
    '其他',
    {
      bill: { ui: { title: '其他' }, groups: [{ fields: [] }, { fields: [{ source: { trees: tree() } }] }] },
    },
  ],
  [
    'with several roots',
    ['公司', '分公司'],
    '选择区域',
    { source: { trees: tree() } },
    'http://erp/area_list.asp',
  ],
  ['that is missing', [], '选择', { bill: { ui: { title: '选择' } } }],
])('shows the tree %s', (_, nodes, title, body, url) => {
  // prettier-ignore
  const page = open(body, { url });
  expect([names(page), page.title, page.canSearch]).toEqual([nodes, title, title === '仓库选择']);
});

test('a tap opens a branch, or answers the page that asked', () => {
  // The name in querystring wins over the "link1" in the address, so the answer goes out as
  // "filter1".
  const page = open({ bill: picker('仓库选择') }, { querystring: { cbName: 'filter1' } });
  const [branch, leaf] = page.nodes;
  page.checkChange(branch!);
  expect([branch!.expandNodes, sent.mock.calls]).toEqual([true, []]);
  // The tap opened the branch without changing allClosed, so the first call opens it once more and
  // only the second closes it. The leaf never gets expandNodes.
  page.zhankai();
  page.zhankai();
  expect([branch!.expandNodes, leaf!.expandNodes]).toEqual([false, undefined]);
  page.checkChange(leaf!);
  // A second tap on the leaf must neither send nor close again.
  page.checkChange(leaf!);
  expect(sent.mock.calls).toEqual([
    ['filter1', { text: '外仓', value: '外仓', nodes: [], cbModel: 'radioCb' }],
  ]);
  expect(close).toHaveBeenCalledTimes(1);
});

test('a native screen gets the node from the host', () => {
  // "userList" in the address makes the roots show, which is why the second node is 分公司;
  // "fromPage" sends the choice to the host.
  const url = 'http://erp/userList.ashx?fromPage=native&isSingle=1&cbName=link1';
  const page = open({ bill: picker('选择人员') }, { url });
  fake.asked();
  page.checkChange(page.nodes[1]!);
  expect(fake.asked()).toEqual([['personBack', { text: '分公司', value: '分公司', nodes: [] }]]);
  expect([sent.mock.calls.length, close.mock.calls.length]).toEqual([0, 1]);
});

test('a search shows what the server finds, open where the tree was; a failure leaves the tree', async () => {
  const page = open({ bill: picker('仓库选择') });
  // Sets allClosed to false, so the nodes found later are copied with their branches open.
  page.zhankai();
  page.key = '五金';
  const found = { nodes: [node('公司', node('原料仓', node('五金')))] };
  posted.mockResolvedValueOnce({ header: {}, body: { bill: picker('', { tree: found }) } });
  // Any key but Enter is ignored, so one request is expected below.
  page.searchKey({ key: 'a' } as KeyboardEvent);
  page.searchKey({ key: 'Enter' } as KeyboardEvent);
  // searchKey does not hand back the promise of its search, so the test waits for the single node
  // found to replace the two.
  await vi.waitUntil(() => names(page).length === 1);
  expect(allRequests().map(({ url, pairs }) => [url, pairs.slice(1)])).toEqual([
    [
      'http://erp/tree.ashx?cbName=link1',
      [
        ['b_f_sv_searchkey', '五金'],
        ['__msgid', 'SearchTreeStore'],
      ],
    ],
  ]);
  expect(page.nodes[0]!.expandNodes).toBe(true);
  // The first search fails and the second is answered without a tree; both must leave 原料仓 in
  // place.
  posted.mockRejectedValueOnce('no connection').mockResolvedValueOnce({ header: {}, body: {} });
  await page.search();
  await page.search();
  expect(names(page)).toEqual(['原料仓']);
});

test('the nodes below an open branch hand their taps up', async () => {
  const datas = [{ ...node('a', node('b')), expandNodes: true }, node('c')];
  const view = mount(TreeNodes, { props: { datas } });
  expect(view.text()).toBe('abc');
  // The open branch puts its child between the two top nodes, so button 1 is "b".
  await view.findAll('button')[1]!.trigger('click');
  expect(view.emitted('tree-check-change')).toEqual([[datas[0]!.nodes[0]]]);
});
