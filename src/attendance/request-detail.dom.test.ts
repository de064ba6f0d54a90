/*
 * Loads a RequestDetail on a fake host page and takes it through reading, deciding, deleting and
 * settling an appeal, while a mocked post stands for the server. The helper open queues the
 * document of the first load; each test then queues further answers in the order in which the page
 * will ask for them. Checked are the fields of the page, the requests that went out, and the calls
 * of spies such as close and send.
 */
import { flushPromises, mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest } from '@/shell/fake-post';
import { isOnWay } from '@/shell/leaving';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { expectClose } from '@/shell/refresh';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { RequestDetail } from './request-detail';
import RequestDetailView from './RequestDetailView.vue';

// Only post is replaced. The functions that judge an answer, saysDone and tellsFailure, stay the
// real ones, and the deletion cases below depend on them.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const documentOf = (bill: BillRecord): PageDocument => ({
  header: {},
  body: { model: 'bill', action: 'init', bill },
});
/**
 * The title of a field is its name with a question mark, so a title can't be mistaken for a value;
 * "more" adds to single fields by name, or overrides them.
 */
const fields = (values: Record<string, string>, more: Record<string, Partial<Field>> = {}): Field[] =>
  Object.entries(values).map(([dbname, value]) => ({ dbname, value, title: `${dbname}?`, ...more[dbname] }));
const callback = (scripttext?: string) =>
  ({ header: {}, body: { callback: { scripttext } } }) as PageDocument;

const url = 'http://erp/sysn/view/AddApply.ashx?ord=5&view=details';
const toast = vi.fn();
const close = vi.fn();
const send = vi.fn();

let host: FakePage;

async function open(bill: BillRecord): Promise<RequestDetail> {
  host = openFakePage({ url }, { hosturl: 'http://erp/sysa', session: 's1' });
  // mockReset also drops answers that an earlier test queued and never used; clearAllMocks leaves
  // those in place.
  posted.mockReset().mockResolvedValueOnce(documentOf(bill));
  Object.assign(ui, { toast });
  app.sendMessage = send;
  currentWindow()!.close = close;
  const page = new RequestDetail();
  page.onPageLoad();
  // onPageLoad doesn't return the promise of its load, so the answer has to be waited for here.
  await flushPromises();
  return page;
}
beforeEach(() => {
  vi.clearAllMocks();
  // Earlier pages have closed.
  expectClose(-10_000);
});

/**
 * The field approveGraph stands before the list on purpose: the decisions are found only if the
 * page has dropped it.
 */
const application = (rows: string[][] = []): BillRecord => ({
  ui: { title: '申请详情' },
  groups: [
    {
      fields: fields(
        { Title: '请假', PApprovalStatus: ' 审批中 ', Whenlong: '8' },
        { Whenlong: { unit: '小时' } },
      ),
    },
    {
      title: '审批记录',
      fields: [
        { dbname: 'approveGraph' },
        { listview: { id: '', headers: [{}, {}, {}, {}, {}, {}, { dbname: 'signid' }], rows } },
      ],
    },
  ],
});
const appeal: BillRecord = {
  ui: { title: '申诉详情' },
  groups: [{ fields: fields({ UserName: '王若溪' }) }, { fields: fields({ name: '李经理', Result: '' }) }],
};

/**
 * The cells stand where applicationDecisions reads them: time at 0, person at 3, result at 4,
 * opinion at 5. The signature at 6 is found through the header signid.
 */
const decided = (result: string, sign = '') => ['09:00', '', '', '李经理', result, '', sign];

test('an application shows how far it has come, and each decision', async () => {
  const page = await open(
    application([decided('通过', 'sign/1.png'), decided('未通过'), decided('退回'), decided('')]),
  );
  expect([page.applyTitle, page.whenlong, page.imgReflect(page.wState)]).toEqual([
    '请假',
    '8小时',
    'img/icon_in_approval.png',
  ]);
  // "未通过" has to give 0 although it contains "通过"; the empty result waits, which is 3 here and 4
  // in the appeal below.
  expect(page.recodeList.map(({ type }) => type)).toEqual([1, 0, 2, 3]);
  expect(page.recodeList.map(({ sign }) => sign)).toEqual(['http://erp/sysa/sign/1.png', '', '', '']);
  expect((await open(appeal)).recodeList).toMatchObject([{ id: 1, type: 4, handleUser: '李经理' }]);
});

