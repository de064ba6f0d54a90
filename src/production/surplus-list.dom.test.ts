import { beforeEach, expect, test, vi } from 'vitest';
import { listHooks } from '@/cards/list-script';
import { listOf, openList, posted, receive } from '@/list/fake-list';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { ListView, PageDocument } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { openSearchScan, searchByCode } from './surplus-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const url = 'http://erp/sysn/uview/produce/Pages/Material/MobileSurplusNumber.ashx?selectProCb=own';
const header = { numberbit: 2 };
const buttons = JSON.stringify([{ url: 'add.ashx?id=1' }, null, { url: 'more.ashx' }]);

const rows: ListView = listOf(
  [['轴承', 3, 'abc', buttons, 8]],
  [
    { dbname: 'title', title: '产品', mobileui: { linkurl: 'see.ashx?ord={@ord}' } },
    { dbname: 'num', title: '剩余数量' },
    { dbname: 'other', title: '其他数量' },
    { dbname: 'buttons', title: '' },
    { dbname: 'ord' },
  ],
  { showmaps: [{}, {}, {}, { text: '加入' }] as never },
);

test('what is left has a button to add it, and the list counts what was added', async () => {
  await import('./scripts/view/produce/pages/material/mobilesurplusnumber');
  const { page } = openList(Promise.resolve(rows), { url, header });
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  const [card] = page.list;
  expect(card!.headers).toMatchObject([{ text: '轴承', url: expect.stringContaining('see.ashx?ord=8') }]);
  expect(card!.fields.map(({ text }) => text)).toEqual(['3.00', 'abc']);
  expect(card!.buttons).toMatchObject([
    { caption: '加入', type: 'panel', url: 'add.ashx?id=1' },
    { caption: '加入', type: 'panel', url: 'more.ashx' },
  ]);
  expect([page.selectProCb, page.searchData.canScan]).toEqual(['MobileReturnMaterial', true]);

  expect(page.bottomBtns).toMatchObject({ proInfo: { nums: '0.00' }, btn: { caption: '选好了(0)' } });
  listHooks().dealButtons!({ header } as PageDocument);
  runServerScript('window.SNAddOnce()');
  expect(page.bottomBtns).toMatchObject({ proInfo: { nums: '2.00' }, btn: { caption: '选好了(2)' } });
});

test('a scanned code goes to the server, which knows where the answer belongs', async () => {
  await import('./scripts/view/produce/pages/material/mobilesurplusnumber');
  const { page, effects } = openList(Promise.resolve(rows), { url, header });
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  page.sortData.conditionVal = 'old';
  receive('MobileSurplusNumberSearchScanf');
  expect(page.sortData.conditionVal).toBe('');
  effects();

  const search = `MobileSurplusNumberSearchScanf.ashx?searckKey=${page.searchEventName}`;
  const callback = { scripttext: 'ui.toast("没有");ui.close()' };
  posted.mockResolvedValueOnce({ header: {}, body: { callback } } as never);
  void searchByCode('2006');
  await vi.waitFor(() => expect(lastRequest().url).toContain(search));
  expect([valueOf('__currcodetext'), valueOf('scanType')]).toEqual(['2006', '0']);
  await vi.waitFor(() => expect(effects()).toEqual([['toast', '没有']]));

  posted.mockResolvedValueOnce({ header: {}, body: {} } as never);
  void openSearchScan();
  await vi.waitFor(() => expect(effects()).toEqual([['page', expect.stringContaining(search)]]));
});
