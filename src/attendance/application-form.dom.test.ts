/*
 * Tests the application form from opening to saving, with the requests to the server mocked. A
 * test opens a form with its own fields, queues the answers of the server, then acts as the user
 * would and looks at the fields, the last request and the messages shown. The mocks for requests
 * and messages are shared by all tests, so their calls are cleared before each one, and open also
 * drops answers left in the queue. Answers have to be queued after open for that reason.
 */
import { flushPromises } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import type { FieldControl } from '@/fields/field-control';
import { enterPage } from '@/fields/present-fields';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { CallbackRecord, Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { ApplicationForm } from './application-form';

// Vitest lifts this above the imports, so the form gets the mocked post too; the rest of the
// module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
const toast = vi.fn();
/**
 * -19 has to match the kind for which the checks before a save demand a number.
 */
const options = [
  { n: '请假', v: 1 },
  { n: '补卡', v: -19 },
];

function open(fields: Field[], url = 'http://erp/sysn/view/AddApply.ashx'): ApplicationForm {
  posted.mockReset();
  const page = new ApplicationForm();
  const groups = [
    { dbname: 'base', fields },
    { dbname: 'more', fields: [{ dbname: 'other', value: 1 }] },
  ];
  openEditor({ ui: { title: '考勤申请' }, groups }, { page, url });
  Object.assign(ui, { toast, close: vi.fn() });
  app.sendMessage = vi.fn();
  return window.newApp as ApplicationForm;
}
beforeEach(() => vi.clearAllMocks());

const answer = (callback: CallbackRecord) => ({ header: {}, body: { callback } });
const save = { dbname: 'save', title: '保存' };
/**
 * Searches anew at each call, so a test sees the object that is in the form now, should an answer
 * have replaced it.
 */
const field = (page: ApplicationForm, name: string) =>
  page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name)!;

test('what the user has emptied stays empty; all else falls back to its default', async () => {
  const page = open([
    { dbname: 'Reason', uitype: 'textarea', defvalue: '事假' },
    { dbname: 'Place', uitype: 'textarea', value: '', defvalue: 3 },
    { dbname: 'Whenlong', value: '5', defvalue: '8' },
    { dbname: 'IsLoop', value: 0 },
  ]);
  // Emptied after the form has opened, so this "" is the user's and stays. Place came with "" and
  // gets its default 3.
  field(page, 'Reason').value = '';
  posted.mockResolvedValue(answer({}));
  await page.topBarClick(save);
  // Whenlong goes out with its default "8" although it came with "5". IsLoop has no default, and
  // its 0 is sent like any other value.
  expect(lastRequest()).toMatchObject({
    cmdkey: 'SysBillSave',
    values: { Reason: '', Place: 3, Whenlong: '8', IsLoop: 0 },
  });
  // It has a value, but lies in the second group.
  expect(lastRequest().values).not.toHaveProperty('other');
});

const kind = (value: number): Field => ({
  dbname: 'ApplyType',
  uitype: 'selectbox',
  value,
  source: { options },
});
const date = (dbname: string, value: string): Field => ({
  dbname,
  title: dbname,
  uitype: 'datebox',
  value,
  notnull: 1,
});
const required = (uitype: string): Field => ({ dbname: 'x', title: '次数', uitype, notnull: 1 });

// Each case gives the fields and the message expected, or undefined where the save goes through.
// As text, "2026-5-9" would come after "2026-05-09", so the last case holds only if the two are
// compared as dates.
test.each([
  ['a required text', [required('textbox')], '次数不可为空'],
  ['a choice, which 0 is not', [{ ...required('selectbox'), value: 0 }], '次数不可为空'],
  ['a number, for the kind that counts', [kind(-19), required('intbox')], '次数不可为空'],
  ['no number for other kinds', [kind(1), required('intbox')], undefined],
  [
    'dates in their order',
    [date('StartDate', '2026-5-10'), date('EndDate', '2026-05-09')],
    'StartDate不能大于EndDate',
  ],
  ['dates that may be equal', [date('StartDate', '2026-5-9'), date('EndDate', '2026-05-09')], undefined],
])('a save asks for %s', async (_, fields, problem) => {
  const page = open(fields);
  posted.mockResolvedValue(answer({}));
  await page.topBarClick(save);
  expect(toast.mock.calls).toEqual(problem ? [[problem]] : []);
  // A problem stops the save before anything is sent.
  expect(posted).toHaveBeenCalledTimes(problem ? 0 : 1);
});

test('the kind decides which fields there are, from the start where the address names one', async () => {
  posted.mockReset();
  const callback = [{ procname: 'KindChanged' }];
  const page = open([
    { ...kind(1), callback },
    { dbname: 'Leave', visible: false },
    { dbname: 'Place', visible: true },
  ]);
  // The answer changes fields in two ways: the layout only hides Place, while the new bill brings
  // a whole field for Leave, whose default then fills both value and text.
  posted.mockResolvedValueOnce(
    answer({
      layouts: [{ fields: [{ dbname: 'Place', nshow: false }] }],
      newbill: { groups: [{ fields: [{ dbname: 'Leave', visible: true, value: '', defvalue: '年假' }] }] },
    }),
  );
  const place = field(page, 'Place');
  await page.applyCallback({ callback, dbname: 'ApplyType', v: 1 });
  expect(lastRequest()).toMatchObject({
    model: 'Bill',
    cmdkey: 'SYSBillFieldCallBack',
    cmdtxt: 'KindChanged',
  });
  expect(JSON.parse(valueOf('__RealDomJSON') as string)).toMatchObject({ ID: 'ApplyType', Value: 1 });
  expect(field(page, 'Leave')).toMatchObject({ visible: true, value: '年假', text: '年假' });
  // The layout changes the field in place, so the object taken before the answer shows it too.
  expect([field(page, 'Place') === place, place.visible]).toEqual([true, false]);
  field(page, 'Leave').value = '';
  expect(page.getCommitParams(save).datas).toContainEqual({ id: 'Leave', val: '' });

  posted.mockResolvedValue(answer({}));
  open([{ ...kind(1), callback }], 'http://erp/sysn/view/AddApply.ashx?OnlyID=1');
  await flushPromises();
  // open has reset the count, so this one request is the callback of the kind, sent without any
  // choice by the user.
  expect(posted).toHaveBeenCalledTimes(1);
});

