/*
 * Checks DayPlan together with its view, by the text that a reader would see and by the requests
 * that go out. `open` mounts a page on a made-up document, while `answer` and `holdAnswer` queue
 * what the mocked `post` gives back. An answer therefore has to be queued before the click that
 * asks for it. Queued answers are used up in the order of the requests, which the tests of late
 * answers build on.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { RowTable } from '@/cards/card';
import { lastRequest } from '@/shell/fake-post';
import { isOnWay } from '@/shell/leaving';
import type { Cell, Field, Group, PageDocument } from '@/shell/page-document';
import { DayPlan } from './day-plan';
import DayPlanView from './DayPlanView.vue';
import { holdAnswer, host, openPlan, posted } from './fake-plan';

// Only `post` is replaced; the rest of the module stays real. Vitest lifts this call above the
// imports, so that `posted` in fake-plan is the same mock.
vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
// Drops answers that a test has queued but not used. Without `void` the hook would return the
// mock, which is a function, and Vitest would call it as a cleanup after the test.
beforeEach(() => void posted.mockReset());

const line = (caption: string, text: string, more: Partial<Field> = {}): Field => ({
  caption,
  text,
  ...more,
});
const group = (caption: string, ...fields: Field[]): Group => ({ caption, fields });
/**
 * Makes one row at most. Without cells the table has no rows, while a single 0 is still a cell and
 * gives the row [0].
 */
const table = (url: string, ...row: Cell[]): Field => ({
  source: { type: 'table', table: { rows: row.length ? [row] : [], layout: { url } } },
});

/**
 * The order counts: DayPlan reads the status from the seventh field of the first group, so 状态 must
 * stay seventh and this group must come first. 开始 is known as the start by its id alone, and 执行人员
 * is left out because its text is empty.
 */
const base = group(
  '基本信息',
  line('指派人员', '王若溪'),
  line('执行人员', ''),
  line('开始', '2023-05-01 09:00', { id: 'date1' }),
  line('截止时间', '2023-05-02 18:30'),
  line('重要级别', '紧急'),
  line('部门', '采购部'),
  line('状态', '已延误'),
);
/**
 * Four fields make one review, since getMapping cuts by fours. The six fields in the first test
 * become one review of four and one of two.
 */
const review = (text: string) => [
  line('评定内容', text),
  line('评定时间', '5-3'),
  line('评定人', '赵总'),
  line('职务', '总经理'),
];

const open = (groups: Group[], tools = [{ caption: '点评', url: 'review.asp' }]) =>
  openPlan(new DayPlan(), DayPlanView, { caption: '日计划详情', groups, tools });

const answer = (body: object, header = {}) =>
  posted.mockResolvedValueOnce({ header: { status: 0, ...header }, body } as PageDocument);

test('a plan stands in its blocks, whatever the order of its groups', async () => {
  const { text, page } = open([
    base,
    group('领导评定', ...review('<img src="/a.png">好'), ...review('<img src="b.png">').slice(0, 2)),
    group('关联客户', table('c.asp?ord={@ord}', '7', '砚北机械')),
    { ...group('', line('', '<b>拜访</b>')), title: '计划内容' },
    group('当天总结', line('', '顺利')),
    group('完成情况', table('', '一半')),
    group('附件', line('', '不显示')),
  ]);
  // From 09:00 to 18:30 on the next day is one day, 9 hours and 30 minutes. No block asks for 附件,
  // so it is not shown.
  expect(await text()).toBe(
    '日计划详情 点评 指派人员 王若溪 计划内容 拜访 2023-05-01 周一 09:00 1天9小时30分 2023-05-02 周二 18:30 ' +
      '重要级别 紧急 完成情况 一半 当天总结 顺利 关联客户 砚北机械 ' +
      '领导评定 评定人 赵总 总经理 评定内容 好 评定时间 5-3 评定内容 评定时间 5-3',
  );
  expect(document.querySelector('.plan-dot')!.className).toContain('plan-delayed');
  const pictures = Array.from(document.querySelectorAll('.plan img'), (picture) =>
    picture.getAttribute('src'),
  );
  // With or without a leading slash, a picture is taken from the server's root and not from the
  // host's folder /sysa.
  expect(pictures).toEqual(['http://erp/a.png?MobTaken=s1', 'http://erp/b.png?MobTaken=s1']);

  // A private script may show something else.
  expect(page.fiveA).toMatchObject([{ caption: '当天总结', subArr: { text: '顺利' } }]);
  page.fiveA = page.senveA = [];
  // The pattern ends at 一半, so the related customer has to go as well, although sixA still holds
  // it.
  expect(await text()).toMatch(/完成情况 一半$/);
});

