import { beforeEach, expect, test, vi } from 'vitest';
import type { Choice } from '@/editor/field-answers';
import { editorScript } from '@/editor/editor-script';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { LinesBefore } from '@/editor/lines-before';
import { QuantityControl } from '@/fields/quantity-control';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { BillRecord, CallbackRecord, Cell, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { OrderPicking } from './order-picking';
import { requisitionForm } from './requisition-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const columns = {
  '-id': { cansave: 1 },
  '-NodeID': {},
  '-pid': {},
  '-isParentNode': {},
  '-Bl': {},
  '-WastAge': {},
  '-OutkuPerson': { cansave: 1 },
  title: {},
  num0: { display: 'editable' },
  num1: { display: 'editable', cansave: 1 },
  listIds: { display: 'readonly', mobileui: { linkurl: '../merged.ashx?a=1&listIds={@listIds}&b=2' } },
} as const;

const product = (id: number): Cell[] => [id, id, '', 1, '', '', '', `产品${id}`, 5, '', ''];
const material = (id: number, pid: number, ratio: Cell, waste: Cell = '', listIds = ''): Cell[] => [
  id, id, pid, 0, ratio, waste, '', `物料${id}`, '', 1, listIds,
]; // prettier-ignore

const url = 'http://erp/sysn/view/produceV2/Material/MobileOrdersAdd.ashx';

function open(rows: Cell[][], more: Partial<BillRecord> = {}): EditorPage {
  const base = {
    fields: [
      { dbname: 'PoTitle', title: '来源单据', callback: [{ procname: 'OnPoTitle' }] },
      { dbname: 'PoId', callback: [{ procname: 'OnPoId' }] },
      { dbname: 'batchourperson', value: 7 },
    ],
  };
  const lines = detailGroup(columns, rows, { dbname: 'lllvw' });
  return openEditor(
    { caption: '生产按单领料', name: 'MaterialOrder', groups: [base, lines], ...more },
    { url, page: new OrderPicking(), script: () => editorScript(requisitionForm()) },
  );
}

const receive = (name: string, data?: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);
const quantities = ({ detailList }: EditorPage) => detailList.map(({ infos }) => Number(infos.pNum.value));
const button = ({ bottomTools }: EditorPage) => (bottomTools.btns[0] as { text?: string }).text;
const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);

const update = (row: number, column: string, value: Cell) =>
  `window.ListView.SVR_UpdateCellsValue("lllvw",[${row}],"${column}",${JSON.stringify(value)},true)`;

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

test('the materials of a product follow its quantity, with what gets lost', () => {
  const page = open([product(1), material(2, 1, 2, 5), material(3, 1, 0.1), product(4), material(5, 4, 2)]);
  expect(button(page)).toBe('申请领料(3)');
  const typed = page.detailList[0]!.infos.pNum;
  for (const [value, expected] of [
    [10, [21, 1]],
    ['abc', [21, 1]],
    [-1, [21, 1]],
    [3, [6.3, 0.3]],
    [0, [0, 0]],
  ] as const) {
    page.sumvUpdate(Object.assign(typed, { value }), 0);
    expect(quantities(page).slice(1, 3)).toEqual(expected);
  }
  expect(quantities(page)[4]).toBe(1);
  page.sumvUpdate(Object.assign(typed, { value: 3, isKnown: true }), 0);
  expect(quantities(page).slice(1, 3)).toEqual([0, 0]);
  expect(page.lvwData.listview!.rows[1]![9]).toBe('0.00');
  expect(button(open([], { uistate: 'modify' }))).toBe('保存修改(0)');
});

test('materials also follow a product that was changed on its own page, and stay when it was only opened', () => {
  const page = open([product(1), material(2, 1, 2), material(3, 1, 0.1)]);
  // The card was tapped into before.
  Object.assign(page.detailList[0]!.infos.pNum, { isKnown: true });
  const saved = ['5.00', '3,000.00', 0].map((num0) => {
    receive('MobileManuPlanPreAddMingxiData', { rowIndex: 0, texts: {}, num0 });
    return quantities(page).slice(1);
  });
  expect(saved).toEqual([[1, 1], [6000, 300], [0, 0]]); // prettier-ignore
});

test('a product may need thousands of a material, with a comma in their number', () => {
  const page = open([product(1), material(2, 1, '1,200.00')]);
  page.sumvUpdate(Object.assign(page.detailList[0]!.infos.pNum, { value: 3 }), 0);
  expect(quantities(page)).toEqual([3, 3600]);
});

test('what is entered after the product stands when lines arrive; the other materials follow it', () => {
  const rows = (first: number) => [
    product(first),
    ...[2, 0.1, 1, 3].map((ratio, place) => material(first + 1 + place, first, ratio)),
  ];
  const page = open(rows(1));
  const before = new LinesBefore();
  const [needed, typed, stepped, followed, taken] = page.detailList.map(({ infos }, index) => {
    const tell = (_: string, field: unknown) => page.sumvUpdate(field as Field, index);
    const control = new QuantityControl(infos.pNum, { index }, tell);
    control.created();
    return control;
  });
  followed!.more();
  needed!.take('6');
  needed!.format();
  typed!.take('22');
  typed!.format();
  stepped!.more();
  taken!.more();
  receive('MobileManuPlanPreAddMingxiData', { num1: 11, rowIndex: 4 });
  expect(quantities(page)).toEqual([6, 22, 1.6, 6, 11]);

  // The server numbers them anew.
  const answered = rows(11).map((row, place) => Object.assign(row, { 7: rows(1)[place]![7] }));
  before.update([detailGroup(columns, [...answered, product(20)], { dbname: 'lllvw' })]);
  expect(quantities(page)).toEqual([6, 22, 1.6, 6, 11, 5]);
  expect(page.lvwData.listview!.rows.map((row) => Number(row[8] || row[9]))).toEqual([6, 22, 1.6, 6, 11, 5]);
});

