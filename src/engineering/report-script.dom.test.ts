/*
 * Runs the script of the construction report on a faked editor with a mocked post. The page is
 * built from three lists, workers, machines and materials, whose cells stand in arrays in the
 * order of their columns. Tests change fields on the cards or call the window hooks that pages and
 * server scripts use, then compare cards, rows and what was posted. Answers are consumed in the
 * order in which they were queued, so each has to be queued before the step that posts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { DetailList } from '@/document/detail-list';
import { isIncomplete } from '@/document/form-changes';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { MoneyControl } from '@/fields/money-control';
import { enterPage } from '@/fields/present-fields';
import { runCommand } from '@/frame/commands';
import { question } from '@/frame/fake-bill';
import { lastRequest } from '@/shell/fake-post';
import type { CallbackRecord, Cell, ColumnHeader, Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import type { ConstructionReport } from './construction-report';
import { reportScript } from './report-script';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/**
 * Columns with cansave are those whose cells turn up in the posted text.
 */
const entered: ColumnHeader = { display: 'editable', cansave: 1 };
const money: ColumnHeader = { ...entered, display: 'readonly', uitype: 'moneybox', dbtype: 'money' };
const number: ColumnHeader = { ...entered, uitype: 'numberbox' };
/**
 * The title is what the cards are numbered with: 人工 gives 人工1, 人工2 and so on.
 */
const index = (originaltitle: string) => ({ '@indexcol': { display: 'editable', originaltitle } });
const choice = (...options: [v: number, n: string][]): ColumnHeader => ({
  ...entered,
  display: 'readonly',
  uitype: 'selectbox',
  source: { options: options.map(([v, n]) => ({ v, n })) },
});

/**
 * The order fixes the places that the tests use: the index column is 0, UserId 1,
 * WorkPriceDetailId 2, WorkHour 6 and MaxNum 8. The leading dash isn't part of the name, as
 * answers speak of MaxNum. Moving a column breaks the rows below and the expected cell index.
 */
const workerColumns: Record<string, ColumnHeader> = {
  ...index('人工'),
  UserId: { ...entered, uitype: 'linkbox' },
  WorkPriceDetailId: { ...entered, uitype: 'linkbox', callback: [{ procname: 'PriceChange' }] },
  WorkUnit: choice([5, '小时'], [6, '天']),
  WorkType: choice([8, '电工'], [9, '焊工']),
  UnitPrice: money,
  WorkHour: number,
  TotalPrice: money,
  '-MaxNum': { cansave: 1 },
};
const machineColumns: Record<string, ColumnHeader> = {
  ...index('设备'),
  '-ListID': { cansave: 1 },
  name: entered,
  Hours: number,
};
/**
 * The title lacks cansave, so a posted material consists of its id and its quantity alone.
 */
const materialColumns: Record<string, ColumnHeader> = { '-id': { cansave: 1 }, title: {}, Num: number };

function list(dbname: string, columns: Record<string, ColumnHeader>, rows: Cell[][]): Group {
  const group = detailGroup(columns, rows, { dbname, nshow: true });
  // Server scripts and cell callbacks name a list by this id, so it has to be the name of the
  // group.
  group.fields[0]!.listview!.id = dbname;
  return group;
}

interface Rows {
  workers?: Cell[][];
  machines?: Cell[][];
  materials?: Cell[][];
}

const script = () => editorScript(reportScript());
/**
 * The empty cell in front belongs to the index column, so worker(1) has 1 as its UserId.
 */
const worker = (...cells: Cell[]): Cell[] => ['', ...cells];

function open({ workers = [], machines = [], materials = [] }: Rows = {}, moneybit = 2): ConstructionReport {
  // The ampersand shows whether the value is escaped in an address, where A%261 is expected, and
  // left alone in posted values.
  const project: Field = { dbname: 'project', value: 'A&1' };
  const groups = [
    { dbname: 'base', fields: [project] },
    list('ConstructionReportLaborCost', workerColumns, workers),
    list('ConstructionReportMaterialList', materialColumns, materials),
    list('ConstructionMachinerysList', machineColumns, machines),
  ];
  const page = openEditor({ groups }, { header: { moneybit }, script }) as ConstructionReport;
  // Nobody answers this dialog; tests that delete call sureDelete themselves.
  page.$refs.dialog = { creatDialog: vi.fn() } as never;
  return page;
}

const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);

