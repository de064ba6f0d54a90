import { beforeEach, expect, test, vi } from 'vitest';
import type { CardField } from '@/document/detail-rows';
import { fieldNamed } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { BillRecord, Cell } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { projectForm } from './project-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let page: EditorPage;

beforeEach(() => void vi.unstubAllGlobals());

function open(bill: BillRecord): void {
  const url = 'http://erp/sysn/view/sales/project/Chance.ashx';
  page = openEditor(bill, { url, script: () => editorScript(projectForm()) });
}

const edited = { display: 'editable', cansave: 1 } as const;
const columns = {
  '-id': { cansave: 1 } as const,
  title: {},
  num1: edited,
  price1: edited,
  '-money2': {},
  pricejy: edited,
  '-tpricejy': {},
  remark: edited,
};

const openForm = (...rows: Cell[][]) => open({ caption: '项目添加', groups: [detailGroup(columns, rows)] });
const row = () => page.details.rows[0]!.slice(2);

const fieldOf = (column: string): CardField => {
  const { infos, details } = page.detailList[0]!;
  return [infos.pNum, ...details].find(({ dbname }) => dbname === column)!;
};

function enter(column: string, value: string, procname = ''): void {
  const callback = procname ? [{ procname }] : undefined;
  page.sumvUpdate(Object.assign(fieldOf(column), { value, callback }), 0);
}

test('quantity and price of a card make its total; decimals that nobody changed stay', () => {
  openForm([1, '螺栓', 2, 10, 20, 4, 8, '']);
  enter('num1', '3');
  expect(row()).toEqual(['3.00', '10.00', '30.00', 4, 8, '']);
  enter('price1', '2.125');
  expect(row()).toEqual(['3.00', '2.125', '6.38', 4, 8, '']);
  expect(page.bottomTools.info!.nums).toBe('3.00');
  // While it holds no number, the line stays as it was.
  enter('num1', '');
  expect(row()).toEqual(['3.00', '2.125', '6.38', 4, 8, '']);
});

test('a saved line replaces its row: what it lacks is empty, what it has emptied goes from the card, too', () => {
  openForm([1, '螺栓', 2, 10, 20, 4, 8, '急']);
  const line = { rowIndex: 0, id: 1, title: '螺栓', num1: '', price1: '12', money2: '24', remark: '' };
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === 'ChancebillMingxiData')!.fun(line as never);
  expect(row()).toEqual(['', '12', '24', '', '', '']);
  expect(['num1', 'price1', 'remark'].map((name) => fieldOf(name).value)).toEqual(['2.00', '12', '']);
});

function openLine(values: Record<string, string | number>): void {
  const fields = Object.keys(values).map((dbname) => ({ dbname, value: values[dbname] }));
  open({ caption: '编辑明细项', groups: [{ fields }] });
}

test.each([
  ['pricejy', '2.5', '', { num1: '4', pricejy: '2.5', tpricejy: '10.00', price1: 0, money2: 0 }],
  ['pricejy', '2.', 'OnPriceCallBack', { pricejy: '2.', tpricejy: '8.00' }],
  ['money2', '100', 'client:HandleFieldFormul("money2",2,2,"",true)', { money2: '100', price1: '25.00' }],
  ['money2', '100', '', { money2: '100', price1: '' }],
  ['num1', '0', '', { money2: '0.00', tpricejy: '0.00' }],
])('on the page of a line, %s %s %s: the others follow', (typed, value, procname, expected) => {
  openLine({ num1: '4', price1: '', money2: '', pricejy: '', tpricejy: '' });
  const field = fieldNamed(page.bill.groups![0]!.fields, typed)!;
  page.sumvUpdate(Object.assign(field, { value, callback: procname ? [{ procname }] : undefined }));
  const values = page.bill.groups![0]!.fields.map(({ dbname, value }) => [dbname, value]);
  expect(Object.fromEntries(values)).toMatchObject(expected);
});

test('the page over the camera learns the customer, who may be a part of another field', async () => {
  const customer = { uitype: 'htmlfield', children: [{ dbname: 'company', value: 3 }] };
  open({ caption: '项目添加', groups: [{ fields: [customer] }, detailGroup(columns, [])] });
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  window.getIntoScanfPage({} as never);
  await vi.waitFor(() => expect(LoadBillScanfBox).toHaveBeenCalled());
  const addresses = vi.mocked(post).mock.calls.map(([url]) => url.replace(/.*\//, ''));
  expect(addresses).toEqual([
    'Chance.ashx',
    'ChanceMobileBillScan.ashx?fromtype=caigoubill&company=3&invoiceType=',
  ]);
});

test('only the form has a bar', () => {
  openForm();
  expect(page.bottomTools.btns).toMatchObject([{ text: '去确认', type: 'confirm' }]);
  expect([page.fromtype, page.editCbName]).toEqual(['chancebill', 'chancemobilebillscan']);
  openLine({ num1: 1 });
  expect([page.bottomTools.btns, page.editCbName]).toEqual([[], 'chancemobilebillscan']);
});
