import { beforeEach, expect, test, vi } from 'vitest';
import { completeForm, isIncomplete } from '@/document/form-changes';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { editorScript, type EditorScript, form } from '@/editor/editor-script';
import type { InputControl } from '@/fields/input-control';
import { enterPage } from '@/fields/present-fields';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader, Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { showResults } from './inspection-approval';
import { processForm } from './process-form';
import { processLinesPage, workOrderLinesPage } from './production-lines';
import { workOrderForm } from './work-order-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

beforeEach(() => {
  vi.unstubAllGlobals();
  posted.mockReset();
  // The script of a page is there as long as its page.
  delete window.qtNumChange;
  delete window.serialNumberchange;
  delete window.NumberCellChange;
});

type Held = Record<string, Cell>;

function open(script: () => EditorScript, base: Partial<Field>[], values: Held = {}) {
  const fields = Object.keys(values).map((dbname) => ({ dbname, value: values[dbname] }) as Field);
  const groups = [
    { dbname: 'base', title: '质检信息', visible: true, fields: base as Field[] },
    { dbname: 'result', title: '质检结果', visible: true, fields },
  ];
  return openEditor({ ui: { title: '质检' }, groups }, { script: () => editorScript(script()) });
}

const held = ({ bill }: { bill: { groups?: { fields: Field[] }[] } }) =>
  Object.fromEntries(
    bill.groups!.flatMap(({ fields }) => fields).map(({ dbname, value }) => [dbname, value]),
  );
const receive = (name: string, data: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);
const type = (dbname: string, value: string) => form().updateProduct({ dbname, value });

const numbers = { SerialNumber: '10', NumTesting: '', QTMode: '', QTConform: '', NumScrap: '', NumBF: '' };

test.each<[string, Held, string, string, Held]>([
  [
    'too much is sent',
    { UpperLimit: 10 },
    'SerialNumber',
    '12',
    { SerialNumber: '10.00', NumTesting: '10.00', QTMode: 0 },
  ],
  ['as much as allowed', { UpperLimit: 10 }, 'SerialNumber', '10', { SerialNumber: '10', NumTesting: '10' }],
  [
    'without a limit for the business',
    { QCBusiness: 2, InsQCControlType: 0 },
    'SerialNumber',
    '12',
    { SerialNumber: '12' },
  ],
  ['a sample', {}, 'NumTesting', '3', { NumTesting: '3', QTMode: '1', IsDestoryQC: '1' }],
  ['more than was sent', {}, 'NumTesting', '11', { NumTesting: '10', QTMode: '0', IsDestoryQC: '0' }],
  ['nearly all', {}, 'NumTesting', '9.999', { NumTesting: '9.999', QTMode: '0' }],
])('a process: %s', (_, base, name, value, expected) => {
  const rules = { BreakQCControlStrategy: 1, ...base };
  const fields = Object.entries(rules).map(([dbname, value]) => ({ dbname, value }));
  const page = open(processForm, fields, { ...numbers, IsDestoryQC: '1' });
  type(name, value);
  expect(held(page)).toMatchObject(expected);
});

test.each<[string, Held, string, string, Held]>([
  [
    'too much is sent',
    { orgNum: 10 },
    'SerialNumber',
    '12',
    { SerialNumber: '10.00', QTConform: '10.00', NumBF: 0, QTMode: 0 },
  ],
  [
    'too much may not be sent, as a number with decimals says',
    { orgNum: 10, isExcess: '0.00' },
    'SerialNumber',
    '12',
    { SerialNumber: '10.00' },
  ],
  ['too much may be sent', { orgNum: 10, isExcess: '1' }, 'SerialNumber', '12', { SerialNumber: '12' }],
  ['a sample', {}, 'NumTesting', '3', { NumTesting: '3', QTConform: '3', QTMode: '1', NumScrap: '0.00' }],
])('a work order: %s', (_, base, name, value, expected) => {
  const fields = Object.entries(base).map(([dbname, value]) => ({ dbname, value, defvalue: value }));
  const page = open(workOrderForm, fields as Field[], numbers);
  type(name, value);
  expect(held(page)).toMatchObject(expected);
});

