import { flushPromises } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { noteEntered } from '@/document/entries';
import { completeChanges } from '@/document/form-changes';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { NumberTextControl } from '@/fields/detailed-number';
import { enterPage } from '@/fields/present-fields';
import { readEnvelope } from '@/shell/fake-post';
import type { CallbackRecord, Cell, ColumnHeader, Field, Group, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { BatchForm } from './batch-form';
import { batchScan } from './batch-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const refreshed = vi.fn();
const continued = vi.fn();
const scanned = vi.fn();
const sent = vi.fn();
const routed = vi.fn();

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  // A page that has closed takes no more taps for a while.
  vi.setSystemTime(Date.now() + 60000);
  for (const spy of [refreshed, continued, scanned, sent, routed]) spy.mockReset();
  document.body.innerHTML = '';
});

const number = { uitype: 'numberbox', cansave: 1, notnull: 1 } as const;
const counts = (name: string) => ({
  ...number,
  callback: [{ procname: `client:HandleFieldFormul("${name}",0,2)` }],
});
const results = [
  { n: '退货', v: 1 },
  { n: '返工', v: 2 },
];
const columns: Record<string, ColumnHeader> = {
  '-Id': { cansave: 1 },
  ProductName: { title: '名称' },
  ProductOrder1: { title: '产品编号' },
  ProductType1: { title: '型号' },
  Recnum: { ...counts('Recnum'), title: '质检数量', min: 0.00000001, numbit: 4 },
  OkNum: { ...number, title: '合格', min: -0.00000001 },
  FailNum: { ...counts('FailNum'), title: '不合格', min: -0.00000001 },
  '-OKRate': { uitype: 'ratebitbox', unit: '%', cansave: 1 },
  SpResult: { uitype: 'selectbox', title: '处理结果', cansave: 1, source: { options: results } },
  '-unitname': {},
  '-a': {},
  '-b': {},
};

type Row = [id: number, name: string, quantity: Cell, failed?: Cell, result?: Cell];
const row = ([id, name, quantity, failed = 0, result = 2]: Row): Cell[] =>
  [id, name, `C${id}`, 'M', quantity, Number(quantity) - Number(failed), failed, 100, result].concat(
    '台',
    '',
    '',
  );
const lines = (...rows: Row[]): Group =>
  detailGroup(columns, rows.map(row), { dbname: 'batchlvf', notnull: 1 });

const head = (): Field[] => [
  { dbname: 'title', title: '质检主题', uitype: 'textbox', value: '来料', visible: true, notnull: 1 },
  {
    dbname: 'CaiGouTitle',
    title: '关联采购',
    uitype: 'linkbox',
    value: '',
    callback: [{ procname: 'OrderChange' }],
  },
  { dbname: 'TaskTitle', title: '关联质检任务', uitype: 'linkbox', value: '' },
  { dbname: 'cgOrd', value: '' },
];

function open(rows: Row[], caption = '质检添加-多产品', fields = head()): BatchForm {
  const groups = [{ dbname: 'base', title: '质检信息', visible: true, fields }, lines(...rows)];
  const page = openEditor(
    { caption, ui: { title: caption }, groups },
    {
      page: new BatchForm(),
      header: { ratebit: 1 },
      url: 'http://erp/sysn/view/store/caigouqc/caigouQCMobileBatchAdd.ashx',
      script: () =>
        Object.assign(window, {
          getIntoScanfPageCaigou: scanned,
          getIntoScanfQCPageCaigou: continued,
          refreshPageList: refreshed,
        }),
    },
  ) as BatchForm;
  Object.assign(page.qvml.body, { model: 'bill' });
  app.sendMessage = sent;
  ui.CQVMLPageHandle = routed.mockResolvedValue(true);
  return page;
}

const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);
const notice = () => document.querySelector('.toast-box')?.textContent;

/** The command and the values of each request since the last look. */
const posted = () =>
  vi
    .mocked(post)
    .mock.calls.splice(0)
    .map(([url, envelope]) => {
      const { cmdkey, cmdtxt, values } = readEnvelope(envelope);
      return { url, cmdkey, cmdtxt, ...values };
    }) as Record<string, string>[];