const fieldOn = ({ cards }: DetailList, position: number, name: string) =>
  cards[position]!.details.find(({ dbname }) => dbname === name)!;
const values = (list: DetailList, position: number) =>
  Object.fromEntries(list.cards[position]!.details.map(({ dbname, value }) => [dbname, value]));
/**
 * The index column comes first among the details, so its text is the number of the card.
 */
const numbers = ({ cards }: DetailList) => cards.map(({ details }) => details[0]!.text);
const hints = ({ cards }: DetailList) =>
  cards.map(({ details }) => details.map(({ hint }) => hint).filter(Boolean));
/**
 * Entries live on the cards until they are written back, so that has to happen before the rows are
 * read. The copies keep later changes out of the comparison.
 */
const rowsOf = (list: DetailList) => {
  list.writeCards();
  return list.rows.map((row) => [...row]);
};

beforeEach(() => {
  // This also drops answers that a test has queued and not used, which would otherwise reach the
  // next one.
  vi.mocked(post).mockReset();
});

test('workers are added and removed on the page alone, down to the last', async () => {
  const page = open();
  for (const id of [1, 2, 3]) {
    window.listAddCarDetail!();
    fieldOn(page.workers, id - 1, 'UserId').value = id;
  }
  expect(numbers(page.workers)).toEqual(['人工1', '人工2', '人工3']);
  const remove = (position: number) => {
    page.deleteitem(Object.assign(page.workers.cards[position]!.details[0]!, { deleteindex: position }));
    void page.sureDelete();
  };
  // The middle worker goes: the numbers close up to 1 and 2, while the rows still hold the ids 1
  // and 3.
  remove(1);
  expect(numbers(page.workers)).toEqual(['人工1', '人工2']);
  expect(rowsOf(page.workers).map((row) => row[1])).toEqual([1, 3]);
  remove(0);
  // Cards move up after each removal, so position 0 is now the last worker left.
  remove(0);
  expect(rowsOf(page.workers)).toEqual([]);
  expect(post).not.toHaveBeenCalled();
});

test('a material leaves without a word to the server', () => {
  const page = open({ materials: [[1, '钢管', 2], [2, '桥架', 3]] }); // prettier-ignore
  page.deletePd(page.detailList[0]!, 0);
  void page.sureDelete();
  expect(rowsOf(page.details).map(([id]) => id)).toEqual([2]);
  expect(page.detailList).toHaveLength(1);
  expect(post).not.toHaveBeenCalled();
});

test('cards show and post cells as the columns mean them', () => {
  const amount: ColumnHeader = { ...entered, uitype: 'moneybox', numbit: 3 };
  const columns = { ...index('设备'), paid: amount, back: amount, kind: choice([5, '租用']), Hours: { ...number, min: 1e-7, max: 1e-7 }, sum: money }; // prettier-ignore
  const kind = '__json:{fieldvalue:5,source:{options:[{v:"5",n:"自有"}]}}';
  const machines = list('ConstructionMachinerysList', columns, [['', 12.5, -12.5, kind, 1, ''], ['', 0, 0, 5, 1, 2]]); // prettier-ignore
  const page = openEditor({ groups: [machines] }, { script }) as ConstructionReport;
  // The positive amount gets the three decimals of its column, the negative one stays the number
  // it was, and an empty sum shows the two decimals of the form.
  expect(values(page.machines, 0)).toMatchObject({ paid: '12.500', back: -12.5, kind: 5, sum: '0.00' });
  // The options in the cell win over those of the column; the plain 5 in the second row takes its
  // text from the column.
  expect([0, 1].map((at) => fieldOn(page.machines, at, 'kind').text)).toEqual(['自有', '租用']);
  // Turned into text directly, this number would read 1e-7, so it has to be written out.
  expect(fieldOn(page.machines, 0, 'Hours')).toMatchObject({ min: '0.0000001', max: '0.0000001' });
  expect(Bill.GetLvwData(page.machines.list!)).toContain('12.500\u0001\u0003-12.5\u0001\u00035\u0001');
});

test('a choice that is none of its options stays as it came', () => {
  const unit = '__json:{fieldvalue:5,text:"根"}';
  const groups = [
    list('ConstructionMachinerysList', { ...index('设备'), unit: choice() }, [['', unit]]),
    list('ConstructionReportMaterialList', { title: {}, unit: choice([6, '箱']) }, [['a', unit], ['b', '米'], ['c', 6]]), // prettier-ignore
  ];
  const page = openEditor({ groups }, { script }) as ConstructionReport;
  expect(fieldOn(page.machines, 0, 'unit')).toMatchObject({ value: 5, text: '根' });
  expect(page.detailList.map(({ infos }) => infos.pInfos[0]!.value)).toEqual(['根', '米', '箱']);
});

