import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { lastRequest } from '@/shell/fake-post';
import { leavePage } from '@/shell/leaving';
import type { Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { StockPlan } from './stock-plan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} });
  document.body.innerHTML = '';
});

const editable = { display: 'editable', cansave: 1 } as const;
const columns: Record<string, ColumnHeader> = {
  '-ord': { cansave: 1 },
  '-IsNoKu': { cansave: 1 },
  title: {},
  num1: { display: 'readonly', title: '账面数量' },
  ku: { ...editable, title: '仓库' },
  intro: { ...editable, title: '备注' },
  AssistNum: {
    ...editable,
    title: '辅助',
    dynattributes: [{ n: 'display', v: '@a==1?"disedit":"editable"' }],
  },
};
type Row = [ord: Cell, isUnknown: Cell, title: Cell, num1: Cell, ku: Cell, intro?: Cell];

function open(
  rows: Row[] = [],
  { title = '盘点计划添加', base = {} as Record<string, Cell> } = {},
): StockPlan {
  const fields = Object.keys(base).map((dbname) => ({ dbname, value: base[dbname] }) as Field);
  const page = openEditor(
    {
      ui: { title },
      groups: [
        { title: '基本信息', fields },
        { title: '明细过滤', fields: [{ dbname: 'category', value: '' }] },
        { ...detailGroup(columns, rows, { dbname: 'detailInfoListView' }), title: '盘点明细' },
      ],
    },
    { page: new StockPlan(), url: 'http://erp/sysn/view/store/kupd/StocktakingPlanAdd.ashx' },
  );
  return page as StockPlan;
}

function receive(name: string, data: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}
const headers = ['title', 'ord', 'ku', 'num1', 'IsNoKu'].map((name) => ({ name }));
const offer = (...row: Cell[]) =>
  receive('pandianPlanlistViewAddRows', ['ok', '', { headers, rows: [row] }, 'ord,ku,gone', '', false]);
const titles = (page: StockPlan) => page.detailList.map(({ infos }) => infos.pName.value);
const save = { dbname: 'bill.dosave', cmdkey: 'bill.dosave' };
const notice = () => document.querySelector('.toast-box')?.textContent;
const answer = (text: string) =>
  [...document.querySelectorAll<HTMLElement>('.msg-mask button')]
    .find((one) => one.textContent === text)!
    .click();

test('a product joins a plan once; its line can be edited on a page of its own', () => {
  const page = open([null as never, ['1', '0', 'a', '5', 'x']]);
  const told = vi.fn();
  app.addMessageEvent('pdplanIsAdd', told);
  offer('a', '1', 'x', '5', '0');
  offer('b', '2', 'x', '', '1');
  offer('a', '1', 'y', '5', '0');
  offer('b', '2', 'x', '', '1');
  // The server may have nothing to offer.
  receive('pandian_add_row', { body: {} });
  expect(told.mock.calls).toEqual([[true], [false], [false], [true]]);
  expect(titles(page)).toEqual(['a', 'b', 'a']);
  expect([page.isShowTab, page.isDetail]).toEqual([true, 1]);
  const [, { details }] = page.detailList as [unknown, (typeof page.detailList)[0]];
  const quantities = page.detailList.map(({ infos }) => infos.pInfos[0]!.value);
  expect(quantities).toEqual(['5', '0.00', '5.00']);
  expect(details.map(({ dbname }) => dbname)).toEqual(['ku', 'intro']);

  void page.toEdit(page.detailList[1]!, 1);
  const fields = ['ku', 'intro'].map((dbname, place) => ({ dbname, value: 'xz'[place], text: 'xz'[place] }));
  receive('refreshListItem', [{ groups: [{ fields }] }]);
  expect(page.detailList[1]!.details[1]!.value).toBe('z');
  expect(page.details.rows.map((row) => row[5])).toEqual([undefined, 'z', '']);
  offer('b', '2', 'x', '', '1');
  expect(titles(page)).toHaveLength(3);
});

const serialCell = (numbers: string) => `__json:{CreateType:"2",SerialNumbers:"${numbers}"}`;

