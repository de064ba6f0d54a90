import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { edit, openFakeForm } from '@/fields/fake-form';
import type { FieldPlace } from '@/fields/field-control';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { leavePage } from '@/shell/leaving';
import type { Cell, Field, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { StockCount } from '@/stocktaking/stock-count';
import { StockPlan } from '@/stocktaking/stock-plan';
import { billLink } from './bill-link';
import { PackageQuantity } from './package-quantity';
import { PackingStation } from './station';
import { stationForm } from './station-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

let notices: string[];

beforeEach(() => {
  vi.unstubAllGlobals();
  posted.mockReset().mockResolvedValue({ header: {}, body: {} });
});

const settings = {
  BillTitle: '12',
  packUnit: '3',
  IsProductPack: '1',
  KuinPackNumCanUpdate: '1',
  IsCheckXlh: '1',
};
const columns = {
  '-id': {},
  Title: { display: 'readonly' },
  PackCode: { display: 'readonly' },
  '-unit': {},
  num1: { display: 'readonly', uitype: 'numberbox', dynattributes: [{ n: 'max', v: '@left' }] },
  '-left': {},
  xlh: { display: 'readonly' },
  // Rounded once, however few decimals the page has.
  money1: { display: 'readonly', uitype: 'moneybox', numbit: 3 },
  // Neither options nor a unit have come with these.
  grade: { display: 'readonly', uitype: 'selectbox' },
  AssistNum: { display: 'disedit', uitype: 'numberbox', title: '辅助数量' },
};
const rows: Cell[][] = [
  [1, '轴承', 'B1', '套', 2, 9, 'S1', 12.3456, 'A', 3],
  [2, '螺母', 'B2', '个', 4, 4, '', '', '', ''],
];

function open(more: Record<string, Cell> = {}, title = '入库打包台') {
  const fields = Object.entries({ ...settings, ...more }).map(([dbname, value]) => ({
    dbname,
    value: value as string,
    visible: true,
  }));
  const page = openEditor(
    {
      ui: { title },
      cmdbuttons: [{ title: '保存' }, { title: '保存并继续' }, { title: '更多' }],
      groups: [
        { dbname: 'base', title: '打包信息', fields },
        {
          ...detailGroup(
            columns,
            rows.map((row) => [...row]),
            { dbname: 'lvw' },
          ),
          title: '包装明细',
        },
      ],
    },
    { page: new PackingStation(), script: () => privateScript(stationForm) },
  ) as PackingStation;
  notices = [];
  ui.toast = (text) => void notices.push(String(text));
  // The page would close after the test.
  ui.close = () => {};
  return page;
}

const held = (page: PackingStation) =>
  Object.fromEntries(page.bill.groups![0]!.fields.map(({ dbname, value }) => [dbname, value]));
const lines = (page: PackingStation) =>
  page.detailList.map(({ infos: { pName, pInfos, pNum }, details }) => [
    pName.value,
    pNum.dbname && pNum.value,
    [...pInfos, ...details].map(({ value }) => value).join(),
  ]);
const answers = (choice: 'confirm' | 'cancel') => vi.fn<typeof ui.confirm>(() => Promise.resolve(choice));

test.each([
  [
    'products with their quantities',
    {},
    '入库打包台',
    [
      ['轴承', '2.00', '12.346,A,S1,3.00'],
      ['螺母', '4.00', ',,,0.00'],
    ],
  ],
  [
    'quantities that are fixed',
    { KuinPackNumCanUpdate: '0' },
    '入库打包台',
    [
      ['轴承', undefined, '2.00套,12.346,A,S1,3.00'],
      ['螺母', undefined, '4.00个,,,,0.00'],
    ],
  ],
  [
    'goods that go out',
    { KuinPackNumCanUpdate: '0' },
    '出库打包台',
    [
      ['轴承', '2.00', '12.346,A,S1,3.00'],
      ['螺母', '4.00', ',,,0.00'],
    ],
  ],
  [
    'packages',
    { IsProductPack: '0' },
    '入库打包台',
    [
      ['轴承', undefined, ''],
      ['螺母', undefined, ''],
    ],
  ],
])('cards show %s', (_, more, title, expected) => {
  expect(lines(open(more, title))).toEqual(expected);
});

test('a quantity stays within its bounds, and the row has what is shown', () => {
  const page = open();
  const { pNum } = page.detailList[1]!.infos;
  const control = new PackageQuantity(pNum, { index: 1 } as FieldPlace, () => {});
  control.created();
  const type = (value: string) => {
    pNum.value = value;
    control.format();
  };
  control.more();
  expect([pNum.value, page.details.rows[1]![4]]).toEqual(['4', '4']);
  type('0');
  control.less();
  expect([Number(pNum.value), Number(page.details.rows[1]![4])]).toEqual([1, 1]);
  type('7');
  expect(page.details.rows[1]![4]).toBe('4');
  for (const typed of ['', '-5', '1e5']) {
    control.focus();
    control.typed = '3';
    control.typed = typed;
    control.format();
    expect([control.typed, page.details.rows[1]![4]]).toEqual(['1', 1]);
  }
  expect(notices).toEqual([
    '不可高于上限:上限为4',
    '必须大于0',
    '不可低于下限:下限为0',
    '不可高于上限:上限为4',
    ...Array(3).fill('必须大于0'),
  ]);
});

test.each<
  [name: string, record: Field, change: (control: PackageQuantity) => void, expected: Field['value']]
>([
  ['typed below its lower limit', { value: 5, min: '3', numbit: 2 }, (control) => edit(control, '2'), '3'],
  ['stepped without decimals', { value: 3.2 }, (control) => control.more(), '4'],
])('a quantity %s', (_, record, change, expected) => {
  const control = openFakeForm().show(PackageQuantity, record);
  change(control);
  expect(control.datas.value).toBe(expected);
});

test('another job or bill clears the station once the user agrees', async () => {
  const page = open();
  ui.confirm = answers('cancel');
  const change = () => {
    page.bill.groups![0]!.fields[2]!.value = '0';
    Bill.doFieldCallBack('ChooseWorkType');
  };
  change();
  await vi.waitFor(() => expect(held(page).IsProductPack).toBe('1'));
  expect([page.detailList.length, posted.mock.calls.length]).toEqual([2, 0]);

  ui.confirm = answers('confirm');
  change();
  await vi.waitFor(() => expect(posted).toHaveBeenCalledTimes(1));
  expect(lastRequest().values).toMatchObject({ IsProductPack: '0', BillTitle: '' });
  expect([page.detailList.length, page.details.rows.length]).toEqual([0, 0]);

  const other = open({}, '出库打包台');
  const confirm = (ui.confirm = answers('confirm'));
  const bill = { dbname: 'BillTitle', title: '出库单', url: 'http://erp/bills.ashx' };
  const link = new (billLink.controlFor(bill))(bill, {}, () => {});
  link.created();
  link.openlink();
  await vi.waitFor(() => expect(posted.mock.lastCall![0]).toBe('http://erp/bills.ashx'));
  expect(confirm.mock.lastCall![0]).toBe('切换出库单将清空打包区数据，是否继续？');
  expect([other.detailList.length, held(other).BillTitle]).toEqual([0, '']);
});

test('an answer that concerns only the head leaves the lines', async () => {
  const page = open();
  const fields = [{ dbname: 'BillTitle', nshow: true }];
  answerOnce({ header: {}, body: { callback: { layouts: [{ dbname: 'base', visible: true, fields }] } } });
  await page.listCallback({ src: { dbname: 'packUnit', callback: { procname: 'OnUnit' } } });
  expect([page.bill.groups!.length, page.detailList.length]).toEqual([2, 2]);
});

test('an empty package is not saved', async () => {
  const page = open();
  page.sureSwitchNoComplete();
  await page.runButton({ title: '保存' });
  expect([notices, posted.mock.calls.length]).toEqual([['请至少添加一条包装明细'], 0]);
});

const answerOnce = (answer: unknown) => posted.mockResolvedValueOnce(answer as PageDocument);
const saved = (complete: string) => ({
  header: {},
  body: { callback: { scripttext: `ui.toast("保存成功");window.PackPrintTemplete("in",7,"${complete}")` } },
});

const label: PageDocument = {
  header: { pagesign: 'apptemplateprint.x' },
  body: { callback: { scripttext: 'templatePrint("label")' } },
};

test.each([
  ['keeps the bill for the next package', '0', '12'],
  ['forgets a bill that is packed', '1', ''],
])('a saved package gets its label; the station %s', async (_, complete, bill) => {
  const page = open({ InPackAutoPrint: '1' });
  const print = vi.fn();
  vi.stubGlobal('templatePrint', print);
  ui.confirm = answers('confirm');
  answerOnce(saved(complete));
  // The first request for it is lost.
  posted.mockRejectedValueOnce(new Error('Network Error'));
  answerOnce(label);
  window.btmToolsBtnEvent({ title: '保存并继续' });
  await vi.waitFor(() => expect(print).toHaveBeenCalledWith('label'));
  expect(posted.mock.lastCall![0]).toContain('AppTemplatePrint.ashx?sort=in&ord=7');
  expect([page.detailList.length, held(page).BillTitle, page.needClose]).toEqual([0, bill, false]);
});

test('who goes back while a package is being saved gets its label first', async () => {
  const page = open({ InPackAutoPrint: '1' });
  const done: string[] = [];
  vi.stubGlobal('templatePrint', () => void done.push('label'));
  answerOnce(saved('0'));
  posted.mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 10));
    return label;
  });
  void page.runButton({ title: '保存并继续' });
  void leavePage(() => done.push('left'));
  await vi.waitFor(() => expect(done).toEqual(['label', 'left']));
});