const rowsIn = (text = '') =>
  text
    .split('\u0002\u0004')
    .slice(1)
    .map((line) => line.split('\u0001\u0003'));

const fieldOn = (page: BatchForm, card: number, name: string) =>
  page.detailList[card]!.details.find(({ dbname }) => dbname === name)!;
function enter(page: BatchForm, card: number, name: string, value: string): void {
  const field = fieldOn(page, card, name);
  field.value = value;
  noteEntered(field, card);
  page.inputTextChange(field, card);
}
const failures = (page: BatchForm) => page.detailList.map((_, card) => fieldOn(page, card, 'FailNum').value);
const hears = (name: string | RegExp, data?: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid.match(name))!.fun(data as never);

test('a product has a card with its names, and its numbers as the page writes them', () => {
  const page = open([
    [5, '<b>轴承</b>', '1,200'],
    [6, '电机', 3, '', 9],
  ]);
  const [{ infos }] = page.detailList as [BatchForm['detailList'][0]];
  const written = [infos.pName, ...infos.pInfos].map(({ title, value }) => [title, value]);
  expect(written).toEqual([
    ['产品名称', '<b>轴承</b>'],
    ['编号', 'C5'],
    ['型号', 'M'],
  ]);
  expect(fieldOn(page, 0, 'Recnum')).toMatchObject({ value: '1200.00', unit: '台', min: '0.00000001' });
  expect(fieldOn(page, 0, 'OKRate')).toMatchObject({ value: '100.0', visible: false });
  // What becomes of the goods is always decided.
  expect([0, 1].map((card) => fieldOn(page, card, 'SpResult').text)).toEqual(['返工', '退货']);
  expect(page.checkNumber).toBe('质检总数：1203.00');
});

test('numbers follow the one that is typed, on their card alone, and all of them are posted', async () => {
  const page = open([
    [5, '轴承', 200],
    [6, '电机', 3],
  ]);
  enter(page, 0, 'FailNum', '5');
  expect(fieldOn(page, 0, 'OkNum').value).toBe('195.00');
  expect(fieldOn(page, 1, 'OkNum').value).toBe('3.00');
  answers({});
  await page.save();
  const [save] = posted();
  expect(save).toMatchObject({ cmdkey: 'SysBillSave', title: '来料' });
  expect(rowsIn(save!.batchlvf)).toEqual([
    ['5', '200', '195.00', '5', '97.5', '2'],
    ['6', '3.00', '3.00', '0.00', '100.0', '2'],
  ]);
});

test('private scripts count, write and post as the page does', () => {
  const page = open([
    [5, '轴承', 200],
    [6, '电机', 3],
  ]);
  enter(page, 1, 'FailNum', '1');
  fieldOn(page, 1, 'FailNum').value = '2';
  window.HandleFieldFormul!('FailNum', 0, 1);
  expect(fieldOn(page, 1, 'OkNum').value).toBe('1.0');
  expect(window.FormatNumber!('1,234.565', 2)).toBe('1234.57');
  const [chosen] = rowsIn((window as FormHooks).getLvwData!(page.details.list!, { 1: 1 }));
  expect(chosen![0]).toBe('6');
  const values = Bill.NetVerGetBillCBParams();
  Object.assign(values, { title: `${(values as unknown as Record<string, string>).title}检`, added: 1 });
  expect([values.get('title'), values.get('added')]).toEqual(['来料检', 1]);
});

