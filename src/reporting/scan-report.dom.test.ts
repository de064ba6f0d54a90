import { flushPromises, mount } from '@vue/test-utils';
import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { editorScript } from '@/editor/editor-script';
import { openEditor } from '@/editor/fake-editor';
import { rootFunctions } from '@/editor/open-form';
import GroupSection from '@/editor/GroupSection.vue';
import { fieldComponents } from '@/fields/components';
import type { InputControl } from '@/fields/input-control';
import { forgetCut, leaveInput } from '@/fields/leave-input';
import { MessageDialog } from '@/frame/message-dialog';
import { allRequests } from '@/shell/fake-post';
import type { CallbackRecord, Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { reportScript } from './report-script';
import { reportFunctions, ScanReport } from './scan-report';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const url = 'http://erp/a/ProcessReportScanfReport_Mobile.ashx';
const answer = (callback: CallbackRecord = {}) => ({ header: {}, body: { callback } });
beforeEach(() => void vi.mocked(post).mockReset().mockResolvedValue(answer()));

function script(): void {
  Object.assign(window, rootFunctions(...reportFunctions));
  editorScript(reportScript());
}
function open(...fields: Field[]): ScanReport {
  const bill = { caption: '扫码汇报', groups: [{ dbname: 'base', visible: true, fields }] };
  const page = new ScanReport();
  return openEditor(bill, { url, page, script }) as ScanReport;
}
const field = (page: ScanReport, name: string) =>
  page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name);

/** The addresses and the values of what was posted, without the question for the scan page. */
const posted = () =>
  allRequests()
    .slice(1)
    .map(({ url, values }): Record<string, unknown> => ({ url, ...values }));

/** The good pieces of each report that was saved, by its process. */
const saves = () =>
  posted().flatMap(({ callctrl, wpTitle, hgNum }) =>
    callctrl === 'wTimeCalc' ? `${wpTitle}: ${Number(hgNum)}` : [],
  );

function scan(code: string): void {
  app.sendMessage('scanBody', code);
  app.MessagePoll.TryRecSystemMessage();
}

test('an answer sets values, counts quantities once, and shows or hides the report', () => {
  const option = { n: '车削', v: 2 };
  const page = open(
    { dbname: 'wpTitle', uitype: 'selectbox', source: { options: [{ n: '下料', v: 1 }, option] } },
    { dbname: 'worker' },
    { dbname: 'box', children: [{ dbname: 'hgNum', value: '3.00' }] },
  );
  const scripttext =
    `$('#wpTitle').val('2');$('#worker').val('王;芳');$('#worker_h').val('7');` +
    `HgAddOne(1,'',2);window.addBottomButton(true);ui.close()`;
  const layouts = [{ fields: [{ dbname: 'sumArea', nshow: true }] }];
  page.loadRefreshData({ header: {}, body: { callback: { scripttext, layouts } } });
  expect([field(page, 'wpTitle'), field(page, 'worker')]).toMatchObject([
    { value: '2', text: '车削' },
    { value: '7', text: '王;芳' },
  ]);
  expect(field(page, 'box')!.children![0]!.value).toBe('4.00');
  expect(page.arrObj).toEqual({ wpTitle: '2', worker: '王;芳', worker_h: '7' });
  expect([page.isShowInfo, page.isCanNext]).toEqual([false, false]);

  const newbill = {
    groups: [{ dbname: 'base', fields: [{ dbname: 'wpTitle', value: '' }, { dbname: 'new' }] }],
  };
  page.loadRefreshData({ header: {}, body: { callback: { newbill } } });
  expect([page.isShowInfo, field(page, 'new')]).toEqual([true, { dbname: 'new' }]);
});

test('scripts save by the functions of the page, and may put their own in their place', async () => {
  const page = open({ dbname: 'callctrldata' });
  await window.gonext();
  expect([posted()[0]!.callctrldata, page.saveStatus]).toEqual(['汇报下道工序', 3]);
  const commitApply = vi.spyOn(window, 'commitApply').mockResolvedValue();
  await window.save();
  await page.topBarClick({ dbname: 'save' });
  expect(commitApply.mock.calls).toEqual([[{ btnType: '1' }], [{ dbname: 'save' }]]);
});

test('fields within a field are seen, even if that holds a time', async () => {
  const children = [{ dbname: 'Wtime', uitype: 'textbox', title: '工时', visible: true }];
  const page = open({ dbname: 'box', uitype: 'htmlfield', dbtype: 'datetime', visible: true, children });
  const view = mount(GroupSection, {
    props: { page, group: page.bill.groups![0]! },
    global: { components: fieldComponents },
  });
  await vi.waitFor(() => expect(view.text()).toContain('工时'), 5000);
  view.unmount();
});

