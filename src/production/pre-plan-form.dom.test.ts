import { expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { allRequests } from '@/shell/fake-post';
import type { Cell, DocumentHeader, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { prePlanForm } from './pre-plan-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/produceV2/ManuPlansPre/';
const columns = {
  '-id': { cansave: 1 },
  title: {},
  num1: { uitype: 'changenum', display: 'editable', cansave: 1 },
  remark: { display: 'editable', cansave: 1 },
} as const;

const open = (rows: Cell[][], title = '预计划添加', header: DocumentHeader = {}) =>
  openEditor(
    { ui: { title }, groups: [{ fields: [{ dbname: 'company', value: 5 }] }, detailGroup(columns, rows)] },
    { url: `${folder}MobileManuPlanPreAdd.ashx`, header, script: () => editorScript(prePlanForm()) },
  );

const receive = (name: string, data: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);

const posted = () => String(Bill.NetVerGetBillCBParams().get('lines'));

test('quantities that are changed in steps get their decimals', () => {
  for (const [cell, numbit, numberbit, expected] of [
    [2, 3, 2, '2.000'],
    [2, 0, 2, '2.00'],
    ['', 0, 2, '0.00'],
    ['1.5', undefined, undefined, '2'],
    ['x', 0, 2, 'x'],
  ] as const) {
    open([], undefined, { numberbit });
    const list = { headers: [{ uitype: 'changenum', numbit }, {}], rows: [[cell, cell]] };
    const groups = [{ fields: [{ listview: list }, { listview: { headers: null, rows: null } }] }];
    window.checkChangeNum!({ header: {}, body: { callback: { newbill: { groups } } } } as never);
    expect(list.rows).toEqual([[expected, cell]]);
  }
});

test('what is typed goes into its row; a line from its own page takes the place of the whole row', () => {
  const page = open([[3, '螺栓', 1, '急']]);
  const row = () => [...page.lvwData.listview!.rows[0]!];
  const [card] = page.detailList;
  page.sumvUpdate(Object.assign(card!.infos.pNum, { value: '4' }), 0);
  const formula = {
    dbname: 'remark',
    value: 9,
    callback: [{ procname: 'client:HandleFieldFormul("num1")' }],
  };
  expect(row()[2]).toBe('4');
  page.sumvUpdate(formula, 0);
  page.sumvUpdate({ dbname: 'remark', value: 'nowhere' });
  expect(row()).toEqual([3, '螺栓', 9, '急']);
  receive('ManuPlanPrebillMingxiData', { id: 3, num1: '6', rowIndex: 0 });
  expect(row()).toEqual([3, '', '6', '']);
  expect([card!.infos.pNum.value, card!.details[0]!.value]).toEqual(['6', '急']);

  // What was entered on the card goes to the server, until it is taken out on the page of the line.
  expect(posted()).toContain('急');
  receive('ManuPlanPrebillMingxiData', { id: 3, num1: '6', remark: '', rowIndex: 0 });
  expect(posted()).not.toContain('急');
});

test('the list of products opens for the customer of the plan, once the server has marked the choice', async () => {
  const page = open([[3, '螺栓', 1, '']]);
  const opened = vi.fn();
  ui.CQVMLPageHandle = opened;
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} } as PageDocument);
  page.toAddProduct();
  await vi.waitFor(() => expect(opened).toHaveBeenCalled());
  const [mark, list] = allRequests();
  expect(mark!.values.childrefreshEventbox).toBe(1);
  expect(list!.url).toMatch(/billlist\.asp\?fromtype=ManuPlanPrebill&company=5&invoiceType=$/);
  expect(opened.mock.lastCall![1]).toBe(`${list!.url}&selectProCb=${page.cbName}`);
});

test('the page of a line has no button of the form', () => {
  expect(open([]).bottomTools.btns).toMatchObject([{ text: '选好了' }]);
  expect(open([], '预计划明细编辑').bottomTools.btns).toEqual([]);
});