/**
 * Stands in for a page to pick on, which hands back the chosen row with the field it was opened
 * from and the position of the card.
 */
const pick = (page: ConstructionReport, name: string, row: object, position = 0) =>
  window.mxCallback!({ ...row, src: fieldOn(page.workers, position, name), position });

test('a price code brings price, unit and kind of work, and how much there can be of it', async () => {
  const page = open({ workers: [worker(1), worker(2, '', '', '', '', 2.5)] });
  // The first name belongs to no column and must be passed over; the second differs from MaxNum in
  // case and must still be found.
  answers({ newdatas: [{ celldbname: 'other', newvalue: 1 }, { celldbname: 'maxnum', newvalue: 8 }] } as never); // prettier-ignore
  pick(page, 'WorkPriceDetailId', { Price: 120, Unit: 5, WorkTypeID: '9' }, 1);
  // The total is 120 × 2.5 = 300. The kind of work came as the text 9 and takes on the number of
  // its option.
  expect(values(page.workers, 1)).toMatchObject({ UnitPrice: '120.00', WorkUnit: 5, WorkType: 9, TotalPrice: '300.00' }); // prettier-ignore
  expect(fieldOn(page.workers, 1, 'WorkType').text).toBe('焊工');
  await vi.waitFor(() => expect(fieldOn(page.workers, 1, 'WorkHour').max).toBe(8));
  // The limit is also kept in the hidden cell at place 8, and only in the row that was picked for.
  expect(page.workers.rows.map((row) => row[8])).toEqual([undefined, 8]);
  expect(fieldOn(page.workers, 0, 'WorkHour').max).toBeUndefined();
  // The row counts from 0, so the second card is 1, and the cell index counts the index column
  // too.
  expect(lastRequest().values).toMatchObject({
    __msgid: 'sys.listview.cellcallback',
    __callname: 'PriceChange',
    __lvwid: 'ConstructionReportLaborCost',
    __rowindex: '1',
    __cellindex: 2,
    project: 'A&1',
  });

  // The next price has a limit of its own, of which the server says nothing here.
  answers({ newdatas: [] });
  pick(page, 'WorkPriceDetailId', { Price: 120 }, 1);
  // Checked without waiting: the old limit of 8 must be gone as soon as another price is picked,
  // before any answer.
  expect(fieldOn(page.workers, 1, 'WorkHour').max).toBeUndefined();

  // Somebody else has other prices.
  pick(page, 'UserId', {}, 1);
  // Everything that came with the price is emptied, along with the total; the hours were entered
  // by the user and stay.
  const none = { WorkPriceDetailId: '', WorkUnit: '', WorkType: '', UnitPrice: '', TotalPrice: '' };
  expect(values(page.workers, 1)).toMatchObject({ ...none, WorkHour: 2.5 });
  // Only the two price codes were posted; picking a worker asks the server nothing.
  expect(post).toHaveBeenCalledTimes(2);
});

test('the column may say what it takes of a price code', () => {
  const page = open({ workers: [worker(1)] });
  vi.mocked(post).mockResolvedValue(undefined);
  const src = fieldOn(page.workers, 0, 'WorkPriceDetailId');
  // Each pair names a column and the key of the picked row that fills it. With two keys the first
  // gives the text and the second the value, so P-7 is shown and 70 is kept. There is no column
  // called gone, so that pair has no effect.
  Object.assign(src, {
    autocomplete: { returndatacols: 'UnitPrice=Cost,WorkPriceDetailId=Code|ID,gone=ID' },
  });
  pick(page, 'WorkPriceDetailId', { Cost: 7, Code: 'P-7', ID: 70 });
  expect(src).toMatchObject({ value: 70, text: 'P-7' });
  // No hours are entered yet, so the total is 0.00 and not empty.
  expect(values(page.workers, 0)).toMatchObject({ UnitPrice: '7.00', TotalPrice: '0.00' });
});

