import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { blankCard, type ListCard } from '@/cards/card';
import { listScript, type MakeCards } from '@/cards/list-script';
import { languageText } from '@/shell/fake-page';
import { valueOf } from '@/shell/fake-post';
import { type FakeList, listOf, openList, pageOf, posted, titles } from './fake-list';
import type { ListView } from '@/shell/page-document';
import type { ListPage } from './list-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());
afterEach(() => {
  for (const hook of ['dealPageData', 'dealButtons', 'loadPda', 'showMultiSelect', 'AddScanfItem']) {
    delete (window as unknown as Record<string, unknown>)[hook];
  }
});

const settled = () => new Promise((done) => void setTimeout(done));

async function openFilled(
  rows: unknown = pageOf(1),
  options?: Parameters<typeof openList>[1],
): Promise<FakeList> {
  const list = openList(rows as ReturnType<typeof pageOf>, options);
  await settled();
  return list;
}

/** An answer that comes when the test wants it. */
function later() {
  let answer!: (rows: unknown) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  return answer;
}

test('further pages come behind the first, as long as there are some', async () => {
  const { page } = await openFilled();
  const first = page.list[0];
  posted.mockResolvedValueOnce(pageOf(2));
  await page.pullDown();
  expect([titles(page), page.hasmore]).toEqual([['row 1', 'row 2', 'row 3', 'row 4'], true]);
  expect(page.list[0]).toBe(first);
  posted.mockResolvedValueOnce(pageOf(3));
  await page.pullDown();
  expect([page.list.length, page.listview.rows.length, page.hasmore]).toEqual([6, 6, false]);
  posted.mockResolvedValueOnce(pageOf(1));
  await page.pullUp();
  expect([titles(page), page.pageIndex]).toEqual([['row 1', 'row 2'], 1]);
  posted.mockResolvedValueOnce({ ...pageOf(1), rows: null });
  await page.pullUp();
  expect(page.list).toEqual([]);
});

test('a failed page changes nothing and can be asked for again; a failed start says so', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { page } = await openFilled('<html>');
  expect([page.loadState, page.list]).toEqual(['failed', []]);

  posted.mockResolvedValueOnce(pageOf(1));
  await page.pullUp();
  posted.mockRejectedValueOnce(new Error('no connection'));
  await page.pullDown();
  expect([page.loadState, page.pageIndex, page.list.length]).toEqual(['there', 1, 2]);
  posted.mockResolvedValueOnce(pageOf(2));
  await page.pullDown();
  expect(titles(page)).toEqual(['row 1', 'row 2', 'row 3', 'row 4']);
});

test('an answer that a newer query has overtaken is dropped', async () => {
  const { page } = await openFilled();
  const [further, fresh] = [later(), later()];
  const calls = [page.pullDown(), page.pullUp()];
  const count = posted.mock.calls.length;
  // The list is about to start anew: no further page of the old one is asked for.
  calls.push(page.pullDown());
  expect(posted.mock.calls.length).toBe(count);
  fresh(listOf([['new', 9]]));
  await settled();
  further(pageOf(2));
  await Promise.all(calls);
  expect(titles(page)).toEqual(['new']);
});

test('cards that a private script makes keep their ticks when a further page comes', async () => {
  const cards = vi.fn<MakeCards>((answer, page) => {
    const { headers, rows } = answer as ReturnType<typeof pageOf>;
    page.list = rows.map((row) => blankCard({ cols: headers, row }));
  });
  listScript({ cards });
  const { page } = await openFilled();
  page.checkClick(page.list[1]!);
  posted.mockResolvedValueOnce(pageOf(2));
  await page.pullDown();
  expect(cards.mock.lastCall?.[0]).toMatchObject({ rows: { length: 4 }, page: { pageindex: 2 } });
  expect(page.list.map(({ checked }) => Boolean(checked))).toEqual([false, true, false, false]);
  expect(page.selectNum).toBe(1);
});

function fail(): never {
  throw new Error('no such element');
}