test('a quantity is told when it is left, one inside another field with each change; more fields come once', async () => {
  const quantity = { uitype: 'numberbox', visible: true, value: '0' };
  const page = open(
    { ...quantity, dbname: 'hgNum' },
    { dbname: 'box', uitype: 'htmlfield', visible: true, children: [{ ...quantity, dbname: 'fgNum' }] },
    { dbname: 'setmore', uitype: 'htmlfield', visible: true },
    { dbname: 'ismore', value: 0 },
  );
  const [group] = page.bill.groups!;
  const view = mount(GroupSection, {
    props: { page, group: group! },
    global: { components: fieldComponents },
  });
  await vi.waitFor(() => expect(view.findAll('input')).toHaveLength(2), 5000);
  const [plain, inner] = view.findAll('input');
  await plain!.setValue('1');
  await plain!.setValue('12');
  expect(posted()).toEqual([]);
  await plain!.trigger('blur');
  await vi.waitFor(() => expect(posted()).toHaveLength(1));
  await inner!.setValue('3');
  await vi.waitFor(() => expect(posted()).toHaveLength(2));
  expect(posted()).toMatchObject([{ hgNum: '12.00' }, { fgNum: '3', callctrl: 'QuestionExecDate' }]);

  const typed = field(page, 'hgNum')!;
  vi.mocked(post).mockImplementationOnce(async () => {
    typed.value = '15';
    const fields = [{ ...quantity, dbname: 'hgNum', value: '12.00' }];
    return answer({ newbill: { groups: [{ dbname: 'base', fields }] } });
  });
  await view.get('.more-toggle').trigger('click');
  await vi.waitFor(() => expect(posted()).toHaveLength(3));
  expect(posted()[2]).toMatchObject({ ismore: 1 });
  expect(['ismore', 'setmore'].map((name) => field(page, name))).toMatchObject([
    { value: '1', visible: false },
    { nshow: false, visible: false },
  ]);
  await flushPromises();
  expect(field(page, 'hgNum')!.value).toBe('15');
  view.unmount();
});

test('what is typed inside another field stands when the answer brings that anew', async () => {
  const page = open({
    dbname: 'box',
    uitype: 'htmlfield',
    visible: true,
    children: [{ dbname: 'hgNum', value: '1' }],
  });
  const [child] = field(page, 'box')!.children!;
  const old = { dbname: 'box', uitype: 'htmlfield', children: [{ dbname: 'hgNum', value: '1' }] };
  vi.mocked(post).mockImplementationOnce(async () => {
    child!.value = '12';
    return answer({ newbill: { groups: [{ dbname: 'base', fields: [old] }] } });
  });
  await page.ask({ event: 'ExecNumChangeForWtime' });
  expect(field(page, 'box')!.children![0]!.value).toBe('12');
});

test.each([
  [`it\\'s 3/4"`, `it's 3/4"`],
  [`it's`, `it's`],
  [String.raw`C:\x`, String.raw`C:\x`],
])('a text with quotes comes as it was typed, and with all that stands behind it: %s', (written, text) => {
  const page = open({ dbname: 'order' }, { dbname: 'worker' });
  page.loadRefreshData(
    answer({ scripttext: `$('#order').val('${written}');$('#worker').val('7')` }) as never,
  );
  expect([field(page, 'order')!.text, field(page, 'worker')!.value]).toEqual([text, '7']);
});

test('what is entered meanwhile stands, also against the script; what a choice has brought gives way', async () => {
  const shown = { visible: true, nshow: true };
  const page = open(
    { dbname: 'BatchID', value: 'B1', ...shown },
    { dbname: 'box', uitype: 'htmlfield', children: [{ dbname: 'Wtime' }, { dbname: 'rest' }], ...shown },
  );
  const [time, rest] = field(page, 'box')!.children!;
  vi.mocked(post).mockImplementationOnce(async () => {
    time!.value = '9';
    const fields = [{ dbname: 'BatchID', value: 'B3', ...shown }];
    const scripttext = `$('#Wtime').val('2');$('#rest').val('3')`;
    return answer({ scripttext, newbill: { groups: [{ dbname: 'base', fields }] } });
  });
  await page.listCallback({ callback: { procname: 'OnPiece' }, codeBatchID: 'B2' });
  expect([field(page, 'BatchID')!.value, time!.value, rest!.value]).toEqual(['B3', '9', '3']);
});