// Null and an empty text both fall back to the usual keys: 20 × 3 hours gives 60.00.
test.each([null, ''])('a column that says %j takes the price', (returndatacols) => {
  const page = open({ workers: [worker(1, '', '', '', '', 3)] });
  vi.mocked(post).mockResolvedValue(undefined);
  Object.assign(fieldOn(page.workers, 0, 'WorkPriceDetailId'), { autocomplete: { returndatacols } });
  pick(page, 'WorkPriceDetailId', { Price: 20 });
  expect(values(page.workers, 0)).toMatchObject({ UnitPrice: '20.00', TotalPrice: '60.00' });
});

test('a form opens whose server sends null for what is empty', () => {
  const machines = list('ConstructionMachinerysList', machineColumns, []);
  // Null stands in three places, the rows, their map and the fields of a group, and neither
  // opening nor posting may stumble over it.
  Object.assign(machines.fields[0]!.listview!, { rows: null, showmaps: null });
  const groups = [
    { dbname: 'base', fields: null } as unknown as Group,
    machines,
    list('ConstructionReportLaborCost', workerColumns, [worker(1)]),
  ];
  const page = openEditor({ groups }, { script }) as ConstructionReport;
  expect([page.machines, page.workers].map(({ cards }) => cards.length)).toEqual([0, 1]);
  // The worker's id follows the row separator directly, as the index column isn't posted.
  expect(Bill.NetVerGetBillCBParams().get('ConstructionReportLaborCost')).toContain('\u0002\u00041');
});

// Both products are inexact in floating point: 0.3 × 3 gives 0.8999999999999999 and 0.1 × 3 gives
// 0.30000000000000004. With no decimals for money the total is still not cut to a whole number.
test.each([
  [2, '0.3', 3, '0.90'],
  [0, '0.1', 3, 0.3],
])('with %i decimals for money, %s for %s hours come to %s', (moneybit, price, hours, total) => {
  const page = open({ workers: [worker(1, '', '', '', price, hours)] }, moneybit);
  fieldOn(page.workers, 0, 'UnitPrice').value = price;
  page.inputtextendResult(fieldOn(page.workers, 0, 'WorkHour'), 0);
  expect(fieldOn(page.workers, 0, 'TotalPrice').value).toBe(total);
});

test('the total follows a price that was changed, and no price that was only touched', () => {
  // The total of 99 deliberately differs from 65 × 2 = 130, so a needless recalculation would
  // show.
  const page = open({ workers: [worker(1, '', '', '', 65, 2, 99)] });
  const price = Object.assign(fieldOn(page.workers, 0, 'UnitPrice'), { display: 'editable' });
  const control = new MoneyControl(price, { index: 0 }, (event, ...cell) => {
    if (event === 'inputtextend') page.inputtextendResult(...(cell as [Field, number]));
  });
  control.created();
  control.bounce = 0;
  const leave = enterPage(control);
  // The empty entry only enters and leaves the field, which keeps 99. Then 50 × 2 hours gives 100,
  // and a typed 0 counts as a change.
  const totals = ['', '50', '0'].map((typed) => {
    control.focus();
    if (typed) control.typed = typed;
    control.format();
    return fieldOn(page.workers, 0, 'TotalPrice').value;
  });
  leave();
  expect(totals).toEqual(['99.00', '100.00', '0.00']);
});

test('a material is posted with the quantity that its card shows', () => {
  const page = open({ materials: [[1, '钢管', ''], [2, '桥架', 3]] }); // prettier-ignore
  expect(page.detailList.map(({ infos }) => infos.pNum.value)).toEqual(['0.00', '3.00']);
  // What precedes the first row separator is no row and is dropped. The empty quantity goes out as
  // 0.00, just as the card shows it.
  const [, ...rows] = String(Bill.NetVerGetBillCBParams().get('ConstructionReportMaterialList')).split('\u0002\u0004'); // prettier-ignore
  expect(rows).toEqual(['1\u0001\u00030.00', '2\u0001\u00033.00']);
});

const opened = () => vi.mocked(ui.CQVMLPageHandle).mock.lastCall as unknown as [PageDocument, string];
/**
 * The first placeholder is filled from the form; the second names a field that the form lacks and
 * becomes empty.
 */
const button = (dbname: string): Field => ({ dbname, htmlattrs: 'Pick.ashx?project={@project}&x=@[gone]' });
/**
 * Only the declaration in front is read. The call behind it is there to show that it isn't needed
 * for the rows to join.
 */
const rowSet = (headers: string[], ...rows: Cell[][]) =>
  `var __js_v_vr1={headers:${JSON.stringify(headers.map((name) => ({ name })))},rows:${JSON.stringify(rows)}};;Bill.ListViewAddRows("x",__js_v_vr1)`;

