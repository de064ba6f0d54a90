import { flushPromises } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, it, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { completeChange, completeChanges, completeForm } from '@/document/form-changes';
import { openFakePage } from '@/shell/fake-page';
import { readEnvelope } from '@/shell/fake-post';
import type { CallbackRecord, Cell, Field, Group, PageDocument } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { batchScan } from './batch-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const FORM = 'http://erp/sysn/view/store/caigouqc/caigouQCMobileBatchAdd.ashx';
const SCANS = 'http://erp/sysn/uview/buy/caigouQC/';

const update = vi.fn();
const sent = vi.fn();
const camera = vi.fn();

const source = (dbname: string, title: string, page: string): Field => ({
  dbname,
  title,
  uitype: 'linkbox',
  value: '',
  callback: [{ procname: `${dbname}Change` }],
  autocomplete: { barevent: { callback: `url:${page}` } },
});

let head: Field[];
const held = () => Object.fromEntries(head.map(({ dbname, text, value }) => [dbname, text ?? value]));

/** The lines that the server has, by their products. */
function lines(...products: number[]): CallbackRecord {
  const headers = [{ dbname: 'ID' }, { dbname: 'ProductID' }];
  const rows: Cell[][] = products.map((product, place) => [place, product]);
  const groups = [{ fields: [] }, { fields: [{ dbname: 'list', listview: { headers, rows } }] }];
  return { newbill: { groups: groups as Group[] } };
}
const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);

/** Each request since the last look: its page or event, and what matters of its values. */
const posted = () =>
  vi
    .mocked(post)
    .mock.calls.splice(0)
    .map(([url, envelope]) => {
      const { cmdtxt, values } = readEnvelope(envelope);
      const { batchlvf, cgOrd, TaskID, __currcodetext: code } = values;
      return [cmdtxt ?? url.replace(SCANS, ''), { batchlvf, cgOrd, TaskID, code }] as const;
    });

/** Another page sends a message. */
async function hears(name: string, data?: unknown): Promise<void> {
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);
  await flushPromises();
}

beforeEach(() => {
  vi.mocked(post)
    .mockReset()
    .mockResolvedValue({ header: {}, body: {} } as PageDocument);
  for (const spy of [update, sent, camera]) spy.mockReset();
  head = [
    source('CaiGouTitle', '关联采购', 'Orders.ashx?caigouId=1&sort=2'),
    source('TaskTitle', '关联质检任务', 'Tasks.ashx?sort=2'),
    { dbname: 'cgOrd', value: '' },
    { dbname: 'TaskID', value: '' },
  ];
  const bill = { groups: [{ fields: head }] };
  openFakePage(
    { qvml: { header: {}, url: FORM, body: { bill } } as PageDocument, url: FORM },
    { hosturl: 'http://erp/sysa' },
  );
  installDocumentHelpers();
  privateScript(batchScan());
  app.sendMessage = sent;
  window.LoadBillScanfBox = camera;
  window.newApp = {
    bill,
    getGroupListView: () => 'lines',
    areLinesTold: () => true,
    untellLines() {},
    restartLines() {},
    takeLines: update,
    takeAnswer() {},
  } as PageRoot;
  window.loadScript();
});

it('an order or a task that is scanned is told to the server, and the lines follow', async () => {
  await hears('returnZjData', { datatype: 'cg', id: 7, cgName: '螺栓采购' });
  expect(held()).toMatchObject({ CaiGouTitle: '螺栓采购', cgOrd: '7' });
  expect(posted()).toMatchObject([['CaiGouTitleChange', { cgOrd: '7' }], ['OnScanfChildrenRefresh', {}]]); // prettier-ignore
  answers({ scripttext: 'ui.toast("任务已完成")' });
  await hears('returnZjData', { datatype: 'zjrw', id: 9, cgName: '来料' });
  expect(posted()).toHaveLength(1);
});

it('a product brings its order and task along; of several, the user picks one', async () => {
  answers({});
  answers(lines(5, 3, 5));
  const product = {
    datatype: 'cp',
    cgIds: '7,8',
    cgName: '螺栓采购',
    zjIds: 9,
    zjName: '来料',
    productID: 5,
    type: 1,
  };
  await hears('returnZjData', product);
  expect(held()).toMatchObject({ CaiGouTitle: '', cgOrd: '', TaskTitle: '来料', TaskID: '9' });
  const pickers = head.slice(0, 2).map(({ autocomplete }) => autocomplete!.barevent!.callback);
  expect(pickers).toEqual(['url:Orders.ashx?caigouId=7,8&sort=2', 'url:Tasks.ashx?sort=2&taskId=9']);
  expect(posted().map(([event]) => event)).toEqual(['TaskTitleChange', 'OnScanfChildrenRefresh']);
  // The last line of the product, behind the two groups that are no cards.
  expect(update.mock.lastCall![1]).toBe(4);
  expect(sent.mock.calls).toEqual([['scan-childSaveEventbox', product]]);
});

it('what is scanned for a field goes there, and the next scan is for the form again', async () => {
  window.getIntoZJScanfPage!({ datas: head[1]!, scanEvent: 'field7' });
  await flushPromises();
  expect(camera.mock.lastCall![0]).toMatchObject({
    url: `${SCANS}QcScan.ashx?fromtype=zjrw`,
    cbName: 'caigouscanbill',
  });
  const task = { datatype: 'zjrw', id: 9, cgName: '来料' };
  await hears('returnZjData', task);
  expect(sent.mock.calls.splice(0)).toEqual([['field7', { ...task, name: '来料' }]]);
  await hears('returnZjData', { datatype: 'cp', productID: 5 });
  expect(sent).not.toHaveBeenCalled();
});

