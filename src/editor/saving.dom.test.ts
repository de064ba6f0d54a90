import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import type { BottomButton } from '@/frame/bottom-bar';
import { allRequests, lastRequest } from '@/shell/fake-post';
import type { BillLayer, DocumentBody, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { saveWithApprovers } from './approver-save';
import type { EditorPage } from './editor-page';
import { openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const save: BottomButton = { text: '去结算', type: 'confirm' };
const sent = vi.fn();
const routed = vi.fn();
const toast = vi.fn();
const creatDialog = vi.fn();

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
  for (const mock of [sent, routed, toast, creatDialog]) mock.mockReset();
});

function open(fields: Field[] = [], url?: string) {
  const page = openEditor({ caption: '采购添加', groups: [{ dbname: 'base', fields }] }, { url });
  page.$refs.dialog = { creatDialog };
  Object.assign(app, { sendMessage: sent });
  Object.assign(ui, { CQVMLPageHandle: routed, toast });
  return page;
}

const answer = (body: DocumentBody): PageDocument => ({ header: {}, body });
const question = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';var result=(window.confirm("超预算;继续?")?1:0);</ajaxscript>`;

const settled = () => new Promise((resolve) => setTimeout(resolve));
const tap = (button = save) => {
  window.btmToolsBtnEvent(button);
  return settled();
};
const agree = (page: EditorPage) => {
  void page.sureDelete();
  return settled();
};

test.each<[BottomButton, cmdkey: string | undefined]>([
  [{ cmdkey: 'bill.dodelete' }, 'SysBillSave'],
  [{ dbname: 'a', cmdkey: 'bill.callback' }, 'SysBillCallBack'],
  [{ dbname: 'a', cmdkey: 'other' }, undefined],
])('the button %o posts the form with %s', async (button, cmdkey) => {
  const page = open([{ dbname: 'title', value: '茶' }]);
  page.bottomTools.preferentialInfo = [{ children: [{ dbname: 'c_zk', value: 0 }] }];
  await tap(button);
  expect(allRequests()).toMatchObject([{ url: 'http://erp/page.ashx', values: { title: '茶', c_zk: '0' } }]);
  expect(lastRequest().cmdkey).toBe(cmdkey);
  expect(sent).toHaveBeenCalledWith('onRefreshMessageFromBill');
});

test('nothing is posted that the page refuses, nor anything twice', async () => {
  const page = open();
  page.isEditModel = true;
  await tap();
  expect(toast).toHaveBeenCalledWith('请选择入库明细');
  page.isEditModel = false;
  const check = vi.spyOn(window, 'commitBillVeriffields').mockReturnValueOnce(false);
  await tap();
  expect([vi.mocked(post).mock.calls, sent.mock.calls]).toEqual([[], []]);

  let reply!: (given: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((resolve) => void (reply = resolve)));
  await tap();
  await tap();
  reply(answer({}));
  await settled();
  expect(post).toHaveBeenCalledOnce();
  check.mockRestore();
});

test('a save waits for what a change brings, and asks again for what was lost on the way', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const page = open([
    { dbname: 'bz', value: 2 },
    { dbname: 'hl', value: 1, text: 1 },
  ]);
  const rate = { dbname: 'base', fields: [{ dbname: 'hl', value: 7, text: 7 }] };
  let refuse!: (notice: string) => void;
  const slow = new Promise((_resolve, reject) => void (refuse = reject));
  vi.mocked(post)
    .mockReturnValueOnce(slow)
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockResolvedValueOnce(answer({ callback: { newbill: { groups: [rate] } } }))
    .mockResolvedValueOnce(answer({}));
  void page.listCallback({ src: { dbname: 'bz', callback: [{ procname: 'BzChange' }] } });
  await tap();
  expect(post).toHaveBeenCalledOnce();
  refuse('请重新登录');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2));
  await settled();
  await tap();
  expect(allRequests().map(({ cmdkey, values }) => [cmdkey, values.hl])).toEqual([
    ...Array.from({ length: 3 }, () => ['SYSBillFieldCallBack', '1']),
    ['SysBillSave', '7'],
  ]);
});

const layer = (title: string): BillLayer => ({
  title,
  groups: [{ fields: [{ dbname: 'man', uitype: 'selectbox' }] }],
});

