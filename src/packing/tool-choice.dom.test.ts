/*
 * Opens the tool page on a fake list and checks it through its cards, its requests and the effects
 * it leaves. A test queues the server's answers on posted, and receive() delivers chosen tools as
 * a message. Rows and cards share their places, so page.list[0] belongs to the first row. The
 * table at the end drives ToolQuantity directly, but still opens a page first, because the
 * decimals of a quantity come from the header of that page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { listOf, openList, posted, receive } from '@/list/fake-list';
import { lastRequest } from '@/shell/fake-post';
import type { Cell, ColumnHeader, PageDocument } from '@/shell/page-document';
import { ToolChoice } from './tool-choice';
import { ToolQuantity } from './tool-quantity';

// Replaces post alone; the module's other exports stay real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
/**
 * Grows by 100,000 ms before each test, so no two tests start at the same time. Date alone is
 * faked, so real timers still run.
 */
let now = 0;
beforeEach(() => {
  // The page that the last test has left is closed by now.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 100_000) });
  // Drops answers that a test queued but didn't use, which would otherwise reach the next one.
  posted.mockReset();
});

const options = [
  { n: '把', v: 3 },
  { n: '套', v: 4 },
];
/**
 * The cells of a row follow this order: NeedNum is cell 2 and Unit is cell 3. The columns with
 * cansave are those that the saved table must contain.
 */
const columns: ColumnHeader[] = [
  { dbname: 'ProductID', cansave: 1 },
  { dbname: 'ProTitle', title: '用具名称' },
  {
    dbname: 'NeedNum',
    title: '定额数量',
    index: 2,
    cansave: 1,
    dynattributes: [{ n: 'max', v: '@TotalNum' }],
  },
  { dbname: 'Unit', title: '单位', source: { options }, cansave: 1 },
  { dbname: 'TotalNum' },
  { dbname: 'UsedNum' },
];

async function open(...rows: Cell[][]) {
  await import('./scripts/view/produce/pages/procedureprogres/processreporttoolsappoint');
  // Without rows the list holds null, which pageReady has to turn into an array before a tool can
  // be pushed.
  const listview = listOf(rows.length ? rows : (null as never), columns);
  const tools = { dbname: 'tools', uitype: 'listview', notnull: 1, listview };
  // The two numbers show which one is sent: the save expects 7, not 0.
  const fields = [{ dbname: 'task', value: 0, defvalue: 7 }, tools];
  // pageReady cuts the last button off the bar, so save has to come last here.
  const bill = {
    ui: { title: '指定用具' },
    cmdbuttons: [{ dbname: 'add' }, { dbname: 'save' }],
    groups: [{ title: '用具', visible: true, fields }],
  };
  const qvml = { header: { numberbit: 2 }, body: { bill }, url: 'http://erp/tools.ashx' } as PageDocument;
  const opened = openList(undefined, { page: new ToolChoice(), more: qvml });
  // It would close after the test.
  ui.close = () => {};
  // The page asks for no rows.
  posted.mockReset();
  return opened;
}

const saved = { header: {}, body: { callback: { scripttext: 'ui.close()' } } };

test('tools are chosen, counted, and handed to the form that asked for them', async () => {
  // Cells come bare or wrapped in val, and ids as numbers or texts; { val: 1 } must match the '1'
  // that is received later.
  const { page, effects } = await open(
    [{ val: 1 }, '扳手', { val: '2.00' }, { val: '3' }, 10, ''],
    [2, '量具', 1, 4, '', 0.5],
  );
  expect(page.topbar).toMatchObject({ topbarTitle: '指定用具', tools: [{ dbname: 'add' }] });
  expect(page.list[0]).toMatchObject({
    checked: true,
    headers: [{ text: '扳手' }],
    infos: [{ value: '2.00', max: 10, unitname: '把', index: 2 }],
  });

  const tool = { ProductID: '1', UnitName: '把', NeedNum: 1, ProTitle: '扳手', ProType: 'x' };
  const other = { ...tool, UnitName: '套' };
  // The first tool finds row 0 by product 1 and unit 3, so 2.00 + 1 gives 3. The second has unit 4
  // and becomes a new row with 1, to which the third adds 2.
  receive('ProcessReportToolsAppoint', [tool, other, { ...other, NeedNum: 2 }]);
  expect(page.lvw.rows.map((row) => row[2])).toEqual([3, 1, 3]);

  // Unticks the first tool, so the save carries the other two rows.
  page.liClick(page.list[0]!);
  // A failed request must hand nothing on, and the same page can be confirmed again.
  posted.mockRejectedValueOnce(new Error());
  await page.confirm();
  expect(effects()).toEqual([]);
  posted.mockResolvedValue(saved);
  await page.confirm();
  const { cmdkey, pairs } = lastRequest();
  expect([cmdkey, pairs.map(([name]) => name)]).toEqual([
    'SysBillSave',
    ['task', 'tools', '__billuiinfo', '__uilayout'],
  ]);
  expect(pairs.slice(0, 2).map(([, value]) => value)).toEqual([
    7,
    [
      ['ProductID', 'NeedNum', 'Unit'],
      [2, 1, 4],
      ['1', 3, 4],
    ]
      .map((row) => row.join('\u0001\u0003'))
      .join('\u0002\u0004'),
  ]);
  const oldData = [
    { ProductID: 2, NeedNum: 1, Unit: 4, TotalNum: '', UsedNum: 0.5 },
    { ProductID: '1', NeedNum: 3, Unit: 4, TotalNum: '', UsedNum: '' },
  ];
  const encodeData = app1.base64.encode(JSON.stringify(oldData));
  // The total is 1 + 3 needed and 0.5 used, which makes 4.5.
  expect(effects()[0]).toEqual(['message', 'utensilsManager', { encodeData, oldData, UsedNum: 4.5 }]);
});

