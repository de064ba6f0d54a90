import { flushPromises } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { noteEntered } from '@/document/entries';
import { completeForm } from '@/document/form-changes';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { QuantityControl } from '@/fields/quantity-control';
import { openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { application, direct, type StockInForm, stockInForm } from './stock-in-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const folder = 'http://erp/sysn/view/store/kuin/';
const save = { cansave: 1 } as const;
const unitRule = "code:(@AssistUnit_HasOtherUnit==0||@AssistUnit_UnitIsNull==1)?'disedit':'editable'";
const columns: Record<string, ColumnHeader> = {
  '-id': save,
  title: {},
  num1: { ...save, display: 'editable' },
  '-ph': { ...save, title: '批号', display: 'hidden' },
  '-xlh': { ...save, title: '序列号', display: 'hidden' },
  '-AssistUnit_HasOtherUnit': {},
  '-AssistUnit_UnitIsNull': {},
  AssistUnit: {
    ...save,
    display: 'editable',
    uitype: 'selectbox',
    callback: [{ procname: 'ChangeAssistUnit' }],
  },
  AssistNum: { ...save, display: 'editable', dynattributes: [{ n: 'display', v: unitRule }] },
};
const row = (id: number, unitIsNull = 0): Cell[] => [id, `产品${id}`, 2, '', '', 1, unitIsNull, '0', 5];
const lines = (...rows: Cell[][]) => detailGroup(columns, rows, { dbname: 'kuinlist' });

let page: EditorPage;

function open(kind: StockInForm, header = {}, rows = [row(1), row(2, 1)]): void {
  const base = { title: '基本信息', fields: [{ dbname: 'ck', title: '入库仓库', value: '' }] };
  page = openEditor(
    { caption: '入库', groups: [base, lines(...rows)] },
    {
      url: `${folder}Kuin.ashx`,
      header: { virpath: '../../../../', ...header },
      script: () => privateScript(stockInForm(kind)),
    },
  );
}

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const answer = (callback: PageDocument['body']['callback']): PageDocument => ({
  header: {},
  body: { callback },
});
const says = (scripttext: string) => vi.mocked(post).mockResolvedValueOnce(answer({ scripttext }));

test('the second code of a device goes with what the first one has told, also when both are scanned at once', async () => {
  open(application);
  const context = { CurrentProductId: 7, scanCodeType: 1, DiText: 'DI', CurrentUnitId: 3 };
  says(`window.AddScanfItem(${JSON.stringify({ msg: '请扫描第二个条码', ...context })},{})`);
  says('window.AddScanfItem({"clean":"1"},{})');
  vi.mocked(post).mockResolvedValueOnce(answer({ newbill: { groups: [lines(row(1), row(2), row(3))] } }));
  says('');
  for (const code of ['a', 'b', 'c']) window.getResult(code);
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(4));
  const [first, second, addition, third] = allRequests();
  expect(first!.values).not.toHaveProperty('CurrentProductId');
  expect(second).toMatchObject({
    url: `${folder}MobileKuinApplyScan.ashx`,
    values: {
      __currcodetext: 'b',
      company: '0',
      ...Object.fromEntries(Object.entries(context).map(([name, value]) => [name, String(value)])),
    },
  });
  expect(addition!.values).not.toHaveProperty('__billbackevent');
  expect(third!.values).not.toHaveProperty('CurrentProductId');
  expect(page.detailList).toHaveLength(3);
  expect(document.querySelector('.toast-box')?.textContent).toContain('请扫描第二个条码');
});

test('the page over the camera learns the lines with the request for it', async () => {
  open(direct);
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  says('');
  page.topBarClick();
  await vi.waitFor(() => expect(LoadBillScanfBox).toHaveBeenCalledOnce());
  expect(post).toHaveBeenCalledOnce();
  const url = `${folder}DirectKuinScan.ashx?fromtype=kuinbill`;
  expect(lastRequest()).toMatchObject({
    url,
    values: { __billbackevent: 'OnScanfChildrenRefresh', __billid: '' },
  });
  expect(LoadBillScanfBox.mock.lastCall![0]).toMatchObject({ url, cbName: 'kuinbill' });
});