test('the answer leads to a sheet, to the approvers, to a script or to a page', async () => {
  const page = open();
  const reply = async (body: DocumentBody) => {
    vi.mocked(post).mockResolvedValueOnce(answer(body));
    await tap();
  };
  await reply({ callback: { newbill: { layers: [layer('采购结算')] }, scripttext: 'ui.toast("no")' } });
  expect(page.commitLayerData).toMatchObject({ show: true, headers: { title: '采购结算' } });

  await reply({ callback: { newbill: { layers: [layer('a'), layer('选择审批人')] } } });
  expect([page.showSpLayer, page.layerData]).toMatchObject([
    true,
    { dbname: 'man', isRadio: true, url: 'http://erp/page.ashx' },
  ]);
  // With a script that posts the choice, the layer only hands it over.
  vi.stubGlobal('confirmSp', vi.fn());
  await reply({ callback: { newbill: { layers: [layer('选择审批人')] } } });
  expect(page.layerData.params).toBeUndefined();

  const refreshing = { callback: { scripttext: `ui.toast("yes");app.RefreshPage('detailList');` } };
  await reply(refreshing);
  expect(toast.mock.calls).toEqual([['yes']]);
  expect(sent).toHaveBeenCalledWith('bingfa_refres_detailList', answer(refreshing));
  expect(routed).not.toHaveBeenCalled();

  await reply({ model: 'bill' });
  expect(routed).toHaveBeenCalledWith(answer({ model: 'bill' }), 'http://erp/page.ashx');
});

test('a question after the approvers were posted is asked', async () => {
  open();
  vi.stubGlobal('ui', { ...ui, confirm: vi.fn().mockResolvedValue('confirm') });
  vi.mocked(post).mockResolvedValueOnce(question('s')).mockResolvedValue(answer({}));
  await saveWithApprovers({ selectData: [], selectId: [5], selectName: [], datas: {} });
  expect(signs()).toEqual([undefined, '1']);
});

const signs = () => allRequests().map(({ values }) => values.sysbreakscriptitem_s);

test.each<[end: string, next: () => Promise<PageDocument>]>([
  ['its answer', async () => answer({})],
  ['its failure', () => Promise.reject(new Error())],
])('consent goes with the command that asked for it, and ends with %s', async (_end, next) => {
  const page = open();
  vi.mocked(post)
    .mockResolvedValueOnce(question('s'))
    .mockImplementationOnce(next as typeof post)
    .mockResolvedValueOnce(answer({}));
  await tap();
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '超预算;继续?' }));
  await agree(page);
  await tap();
  expect(signs()).toEqual([undefined, '1', undefined]);
});

test('consent ends when the user cancels, and when the form is refused meanwhile', async () => {
  const page = open();
  vi.mocked(post).mockResolvedValue(question('s'));
  await tap();
  page.cancelDelete();
  await tap();
  vi.spyOn(window, 'commitBillVeriffields').mockReturnValueOnce(false);
  await agree(page);
  await tap();
  expect(signs()).toEqual([undefined, undefined, undefined]);
});

test('what a script has had the user choose goes with every save, and the consent with it', async () => {
  const page = open();
  vi.stubGlobal('ApproveData', { man: 5 });
  vi.mocked(post).mockResolvedValueOnce(question('s')).mockResolvedValue(answer({}));
  await tap();
  await agree(page);
  await tap();
  expect(signs()).toEqual([undefined, '1', '1']);
  expect(allRequests()[2]!.values.man).toBe(5);
  window.sysbreakscriptitem_ = '';
});

const details = { type: 'mingxi', cmdkey: 'key', url: 'd.ashx?id=@num&n=@number&x=@x&c=@code', obj: ['num', 'x', 'code'] }; // prettier-ignore

test.each([
  [details, 'http://erp/d.ashx?id=7&n=@number&x=0&c=A1'],
  [{ ...details, replaceitem: 'page.ashx' }, 'http://erp/d.ashx?id=7&n=@number&x=0&c=A1'],
])('a page of details opens with the values of the form', async (button, url) => {
  const fields = [{ dbname: 'num', value: '', defvalue: '7.00' }, { dbname: 'number', text: 'a' }, { dbname: 'x' }, { dbname: 'code', value: 'A1' }]; // prettier-ignore
  open(fields, 'http://erp/page.ashx?ord=1');
  vi.mocked(post).mockResolvedValue(answer({ model: 'bill' }));
  await tap(button);
  expect(allRequests()).toMatchObject([{ url, cmdkey: 'key', values: { num: '7.00', number: 'a', x: '' } }]);
  expect(routed).toHaveBeenCalledOnce();
});
