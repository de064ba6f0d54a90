import { beforeEach, expect, test, vi } from 'vitest';
import { lastRequest } from '@/shell/fake-post';
import type { Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const editable = { display: 'editable' };
const columns = {
  id: {},
  title: {},
  num1: {},
  price: { ...editable, uitype: 'moneybox' },
  kind: { ...editable, uitype: 'selectbox' },
  StoreID: { ...editable, uitype: 'linkbox' },
  '-note': {},
};
const link = '__json:{"fieldvalue":"7","text":"A"}';

function open(groups: Group[] = []) {
  const row = ['5', '茶', 0, 2.5, 1, link, { val: 'x' }];
  const details = detailGroup(columns, [row, row]);
  Object.assign(details.fields[0]!.listview!, { clientlvwsign: 'sign', ui: { mobileaddlinkkey: 'id' } });
  const page = openEditor({ groups: [...groups, details] }, { url: 'http://erp/a.ashx' });
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const opens = vi.fn();
  vi.stubGlobal('ui', { ...ui, CQVMLPageHandle: opens });
  return { page, opens };
}

test('the server is told of the row as it is on its card, in the order that it knows', async () => {
  const fields = [{ dbname: 'ck', value: 3 }];
  const { page, opens } = open([{ fields }]);
  vi.stubGlobal('getCk1', () => '9');
  const [first, second] = page.detailList;
  const edited = { price: '3', kind: 2, StoreID: '7' };
  for (const field of first!.details) field.value = edited[field.dbname as keyof typeof edited];
  await page.toEdit(first!, 0);
  const { url, pairs } = lastRequest();
  const [, message, headers, ...rest] = pairs;
  expect([url, message]).toEqual(['http://erp/a.ashx', ['__msgid', 'SysBillMobileShowMoreEditPage']]);
  expect(JSON.parse(headers![1] as string)).toHaveLength(7);
  expect(rest).toEqual([
    ['__clientwinid', 'h_page'],
    ['__clientlvwsign', 'sign'],
    ['__selectlistid', '5'],
    ['__isupdatedModel', 1],
    ['__listrowindex', ''],
    ['id', '5'],
    ['title', '茶'],
    ['num1', '0'],
    ['price', '3'],
    ['kind', '2'],
    ['StoreID', link],
    ['note', 'x'],
    ['ck', '3'],
    ['Ck1', '9'],
  ]);

  await page.toEdit(second!, 1);
  expect(opens).toHaveBeenLastCalledWith(expect.objectContaining({ rowIndex: 1 }), url);
});

test('a script in the answer opens the page itself; a second tap meanwhile does nothing', async () => {
  const { page, opens } = open();
  const answer: PageDocument = { header: {}, body: { callback: { scripttext: 'ui.toast("x")' } } };
  vi.mocked(post).mockResolvedValue(answer);
  const [card] = page.detailList;
  page.openCard = card!.timeStamp;
  const first = page.toEdit(card!, 0);
  await page.toEdit(card!, 0);
  await first;
  expect(post).toHaveBeenCalledOnce();
  expect([opens.mock.calls, page.openCard]).toEqual([[], undefined]);
});