test('products that the server makes anew keep what was entered, unless it knows better', async () => {
  const page = open([
    [5, '轴承', 200],
    [6, '电机', 3],
    [7, '螺栓', 9],
  ]);
  // It has refused an order since.
  vi.mocked(post).mockRejectedValueOnce('没有待检的产品');
  await page.listCallback('OrderChange', '0');
  enter(page, 0, 'FailNum', '5');
  page.getGroupListView();
  // This comes too late for the server.
  enter(page, 0, 'FailNum', '6');
  enter(page, 1, 'FailNum', '1');
  page.details.tick(1);
  const refresh = (made: Group) =>
    page.updateBillDatasToDatas({
      header: {},
      body: { callback: { newbill: { groups: [{ fields: [] }, made] } } },
    });
  const told = lines([5, '轴承', 200, 5], [6, '电机', 3]);
  // The server's share has more decimals than the page writes.
  told.fields[0]!.listview!.rows[0]![7] = 97.4999;
  refresh(structuredClone(told));
  expect([failures(page), page.details.ticks]).toEqual([['6', '1'], [1]]);
  // This doesn't reach it.
  page.getGroupListView();
  page.untellLines();
  refresh(told);
  expect(failures(page)).toEqual(['6', '1']);
  page.getGroupListView();
  refresh(lines([6, '电机', 3, 2], [8, '垫圈', 4]));
  expect([failures(page), page.details.ticks]).toEqual([['2.00', '0.00'], [0]]);
});

/** Lines with a sample, and a remark; two of them look alike. */
const wholeLines = (): Group => {
  const group = lines([0, '轴承', 200], [0, '轴承', 200], [6, '电机', 3]);
  const { headers, rows, showmaps } = group.fields[0]!.listview!;
  Object.assign(headers[5]!, counts('OkNum'));
  headers.push({ ...counts('NumQC'), dbname: 'NumQC' }, { dbname: 'remark', uitype: 'textbox', cansave: 1 });
  showmaps!.push(headers.length - 2, headers.length - 1);
  // The unit stays the third from the end.
  group.fields[0]!.listview!.rows = rows.map((row) => [...row, 0, '']);
  return group;
};

const sampleLines = (): Group => {
  const group = wholeLines();
  const { headers, rows } = group.fields[0]!.listview!;
  for (const header of headers)
    if (header.callback) header.callback = [{ procname: `client:HandleFieldFormul("${header.dbname}",1,2)` }];
  // Of a sample, nothing is known yet.
  for (const row of rows) row[5] = 0;
  return group;
};

const take = (page: BatchForm, group: Group) =>
  page.updateBillDatasToDatas({
    header: {},
    body: { callback: { newbill: { groups: [{ fields: [] }, group] } } },
  } as unknown as PageDocument);

test('whether all or only a sample is looked at, what was entered stays, and the rest follows from it', () => {
  const page = open([]);
  const numbers = (card: number) =>
    ['Recnum', 'NumQC', 'OkNum', 'FailNum', 'OKRate'].map((name) => Number(fieldOn(page, card, name).value));
  const decided = () => [fieldOn(page, 1, 'SpResult').value, fieldOn(page, 1, 'remark').value];
  take(page, wholeLines());
  enter(page, 0, 'NumQC', '20');
  enter(page, 0, 'FailNum', '5');
  enter(page, 1, 'OkNum', '150');
  enter(page, 1, 'remark', '划伤');
  enter(page, 1, 'SpResult', '1');
  take(page, sampleLines());
  expect([numbers(0), decided()]).toEqual([[200, 20, 15, 5, 75], ['1', '划伤']]); // prettier-ignore
  // Where nothing was entered, the server's numbers hold.
  expect(numbers(2)).toEqual([3, 0, 0, 0, 100]);
  // The sample is smaller than what had passed of all.
  enter(page, 1, 'NumQC', '80');
  expect(numbers(1)).toEqual([200, 80, 30, 50, 37.5]);
  // None of the sample has passed, which is what the server begins with, too.
  enter(page, 2, 'NumQC', '1');
  enter(page, 2, 'OkNum', '0');
  take(page, wholeLines());
  expect([0, 1, 2].map(numbers)).toEqual([
    [200, 20, 195, 5, 97.5],
    [200, 80, 150, 50, 75],
    [3, 1, 2, 1, 66.7],
  ]);
  expect(decided()).toEqual(['1', '划伤']);
  take(page, sampleLines());
  expect(numbers(2)).toEqual([3, 1, 0, 1, 0]);
});