test('what a plan lacks leaves its place empty; a linked record opens', async () => {
  const { text, page } = open([
    group('基本信息', line('截止时间', '2023-05-02')),
    group('计划内容', line('', '盘点')),
    group('完成情况', table('', 0)),
    group('关联项目', table('p.asp?ord={@ord}&x=1', '7', 'P')),
  ]);
  expect(await text()).toBe('日计划详情 点评 计划内容 盘点 2023-05-02 周二 完成情况 0');
  // A layout without a url gives an empty path, and then nothing is requested.
  await page.toOtherPage({ layout: {}, rows: [['7']] });
  expect(posted).not.toHaveBeenCalled();
  answer({ bill: {} });
  await page.toOtherPage(page.sixA[0]!.subArr as RowTable);
  expect(posted.mock.lastCall![0]).toBe(`${host}/p.asp?ord=7`);
  expect(ui.CQVMLPageHandle).toHaveBeenCalledWith(expect.anything(), `${host}/p.asp?ord=7`);
});

test('a tool asks first; its answer closes the page, prints or opens another', async () => {
  const { page, sent, asked } = open([base]);
  const remove = { caption: '删除', url: 'delete.asp?ord=1', cmdkey: 'bill.dodelete', remark: '删除？' };
  ui.confirm = vi.fn().mockResolvedValueOnce('cancel').mockResolvedValue('confirm');
  await page.btnClick(remove);
  expect(posted).not.toHaveBeenCalled();

  const removal = holdAnswer();
  // Not awaited here, as it ends only after the held answer has been settled below.
  const removed = page.btnClick(remove);
  // Who goes back now waits for the answer, so that the list behind has it, too.
  await vi.waitUntil(isOnWay);
  removal.fail();
  await removed;

  answer({ callback: { scripttext: '<page>' } }, { pagesign: 'apptemplateprint1' });
  await page.btnClick(remove);
  // The key bill.dodelete is posted under the name that app.actionReflect has for it.
  expect(lastRequest()).toMatchObject({
    cmdkey: 'SysBillDelete',
    pairs: [['ClientHostUrl', expect.anything()]],
  });
  expect(asked()).toContainEqual(['templatePrint', '<page>']);
  expect(sent()).toEqual(['onRefreshMessage']);

  answer({ message: { text: '删除完成' } });
  await page.btnClick(remove);
  expect(ui.success).toHaveBeenCalledWith('删除完成');

  // Long ago, so that the pages of other tests don't wait for this one to close.
  vi.useFakeTimers({ now: 0 });
  answer({ message: { text: '删除成功', target: 'close' } });
  ui.close = vi.fn();
  await page.btnClick(remove);
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  // The first message was checked above. In the closing step refreshPlan goes out before
  // onRefreshMessage.
  expect(sent().slice(1)).toEqual(['refreshPlan', 'onRefreshMessage', 'onRefreshMessage']);
  expect(ui.close).toHaveBeenCalledTimes(1);
});

