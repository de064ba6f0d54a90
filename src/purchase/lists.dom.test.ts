import { beforeEach, expect, test, vi } from 'vitest';
import { listOf, openList, posted } from '@/list/fake-list';
import { valueOf } from '@/shell/fake-post';
import type { ColumnHeader } from '@/shell/page-document';
import { post } from '@/shell/requests';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void vi.mocked(post).mockReset());

test('received goods show their states, and links to what the user may see', async () => {
  await import('./scripts/view/buy/shouhuo/mobilegoodslist');
  const order = { dbname: 'order', title: '采购单', mobileui: { linkurl: 'o?id={@id}', linkpower: 'may' } };
  const headers: ColumnHeader[] = [
    { dbname: 'title', title: '主题', mobileui: { linkurl: 'r' } },
    { dbname: 'code', title: '编号' },
    { dbname: 'sjstatusname', title: '状态' },
    order,
    { dbname: 'may' },
    { dbname: 'id' },
    { dbname: 'sjstatusname', title: '状态' },
  ];
  const row = ['<b>a</b>', 'b', '待质检|部分入库', 'CG1'];
  const approved = '已审批|已完成';
  const { page } = openList(
    listOf(
      [
        [...row, 1, 7, approved],
        [...row, 0, 7, ''],
      ],
      headers,
    ),
  );
  await vi.waitFor(() => expect(page.list).toHaveLength(2));
  expect(page.list).toMatchObject([
    {
      headers: [{ text: 'a' }, { text: 'b' }],
      status: [{}, {}, { text: '已审批' }],
      fields: [{ url: 'o?id=7' }],
    },
    { fields: [expect.not.objectContaining({ url: 'o?id=7' })] },
  ]);
  posted.mockResolvedValueOnce({ id: 'list' });
  await page.pullUp();
  expect(page.list).toEqual([]);
});

test('goods that have come are added one by one, and counted', async () => {
  const headers: ColumnHeader[] = [
    { dbname: 'ptitle', title: '产品' },
    { dbname: 'RowNumber', title: '操作' },
    { dbname: 'order', title: '采购单' },
    { dbname: 'supplier', title: '供应商' },
    { dbname: 'orderDetailId' },
  ];
  const link = `<a onclick='app.OpenUrl("../o.ashx?id=1",1)'>CG1</a>`;
  const call = `script:app.CLinkHtml('it''s @ptitle','s.ashx?n=@none',1,1)`.replace("''", "\\'");
  const rows = [
    ['bolt', 1, link, call, 31],
    ['nut', 2, '<b>x</b>', 'app.CLinkHtml("@none","s.ashx",1,1)', 32],
  ];
  await import('./scripts/view/buy/shouhuo/mobilegoodswaitdetails');
  const listview = listOf([], headers, { ui: { nullnumhtml: '3' } });
  const { page, effects } = openList(listOf(rows, headers), {
    report: { listview },
    header: { numberbit: 2 },
  });
  await vi.waitFor(() => expect(page.list).toHaveLength(2));
  expect(page.list).toMatchObject([
    {
      fields: [{ text: 'CG1', type: 'html' }, { text: "it's bolt" }],
      buttons: [{ text: 'nbsp', itemId: 31 }],
    },
    { fields: [{ text: '<b>x</b>', type: 'html' }, { text: '' }] },
  ]);
  expect(page.list[0]!.fields[1]!.url).toContain('s.ashx?n=');
  expect([page.isAddProductNotClass, Number(page.bottomBtns.proInfo!.nums)]).toEqual([true, 3]);

  effects();
  const add = (text: string) => {
    posted.mockResolvedValueOnce({ body: { callback: { scripttext: `ui.toast("${text}")` } } });
    return page.toOtherPage(page.list[0]!.buttons[0]!);
  };
  await add('添加成功');
  expect(valueOf('keyfieldvalue')).toBe(31);
  await add('已添加过');
  expect(effects()).toEqual([
    ['message', 'sd-select-product'],
    ['toast', '添加成功'],
    ['toast', '已添加过'],
  ]);
  expect(page.bottomBtns.proInfo!.nums).toBe('4.00');
});

test('an order says all that is known of its receipt', async () => {
  await import('./scripts/view/storemanage/caigou/list');
  const fields = ['title', 'gysname', 'cgSh1'].map((name) => ({ text: `{@${name}}` }));
  const cols = ['title', 'gysname', 'cgSh1'].map((id) => ({ id }));
  const table = { cols, rows: [['a', 'b', '部分收货|已质检']], layout: { fields } };
  const { page } = openList({ header: {}, body: { source: { table } } }, { report: { listview: undefined } });
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  expect(page.list[0]!.status.map(({ text }) => text)).toEqual(['部分收货', '已质检']);
});
