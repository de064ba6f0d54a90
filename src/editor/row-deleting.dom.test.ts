import { beforeEach, expect, test, vi } from 'vitest';
import { question } from '@/frame/fake-bill';
import { lastRequest } from '@/shell/fake-post';
import type { CallbackRecord, Cell, DocumentBody, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { EditorPage } from './editor-page';
import { detailGroup, openEditor } from './fake-editor';
import { LinesBefore } from './lines-before';
import { runBottomButton } from './saving';
import { noteSent } from './server-lines';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const creatDialog = vi.fn();

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  creatDialog.mockReset();
});

function open(rows: Cell[][], columns: Parameters<typeof detailGroup>[0]) {
  const page = openEditor({ groups: [detailGroup(columns, rows)] });
  page.$refs.dialog = { creatDialog };
  return page;
}

/** The rows that are left, those of the cards beside those of the list. */
const left = (page: EditorPage) => [
  page.detailList.map(({ timeStamp }) => timeStamp).join(''),
  page.lvwData.listview!.rows.map(([id]) => id).join(''),
];
const answer = (body: DocumentBody): PageDocument => ({ header: {}, body });
const done = answer({ callback: { scripttext: '' } });

const simple = { id: {} };
const letters = (text: string) => [...text].map((id) => [id]);

test('one row: the server is told of it, may ask, and row and card leave when it has agreed', async () => {
  const page = open([['a', 'x'], ['b', 'y']], { id: {}, title: {} }); // prettier-ignore
  vi.mocked(post).mockResolvedValue(done).mockResolvedValueOnce(question('?', 's'));
  vi.stubGlobal('ui', { ...ui, confirm: vi.fn().mockResolvedValue('confirm') });
  page.deletePd(page.detailList[1]!, 1);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '您确定要删除此行数据吗？' }));
  const deletion = page.sureDelete();
  expect(left(page)).toEqual(['ab', 'ab']);
  await deletion;
  expect(left(page)).toEqual(['a', 'a']);

  const { pairs, values: _, ...request } = lastRequest();
  expect(request).toEqual({ url: 'http://erp/page.ashx', model: 'bill', action: 'init', session: null });
  expect(pairs.slice(1)).toEqual([
    ['listviewid', 'lines'],
    ['keyfieldvalue', 'b'],
    ['currrowdata', '{"id":"b","title":"y"}'],
    ['buttontext', '删除'],
    ['__msgId', 'sys.listview.handlebtnclick'],
    ['sysbreakscriptitem_s', '1'],
  ]);
});

test.each<[string, () => Promise<unknown>]>([
  ['refuses or fails', () => Promise.reject(new Error())],
  ['says nothing of a deletion', async () => answer({})],
  ['says that the bill was changed', async () => answer({ callback: { scripttext: 'app.uiConfirm("x")' } })],
])('a row stays when the server %s', async (_case, reply) => {
  const page = open(letters('ab'), simple);
  vi.stubGlobal('app', { ...app, uiConfirm: vi.fn() });
  vi.mocked(post).mockImplementation(reply as typeof post);
  page.deletePd(page.detailList[0]!, 0);
  await page.sureDelete();
  expect(left(page)).toEqual(['ab', 'ab']);
});

test('the row that was meant leaves, whatever has happened to the list since', async () => {
  const page = open(letters('abcd'), simple);
  const answers: (() => void)[] = [];
  const wait = () => new Promise<PageDocument>((resolve) => answers.push(() => resolve(done)));
  vi.mocked(post).mockImplementation(wait as typeof post);
  page.deletePd(page.detailList[1]!, 1);
  window.dealListview!(page, [detailGroup(simple, letters('xabcd'))]);
  const first = page.sureDelete();
  page.deletePd(page.detailList[3]!, 3);
  const second = page.sureDelete();
  // The same row again: it is gone by then.
  const third = page.sureDelete();
  await vi.waitFor(() => answers[0]!());
  window.dealListview!(page, [detailGroup(simple, letters('dcba'))]);
  await first;
  await vi.waitFor(() => answers[1]!());
  await Promise.all([second, third]);
  expect(left(page)).toEqual(['da', 'da']);
  expect(post).toHaveBeenCalledTimes(2);
});

function ticked(text: string) {
  const group = detailGroup(simple, letters(text));
  group.fields[0]!.listview!.ui = { mobileonlysavechecked: 1 };
  return [group];
}

test('a row that the server has deleted is shown when it comes again, also where ticked rows alone are posted', async () => {
  const page = openEditor({ groups: ticked('ab') });
  noteSent(page);
  vi.mocked(post).mockResolvedValue(done);
  page.deletePd(page.detailList[1]!, 1);
  await page.sureDelete();
  new LinesBefore().update(ticked('abc'));
  expect(left(page)[1]).toBe('abc');
});

test('a save that is tapped during a deletion goes out once, without the row', async () => {
  const page = open(letters('ab'), { id: { cansave: 1 } });
  let reply!: (document: PageDocument) => void;
  vi.mocked(post).mockResolvedValue(done);
  vi.mocked(post).mockImplementationOnce(() => new Promise((resolve) => (reply = resolve as never)));
  page.deletePd(page.detailList[0]!, 0);
  const deletion = page.sureDelete();
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  const saves = [1, 2].map(() => runBottomButton(page, { text: '保存' }));
  expect(post).toHaveBeenCalledOnce();
  reply(done);
  await Promise.all([deletion, ...saves]);
  expect(post).toHaveBeenCalledTimes(2);
  expect(lastRequest()).toMatchObject({ cmdkey: 'SysBillSave', values: { lines: 'id\u0002\u0004b' } });
});