test('serial numbers stay with their products', () => {
  const serials = { '-ord': { cansave: 1 }, title: {}, kcxlh: { display: 'readonly', cansave: 1 } } as const;
  const { fields } = detailGroup(serials, [['1', 'a', serialCell('S1,S2')]], {
    dbname: 'detailInfoListView',
  });
  const page = openEditor(
    { ui: { title: '盘点计划添加' }, groups: [{ title: '盘点明细', visible: true, fields }] },
    { page: new StockPlan() },
  );
  const set = {
    headers: ['ord', 'title', 'kcxlh'].map((name) => ({ name })),
    rows: [['2', 'b', serialCell('S3')]],
  };
  receive('pandianPlanlistViewAddRows', ['ok', '', set, 'ord', '', true]);
  const shown = page.detailList.map(({ details: [field] }) => [field!.value, field!.display]);
  expect(shown).toEqual([['S1,S2', 'readonly'], ['S3', 'editable']]); // prettier-ignore
  const text = Bill.NetVerGetBillCBParams().get('detailInfoListView') as string;
  expect(text.match(/"SerialNumbers":"[^"]*"/g)).toEqual(['"SerialNumbers":"S1,S2"', '"SerialNumbers":"S3"']);
});

test('which products are counted is found by a filter or listed by hand', async () => {
  const page = open([], { base: { PdForm: '1' } });
  const shown = () => page.bill.groups![2]!.fields.map(({ dbname }) => dbname);
  const choice = async () => {
    await page.runButton(save);
    return lastRequest().values.isDetail as unknown;
  };
  expect([page.isShowTab, await choice(), page.isShowTab]).toEqual([false, '0', true]);
  page.tablineCur({ index: 1 });
  expect([await choice(), shown()]).toEqual(['1', ['detailInfoListView']]);
  page.tablineCur({ index: 0 });
  expect([await choice(), shown()]).toEqual(['0', ['category']]);
  page.bill.groups![2]!.fields[0]!.value = '3';
  page.tablineCur({ index: 1 });
  page.tablineCur({ index: 0 });
  expect(page.bill.groups![2]!.fields[0]!.value).toBe('3');

  page.bill.groups![0]!.fields[0]!.value = '0';
  expect([await choice(), lastRequest().cmdkey]).toEqual([undefined, undefined]);
  const changed = open([['1', '0', 'a', '5', 'x']], { title: '盘点计划修改', base: { PdForm: '0' } });
  await changed.runButton(save);
  expect([lastRequest().values.isDetail, changed.isShowTab]).toEqual(['1', false]);
  // A plan for the whole warehouse has no lines, and none are asked for.
  Bill.doFieldCallBack('PdPdFormChangeEvent');
  expect(changed.bill.groups![2]!.visible).toBe(false);
  changed.bill.groups![0]!.fields[0]!.value = '1';
  Bill.doFieldCallBack('PdPdFormChangeEvent');
  expect([changed.bill.groups![2]!.visible, changed.isShowTab]).toEqual([true, false]);
});

test('a new plan whose products are listed begins with the filter, without its button', () => {
  const page = open([], { base: { PdForm: '1' } });
  page.bill.groups![1]!.fields.push({ dbname: 'btnHtml' });
  Bill.doFieldCallBack('PdPdFormChangeEvent');
  const [, filter, details] = page.bill.groups!;
  expect([filter!.visible, page.isShowTab]).toEqual([false, true]);
  expect(details!.fields).toMatchObject([{ dbname: 'category' }, { dbname: 'btnHtml', visible: false }]);
  expect(post).not.toHaveBeenCalled();
});

test('products that were listed by hand stay, whatever the server says of the filter', async () => {
  const page = open([['1', '0', 'a', '5', 'x']], { base: { PdForm: '1' } });
  const lines = { ...detailGroup(columns, [], { dbname: 'detailInfoListView' }), title: '盘点明细' };
  const answers: ((answer: unknown) => void)[] = [];
  vi.mocked(post).mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const callback = { layouts: [{ dbname: lines.dbname }], newbill: { groups: [lines] } };
  const answer = () => answers.pop()!({ header: {}, body: { callback } });
  const choose = () => page.listCallback({ dbname: 'category', callback: { procname: 'Filter' } });

  page.tablineCur({ index: 0 });
  const first = choose();
  answer();
  await first;
  expect(page.bill.groups!.map(({ visible }) => visible)).toEqual([undefined, undefined, true]);
  const late = choose();
  page.tablineCur({ index: 1 });
  expect(titles(page)).toEqual(['a']);
  answer();
  // Now that the lines are in the form, the server has to know them.
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  expect(lastRequest().values.detailInfoListView).toContain('x');
  expect(page.details.rows).toHaveLength(1);
  lines.fields[0]!.listview!.rows = [['1', '0', 'a', '5', 'x']];
  answer();
  await late;
  expect(titles(page)).toEqual(['a']);
});

test('other lines belong to another method, also while the filter is shown', async () => {
  const page = open([['1', '0', 'a', '5', 'x']], { base: { PdForm: '1' } });
  page.detailGroup!.fields.unshift({ dbname: 'ScanfButtonBG' });
  page.tablineCur({ index: 0 });
  const list = detailGroup({ ...columns, '-batch': {} }, [], { dbname: 'detailInfoListView' }).fields[0]!;
  const layouts = [{}, {}, { fields: [{ dbname: list.dbname, updated: true }] }];
  const newbill = { groups: [{ fields: [] }, { fields: [] }, { fields: [list] }] };
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { layouts, newbill } } });
  Bill.doFieldCallBack('PdMethodChangeEvent');
  page.tablineCur({ index: 1 });
  expect([page.detailList, page.details.rows]).toEqual([[], []]);

  // What joins before the new list is there moves into it.
  offer('b', '2', 'x', '', '1');
  await vi.waitFor(() => expect(page.details.list!.headers).toHaveLength(8));
  offer('c', '3', 'x', '', '1');
  expect([titles(page), page.details.rows.map(([ord]) => ord)]).toEqual([
    ['b', 'c'],
    ['2', '3'],
  ]);
  expect(page.bill.groups![2]!.fields.map(({ dbname }) => dbname)).toEqual(['ScanfButtonBG', list.dbname]);
});

