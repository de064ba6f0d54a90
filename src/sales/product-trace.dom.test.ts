import { beforeEach, expect, test, vi } from 'vitest';
import { listHooks } from '@/cards/list-script';
import { listOf, openList, posted, titles } from '@/list/fake-list';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { ColumnHeader } from '@/shell/page-document';
import { post } from '@/shell/requests';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void vi.mocked(post).mockReset());

const hiddenUnless = (v: string) => [{ n: 'display', v: `${v}?'':'hidden'` }];

const headers: ColumnHeader[] = [
  { dbname: 'Title', title: '主题', mobileui: { linkurl: 'Doc.ashx?id={@Id}', linkpower: 'power' } },
  { dbname: 'Status', title: '状态' },
  { dbname: 'num', title: '数量', dbtype: 'number', unit: '@unit' },
  { dbname: 'money', title: '金额', dbtype: 'money', fronttext: '@sign' },
  { dbname: 'note', title: '备注', dynattributes: hiddenUnless("'@Status'=='it\\'s'||@open==1") },
  { dbname: 'url', title: '操作' },
  { dbname: 'kszs', title: '开始追溯', mobileui: { linkurl: 'Trace.ashx?id={@Id}' } },
  ...['Id', 'unit', 'sign', 'open', 'power', 'Fromtype', 'start'].map((dbname) => ({ dbname })),
];
const row = ['order', '已审批|x', 3, '', 'n', 'button:[改,@open][删,@open&&@Id]', '<b>x</b>', 5, '件', '￥'];

async function openTrace(...rows: unknown[][]) {
  await import('./scripts/view/sales/product/productlifecyclemobilelist');
  const list = openList(listOf(rows as never, headers), { report: { sstabs: [{ url: 'Tab.ashx' }] } });
  Bill.dot = { number: 1, money: 2 };
  await vi.waitFor(() => expect(list.page.loadState).toBe('there'));
  return list;
}

test('a row shows a document that the product has been through', async () => {
  const { page } = await openTrace([...row, 1, 0, 99, ' <i>开始</i> '], [0, ...row.slice(1), 0, 1, 1, '']);
  const [card, other] = page.list;
  expect(page.searchData.canScan).toBe(true);
  expect(card).toMatchObject({
    headers: [{ text: 'order' }],
    status: [{ text: '已审批' }],
    fields: [{ text: '3.0 件' }, { text: '￥ 0.00' }, { text: 'n' }],
    buttons: [
      { text: '改', itemId: 5 },
      { text: '删', url: 'callback' },
      { text: '开始', url: 'Trace.ashx?id=5' },
    ],
    sourceData: { url: 'Doc.ashx?id=5', hasPower: 0 },
  });
  expect(other).toMatchObject({
    headers: [{ text: '0' }],
    fields: [{}, {}],
    buttons: [{ text: '开始追溯' }],
  });
});

const found = (title: string) => {
  const list = JSON.stringify(listOf([[title, ...row.slice(1), 1, 1]], headers));
  return { body: { callback: { scripttext: `var __js_v_vr1=${list};` } } };
};

/** Opens the camera: the document that lies over it, and what takes a code. */
async function openScan() {
  const scan = vi.fn<typeof window.LoadBillScanfBox>();
  window.LoadBillScanfBox = scan;
  posted.mockResolvedValueOnce({ body: { bill: {} } });
  listHooks().searchScanPage!(undefined);
  await vi.waitFor(() => expect(scan).toHaveBeenCalled());
  return scan.mock.lastCall!;
}

test('a scanned code shows where its product has been', async () => {
  const { page } = await openTrace([...row, 1, 1, 1, '']);
  const [document, take] = await openScan();
  expect(document.body?.bill).toMatchObject({ hasManualInput: '0' });

  let answerFirst!: (answer: unknown) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
  take!('1');
  posted.mockResolvedValueOnce(found('second'));
  take!('2');
  expect([lastRequest().url, valueOf('__currcodetext')]).toEqual([
    'http://erp/sysn/view/sales/product/Tab.ashx',
    '2',
  ]);
  await vi.waitFor(() => expect(titles(page)).toEqual(['second']));
  answerFirst(found('first'));
  posted.mockResolvedValueOnce({ body: { callback: { scripttext: 'ui.toast("没有")' } } });
  take!('3');
  await vi.waitFor(() => expect(posted.mock.results).toHaveLength(5));
  await Promise.resolve();
  expect(titles(page)).toEqual(['second']);

  await page.toOtherPage(page.list[0]!.buttons[0]!);
  expect(valueOf('currrowdata')).toContain('second');
});

test('so it does where the list itself has failed to come', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page } = await openTrace([...row, 1, 1, 1, '']);
  posted.mockRejectedValueOnce('no');
  await page.search('x');
  expect(page.loadState).toBe('failed');
  const [, take] = await openScan();
  posted.mockResolvedValueOnce(found('first'));
  take!('1');
  await vi.waitFor(() => expect([page.loadState, titles(page)]).toEqual(['there', ['first']]));

  const none = 'var __js_v_vr1={"headers":null,"rows":null};';
  posted.mockResolvedValueOnce({ body: { callback: { scripttext: none } } });
  take!('2');
  await vi.waitFor(() => expect(titles(page)).toEqual([]));
});
