import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { allRequests } from '@/shell/fake-post';
import type { Cell } from '@/shell/page-document';
import { post } from '@/shell/requests';
import FieldCards from './FieldCards.vue';
import { OrderReport } from './order-report';
import RowsFormView from './RowsFormView.vue';
import { vehicleFields } from './vehicle-fields';
import { VehicleReturn } from './vehicle-return';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const columns = ['ctrlCol', 'TaskID', 'Cateid', 'IsMxShow', 'HgNum', 'WFPAIndex', 'ProIndex', 'ExecDate'];

function open(title: string, ...rows: Cell[][]): VehicleReturn {
  const headers = columns.map((dbname, index) => ({
    dbname,
    index,
    display: 'editable',
    cansave: 1 as const,
  }));
  const listview = { headers, rows, showmaps: [0, 2, 4] };
  const groups = [
    { dbname: 'base', fields: [{ dbname: 'intro', defvalue: 'none' }] },
    { dbname: 'wpGp', fields: [{ dbname: 'list', uitype: 'listview', listview }] },
  ];
  return openEditor({ caption: title, groups }, { page: new VehicleReturn() }) as VehicleReturn;
}

beforeEach(() => {
  vi.useRealTimers();
  posted.mockReset().mockResolvedValue({ header: {}, body: {} });
});

test('vehicles can be added where the return is no request; a new one is free of what locks the first', () => {
  expect(open('返还申请').addText).toBe('');
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 9, 7, 3), toFake: ['Date'] });
  const page = open('车辆返还申请', [
    '工序3',
    2,
    '__json:{fieldvalue:"7",links:[{title:"A"}]}',
    1,
    5,
    0,
    1,
    '',
  ]);
  const displays = () => page.billList.map((card) => card.map(({ display }) => display));
  expect([...page.billList[0]!]).toMatchObject([{ value: '工序3' }, { value: '7', text: 'A' }, { value: 5 }]);
  expect([page.addText, page.mayDelete]).toEqual(['新增', false]);
  page.add();
  expect(page.mayDelete).toBe(true);
  expect(displays()).toEqual([
    ['editable', 'disedit', 'disedit'],
    ['editable', 'editable', 'editable'],
  ]);
  expect([...page.billRows[1]!]).toEqual(['工序4', '', '', '', '', 1, 2, '2024-03-5 9:7:3']);
});

test('a vehicle is deleted by the button of its card alone', () => {
  const page = open('返还申请', ['a', 0, 1], ['b', 0, 2]);
  for (const [number] of page.billList) number!.uitype = 'none';
  const components = { ...fieldComponents, ...vehicleFields };
  const cards = mount(FieldCards, { props: { page }, global: { components } });
  expect(cards.findAll('[aria-label="删除"]')).toHaveLength(2);
});

test('what is left and entered is posted, once more with the consent that the server asks for', async () => {
  const page = open('返还申请', ['a', 0, 1], ['b', 0, 2], ['c', 0, 3]);
  const confirm = vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  await page.deleteItem(page.billList[1]!);
  expect(page.billList.map((_, position) => page.cardTitle(position))).toEqual(['车辆1', '车辆2']);
  expect(page.billList.map(([cell]) => cell!.listindex)).toEqual([0, 1]);
  page.billList[1]![1]!.value = 30;
  posted.mockResolvedValueOnce(
    `<ajaxscript>var breakcallbacksign='s';var result=(window.confirm("?")?1:0)</ajaxscript>`,
  );
  await page.commit();
  expect(confirm).toHaveBeenCalledTimes(2);
  const [first, again] = allRequests();
  expect(first).toMatchObject({ model: 'bill', action: 'init', cmdkey: 'SysBillSave' });
  const [intro, list, ...layout] = first!.pairs;
  expect(intro).toEqual(['intro', 'none']);
  const rows = String(list![1]).split('\u0002\u0004').slice(1);
  expect(rows.map((row) => row.split('\u0001\u0003').slice(0, 3))).toEqual([
    ['a', '0', '1'],
    ['c', '0', '30'],
  ]);
  expect(layout.map(([name]) => name)).toEqual(['__billuiinfo', '__uilayout']);
  expect(again!.values.sysbreakscriptitem_s).toBe('1');
});

test.each([
  [VehicleReturn, false, false],
  [VehicleReturn, undefined, true],
  [OrderReport, false, true],
])('a server may hide the vehicles, but not the processes of a report (%#)', (Page, visible, expected) => {
  const fields = [{ dbname: 'list', uitype: 'listview', listview: { headers: [], rows: [], showmaps: [] } }];
  const page = openEditor({ groups: [{ dbname: 'wpGp', visible, fields }] }, { page: new Page() });
  const view = mount(RowsFormView, {
    props: { page: page as VehicleReturn },
    global: { components: { ...fieldComponents, ...frameComponents } },
  });
  expect(view.get('[data-group]').isVisible()).toBe(expected);
});

const copy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));

test.each<[string, (page: VehicleReturn) => void]>([
  ['cards', (page) => (page.billList = copy(page.billList))],
  ['the bill', (page) => (page.bill = copy(page.bill))],
  ['both', (page) => ([page.bill, page.billList] = [copy(page.bill), copy(page.billList)])],
])('a script may copy %s, and add and take out cards with their rows', async (_, change) => {
  const page = open('返还申请', ['a', 0, 1, 0, 1], ['b', 0, 2, 0, 2]);
  change(page);
  page.billList[1]![1]!.value = 20;
  page.billRows.push(['', 0, '', 0, '']);
  page.billList.push(copy(page.billList[0]!));
  page.billList[2]![0]!.value = 'c';
  page.billRows = page.billRows.slice(1);
  page.billList = page.billList.slice(1);
  await page.commit();
  expect(page.billRows.map((row) => [...row])).toEqual([
    ['b', 0, 20, 0, 2],
    ['c', 0, 1, 0, 1],
  ]);
});
