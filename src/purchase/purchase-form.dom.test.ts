import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { valueOf } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { PurchaseForm } from './purchase-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} });
});

function open(caption: string, url = 'http://erp/a.ashx') {
  const columns = { Num1: {}, Price1: {}, Money1: {} };
  const group = detailGroup(columns, [[2, 3, 1]]);
  const ui = { mobilebottomformathtml: '<div><span>数量</span><span>0</span>@sumv(money1)</div>' };
  Object.assign(group.fields[0]!.listview!, { ui });
  const head = { fields: [{ dbname: 'sort', value: '&' }] };
  const page = openEditor({ caption, groups: [head, group] }, { url, page: new PurchaseForm() });
  vi.stubGlobal('ui', { ...ui, CQVMLPageHandle: vi.fn() });
  return page;
}

test.each([
  ['http://erp/a.ashx', '?&exparames={"sort":"%26"}'],
  ['http://erp/a.ashx?ord=1', '&exparames={"sort":"%26"}'],
])('the page of an order line, %s, is told what the line depends on', async (url, more) => {
  const page = open('采购添加', url);
  await page.toEdit(page.detailList[0]!, 0);
  expect(vi.mocked(post).mock.lastCall![0]).toBe(url + more);
});

test('the script of an order saves the rows before one is opened', async () => {
  const page = open('采购添加');
  const save = vi.fn();
  vi.stubGlobal('getIntoMxEditPage', save);
  const [card] = page.detailList;
  await page.toEdit(card!, 0);
  expect(save).toHaveBeenCalledWith(card, 0, undefined);
  expect(post).not.toHaveBeenCalled();
  await page.toEdit(card!, 0, 1);
  expect(post).toHaveBeenCalledOnce();
});

test('the page of a received line is told as text where the goods wait, as it is of all else', async () => {
  const lines = detailGroup({ WaitingAreaID: {} }, [['__json:{fieldvalue:7}']], { dbname: 'shouhuolist' });
  const page = openEditor({ caption: '收货', groups: [lines] }, { page: new PurchaseForm() });
  vi.stubGlobal('ui', { ...ui, CQVMLPageHandle: vi.fn() });
  await page.toEdit(page.detailList[0]!, 0);
  expect(valueOf('WaitingAreaID')).toBe('7');
});

test('a request has columns of its own for its amounts', () => {
  const { lvwData } = open('预购添加');
  expect([...lvwData.listview!.rows[0]!]).toEqual([2, 3, 6]);
});
