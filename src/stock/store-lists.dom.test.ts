import { beforeEach, expect, test, vi } from 'vitest';
import { listHooks } from '@/cards/list-script';
import { listOf, openList, posted } from '@/list/fake-list';
import { valueOf } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void vi.mocked(post).mockReset());

/** A row of a store list: its items by their places, and the columns that tell how far it is packed. */
function rowOf(items: Record<number, object>, packing: (string | number)[] = []): PageDocument {
  const names = ['needpack', 'needpackcount', 'packedcount'].slice(0, packing.length);
  const layout = { fields: Array.from({ length: 12 }, (_, at) => items[at] ?? { text: '' }) };
  const table = { cols: [...names, 'opens'].map((id) => ({ id })), rows: [[...packing, '_url']], layout };
  return { header: {}, body: { source: { table } } };
}

async function cardOf(list: 'kuin' | 'kuout' | 'sent', answer: PageDocument) {
  if (list === 'kuin') await import('./scripts/view/storemanage/kuin/list');
  else if (list === 'kuout') await import('./scripts/view/storemanage/kuout/list');
  else await import('./scripts/view/storemanage/sent/list');
  const { page } = openList(answer, { report: { listview: undefined } });
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  return { page, card: page.list[0]! };
}

const button = { text: '出库', url: 'out.asp', action: '{@opens}' };

// The scripts publish themselves when they are loaded, so the cases of each list stand together.
test.each<['kuin' | 'kuout', string, (string | number)[], string[], buttons: number]>([
  ['kuin', '待入库', [], ['待入库'], 1],
  ['kuin', '待入库', [1, 5, 0], ['待入库', '待打包'], 1],
  ['kuin', '待入库', [1, 5, 2], ['待入库', '部分打包'], 1],
  ['kuin', '待入库', [1, '5', '5'], ['待入库', '已打包'], 1],
  ['kuin', '待入库', [0, 5, 2], ['待入库'], 1],
  ['kuin', '已入库|x', [1, 5, 2], ['已入库', 'x'], 1],
  ['kuout', '待发货', [1, 5, 0], ['待打包'], 0],
  ['kuout', '待发货', [1, 5, 2], ['部分打包'], 1],
  ['kuout', '待发货', [1, 5, 5], ['待发货'], 1],
  ['kuout', '待出库', [1, 5, 2], ['待出库', '部分打包'], 1],
  ['kuout', '待出库', [1, 5, ''], ['待出库', '待打包'], 1],
])('%s: goods that are %s and packed %j', async (list, status, packing, tags, buttons) => {
  const { card } = await cardOf(list, rowOf({ 6: { text: status }, 10: button }, packing));
  expect([card.status.map(({ text }) => text), card.buttons.length]).toEqual([tags, buttons]);
});

test('goods that are sent can be followed on their way', async () => {
  const items = {
    0: { text: 'a' },
    4: { text: '3', caption: 'x' },
    5: button,
    6: { ...button, caption: 'y' },
  };
  const { card } = await cardOf('sent', rowOf(items));
  expect(card).toMatchObject({
    headers: [{ text: 'a' }, {}],
    buttons: [{ text: '物流追踪', type: 'link' }],
    fields: [{ caption: '应发时间', text: '3' }],
  });
  expect(card.buttons).toHaveLength(1);
  const { card: other } = await cardOf('sent', rowOf({ 4: { text: '3', type: 'link' } }));
  expect(other.fields).toEqual([]);
});

test('a move shows what the rules of its columns let through, whatever texts they compare', async () => {
  await import('./scripts/view/stock/pages/kumovemanage/kumovelist');
  const rules = ["@state=='已完成'?'none':'readonly'", "@lacking==''?'none':''", 'none', "@ord>5?'none':''"];
  const headers = rules.map((v, place) => ({
    dbname: `x${place}`,
    title: `${place}`,
    dynattributes: [{ n: 'display', v }],
  }));
  const list = (state: string) =>
    listOf([['a', 'b', 'c', 'd', state, 5]], [...headers, { dbname: 'state' }, { dbname: 'ord' }]);
  const shown = async (state: string) => {
    const { page } = openList(list(state));
    await vi.waitFor(() => expect(page.list).toHaveLength(1));
    return page.list[0]!.fields.map(({ text }) => text).join('');
  };
  expect([await shown('已完成'), await shown('待审批')]).toEqual(['d', 'ad']);
});

test('what is in stock is searched for by a label', async () => {
  await import('./scripts/view/storemanage/store/list');
  const { page } = openList(rowOf({}), { report: { listview: undefined, caption: '库存查看' } });
  expect(page.tableClass).toBe('grayBg');
  const scan = vi.fn<typeof window.LoadBillScanfBox>();
  window.LoadBillScanfBox = scan;
  listHooks().searchScanPage!(undefined);
  expect(scan.mock.lastCall![0]).toEqual({ noSdsr: true, title: '库存查看' });
  const take = scan.mock.lastCall![1]!;
  window.GB2312ToUtf8 = (text, use) => use(`x\r\n流水号：${text}`);
  posted.mockResolvedValue(rowOf({}));
  take('7');
  expect([page.searchData.val, valueOf('searchKey')]).toEqual(['流水号：7', '流水号：7']);
  take('http://a/view.asp?V8');
  expect([page.searchData.val, valueOf('searchKey')]).toEqual(['流水号：7', 'QrUrl=V8']);
});
