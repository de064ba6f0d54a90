/*
 * Opens CheckTree on a fake page with a small tree and checks which nodes are ticked, listed and
 * sent back to the opener. Each test goes through open(), which mounts the page, calls show() and
 * empties the shared record of sent messages, so a test must read that record before it opens
 * another page. Searches run against a mocked post, for which search() queues one reply at a time.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { mountPage } from '@/shell/page';
import type { NodeName, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { WindowExtras } from '@/shell/surface';
import { CheckTree } from './check-tree';
import type { Tree, TreeNode } from './tree';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/**
 * Kept outside the hook so that it grows from test to test, by 100 seconds each time. Only Date is
 * faked; timers still run for real.
 */
let now = Date.now();
// Long after the last test, whose page may have been closing.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) }));
afterAll(() => void vi.useRealTimers());

const node = (text: string, value: string | number, ...nodes: TreeNode[]): TreeNode => ({
  text,
  value,
  nodes,
});
/**
 * Values are numbers but for the text '13', which shows that ticks are matched as text while the
 * answer keeps the type the tree had: '12,13' comes back as [12, '13'].
 */
const tree = (): Tree => ({
  nodes: [
    node('公司', 0, node('采购部', 1, node('李娜', 12), node('王磊', '13')), node('陈晨', 14)),
    node('分公司', 2),
  ],
});
const picker = (title: string, found = tree()) => ({
  bill: { ui: { title }, groups: [{ fields: [{ tree: found } as object] }] },
});
const sent = vi.fn();

/**
 * Once defaultNodes is given, show() ticks by it and ignores defaultVal.
 */
function open(
  body: PageDocument['body'],
  defaultVal?: unknown,
  extras: WindowExtras = {},
  defaultNodes?: NodeName[],
): CheckTree {
  // Servers send null for what they leave out.
  const qvml = { header: { pagesign: null as never }, body, defaultVal, defaultNodes };
  // The extras are spread last, so a test can replace even the url.
  openFakePage({ qvml, url: 'http://erp/tree.ashx?cbName=link1', ...extras }, { hosturl: 'http://erp/sysa' });
  app.sendMessage = sent;
  sent.mockReset();
  const page = mountPage(new CheckTree(), { render: () => null });
  page.show();
  return page;
}

async function search(page: CheckTree, ...found: TreeNode[]): Promise<void> {
  const body = picker('', { nodes: [node('公司', 0, ...found)] });
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body });
  await page.search();
}

test.each([
  ['a text', '12,13'],
  ['numbers', [12, 13]],
  ['texts', ['12', '13']],
])('what the opener holds as %s is ticked, and goes back to it', (_, current) => {
  // The cbName in the address wins over the one in the querystring, hence 'link1' below and not
  // 'other'.
  const page = open(picker('选择人员'), current, { querystring: { cbName: 'other' } });
  expect(page.nodes.map(({ text, nodeChecked }) => [text, nodeChecked])).toEqual([
    ['采购部', true],
    ['陈晨', false],
  ]);
  page.getResult();
  expect(sent.mock.calls).toMatchObject([
    ['link1', { selectDataId: [12, '13'], selectDataName: ['李娜', '王磊'], cbModel: 'checkCb' }],
  ]);
});

test('a department and a colleague with the same number are told apart', () => {
  const people = [
    { ...node('李娜', 12), id: 'w3' },
    { ...node('王磊', 4), id: 'w3' },
  ];
  const departments = [{ ...node('仓库', '4', people[0]!), id: 'w2' }, node('采购部', 5, people[1]!)];
  const body = picker('选择人员', { nodes: [{ ...node('公司', 1, ...departments), id: 'w2' }] });
  // By value alone, 4 would tick both the department 仓库 and the colleague 王磊; the id settles which
  // is meant. A ticked branch answers with its leaves, so the root (w2, 1) gives both people.
  const ticked = (id: string, value: number) => open(body, [value], {}, [{ id, value }]).selectDataName;
  expect([ticked('w2', 4), ticked('w3', 4), ticked('w2', 1)]).toEqual([['李娜'], ['王磊'], ['李娜', '王磊']]);
});

