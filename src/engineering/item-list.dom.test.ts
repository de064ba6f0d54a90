import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import type { CardField } from '@/document/detail-rows';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { Cell, ColumnHeader, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { acceptance, itemScript, safetyCheck } from './item-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => {
  vi.mocked(post).mockReset();
});

const entered: ColumnHeader = { display: 'editable', cansave: 1 };

interface Rows {
  rows?: Cell[][];
  /** What the server names for new items. */
  start?: ColumnHeader;
  type?: number;
  title?: string;
}

const columns = (result: string, start: ColumnHeader = {}): Record<string, ColumnHeader> => ({
  '@indexcol': { ...entered, uitype: 'lvwindexcol' },
  [result]: { ...entered, uitype: 'radioboxs' },
  IsRectification: { ...entered, uitype: 'radioboxs' },
  RectificationConent: entered,
  ConstructionPlanId: { ...entered, uitype: 'linkbox' },
  ConstructionReportId: { ...entered, uitype: 'linkbox' },
  Place: { ...entered, ...start },
  '-IsCanEdit': { cansave: 1 },
});

/** A form with items. Their cells: result, whether to mend, what, task, report, place, lock. */
function open(kind = acceptance, { rows = [], start, type = 2, title = '添加' }: Rows = {}) {
  const name = kind === acceptance ? 'QualityAcceptanceList' : 'SecurityCheckList';
  const items = rows.map((cells) => ['第?项', ...cells]);
  const groups = [
    {
      dbname: 'base',
      fields: [{ dbname: kind.type, value: type, callback: [{ procname: 'TypeChange' }] }],
    },
    { ...detailGroup(columns(kind.result, start), items, { dbname: name, nshow: true }), title: '验收' },
  ];
  const page = openEditor({ groups, ui: { title } }, { script: () => editorScript(itemScript(kind)) });
  page.$refs.dialog = { creatDialog: vi.fn() } as never;
  const on = (position: number) =>
    Object.fromEntries(page.detailList[position]!.details.map((field) => [field.dbname, field]));
  return {
    page,
    on,
    labels: () => [
      page.detailList.map(({ details }) => details[0]!.text),
      page.details.rows.map(([label]) => label),
    ],
    remove: (position: number) => {
      page.deleteitem(Object.assign(on(position)['@indexcol']!, { deleteindex: position }));
      return page.sureDelete();
    },
    choose(position: number, column: string, value: Cell) {
      const field = Object.assign(on(position)[column]!, { value }) as CardField;
      Bill.doFieldCallBack(column, field, position);
    },
    /** Which of the fields about mending are seen, and whether a text is needed. */
    mending(position: number) {
      const { IsRectification: isToMend, RectificationConent: text } = on(position);
      return [isToMend!.visible, text!.visible, Boolean(text!.notnull)];
    },
  };
}

test.each([
  [acceptance, '验收项', ''],
  [safetyCheck, '安检项', '东区'],
])('items are numbered, added and deleted on the page alone', async (kind, word, place) => {
  const { page, on, labels, remove, mending } = open(kind, { start: { defvalue: '东区' } });
  const numbers = (...all: number[]) => all.map((number) => `${word}${number}`);
  expect([labels(), mending(0)]).toEqual([
    [numbers(1), numbers(1)],
    [false, false, false],
  ]);
  on(0).RectificationConent!.value = 'typed';
  for (let count = 0; count < 3; count++) window.listAddCarDetail!();
  expect([...page.details.rows[3]!]).toEqual([`${word}4`, '1', '', '', '', '', place, '']);
  on(3).RectificationConent!.value = 'last';
  await remove(1);
  expect(labels()).toEqual([numbers(1, 2, 3), numbers(1, 2, 3)]);
  expect([on(0), on(2)].map((fields) => fields.RectificationConent!.value)).toEqual(['typed', 'last']);
  expect(post).not.toHaveBeenCalled();
});

test('only what has not passed can be mended, and then needs a text', () => {
  const { on, choose, mending } = open();
  choose(0, 'AcceptanceItemResult', 0);
  expect(mending(0)).toEqual([true, true, false]);
  choose(0, 'IsRectification', '1');
  expect(mending(0)).toEqual([true, true, true]);
  on(0).RectificationConent!.value = '补装';
  choose(0, 'AcceptanceItemResult', '1');
  expect(mending(0)).toEqual([false, false, false]);
  expect([on(0).IsRectification!.value, on(0).RectificationConent!.value]).toEqual(['0', '']);
  // Nothing else on the form asks the server by itself.
  Bill.doFieldCallBack('TypeChange', on(0).Place);
  expect(post).not.toHaveBeenCalled();
});

test('what fails only now needs a text where it was to be mended all along', () => {
  for (const kind of [acceptance, safetyCheck]) {
    const { choose, mending } = open(kind, { rows: [[1, '1']] });
    const seen = ['0', '1', 0].map((result) => {
      choose(0, kind.result, result);
      return mending(0);
    });
    expect(seen).toEqual([
      [true, true, true],
      [false, false, false],
      [true, true, false],
    ]);
  }
});