test('a file opens under its whole name', async () => {
  const page = await open(application());
  // The text of the link is cut short, so the whole name can only come from its title.
  page.wFiles = '<a url="http://erp/1.pdf" title="诊断证明.pdf">诊断…</a>';
  await mount(RequestDetailView, { props: { page } }).find('.request-files a').trigger('click');
  expect(host.asked()).toContainEqual(['previewFile', 'http://erp/1.pdf', '诊断证明.pdf']);
});

test('a record that the user may not see has a notice in its place', async () => {
  const page = await open({
    ui: { title: '申请详情' },
    groups: [{ fields: [{ formathtml: '<b>无权限</b>' }] }],
  });
  // A single group means a notice, and no decisions are read.
  expect([page.tipsHtml, page.recodeList]).toEqual(['<b>无权限</b>', []]);
});

test('the decision about an application is written on a page of its own', async () => {
  const page = await open(application());
  const route = (ui.CQVMLPageHandle = vi.fn());
  posted.mockResolvedValueOnce(documentOf({}));
  await page.topBarClick({ dbname: 'bill.approve', title: '审批' });
  // The command goes before the old query, "view=details" is gone, and the "&" that it left behind
  // leaves no empty part.
  const address =
    'http://erp/sysn/view/AddApply.ashx?__sys_msgid=sdk_sys_ApproveCallBack&__cmdtag=__cmd_approve&ord=5';
  expect(posted.mock.lastCall![0]).toBe(address);
  expect(route).toHaveBeenCalledWith(documentOf({}), address);
});

// Scripts and bare texts can both refuse: the page stays open for the toast that says no and for
// the text of a failure. An answer without a script counts as done.
test.each([
  [callback('var a=1;ui.toast("已审批，不能删除")'), false],
  [callback('ui.toast("删除成功")'), true],
  [callback(undefined), true],
  ['删除失败', false],
  ['ok', true],
])('a deletion that is answered with %j closes the page: %s', async (answer, isDone) => {
  const page = await open(application());
  posted.mockResolvedValueOnce(answer);
  const done = page.sure();
  // Looked at before the answer is awaited, since the page must count as on its way from the
  // moment of the tap.
  expect(isOnWay()).toBe(true);
  await done;
  const { pairs, ...request } = lastRequest();
  expect(request).toMatchObject({ url, cmdkey: 'SysBillDelete' });
  // Three fields of the head and the list make four; approveGraph was taken out of the document
  // when it was shown.
  expect([pairs[0], pairs.length]).toEqual([['Title', '请假'], 4]);
  expect([close.mock.calls.length, send.mock.calls.length]).toEqual(isDone ? [1, 1] : [0, 0]);
});

test('an appeal is settled with a status and a remark', async () => {
  const page = await open(appeal);
  const sheet = {
    ui: { title: '处理申诉' },
    groups: [{ fields: fields({ TreatmentStatus: '', Remark: '', ord: '5' }) }],
  };
  posted.mockResolvedValueOnce(documentOf(sheet));
  await page.topBarClick({ dbname: 'dispose', title: '处理', url: 'Settle.ashx?ord=5' });
  expect([page.isShowDialog, page.appealDialogTitle]).toEqual([true, '处理申诉']);

  window.alert = vi.fn();
  // Without a status there is an alert and nothing is posted, so no answer is queued yet.
  await page.saveAppeal();
  expect(window.alert).toHaveBeenCalledWith('请选择处理状态');
  page.radiochange(2);
  page.appealMessage = '请补卡';
  // The first answer is for the saving, the second for the load that follows it.
  posted.mockResolvedValueOnce(callback()).mockResolvedValueOnce(documentOf(appeal));
  await page.saveAppeal();
  // The last request is that load, so the saving is the one before it.
  const { url, pairs } = allRequests().at(-2)!;
  expect(url).toBe('http://erp/sysn/view/Settle.ashx?ord=5');
  // The values follow the order of the sheet: the two that were entered, then ord as it came.
  expect(pairs.map(([, value]) => value)).toEqual([2, '请补卡', '5']);
  expect([page.isShowDialog, send.mock.calls]).toEqual([false, [['onRefreshMessage']]]);
});