test('what is typed while a choice waits for other answers stands; what these have brought gives way', async () => {
  const page = open(worker('1'), quantity('5'), time('1'));
  let choice: unknown;
  vi.mocked(post)
    .mockImplementationOnce(async () => {
      page.sumvUpdate({ dbname: 'hgNum' });
      choice = page.listCallback({ callback: { procname: 'OnProcess' } });
      field(page, 'hgNum')!.value = '7';
      return answer({ scripttext: `$('#CateName_h').val('2')` });
    })
    .mockResolvedValueOnce(answer({ scripttext: `$('#Wtime').val('2')` }))
    .mockResolvedValueOnce(
      answer({ newbill: { groups: [{ dbname: 'base', fields: [worker('3'), quantity('50'), time('3')] }] } }),
    );
  scan('RY002');
  await vi.waitFor(() => expect(posted()).toHaveLength(3));
  await choice;
  expect(posted()[2]).toMatchObject({ CateName: '2', hgNum: '7', Wtime: '2' });
  expect(page.bill.groups![0]!.fields.map(({ value }) => value)).toEqual(['3', '7', '3']);
});

test('what is typed after a choice got lost stands', async () => {
  const page = open(worker('1'), quantity('5'));
  vi.mocked(post)
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockResolvedValueOnce(
      answer({ newbill: { groups: [{ dbname: 'base', fields: [worker('3'), quantity('50')] }] } }),
    );
  await page.listCallback({ callback: { procname: 'OnProcess' } });
  field(page, 'hgNum')!.value = '7';
  await page.isComplete();
  expect(page.bill.groups![0]!.fields.map(({ value }) => value)).toEqual(['3', '7']);
});

test('what is typed after a scan stands, though the code has to wait; what was typed before gives way', async () => {
  const page = open(worker('1'), quantity('5'), { ...quantity('3'), dbname: 'fgNum' });
  const typed = field(page, 'hgNum')!;
  let goOn!: () => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((done) => (goOn = () => done(answer()))));
  void page.listCallback({ callback: { procname: 'OnProcess' } });
  scan('GX002');
  typed.value = '7';
  // The input was left.
  field(page, 'fgNum')!.value = '3.00';
  const fields = [quantity('0'), { ...quantity('0'), dbname: 'fgNum' }];
  const renewed = answer({ scripttext: 'ui.close()', newbill: { groups: [{ dbname: 'base', fields }] } });
  vi.mocked(post).mockResolvedValue(renewed);
  goOn();
  await vi.waitFor(() => expect(field(page, 'fgNum')!.value).toBe('0'));
  expect(field(page, 'hgNum')!.value).toBe('7');
  receive('scancallback', '');
  await page.isComplete();
  expect(field(page, 'hgNum')!.value).toBe('7');
});

test('a code names the work order, whose scans follow; one that is refused counts for nothing', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: 'ui.toast("没有")' }));
  scan('PG000012');
  await vi.waitFor(() => expect(page.isCanGoCallBack).toBe(true));
  expect(page.waid).toBe('0');
  vi.mocked(post).mockResolvedValue(answer({ scripttext: 'ui.close()' }));
  scan('PG0000123');
  await vi.waitFor(() => expect(page.waid).toBe('123'));
  scan('GX1');
  await vi.waitFor(() => expect(posted()).toHaveLength(3));
  const start = 'http://erp/a/ProcessReportScanfStart_Mobile.ashx';
  expect(posted().map(({ url }) => url)).toEqual([start, start, `${start}?waid=123`]);
  page.waid = '0';
  scan('X0000&GYS=1');
  await vi.waitFor(() => expect(page.waid).toBe('%26GYS=1'));
});

test('a code without an answer is sent again, and the report stays', async () => {
  open();
  vi.mocked(post).mockRejectedValueOnce(new Error('no network'));
  scan('PG0000123');
  const close = vi.spyOn(currentWindow()!, 'close');
  const again = await vi.waitUntil(() => document.querySelector<HTMLElement>('.missed-again'));
  again.click();
  await vi.waitFor(() => expect(posted()).toHaveLength(2));
  expect(posted()[1]).toHaveProperty('__currcodetext', 'PG0000123');
  expect(close).not.toHaveBeenCalled();
});