test('what failed stays, too, when the number that has passed is being typed', () => {
  const page = open([]);
  take(page, wholeLines());
  const tell = (_event: string, ...typed: unknown[]) =>
    page.inputTextChange(...(typed as [field: Field, card: number]));
  const control = new NumberTextControl(fieldOn(page, 2, 'OkNum'), { index: 2 }, tell);
  const el = document.body.appendChild(document.createElement('input'));
  Object.assign(control, { component: { vnode: { el } } });
  const leave = enterPage(control);
  control.created();
  el.focus();
  control.focus();
  control.typed = '0';
  control.noteEntry();
  take(page, sampleLines());
  expect(control.typed).toBe('0');
  control.format();
  expect(Number(fieldOn(page, 2, 'FailNum').value)).toBe(3);
  leave();
});

test('what was entered over the camera stands when the mode changes before the page has it', async () => {
  const mode: Field = {
    dbname: 'QTMode',
    uitype: 'radioboxs',
    value: '0',
    callback: [{ procname: 'ModeChange' }],
  };
  const page = open([], undefined, [...head(), mode]);
  take(page, wholeLines());
  enter(page, 2, 'FailNum', '1');
  page.getGroupListView();
  const scanned = wholeLines();
  scanned.fields[0]!.listview!.rows[2]![6] = 2;
  const before = { fields: [{ ...mode }] } as Group;
  answers({ newbill: { groups: [before, scanned] } });
  answers({ newbill: { groups: [{ fields: [] } as unknown as Group, sampleLines()] } });
  page.bill.groups![0]!.fields.at(-1)!.value = '1';
  await page.listCallback('ModeChange', '0');
  expect(posted().map(({ cmdtxt, QTMode }) => [cmdtxt, QTMode])).toEqual([
    ['OnScanfChildrenRefresh', '1'],
    ['ModeChange', '1'],
  ]);
  expect(failures(page).map(Number)).toEqual([0, 0, 2]);
});

test('a card has the limits and options that the server names last, whatever its numbers', () => {
  const page = open([[5, '轴承', 200]]);
  const made = lines([5, '轴承', 200]);
  const { headers } = made.fields[0]!.listview!;
  Object.assign(headers[4]!, { max: 150 });
  Object.assign(headers[8]!, { source: { options: [...results, { n: '报废', v: 3 }] } });
  take(page, made);
  expect(Number(fieldOn(page, 0, 'Recnum').max)).toBe(150);
  expect(fieldOn(page, 0, 'SpResult').source!.options).toHaveLength(3);
});

test('an order that is refused takes nothing with it, and gives way to what is scanned', async () => {
  const rows: Row[] = [
    [0, '轴承', 200],
    [0, '电机', 3],
  ];
  const page = open(rows);
  const named = (name: string) => page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name)!;
  page.getGroupListView();
  enter(page, 0, 'FailNum', '5');
  answers({ newbill: { groups: [{ fields: head() } as Group, lines(...rows)] } });
  vi.mocked(post).mockRejectedValueOnce('没有待检的来料');
  await page.listCallback({ src: named('CaiGouTitle'), CaiGouTitle: '8', ord: 8 });
  expect(failures(page)).toEqual(['5', '0.00']);
  const found = head().map((field) => (field.dbname === 'cgOrd' ? { ...field, value: '9' } : field));
  answers({ newbill: { groups: [{ fields: found } as Group, lines(...rows)] } });
  hears('scan-childSaveEventbox', { productID: 9, type: 1 });
  await flushPromises();
  expect(named('cgOrd').value).toBe('9');
});

test('a choice that the server is yet to learn stands, whatever it answers to another one', async () => {
  const mode = { dbname: 'QTMode', uitype: 'radioboxs', value: '0', callback: [{ procname: 'ModeChange' }] };
  const page = open([[5, '轴承', 200]], '质检添加-多产品', [...head(), { ...mode }]);
  const shown = () => page.bill.groups![0]!.fields.at(-1)!;
  shown().value = '1';
  vi.mocked(post).mockImplementationOnce(() => {
    app.loginOut('请重新登录');
    return Promise.reject('请重新登录');
  });
  await page.listCallback('ModeChange', '0');
  answers({ newbill: { groups: [{ fields: [...head(), mode] } as Group, lines([5, '轴承', 200])] } });
  await page.listCallback('OrderChange', '0');
  expect(shown().value).toBe('1');
  posted();
  answers({});
  expect(await completeChanges()).toBe(true);
  expect(posted()).toMatchObject([{ cmdtxt: 'ModeChange', QTMode: '1' }]);
});