test('the kind of inspection is shown, too; only behind it, a sample may be destroyed', () => {
  const source = { options: [{ v: 0, n: '全检' }, { v: 1, n: '抽检' }] }; // prettier-ignore
  const mode = { dbname: 'QTMode', uitype: 'selectbox', value: 0, text: '全检', source };
  const asked = { dbname: 'IsDestoryQC', value: '1' };
  const page = open(processForm, [asked, mode, { ...asked }], { SerialNumber: '10' });
  const fields = page.bill.groups![0]!.fields;
  type('NumTesting', '3');
  expect(fields[1]).toMatchObject({ value: '1', text: '抽检' });
  type('NumTesting', '10');
  expect(fields.map(({ value }) => value)).toEqual(['1', '0', '0']);

  const sums = open(workOrderForm, [{ ...mode, dbname: 'QTMode1' }]);
  receive('wadetialpagesaved', '5_10_4_1_0_2_1');
  expect(sums.bill.groups![0]!.fields[0]).toMatchObject({ value: 1, text: '抽检' });
});

test.each([
  ['1,234.565', 2, '1234.57'],
  ['12.9', 0, 12],
  ['', 0, NaN],
  ['', 2, '0.00'],
  ['abc', 2, 'abc'],
])('the script of a process writes %j with %i places', (text, places, written) => {
  open(processForm, []);
  expect(window.bill!.FormatNumber!(text, places)).toBe(written);
});

test('whoever only touches a quantity keeps the results that were entered for it', () => {
  const page = open(workOrderForm, [], { ...numbers, NumTesting: '10', QTConform: '8', NumScrap: '2' });
  const tested = page.bill.groups![1]!.fields[1]!;
  const leave = enterPage({ datas: tested, beforeValue: '10.00' } as InputControl);
  page.updateProduct(tested);
  expect(held(page)).toMatchObject({ QTConform: '8', NumScrap: '2' });
  tested.value = '9';
  page.updateProduct(tested);
  leave();
  expect(held(page)).toMatchObject({ QTConform: '9', NumScrap: '0.00' });
});

test('a result of 0 is shown, too, whatever was entered before it', () => {
  const rate = { dbname: 'rate', value: '', formula: '@QTConform/@SerialNumber*100%' };
  const passed = { dbname: 'QTConform', value: 0, defvalue: 5 };
  expect(held(open(workOrderForm, [rate, passed], { SerialNumber: '10' })).rate).toBe(0);
});

test('a sample may be destroyed where a number with decimals allows it', () => {
  const asked = { dbname: 'IsDestoryQC', visible: false };
  const rule = { dbname: 'BreakQCControlStrategy', value: '1.00' };
  const page = open(processForm, [rule, { dbname: 'QTMode' }, asked], { SerialNumber: '10' });
  type('NumTesting', '3');
  expect(page.bill.groups![0]!.fields[2]!.visible).toBe(true);
});

const shownFields = (values: Held) =>
  Object.keys(values).map((dbname) => ({ dbname, value: values[dbname], visible: true }) as Field);

