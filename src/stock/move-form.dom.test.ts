import { flushPromises } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { allRequests, lastRequest, valueOf } from '@/shell/fake-post';
import type { CallbackRecord, Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { layOver } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { accurateMove, moveApplication, moveForm, type MoveForm, summaryMove } from './move-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/stock/Pages/KuMoveManage/';
const save = { cansave: 1 } as const;
const locations = [{ n: 'A1', v: 1 }, { n: 'A2', v: 2 }]; // prettier-ignore
const columns: Record<string, ColumnHeader> = {
  '-id': save,
  title: {},
  num1: { ...save, display: 'editable' },
  remark: { ...save, display: 'readonly' },
  place: { ...save, display: 'readonly', uitype: 'selectbox', source: { options: locations } },
  Ck2: { ...save, display: 'editable', uitype: 'linkbox' },
};
const lines = (...rows: Cell[][]) => detailGroup(columns, rows, { dbname: 'movelist' });
const row = (id: number): Cell[] => [id, `产品${id}`, 2, '急', 1, ''];

let page: EditorPage;

function open(kind: MoveForm, head: Field[] = [], more = {}): void {
  page = openEditor(
    { groups: [{ fields: head }, lines(row(1), row(2))] },
    {
      url: `${folder}${kind.scanPage.replace(/Scan.*/, '')}.ashx`,
      header: { virpath: '../../../../../', ...more },
      script: () => privateScript(moveForm(kind)),
    },
  );
}

const source = (value: string): Field[] => [
  { dbname: 'Ck1', value },
  { dbname: 'listData', value: '[{"Id":1}]' },
];
const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);
const told = () => document.querySelector('.toast-box')?.textContent;

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  document.body.innerHTML = '';
});

test('goods are those of a chosen warehouse; an application needs none', async () => {
  open(accurateMove, source(''));
  window.getResult('690');
  expect(told()).toBe('请选择调出仓库');
  await page.sdAdd({ url: '/x.ashx?Ck1=@[Ck1]' });
  expect(post).not.toHaveBeenCalled();

  open(moveApplication);
  answers({});
  window.getResult('690');
  await flushPromises();
  expect(lastRequest()).toMatchObject({
    url: `${folder}KuMoveApplyAdd.ashx`,
    values: { scanType: '0', listData: '[]' },
  });
  expect(lastRequest().values).not.toHaveProperty('Ck1');
});

test('a scanned line is added with the lines that are known, before the form is saved', async () => {
  open(accurateMove, source('3'));
  const list = '[{"Id":1},{"Id":3}]';
  answers({ scripttext: `window.UpdateScanListData('${list}');window.UpdateScanAddData('[{"Id":3}]')` });
  answers({ newbill: { groups: [lines(row(1), row(2), row(3))] } });
  window.getResult('690');
  await flushPromises();
  const [scan, addition] = allRequests()
    .slice(-2)
    .map(({ values }) => values);
  expect(scan).toMatchObject({ Ck1: '3', listData: '[{"Id":1}]', __currcodetext: '690' });
  expect(scan).not.toHaveProperty('company');
  expect(addition).toMatchObject({ addData: '[{"Id":3}]', addType: '1', listData: list });
  expect(addition).not.toHaveProperty('__billbackevent');
  expect(page.detailList).toHaveLength(3);
});

/** Another page sends a message. */
function tell(name: string, data: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

test('what another form over this one has scanned and edited stays there', async () => {
  open(accurateMove, source('3'));
  layOver('another form');
  tell('kumove_asked', 'another form');
  tell('kumoveuummarybill', '[{"Id":3}]');
  tell('mxEditSaveTopRefreshBill', { rowIndex: 1, formView: 'another form', num1: '9' });
  await flushPromises();
  expect(post).not.toHaveBeenCalled();
  expect(page.lvwData.listview!.rows[1]![2]).toBe(2);
});

test('a scanned line that could not be added is in the list of the scan, and counts once', async () => {
  open(accurateMove, source('3'));
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('Network Error'));
  tell('kumoveuummarybill', '[{"Id":3,"Num1":1}]');
  await flushPromises();
  answers({ newbill: { groups: [lines(row(1), row(2), row(3))] } });
  tell('sacnSavekumovebill', '[{"Id":1},{"Id":2},{"Id":3}]');
  await flushPromises();
  document.querySelector<HTMLElement>('.msg-confirm-btn')!.click();
  await flushPromises();
  expect(post).toHaveBeenCalledTimes(2);
  expect(page.detailList).toHaveLength(3);
});