const roots = ({ nodes }: CheckTree) => nodes.map(({ text }) => text);

test('a source shows its roots; other documents what lies below the first', () => {
  expect(roots(open({ source: { trees: tree() } }))).toEqual(['公司', '分公司']);
  const source = { trees: tree() };
  // A source inside a field is not body.source, so the first root gives way to its children, and
  // 分公司, the second root, is not shown. The empty first group must not end the hunt for the tree.
  expect(roots(open({ bill: { groups: [{ fields: [] }, { fields: [{ source }] }] } }))).toEqual([
    '采购部',
    '陈晨',
  ]);
  // A tree without nodes must not count as fully ticked, though a plain every() over an empty list
  // would say so.
  const none = open({ source: { trees: { nodes: null } } });
  none.getResult();
  expect([none.allCheck, sent.mock.calls[0]![1]]).toEqual([
    false,
    { selectData: [], selectDataId: [], selectDataName: [], cbModel: 'checkCb' },
  ]);
});

test('branches and the box for all follow their leaves, and leaves follow them', () => {
  // Only 12 is ticked at first, so 采购部 is not, and the tap on it ticks '13' as well.
  const page = open(picker('选择人员'), '12');
  const [branch, leaf] = page.nodes;
  page.checkChange(branch!);
  expect([branch!.nodeChecked, page.selectDataId, page.allCheck]).toEqual([true, [12, '13'], false]);
  page.checkChange(leaf!);
  expect(page.allCheck).toBe(true);
  page.checkChange(branch!.nodes[0]!);
  expect([branch!.nodeChecked, page.selectDataId]).toEqual([false, ['13', 14]]);
  // The first call ticks all, since 12 was just taken away; the second finds all ticked and clears
  // them.
  page.checkAll();
  page.checkAll();
  expect(page.selectData).toEqual([]);
});

test('of customers, categories are chosen with what lies in them', () => {
  // With this title a branch is listed as soon as one child is ticked: 1 appears because of '13',
  // though 12 is not ticked and neither is the branch.
  const page = open(picker('客户分类'), '13');
  expect(page.selectDataId).toEqual([1, '13']);
  // To look at the chosen ones changes nothing.
  page.showSelectedData();
  // Branch 1 is listed but unticked, so its entry must start as not wanted. Were it wanted,
  // confirming would tick the whole branch and bring in 12.
  page.extraSelectDataChange();
  expect(page.selectDataId).toEqual([1, '13']);
});

test('a search keeps what was chosen; the sheet takes back any of it', async () => {
  const page = open(picker('仓库选择'), '12,14');
  await search(page, node('采购部', 1, node('李娜', 12)));
  // 14 is missing from the reply yet stays chosen, after those shown; allCheck looks at the shown
  // nodes only, so it is true.
  expect([page.selectDataId, page.allCheck, page.title]).toEqual([[12, 14], true, '仓库选择']);
  page.checkAll();
  expect(page.selectDataId).toEqual([14]);
  page.checkAll();
  page.showSelectedData();
  // The second entry is 14. The tap changes just the entry, and the choice follows at
  // extraSelectDataChange().
  page.extraNodeClick(page.entries[1]!);
  expect(page.selectDataId).toEqual([12, 14]);
  page.extraSelectDataChange();
  expect(page.selectDataId).toEqual([12]);
  await search(page);
  expect([page.selectDataId, page.allCheck]).toEqual([[12], false]);
  // Now 14 is shown again but stays unticked, as the sheet took it back, and 12 is listed once
  // although older nodes hold it too.
  await search(page, ...tree().nodes![0]!.nodes);
  expect(page.selectDataId).toEqual([12]);
});