test('a number that starts with 0 is missing until the user or the server has entered one', async () => {
  const page = open([kind(-19), required('intbox')]);
  const count = () => field(page, 'x');
  // Tells whether a save was refused. Taking the messages out of the list keeps them from counting
  // for the next save.
  const asked = async () => {
    await page.topBarClick(save);
    return toast.mock.calls.splice(0).length > 0;
  };
  const answerWith = (value: string | number) =>
    page.updateBillDatasToApplyType(answer({ newbill: { groups: [{ fields: [{ ...count(), value }] }] } }));
  posted.mockResolvedValue(answer({}));
  // The input writes it, and tells of it when it is left.
  count().value = '0';
  await page.takeTyped(count());
  expect(await asked()).toBe(true);
  // The text "0" from the server doesn't count as entered; the number 0 further down does.
  answerWith('0');
  expect(await asked()).toBe(true);
  // The same call to takeTyped now counts as the user's entry, because it comes between entering
  // the field's page and leaving it.
  const leave = enterPage({ datas: count(), element: document.body } as unknown as FieldControl);
  await page.takeTyped(count());
  leave();
  expect(await asked()).toBe(false);
  // An empty answer undoes the entry, so a 0 written afterwards is missing again.
  answerWith('');
  count().value = '0';
  expect(await asked()).toBe(true);
  answerWith(0);
  expect(await asked()).toBe(false);
});

const made = (place: string) =>
  answer({
    newbill: {
      groups: [
        {
          fields: [
            { dbname: 'Reason', uitype: 'textarea', defvalue: '事假' },
            { dbname: 'Place', uitype: 'textarea', value: place },
            { dbname: 'Leave', uitype: 'selectbox', defvalue: '年假' },
          ],
        },
      ],
    },
  });

test('a text that was typed before the first answer stands, unless the server has another answer to it', async () => {
  const callback = [{ procname: 'KindChanged' }];
  const texts = ['Reason', 'Place', 'Leave'];
  const page = open([
    { ...kind(1), callback },
    ...texts.map((dbname) => ({ dbname, uitype: dbname === 'Leave' ? 'selectbox' : 'textarea' })),
  ]);
  posted.mockResolvedValueOnce(made('')).mockResolvedValueOnce(made('苏州市'));
  const change = page.applyCallback({ callback, dbname: 'ApplyType', v: 1 });
  // Runs before the first answer is taken in, since nothing has been awaited since the callback
  // began.
  for (const name of texts) field(page, name).value = field(page, name).text = '苏州';
  const reason = field(page, 'Reason');
  await change;
  expect(posted).toHaveBeenCalledTimes(2);
  // Reason keeps the typed text over its default, Place takes the other text of the second answer,
  // and Leave, a choice and no text, gets its default.
  expect(texts.map((name) => field(page, name).value)).toEqual(['苏州', '苏州市', '年假']);
  // Who is still typing goes on.
  expect(field(page, 'Reason')).toBe(reason);
});

test('approvers are chosen, and the lists hear of the application', async () => {
  const page = open([{ dbname: 'Reason', value: '病假' }]);
  const layer = {
    groups: [
      {
        fields: [
          { dbname: 'approver', uitype: 'selectbox' },
          { dbname: 'level', value: 1 },
        ],
      },
    ],
    commandbuttons: [{ dbname: 'bill.dosave', title: '提交' }],
  };
  // An answer with a layer doesn't end the save: the form first shows it to have an approver
  // chosen.
  posted.mockResolvedValueOnce(answer({ newbill: { layers: [layer] } }));
  await page.topBarClick(save);
  expect([page.showSpLayer, page.layerData.isRadio]).toEqual([true, true]);

  // The semicolon inside the quotes must not split the script: the message is expected whole
  // below.
  posted.mockResolvedValueOnce(
    answer({ scripttext: 'ui.toast("提交成功;请等待");app.RefreshPage("opener")' }),
  );
  page.confirmSp({
    selectData: [{ n: '李经理', v: 7 }],
    selectId: [7],
    selectName: ['李经理'],
    datas: page.layerData,
  });
  // confirmSp isn't awaited, so its request and the script in the answer are given time to finish
  // here.
  await flushPromises();
  // The fields of the form and those of the layer go out together, with the chosen id 7 as text.
  expect(lastRequest().values).toMatchObject({ Reason: '病假', approver: '7', level: 1 });
  expect([toast.mock.calls, page.showSpLayer]).toEqual([[['提交成功;请等待']], false]);
  expect(app.sendMessage).toHaveBeenCalledWith('onRefreshMessage');
  expect(ui.close).toHaveBeenCalled();
});
