import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, it, test, vi } from 'vitest';
import { question } from '@/frame/fake-bill';
import { allRequests, lastRequest } from '@/shell/fake-post';
import { expectClose } from '@/shell/refresh';
import { listOf, openList, posted, receive } from '@/list/fake-list';
import type { PageDocument, ToolButton } from '@/shell/page-document';
import { ContractProducts, type ProductLine } from './contract-products';
import type { AmountRow } from './check-rows';
import { DetailChecks } from './detail-checks';
import { LinePrice, LineQuantity } from './line-numbers';
import { PartQuantity } from './part-quantity';
import { type PartRow, RepairParts } from './repair-parts';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => {
  posted.mockReset();
  // The page of the last test may have closed.
  expectClose(-9000);
});

type Fields = { text?: string; url?: string }[];

const answerWith = (body: object) => ({ header: { status: 0 }, body }) as unknown as PageDocument;
const done = answerWith({ message: { text: '保存成功' } });

function table(names: string, rows: unknown[][], fields: Fields): PageDocument {
  const cols = names.split(' ').map((id) => ({ id }));
  return answerWith({ source: { table: { cols, rows, layout: { fields } } } });
}

const url = 'http://erp/sysa/mobilephone/list.asp?bill=1';
const buttons = [
  { caption: '完成', url: 'done.asp' },
  { caption: '添加', url: 'add.asp' },
  { caption: '删除', url: 'delete.asp' },
];

interface Report {
  title?: string;
  tools?: ToolButton[];
}

async function open<Page extends DetailChecks>(
  page: Page,
  rows: PageDocument,
  { title = '申请明细', tools = buttons }: Report = {},
) {
  const report = { title, tools, listview: undefined, sstabs: undefined };
  const list = openList(rows, { page, url, report });
  await flushPromises();
  return list;
}

const messages = (effects: unknown[][]) =>
  effects.filter(([what]) => what === 'message').map(([, ...data]) => data.join(' '));