test.each<[string, () => EditorScript, string, string, Held, Held]>([
  ['process', processForm, 'SJID', 'UpperLimit', { UpperLimit: 10 }, { SerialNumber: '10.00', QTMode: '1' }],
  ['work order', workOrderForm, 'TaskName', 'orgNum', { orgNum: 50 }, { SerialNumber: '12' }],
  ['work order', workOrderForm, 'TaskName', 'orgNum', {}, { SerialNumber: '0.00', NumTesting: '0.00' }],
])(
  'what is typed before the task of a %s has come stands, as far as that allows it',
  async (_, script, task, limit, brought, expected) => {
    const src = { dbname: 'SJName', title: '关联质检任务', callback: [{ procname: 'OnTask' }] };
    const named = { dbname: task, callback: [{ procname: 'OnTask' }] };
    const page = open(script, [src, named, { dbname: limit, value: 0 }]);
    page.bill.groups![1]!.fields.push(...shownFields({ ...numbers, SerialNumber: '', remark: '' }));
    let answer!: (document: PageDocument) => void;
    posted.mockReturnValueOnce(new Promise((done) => (answer = done)));
    void page.listCallback({ Title: '车削', ID: 7, src: page.bill.groups![0]!.fields[0]! });
    const enter = (name: string, value: string) => {
      const field = page.bill.groups![1]!.fields.find(({ dbname }) => dbname === name)!;
      field.value = value;
      page.updateProduct(field);
    };
    enter('SerialNumber', '12');
    enter('NumTesting', '8');
    enter('remark', '急');
    expect(held(page)).toMatchObject({ SerialNumber: '12', NumTesting: '8' });

    const result = shownFields({ SerialNumber: 50, NumTesting: 50, remark: '', QTMode: 0 });
    const groups = [
      { dbname: 'base', visible: true, fields: [{ dbname: limit, ...value(brought[limit]) }] },
      { dbname: 'result', visible: true, fields: result },
    ] as Group[];
    answer({ header: {}, body: { callback: { newbill: { groups } } } } as PageDocument);
    await vi.waitFor(() => expect(isIncomplete('OnTask')).toBe(false));
    expect(held(page)).toMatchObject({ NumTesting: '8', remark: '急', ...expected });
    expect(posted).toHaveBeenCalledOnce();
    // From now on, the limit holds at once.
    enter('SerialNumber', '60');
    expect(held(page).SerialNumber).toBe(Number(brought[limit] ?? 0).toFixed(2));
  },
);
const value = (value: Cell) => ({ value, defvalue: value });

test('what was typed over a result stays until the quantities change', () => {
  const rate = { dbname: 'rate', formula: '@QTConform/@SerialNumber*100%' };
  const page = open(workOrderForm, [rate], { SerialNumber: '10', QTConform: '4' });
  const [field] = page.bill.groups![0]!.fields;
  field!.value = '50';
  page.sumvUpdate(field);
  expect(field!.value).toBe('50');
  page.sumvUpdate(page.bill.groups![1]!.fields[1]);
  expect(field!.value).toBe(40);
});

test('the sums of the lines come into the form', () => {
  const process = open(processForm, [], numbers);
  receive('wadetialpagesaved', '5_20_4_1_0_1_2');
  expect(held(process)).toMatchObject({
    NumTesting: '5.00',
    SerialNumber: '10',
    QTConform: '4.00',
    NumScrap: '1.00',
  });
  receive('wadetialpagesaved', '5_20_4_1_0_0_2');
  expect(held(process).SerialNumber).toBe('20.00');

  const shares = { certRate1: '', ScrapRate1: '', NFRate1: '', QTRate1: '', QTMode1: '', QTConform1: '' };
  const order = open(workOrderForm, [], { ...numbers, ...shares });
  receive('wadetialpagesaved', '5_10_4_1_0_2_1');
  expect(held(order)).toMatchObject({
    SerialNumber: '10.00',
    QTConform1: '4.00',
    certRate1: '80.0',
    ScrapRate1: '20.0',
    NFRate1: '0.0',
    QTRate1: '50.0',
    QTMode1: 1,
  });
});

test('a task is chosen from those of the business, and brings its fields', async () => {
  const address = 'url:Tasks.ashx?qcbusiness=1&page=2';
  const task = {
    dbname: 'SJName',
    title: '关联质检任务',
    uitype: 'linkbox',
    autocomplete: { keyevent: { callback: address }, barevent: { callback: address } },
  } as Field;
  const page = open(
    processForm,
    [task, { dbname: 'SJID', callback: [{ procname: 'OnTask' }] }, { dbname: 'QTType', value: '1' }],
    { SerialNumber: '' },
  );
  expect(page.bottomTools.btns).toEqual([]);
  const own = () => page.bill.groups![0]!.fields[0]!;
  void page.listCallback({ dbname: 'QCBusiness', n: '自检', v: 2 });
  expect(own().autocomplete?.barevent?.callback).toBe('url:Tasks.ashx?qcbusiness=2&page=2');

  const made = [
    { dbname: 'limit', value: 9 },
    { dbname: 'SerialNumber', value: 8 },
  ] as Field[];
  posted.mockResolvedValueOnce({
    header: {},
    body: { callback: { newbill: { groups: [{ dbname: 'result', visible: true, fields: made }] } } },
  } as PageDocument);
  own().value = 7;
  void page.listCallback({ Title: '车削', ID: 7, src: own() });
  expect(page.bottomTools.btns).toHaveLength(2);
  await vi.waitFor(() => expect(held(page)).toMatchObject({ SJID: '7', SerialNumber: 8, limit: 9 }));
  expect(lastRequest().cmdtxt).toBe('OnTask');
  expect(page.bottomTools.btns).toMatchObject([{ text: '质检明细' }, { text: '保存' }]);
});

