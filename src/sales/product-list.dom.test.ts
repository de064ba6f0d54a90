import { beforeEach, expect, test, vi } from 'vitest';
import { listHooks } from '@/cards/list-script';
import { openList, posted } from '@/list/fake-list';
import { languageText } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument, ToolButton } from '@/shell/page-document';
import { post } from '@/shell/requests';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void vi.mocked(post).mockReset());

const cells = (ord: number) => ({
  ord,
  cpname: `product ${ord}`,
  code: `P${ord}`,
  unitjb: 1,
  unit: 2,
  units: '{"1":"个","2":"箱"}',
  unitPrices: '{"1":3,"2":140}',
  add: '加入',
  link: '_url',
});

const fields = [
  { caption: '产品图片', text: 'a.png' },
  { text: '{@cpname}' },
  { caption: '产品编号', text: '{@code}' },
  { caption: '基本单位', text: '{@unitjb}' },
  { caption: '产品价格', text: '{@unitPrices}' },
  { caption: '库存', text: '{@units}' },
  { text: '{@add}', uitype: 'add', url: 'Add.asp?ord={@ord}&unit={@unit}', action: '{@link}' },
];

function productsOf(count: number): PageDocument {
  const rows = Array.from({ length: count }, (_, place) => cells(place + 1));
  const table = {
    cols: Object.keys(cells(1)).map((id) => ({ id })),
    rows: rows.map(Object.values),
    layout: { fields },
  };
  return { header: {}, body: { source: { table } } };
}

const stock = (...entries: [product: number, unit: number, quantity: number][]) => ({
  body: {
    json: JSON.stringify(
      entries.map(([idInventory, idUnit, unitQuantity]) => ({ idInventory, idUnit, unitQuantity })),
    ),
  },
});

const folder = 'http://erp/sysa/mobilephone/salesManage/product/';

/** Opens the list with the script of products. */
async function openProducts(query: string, count = 1, tools: ToolButton[] = []) {
  const url = `${folder}billlist.asp?${query}`;
  await import('./scripts/view/salesmanage/product/billlist');
  // The categories of products come first.
  posted.mockResolvedValue(stock([1, 1, 7], [1, 2, 0.1])).mockResolvedValueOnce({});
  return openList(productsOf(count), { report: { listview: undefined, tools }, url });
}

test.each([
  ['id=1', { value: 3 }, { value: '个', kcNum: 7, canChange: true, text: { 2: '箱' } }],
  ['fromtype=x', { value: 140 }, { value: '箱', kcNum: 0.1, canChange: false }],
])('a product shows its price and its stock in the unit of the list (%s)', async (query, price, unit) => {
  const { page } = await openProducts(query);
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  expect(page.list[0]).toMatchObject({
    avatar: [{ text: 'http://erp/sysa/a.png' }],
    headers: [{ text: 'product 1', ord: 1 }],
    fields: [
      { text: 'P1' },
      { caption: '建议售价', type: 'productPrice', ...price },
      { caption: '库存数量', type: 'unitCanChange', ...unit },
    ],
    buttons: [{ text: '加入', url: 'Add.asp?ord=1&unit=2' }],
  });
});

test('the red button that adds to a contract is one in every language', async () => {
  const { page } = await openProducts('', 0);
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  window.languageData = languageText({ 加入合同: 'Add to the contract' });
  const answer = productsOf(1);
  const red = { text: 'Add to the contract', uitype: 'red', url: 'Join.asp', action: '{@link}' };
  answer.body.source!.table!.layout = { fields: [red] };
  await listHooks().dealPageData!(answer, page);
  expect(page.list[0]!.buttons).toMatchObject([{ text: red.text, url: red.url }]);
});