test('a saved report is followed by the next process; without one nothing is saved', async () => {
  const page = open(
    { dbname: 'wpTitle', title: '工序' },
    { dbname: 'CateName', value: 5 },
    { dbname: 'CateId' },
  );
  await page.save();
  expect(posted()).toEqual([]);
  field(page, 'wpTitle')!.value = 1;
  // Asked for twice, the next process would be passed over.
  const scripttext = `ui.toast("保存成功");window.gotoNextProcess('')`;
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext }));
  await page.save();
  await page.ask({ event: 'Last' });
  expect(posted()).toMatchObject([
    { callctrl: 'wTimeCalc', callctrldata: '保存并继续', CateId: 5 },
    { callctrl: 'gotoNextProcess', callctrldata: '保存并继续' },
    { __billbackevent: 'Last' },
  ]);
  expect(page.detailInfo.sum).toBe('0.00');
});

test('when the next report gets lost, what is typed for it waits until it is there', async () => {
  const page = open({ dbname: 'wpTitle', title: '工序', value: 1 }, quantity('20'), {
    ...quantity('1'),
    dbname: 'bfNum',
  });
  const toast = vi.spyOn(ui, 'toast');
  const lost = new AxiosError('no network');
  const saved = answer({ scripttext: 'ui.toast("保存成功")' });
  vi.mocked(post).mockResolvedValueOnce(saved).mockRejectedValueOnce(lost);
  await page.gonext();
  expect(toast).toHaveBeenLastCalledWith('保存成功');
  // The same as before.
  field(page, 'hgNum')!.value = '20';
  vi.mocked(post).mockRejectedValueOnce(lost);
  await page.topBarClick({});
  const next = answer({ scripttext: `$('#wpTitle').val('2');$('#hgNum').val('0');$('#bfNum').val('0')` });
  vi.mocked(post).mockResolvedValueOnce(next);
  await page.topBarClick({});
  expect(toast).toHaveBeenLastCalledWith('工序 已变更，请核对后重试');
  await page.topBarClick({});
  const saves = posted().filter(({ callctrl }) => callctrl === 'wTimeCalc');
  expect(saves).toMatchObject([
    { wpTitle: 1, hgNum: '20', bfNum: '1' },
    { wpTitle: '2', hgNum: '20', bfNum: '0' },
  ]);
});

test('whoever scans or chooses what he reports on does without the next report that got lost', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 }, { dbname: 'worker' }, quantity('20'));
  vi.spyOn(ui, 'close').mockReturnValue();
  const scripts = { GX001: `$('#wpTitle_h').val('1')`, RY001: `$('#worker').val('7')` };
  vi.mocked(post).mockImplementation(async (_url, envelope) => {
    const sent = String(envelope);
    if (sent.includes('gotoNextProcess')) throw new AxiosError('no network');
    const [, scripttext] = Object.entries(scripts).find(([code]) => sent.includes(code)) ?? [];
    return answer({ scripttext: scripttext ?? 'ui.toast("保存成功")' }) as never;
  });
  await page.gonext();
  scan('RY001');
  await vi.waitFor(() => expect(field(page, 'worker')!.value).toBe('7'));
  field(page, 'hgNum')!.value = '15';
  await page.topBarClick({});
  expect(saves()).toEqual(['1: 20']);
  // The same as before.
  scan('GX001');
  await vi.waitFor(() => expect(posted().pop()).toHaveProperty('__currcodetext', 'GX001'));
  await page.gonext();
  Object.assign(field(page, 'wpTitle')!, { value: 3 });
  field(page, 'hgNum')!.value = '10';
  await page.gonext();
  // He chooses the same once more.
  await page.listCallback({ dbname: 'wpTitle', callback: { procname: 'OnProcess' } });
  field(page, 'hgNum')!.value = '5';
  await page.topBarClick({});
  expect(saves()).toEqual(['1: 20', '1: 15', '3: 10', '3: 5']);
});

test('what is scanned after the tap that saves belongs to the report that follows', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  vi.mocked(post)
    .mockResolvedValueOnce(answer())
    .mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }));
  page.sumvUpdate({ dbname: 'hgNum' });
  const save = page.save();
  scan('PG0000123');
  await save;
  await vi.waitFor(() => expect(posted()).toHaveLength(4));
  expect(posted()).toMatchObject([
    { __billbackevent: 'ExecNumChangeForWtime' },
    { callctrl: 'wTimeCalc' },
    { callctrl: 'gotoNextProcess' },
    { __currcodetext: 'PG0000123' },
  ]);
});