const edited = { display: 'editable', cansave: 1 } as const;
const columns = (label: string): Record<string, ColumnHeader> => ({
  '-id': {},
  [label]: { display: 'readonly' },
  SerialNumber: edited,
  NumTesting: edited,
  QTConform: edited,
  NumScrap: edited,
  Rank: edited,
  '-OldSerialNumber': {},
  '-CustomFields': {},
});

function openLines(script: () => EditorScript, label: string, rows: Cell[][]) {
  const group = { ...detailGroup(columns(label), rows), title: '质检明细' };
  return openEditor({ ui: { title: '质检明细' }, groups: [group] }, { script: () => editorScript(script()) });
}
const cells = ({ detailList }: { detailList: { details: Field[] }[] }) =>
  detailList.map(({ details }) => details.map(({ value }) => String(value ?? '')).join());

test('what is taken off a line of a work order is a line of its own', () => {
  const custom = JSON.stringify([['Rank', '<A>']]);
  const page = openLines(() => workOrderLinesPage, 'LineTag', [
    [1, '明细1', 10, 10, 10, 0, '', 10, custom],
    [2, '明细2', 5, 5, 5, 0, '', 5, ''],
  ]);
  expect(cells(page)[0]).toBe('明细1,10,10,10,0,<A>');
  const enter = (name: string, value: string, position: number) => {
    const field = page.detailList[position]!.details.find(({ dbname }) => dbname === name)!;
    field.value = value;
    page.updateProduct(field, position);
  };
  enter('SerialNumber', '6', 0);
  expect(cells(page)).toEqual(['明细1,6,6,6,0,<A>', '明细2,5,5,5,0,', '明细3,4,4,4,0,<A>']);
  enter('SerialNumber', '7', 1);
  enter('NumTesting', '9', 1);
  expect(cells(page)[1]).toBe('明细2,7,7,7,0,');
  enter('SerialNumber', '5.9', 0);
  expect(page.details.rows.map((row) => row[2])).toEqual(['5.9', '7', 4, 0.1]);
});

test('what the company has added to a line counts over the default of its column', () => {
  const rank = { Rank: { ...edited, defvalue: 'A' }, '-CustomFields': {} };
  const group = { ...detailGroup(rank, [['', '[{"DBName":"Rank","Value":"B"}]']]), title: '质检明细' };
  openEditor(
    { ui: { title: '质检明细' }, groups: [group] },
    { script: () => editorScript(processLinesPage()) },
  );
  expect(form().detailList[0]!.details).toMatchObject([{ value: 'B', defvalue: 'B' }]);
});

test('several lines may join at once: each is numbered, with its serial number at the top', () => {
  const shown = { ctrlCol: edited, SerialNumber: edited, NumTesting: edited, OriSeralNumber: edited };
  const group = { ...detailGroup(shown, [['明细1', 5, 5, '']]), title: '质检明细' };
  const page = openEditor(
    { ui: { title: '质检明细' }, groups: [group] },
    { script: () => editorScript(processLinesPage()) },
  );
  const [first] = page.detailList;
  first!.details[1]!.value = '4';
  receive('listViewAddRows', {
    headers: [{ name: 'OriSeralNumber' }, { name: 'SerialNumber' }],
    rows: [
      ['S1', 1],
      ['S2', 2],
    ],
  });
  expect(cells(page)).toEqual(['明细1,4,5,', '明细2,S1,1,', '明细3,S2,2,']);
  expect(page.detailList[0]).toBe(first);
});

