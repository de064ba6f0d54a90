import { beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import type { Choice } from '@/editor/field-answers';
import { takeAnswer } from '@/fields/link-answers';
import { LinkControl } from '@/fields/link-control';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { QuantityLines } from './quantity-lines';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const columns = ['ID', 'hgNum', 'bfNum', 'OriSeralNumberTxt', 'batch', 'OriSeralNumber'];
const headers = columns.map((dbname, index) => ({
  dbname,
  index,
  nshow: true,
  cansave: 1 as const,
  uitype: dbname === 'OriSeralNumberTxt' ? 'linkbox' : 'textbox',
}));

const linesOf = (...rows: Cell[][]) => {
  const listview = { headers, rows, showmaps: [1, 2, 3, 4] };
  return { dbname: 'lines', fields: [{ dbname: 'list', nshow: true, uitype: 'listview', listview }] };
};

function open(title: string, ...rows: Cell[][]): QuantityLines {
  const groups = [
    { dbname: 'head', fields: [{ dbname: 'key', defvalue: 'k1' }, { dbname: 'act' }, { dbname: 'more' }] },
    linesOf(...rows),
  ];
  return openEditor({ ui: { title }, groups }, { page: new QuantityLines() }) as QuantityLines;
}

const answer = { header: {}, body: { callback: {} } };
beforeEach(() => void vi.mocked(post).mockReset().mockResolvedValue(answer));

test('the lines of a quantity are added up, whichever of them come and go', async () => {
  expect(open('报废数量明细').checkNumber).toBe('报废数量：0.00');
  const empty = open('合格数量明细');
  expect(empty.checkNumber).toBe('合格数量：0.00');
  empty.add();
  expect([empty.checkNumber, ...empty.billRows[0]!]).toEqual(['合格数量：1', 0, 1, '', '', '', '']);

  const page = open('合格数量明细', [5, '0.1', 9, 'A-1', 'b1', '77'], [6, '1,000.2', 9, '', 'b2', '']);
  expect(page.checkNumber).toBe('合格数量：1000.3');
  vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  await page.deleteItem(page.billList[1]!);
  page.add();
  expect([...page.billRows[1]!]).toEqual([0, 1, 9, '', 'b1', '']);
  expect(page.billRows[0]![1]).toBe('0.1');
  await page.deleteItem(page.billList[1]!);
  expect(page.billRows.map(([id]) => id)).toEqual([5]);
  await page.deleteItem(page.billList[0]!);
  expect(page.checkNumber).toBe('合格数量：0');
});

test('five values are saved; what a link has written into a row stands, and 0 is a value', async () => {
  const page = open('合格数量明细', [5, 1, '__json:{"fieldvalue":0}', 'A-1', '', '77']);
  page.listCallbackList({ position: 0, codeProductID: 78, codeProduct: 'A-2' });
  page.billList[0]![0]!.value = 3;
  await page.save();
  const { pairs, values } = lastRequest();
  expect(pairs.map(([name]) => name)).toEqual(['key', 'act', 'list', '__billuiinfo', '__uilayout']);
  expect(values).toMatchObject({ key: 'k1', act: 'appendrow' });
  expect(String(values.list).split('\u0002\u0004')[1]!.split('\u0001\u0003')).toEqual([
    '5',
    '3',
    '0',
    'A-2',
    '',
    '78',
  ]);
});

test('each link has its own column; only serial numbers bring a batch', async () => {
  const shown = { nshow: true, cansave: 1 as const };
  const names = {
    OriSeralNumberTxt: 'linkbox',
    BatchID: 'textbox',
    OriSeralNumber: 'textbox',
    reason: 'linkbox',
    cause: 'linkbox',
  };
  const headers = Object.entries(names).map(([dbname, uitype], index) => ({
    dbname,
    uitype,
    index,
    ...shown,
  }));
  const listview = { headers, rows: [['', 'b1', '', 4, '__json:{"fieldvalue":5}']], showmaps: [0, 1, 3, 4] };
  const lines = { dbname: 'lines', fields: [{ dbname: 'list', nshow: true, uitype: 'listview', listview }] };
  const page = openEditor(
    { ui: { title: '合格数量明细' }, groups: [{ fields: [{ dbname: 'key' }, { dbname: 'act' }] }, lines] },
    { page: new QuantityLines() },
  ) as QuantityLines;
  const pick = (place: number, row: Record<string, Cell>) => {
    const control = new LinkControl(
      page.billList[0]![place]!,
      { position: 0 },
      (_event: string, picked?: unknown) => page.listCallbackList(picked as Choice),
    );
    const cols = Object.keys(row).map((dbname) => ({ dbname }));
    takeAnswer(control, { cbModel: 'listCb', sourceData: { cols, row: Object.values(row) } } as never);
  };
  pick(0, { codeProductID: 78, codeProduct: 'A-2', codeBatchID: 'b2' });
  pick(2, { ID: 9, title: '划伤' });
  await page.save();
  expect(String(valueOf('list')).split('\u0002\u0004')[1]!.split('\u0001\u0003')).toEqual([
    'A-2',
    'b2',
    '78',
    '9',
    '5',
  ]);
});

test('a choice beside the lines is judged without them; those that it brings are added up', async () => {
  const page = open('合格数量明细', [5, 1, 9, 'A-1', 'b1', '77']);
  const src = { dbname: 'more', text: 'B', callback: [{ procname: 'OnMore' }] };
  await page.listCallback({ src });
  expect(lastRequest().pairs.slice(-2)).toEqual([
    ['list', ''],
    ['__RealDomJSON', '{"TagName":"INPUT","Name":"","InnerText":"","Ico":""}'],
  ]);

  const layouts = [{ dbname: 'lines', fields: [{ dbname: 'list', nshow: true, updated: true }] }];
  const newbill = { groups: [linesOf([6, 4], [7, 3])] };
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { layouts, newbill } } });
  await page.listCallback({ src });
  expect(page.checkNumber).toBe('合格数量：7');
});