test('what is chosen while there are no products is news for the server, too', () => {
  const page = open([]);
  page.getGroupListView();
  expect(page.areLinesTold()).toBe(true);
  answers({});
  void page.listCallback('OrderChange', '0');
  expect(page.areLinesTold()).toBe(false);
});

test('lines that got lost are asked for again when the server has answered to a choice', async () => {
  const page = open([[5, '轴承', 200]]);
  privateScript(batchScan());
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.mocked(post).mockRejectedValueOnce(new AxiosError()).mockRejectedValueOnce(new AxiosError());
  window.refreshPageList!();
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  posted();
  let answer!: (document: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (answer = done)));
  void page.listCallback('OrderChange', '0');
  const saved = page.save();
  await flushPromises();
  expect(posted().map(({ cmdtxt }) => cmdtxt)).toEqual(['OrderChange']);
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: {} } });
  answer({ header: {}, body: { callback: {} } } as PageDocument);
  await saved;
  expect(posted().map(({ cmdtxt, cmdkey }) => cmdtxt ?? cmdkey)).toEqual([
    'OnScanfChildrenRefresh',
    'SysBillSave',
  ]);
});

test('products that look alike keep what was entered on each', () => {
  const alike: Row[] = [
    [0, '螺丝', 10],
    [0, '螺丝', 10],
  ];
  const page = open(alike);
  enter(page, 0, 'FailNum', '3');
  enter(page, 1, 'FailNum', '4');
  const callback = { newbill: { groups: [{ dbname: 'base', fields: [] }, lines(...alike)] } };
  page.updateBillDatasToDatas({ header: {}, body: { callback } } as unknown as PageDocument);
  expect(failures(page)).toEqual(['3', '4']);
});

test('a picked order fills the fields of its columns, and the server is told', async () => {
  const page = open([]);
  const [, order] = page.bill.groups![0]!.fields;
  answers({ newbill: { groups: [{ fields: [] }, lines([5, '轴承', 200])] } });
  await page.listCallback({ src: order, CaiGouTitle: '7', TITLE: '轴承采购', ord: 7 });
  expect(posted()).toMatchObject([
    {
      cmdtxt: 'OrderChange',
      __billbackevent: 'OrderChange',
      title: '轴承采购',
      CaiGouTitle: '7',
      cgOrd: '7',
    },
  ]);
  expect(page.detailList).toHaveLength(1);
  // What is picked on a card isn't for the form.
  answers({});
  await page.listCallback({ src: fieldOn(page, 0, 'SpResult'), position: 0, title: '仓库', ord: 2 });
  expect(posted()[0]).toMatchObject({ title: '轴承采购', cgOrd: '7' });
  // A field that was filled by a scan has a title, too; that isn't the subject.
  answers({ scripttext: 'ui.toast("没有待检的来料")' });
  await page.listCallback({ ...order! });
  expect(posted()[0]).toMatchObject({ title: '轴承采购' });
  expect(notice()).toBe('没有待检的来料');
});

test('a subject that somebody has written stands when an order is picked, and one that was proposed follows', async () => {
  const page = open([]);
  const [subject, order] = page.bill.groups![0]!.fields;
  const write = (value: string) => {
    Object.assign(subject!, { value, text: value });
    noteEntered(subject!);
  };
  const pick = async (TITLE: string, meanwhile = () => {}) => {
    vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: {} } } as PageDocument);
    const picked = page.listCallback({ src: order, CaiGouTitle: '7', TITLE, ord: 7 });
    meanwhile();
    await picked;
    return [subject!.value, posted().at(-1)!.title];
  };
  write('急件');
  expect(await pick('轴承采购')).toEqual(['急件', '急件']);
  write('');
  expect(await pick('轴承采购')).toEqual(['轴承采购', '轴承采购']);
  expect(await pick('电机采购')).toEqual(['电机采购', '电机采购']);
  // The answer knows nothing of what is written while it is on its way: the server is asked again.
  const groups = [{ dbname: 'base', fields: [{ ...subject!, value: '螺丝采购', text: '螺丝采购' }] }];
  vi.mocked(post).mockResolvedValueOnce({
    header: {},
    body: { callback: { newbill: { groups } } },
  } as PageDocument);
  expect(await pick('螺丝采购', () => write('急件'))).toEqual(['急件', '急件']);
});