test('what is scanned while the user is asked about a save waits for his answer', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  const dialog = new MessageDialog(() => {});
  Object.assign(page.$refs, { dialog });
  const question = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("继续吗？")?1:0);</ajaxscript>`;
  vi.mocked(post).mockResolvedValueOnce(question as never);
  const save = page.save();
  scan('PG0000123');
  await save;
  await new Promise((done) => void setTimeout(done));
  expect([dialog.title, posted().length]).toEqual(['继续吗？', 1]);
  dialog.leaveEvent();
  await vi.waitFor(() => expect(posted()[1]).toHaveProperty('__currcodetext', 'PG0000123'));
});

test('a change whose answer got lost is told again before the report is saved', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  const choice = { callback: { procname: 'OnProcess' } };
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('no network'));
  await page.listCallback(choice);
  vi.mocked(post).mockRejectedValueOnce(new AxiosError('no network'));
  await page.gonext();
  await page.gonext();
  const [told, saved] = [{ __billbackevent: 'OnProcess' }, { callctrl: 'wTimeCalc' }];
  expect(posted()).toMatchObject([told, told, told, saved]);
});

const quantity = (value: string) => ({ dbname: 'hgNum', title: '合格数量', uitype: 'numberbox', value });
const worker = (value: string) => ({ dbname: 'CateName', title: '生产人员', text: `工人${value}`, value });
const time = (value: string) => ({ dbname: 'Wtime', title: '工时', value });

test.each<[change: string, fields: Field[], notice?: string]>([
  ['worker and quantity', [worker('2'), quantity('50')], '生产人员、合格数量 已变更，请核对后重试'],
  ['nothing but the working time', [worker('1'), { ...quantity(''), defvalue: '5.00' }, time('2')]],
])('a choice whose answer comes after the tap changes %s', async (_change, fields, notice) => {
  const page = open({ dbname: 'wpTitle', value: 1 }, worker('1'), quantity('5'), time('1'));
  const toast = vi.spyOn(ui, 'toast');
  vi.mocked(post).mockResolvedValueOnce(answer({ newbill: { groups: [{ dbname: 'base', fields }] } }));
  void page.listCallback({ callback: { procname: 'OnProcess' } });
  await page.topBarClick({ dbname: 'save' });
  expect(toast.mock.calls).toEqual(notice ? [[notice]] : []);
  if (notice) await page.topBarClick({ dbname: 'save' });
  expect(posted()).toMatchObject([
    { __billbackevent: 'OnProcess' },
    { callctrl: 'wTimeCalc', CateName: fields[0]!.value },
  ]);
});

test('a question about a choice is answered before the report is saved; what follows a code is known', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 }, worker('1'));
  vi.mocked(post).mockResolvedValueOnce(questionOf('s'));
  void page.listCallback({ callback: { procname: 'OnProcess' } });
  await page.gonext();
  expect(posted()).toHaveLength(1);
  page.cancelDelete();
  // Scripts ask, too.
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: `QuestionExecDate2('now?','1','2')` }));
  void page.listCallback({ callback: { procname: 'OnProcess' } });
  vi.spyOn(ui, 'confirm').mockReturnValueOnce(new Promise((done) => void setTimeout(done, 50, 'cancel')));
  await page.gonext();
  expect(posted()).toHaveLength(2);
  await vi.waitFor(() => expect(page.isAsking).toBe(false));

  page.isCanGoCallBack = true;
  vi.mocked(post).mockResolvedValueOnce(
    answer({ newbill: { groups: [{ dbname: 'base', fields: [worker('2')] }] } }),
  );
  receive('scancallback', '');
  await page.gonext();
  expect(posted()[3]).toMatchObject({ callctrl: 'wTimeCalc', CateName: '2' });
});

test('a report that the user had to confirm is saved once more, and ends the page', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  const close = vi.spyOn(ui, 'close').mockReturnValue();
  const question = `<ajaxscript>var breakcallbacksign='s';window.confirm("继续?")</ajaxscript>`;
  vi.mocked(post).mockResolvedValueOnce(question);
  await page.gonext();
  expect(close).not.toHaveBeenCalled();
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }));
  await page.sureDelete();
  expect(posted()[1]).toMatchObject({ callctrldata: '', sysbreakscriptitem_s: '1' });
  expect(close).toHaveBeenCalledOnce();
  // A question without a sign can't be answered.
  vi.mocked(post).mockResolvedValueOnce('<ajaxscript>window.confirm("继续?")</ajaxscript>');
  await page.topBarClick({ dbname: 'save' });
  await page.sureDelete();
  expect(posted()).toHaveLength(3);
});

test('the sums and the wages lead to pages of their own', async () => {
  const page = open(
    { dbname: 'wpId', value: 7 },
    { dbname: 'CateName', value: '1,2' },
    { dbname: 'taskId', value: 'a&b' },
  );
  const opens = vi.spyOn(ui, 'CQVMLPageHandle').mockResolvedValue(true);
  const scripttext = `app.show("<a url='Detail.ashx?id=1'></a>")`;
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext }));
  await page.godetail();
  expect(posted()[0]).toMatchObject({ callctrl: 'seeDetail' });
  await page.gongxujumpCallback({ dbname: 'WageShareRole', value: 2 });
  expect(opens.mock.calls.slice(-2).map(([, address]) => address)).toEqual([
    'http://erp/SYSN/view/produceV2/ProcedureProgres/Detail.ashx?id=1',
    'http://erp/a/ProcessReportWageShareRole_Mobile.ashx?wfpId=7&cateIds=1,2&TaskId=a%26b&wsRole=2',
  ]);
});

const receive = (name: string, data: unknown) => {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
};
const questionOf = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';window.confirm("继续?")</ajaxscript>`;