test('a parent row takes its parts with it', () => {
  const rows = [['p', 1], ['a', 0], ['q', 1], ['b', 0], ['c', 0], ['r', 1]]; // prettier-ignore
  const page = open(rows, { id: {}, '-isParentNode': {} });
  page.deletePd(page.detailList[2]!, 2);
  void page.sureDelete();
  expect(left(page)).toEqual(['par', 'par']);
});

const label = (number: number) => `<span>明细${number}</span>`;

test('numbered blocks count on after one has left, and the last one stays', () => {
  const rows = [1, 2, 3].map((number) => [`${number}`, label(number)]);
  const page = open(rows, { id: {}, LineTag: {} });
  const labels = () => page.detailList.map(({ details }) => details.pop()!.value);
  page.deleteitem({ dbname: 'LineTag', deleteindex: 1 } as never);
  void page.sureDelete();
  expect(left(page)).toEqual(['13', '13']);
  expect(page.lvwData.listview!.rows.map((row) => row[1])).toEqual([label(1), label(2)]);
  expect(labels()).toEqual(['明细1', '明细2']);

  vi.stubGlobal('ui', { ...ui, confirm: vi.fn() });
  creatDialog.mockReset();
  page.detailList.pop();
  page.deleteitem({ dbname: 'LineTag', deleteindex: 0 } as never);
  expect(ui.confirm).toHaveBeenCalledWith('就剩一条数据，不能删除');
  expect(creatDialog).not.toHaveBeenCalled();
});

test('all rows leave when the server says so', async () => {
  const page = open(letters('ab'), simple);
  const button = { dbname: 'clearall', title: '清空', remark: '确定清空?' };
  const reply = async (callback: CallbackRecord) => {
    page.billGbtnClick(button);
    expect(creatDialog).toHaveBeenLastCalledWith(expect.objectContaining({ title: '确定清空?' }));
    vi.mocked(post).mockResolvedValue(answer({ callback }));
    await page.sureDelete();
  };
  await reply({});
  expect(left(page)).toEqual(['ab', 'ab']);
  await reply({ scripttext: 'ui.toast("x")' });
  expect(left(page)).toEqual(['', '']);
  expect(lastRequest()).toMatchObject({ cmdkey: 'SysBillCallBack', cmdtxt: 'clearall' });
});

function listGroup(title: string, dbname: string) {
  const made = detailGroup(simple, letters('ab'), { dbname });
  made.fields[0]!.listview!.id = dbname;
  return { ...made, title, dbname };
}

test('clearing empties all detail lists, and no others', async () => {
  const groups = [
    listGroup('地址', 'addresses'),
    listGroup('产品明细', 'products'),
    listGroup('费用明细', 'costs'),
  ];
  const page = openEditor({ groups });
  page.delateDetailsItem = { item: {}, index: 0, type: 1 };
  vi.mocked(post).mockResolvedValue(answer({ callback: { scripttext: 'ui.toast("x")' } }));
  await page.sureDelete();
  expect(page.detailList).toEqual([]);
  expect(page.bill.groups!.map(({ fields }) => fields[0]!.listview!.rows.length)).toEqual([2, 0, 0]);
});

test('ticked rows leave at once, unless a script deletes them on the server', () => {
  const page = open(letters('abcd'), simple);
  page.isEditModel = true;
  page.changeSelDi(2);
  page.changeSelDi(0);
  expect(page.getDeleteParamsSelect()).toMatchObject({
    keyfieldvalue: 'c',
    currrowdata: '[{"id":"a"},{"id":"c"}]',
    __msgId: 'MobileBatchDelete',
  });
  page.deleteDetail();
  expect(left(page)).toEqual(['bd', 'bd']);
  expect(page.selectDi).toEqual([]);

  const script = { editDeleteSelectData: vi.fn(), sureDeletSelect: vi.fn() };
  for (const [name, hook] of Object.entries(script)) vi.stubGlobal(name, hook);
  page.deleteDetail();
  window.isEditDeleteDetail = true;
  void page.sureDelete();
  expect(script.sureDeletSelect).toHaveBeenCalledOnce();
  expect(left(page)).toEqual(['bd', 'bd']);
});

test("the page's dialog also answers for a save and for a choice in a field", () => {
  const page = open(letters('ab'), simple);
  const button = { text: '去结算' };
  const [save, choose, cancel] = [vi.fn(), vi.fn(), vi.fn()];
  vi.stubGlobal('btmToolsBtnEvent', save);
  vi.stubGlobal('listCallbackConfirm', vi.fn());
  vi.stubGlobal('listCallbackConfirmCancel', cancel);
  page.listCallback = choose;
  const ask = (isSave: boolean) => {
    window.sysbreakscriptitem_ = 'sign';
    window.listCallbackConfirmData = null;
    window.originData = button;
    window.bottomToolsConfirm = isSave ? 'commit' : '';
  };
  ask(true);
  void page.sureDelete();
  expect([save.mock.lastCall, window.btmToolsBtnEventConfirmData]).toEqual([
    [button],
    { id: 'sign', value: '1' },
  ]);
  ask(false);
  void page.sureDelete();
  expect([choose.mock.lastCall, window.listCallbackConfirmData]).toEqual([
    [button],
    { id: 'sign', value: '1' },
  ]);
  ask(false);
  page.cancelDelete();
  expect([cancel.mock.lastCall, window.listCallbackConfirmData]).toEqual([
    [button],
    { id: 'sign', value: '0' },
  ]);

  // What was cancelled isn't agreed to with the next question.
  ask(true);
  page.cancelDelete();
  vi.stubGlobal('mxdelete', undefined);
  vi.mocked(post).mockResolvedValue(done);
  page.deletePd(page.detailList[0]!, 0);
  void page.sureDelete();
  expect(save).toHaveBeenCalledOnce();
});
