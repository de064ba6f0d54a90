/*
 * Checks how PeriodPlan and its view draw groups, cards, replies and single fields, and what their
 * links and tools request. `open` mounts the page on a few groups, and `tableOf` builds the
 * one-row tables whose templates the cards are made from. Some tests read the drawn text, others
 * call the page's methods and look at the cards themselves.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { valueOf } from '@/shell/fake-post';
import type { Field, Group } from '@/shell/page-document';
import { openPlan, posted } from './fake-plan';
import { PeriodPlan } from './period-plan';
import PeriodPlanView from './PeriodPlanView.vue';
import { planText } from './plan-text';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
// An empty answer is the default, so clicks can finish in tests that queue none.
beforeEach(() => void posted.mockReset().mockResolvedValue({}));

const group = (caption: string, ...fields: Field[]): Group => ({ caption, visible: true, fields });
const open = (groups: Group[], version = '') =>
  openPlan(new PeriodPlan(), PeriodPlanView, { caption: '月计划详情', groups }, { version });

const tableOf = (id: string, cells: Record<string, string>, fields: object[], url = ''): Field => ({
  id,
  source: {
    type: 'table',
    table: {
      cols: Object.keys(cells).map((id) => ({ id })),
      rows: [Object.values(cells)],
      layout: { url, fields },
    },
  },
});

test('each group is drawn by its kind', async () => {
  const { text } = open([
    group(
      '基本信息',
      { caption: '日期', text: '2023-05-10' },
      { title: '电话', text: '1990000', dbtype: 'mobile' },
      { title: '客户', text: 'x', links: [{ title: '砚北机械', url: 'c.asp' }] },
      { title: '预算', text: '', dbtype: 'money', remark: '元' },
      { title: '说明', text: '<b>重点</b>', type: 'webbox' },
      { title: '原文', text: '<b>' },
      { title: '隐藏', text: 'x', type: 'hidden' },
      { title: '空', text: 'x', uitype: 'nullspace' },
    ),
    group(
      '产品明细',
      tableOf('@pro', { name: '轴承', num: '5' }, [
        { text: '{@name}' },
        { caption: '数量', text: '{@num}' },
        { caption: '头像', text: 'a.png' },
        { caption: '编号', text: '<i>A' },
      ]),
    ),
    { ...group('备注', { text: 'x' }), visible: false },
    group('', { text: 'x' }),
  ]);
  expect(await text()).toBe(
    '月计划详情 2023年 05月 基本信息 日期 2023-05-10 电话 1990000 客户 砚北机械 预算 0.00元 说明 重点 原文 <b> ' +
      '产品明细 轴承 编号 <i>A 5',
  );
});

test('what was talked about has its time, its colleagues and its buttons', async () => {
  // The comments of colleagues come as JSON inside a cell. Each row holds text, name and date, and
  // is drawn as name, date and text.
  const dp = JSON.stringify({
    source: {
      table: {
        rows: [
          ['跟紧', '李主管', '5-2'],
          ['好', '赵总', '5-3'],
        ],
      },
    },
  });
  const reply = tableOf('r', { date: '5-1', late: '逾期', intro: '<b>报价</b></b>', way: '电话', dp }, [
    { text: '{@date}' },
    { text: '{@late}' },
    { text: '{@intro}' },
    { caption: '方式', text: '{@way}' },
    { text: '添加点评', url: 'dp.asp', action: '{@_url}' },
    { text: '{@dp}' },
  ]);
  const { text, page } = open([group('洽谈进展', reply)]);
  expect(await text()).toBe(
    '月计划详情 洽谈进展 洽谈时间 5-1 逾期 洽谈内容 报价 方式 电话 添加点评 ' +
      '李主管 添加的点评 5-2 跟紧 赵总 添加的点评 5-3 好',
  );
  await page.toOtherPage(page.dealReplyMx(reply)[0]!.buttons[0]!);
  // A bare dp.asp is resolved against the folder of the page's own address, which ends in
  // plan/content.asp.
  expect(posted.mock.lastCall![0]).toMatch(/plan\/dp\.asp$/);
});

test('the rows of a list view open, and some of their cells', async () => {
  const list: Field = {
    type: 'listview',
    listview: {
      headers: [
        { dbname: 'id', mobileui: { linkurl: 'a.asp?ord=@id' } },
        { dbname: 'who', mobileui: { linkurl: 'b.asp?ord={@id}' } },
        { dbname: 'times' },
      ],
      vheaders: [
        [
          { text: '编号', colindex: 0 },
          { text: '人员', colindex: 1 },
          { text: '次数', colindex: 2 },
        ],
      ],
      rows: [['7', '王若溪', 0]],
      extinfos: { sign: 1 },
    },
  };
  // With the version net the page reads list views; planCards would otherwise look for a table and
  // find no rows.
  const { page, text } = open([group('参与人员', list)], 'net');
  expect(await text()).toBe('月计划详情 参与人员 编号 7 人员 王若溪 次数 0');
  const [card] = page.dealProductMx(list);
  expect(card!.sourceData.url).toBe('a.asp?ord=7');
  expect(card!.fields[1]).toMatchObject({ url: 'b.asp?ord=7', type: 'html' });
  await page.liClick(card!);
  // Making the cards has stored the list on the page, and the request takes its extinfos from
  // there.
  expect(valueOf('extinfos')).toBe('{"sign":1}');
});

test.each([
  ['@money', '收款记录', '收款状态'],
  ['@money', '', '回款状态'],
  ['@pay', '', '费用状态'],
  ['@invoice', '', undefined],
])('the status in the list %s of the group "%s" is the %s', (id, caption, word) => {
  const { page } = open([]);
  const rows = tableOf(id, { status: '已完成' }, [{ text: '{@status}' }]);
  const [card] = page.dealProductMx(rows, caption);
  expect(card!.fields.map(({ caption }) => caption)).toEqual(word ? [word] : []);
  expect(card!.headers).toEqual([]);
});

const options = ['A', 'B', 'C'].map((n, place) => ({ n, v: place + 1 }));

// Options count from 1, so 1,3 gives A,C and wins over the text x. A value of 0 is a real choice,
// not a missing one. A remark is added as a unit, but callbox=t is not.
test.each<[text: string, field: Field]>([
  ['0.00', { dbtype: 'money' }],
  ['0', { value: 0 }],
  ['A,C', { uitype: 'selectbox', value: '1,3', text: 'x', source: { options } }],
  ['B', { uitype: 'select', defaultVal: 2, source: { options } }],
  ['无', { uitype: 'select', value: 0, source: { options: [{ n: '无', v: 0 }] } }],
  ['5件', { text: '5', remark: '件' }],
  ['199', { text: '199', remark: 'callbox=t' }],
])('a field says %s', (text, field) => {
  expect(planText(field)).toBe(text);
});

// The remark would be the question, but PeriodPlan switches asking off, so the request goes out at
// once.
test('a tool runs without a question', async () => {
  const { page } = open([]);
  ui.confirm = vi.fn();
  await page.btnClick({ caption: '删除', url: 'delete.asp', remark: '删除？' });
  expect([posted.mock.calls.length, ui.confirm]).toEqual([1, ui.confirm]);
  expect(ui.confirm).not.toHaveBeenCalled();
});