const reason = (value: string) => ({ dbname: 'Reason', uitype: 'textbox', value });

test.each<[answer: string, next: unknown]>([
  ['a question, to which the user says no', questionOf('s')],
  ['a notice', answer({ scripttext: `ui.toast('没有下道工序')` })],
])('what is saved leaves the form, though the next report is %s', async (_answer, next) => {
  const page = open({ dbname: 'wpTitle', value: 1 }, quantity('20'), reason(''));
  vi.mocked(post).mockImplementationOnce(async () => {
    field(page, 'Reason')!.value = '划伤';
    return answer({ newbill: { groups: [{ dbname: 'base', fields: [reason('')] }] } });
  });
  await page.ask({ event: 'Last' });
  vi.mocked(post)
    .mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }))
    .mockResolvedValueOnce(next as never);
  await page.gonext();
  page.cancelDelete();
  await page.gonext();
  const saves = posted().filter(({ callctrl }) => callctrl === 'wTimeCalc');
  expect(saves).toMatchObject([
    { hgNum: '20', Reason: '划伤' },
    { hgNum: 0, Reason: '' },
  ]);
});

test('what is typed for the next report stands when the server asks before it gives that, and the consent gets lost', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 }, quantity('20'));
  const lost = new AxiosError('no network');
  vi.mocked(post)
    .mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }))
    .mockRejectedValueOnce(lost)
    .mockResolvedValueOnce(questionOf('s') as never)
    .mockRejectedValueOnce(lost)
    .mockResolvedValueOnce(answer({ scripttext: `$('#wpTitle').val('2');$('#hgNum').val('0')` }));
  await page.gonext();
  field(page, 'hgNum')!.value = '5';
  await page.topBarClick({});
  await page.sureDelete();
  await page.topBarClick({});
  expect(page.bill.groups![0]!.fields.map(({ value }) => value)).toEqual(['2', '5']);
  expect(saves()).toEqual(['1: 20']);
});

test('nothing is saved when the next report turns out to have no process', async () => {
  const page = open({ dbname: 'wpTitle', title: '工序', value: 1 }, quantity('20'));
  vi.mocked(post)
    .mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }))
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockResolvedValueOnce(answer({ newbill: { groups: [{ dbname: 'base', fields: [{ dbname: 'wpTitle', title: '工序', visible: false }] }] } })); // prettier-ignore
  await page.gonext();
  field(page, 'hgNum')!.value = '5';
  await page.gonext();
  expect(saves()).toEqual(['1: 20']);
});

test('a choice that the server has refused belongs to the report that is saved', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 }, quantity('20'));
  const saved = answer({ scripttext: 'ui.toast("保存成功")' });
  vi.mocked(post)
    .mockRejectedValueOnce('服务器繁忙')
    .mockRejectedValueOnce('服务器繁忙')
    .mockResolvedValueOnce(saved)
    .mockResolvedValueOnce(answer({ scripttext: `$('#wpTitle').val('2')` }))
    .mockResolvedValue(saved);
  await page.listCallback({ dbname: 'wpTitle', value: 1, callback: { procname: 'OnProcess' } });
  await page.gonext();
  field(page, 'hgNum')!.value = '5';
  await page.gonext();
  expect(saves()).toEqual(['1: 20', '2: 5']);
  expect(posted().filter(({ __billbackevent }) => __billbackevent === 'OnProcess')).toHaveLength(2);
});

test('a tap that cuts a quantity to its limit adds nothing to the summary', async () => {
  const page = open(quantity('9'));
  const input = { typed: '9', format: () => void (ui.showToast('不可高于上限:5'), (input.typed = '5')) };
  leaveInput(input as InputControl);
  await page.ask({ control: 'handleSaveOnce', isSave: true });
  expect(posted()).toEqual([]);
  forgetCut();
});

