import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import type { EditorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';
import { StockConfirmation } from './confirmation';
import { stockInConfirmation, stockOutConfirmation } from './confirmation-script';
import { contractStockOut } from './contract-stock-out';
import { completeForm } from '@/document/form-changes';
import { LinesBefore } from '@/editor/lines-before';
import { scanTask } from '@/editor/scan-posts';
import { QuantityControl } from '@/fields/quantity-control';
import { tellQuantity } from './scanned-quantity';
import { directStockOut, stockOutApplication } from './stock-out-form';
import { dispatchLineEditor, requestLineEditor } from './stock-out-line-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const edited = { display: 'editable', cansave: 1 } as const;

interface Opening {
  caption?: string;
  columns?: Record<string, ColumnHeader>;
  rows?: Cell[][];
  fields?: Field[];
  page?: EditorPage;
  url?: string;
  name?: string;
}

function open(script: () => EditorScript, opening: Opening): EditorPage {
  const { caption = '出库', columns = {}, rows = [], fields = [], page, url, name = 'kuoutlist' } = opening;
  const groups = [
    { dbname: 'base', title: '基本信息', fields },
    detailGroup(columns, rows, { dbname: name }),
  ];
  const bill = { caption, ui: { title: caption }, ord: 7, groups };
  const header = { pricebit: { sale: 2, store: 2 } } as PageDocument['header'];
  return openEditor(bill, { page, url, header, script: () => privateScript(script()) });
}

const rowsOf = (page: EditorPage) => page.details.rows.map((row) => [...row]);

const unitColumns: Record<string, ColumnHeader> = {
  '-id': edited,
  title: {},
  num1: edited,
  '-bl': {},
  '-assistunitname': {},
  assistnum: edited,
};

test.each([directStockOut, stockOutApplication])('the other unit follows the first, if any', (script) => {
  const page = open(script, {
    columns: unitColumns,
    rows: [
      [1, 'a', 1, 2.5, '箱', 2.5],
      [2, 'b', 1, 2.5, '', 9],
      [3, 'c', 1, '1,200.00', '箱', 1200],
    ],
  });
  page.detailList.forEach(({ infos: { pNum } }, position) => {
    pNum.value = '4';
    page.sumvUpdate(pNum, position);
  });
  const quantities = () => rowsOf(page).map((row) => [row[2], row[5]]);
  expect(quantities()).toEqual([['4', '10.00'], ['4', 9], ['4', '4800.00']]); // prettier-ignore

  // What was typed since stands when somebody only looks into the quantity.
  const { infos, details } = page.detailList[0]!;
  page.sumvUpdate(Object.assign(details[0]!, { value: '11' }), 0);
  page.sumvUpdate(Object.assign(infos.pNum, { isKnown: true }), 0);
  expect(quantities()[0]).toEqual(['4', '11']);
});

test('the other unit also follows a quantity that was stepped while a scan of the same product was on its way', () => {
  const page = open(directStockOut, { columns: unitColumns, rows: [[1, 'a', 1, 2, '箱', 2]] });
  const before = new LinesBefore();
  const { pNum } = page.detailList[0]!.infos;
  new QuantityControl(pNum, { index: 0 }, () => page.sumvUpdate(pNum, 0)).more();
  before.update([detailGroup(unitColumns, [[1, 'a', 2, 2, '箱', 4]], { dbname: 'kuoutlist' })]);
  expect(rowsOf(page)[0]!.map(String)).toEqual(['1', 'a', '3.00', '2', '箱', '6.00']);
});

const update = (column: string, value: string) =>
  runServerScript(`window.ListView.SVR_UpdateCellsValue("kuoutlist",[0],"${column}",${value},false)`);

test('a quantity from over the camera stands in its own line, whatever the refresh brings', async () => {
  const columns = { '-mxid': {}, title: {}, num1: edited };
  const rows = [[-7, '螺栓', 1], [-8, '螺栓', 1]]; // prettier-ignore
  const page = open(stockOutApplication, { columns, rows });
  const newbill = { groups: [detailGroup(columns, rows, { dbname: 'kuoutlist' })] };
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { newbill } } } as PageDocument);
  app.sendMessage('kuoutbill');
  tellQuantity({ id: 8, quantity: '5.00' });
  app.MessagePoll.TryRecSystemMessage();
  await vi.waitFor(() => expect(rowsOf(page).map(([, , num1]) => Number(num1))).toEqual([1, 5]));
  expect(post).toHaveBeenCalledOnce();
});