test('a private script may take the paging record over where there is none', async () => {
  listScript({ cards: (answer, root) => void (root.page = (answer as ListView).page) });
  const { page } = await openFilled(listOf([]));
  expect(page.hasmore).toBe(false);
});

test('a private script that fails behind its cards takes none of them away', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  listScript({ hooks: { showMultiSelect: fail } });
  const { page } = await openFilled();
  expect([page.loadState, titles(page)]).toEqual(['there', ['row 1', 'row 2']]);
  listScript({ cards: fail });
  await page.loadAnew({});
  expect(page.loadState).toBe('failed');
});

const root = () => window.newApp as ListPage;

test('the hooks are called in their order', async () => {
  const calls: string[] = [];
  listScript({
    cards: () => void calls.push(`cards ${root().page.recordcount}`),
    hooks: {
      dealButtons: () => void calls.push(`buttons ${root().topbar.topbarTitle}`),
      loadPda: () => void calls.push(`terminal ${root().topbar.topbarTitle}`),
      showMultiSelect: () => void calls.push('ticks'),
      AddScanfItem: true,
    },
  });
  const { page } = await openFilled(pageOf(1), { report: { caption: '采购单' } });
  expect(calls).toEqual(['buttons ', 'terminal 采购单', 'cards 6', 'ticks']);
  expect(page.isAddScan).toBe(true);
});

test('rows that are chosen already start ticked', async () => {
  listScript({ hooks: { showMultiSelect: () => ((window.newApp as ListPage).isMultiSelect = true) } });
  const columns = [{ dbname: 'title', title: '主题' }, { dbname: 'ischoose' }];
  const { page } = await openFilled(listOf([['a', 1], ['b', 0], ['c', '1']], columns)); // prettier-ignore
  expect([page.list.map(({ checked }) => checked), page.selectNum]).toEqual([[true, false, true], 2]);
  void page.liClick(page.list[0]!);
  expect(page.selectNum).toBe(1);
});

test.each<[string, string, number, Record<string, string>?]>([
  ['出库', '已完成', 1],
  ['出库', '待打包', 0],
  ['出库', 'To be packed', 0, { 待打包: 'To be packed' }],
  ['出库', '', 1],
  ['查看', '已完成', 0],
])(
  'a scanned code that finds one row with the button %s and the status %s runs it %i times',
  async (text, status, times, english = {}) => {
    const { page } = await openFilled();
    window.languageData = languageText(english);
    page.toOtherPage = vi.fn();
    listScript({
      cards(_, page) {
        const card = blankCard({ cols: [], row: [] });
        const tags = status ? [{ text: status, className: '' }] : ({} as ListCard['status']);
        page.list = [{ ...card, buttons: [{ text }], status: tags }];
      },
    });
    page.isScanSearch = true;
    page.scanSearchText = 'code';
    for (let answers = 0; answers < 2; answers++) {
      posted.mockResolvedValueOnce(pageOf(1));
      await page.getListData(page.getQueryCondition());
    }
    expect(valueOf('txmCode')).toBe('code');
    expect(page.toOtherPage).toHaveBeenCalledTimes(times);
  },
);

const tableOf = (pageindex: number) => ({
  header: {},
  body: {
    source: {
      table: {
        cols: [{ id: 'name' }],
        rows: [[`row ${pageindex}`]],
        layout: { fields: [{ text: '{@name}' }] },
        page: { pageindex, pagecount: 2, recordcount: 2 },
      },
    },
  },
});

test('an older list joins the rows of its tables', async () => {
  const { page } = await openFilled(tableOf(1), { report: { listview: undefined } });
  const { rows, page: paging } = tableOf(2).body.source.table;
  posted.mockResolvedValueOnce({ header: {}, body: { source: { table: { rows, page: paging } } } });
  await page.pullDown();
  expect([titles(page), page.page.pageindex, page.hasmore]).toEqual([['row 1', 'row 2'], 2, false]);
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  await page.pullUp();
  expect(page.list).toHaveLength(2);
});