test('the stock of a long list is asked for in portions; one that fails leaves its own products empty', async () => {
  const { page } = await openProducts('', 0);
  await vi.waitFor(() => expect(page.loadState).toBe('there'));
  // The server is also asked where there are no products.
  expect(posted.mock.lastCall![0]).toMatch(/&inventoryUnits=$/);
  posted.mockClear();
  posted.mockRejectedValueOnce('down').mockResolvedValue(stock([500, 1, 9]));
  await listHooks().dealPageData!(productsOf(500), page);
  expect(posted.mock.lastCall![2]).toMatchObject({ silent: true, dispensable: true });
  const addresses = posted.mock.calls.map(([url]) => url);
  expect(addresses.length).toBeGreaterThan(1);
  expect(Math.max(...addresses.map(({ length }) => length))).toBeLessThan(2000);
  const asked = addresses.flatMap((url) => url.split('inventoryUnits=')[1]!.split(','));
  expect([asked.length, asked[0], asked[499]]).toEqual([500, '1:1', '500:1']);
  expect([page.list[0]!.fields[2]!.kcNum, page.list[499]!.fields[2]!.kcNum]).toEqual(['', 9]);
});

test('a unit that the user has chosen stands when further products come', async () => {
  const { page } = await openProducts('');
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  const { fields } = page.list[0]!;
  page.openUnitList(fields[2]!, 0, 2, fields);
  await page.selectUnit('2', '箱');

  page.pageIndex = 2;
  await listHooks().dealPageData!(productsOf(2), page);
  expect(page.list).toMatchObject([
    { fields: [{}, { value: 140 }, { value: '箱', kcNum: 0.1 }], buttons: [{ url: 'Add.asp?ord=1&unit=2' }] },
    { fields: [{}, { value: 3 }, { value: '个' }] },
  ]);
  page.pageIndex = 1;
  await listHooks().dealPageData!(productsOf(1), page);
  expect(page.list[0]!.fields[2]).toMatchObject({ value: '个', kcNum: 7 });
});

test('the tools of the server become the bars at the foot; the filter stays a tool', async () => {
  const filter = { caption: '高级检索', url: 'x' };
  const { page } = await openProducts('', 0, [
    filter,
    { ico: 'contractbill', caption: '选好了' },
    { ico: 'contractbill', caption: '数量', url: '3|12.50' },
    { ico: 'contractlist', caption: '去报价', url: 'quote.ashx', action: 'go' },
  ]);
  expect(page.report.tools).toEqual([filter]);
  expect([page.topbar.tools, page.hasComplexSearch]).toEqual([[], true]);
  expect(page.bottomBtns).toMatchObject({
    btn: { caption: '选好了' },
    proInfo: { nums: '3', price: '12.50' },
  });
  expect(page.bottomTools.btns).toMatchObject([{ caption: '去报价', type: 'confirm' }]);

  posted.mockResolvedValueOnce({ body: { callback: { scripttext: 'ui.toast("x")' } } });
  window.btmToolsBtnEvent(page.bottomTools.btns[0]!);
  expect(lastRequest()).toMatchObject({ url: `${folder}quote.ashx`, model: 'report', action: 'go' });
});

test('each tap on the stock of a tool counts one more of it, for each unit', async () => {
  const { page, effects } = await openProducts('ProcessReportToolsAppoint', 1, [
    { ico: 'contractbill', caption: '选好了' },
  ]);
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  const [card] = page.list;
  expect(card!.fields.map(({ caption }) => caption)).toEqual(['产品编号']);
  const button = card!.buttons.find(({ type }) => type === 'panel')!;
  expect(button.text).toBe('nbsp');
  for (const value of ['个', '个', '箱']) void page.toOtherPage({ ...button, value });
  expect(page.bottomBtns.btn!.caption).toBe('选好了(3)');
  page.selectProConfirm();
  const tool = { ProductID: 1, TotalNum: 0, ProTitle: 'product 1', ProOrder: 'P1' };
  expect(effects()[0]).toMatchObject([
    'message',
    'ProcessReportToolsAppoint',
    [
      { ...tool, UnitName: '个', NeedNum: 2 },
      { ...tool, UnitName: '箱', NeedNum: 1 },
    ],
  ]);
});