test('a quantity from over the camera waits for its line, however late that comes', async () => {
  const columns = { '-mxid': {}, title: {}, num1: edited };
  const page = open(stockOutApplication, { columns, rows: [] });
  const newbill = { groups: [detailGroup(columns, [[-8, '螺栓', 1]], { dbname: 'kuoutlist' })] };
  const answer = { header: {}, body: { callback: { newbill } } } as PageDocument;
  vi.mocked(post).mockRejectedValueOnce(new Error('lost')).mockResolvedValue(answer);
  app.sendMessage('kuoutbill');
  tellQuantity({ id: 8, quantity: '5.00' });
  app.MessagePoll.TryRecSystemMessage();
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  await scanTask(async () => {});
  expect(await completeForm()).toBe(true);
  expect(rowsOf(page).map(([, , num1]) => Number(num1))).toEqual([5]);
});

test('goods are scanned into a form whose lines the server left out', async () => {
  open(directStockOut, { columns: { '-id': edited, title: {}, num1: edited }, rows: null as never });
  const scripttext = 'window.AddScanfItem(null)';
  vi.mocked(post)
    .mockResolvedValue({ header: {}, body: {} } as PageDocument)
    .mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } });
  window.getResult('C1');
  await vi.waitFor(() => expect(vi.mocked(post).mock.lastCall?.[1]).toContain('OnScanfChildrenRefresh'));
  expect(vi.mocked(post).mock.calls[0]![1]).toContain('"C1"');
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  window.getIntoScanfPage({} as never);
  await vi.waitFor(() => expect(LoadBillScanfBox).toHaveBeenCalled());
});

test('a new choice that its options lack is none; what is only shown keeps its row', () => {
  const columns = { '-id': edited, title: {}, num1: edited, kind: { ...edited, uitype: 'selectbox' }, model: { display: 'readonly' } }; // prettier-ignore
  const page = open(directStockOut, { columns, rows: [[1, 'a', 1, '3', 'M8']] });
  const source = '{"options":[{"n":"乙","v":"2"}]}';
  update('kind', `{"fieldvalue":"2","source":${source}}`);
  expect([page.detailList[0]!.details[0]!.text, rowsOf(page)[0]![3]]).toEqual(['乙', '2']);
  update('kind', `{"fieldvalue":"3","source":${source}}`);
  update('model', '"M9"');
  expect(rowsOf(page)[0]!.slice(3)).toEqual(['', 'M8']);

  const arrival = open(stockInConfirmation, { columns, rows: [[1, 'a', 1, '3', 'M8']] });
  update('kind', '"1"');
  update('model', '"M9"');
  expect(rowsOf(arrival)[0]!.slice(3)).toEqual(['1', 'M8']);
});

test('another customer brings the prices of each line', () => {
  const columns = { '-mxid': edited, title: {}, num1: edited, PriceIncludeTax: edited, '-money1': edited };
  const page = open(stockOutApplication, { columns, rows: [['-12', 'a', 5, 1, 5], ['', 'b', 2, 1, 2]] }); // prettier-ignore
  const line = { Id: 12, Num1: 0, PriceIncludeTax: 1.125, PriceAfterTax: 1, Money1: 3, MoneyAfterTax: 3 };
  runServerScript(`window.UpdateMobilContractDetailFields(${JSON.stringify([line])})`);
  expect(rowsOf(page)).toEqual([['-12', 'a', 5, '1.13', '3.00'], ['', 'b', 2, 1, 2]]); // prettier-ignore
  expect(page.detailList[0]!.details[0]!.value).toBe('1.13');
});