it('the server learns what was chosen and entered before more products are scanned over the camera', async () => {
  vi.mocked(post).mockRejectedValueOnce(new AxiosError());
  await completeChange(
    'CaiGouTitleChange',
    async () => void (await post('CaiGouTitleChange', window.getParams(new Map()))),
  );
  posted();
  window.getIntoScanfQCPageCaigou!(true);
  await flushPromises();
  expect(posted()).toMatchObject([
    ['CaiGouTitleChange', {}],
    ['OnScanfChildrenRefresh', { batchlvf: 'lines' }],
    ['QcDetailListScan.ashx?fromtype=jxzj', {}],
  ]);
  expect(camera.mock.lastCall![0]).toMatchObject({ QTMode: 0 });
  expect(update).not.toHaveBeenCalled();
});

it('what was entered over the camera comes into the form before anything else is posted', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  let answer!: (document: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (answer = done)));
  // The camera says it for each product, and at its end.
  void hears('caigouscanbill', { productID: 5 });
  void hears('caigouscanbill', { productID: 5 });
  const isComplete = completeChanges();
  answer({ header: {}, body: {} } as PageDocument);
  await isComplete;
  expect(update).toHaveBeenCalledTimes(2);
  posted();
  // These lines get lost.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  vi.mocked(post).mockRejectedValueOnce(new AxiosError()).mockRejectedValueOnce(new AxiosError());
  void hears('caigouscanbill', { productID: 5 });
  await vi.advanceTimersByTimeAsync(3000);
  vi.useRealTimers();
  // Something is entered while the camera is on its way.
  const areTold = vi.fn().mockReturnValueOnce(false).mockReturnValue(true);
  Object.assign(window.newApp!, { areLinesTold: areTold });
  window.getIntoScanfQCPageCaigou!(true);
  await flushPromises();
  const told = ['lines', undefined];
  expect(posted().map(([, { batchlvf }]) => batchlvf)).toEqual([
    undefined,
    undefined,
    undefined,
    ...told,
    ...told,
  ]);
  expect(camera).toHaveBeenCalledOnce();
});

it('a terminal posts codes from the form, once it is known what is inspected', async () => {
  window.getResult('690');
  await flushPromises();
  expect(posted()).toHaveLength(1);
  expect(document.querySelector('.toast-box')?.textContent).toBe('关联采购不可为空');
  for (const field of head) field.value = '7';
  answers({});
  answers({ scripttext: 'window.AddScanfItem({"productID":5});ui.close()' });
  answers(lines(5));
  window.getResult('690');
  window.getResult('691');
  await flushPromises();
  // The second code goes out with what the first has brought.
  const [told, code, fetched, toldAgain] = posted();
  expect([told![1], code![1], fetched![1], toldAgain![1]]).toMatchObject([
    { batchlvf: 'lines' },
    { code: '690' },
    { batchlvf: undefined },
    { batchlvf: 'lines' },
  ]);
  expect(update.mock.calls[0]![1]).toBe(2);
  // The form takes a new product at once: a save that waits for the code would go out without it.
  const takes = vi.spyOn(app.MessagePoll, 'TryRecSystemMessage');
  runServerScript('window.AddScanfItem({"productID":5,"type":1})');
  expect(sent.mock.lastCall).toEqual(['scan-childSaveEventbox', { productID: 5, type: '0' }]);
  expect(takes).toHaveBeenCalled();
  // The server may say nothing of the product.
  posted();
  runServerScript('window.AddScanfItem(null)');
  await flushPromises();
  expect(posted()).toMatchObject([['OnScanfChildrenRefresh', {}]]);
});

it('a task that the server has refused isn’t told again before more products are scanned', async () => {
  vi.mocked(post).mockRejectedValueOnce('任务已完成');
  await hears('returnZjData', { datatype: 'zjrw', id: 9, cgName: '来料' });
  expect(posted()).toHaveLength(1);
  window.getIntoScanfQCPageCaigou!(true);
  await flushPromises();
  expect(posted().map(([name]) => name)).toEqual([
    'OnScanfChildrenRefresh',
    'QcDetailListScan.ashx?fromtype=jxzj',
  ]);
});

it('the form waits for the lines of a task, which is told again after a log-in', async () => {
  vi.mocked(post).mockImplementationOnce(() => {
    app.loginOut('请重新登录');
    return Promise.reject('请重新登录');
  });
  await hears('returnZjData', { datatype: 'zjrw', id: 9, cgName: '来料' });
  expect(posted()).toHaveLength(1);
  let answer!: (document: PageDocument) => void;
  answers({});
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (answer = done)));
  const saved = vi.fn();
  const saving = completeForm().then(saved);
  await flushPromises();
  expect(posted().map(([name]) => name)).toEqual(['TaskTitleChange', 'OnScanfChildrenRefresh']);
  expect(saved).not.toHaveBeenCalled();
  answer({ header: {}, body: {} } as PageDocument);
  await saving;
  expect(saved).toHaveBeenCalledWith(true);
});