test('a plan that locks the stock is saved once the user agrees', async () => {
  const page = open([], { base: { IsLockSortck: 1 } });
  const saving = [page.runButton(save)];
  await vi.waitFor(() => answer('取消'));
  await saving[0];
  expect(post).not.toHaveBeenCalled();
  saving.push(page.runButton(save));
  await vi.waitFor(() => answer('确定'));
  await saving[1];
  await page.runButton(save);
  expect(post).toHaveBeenCalledTimes(2);
});

test('who goes back while a plan is being saved stays until it is', async () => {
  const page = open();
  const close = vi.fn();
  let saved!: (answer: PageDocument) => void;
  vi.mocked(post).mockReturnValue(new Promise((resolve) => (saved = resolve)));
  const saving = page.runButton(save);
  void leavePage(close);
  expect(close).not.toHaveBeenCalled();
  saved({ header: {}, body: { callback: { scripttext: 'ui.toast("保存成功")' } } });
  await saving;
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
});

test('a product that the books don’t know needs a warehouse when it is listed by hand', async () => {
  const page = open([['1', '1', 'a', '', '__json:{"fieldvalue":""}']], { base: { PdForm: '1' } });
  await page.runButton(save);
  expect([notice(), vi.mocked(post).mock.calls]).toEqual(['a产品仓库信息不允许为空!', []]);
  page.tablineCur({ index: 0 });
  await page.runButton(save);
  expect(post).toHaveBeenCalledOnce();
});

test('products are chosen from those of the warehouse', async () => {
  const page = open([], { base: { PdwarehouseId: '', Pdmethod: 1, PdForm: 1 } });
  await page.sdAdd();
  expect([notice(), vi.mocked(post).mock.calls]).toEqual(['请选择仓库', []]);
  page.bill.groups![0]!.fields[0]!.defvalue = '6,7';
  await page.sdAdd();
  expect(vi.mocked(post).mock.lastCall![0]).toBe(
    'http://erp/SYSN/view/store/kupd/InventoryProductChoose.ashx' +
      '?DefaultPdwarehouseId=6,7&Pdmethod=1&PdForm=1&IsAdd=true',
  );
  expect(Object.keys(lastRequest().values)).toEqual(['ClientHostUrl', 'detailInfoListView']);

  const opens = vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  await page.sdAdd();
  expect(opens).toHaveBeenCalledOnce();
  const late = page.sdAdd();
  page.bill.groups![0]!.fields[0]!.value = '8';
  await late;
  expect(opens).toHaveBeenCalledOnce();
});