test('an edited line of a contract comes back with what its page had', () => {
  const columns = { '-id': edited, title: {}, num1: edited, remark: edited, '-batch': edited };
  const page = open(contractStockOut, { columns, rows: [[1, 'a', 5, '旧', 'B1'], [2, 'b', 2, '', 'B2']] }); // prettier-ignore
  expect(page.isEditModel).toBe(true);
  const take = app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'mcontractkuoutbillMingxiData');
  take!.fun({ num1: 0, remark: '', other: 1, rowIndex: 0 } as never);
  take!.fun({ num1: 9, rowIndex: 5 } as never);
  expect(rowsOf(page)).toEqual([[1, 'a', 0, '', 'B1'], [2, 'b', 2, '', 'B2']]); // prettier-ignore
  expect(page.detailList[0]!.details[0]!.value).toBe('');
  expect(open(contractStockOut, { caption: '合同出库编辑' }).isEditModel).toBe(false);
});

function contractLine(): EditorScript {
  Object.assign(windowDocument()!, { rowIndex: 0 });
  return contractStockOut();
}

test('the page of a contract line hands back what was chosen with its name, and nothing that it never knew', () => {
  const fields: Field[] = [
    { dbname: 'num1', value: '3' },
    { dbname: 'place', uitype: 'linkbox', value: '7', text: 'A7' },
    { dbname: 'batch', value: '' },
  ];
  open(contractLine, { caption: '明细编辑', fields });
  const sendMessage = vi.spyOn(app, 'sendMessage').mockReturnValue(undefined);
  vi.spyOn(ui, 'close').mockReturnValue(undefined);
  (window.productfinish as () => void)();
  const [name, line] = sendMessage.mock.calls.find(([name]) => name === 'mcontractkuoutbillMingxiData')!;
  vi.restoreAllMocks();

  const columns = { title: {}, num1: edited, place: { ...edited, uitype: 'linkbox' }, '-batch': edited };
  const page = open(contractStockOut, { columns, rows: [['a', 5, '1', 'B1']] });
  app.sendMessage(name, line);
  app.MessagePoll.TryRecSystemMessage();
  expect(rowsOf(page)).toEqual([['a', '3', '7', 'B1']]);
  expect(page.detailList[0]!.details[0]).toMatchObject({ value: '7', text: 'A7' });
});

test.each([
  [requestLineEditor, 'client:HandleFieldFormul("num1",2)', { num1: '3', price1: '0.3333', money1: '1.00' }],
  [dispatchLineEditor, 'client:ChangeNum', { num1: '3', price1: 0.3333, money1: '1.00', AssistNum: '7.50' }],
])('the amount of a line follows its quantity, and the price stays', (editor, procname, expected) => {
  const values = { num1: '3', price1: '0.3333', money1: '', assistBl: '2.5', AssistNum: '' };
  const fields = Object.entries(values).map(([dbname, value]) => ({
    dbname,
    value,
    callback: [{ procname }],
  }));
  const page = open(editor, { caption: '明细编辑', fields });
  window.handleFieldFormul!(page.bill.groups![0]!.fields[0]!, undefined);
  const now = () =>
    Object.fromEntries(page.bill.groups![0]!.fields.map(({ dbname, value }) => [dbname, value]));
  expect(now()).toMatchObject(expected);
  // The server may have it worked out, too.
  page.bill.groups![0]!.fields[1]!.value = 2;
  runServerScript('HandleFieldFormul("num1",2)');
  expect(now().money1).toBe('6.00');
});

const heldBefore = (dbname: string, value: Cell) =>
  ({
    dbname,
    value,
    defvalue: '2',
    callback: [{ procname: `client:HandleFieldFormul("${dbname}",2)` }],
  }) as Field;

test('a quantity of 0 counts, and not the one that the line had before', () => {
  const fields = [heldBefore('num1', 0), heldBefore('price1', '3'), heldBefore('money1', '6')];
  const page = open(requestLineEditor, { caption: '明细编辑', fields });
  const now = () => page.bill.groups![0]!.fields;
  window.handleFieldFormul!(now()[0]!, undefined);
  expect(now().map(({ value }) => value)).toEqual([0, '3', '0.00']);
  // Nothing is divided by 0.
  now()[2]!.value = '9';
  window.handleFieldFormul!(now()[2]!, undefined);
  expect(now().map(({ value }) => value)).toEqual([0, '3', '9']);
});