const requests = () =>
  allRequests().map(({ url, pairs }) => {
    const values = pairs.slice(1).map(([name, value]) => `${name}=${String(value)}`);
    return [url.replace(/^.*\//, ''), ...values].join(' ');
  });

const expenses = (kind = 'plain') => {
  const fields = [
    { text: '{@checked}', url: 'tick.asp?id={@id}&of={@of}' },
    { text: '{@kind}' },
    { text: '{@money}' },
    // Servers send null for what they leave out.
    { text: null as never },
  ];
  if (kind === 'claim') fields.splice(2, 0, { text: '{@date}' } as never);
  return table(
    'checked kind money id date of',
    [
      ['1', '差旅费', '1,180.10', 7, '07-01', 3],
      ['0', '办公费', '64.2', 8, '07-02', 3],
      ['', '交通费', '免费', 9, '07-03', 3],
    ],
    fields,
  );
};

test('lines come with their ticks; claims have a title, too', async () => {
  const { page } = await open(new DetailChecks(), expenses());
  expect(requests()).toEqual(['list.asp?bill=1']);
  expect(lastRequest()).toMatchObject({ cmdkey: 'refresh', model: 'report', action: 'init' });
  const texts = () => (page.lines as AmountRow[]).map(({ title, name, money }) => [title, name, money]);
  expect(texts()[0]).toEqual(['', '差旅费', '1,180.10']);
  expect([page.selectDataId, page.selectNums, page.selectMoney]).toEqual([['7', '9'], 2, 1180.1]);

  const claim = await open(new DetailChecks(), expenses('claim'), { title: '报销明细' });
  expect((claim.page.lines as AmountRow[])[1]).toMatchObject({
    title: '办公费',
    name: '07-02',
    money: '64.2',
  });
});

test('lines may come from a tab, also beside a group without any', async () => {
  const report = { group: [], sstabs: [{ url: 'lines.asp' }], listview: undefined };
  const { page } = openList(expenses(), { page: new DetailChecks(), url, report });
  await flushPromises();
  expect([requests(), page.lines.length]).toEqual([['lines.asp'], 3]);
});

test('a private script may make the lines, also of a list view', async () => {
  vi.stubGlobal('dealPageData', (_answer: unknown, root: DetailChecks) => {
    root.list = [{ checked: true, id: '7', money: '5', sourceData: {} } as AmountRow];
  });
  const { page } = openList(listOf([['a', 1]]), { page: new DetailChecks() });
  await flushPromises();
  vi.unstubAllGlobals();
  expect([lastRequest().cmdkey, lastRequest().pairs.length]).toEqual(['refresh', 1]);
  expect([page.selectMoney, page.page.recordcount]).toEqual([5, 1]);
});

test('a tick counts when the server has it, and the form hears of it', async () => {
  const { page, effects } = await open(new DetailChecks(), expenses());
  const [, office] = page.lines;
  posted.mockRejectedValueOnce('refused');
  await page.liClick(office!);
  expect([office!.checked, messages(effects())]).toEqual([false, []]);

  posted.mockResolvedValue(done);
  // The second tap comes before the answer.
  await Promise.all([page.liClick(office!), page.liClick(office!)]);
  expect(requests().slice(-2)).toEqual(Array.from({ length: 2 }, () => 'tick.asp?id=8&of=3 checked=1'));
  expect([page.selectDataId, messages(effects())]).toEqual([['7', '9', '8'], ['RefreshBillPageList']]);

  await page.allClick();
  expect(requests().pop()).toBe('tick.asp?id=0&of={@of} checked=0');
  expect([page.selectNums, page.allCheck, messages(effects())]).toEqual([0, false, ['RefreshBillPageList']]);
});

test('the form for claims only hears of its lines when the list closes', async () => {
  const { page, effects } = await open(new DetailChecks(), expenses(), { tools: [{ caption: '删除' }] });
  const form = { body: { model: 'bill', bill: { uitype: 'bill.paybx.add' } } };
  vi.spyOn(window.host!.webview.currentWebview()!, 'opener').mockReturnValue({ qvml: form } as never);
  posted.mockResolvedValue(done);
  await page.liClick(page.lines[1]!);
  expect(messages(effects())).toEqual([]);
  const count = posted.mock.calls.length;
  await page.bottomBarClick(page.bottomBar[0]!);
  expect(messages(effects())).toEqual(['RefreshBillPageList 7,9,8']);
  expect(posted).toHaveBeenCalledTimes(count);
});

test('ticked lines are deleted, also when they were gone already', async () => {
  const { page, effects } = await open(new DetailChecks(), expenses());
  expect(page.topbar.tools).toMatchObject([{ caption: '保存', ico: 'save' }]);
  page.topBarClick();
  expect(page.topbar).toMatchObject({ showEdit: true, tools: [{ caption: '编辑', ico: 'update' }] });

  posted.mockResolvedValueOnce(answerWith({ message: { text: '删除成功！', target: 'self' } }));
  await page.bottomBarClick(buttons[2]!);
  expect(requests().pop()).toBe('delete.asp id=7,9');
  expect(page.lines.map(({ id }) => id)).toEqual(['8']);
  expect(effects()).toEqual([
    ['message', 'RefreshBillPageList'],
    ['success', '删除成功！'],
  ]);

  await page.bottomBarClick(buttons[2]!);
  expect(effects()).toEqual([['error', '请选择要删除的明细！']]);
  page.allCheck = true;
  posted
    .mockRejectedValueOnce(answerWith({ message: { text: '已删除!' } }))
    .mockResolvedValueOnce(expenses());
  await page.bottomBarClick(buttons[2]!);
  await flushPromises();
  expect([page.lines.length, messages(effects())]).toEqual([3, ['RefreshBillPageList']]);
});

// Parts

const parts = () =>
  table(
    'id checked title num unit',
    [
      [1, 1, '密封圈', '2.00', '个'],
      [2, 0, '轴承', '1,200.50', '套'],
    ],
    [
      { text: '{@checked}', url: 'tick.asp?id={@id}' },
      { text: '{@title}' },
      {},
      {},
      {},
      { text: '{@num}', url: 'num.asp?id={@id}' },
      { text: '{@unit}' },
    ],
  );

test('parts have a quantity, which the server gets in the order of the taps', async () => {
  const { page } = await open(new RepairParts(), parts(), { title: '配件明细' });
  const [ring, bearing] = page.lines as PartRow[];
  expect([ring!.id, ring!.title, ring!.pNum.value, bearing!.pNum.value]).toEqual(['1', '密封圈', 2, 1200.5]);
  expect([page.notes, ring!.pNum.unit]).toEqual([['总计：1'], '个']);

  const quantity = new PartQuantity(
    ring!.pNum,
    {},
    (_event, record) => void page.sumvUpdate(record as PartRow['pNum']),
  );
  quantity.created();
  let answer!: (value: PageDocument) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve))).mockResolvedValue(done);
  for (let tap = 0; tap < 3; tap++) quantity.less();
  await flushPromises();
  expect(requests().slice(1)).toEqual(['num.asp?id=1 newNum=1']);
  answer(done);
  await flushPromises();
  expect(requests().slice(2)).toEqual(['num.asp?id=1 newNum=', 'num.asp?id=1 newNum=-1']);
});