// An empty problem stands for fields that may be sent. An empty number passes although it is
// required; an empty text does not.
test.each<[problem: string, fields: Field[]]>([
  ['主题不可为空', [{ uitype: 'textbox', title: '主题' }]],
  ['', [{ uitype: 'textbox', title: '主题', text: 'x' }]],
  ['', [{ uitype: 'intbox', title: '数量' }]],
  [
    '开始不能大于结束',
    [
      { uitype: 'datebox', dbname: 'StartDate', title: '开始', value: '2023-05-02' },
      { uitype: 'datebox', dbname: 'EndDate', title: '结束', value: '2023-05-01' },
    ],
  ],
])('a command is kept back: %s', (problem, fields) => {
  const { page } = open([
    group('基本信息', ...fields.map((one) => ({ ...one, notnull: 1, visible: true }) as Field)),
  ]);
  expect(page.commitBillVeriffields()).toBe(!problem);
  if (problem) expect(ui.toast).toHaveBeenCalledWith(problem);
});

/**
 * The first tool gives the address for saving, and the id of the first field is the name under
 * which the text is posted.
 */
const form = { bill: { tools: [{ url: 'save.asp' }], groups: [{ fields: [{ id: 'intro' }] }] } };

test('a review is posted with its form, and is there again when it is not saved', async () => {
  const { page, sent, told } = open([base]);
  const [tool] = page.topbar.tools;
  const sheet = holdAnswer();
  const opening = page.btnClick(tool!);
  expect([page.isDp, page.btnDialogtitle]).toEqual([true, '点评']);
  await page.confirmbtn();
  expect(page.suffix).toBe('内容不能为空');
  page.dpmsg = '好';
  // The form is still held back, so there is nowhere to save to yet; the dialog stays open with
  // its text.
  await page.confirmbtn();
  expect([page.isDp, await told()]).toEqual([true, '保存失败']);
  sheet.come(form);
  await opening;

  // A friendly text is not enough to count as saved: this answer lacks the `wait` that the last
  // one has.
  answer({ message: { text: '保存成功' } });
  const saving = page.confirmbtn();
  // Looked at before the answer comes: the dialog closes and empties at once, and is filled again
  // only on failure.
  expect([page.isDp, page.dpmsg]).toEqual([false, '']);
  await saving;
  expect([page.isDp, page.dpmsg, await told()]).toEqual([true, '好', '保存失败']);

  // A lost connection brings the text back too, but without a message of its own.
  posted.mockRejectedValueOnce(new Error('offline'));
  await page.confirmbtn();
  expect([page.isDp, page.dpmsg, await told()]).toEqual([true, '好', undefined]);

  answer({ message: { text: '保存成功', wait: '200' } });
  await page.confirmbtn();
  expect([page.isDp, sent()]).toEqual([false, ['onRefreshMessage']]);
  expect(lastRequest()).toEqual({
    url: `${host}/save.asp`,
    options: expect.anything(),
    model: 'bill',
    action: 'init',
    session: 's1',
    pairs: [['intro', '好']],
    values: { intro: '好' },
  });
});

test('a review that fails leaves the one that was opened meanwhile alone', async () => {
  const { page } = open([base]);
  answer(form);
  await page.btnClick({ caption: '点评', url: 'a.asp' });
  page.dpmsg = '一';
  const save = holdAnswer();
  const saving = page.confirmbtn();
  // Queued after the held answer, so the save takes that one and the second tool gets this empty
  // body.
  answer({});
  await page.btnClick({ caption: '总结', url: 'b.asp' });
  save.fail();
  await saving;
  expect([page.isDp, page.dpmsg, page.btnpageobj]).toEqual([true, '', {}]);
});

/**
 * The word stands in both title and content, so the text shows which answer won.
 */
const plan = (word: string) => ({ bill: { caption: word, groups: [group('计划内容', line('', word))] } });

test('the plan is renewed when others tell of changes; an old answer replaces no newer one', async () => {
  const { page, text } = open([base]);
  const [before, now] = [holdAnswer(), holdAnswer()];
  const renewed = [page.renewData(), page.renewData()];
  expect(page.topbar.tools).toEqual([]);
  // The later request is answered first. The older answer comes after it and must not overwrite
  // it.
  now.come(plan('新'));
  before.come(plan('旧'));
  await Promise.all(renewed);
  expect(await text()).toBe('新 计划内容 新');
});