test('the page may begin with a scan, and goes on scanning once it is known what is inspected', () => {
  open([]);
  expect(scanned).not.toHaveBeenCalled();
  const page = open([], '扫码来料质检');
  expect(scanned).toHaveBeenCalledOnce();
  page.SacnQc();
  expect(notice()).toBe('关联采购不可为空');
  for (const field of page.bill.groups![0]!.fields) field.value = '7';
  page.SacnQc();
  expect(continued.mock.calls).toEqual([[true]]);
});

test('cards leave when the server has deleted their products', async () => {
  const page = open([
    [5, '轴承', 200],
    [6, '电机', 3],
    [7, '螺栓', 9],
    [8, '垫圈', 4],
  ]);
  answers({});
  await page.deletePd(page.detailList[0]!);
  expect(posted()).toMatchObject([
    { __msgId: 'sys.listview.handlebtnclick', listviewid: 'batchlvf', keyfieldvalue: '5' },
  ]);
  page.btnEditFun();
  page.details.tick(2);
  page.details.tick(0);
  ui.confirm = vi.fn().mockResolvedValue('confirm');
  vi.mocked(post).mockRejectedValueOnce(new Error());
  await page.deleteDetail();
  // An error page instead of an answer.
  vi.mocked(post).mockResolvedValueOnce('Runtime Error');
  await page.deleteDetail();
  expect(page.detailList).toHaveLength(3);
  answers({});
  await page.deleteDetail();
  const deletion = posted().pop();
  expect([deletion!.cmdkey, rowsIn(deletion!.batchlvf).map(([id]) => id)]).toEqual([
    'SysBillDelete',
    ['6', '8'],
  ]);
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['螺栓']);
  // The server is told of nothing, too.
  answers({});
  await page.deleteDetail();
  expect([rowsIn(posted().pop()!.batchlvf), page.detailList.length]).toEqual([[], 1]);
  // With the last one, there is nothing left to edit.
  page.details.tickAll(true);
  answers({});
  await page.deleteDetail();
  expect([page.isEditModel, page.checkNumber]).toEqual([false, '质检总数：0.00']);
});

test('a product that is deleted while the form waits for an answer doesn’t come back with it', async () => {
  const rows: Row[] = [
    [5, '轴承', 200],
    [6, '电机', 3],
  ];
  const page = open(rows);
  const [, src] = page.bill.groups![0]!.fields;
  let answer!: (document: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (answer = done)));
  void page.listCallback({ src, CaiGouTitle: '7' });
  answers({});
  const deletion = page.deletePd(page.detailList[0]!);
  await flushPromises();
  answer({
    header: {},
    body: { callback: { newbill: { groups: [{ fields: [] }, lines(...rows)] } } },
  } as unknown as PageDocument);
  await deletion;
  await flushPromises();
  expect(page.detailList.map(({ infos }) => infos.pName.value)).toEqual(['电机']);
});