test('the list goes on once the server has what its lines show; a refused line can be deleted', async () => {
  const { page, effects } = await open(new RepairParts(), parts(), { title: '配件明细' });
  const [ring, bearing] = page.lines as PartRow[];
  // Some servers give no address of their own to a quantity.
  delete ring!.pNum.url;
  delete bearing!.pNum.url;
  const enter = (line: PartRow, value: number) => page.sumvUpdate(Object.assign(line.pNum, { value }));
  const since = () => requests().slice(1);
  posted.mockRejectedValueOnce('lost').mockRejectedValueOnce('refused').mockRejectedValue('refused');
  await enter(ring!, 15);
  await enter(bearing!, 7);
  await page.bottomBarClick(buttons[0]!);
  expect(since()).toEqual(['15', '7', '15', '7'].map((num) => `list.asp?bill=1 newNum=${num}`));
  expect([ring!.pNum.value, bearing!.pNum.value]).toEqual([15, 7]);

  posted.mockClear();
  posted.mockResolvedValueOnce(answerWith({ message: { text: '删除成功！', target: 'self' } }));
  await page.bottomBarClick(buttons[2]!);
  expect(page.lines).toEqual([bearing]);
  effects();
  // A script in place of a document has been carried out by then.
  posted.mockResolvedValueOnce(undefined).mockResolvedValue(done);
  await page.bottomBarClick(buttons[0]!);
  expect(requests()).toEqual(['delete.asp id=1', 'list.asp?bill=1 newNum=7', 'done.asp']);
});

test('a tick whose answer was lost is taken back before the list goes on', async () => {
  const { page } = await open(new DetailChecks(), expenses());
  const [line] = page.lines;
  line!.checked = false;
  posted.mockRejectedValueOnce(new Error('lost')).mockResolvedValue(done);
  await page.liClick(line!);
  await page.bottomBarClick(buttons[0]!);
  expect(line!.checked).toBe(false);
  const ticks = ['1', '0'].map((checked) => `tick.asp?id=7&of=3 checked=${checked}`);
  expect(requests().slice(1)).toEqual([...ticks, 'done.asp']);
});

test('lines that are all ticked go to the server once more, and then what was ticked since', async () => {
  const { page } = await open(new DetailChecks(), expenses());
  posted.mockRejectedValueOnce('lost').mockResolvedValue(done);
  await page.allClick();
  expect(page.allCheck).toBe(true);
  await page.liClick(page.lines[0]!);
  posted.mockClear();
  await page.bottomBarClick(buttons[0]!);
  expect(requests()).toEqual([
    'tick.asp?id=0&of={@of} checked=1',
    'tick.asp?id=7&of=3 checked=0',
    'done.asp',
  ]);
});