test('known items show what is to be mended, and stay as they are where the server says so', () => {
  const rows: Cell[][] = [
    [0, 1, 'a', '', '', '', 1],
    ['0', '1', 'b', '', '', '', 0],
    [1, 1, 'c', '', '', '', ''],
  ];
  for (const kind of [acceptance, safetyCheck]) {
    const { page, labels, mending } = open(kind, { rows });
    expect(labels()[1]).toEqual([1, 2, 3].map((number) => `${kind.word}${number}`));
    expect([0, 1, 2].map(mending)).toEqual([
      [true, true, true],
      [true, true, kind === safetyCheck],
      [false, false, false],
    ]);
    const displays = page.detailList.map(({ details }) => new Set(details.map(({ display }) => display)));
    expect(displays).toEqual([new Set(['readonly']), new Set(['editable']), new Set(['editable'])]);
  }
  // Whoever approves a safety check finds it as it was sent.
  const approve = (kind: typeof acceptance) => {
    const { labels } = open(kind, { rows, title: '审批执行' });
    window.listAddCarDetail!();
    return labels()[1];
  };
  expect(approve(safetyCheck)).toEqual(['第?项', '第?项', '第?项']);
  expect(approve(acceptance)).toEqual(['验收项1', '验收项2', '验收项3', '验收项4']);
});

test('items belong to tasks at one kind of check; the report is one of the task', async () => {
  const { page, on } = open(acceptance, { rows: [[1], [1]], type: 1 });
  await nextTick();
  const isTaskSeen = () => [0, 1].map((position) => on(position).ConstructionPlanId!.visible);
  expect(isTaskSeen()).toEqual([true, true]);
  for (const position of [0, 1]) on(position).ConstructionReportId!.value = 7;
  // A report may have the number of the task.
  page.listYanShouMXCallback({ src: on(0).ConstructionReportId, position: 0, id: 7 });
  page.listYanShouMXCallback({ src: on(1).ConstructionPlanId, position: 1, id: 7 });
  expect([0, 1].map((position) => on(position).ConstructionReportId!.value)).toEqual([7, '']);
  page.bill.groups![0]!.fields[0]!.value = '2';
  await nextTick();
  expect(isTaskSeen()).toEqual([false, false]);
});

test('new cells of one row reach all items', async () => {
  const { page, on } = open(acceptance, { rows: [[1], [1]] });
  on(1).Place!.value = 'typed';
  const scripttext = 'window.ListView.SVR_UpdateCellsValue("lines",[0],"AcceptanceItemResult",0,1)';
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext } } } as PageDocument);
  await page.listCallback({ callback: { procname: 'x' } });
  expect(page.details.rows.map((row) => row[1])).toEqual([0, 0]);
  expect([on(0).IsRectification!.visible, on(1).Place!.value]).toEqual([true, 'typed']);
});

test.each([
  [acceptance, '添加', ['验收项1', '验收项2']],
  [safetyCheck, '添加', ['安检项1', '安检项2']],
  [safetyCheck, '审批执行', ['', '']],
])('items that an answer brings are numbered', async (kind, title, expected) => {
  const { page, labels } = open(kind, { rows: [[1]], title });
  const cells = [[0, 1, 'a', 3], [1, '', '', 4]]; // prettier-ignore
  const items = cells.map((row) => ['', ...row]);
  const name = page.details.field.dbname;
  const group = { ...detailGroup(columns(kind.result), items, { dbname: name, nshow: true }), title: '验收' };
  const callback = { newbill: { groups: [group] } };
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback } } as PageDocument);
  await page.listCallback({ callback: { procname: 'x' } });
  expect(labels()).toEqual([expected, expected]);
  expect(page.details.rows.map((row) => row.slice(1))).toEqual(cells);
});

const question = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';var result=(window.confirm("清空?")?1:0);</ajaxscript>`;

test('another kind of acceptance begins anew once the user has agreed', async () => {
  const { page, labels, on, remove } = open(acceptance, { rows: [[0], [0], [0]] });
  const type = page.bill.groups![0]!.fields[0]!;
  const choice = {
    dbname: 'AcceptanceType',
    callback: { procname: 'TypeChange' },
    originObj: { dbname: 'AcceptanceType', text: '整体', value: 2 },
  };
  const choose = (sign: string) => {
    Object.assign(type, { text: '按任务', value: 1 });
    vi.mocked(post).mockResolvedValueOnce(question(sign));
    return page.listCallback(choice);
  };
  await choose('s1');
  page.cancelDelete();
  expect([type.text, type.value, page.details.rows.length]).toEqual(['整体', 2, 3]);
  expect(post).toHaveBeenCalledTimes(1);

  // The answer to the consent is lost. The next question of the page is about something else.
  await choose('s2');
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('lost'));
  await page.sureDelete();
  await remove(0);
  expect(page.details.rows).toHaveLength(2);
  expect(post).toHaveBeenCalledTimes(3);

  await choose('s3');
  const groups = [{ dbname: 'details', fields: [{ ...page.details.field }] }];
  vi.mocked(post).mockResolvedValueOnce({
    header: {},
    body: { callback: { newbill: { groups } } },
  } as PageDocument);
  await page.sureDelete();
  expect(labels()).toEqual([['验收项1'], ['验收项1']]);
  expect(on(0).AcceptanceItemResult!.value).toBe('1');
});
