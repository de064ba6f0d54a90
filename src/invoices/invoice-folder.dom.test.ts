import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { type FakeList, listOf, openList, posted, receive } from '@/list/fake-list';
import { valueOf } from '@/shell/fake-post';
import type { Cell } from '@/shell/page-document';
import type { InvoiceCard } from './invoice-cards';
import { InvoiceFolder } from './invoice-folder';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const columns = [
  { dbname: 'id', mobileui: { linkurl: 'a.ashx?ord={@id}', linkpower: 'right' } },
  { dbname: 'right' },
  ...['销售方', '说明', '开票日期', '发票总额', '报销状态', 'bxBtn'].map((title, place) => ({
    dbname: `c${place}`,
    title,
  })),
];
/** Rows of an id, an amount and a status each. */
const rows = (...invoices: [id: number, amount: Cell, status: string][]) =>
  listOf(
    invoices.map(([id, amount, status]) => [id, 1, `s${id}`, '@c0 @x', 0, amount, status, '']),
    columns,
    { page: { pageindex: 1, pagecount: 2, pagesize: 9, recordcount: 9 } },
  );
const first = rows([1, 10.1, '待报销'], [2, '20.2', '【部分报销】|已审'], [3, 5, '已报销'], [4, 0, '待报销']);

const options = (...names: string[]) => names.map((n, place) => ({ n, v: place + 5 }));
const searchs = [
  { dbname: 'folders', source: { options: options('差旅', '办公') } },
  { dbname: 'kinds', source: { options: options('火车票') } },
  { dbname: 'additions', source: { options: options('拍照') } },
];

async function open(more: object = {}, answer: unknown = first): Promise<FakeList<InvoiceFolder>> {
  const list = openList(Promise.resolve(answer), {
    page: new InvoiceFolder(),
    header: { moneybit: 2 },
    report: { title: '我的票夹', searchs },
    more,
  });
  await flushPromises();
  return list;
}

const ids = (cards: InvoiceCard[]) => cards.map(({ id }) => id);
const searched = () => JSON.parse(valueOf('__SearchDatas') as string) as object[];

test('an invoice is shown with its amount and its state; in no other state is it seen', async () => {
  const { page } = await open(
    {},
    rows([1, '1,010.1', '待报销'], [2, 2, '【部分报销】||已审'], [3, 5, '作废']),
  );
  expect(page.list.map(({ fields, status }) => [fields.map(({ text }) => text), status])).toEqual([
    [['s1', 's1 @x', 0, '1010.10'], [{ text: '待报销', className: 'list-status-ing' }]],
    [
      ['s2', 's2 @x', 0, '2.00'],
      [
        { text: '部分报销', className: 'list-status-ing' },
        { text: '已审', className: 'list-status-success' },
      ],
    ],
    [['s3', 's3 @x', 0, '5.00'], [{ text: '作废', className: 'list-status-failed' }]],
  ]);
  expect([ids(page.shownCards), page.list[0]!.sourceData.url]).toEqual([[1, 2], 'a.ashx?ord=1']);
});

const keyword = (v: string, folder: string) => [
  { n: 'searchKey', v, t: 'none' },
  { n: 'ListFolder', v: folder, t: 'none' },
];

test('a folder is asked for on its own; a keyword and a filter are looked for inside it', async () => {
  const { page } = await open();
  expect(searched()).toEqual(keyword('', ''));
  posted.mockResolvedValue(first);
  await page.changeProductCategory(page.productCategoryList[1], 2);
  expect([searched(), valueOf('searchKey')]).toEqual([[{ n: 'ListFolder', t: 'array', v: '6' }], undefined]);

  await page.search('a');
  expect([searched(), valueOf('searchKey')]).toEqual([[{ n: 'ListFolder', t: 'array', v: '6' }], 'a']);
  receive(page.searchEventName, { keywords: 'b' });
  expect(searched()).toEqual(keyword('b', '6'));
  page.sortData.condition = [{ dbname: 'kind', uitype: 'textbox' }];
  await page.conditionChange({ kind: 'x' });
  expect(searched()).toEqual([{ n: 'kind', v: 'x' }, keyword('', '6')[1]]);
  expect(valueOf('__UrlAttributes')).toBe('[{"n":"SearchMode","v":"1","t":""}]');
});

test('folders come and go beside the list', async () => {
  const { page } = await open();
  posted.mockResolvedValue(first);
  await page.changeProductCategory(page.productCategoryList[1], 2);
  receive('ListFolder', options('差旅', '办公', '会务'));
  expect([page.productCategoryList.map(({ n }) => n), page.pCActiveIndex]).toEqual([
    ['差旅', '办公', '会务'],
    2,
  ]);
  receive('ListFolderDeleted', '5');
  expect([page.pCActiveIndex, page.selectPosition, page.listFolderId]).toEqual([1, 1, '6']);
  receive('ListFolderDeleted', '6');
  expect([page.pCActiveIndex, page.listFolderId]).toEqual([0, '']);
});