test('a product that was edited on its own page comes back as it is there', async () => {
  const page = open([
    [5, '轴承', 200],
    [6, '电机', 3],
  ]);
  answers({});
  await page.listCallback({ src: page.bill.groups![0]!.fields[1], CaiGouTitle: '7' });
  posted();
  enter(page, 0, 'FailNum', '5');
  enter(page, 1, 'FailNum', '1');
  answers({ scripttext: 'var __js_v_vr1="caigouQCMobileBatchMxEdit.ashx?id=6";;app.OpenUrl(__js_v_vr1)' });
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { bill: {} } } as PageDocument);
  await page.toEdit(page.detailList[1]!);
  const [asked, opened] = posted();
  expect(asked).toMatchObject({
    __msgid: 'SysBillMobileShowMoreEditPage',
    __selectlistid: 6,
    __isupdatedModel: '1',
    FailNum: '1',
  });
  expect(opened!.url).toBe('http://erp/sysn/view/store/caigouqc/caigouQCMobileBatchMxEdit.ashx?id=6');
  const [{ body }] = routed.mock.lastCall as [PageDocument];
  const { cbName } = body.bill as { cbName: string };

  // Nothing has failed there in the end.
  answers({ newbill: { groups: [{ fields: [] }, lines([5, '轴承', 200], [6, '电机', 3])] } });
  hears(cbName, 'refresh');
  await flushPromises();
  // The order that was picked before isn't picked once more.
  const event = 'OnScanfChildrenRefresh';
  expect(posted()).toMatchObject([
    { cmdkey: 'SYSBillFieldCallBack', cmdtxt: event, __billbackevent: event, childrefreshEventbox: '' },
  ]);
  expect(failures(page)).toEqual(['5', '0.00']);
});

test.each([
  [[[5, '轴承', '', 0]], 'Recnum', '', '质检数量不可为空'],
  [[[5, '轴承', 2, 0]], 'SpResult', false, '处理结果不可为空'],
  [[[5, '轴承', 2, 0]], 'Recnum', '0', '质检数量不可低于下限，下限为：0'],
  [[[5, '轴承', 2, 0]], 'FailNum', '-1', '不合格不允许录入负数'],
  [[[5, '轴承', 2, 0, '']], '', '', '处理结果不可为空'],
  [[], '', '', '质检明细不能为空'],
] as [Row[], string, unknown, string][])('%o with %s %o isn’t saved', async (rows, name, value, problem) => {
  const page = open(rows);
  if (name) fieldOn(page, 0, name).value = value as string;
  await page.save();
  expect([notice(), posted()]).toEqual([problem, []]);
});

test('products that come only when the form is saved are looked at first', async () => {
  const page = open([]);
  const [, src] = page.bill.groups![0]!.fields;
  vi.mocked(post).mockRejectedValueOnce(new Error());
  await page.listCallback({ src, CaiGouTitle: '7' });
  answers({ newbill: { groups: [{ fields: [] }, lines([5, '轴承', 200])] } });
  await page.save();
  expect(notice()).toBe('质检明细 已变更，请核对后重试');
  // Those that are only made anew are known.
  vi.mocked(post).mockRejectedValueOnce(new Error());
  await page.listCallback({ src, CaiGouTitle: '7' });
  answers({ newbill: { groups: [{ fields: [] }, lines([5, '轴承', 190])] } });
  answers({});
  posted();
  await page.save();
  expect(posted().map(({ cmdkey }) => cmdkey)).toEqual(['SYSBillFieldCallBack', 'SysBillSave']);
  // Another order may have only some of them.
  vi.mocked(post).mockRejectedValueOnce(new Error());
  await page.listCallback({ src, CaiGouTitle: '8', ord: 8 });
  answers({ newbill: { groups: [{ fields: [] }, lines([5, '轴承', 190])] } });
  posted();
  await page.save();
  expect(posted()).toHaveLength(1);
});

test('an order that got lost isn’t asked for again once another one was picked', async () => {
  const page = open([[5, '轴承', 200]]);
  const [, src] = page.bill.groups![0]!.fields;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.mocked(post).mockRejectedValueOnce(new AxiosError());
  void page.listCallback({ src, CaiGouTitle: '7' });
  await vi.advanceTimersByTimeAsync(2000);
  let answer!: (document: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (answer = done)));
  const picked = page.listCallback({ src, CaiGouTitle: '8' });
  await vi.advanceTimersByTimeAsync(1000);
  answer({ header: {}, body: { callback: {} } } as PageDocument);
  await picked;
  vi.useRealTimers();
  await flushPromises();
  expect(posted().map(({ CaiGouTitle }) => CaiGouTitle)).toEqual(['7', '8']);
});

