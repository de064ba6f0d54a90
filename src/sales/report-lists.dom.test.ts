import { beforeEach, expect, test, vi } from 'vitest';
import { listHooks } from '@/cards/list-script';
import { type FakeList, listOf, openList, posted, rowOf, summary } from '@/list/fake-list';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

/** Opens a list of one row. */
async function open(
  cells: Parameters<typeof rowOf>[0],
  options?: Parameters<typeof openList>[1],
): Promise<FakeList & { card: ReturnType<typeof summary> }> {
  const opened = openList(Promise.resolve(rowOf(cells)), options);
  await vi.waitFor(() => expect(opened.page.list).toHaveLength(1));
  return { ...opened, card: summary(opened.page.list[0]!) };
}

const opens = (linkurl: string) => ({ mobileui: { linkurl } });

/** A quotation of which this says how it is approved. */
async function quotationWith(approval: string) {
  const { card } = await open({
    0: ['主题', '报价1', opens('details?ord={@c0}')],
    1: ['人员', '张三', opens('staff')],
    2: ['客户', '岫川', opens('customer?name={@c2}')],
    5: ['状态', '待审批|已发送'],
    7: ['审批', approval],
  });
  return card;
}

const linkNamed = (text: string) =>
  `<a onclick="event.stopPropagation();app.OpenUrl('approve.ashx?ord=1&amp;a=2',1,'x')"> ${text} </a>`;

test('a quotation has a button where it can be approved', async () => {
  await import('./scripts/view/sales/price/pricemobilelist');
  expect(await quotationWith(linkNamed('审批'))).toEqual({
    titles: ['报价1', '张三'],
    status: ['待审批 ing', '已发送 success'],
    lines: { 客户: '岫川' },
    buttons: [['审批', 'approve.ashx?ord=1&a=2']],
    url: 'details?ord=报价1',
  });
  const details = linkNamed('详情');
  expect(await quotationWith(details)).toMatchObject({ lines: { 审批: details }, buttons: [] });
  expect(await quotationWith('审批')).toMatchObject({ lines: { 审批: '审批' }, buttons: [] });
  expect((await quotationWith('')).lines).not.toHaveProperty('审批');
});

test('a contract is chosen with its row as it came; its status is read without markup', async () => {
  await import('./scripts/view/sales/contract/contractsimplelist_mobile');
  const { page, card, effects } = await open(
    {
      0: ['', 7],
      1: ['主题', '合同1'],
      2: ['金额', 0],
      6: ['状态', '已<b style="color:red">完成</b>|未发货换货中'],
      7: ['人员', '张三'],
    },
    { url: 'http://erp/list.ashx?cbName=chosen' },
  );
  expect(card).toMatchObject({
    titles: ['合同1', '张三'],
    status: ['已完成 success', '未发货换货中 ing'],
    lines: { 金额: '' },
  });
  page.liClick(page.list[0]!);
  const row = expect.arrayContaining([7, '合同1']);
  expect(effects()).toMatchObject([['message', 'chosen', { sourceData: { row } }], ['close']]);
});

/** The work on a stage, of which this says what can be done. */
const workWith = (action: string, link?: string, ui = {}) =>
  open(
    {
      0: ['主题', '<b>拜访</b>', link ? opens(link) : {}],
      1: ['进度', 0.5, { uitype: 'progressbar' }],
      3: ['计划', '计划时间： 2024-06-07'],
      4: ['状态', '执行中'],
      5: ['剩余天数', 0],
      6: ['操作', action],
      7: ['编号', 12, { dbname: 'logid' }],
    },
    { report: { listview: { ...listOf([]), ...ui } } },
  );

test('the work on a stage is executed, audited or started', async () => {
  await import('./scripts/view/sale/chance/procnodelist');
  const { page, card } = await workWith('<a> 执行 </a>', 'stage.ashx?log=@LogID');
  expect(card).toEqual({
    titles: ['<b>拜访</b>'],
    status: ['执行中 ing'],
    lines: { 进度: '0.5', 计划: '2024-06-07', 剩余天数: '0', 编号: '12' },
    buttons: [['执行', 'ProcNode.ashx?ord=12&jhtype=0']],
    url: 'stage.ashx?log=12',
  });
  expect(page.list[0]).toMatchObject({
    headers: [{ type: 'html' }],
    fields: [{ uitype: 'progressbar' }, {}, {}, {}],
    buttons: [{ caption: '操作' }],
  });

  const ofList = await workWith('审核', '', { ui: { mobilerowurl: 'row?a=@logid' } });
  expect(ofList.card).toMatchObject({
    url: 'row?a=12',
    buttons: [['审核', 'ProcNode.ashx?ord=12&jhtype=1']],
  });
  expect((await workWith('查看')).card.buttons).toEqual([]);

  const waiting = await workWith('启动');
  const creatDialog = vi.fn();
  waiting.page.$refs.dialog = { creatDialog } as never;
  void waiting.page.toOtherPage(waiting.page.list[0]!.buttons[0]!);
  expect(creatDialog).toHaveBeenCalledWith(
    expect.objectContaining({
      title: '确定启动此工作？',
      urlSp: 'http://erp/sysn/view/list.ashx',
      params: { __msgid: 'InitLog', logid: 12 },
    }),
  );
});

test('in English, work is executed by the word of either language', async () => {
  await import('./scripts/view/sale/chance/procnodelist');
  const { page } = await workWith('执行');
  expect(page.list[0]!.buttons).toHaveLength(1);
  window.loadInternationalWord = (text) => (text === '执行' ? 'Execute' : text);
  for (const word of ['执行', 'Execute']) {
    await listHooks().dealPageData!(rowOf({ 6: ['操作', word] }), page);
    expect(page.list[0]!.buttons).toMatchObject([{ text: word }]);
  }
});