it.each([
  // What is typed, what the input shows after each key, and what is posted.
  [['2.', '2.5'], ['2.', '2.5'], '2.5'],
  [['2.'], ['2.'], 2],
  [['2.5', '2.', '2'], ['2.5', '2.', '2'], '2'],
  [['2.5', '2.'], ['2.5', '2.'], '2.5'],
  [['1.2', '1.2.3'], ['1.2', '1.2'], '1.2'],
  [['2x'], ['2'], 2],
  [['', '0'], ['', '0'], '0'],
])('a quantity is typed as %j', (typed, seen, value) => {
  const tell = vi.fn();
  const quantity = new PartQuantity({ value: 2 }, {}, tell);
  quantity.created();
  quantity.focus();
  const shown = typed.map((text) => {
    quantity.typed = text;
    return quantity.typed;
  });
  expect([shown, tell.mock.calls]).toEqual([seen, []]);
  quantity.format();
  expect([quantity.typed, tell.mock.lastCall![1].value]).toEqual([String(value), value]);
});

// Products

const price = { 1: '2.50', 2: '1,200' };
const products = (num = '1.00') =>
  table(
    'units id ord unit productPhoto unitPrices checked num1 priceAfterTaxPre money1',
    [
      ['{"1":"个","2":"箱"}', 5, 70, 1, '', JSON.stringify(price), '1', num, '2.50', '2.50'],
      ['', 6, 71, 1, '/a.png', '', '1', '2.00', '1,234,567.50', '2,469,135.00'],
    ],
    [
      { text: '{@checked}', url: 'list.asp?ord={@id}' },
      { text: '{@num1}' },
      { text: '{@money1}' },
      { text: '{@priceAfterTaxPre}' },
    ],
  );
const stock = answerWith({
  json: '[{"idInventory":70,"idUnit":1,"unitQuantity":30},{"idInventory":70,"idUnit":2,"unitQuantity":3}]',
});

/** The server: what it has been asked is in `requests`. */
function serve(rows = products()) {
  posted.mockImplementation(async (address) => {
    if (String(address).includes('GetInventoryNum')) return stock;
    return String(address).endsWith('list.asp?bill=1') ? rows : done;
  });
}

async function openProducts() {
  serve();
  const { page, effects } = await open(new ContractProducts(), products(), { title: '合同产品' });
  posted.mockClear();
  return { page, effects, lines: page.lines as ProductLine[] };
}

test('products come with their stock, and add up', async () => {
  const { page, lines } = await openProducts();
  expect(lines[0]).toMatchObject({
    id: '5',
    ord: '70',
    kcNum: 30,
    canChange: true,
    unitId: '1',
    num1: '1.00',
  });
  expect(lines[1]).toMatchObject({
    kcNum: '',
    canChange: false,
    productPhoto: '/a.png',
    money1: '2469135.00',
  });
  expect(page.notes).toEqual(['数量：3.00', '总计：2469137.50']);
  page.topBarClick();
  expect(page.notes).toEqual(['已选3.00个']);
});

test('ticks of products go out while the page stays as it is', async () => {
  const { page, lines, effects } = await openProducts();
  await page.checkChange(lines[0]!);
  expect(messages(effects())).toEqual(['RefreshBillPageList', 'SysRefreshAddToContract']);
  await page.allClick();
  for (const [, , options] of posted.mock.calls) expect(options).toMatchObject({ loadingAnim: 0 });
});

test('another unit brings its stock and its price', async () => {
  const { page, lines } = await openProducts();
  page.openUnitList(lines[1]!, 1);
  expect(page.showUnitList).toBe(false);
  page.openUnitList(lines[0]!, 0);
  await page.selectUnit('2', '箱');
  expect(lines[0]).toMatchObject({
    unitName: '箱',
    unitId: '2',
    kcNum: 3,
    priceAfterTaxPre: '1200',
    money1: 1200,
  });
  expect(requests().pop()).toBe('list.asp?__msgId=numChg&id=5 newNum=1.00 unitId=2 price1=1200');
});

