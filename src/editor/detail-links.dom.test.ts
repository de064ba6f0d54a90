import { beforeEach, expect, test, vi } from 'vitest';
import { lastRequest } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

const formathtml = "script:app.CLinkHtml('@title','../product.ashx?ord=@id',1,@power)+'<i>'";
const open = () =>
  openEditor({
    groups: [
      detailGroup({ title: { formathtml, display: 'readonly' }, '-id': { cansave: 1 }, '-power': {} }, [
        ["it's, a", 1, 1],
        ['b', 2, 0],
      ]),
    ],
  });

test('the format of a column says which cells are links, and where they lead', async () => {
  const page = open();
  const cells = page.detailList.map(({ infos }) => infos.pName);
  expect(cells.map((cell, row) => page.dealFieldLink(cell, row))).toEqual([true, false]);

  vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  await page.toOtherPage(cells[1]!, 1);
  expect(post).not.toHaveBeenCalled();
  await page.toOtherPage(cells[0]!, 0);
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/product.ashx?ord=1',
    model: 'bill',
    values: { lines: 'id\u0002\u00041' },
  });
});

test('a cell with links of its own leads to the first; a format that is no call opens nothing', async () => {
  const page = open();
  expect(page.dealFieldLink({ links: [{ title: 'a', url: '' }] })).toBe(false);
  expect(page.dealFieldLink({ links: [{ title: 'a', url: 'b' }] })).toBe(true);
  expect(page.dealFieldLink({ links: [], formathtml })).toBe(true);
  await page.toOtherPage({ formathtml: "script:app.CLinkHtml('a'" });
  expect(post).not.toHaveBeenCalled();
});

test('another column says whether an editable cell is a link', () => {
  const page = open();
  const cell = { dbname: 'title', formathtml };
  expect([0, 1].map((row) => page.dealFieldLinkSpecial(cell, row))).toEqual([true, false]);
});

test('the page of the details behind a row learns which row that is, also where the server leaves gaps', async () => {
  const rows = [['a', 1, 1], null as never, ['b', 2, 1], ['c', 3, 1]];
  const page = openEditor({ groups: [detailGroup({ title: {}, id: {}, num1: {} }, rows)] });
  const card = page.detailList[2]!;
  card.showWatchDetailUrl = 'sysa/details.ashx';
  const opens = vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  await page.openDetails(card, 2);
  expect(vi.mocked(post).mock.lastCall![0]).toBe('http://erp/details.ashx');
  const { rowIndex } = opens.mock.lastCall![0] as { rowIndex: number };
  expect(page.lvwData.listview!.rows[page.placeNow(rowIndex)]![0]).toBe('c');
});