test('who has to log in again before the next report comes still gets it', async () => {
  const page = open({ dbname: 'wpTitle', title: '工序', value: 1 }, quantity('20'));
  vi.mocked(post)
    .mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }))
    .mockImplementationOnce(() => {
      app.loginOut('');
      return Promise.reject('');
    })
    .mockResolvedValueOnce(answer({ scripttext: `$('#wpTitle').val('2')` }));
  await page.gonext();
  field(page, 'hgNum')!.value = '5';
  for (let tap = 0; tap < 2; tap++) await page.gonext();
  expect(saves()).toEqual(['1: 20', '2: 5']);
});

test('what is picked goes with its question, and what else it says with those to come', async () => {
  const src = {
    dbname: 'piece',
    text: 'SN2',
    autocomplete: { returndatacols: 'plate=Number|Name;codeProductID' },
  };
  const page = open(
    { dbname: 'plate' },
    { dbname: 'codeProductID' },
    { dbname: 'machine' },
    { dbname: 'OriSeralNumber', value: '1' },
    { dbname: 'OriSeralNumberTxt', value: 'SN1' },
    { dbname: 'BatchID', value: 'B1' },
    { dbname: 'box', uitype: 'htmlfield', value: 'x', children: [{ dbname: 'inner', value: 5 }] },
  );
  await page.listCallback({ Machine: 'M1', ID: 3, callback: { procname: 'Never' } });
  expect([posted(), field(page, 'machine')!.value]).toEqual([[], 3]);

  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: 'ui.toast("没有数量")' }));
  page.isShowInfo = false;
  const callback = { procname: 'OnPiece' };
  await page.listCallback({
    src,
    callback,
    v: 2,
    dbname: 'piece',
    Number: '__json:{"fieldvalue":"P2"}',
    codeProductID: 2,
  });
  const [first] = posted();
  expect(first).toMatchObject({
    __billbackevent: 'OnPiece',
    plate: 'P2',
    codeProductID: 2,
    OriSeralNumber: '1',
    inner: 5,
  });
  expect(first).not.toHaveProperty('box');
  expect(JSON.parse(first!.__RealDomJSON as string)).toMatchObject({ ID: 'piece', Value: '2' });
  expect(page.isShowInfo).toBe(true);
  const names = ['OriSeralNumber', 'OriSeralNumberTxt', 'BatchID'];
  expect(names.map((name) => field(page, name)!.value)).toEqual(['2', 'SN2', 'B1']);
});

test('a question about a change takes it back, or is answered with the same change', async () => {
  const page = open({ dbname: 'wpTitle', value: '2', text: '车削' });
  const choice = {
    dbname: 'wpTitle',
    callback: { procname: 'OnProcess' },
    originObj: { dbname: 'wpTitle', value: '1', text: '下料' },
  };
  vi.mocked(post).mockResolvedValueOnce(questionOf('a'));
  await page.listCallback(choice);
  page.cancelDelete();
  expect([posted().length, field(page, 'wpTitle')]).toMatchObject([1, { value: '1', text: '下料' }]);

  vi.mocked(post).mockResolvedValueOnce(questionOf('b'));
  await page.listCallback(choice);
  await page.sureDelete();
  expect(posted()[2]).toMatchObject({ __billbackevent: 'OnProcess', sysbreakscriptitem_b: '1' });
  // Nothing is left for the next save.
  await page.save();
  expect(posted()[3]).toMatchObject({ callctrldata: '保存并继续' });
  expect(posted()[3]).not.toHaveProperty('sysbreakscriptitem_b');
});

test('materials that are missing are listed; the user may save all the same, once', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  const views = vi.spyOn(window.host!.webview, 'all').mockReturnValue([currentWindow()!]);
  const list = [{ WPName: '车削', Content: '未上料' }];
  const notice = `MaterialUseLayer2##SPLIT##${JSON.stringify(list)}`;
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: `ui.toast(${JSON.stringify(notice)})` }));
  await page.gonext();
  app.MessagePoll.TryRecSystemMessage();
  expect(page.materials).toEqual({ content: JSON.stringify(list), isQuestion: true });
  // The server may ask before it saves.
  vi.mocked(post).mockResolvedValueOnce(questionOf('s'));
  await page.dialogLoaderFail2Fun(1);
  await page.sureDelete();
  await page.save();
  expect(posted().map(({ callctrldata, SavePoint }) => [callctrldata, SavePoint])).toEqual([
    ['汇报下道工序', undefined],
    ['汇报下道工序', '1'],
    ['', '1'],
    ['保存并继续', undefined],
  ]);

  // The page above this one has the same question for the user.
  page.materials = undefined;
  views.mockReturnValue([currentWindow(), { isVisible: () => true }] as never);
  receive('pop-up-window', notice);
  expect(page.materials).toBeUndefined();
  receive('pop-up-window', 'MaterialUseLayer1##SPLIT##[]');
  expect(page.materials).toEqual({ content: '[]', isQuestion: false });
});