test.each([
  ['a script that comes with a sheet runs', '补充信息', ['已提交']],
  ['who approves is chosen before anything else', '选择审批人', []],
])('%s', async (_, title, told) => {
  const page = open();
  const layers = [{ title, groups: [{ fields: [{ dbname: 'x', uitype: 'selectbox' }] }] }];
  answerOnce({ header: {}, body: { callback: { newbill: { layers }, scripttext: 'ui.toast("已提交")' } } });
  await page.runButton({ title: '保存' });
  expect([notices, page.showSpLayer, page.isLayerDialog]).toEqual([told, !told.length, Boolean(told.length)]);
});

test('serial numbers that the bill lacks are saved when the user agrees', async () => {
  const page = open();
  ui.confirm = answers('confirm');
  answerOnce('打包序列号不在入库申请序列号内');
  answerOnce(saved('0'));
  window.btmToolsBtnEvent({ title: '保存' });
  // Who is on the way back stays for the question.
  const close = vi.fn();
  void leavePage(close);
  await vi.waitFor(() => expect(posted).toHaveBeenCalledTimes(2));
  expect(valueOf('IsCheckXlh')).toBe('0');
  await vi.waitFor(() => expect(page.detailList).toEqual([]));
  expect([held(page).IsCheckXlh, page.needClose]).toEqual(['1', true]);
  expect(close).not.toHaveBeenCalled();
});

test.each([
  ['plan', StockPlan, '删除'],
  ['count', StockCount, 'Delete'],
  ['package', PackingStation, 'Delete'],
])('for a line of a %s, the server gets the name of the button as it knows it', (_, Page, name) => {
  vi.stubGlobal('loadInternationalWord', (word: string) => (word === '删除' ? 'Delete' : word));
  expect(new Page().getDeleteParams(0)).toMatchObject({ buttontext: name });
});
