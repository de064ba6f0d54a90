import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { lastRequest } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import type { Group } from '@/shell/page-document';
import { StockPage } from './stock-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} }));

const open = (caption: string, groups: Group[], url?: string) =>
  openEditor({ caption, groups, tools: [{ dbname: 'bill.dosave' }] }, { url, page: new StockPage() });

test('of a request for goods, the ticked rows are the choice that is saved', () => {
  const rows = [
    [1, 'a'],
    ['0', 'b'],
    ['1', 'c'],
  ];
  const lines = detailGroup({ '-@allselectcol': {}, title: {} }, rows, { dbname: 'kuoutlist' });
  const page = open('出库申请', [lines]);
  expect([page.selectDi, page.allPdCheck, page.hasCfmBtn]).toEqual([[0, 2], false, false]);
});

const link = '__json:{"fieldvalue":"7","text":"A"}';

test.each([
  ['MobileKuin.ashx', '7', 'MobileKuin.ashx'],
  ['stock/Pages/Kuout/MobileKuout.ashx', link, 'stock/Pages/Kuout/MobileKuout.ashx?company=甲'],
])('the page of a line, %s, learns where the goods lie, and for whom they are', async (from, place, to) => {
  const lines = detailGroup({ Ck2: { display: 'editable', uitype: 'linkbox' } }, [[link]]);
  const page = open('入库', [{ fields: [{ dbname: 'company', value: '甲' }] }, lines], `http://erp/${from}`);
  await page.toEdit(page.detailList[0]!, 0);
  expect(lastRequest()).toMatchObject({ url: `http://erp/${to}`, values: { Ck2: place } });
});

test.each([
  ['its plain price', {}, 6],
  ['the price that forms sum up', { priceAfterDiscountTax: {} }, 8],
])('the amount of a request for goods follows %s', (_price, more, amount) => {
  const lines = detailGroup({ num1: {}, price1: {}, money1: {}, ...more }, [[2, 3, 1, 4]]);
  const ui = { mobilebottomformathtml: '<div><span>数量</span><span>0</span>@sumv(money1)</div>' };
  Object.assign(lines.fields[0]!.listview!, { ui });
  expect(open('出库申请', [lines]).lvwData.listview!.rows[0]![2]).toBe(amount);
});