test('ticks and their total outlive the list; an invoice that was claimed loses its own', async () => {
  const { page } = await open();
  const state = () => [page.selectList, page.qianfenweiMoney, page.currentListLength, page.checkList.length];
  window.showSelectGongxu = () => page.switchTicking();
  window.showSelectGongxu();
  expect([ids(page.shownCards), state()]).toEqual([
    [1, 2],
    [[], '0.00', 0, 2],
  ]);
  page.selectAllData();
  expect(state()).toEqual([[1, 2], '30.30', 2, 2]);

  posted.mockResolvedValueOnce(rows([7, 1234567.5, '待报销'], [8, 1, '待报销']));
  await page.changeProductCategory(page.productCategoryList[0], 1);
  page.checkClick(page.list[0]!);
  expect(state()).toEqual([[1, 2, 7], '1,234,597.80', 1, 2]);

  // Nobody ticks what he doesn't see.
  posted.mockRejectedValueOnce(new Error('lost'));
  await page.changeProductCategory(undefined, 0);
  page.selectAllData();
  expect(page.selectList).toEqual([1, 2, 7]);

  posted.mockResolvedValueOnce(rows([1, 10.1, '已报销'], [2, 99, '待报销']));
  await page.pullUp();
  expect(state()).toEqual([[2, 7], '1,234,587.70', 1, 1]);
  page.selectAllData();
  expect(state()).toEqual([[7], '1,234,567.50', 0, 1]);
  page.switchTicking();
  expect([page.showListCheck, state()]).toEqual([false, [[], '0.00', 0, 1]]);
  delete (window as Partial<FormHooks>).showSelectGongxu;
});

test('ticked invoices are claimed together, as far as the server allows', async () => {
  const { page, effects } = await open();
  await page.shenhe();
  expect(effects()).toEqual([['toast', '请选择票据']]);
  page.selectAllData();
  posted.mockReset();
  posted.mockResolvedValueOnce({ Msg: 'm', Data: '2' }).mockResolvedValueOnce({ header: {}, body: {} });
  vi.useFakeTimers();
  const claimed = page.shenhe();
  await vi.advanceTimersByTimeAsync(900);
  expect(effects()).toEqual([['toast', 'm']]);
  await vi.advanceTimersByTimeAsync(100);
  await claimed;
  vi.useRealTimers();
  const lines =
    'http://erp/SYSN/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/ListAdd.ashx?fromtype=41008&ids=2';
  expect(posted.mock.calls.map(([url]) => url)).toEqual([
    'http://erp/sysn/view/list.ashx?__msgId=BatchApply&ids=1,2',
    lines,
  ]);
  expect(effects()).toEqual([['page', lines]]);

  posted.mockReset();
  posted.mockRejectedValueOnce(new Error('lost'));
  await page.shenhe();
  expect([posted.mock.calls.length, effects(), page.selectList]).toEqual([1, [], [1, 2]]);
});

test.each([
  ['0', 'selectCamera', 'scan0'],
  [1, 'selectPhoto', 'scan1'],
])('a picture (%s) is read as an invoice of the chosen kind', async (kind, action, capture) => {
  const { page, effects } = await open({ isShowDiaog: true });
  expect([page.isShowDiaog, page.checkIsShow('拍照'), page.checkIsShow('相册')]).toEqual([true, true, false]);
  const { bridge, storage } = window.host!;
  const asked = vi.spyOn(bridge, 'callbackId').mockReturnValue('id');
  const upload = (answer: object) => asked.mock.lastCall![0]!(answer as never);
  const exec = vi.spyOn(bridge, 'exec').mockReturnValue(undefined as never);
  const store = vi.spyOn(storage, 'setItem');
  page.hideSingleBar();
  receive('dealDialogMessage', kind);
  expect(exec.mock.lastCall!.slice(0, 2)).toEqual(['ServiceManager', action]);

  for (const html of [undefined, '<p>', '{}']) upload({ html });
  expect([page.showOptions, page.optionImgId, page.fromType, effects().length]).toEqual([false, 0, -1, 3]);
  upload({ html: '{"serverid":"185"}' });
  expect([page.showOptions, page.optionImgId, page.isShowDiaog]).toEqual([true, '185', false]);

  const [train] = page.ticketTypeList;
  posted.mockRejectedValueOnce(new Error('lost')).mockResolvedValueOnce('<h1>404</h1>');
  for (let time = 0; time < 2; time++) {
    await page.select(train!);
    expect([page.showOptions, page.isShowDiaog]).toEqual([true, false]);
  }
  posted.mockResolvedValueOnce({ header: {}, body: {}, scripttext: 'ui.toast("x")' });
  await page.select(train!);
  expect([page.showOptions, page.isShowDiaog, store.mock.calls]).toEqual([true, true, []]);
  posted.mockResolvedValueOnce({ header: {}, body: {} });
  await page.select(train!);
  expect([page.showOptions, page.isShowDiaog, store.mock.calls]).toEqual([
    false,
    false,
    [['ticketFromType', capture]],
  ]);
  expect(posted.mock.lastCall![0]).toBe(
    'http://erp/SYSN/uview/finace/Pages/MobilePhone/NoteFolder/InvoiceAdd.ashx?imageid=185&ticketid=5',
  );
});