test('batch and serial number are entered on each card, once, and each row says what it lets be edited', () => {
  open(application);
  const fields = () =>
    page.detailList.map(({ details }) => details.map(({ dbname, display }) => `${dbname} ${display}`));
  const shown = ['AssistUnit editable', 'AssistNum editable', 'ph editable', 'xlh editable'];
  expect(fields()[0]).toEqual(shown);
  window.dealListview!(page, page.bill.groups!);
  expect(fields()[0]).toEqual(shown);
  for (const captions of [null as never, [{ text: '批号', colindex: 3 }]]) {
    const captioned = lines(row(1), row(2, 1));
    captioned.fields[0]!.listview!.vheaders = [captions];
    window.dealListview!(page, [page.bill.groups![0]!, captioned]);
    expect(fields()[0]).toEqual(shown);
  }
  // The page of a line learns it from the columns, for which the last row counts.
  const { headers } = page.lvwData.listview!;
  expect(headers.map(({ display }) => display).pop()).toBe('disedit');
  expect([page.bottomTools.info.nums, page.bottomTools.info.price]).toEqual(['4.00', 0]);
});

test('a condition may name its columns in quotes; what they hold is a text, whatever it reads like', () => {
  const v = "'@AssistUnit_HasOtherUnit'=='0'||'@AssistUnit_UnitIsNull'=='1'?'disedit':'editable'";
  const quantity = columns.AssistNum!;
  columns.AssistNum = { ...quantity, dynattributes: [{ n: 'display', v }] };
  const rows = [row(1), row(2, 1), row(3)];
  rows[2]![5] = "0'=='0'||'";
  open(application, {}, rows);
  columns.AssistNum = quantity;
  const canEdit = page.detailList.map(({ details }) => details.some(({ dbname }) => dbname === 'AssistNum'));
  expect(canEdit).toEqual([true, false, true]);
  expect(page.lvwData.listview!.headers.pop()!.display).toBe('editable');
});

test('another assist unit changes the row that it was chosen in, whatever is edited meanwhile', async () => {
  open(application);
  let reply!: (document: PageDocument) => void;
  vi.mocked(post).mockImplementationOnce(() => new Promise((resolve) => (reply = resolve as never)));
  const unit = page.detailList[0]!.details[0]!;
  unit.value = '1';
  page.changeFeildCallback(unit, 0);
  page.changeFeildCallback({ dbname: 'ph', callback: [{ procname: 'Other' }] }, 1);
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
  expect(lastRequest().values).toMatchObject({
    __callname: 'ChangeAssistUnit',
    __rowindex: '0',
    __coldbname: 'AssistUnit',
    __currrowdata: JSON.stringify([1, '产品1', 2, '', '', 1, 0, '1', 5]),
  });
  expect(JSON.parse(String(valueOf('__lvwheaders')))[7]).toMatchObject({ dbname: 'AssistUnit' });
  const [, other] = page.detailList;
  other!.infos.pNum.value = '9';
  page.sumvUpdate(other!.infos.pNum, 1);
  const newdatas = [
    { rowindex: 0, celldbname: 'assistnum', newvalue: '0.1' },
    { rowindex: 0, celldbname: 'AssistUnitName', newvalue: '托' },
  ];
  reply({ ...answer({ newdatas }), scripttext: "$('#AssistNum_0').removeAttr('readonly')" });
  await flushPromises();
  expect(page.detailList.map(({ details }) => details[1]?.value)).toEqual(['0.1', '']);
  expect(page.detailList[0]!.details[1]).toMatchObject({ display: 'editable', unit: '托' });
  expect(page.lvwData.listview!.rows.map((cells) => [cells[2], cells[8]])).toEqual([[2, '0.1'], ['9', 5]]); // prettier-ignore
});

test('the quantity in the other unit is asked for once, when the first has been left with another number', async () => {
  open(application);
  const { details, infos } = page.detailList[0]!;
  const [unit, boxes] = details as [Field, Field];
  unit.value = '1';
  boxes.uitype = 'numberbox';
  const control = new QuantityControl(infos.pNum, { index: 0 }, () => page.sumvUpdate(infos.pNum, 0));
  /** How often the server has been asked when each key has been hit, and the input was left. */
  async function type(...keys: string[]): Promise<number> {
    control.focus();
    for (const typed of keys) control.typed = typed;
    control.format();
    await flushPromises();
    return vi.mocked(post).mock.calls.length;
  }
  const scripttext = "$('#AssistNum_0').removeAttr('readonly')";
  const says = (newvalue: string) => ({
    ...answer({ newdatas: [{ celldbname: 'AssistNum', newvalue }] }),
    scripttext,
  });
  vi.mocked(post).mockResolvedValue(says('0.5'));
  expect([await type('1', '12'), await type(), await type('1', '12'), boxes.value]).toEqual([
    1,
    1,
    1,
    '0.50',
  ]);

  // What is typed there while the question is open stands, also when it has got lost.
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('lost')).mockResolvedValue(says('0.6'));
  expect(await type('15')).toBe(2);
  boxes.value = '3';
  noteEntered(boxes, 0);
  page.sumvUpdate(boxes, 0);
  expect([await completeForm(), lastRequest().values.__callname]).toEqual([true, 'ChangeAssistUnit']);
  expect([boxes.value, boxes.display]).toEqual(['3.00', 'editable']);
  await type('16');
  expect(boxes.value).toBe('0.60');
});

