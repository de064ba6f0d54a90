import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { MessageDialog } from '@/frame/message-dialog';
import { allRequests, lastRequest, readEnvelope } from '@/shell/fake-post';
import type { Cell, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { loadingScript } from './loading-script';
import { MaterialLoading } from './material-loading';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const classes = ['a', 'b'].map((name) => ({ MaterialUseClassValues: name, MaterialUseClassText: name }));
const answer = (scripttext?: string, groups?: object[]): PageDocument =>
  ({ header: {}, body: { callback: { scripttext, newbill: groups && { groups } } } }) as PageDocument;

const actions = () =>
  allRequests().map(({ cmdkey, values }) =>
    cmdkey === 'SYSBillFieldCallBack' ? `${values.ActionHandle} ${values.MaterialUseClassValues}` : cmdkey,
  );

/** Answers by command or by action; anything else changes nothing. */
let answers: Record<string, () => Promise<unknown>>;

const lines = (...rows: Cell[][]) =>
  detailGroup(
    {
      '-ID': {},
      BatchNumber: { display: 'readonly', title: 'batch' },
      UsedNum: { display: 'editable', title: 'used' },
    },
    rows,
  );

const loaded = (...ids: number[]) => [lines(...ids.map((id) => [id, `batch${id}`, '1']))];

async function open(): Promise<MaterialLoading> {
  const callback = [{ procname: 'OnAction' }];
  const control: Field[] = [
    { dbname: 'ActionHandle', callback },
    { dbname: 'MaterialUseClassValues', value: '', defvalue: '3' },
    { dbname: 'ord', value: 12 },
  ];
  const rows = [1, 2, 3].map((id) => [id, `batch${id}`, '1']);
  const groups = [{ fields: [{ value: 'order' }] }, { fields: control }, lines(...rows)];
  const page = openEditor(
    { caption: '上料明细', groups, cmdbuttons: [] },
    { page: new MaterialLoading(), script: () => editorScript(loadingScript()) },
  ) as MaterialLoading;
  await vi.waitFor(() => expect(actions()).toContain('RefreshMaterialUseList a'));
  posted.mockClear();
  return page;
}

beforeEach(() => {
  answers = {
    GetMaterialUseClassify: async () => ({
      header: {},
      body: { message: { data: JSON.stringify(classes) } },
    }),
  };
  posted.mockReset().mockImplementation((async (_url: string, envelope: string) => {
    const { cmdkey, values } = readEnvelope(envelope);
    const name = String(cmdkey === 'SYSBillFieldCallBack' ? values.ActionHandle : cmdkey);
    return (answers[name] ?? (async () => answer('')))();
  }) as unknown as typeof post);
});

test('another class takes the place of the one before only when that is kept', async () => {
  const page = await open();
  expect(page.topbar.tools).toMatchObject([{ dbname: 'bill.dosave', title: '保存' }]);
  expect(window.getButtonUrl!('a.ashx?ord=@[ord]&class=@[MaterialUseClassValues]')).toBe(
    'a.ashx?ord=12&class=a',
  );
  answers.TempSave = async () => Promise.reject('no');
  await page.clickSort(page.sortList[1]!);
  expect(actions()).toEqual(['TempSave a']);
  expect(page.sortObj).toMatchObject({ MaterialUseClassValues: 'a' });
  answers.TempSave = async () =>
    `<ajaxscript>var breakcallbacksign='s';window.confirm("继续吗？")</ajaxscript>`;
  await page.clickSort(page.sortList[1]!);
  expect(page.sortObj).toMatchObject({ MaterialUseClassValues: 'a' });
  page.cancelDelete();

  delete answers.TempSave;
  await page.clickSort(page.sortList[1]!);
  expect(actions().slice(2)).toEqual(['TempSave a', 'GetMaterialUseClassify', 'RefreshMaterialUseList b']);
});

test('an answer that names one group leaves the others', async () => {
  const page = await open();
  const [group] = loaded(1, 2);
  const layouts = [{ dbname: 'details', visible: true, fields: [] }];
  answers.RefreshMaterialUseList = async () => ({
    header: {},
    body: { callback: { layouts, newbill: { groups: [group] } } },
  });
  await window.callActionHandleField!('RefreshMaterialUseList');
  expect([page.heading, page.detailList.length, page.bill.groups!.length]).toEqual(['order', 2, 3]);
  await window.callActionHandleField!('TempSave');
  expect(actions()).toEqual(['RefreshMaterialUseList a', 'TempSave a']);
});

test.each([
  ['another class', 'b', true],
  ['the shown class alone', 'a', false],
])('a class without material is saved while there is some in %s', async (_where, loadedClass, isSaved) => {
  const page = await open();
  page.lines!.fields[0]!.notnull = true;
  page.lines!.fields[0]!.listview!.rows = [];
  for (const one of page.sortList) one.IsMaterialUse = Number(one.MaterialUseClassValues === loadedClass);
  expect(window.commitBillVeriffields()).toBe(isSaved);
});

test('lines that did not come leave the class before in its place', async () => {
  const page = await open();
  answers.RefreshMaterialUseList = () => Promise.reject(new AxiosError('lost'));
  await page.clickSort(page.sortList[1]!);
  await window.callActionHandleField!('TempSave');
  expect([page.sortObj.MaterialUseClassValues, actions().pop()]).toEqual(['a', 'TempSave a']);
});

const update = (row: number, value: unknown) =>
  `window.ListView.SVR_UpdateCellsValue("lines",[${row}],"UsedNum",${JSON.stringify(value)},true)`;

test.each([
  ['nothing', '', true, '1'],
  ['a notice', 'ui.toast("no")', false, '1'],
  ['a new quantity', `${update(2, '5')};ui.close()`, false, '5'],
  ['no quantity', update(2, { fieldvalue: '' }), false, ''],
])('a code that brings %s', async (_what, script, isRenewed, quantity) => {
  const page = await open();
  const close = vi.spyOn(ui, 'close');
  answers['sys.global.pagescanfcallback'] = async () => answer(script);
  window.getResult('code');
  await vi.waitFor(() => expect(actions()).toHaveLength(isRenewed ? 2 : 1));
  await vi.waitFor(() => expect(page.details.rows[2]![2]).toBe(quantity));
  expect(page.detailList[2]!.details[1]!.value).toBe(quantity);
  expect(close).not.toHaveBeenCalled();
});

const missed = () => document.querySelector('.missed-codes strong')?.textContent;

test('of a code whose answer is lost, the lines tell whether it counts', async () => {
  const page = await open();
  answers['sys.global.pagescanfcallback'] = () => Promise.reject(new Error('lost'));
  answers.RefreshMaterialUseList = async () => answer('', loaded(1, 2, 3, 4));
  window.getResult('taken');
  await vi.waitFor(() => expect(page.detailList).toHaveLength(4));
  window.getResult('not taken');
  await vi.waitFor(() => expect(missed()).toBe('not taken'));
  // It was taken after all: the server has it, and refuses it.
  answers['sys.global.pagescanfcallback'] = () => Promise.reject('loaded already');
  answers.RefreshMaterialUseList = async () => answer('', loaded(1, 2, 3, 4, 5));
  document.querySelector<HTMLElement>('.missed-again')!.click();
  await vi.waitFor(() => expect(page.detailList).toHaveLength(5));
  await vi.waitFor(() => expect(missed()).toBeUndefined());
});

test('a line leaves when the server has deleted it, and only that one', async () => {
  const page = await open();
  const ids = () => page.details.rows.map(([id]) => id);
  const remove = (position: number) => {
    page.deletePd(page.detailList[position]!, position);
    return page.sureDelete();
  };
  answers.MaterialDelete = async () => answer('ui.toast("registered")');
  await remove(0);
  expect(ids()).toEqual([1, 2, 3]);
  delete answers.MaterialDelete;
  await Promise.all([remove(0), remove(1)]);
  expect(allRequests().map(({ values }) => values.EditingDelCacheID)).toEqual(['1', '1', '2']);
  expect(ids()).toEqual([3]);
  expect(page.detailList).toHaveLength(1);

  answers.MaterialDelete = async () =>
    `<ajaxscript>var breakcallbacksign='s';var result=(window.confirm("?")?1:0)</ajaxscript>`;
  await remove(0);
  expect(ids()).toEqual([3]);
  delete answers.MaterialDelete;
  await page.sureDelete();
  expect(ids()).toEqual([]);
  expect(lastRequest().values).toMatchObject({ sysbreakscriptitem_s: '1', EditingDelCacheID: '3' });
});

test('what the user agrees to is the deletion that the server has asked about, and no later one', async () => {
  const page = await open();
  const dialog = new MessageDialog((event) => (event === 'sure' ? page.sureDelete() : page.cancelDelete()));
  page.$refs.dialog = dialog;
  answers.MaterialDelete = async () => {
    delete answers.MaterialDelete;
    return `<ajaxscript>var breakcallbacksign='s';var result=(window.confirm("?")?1:0)</ajaxscript>`;
  };
  for (const position of [0, 1]) {
    page.deletePd(page.detailList[position]!, position);
    dialog.goonEvent();
  }
  await vi.waitFor(() => expect(dialog.title).toBe('?'));
  dialog.goonEvent();
  await vi.waitFor(() => expect(page.details.rows.map(([id]) => id)).toEqual([3]));
  const sent = allRequests().map(({ values }) => [values.EditingDelCacheID, values.sysbreakscriptitem_s]);
  expect(sent).toEqual([
    ['1', undefined],
    ['1', '1'],
    ['2', undefined],
  ]);
});

/** Lines come anew, numbered by their places. */
const renumbered = (...batches: number[]) => [lines(...batches.map((id, at) => [at + 1, `batch${id}`, '1']))];

test.each<
  [what: string, change: (page: MaterialLoading) => unknown, next: object[], id: string, left: unknown[]]
>([
  [
    'another class',
    (page) => page.clickSort(page.sortList[1]!),
    renumbered(7, 8, 9),
    '2',
    ['batch7', 'batch8', 'batch9'],
  ],
  ['a scan', () => window.getResult('code'), renumbered(4, 1, 2, 3), '3', ['batch4', 'batch1', 'batch3']],
])(
  'a deletion that waits for %s goes out once, for the line that was meant',
  async (_what, change, next, id, left) => {
    const page = await open();
    answers.RefreshMaterialUseList = async () => answer('', next);
    void change(page);
    page.deletePd(page.detailList[1]!, 1);
    void page.sureDelete();
    await page.sureDelete();
    expect(allRequests().flatMap(({ values }) => values.EditingDelCacheID ?? [])).toEqual([id]);
    expect(page.details.rows.map(([, batch]) => batch)).toEqual(left);
  },
);

test('a choice that changes single cells leaves the cards of their rows; the others are posted as they stand', async () => {
  const page = await open();
  answers.RefreshMaterialUseList = async () => answer(update(1, '7'));
  await page.listCallback({ dbname: 'ord', callback: [{ procname: 'OnOrd' }] });
  expect(page.detailList.map(({ details }) => details[1]!.value)).toEqual(['7']);
  page.detailList[0]!.details[1]!.value = '8';
  Bill.NetVerGetBillCBParams();
  expect(page.details.rows.map((row) => row[2])).toEqual(['1', '8', '1']);
});

test('a quantity has its decimals before its field is drawn; a line that stands for several leads to them', async () => {
  const page = await open();
  const columns = {
    UsedNum: { display: 'editable', uitype: 'numberbox' },
    listIds: { display: 'readonly', mobileui: { linkurl: 'lines.ashx?ids={@listIds}&ord=@[ord]' } },
  };
  const rows = [
    [2, '8,9'],
    ['', ''],
  ];
  window.dealListview!(page, [detailGroup(columns, rows)]);
  expect(page.detailList.map(({ details }) => details[0]!.value)).toEqual(['2.00', '0.00']);
  expect(page.detailList.map((card) => card.showWatchDetailUrl)).toEqual([
    'lines.ashx?ids=8,9&ord=12',
    undefined,
  ]);
});