test('what the page of a confirmation is opened with goes with each code, once', async () => {
  const url = 'http://erp/KuoutExec.ashx?ord=7&company=%E7%94%B2%26&x=a%2Fb';
  open(stockOutConfirmation, { caption: '出库确认', url, page: new StockConfirmation() });
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} } as PageDocument);
  window.getResult('');
  window.getResult('C1');
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/KuoutExec.ashx?ord=7&company=%E7%94%B2%26&x=a%2Fb',
    values: { company: '甲&', invoiceType: '0' },
  });
});

test('the page of a line learns the warehouse that the line itself has', async () => {
  const columns = { '-tick': {}, title: {}, num1: edited, '-Ck1': {} };
  const page = open(stockOutConfirmation, {
    columns,
    rows: [['', 'a', 1, 7]],
    page: new StockConfirmation(),
  });
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext: ';' } } });
  await page.toEdit(page.detailList[0]!, 0);
  expect(valueOf('Ck1')).toBe('7');
});

test('a code counts once when its answer is lost, though the user sees the goods that are picked by hand', async () => {
  const columns = { '-tick': {}, '-id': edited, title: {}, num1: edited };
  const page = open(stockOutConfirmation, {
    caption: '出库确认',
    columns,
    rows: [['', 1, 'a', 9]],
    page: new StockConfirmation(),
  }) as StockConfirmation;
  const lists = (quantity: number) => [
    detailGroup(columns, [['', 1, 'a', 9]], { dbname: 'kuoutlist' }),
    detailGroup(columns, [['', 2, 'b', quantity]], { dbname: 'Scanflist' }),
  ];
  page.bill.groups!.push(lists(27)[1]!);
  await page.listTabChange(1);
  await page.listTabChange(0);
  for (const quantity of [28, 29]) {
    const answer: PageDocument = { header: {}, body: { callback: { newbill: { groups: lists(quantity) } } } }; // prettier-ignore
    vi.mocked(post).mockRejectedValueOnce(new Error('no network')).mockResolvedValueOnce(answer);
    window.getResult('C1');
    await vi.waitFor(() => expect(Number(page.scanned.cards[0]!.infos.pNum.value)).toBe(quantity));
    await new Promise((done) => void setTimeout(done));
    expect(document.querySelector('[role=alert]')).toBeNull();
  }
});

test('whatever the server says against rows is gone when it next says something', () => {
  const columns = { '-tick': {}, title: {}, num1: edited, ph: edited };
  const page = open(stockOutConfirmation, {
    caption: '出库确认',
    columns,
    rows: [['', 'a', 1, ''], ['', 'b', 1, '']], // prettier-ignore
    page: new StockConfirmation(),
  }) as StockConfirmation;
  const hints = () => page.detailList.map(({ details: [batch] }) => batch!.hint ?? '');
  const say = (script: string) => {
    page.lastCellsVerifyInfo = script;
    runServerScript(script);
  };
  say('window.ListView.SVR_ShowCellsVerifyInfo("kuoutlist","0,1","ph","甲|@@|乙")');
  expect(hints()).toEqual(['甲', '乙']);
  say('window.ListView.SVR_ShowCellsVerifyInfoAndScroll("kuoutlist","1","ph","丙|@@|丁")');
  expect(hints()).toEqual(['', '丙']);
});

test.each([
  ['1', 'editable'],
  ['6', 'readonly'],
])(
  'batch and location of goods that come in are entered, those of returned goods only shown',
  (sort1, display) => {
    const columns: Record<string, ColumnHeader> = {
      '-tick': {},
      title: {},
      num1: edited,
      '-WareHousePositionID': { display: 'hidden', title: '库位', cansave: 1 },
      '-ph': { display: 'readonly', title: '批号' },
    };
    const page = open(stockInConfirmation, {
      caption: '入库确认',
      columns,
      rows: [['', 'a', 1, '', 'P']],
      // Of two fields with this name, the later one counts.
      fields: [{ dbname: 'sort1', value: '9' }, { dbname: 'sort1', value: sort1 }], // prettier-ignore
      name: 'kuinlist',
      page: new StockConfirmation(),
    });
    const shown = page.detailList[0]!.details.map((field) => [field.dbname, field.display]);
    expect(shown).toEqual([['WareHousePositionID', 'editable'], ['ph', display]]); // prettier-ignore
    page.detailList[0]!.details[0]!.value = 'A7';
    expect(Bill.NetVerGetBillCBParams().get('kuinlist')).toContain('A7');
  },
);