test('materials follow the quantity of a product again when an answer brings both anew', () => {
  const page = open([product(1), material(2, 1, 2)]);
  const before = new LinesBefore();
  const { pNum } = page.detailList[0]!.infos;
  page.sumvUpdate(Object.assign(pNum, { value: '10.00', text: '10.00' }), 0);
  // The input has been left, and the record stays, since the server's texts find it.
  Object.assign(pNum, { isKnown: true, eventMsgName: 'a' });
  const made = [product(1), material(2, 1, 2)];
  made[0]![7] = '别的产品';
  made[1]![9] = 5;
  page.detailList[1]!.infos.pNum.value = '1.00';
  before.update([detailGroup(columns, made, { dbname: 'lllvw' })]);
  expect(quantities(page)).toEqual([10, 20]);
});

test('what becomes of merged lines reaches the line that stands for them, wherever it is by now', async () => {
  const page = open([
    product(1),
    material(2, 1, 1, '', '__json:{"fieldvalue":"8,9"}'),
    material(3, 1, 1),
    material(4, 1, 1),
  ]);
  const [, merged] = page.detailList;
  expect(merged!.showWatchDetailUrl).toContain('listIds=8,9&');
  expect(merged!.infos.pNum.display).toBe('disabled');
  vi.mocked(post).mockResolvedValueOnce(undefined);
  await page.openDetails(merged!, 1);
  // Another line has come above it meanwhile.
  page.lvwData.listview!.rows.unshift(product(0));

  receive('MobileOrdersAddMergeList', { num1: '4.00', listIds: '8', pIds: '', rowIndex: 1 });
  expect(merged!.infos.pNum.value).toBe('4.00');
  expect(page.lvwData.listview!.rows[2]!.slice(9)).toEqual(['4.00', '8']);
  expect(merged!.showWatchDetailUrl).toContain('a=1&listIds=8&b=2');
  receive('MobileDetailOptionDismiss', 1);
  receive('MobileManuPlanPreAddMingxiData', { num1: 6, title: '', rowIndex: 1 });
  expect([merged!.showWatchDetailUrl, merged!.infos.pNum.display, merged!.infos.pNum.value]).toEqual(['', 'editable', 6]); // prettier-ignore
  expect(page.lvwData.listview!.rows[2]![7]).toBe('物料2');

  receive('MobileDetailOption', 1);
  expect(page.lvwData.listview!.rows.map(([id]) => id)).toEqual([0, 1, 3, 4]);
  expect(button(page)).toBe('申请领料(2)');
});

test('the chosen documents are told with the event of the field that keeps them, and bring their lines', async () => {
  const page = open([product(1), material(2, 1, 1)]);
  const [source, kept] = page.bill.groups![0]!.fields;
  const cells = [update(0, 'id', 7), update(0, 'OutkuPerson', 3), update(1, 'id', 8), update(1, 'num1', 2)];
  const scripttext = ['window.clearLvwForManuPlanPre()', ...cells].join(';');
  let answer!: (document: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  window.listCallback!(page, { src: source, idtitle: '1,3' } satisfies Choice);
  expect(lastRequest()).toMatchObject({ cmdtxt: 'OnPoId', values: { PoId: '1,3' } });
  expect(kept!.value).toBe('1,3');

  // A code that is read meanwhile waits for these lines, and joins them.
  answers({});
  window.getResult('PG00003');
  await new Promise((done) => void setTimeout(done));
  expect(post).toHaveBeenCalledOnce();
  answer({ header: {}, body: { callback: { scripttext } } } as PageDocument);
  await vi.waitFor(() => expect(valueOf('__currcodetext')).toBe('PG00003'));
  expect(page.detailList.map(({ timeStamp }) => timeStamp)).toEqual(['7', '8']);
  expect(page.lvwData.listview!.rows.map((row) => row[6])).toEqual(['7', '7']);
});

test('approvers go with further saves, and so does the consent to a question', async () => {
  const page = open([material(2, 1, 1)]);
  page.newApproversDatas = [{ dbname: 'man' }, { dbname: 'level', value: 2 }];
  const datas = { dbname: 'man', commandbuttons: [{ dbname: 'bill.dosave', cmdkey: 'bill.dosave' }] };
  const question =
    '<ajaxscript>var breakcallbacksign=\'s1\';var result=(window.confirm("好吗")?1:0)</ajaxscript>';
  vi.mocked(post).mockResolvedValueOnce(question);
  const confirmDialog = vi.fn();
  vi.stubGlobal('confirmDialog', confirmDialog);
  window.confirmSp!({ selectData: [{ v: 4, n: '甲' }, { v: 5, n: '乙' }], datas } as never); // prettier-ignore
  await vi.waitFor(() => expect(confirmDialog).toHaveBeenCalledWith(question, datas.commandbuttons[0]));
  expect(lastRequest().values).toMatchObject({ man: '4,5', level: 2 });
  expect(window.ApproveData).toEqual({ man: '4,5', level: 2 });
});

test('a question before the save repeats it once the user agrees', async () => {
  const page = open([material(2, 1, 1)]);
  const again = vi.fn();
  vi.stubGlobal('btmToolsBtnEvent', again);
  for (const [kind, times] of [
    ['cancel', 0],
    ['confirm', 1],
  ] as const) {
    ui.confirm = vi.fn(async () => kind);
    runServerScript('window.MobileOrderAddQuestion("数量过多")');
    await new Promise((done) => void setTimeout(done, 250));
    expect(again).toHaveBeenCalledTimes(times);
  }
  expect(again).toHaveBeenCalledWith(page.bottomTools.btns[0]);
});