test('lines of a process join with a number, and are taken to be good', () => {
  const page = openLines(processLinesPage, 'ctrlCol', [[1, '明细1', 10, 10, 9, 1, '', '', '{}']]);
  receive('listViewAddRows', { headers: [], rows: null });
  receive('listViewAddRows', { headers: [{ name: 'id' }, { name: 'SerialNumber' }], rows: [[0, 3]] });
  expect(cells(page)).toEqual(['明细1,10,10,9,1,', '明细2,3,,,,']);
  const field = page.detailList[0]!.details[1]!;
  field.value = '8';
  page.updateProduct(field, 0);
  expect(cells(page)[0]).toBe('明细1,8,8,8,0.00,');
  expect(window.replaceZhijianData!('page?a=@SerialNumber&b=@none', 0)).toBe('page?a=8&b=@none');
});

test('the server adds a line at a tap; one that is refused isn’t added by the save, either', async () => {
  const page = openLines(processLinesPage, 'ctrlCol', [[1, '明细1', 10, 10, 9, 1, '', '', '{}']]);
  posted.mockRejectedValueOnce('busy');
  window.listAdd!();
  await vi.waitFor(() => expect(isIncomplete()).toBe(false));
  window.lastClickTime = 0;

  const scripttext = 'var __js_v_vr1={"headers":[{"name":"SerialNumber"}],"rows":[[3]]};;Bill.ListViewAddRows("mxlvw",__js_v_vr1)'; // prettier-ignore
  posted.mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } } as PageDocument);
  window.listAdd!();
  await completeForm();
  expect(valueOf('callctrl')).toBe('appendrow');
  expect(cells(page)[1]).toBe('明细2,3,,,,');
});

test('results are written out for whoever approves them; what people typed stays text', () => {
  open(processForm, []);
  info.hosturl = 'http://erp/sysa';
  const options = [
    { v: 1, n: 'A<b>' },
    { v: 12, n: 'B' },
  ];
  const files = [{ dbhwnd: '12', filename: '<i>x', filepath: '~/a.pdf' }];
  const fields = [
    { uitype: 'numberbox', value: '', numbit: 2, unit: 'kg', remark: 'x' },
    { uitype: 'checkboxs', value: '12,1', source: { options }, remark: '!' },
    { uitype: 'uploadbox', value: '12', files },
    { uitype: 'picturebox', value: '12', files },
    { uitype: 'textbox', value: 'a', fronttext: '约' },
    { uitype: 'numberbox', value: '≥5' },
    { uitype: 'editorbox', value: '<img src="/up/b.png">' },
  ] as (Field & { htmlText?: string })[];
  showResults({ groups: [{ dbname: 'QCProjectGroup', fields }] });
  expect(fields.map(({ htmlText }) => htmlText)).toEqual([
    '0.00kg',
    'B,A&#60;b&#62;!',
    '<a url="http://erp/a.pdf">&#60;i&#62;x</a>',
    '<img src="http://erp/a.pdf?MobTaken=">',
    '约a',
    '≥5',
    '<img src="http://erp/sysa/up/b.png?MobTaken=">',
  ]);
});

test('the lines of a work order open once that is chosen', () => {
  const confirm = vi.fn();
  const page = open(workOrderForm, [{ dbname: 'TaskName', value: '' }]);
  Object.assign(ui, { confirm });
  const lines = { type: 'mingxi', url: 'lines.ashx' };
  window.btmToolsBtnEvent(lines);
  expect(confirm).toHaveBeenCalledWith('请选择质检任务', { title: '温馨提示' });
  expect(post).not.toHaveBeenCalled();
  page.bill.groups![0]!.fields[0]!.value = 7;
  window.btmToolsBtnEvent(lines);
  expect(post).toHaveBeenCalledOnce();
});