test('what is picked joins the list it was picked for, and what was typed meanwhile stays', async () => {
  const page = open({ machines: [['', 12, '吊车', 1], ['', 15, '焊机', 1]], materials: [[1, '钢管', 2]] }); // prettier-ignore
  ui.CQVMLPageHandle = vi.fn().mockResolvedValue(true);
  // Answers the request that opens the page to pick on; the rows are fetched by a second one.
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  void page.sdAdd(button('ScanfButtonSB'));
  // A second tap comes while the page opens.
  void page.sdAdd(button('ScanfButtonCL'));
  await vi.waitFor(() => expect(ui.CQVMLPageHandle).toHaveBeenCalled());
  // The ids of the listed machines show that the first tap was carried out and the second dropped.
  expect(opened()).toMatchObject([{ NotExis: '12,15' }, 'http://erp/Pick.ashx?project=A%261&x=']);

  // The answer is held back so that the form can change between the request and its rows.
  let deliver: (answer: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (deliver = done as never)));
  // Entered before the rows are asked for, so the request has to contain it, though it stands only
  // on the card.
  fieldOn(page.machines, 0, 'Hours').value = 4;
  window.productListViewRowAdd!('[{"ListID":20}]');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  expect(lastRequest().values).toMatchObject({ __lvwcurrowdata: '[{"ListID":20}]', addProductType: '2' });
  expect(lastRequest().values.ConstructionMachinerysList).toContain('12\u0001\u0003吊车\u0001\u00034');
  // Materials are being picked by now.
  page.addProductType = '1';
  fieldOn(page.machines, 1, 'Hours').value = 9;
  // The headers differ from the columns in case and order, and the name contains the separator of
  // statements inside quotes. Hours is missing, so the new card shows 0.00.
  const scripttext = rowSet(['NAME', 'listid'], ['泵;;"车"', 20]);
  deliver!({ header: {}, body: { callback: { scripttext } } });
  await vi.waitFor(() => expect(numbers(page.machines)).toEqual(['设备1', '设备2', '设备3']));
  expect(rowsOf(page.machines).map(([, ...cells]) => cells)).toEqual([
    [12, '吊车', 4],
    [15, '焊机', 9],
    [20, '泵;;"车"', '0.00'],
  ]);
  expect(page.detailList).toHaveLength(1);
});

test('when no rows come, the lists stay, and the user may have them fetched again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const page = open();
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  page.addProductType = '1';
  // This declares the rows as something that can't be read, which leads to the question whether to
  // fetch again. The second answer is for that attempt.
  answers({ scripttext: 'var __js_v_vr1=nothing;;' });
  answers({ scripttext: rowSet(['title', 'Num'], ['钢管', 2], ['钢管', 2]) });
  window.productListViewRowAdd!('[]');
  // Two equal rows both join, as the report doesn't filter what was picked.
  await vi.waitFor(() => expect(page.detailList).toHaveLength(2));
  expect(ask).toHaveBeenCalledOnce();
});

/** Picks a material, and waits until it is known what has become of it. */
async function pickMaterial(): Promise<void> {
  window.productListViewRowAdd!('[]');
  // The form counts as incomplete while rows are under way, so this also ends when none come.
  await vi.waitFor(() => expect(isIncomplete()).toBe(false));
}

test('the server may ask before it makes rows, or refuse them; what it says is no reason to try again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const page = open();
  const toast = vi.spyOn(ui, 'toast');
  // The first question is declined and later ones are confirmed.
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValue('confirm');
  page.addProductType = '1';
  vi.mocked(post).mockResolvedValueOnce(question('库存不足，继续吗？'));
  await pickMaterial();
  // The script doesn't mention the variable of the rows, so it is run as a message and the user
  // isn't asked to try again.
  answers({ scripttext: "ui.toast('材料已用完')" });
  await pickMaterial();
  // The same as an answer of its own, which has been carried out.
  vi.mocked(post).mockResolvedValueOnce(undefined);
  await pickMaterial();
  expect(page.detailList).toHaveLength(0);
  expect(toast.mock.calls).toEqual([['材料已用完']]);

  // The question carries the id s1, and the confirmed request has to repeat it in the name
  // sysbreakscriptitem_s1.
  vi.mocked(post).mockResolvedValueOnce(question('库存不足，继续吗？', 's1'));
  answers({ scripttext: rowSet(['title', 'Num'], ['钢管', 2]) });
  await pickMaterial();
  expect(lastRequest().values).toMatchObject({ __lvwcurrowdata: '[]', sysbreakscriptitem_s1: '1' });
  expect(page.detailList).toHaveLength(1);
  // Just the two questions of the server were put; neither the refusal nor the missing answer led
  // to one about trying again.
  expect(ask.mock.calls.map(([text]) => text)).toEqual(['库存不足，继续吗？', '库存不足，继续吗？']);
});