test('no tools may be chosen, but a notice of the server assigns none', async () => {
  const { page, effects } = await open([1, '扳手', 1, 3, '', '']);
  page.liClick(page.list[0]!);
  // An answer whose script doesn't close the page is no successful save: its toast is shown, but
  // no message goes to the other form.
  posted.mockResolvedValueOnce({ header: {}, body: { callback: { scripttext: "ui.toast('x')" } } });
  await page.confirm();
  expect(effects()).toEqual([['toast', 'x']]);
  posted.mockResolvedValue(saved);
  await page.confirm();
  expect(effects()[0]).toEqual([
    'message',
    'utensilsManager',
    { encodeData: 'JTVCJTVE', oldData: [], UsedNum: 0 },
  ]);
});

test('translated captions have their words in letters of any case', async () => {
  const { page } = await open([1, '扳手', '2.00', '3', 10, '']);
  const words: Record<string, string> = { 名称: 'Name', 定额数量: 'Quota', 单位: 'Unit' };
  const translate = vi
    .spyOn(window, 'loadInternationalWord')
    .mockImplementation((word) => words[word] ?? word);
  const captions = ['Tool name', 'Tool quota', 'Tool unit'];
  // Counted from 0, places 1, 2 and 3 are the columns ProTitle, NeedNum and Unit.
  page.lvw.vheaders = [captions.map((text, place) => ({ text, colindex: place + 1 }))];
  // The captions were replaced after the page had made its cards, so the cards must be made anew
  // while the translation is still mocked.
  page.getList();
  translate.mockRestore();
  expect(page.list[0]).toMatchObject({
    headers: [{ text: '扳手' }],
    infos: [{ value: '2.00', unitname: '把' }],
    fields: [],
  });
});

test('without any tools there is nothing to confirm, until one is chosen', async () => {
  const { page, effects } = await open();
  await page.confirm();
  expect(effects()).toEqual([['toast', '用具不可为空']]);
  receive('ProcessReportToolsAppoint', [{ ProductID: 1, UnitName: '把', NeedNum: 1 }]);
  expect(page.list).toHaveLength(1);
});

type Act = (quantity: ToolQuantity) => void;
const type =
  (text: string): Act =>
  (quantity) => {
    // Typing goes between focus and format, as format is what settles the typed text.
    quantity.focus();
    quantity.typed = text;
    quantity.format();
  };

// No case sets numbit, so two decimals come from the header's numberbit. A maximum is taken as
// given, hence 5 and not '5.00'.
test.each<[does: string, given: object, act: Act, value: unknown, notice?: string]>([
  ['one less', { value: '3', min: 1 }, (quantity) => quantity.less(), '2.00'],
  ['not the least', { value: 1, min: 0 }, (quantity) => quantity.less(), '1.00', '不可低于下限:下限为0'],
  ['one more', { value: '' }, (quantity) => quantity.more(), '1.00'],
  ['no more than there is', { value: 4.5, max: 5 }, (quantity) => quantity.more(), 5, '不可高于上限:上限为5'],
  ['what is typed', { value: 1 }, type('2.5'), '2.50'],
  ['no typed 0', { value: 3, min: 0 }, type('0'), '1.00', '不可低于下限:下限为0'],
  ['the most of what is typed', { value: 1, max: 5 }, type('8'), 5, '不可高于上限:上限为5'],
  ['what it was, if nothing is typed', { value: 3, min: 0 }, type(''), '3.00'],
])('a quantity takes %s', async (_, given, act, value, notice) => {
  const { effects } = await open();
  const written: unknown[] = [];
  const quantity = new ToolQuantity({ title: '数量', dbtype: 'number', ...given }, {}, (_event, field) =>
    written.push((field as { value: unknown }).value),
  );
  quantity.created();
  act(quantity);
  expect([quantity.datas.value, effects()]).toEqual([value, notice ? [['toast', notice]] : []]);
  // A refused step may report nothing; if there was a report, the last one must carry the final
  // value.
  if (written.length) expect(written.pop()).toBe(value);
});