test.each([
  [application, `http://erp/SYSN/view/store/CkScan.ashx?Billtype=kuin&complete=1`, 'field7'],
  // Without a field, it is the warehouse of the form.
  [direct, `${folder}Check.ashx?a=1&complete=1`, 'scanBillMessage'],
])('a scanned warehouse goes to the field that has asked for it', async (kind, check, scanEvent) => {
  open(kind, { scripttext: 'function f(){var el=$ID("x");el.setAttribute("url", "Check.ashx?a=1");}' });
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  const sent: unknown[][] = [];
  says('');
  const field = scanEvent === 'field7' ? { datas: {}, scanEvent } : undefined;
  window.getIntoCkScanfPage!(field as never, '1');
  await vi.waitFor(() => expect(LoadBillScanfBox).toHaveBeenCalledOnce());
  const { url, values } = lastRequest();
  expect(url).toBe('http://erp/SYSN/view/store/CkScan.ashx?Billtype=kuin&complete=1');
  expect(values).toEqual({ ClientHostUrl: 'http://erp/sysa', __RealDomJSON: '' });
  app.addMessageEvent(scanEvent, (found) => sent.push([found]));
  says('app.sendMessage("returnCkData",{"id":3,"ckName":"三号仓"})');
  LoadBillScanfBox.mock.lastCall![1]('CK3');
  await flushPromises();
  expect(lastRequest()).toMatchObject({ url: check, values: { __currcodetext: 'CK3' } });
  expect(lastRequest().values).not.toHaveProperty('kuinlist');
  expect(sent).toEqual([[{ id: 3, ckName: '三号仓', name: '三号仓' }]]);
});

test('on the page for serial numbers, the server looks at each one that is scanned', async () => {
  open(direct);
  const serialData = { value: '', num: 3 };
  const xlhUrl = 'http://erp/Serials.ashx';
  const qvml = { header: {}, body: { bill: { serialData } } } as PageDocument;
  openFakePage({ qvml, xlhUrl } as object, { hosturl: 'http://erp/sysa' });
  const addSerial = vi.fn();
  window.newApp = { pageModel: 'add', addSerial };
  window.getResult('S'.repeat(51));
  says('window.CAddXlhItem("S1")');
  window.getResult('S1');
  await flushPromises();
  expect(post).toHaveBeenCalledOnce();
  expect(addSerial.mock.calls).toEqual([['S1']]);
  expect(lastRequest()).toMatchObject({ url: xlhUrl, values: { __currcodetext: 'S1' } });
});

test('what the server says of a line stands on its card; without lines it is told at once', () => {
  open(direct);
  const text = 'window.ListView.SVR_ShowCellsVerifyInfo("kuinlist","1","num1","数量过多|@@|价格过低")';
  runServerScript(text);
  expect(page.detailList[1]!.infos.pNum.hint).toBe('数量过多');
  runServerScript('window.ListView.SVR_ShowCellsVerifyInfo("kuinlist","1","num1",null)');
  expect(page.detailList[1]!.infos.pNum.hint).toBe('');
  open(direct, {}, []);
  runServerScript(text);
  expect(document.querySelector('.toast-box')?.textContent).toContain('数量过多');
});

test('locations are those of a warehouse', () => {
  open(application);
  window.getIntoKwScanfPage!({ datas: {}, scanEvent: 'field7' }, '1', 'kuin');
  expect(post).not.toHaveBeenCalled();
  expect(document.querySelector('.toast-box')?.textContent).toContain('请先选择仓库');
  // Of several fields, the last one counts, also for the page of a line.
  page.bill.groups!.push({ fields: [{ dbname: 'ck', value: 5 }] });
  expect(window.getCk1!()).toBe('5');
});
