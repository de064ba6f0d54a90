/*
 * Opens the list of older records on a faked list and checks how one row of cells becomes a card
 * and what goes out with later requests. `answer` makes the reply of the server, `open` starts the
 * page with it and waits until pending promises are settled. The requests end in a mocked `post`,
 * so a test that wants other rows has to set the next reply before it fires the event or scrolls.
 */
import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import type { LayoutField } from '@/cards/card';
import { openList, posted, receive } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import type { PageDocument } from '@/shell/page-document';
import { OlderRecords } from './older-records';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => void posted.mockReset());

const answer = (cells: Record<string, string>, fields: LayoutField[], recordcount = 3) =>
  ({
    header: {},
    body: {
      source: {
        table: {
          cols: Object.keys(cells).map((id) => ({ id })),
          rows: [Object.values(cells)],
          layout: { fields },
          page: { pageindex: 1, pagecount: 3, recordcount },
        },
      },
    },
  }) as unknown as PageDocument;

async function open(caption: string, cells: Record<string, string>, fields: LayoutField[]) {
  const tools = [{ caption: '高级检索', url: 'x' }, { caption: '添加' }];
  const report = { caption, tools, listview: undefined, sstabs: [{ url: 'rows.asp' }, { url: 'other.asp' }] };
  // The address may name a tab, but only the first one is shown.
  const url = 'http://erp/sysn/view/list.asp?ord=1&tab=1';
  const list = openList(answer(cells, fields), { page: new OlderRecords(), report, url });
  await flushPromises();
  return list;
}

test('a negotiation has its time, its content and the comments of colleagues', async () => {
  // A colleague's comment comes as a row of text, name and date. The name is expected without its
  // ending: 李娜点评 becomes 李娜.
  const comments = JSON.stringify({ source: { table: { rows: [['好', '李娜点评', '今天']] } } });
  // An address without a host gets that of the server and the `MobTaken` parameter, while one of
  // another host stays as it is. The link already has a query, so there the parameter has to
  // follow with `&`.
  const text = '<img src="/a.png" alt=""><img src="http://other/b.png?x" alt=""><a href="/f.doc?id=1">f</a>';
  const { page } = await open('洽谈进展', { time: '昨天', intro: text, dp: comments, n: '5', m: '6' }, [
    { text: '{@time}' },
    { text: '{@intro}' },
    { text: '{@dp}' },
    { caption: '数量', text: '{@n}' },
    { caption: '数量二', text: '{@m}' },
    { text: '打开', url: 'x.asp', action: '_url' },
  ]);
  const [card] = page.list;
  // Arrays are compared with their length, so exactly two fields may remain: the content, and 数量二,
  // whose caption merely begins like that of the quantity.
  expect(card).toMatchObject({
    headers: [{ text: '昨天' }],
    replys: [{ name: '李娜', date: '今天', intro: '好' }],
    nums: { text: '5' },
    fields: [{ caption: '洽谈内容' }, { text: '6' }],
    buttons: [{ text: '打开', url: 'x.asp' }],
  });
  // Markup writes `&` as `&amp;`; it is turned back so that the addresses can be compared as plain
  // text.
  const shown = String(card!.fields[0]!.text).replaceAll('&amp;', '&');
  expect(shown).toContain('src="http://erp/a.png?MobTaken=s1"');
  expect(shown).toContain('src="http://other/b.png?x"');
  expect(shown).toContain('href="http://erp/f.doc?id=1&MobTaken=s1"');
  expect(page.topbar.tools).toEqual([{ caption: '添加' }]);
});

/** What goes along with the address of the server. */
const asked = () => lastRequest().pairs.slice(1);

test('further records are asked for as the first ones were', async () => {
  const { page } = await open('产品明细', { a: '1' }, [{ text: '{@a}' }]);
  // Of the two tabs the address of the first is asked, although the page's own address says
  // `tab=1`. No search word goes along yet.
  expect([lastRequest().url, lastRequest().cmdkey, asked()]).toEqual([
    expect.stringMatching(/rows\.asp$/),
    'refresh',
    [['pageIndex', 1]],
  ]);
  // This reply holds for the requests that follow, except for the one that gets a reply of its own
  // below.
  posted.mockImplementation(async () => answer({ a: '2' }, [{ text: '{@a}' }]));
  receive('onSearchkeyChange', { keywords: '轴承' });
  await flushPromises();
  expect(asked()).toEqual([['searchKey', '轴承'], ['pageIndex', 1]]); // prettier-ignore
  receive('onRefreshMessage');
  await flushPromises();
  // The second page claims one record in all. The page must keep the 3 of the first answer, and
  // the search word, dropped by the refresh, must not come back with page 2.
  posted.mockResolvedValueOnce(answer({ a: '3' }, [], 1));
  await page.pullDown();
  expect([asked(), page.list.length, page.page.recordcount]).toEqual([[['pageIndex', 2]], 2, 3]);
  // Starting over asks for the first page with the search word again, since the refresh left it in
  // the search bar's data.
  await page.pullUp();
  expect(asked()).toEqual([['searchKey', '轴承'], ['pageIndex', 1]]); // prettier-ignore
});