test('what was lost goes out as the line shows it by then', async () => {
  const { page, lines } = await openProducts();
  const line = lines[0]!;
  posted.mockRejectedValueOnce('lost');
  await page.onInput(Object.assign(line, { priceAfterTaxPre: '9' }));
  page.openUnitList(line, 0);
  posted.mockResolvedValueOnce(stock).mockRejectedValueOnce('lost');
  await page.selectUnit('2', '箱');
  await page.onInputChange(Object.assign(line, { num1: '3' }));
  posted.mockClear();
  await page.bottomBarClick(buttons[0]!);
  expect(requests().slice(1)).toEqual([
    'list.asp?__msgId=numChg&id=5 newNum=3 unitId=2 price1=1200',
    'done.asp',
  ]);
});

test('a step posts the price and then the quantity; a failure of the first is told', async () => {
  const { page, lines, effects } = await openProducts();
  ui.ShowErrorLog = vi.fn();
  posted.mockRejectedValueOnce('价格已锁定');
  await page.pnumReduce(lines[0]!);
  expect(ui.ShowErrorLog).toHaveBeenCalledWith('价格已锁定');
  expect([lines[0]!.num1, lines[0]!.money1]).toEqual([0, 0]);
  expect(requests()).toEqual([
    'list.asp?__msgId=priceChg&id=5&company=0 newPrice=2.50',
    'list.asp?__msgId=numChg&id=5 newNum= unitId=1',
  ]);
  expect(messages(effects())).toEqual(['RefreshBillPageList']);

  // What the user has declined is no failure.
  vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel');
  posted.mockResolvedValueOnce(question('低于最低价，继续吗？'));
  await page.pnumIncrease(lines[0]!);
  expect(requests().pop()).toBe('list.asp?__msgId=numChg&id=5 newNum=1 unitId=1');
  expect(ui.ShowErrorLog).toHaveBeenCalledOnce();
});

/** Types into an input, or only touches it; gives what is posted then. */
const enter = async (input: LinePrice | LineQuantity, text?: string) => {
  input.focus();
  expect(input.typed).toBe('');
  if (text !== undefined) input.typed = text;
  input.format();
  await flushPromises();
  return requests()
    .pop()!
    .replace(/^.*id=5 /, '');
};

test('a price that is no number is 0; an input that is left empty has its number back', async () => {
  const { page, lines } = await openProducts();
  const line = lines[0]!;
  expect(await enter(new LinePrice(page, line))).toBe('newPrice=2.50');
  expect(await enter(new LinePrice(page, line), '-3')).toBe('newPrice=-3');
  expect(await enter(new LinePrice(page, line), '1a2')).toBe('newPrice=0');
  expect(await enter(new LineQuantity(page, line), '1.50')).toBe('newNum=1.5');
});

test('lines that come while the user types wait until the server has what he typed', async () => {
  const { page, lines } = await openProducts();
  const quantity = new LineQuantity(page, lines[0]!);
  quantity.focus();
  quantity.typed = '9';
  receive('RefreshBillPageList');
  await flushPromises();
  expect((page.lines as ProductLine[])[0]!.num1).toBe('9');
  serve(products('9.00'));
  quantity.format();
  await flushPromises();
  expect((page.lines as ProductLine[])[0]!.num1).toBe('9.00');
});

test('lines that were asked for before a change give way to others', async () => {
  const { page, lines } = await openProducts();
  let answer!: (rows: PageDocument) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  receive('RefreshBillPageList');
  serve(products('2.00'));
  // The server has the change before it answers with what was there until then.
  await page.pnumIncrease(lines[0]!);
  answer(products('1.00'));
  await flushPromises();
  expect((page.lines as ProductLine[])[0]!.num1).toBe('2.00');
});