test.each([
  [accurateMove, 'Id'],
  [moveApplication, 'Row_Id'],
])('the list of lines goes out with what was typed and deleted on the form', async (kind, key) => {
  open(kind, source('3'));
  const list = [1, 2, 3].map((id) => ({ [key]: id, Num1: 2, batch: `P${id}` }));
  tell('window.UpdateScanListData', JSON.stringify(list));
  const [first, second] = page.detailList;
  first!.infos.pNum.value = '7';
  page.sumvUpdate(first!.infos.pNum, 0);
  page.details.remove([second!]);
  answers({});
  window.getResult('690');
  await flushPromises();
  // The third line is still on its way to the form.
  const [, , third] = list;
  expect(JSON.parse(valueOf('listData') as string)).toEqual([{ ...list[0], Num1: '7' }, third]);
  // What the server has counted since stands until the user types again.
  tell('window.UpdateScanListData', JSON.stringify([{ ...list[0], Num1: 8 }]));
  expect(Bill.NetVerGetBillCBParams().get('listData')).toBe(JSON.stringify([{ ...list[0], Num1: 8 }]));
});

test('the camera starts with the lines that the server has answered', async () => {
  open(summaryMove, source('a&b'));
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  answers({ scripttext: `window.UpdateListData('[{"Id":2}]')` });
  answers({});
  page.scanAdd();
  await flushPromises();
  const url = `${folder}KuMoveSummaryAddScan.ashx?Ck1=a%26b&fromtype=kumoveuummarybill`;
  const __billbackevent = 'OnScanfChildrenRefresh';
  expect(allRequests().slice(-2)).toMatchObject([
    { values: { __billbackevent, __billid: '' } },
    { url, values: { __billbackevent, listData: '[{"Id":2}]' } },
  ]);
  expect(LoadBillScanfBox.mock.lastCall![0]).toMatchObject({ url, cbName: 'kumoveuummarybill' });
});

test.each([
  [accurateMove, '{"text":"二号仓","value":"2"}'],
  [moveApplication, '2'],
])('a line that was edited on its own page comes back, with what was cleared there', (kind, sent) => {
  const edited: Field[] = [
    { dbname: 'num1', value: '0' },
    { dbname: 'remark', value: '急' },
    { dbname: 'place', value: '1' },
    { dbname: 'Ck2', uitype: 'linkbox', text: '', value: '' },
    { dbname: 'title', value: '' },
  ];
  const sendMessage = vi.fn();
  page = openEditor(
    { groups: [{ fields: edited }] },
    {
      script() {
        Object.assign(windowDocument()!, { rowIndex: 1 });
        privateScript(moveForm(kind));
      },
    },
  );
  const [, remark, place, link] = page.bill.groups![0]!.fields;
  remark!.value = remark!.text = '';
  place!.value = '2';
  Object.assign(link!, { text: '二号仓', value: '2' });
  vi.spyOn(app, 'sendMessage').mockImplementation(sendMessage);
  vi.spyOn(ui, 'close').mockReturnValue(undefined);
  (window.productfinish as () => void)();
  const [name, line] = sendMessage.mock.lastCall! as [string, Record<string, unknown>];
  expect([name, line]).toEqual([
    'mxEditSaveTopRefreshBill',
    { rowIndex: 1, texts: { Ck2: '二号仓' }, num1: '0', remark: '', place: '2', Ck2: sent },
  ]);

  vi.restoreAllMocks();
  open(kind);
  // A link that is told as JSON has its name there, too.
  app.sendMessage(name, kind.hasSource ? { ...line, texts: undefined } : line);
  app.MessagePoll.TryRecSystemMessage();
  expect(page.lvwData.listview!.rows.map((cells) => [...cells])).toEqual([
    row(1),
    [2, '产品2', '0', '', '2', sent],
  ]);
  const { infos, details } = page.detailList[1]!;
  expect([infos.pNum.value, ...infos.pInfos.map(({ value }) => value)]).toEqual(['0', '', 'A2']);
  expect(details[0]).toMatchObject({ text: '二号仓', value: '2' });
});