test('one further question follows a scan, however many pages run its script', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 });
  receive('scancallback', '');
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: `app.sendMessage('scancallback','')` }));
  scan('PG0000123');
  await vi.waitFor(() => expect(page.isCanGoCallBack).toBe(true));
  receive('scancallback', '');
  await page.ask({ event: 'Last' });
  expect(posted().map(({ callctrl, __billbackevent }) => callctrl ?? __billbackevent)).toEqual([
    undefined,
    'scanCallback',
    'Last',
  ]);
});

test('materials are loaded for what is reported, unless the server says no', async () => {
  const url = '../MaterialUse/Edit.ashx?wa=@[workassignId]&batch=@[BatchID]&piece=@[Piece]';
  const loading = { dbname: 'MaterialUseButton', value: '', url };
  const page = open({ dbname: 'workassignId', value: 12 }, { dbname: 'BatchID', value: 'A&B' }, loading);
  window.getShowMaterialUseButton!();
  expect(page.loaderButton).toEqual({ isLoaderShow: true, url });
  await page.clickLoader();
  expect(posted()[0]).toMatchObject({
    url: 'http://erp/MaterialUse/Edit.ashx?wa=12&batch=A%26B&piece=',
    workassignId: '12',
  });
  field(page, 'MaterialUseButton')!.value = 0;
  window.getShowMaterialUseButton!();
  expect(page.loaderButton.isLoaderShow).toBe(false);
});

test('the lines of a report have changed: its sums follow, and it stays', async () => {
  const page = open({ dbname: 'hgNum', value: 3 });
  const close = vi.spyOn(ui, 'close').mockReturnValue();
  const scripttext = `window.RefreshSum(4,3,1,0,'件',2);ui.close()`;
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext }));
  receive('scanfreportdetailcallback', '');
  await vi.waitFor(() => expect(page.detailInfo.sum).toBe('4.00件'));
  expect(posted()).toMatchObject([{ callctrl: 'refreshSum' }]);
  expect(close).not.toHaveBeenCalled();
});

test('a command that fails keeps no other from being carried out, and all know the declared values', () => {
  const page = open({ dbname: 'hgNum', value: 1 });
  vi.spyOn(app, 'sendMessage').mockImplementationOnce(() => {
    throw new Error('no storage');
  });
  const scripttext = `var __js_v_vr1=2;app.sendMessage('scancallback');HgAddOne(__js_v_vr1,'',0)`;
  page.loadRefreshData(answer({ scripttext }) as never);
  expect(field(page, 'hgNum')!.value).toBe('3');
});

test('a refusal of the next report ends it, and what is entered then is saved', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 }, quantity('20'));
  vi.spyOn(ui, 'close').mockReturnValue();
  vi.mocked(post)
    .mockResolvedValueOnce(answer({ scripttext: 'ui.toast("保存成功")' }))
    .mockRejectedValueOnce('没有下道工序');
  await page.gonext();
  expect(Number(field(page, 'hgNum')!.value)).toBe(0);
  field(page, 'hgNum')!.value = '3';
  vi.mocked(post).mockResolvedValue(answer({ scripttext: 'ui.toast("保存成功")' }));
  await page.topBarClick({});
  expect(saves()).toEqual(['1: 20', '1: 3']);
});

test('a report is saved though the next process that the server asks for got lost before', async () => {
  const page = open({ dbname: 'wpTitle', value: 1 }, quantity('20'));
  vi.spyOn(ui, 'close').mockReturnValue();
  vi.mocked(post)
    .mockRejectedValueOnce(new AxiosError('no network'))
    .mockResolvedValue(answer({ scripttext: 'ui.toast("保存成功")' }));
  await page.gotoNextProcess('汇报下道工序');
  await page.topBarClick({});
  expect(saves()).toEqual(['1: 20']);
});

// The page is about to close after this one.
test('whoever saves once stays or goes as the script of the answer says', async () => {
  open({ dbname: 'hgNum', value: 3, dbtype: 'number' });
  const close = vi.spyOn(ui, 'close').mockReturnValue();
  vi.mocked(post).mockResolvedValueOnce(answer({ scripttext: 'ui.close()' }));
  window.handleSaveOnce!({} as never);
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(posted()).toMatchObject([{ callctrl: 'handleSaveOnce', hgNum: '3.00' }]);
});