/**
 * The value is written as a JSON string, so quotes, commas and brackets in it can't break the
 * call.
 */
const update = (list: string, row: number, column: string, value: string) =>
  `window.ListView.SVR_UpdateCellsValue("${list}",${row},"${column}",${JSON.stringify(value)})`;

test('an answer changes only the cells that it names, in the list that it names', () => {
  const page = open({ workers: [worker(1), worker(2)], machines: [['', 12, '吊车', 1]], materials: [[1, '钢管', 2]] }); // prettier-ignore
  fieldOn(page.workers, 0, 'WorkHour').value = 3;
  const name = '吊车 (25吨), "大"';
  const scripttext = [
    update('ConstructionMachinerysList', 0, 'name', name),
    update('ConstructionReportLaborCost', 1, 'WorkType', '8'),
    update('ConstructionReportLaborCost', 1, 'MaxNum', '6'),
    update('ConstructionReportLaborCost', 1, 'UserId', '0'),
    update('other', 0, 'title', 'x'),
  ].join(';');
  // Rows count from 0. The list called other isn't on the page, and its title must not end up on
  // the material, which has a column of that name.
  window.dealListview!(page, [], { scripttext });
  expect(rowsOf(page.machines)).toEqual([['', 12, name, 1]]);
  expect(values(page.machines, 0)).toMatchObject({ name, Hours: 1 });
  expect(fieldOn(page.workers, 1, 'WorkType')).toMatchObject({ value: '8', text: '电工' });
  // An id of 0 shows no text.
  expect(fieldOn(page.workers, 1, 'UserId').text).toBe('');
  expect(page.workers.rows[1]![8]).toBe('6');
  expect(values(page.workers, 0).WorkHour).toBe(3);
  expect(page.detailList[0]!.infos.pName.value).toBe('钢管');

  // There is one machine, so row 1 doesn't exist yet. The call that adds rows makes a card of it,
  // and the cells nobody named stay empty.
  const added = `${update('ConstructionMachinerysList', 1, 'name', '水泵')};Bill.ListViewAddRows()`;
  window.dealListview!(page, [], { scripttext: added });
  expect(numbers(page.machines)).toEqual(['设备1', '设备2']);
  expect(rowsOf(page.machines)[1]!.slice(0, 3)).toEqual(['', '', '水泵']);
  expect([page.workers.cards.length, page.detailList.length]).toEqual([2, 1]);
});

test('what the server has against a row stands on its card, in the list that it names', () => {
  const page = open({ workers: [worker(1), worker(2)], machines: [['', 12, '吊车', 1]] });
  // Two rows are named with a message each, split at |@@|. The single machine takes the first and
  // the second has no card; the unknown list shows nothing, although UserId is a column of the
  // workers.
  for (const [list, column] of [
    ['ConstructionReportLaborCost', 'WorkHour'],
    ['ConstructionMachinerysList', 'Hours'],
    ['other', 'UserId'],
  ])
    runServerScript(`window.ListView.SVR_ShowCellsVerifyInfo("${list}","0,1","${column}","太少|@@|太多")`);
  expect([hints(page.workers), hints(page.machines)]).toEqual([[['太少'], ['太多']], [['太少']]]);
});

test('it stands on the same card when others were deleted meanwhile', async () => {
  const page = open({ workers: [worker(1), worker(2), worker(3)] });
  // The removal runs as a step of the command, after the rows were numbered. Row 2 of the answer
  // is therefore the third worker, now second on the page, and the message for the removed row 0
  // is dropped.
  await runCommand({ url: '', envelope: '', button: {} }, [
    () => page.workers.remove([page.workers.cards[0]!]),
    () =>
      runServerScript(
        'window.ListView.SVR_ShowCellsVerifyInfo("ConstructionReportLaborCost","0,2","WorkHour","太少|@@|太多")',
      ),
  ]);
  expect(hints(page.workers)).toEqual([[], ['太多']]);
});