test('a saved inspection closes, or gives way to what follows; that can be tried again', async () => {
  const page = open([[5, '轴承', 200]]);
  ui.close = vi.fn();
  answers({ scripttext: "ui.toast('保存未成功')" });
  await page.save();
  expect(ui.close).not.toHaveBeenCalled();
  answers({ scripttext: "ui.toast('质检;成功');app.sendMessage('other')" });
  await page.save();
  expect([notice(), sent.mock.calls]).toEqual(['质检;成功', [['onRefreshMessage']]]);
  expect(ui.close).toHaveBeenCalledOnce();
  posted();

  const next = open([[5, '轴承', 200]]);
  ui.close = vi.fn();
  vi.setSystemTime(Date.now() + 60000);
  answers({ scripttext: 'var __js_v_vr1="../kuin/MobileKuin.ashx?ord=3";;app.OpenUrl(__js_v_vr1)' });
  vi.mocked(post).mockRejectedValueOnce(new Error());
  await next.save();
  expect(ui.close).not.toHaveBeenCalled();
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { bill: {} } } as PageDocument);
  await next.save();
  expect(posted().map(({ url, cmdkey }) => [url!.split('/').pop(), cmdkey])).toEqual([
    ['caigouQCMobileBatchAdd.ashx', 'SysBillSave'],
    ['MobileKuin.ashx?ord=3', undefined],
    ['MobileKuin.ashx?ord=3', undefined],
  ]);
  expect(ui.close).toHaveBeenCalledOnce();
});

test('approvers are posted with the inspection, where a button asks for them', async () => {
  const page = open([[5, '轴承', 200]]);
  const fields = [
    { dbname: 'reviewers', uitype: 'checkboxs' },
    { dbname: 'savetype', value: '1' },
  ] as Field[];
  const commandbuttons = [{ dbname: 'bill.dosave' }];
  answers({ newbill: { layers: [{ groups: [{ fields }], commandbuttons }] } });
  await page.save();
  expect([page.showSpLayer, page.layerData]).toMatchObject([true, { dbname: 'reviewers', isRadio: false }]);
  const selectData = [
    { n: '甲', v: 3 },
    { n: '乙', v: 4 },
  ];
  posted();
  answers({});
  await page.confirmSp({ selectData, selectId: [], selectName: [], datas: page.layerData });
  expect(posted()).toMatchObject([{ cmdkey: 'SysBillSave', reviewers: '3,4', savetype: '1' }]);
});

test('a scanned product that the server refuses isn’t asked for again by the save', async () => {
  const page = open([[5, '轴承', 200]]);
  vi.mocked(post).mockRejectedValueOnce('没有待检的来料');
  hears('scan-childSaveEventbox', { productID: 9, type: 1 });
  await flushPromises();
  answers({});
  await page.save();
  expect(posted().map(({ cmdkey }) => cmdkey)).toEqual(['SYSBillFieldCallBack', 'SysBillSave']);
});

test('a scanned product that belongs to nothing here is saved with the form', async () => {
  const page = open([[5, '轴承', 200]]);
  const groups = [{ fields: head() }, lines([5, '轴承', 200], [6, '电机', 3])];
  vi.mocked(post).mockImplementationOnce(async () => {
    // The answer comes with the subject from before.
    page.bill.groups![0]!.fields[0]!.value = '轴承来料';
    return { header: {}, body: { callback: { newbill: { groups } } } } as PageDocument;
  });
  hears('scan-childSaveEventbox', { productID: 9, type: 1 });
  await flushPromises();
  expect(posted()).toMatchObject([
    {
      cmdtxt: 'OnScanfChildrenSave',
      childSaveEventbox: 9,
      title: '来料',
      batchlvf: expect.stringContaining('Recnum'),
    },
  ]);
  expect([page.detailList.length, refreshed.mock.calls]).toEqual([2, [[{ productID: 9, type: '0' }]]]);
  expect(page.bill.groups![0]!.fields[0]!.value).toBe('轴承来料');
});
