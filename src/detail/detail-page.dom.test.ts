/*
 * Checks the detail page by its state and by what it posts, without drawing its view. openDetail
 * starts a page on an invented bill, a test calls the page's methods as taps would, and posted,
 * the mock in place of post, gives the replies and records the requests. Page and mock are shared
 * through the window and the module, so they are renewed before each test. A test that needs
 * another bill opens one itself, which replaces the page in window.newApp.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { question } from '@/frame/fake-bill';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { runTool } from './bill-commands';
import { decisionOf } from './decision';
import type { DetailPage } from './detail-page';
import { listField, openDetail, posted } from './fake-detail';
import { groupKind } from './group-kinds';
import { lineForm } from './line-forms';

// Only post is replaced; the rest of the module stays real. vi.mocked in the helper merely casts
// the type, so posted has no mock methods without this call. Vitest hoists it above the imports,
// so the page's own modules get the mock too.
vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));

beforeEach(() => {
  // A reset also drops replies that were queued with a Once method and not used, which would
  // otherwise answer the next test.
  posted.mockReset();
  openDetail({});
});

const group = (title: string, fields: Field[] = [], more: Partial<Group> = {}): Group => ({
  title,
  visible: true,
  fields,
  ...more,
});
const answer = (caption: string): PageDocument => ({ header: {}, body: { bill: { caption } } });

// Neither title nor field is enough alone: 采购明细 gives lines with a list field under the caption
// 采购详情, but table with an istable field and no caption.
test.each<[kind: string, page: string, group: Group]>([
  ['lines', '采购详情', group('采购明细', [listField()])],
  ['products', '产品明细', group('产品明细', [listField()])],
  ['product', '质检详情', group('产品信息', [{ dbname: 'a' }])],
  ['list', '', group('工资明细', [listField()])],
  ['processes', '', group('工序', [listField()], { dbname: 'workflow3' })],
  ['approvals', '', group('审批记录', [listField()])],
  ['traces', '', group('来源', [listField()], { dbname: 'groupTab1' })],
  ['table', '', group('采购明细', [{ istable: 1 } as Field])],
  ['fields', '', group('基本信息', [{}, {}])],
])('a group is drawn as %s', (kind, page, record) => expect(groupKind(record, page)).toBe(kind));

// The value counts as well as the name: SeriNums with 1,2 is drawn as numbers, with a single 1 as
// text.
test.each<[form: string, field: Field]>([
  ['link', { links: [{ url: 'a' }], url: 'b' }],
  ['text', { uitype: 'billurllinkbox', url: 'b' }],
  ['phone', { dbname: 'my_lxfs' }],
  ['numbers', { dbname: 'SeriNums', value: '1,2' }],
  ['text', { dbname: 'SeriNums', value: '1' }],
])('a field is drawn as %s', (form, field) => expect(lineForm(field, openDetail({}).page)).toBe(form));

test('a bill begins with what was decided, about how much, and by whom', () => {
  const money = { caption: '金额', uitype: 'moneybox', value: 5, visible: true };
  const state = { caption: '审批状态', value: '审批中', visible: true };
  // The first two amounts must be passed over, one for being hidden and one for being empty, so
  // that only the third can match.
  const fields = [{ ...money, visible: false }, { ...money, value: '' }, money, state];
  const steps = listField(
    ['a', '2026-12-01', { title: '时间' }],
    ['b', '张三', { title: '人员' }],
    ['c', '同意', { title: '结果' }],
  );
  // This later row has no time and still waits, so the step expected below remains that of 张三.
  steps.listview!.rows.push(['', '李四', '待审批']);
  const { page } = openDetail({ groups: [group('基本信息', fields), group('审批记录', [steps])] });
  expect(decisionOf(page, fields)).toMatchObject({ amount: money, state, step: { handleUser: '(张三)' } });
  expect(decisionOf(page, [money])).toMatchObject({ amount: money, state: undefined });
  // A state with neither an amount nor an approval step is not worth a heading, so the result is
  // empty.
  expect(decisionOf(openDetail({}).page, [state])).toEqual({});
});

test('the bar has some tools, the foot another, and the state of an application is a stamp', () => {
  const { page } = openDetail({
    caption: '申请详情',
    uitype: 'bill.product.content',
    tools: [{ ico: 'edit' }, { ico: 'contractlist' }, { ico: 'contractbill', title: '加入' }],
    groups: [
      group('基本信息', [{ dbname: 'ApproveStatus', value: '审批中', visible: true }]),
      group('x', [], { visible: false }),
    ],
  });
  // The tool contractlist is left out of the bar too, not only the one that moves to the foot.
  expect(page.topbar.tools).toEqual([{ ico: 'edit' }]);
  expect(page.bottomBar[0]!.title).toBe('加入');
  expect(page.imgReflect(page.wState)).toBe('../assets/img/icons/under-approval.png');
  // The field came in visible; it is hidden once its value has become the stamp.
  expect(page.bill.groups![0]!.fields[0]!.visible).toBe(false);
  // The hidden group gets no entry. The number in the id isn't fixed, hence the pattern.
  expect(page.billNavs).toEqual([{ caption: '基本信息', id: expect.stringMatching(/^dbname_\d+$/) }]);
});

test('a page is asked for anew at its own address, and stays when nothing comes', async () => {
  const { page } = openDetail({ caption: 'A', tools: [{ ico: 'contractbill' }] }, {}, 'a.ashx?ord=1');
  // Set by hand, like the tool at the foot, as something that the new document has to clear.
  page.wState = 2;
  posted.mockResolvedValueOnce(answer('B')).mockResolvedValueOnce({ header: {}, body: {} });
  await page.billdoReresh();
  await page.billdoReresh();
  expect(posted.mock.calls.map(([url]) => url)).toEqual(Array(2).fill('http://erp/sysn/view/a.ashx?ord=1'));
  expect(lastRequest()).toMatchObject({ model: 'bill', action: 'init' });
  // B comes from the first reply; the second has no bill and changes nothing. B has no tools and
  // no approval, hence the empty foot and the 0.
  expect([page.topbar.topbarTitle, page.bottomBar, page.wState]).toEqual(['B', [], 0]);
});

test('a deleted bill isn’t asked for again while its page closes, whatever closes it', async () => {
  // Pages that have closed by now don't hold up those of other tests.
  vi.useFakeTimers({ now: Date.now() - 3_600_000 });
  const answers = [
    { message: { text: '删除成功', target: 'close' } },
    { callback: { scripttext: 'ui.toast("删除成功");app.RefreshPage();ui.close()' } },
    { callback: { scripttext: 'ui.Redirect("list.ashx")' } },
  ];
  for (const body of answers) {
    const { page } = openDetail({});
    const heard = vi.spyOn(app.MessagePoll, 'onPostMessage');
    posted.mockReset();
    posted.mockResolvedValue({ header: {}, body });
    // Puts the tool where a tap would have left it, so runTool can be called without the dialog.
    page.curData = { url: 'delete.ashx' };
    await runTool(page);
    // Fifteen rounds of 100 ms: messages are polled by hand, then the timers move on, so a refresh
    // would have time to be sent.
    for (let passed = 0; passed < 1500; passed += 100) {
      app.MessagePoll.TryRecSystemMessage();
      await vi.advanceTimersByTimeAsync(100);
    }
    // Shows that the refresh message did arrive; otherwise the single post below would prove
    // nothing.
    expect(heard).toHaveBeenCalledWith('onrefreshmessage', expect.anything());
    expect(posted).toHaveBeenCalledOnce();
    await vi.advanceTimersByTimeAsync(5000);
  }
  // Later tests wait on a real setTimeout and would hang under fake timers.
  vi.useRealTimers();
});

test('a tab is marked at once, and its document takes the place of the other', async () => {
  const tabs = [{ title: 'a', value: 'a.ashx' }, { title: 'b', value: 'b.ashx' }, { title: 'c' }];
  const base = group('', tabs, { dbname: 'base', visible: false });
  const { page } = openDetail({ caption: '产品追溯', groups: [base] });
  // The third tab has no address and is left out.
  expect(page.groups).toHaveLength(2);
  posted.mockRejectedValueOnce('a failure').mockResolvedValueOnce(answer('B'));
  // A tap on the current tab posts nothing. If it did, it would use up the failure, and the next
  // call would get B and stay on tab 1.
  await page.listTabChange(page.groups[0]!, 0);
  await page.listTabChange(page.groups[1]!, 1);
  expect(page.groupIndex).toBe(0);
  // Not awaited, so the index is checked while the reply is still on its way.
  const change = page.listTabChange(page.groups[1]!, 1);
  expect(page.groupIndex).toBe(1);
  await change;
  expect(posted.mock.lastCall![0]).toBe('http://erp/sysn/view/b.ashx');
  expect(page.qvml.body.bill!.caption).toBe('B');
});

test('only the document of the current tab is drawn, whatever comes late', async () => {
  const tabs = [
    { title: 'a', value: 'a.ashx' },
    { title: 'b', value: 'b.ashx' },
  ];
  const { page } = openDetail({
    caption: '产品追溯',
    groups: [group('', tabs, { dbname: 'base', visible: false })],
  });
  const [a, b] = page.groups as [Field, Field];
  const shown = () => [page.groupIndex, page.bill.caption];
  // Holds the reply to each request by the last six characters of its address, such as b.ashx, so
  // the test chooses the order of arrival. A newer request to the same address replaces the older
  // entry.
  const answers: Record<string, (caption?: string) => Promise<void>> = {};
  posted.mockImplementation(
    (url) =>
      new Promise((resolve, reject) => {
        answers[url.slice(-6)] = async (caption) => {
          if (caption) resolve(answer(caption));
          else reject(new Error('told'));
          // A timer runs after the pending promise steps, so the page has dealt with the reply
          // before the test looks.
          await new Promise((done) => void setTimeout(done));
        };
      }),
  );

  // The slow tab answers when the user has gone back, and the way back fails.
  void page.listTabChange(b, 1);
  void page.listTabChange(a, 0);
  await answers['b.ashx']!('B');
  await answers['a.ashx']!();
  // B came when tab 0 was current again and is not drawn; the failed request leaves the first
  // document in place.
  expect(shown()).toEqual([0, '产品追溯']);

  // The page's own document comes under the other tab: that one is fetched anew.
  void page.listTabChange(b, 1);
  await answers['b.ashx']!('B');
  void page.billdoReresh();
  await answers['x.ashx']!('A');
  expect(shown()).toEqual([1, 'B']);
  // The first request to this address is already settled, so B2 can only appear if the refresh has
  // sent another.
  await answers['b.ashx']!('B2');
  expect(shown()).toEqual([1, 'B2']);
});

test('a link opens its page, unless the user has no right to', async () => {
  const { page } = openDetail({});
  ui.toast = vi.fn();
  ui.CQVMLPageHandle = vi.fn();
  // Refusal comes as a number or as one of several strings; each of the five gives a toast and no
  // request.
  for (const hasPower of ['0', 0, 'none', '_none', 'false'])
    await page.toOtherPage({ url: 'a.ashx', hasPower });
  expect(ui.toast).toHaveBeenCalledTimes(5);
  await page.toOtherPage({});
  expect(posted).not.toHaveBeenCalled();
  posted.mockResolvedValue(answer('A'));
  // The address is resolved against that of the page: ../b.ashx from /sysn/view/ becomes
  // /sysn/b.ashx.
  await page.toOtherPage({ links: [{ url: '../b.ashx' }], hasPower: '1' });
  expect(ui.CQVMLPageHandle).toHaveBeenCalledWith(answer('A'), 'http://erp/sysn/b.ashx');
});

test('more about a row is asked for without the words of the page', async () => {
  const { page } = openDetail({});
  posted.mockResolvedValue(answer('A'));
  await page.viewDetails('sysa/sysn/b.ashx');
  expect(posted.mock.lastCall![0]).toBe('http://erp/sysn/b.ashx');
  expect(lastRequest()).not.toHaveProperty('model');
});

test('the address of more names values of the bill', async () => {
  const { page } = openDetail({ groups: [group('', [{ dbname: 'ord', value: 'a&b' }])] });
  posted.mockResolvedValue(answer('A'));
  // Each place is filled and encoded, a&b as a%26b, also when a name occurs twice; a name without
  // a field leaves nothing.
  await page.toMorePage({ url: 'a.ashx?x={@ord}&y={@ord}&z={@no}' });
  expect(posted.mock.lastCall![0]).toBe('http://erp/sysn/view/a.ashx?x=a%26b&y=a%26b&z=');
});

test('the way to an address begins at the command of its field', () => {
  const place = [
    { id: 'lng', text: '120.1' },
    { dbname: 'Latitude', value: '30' },
  ];
  const { page, asked } = openDetail({ groups: [group('', place)] });
  // Discards what was asked while the page opened, so the last check sees routes only.
  asked();
  const address = (command: string) => page.toSearchaddress({ htmlattrs: command, text: '一号路' });
  address('bill.action.searchaddress({@address},3,0,0)');
  // The odd bracket and the capital are accepted. The command gives longitude before latitude, and
  // values from fields stay strings, unlike the zeros above.
  address('bill.action.searchaddress((@Address},3,{@lng},{@lat})');
  // The first argument isn't the placeholder of the address, so no route is planned: three
  // commands, two routes.
  address('bill.action.searchaddress(alert(1),3,0,0)');
  expect(asked().map(([, route]) => JSON.parse(route as string))).toEqual([
    { address: '一号路', type: 3, lat: 0, lon: 0 },
    { address: '一号路', type: 3, lat: '30', lon: '120.1' },
  ]);
});

const layouts = (nshow: boolean) => ({
  header: {},
  body: { callback: { layouts: [{ fields: [{ nshow }] }] } },
});

test('all fields are asked for, and go again, also when the page comes anew', async () => {
  const { page } = openDetail({ groups: [group('a', [{ dbname: 'a' }])] }, {}, 'produceV2/a.ashx');
  posted.mockResolvedValueOnce(layouts(true)).mockResolvedValueOnce(layouts(false));
  await page.setMore();
  expect(posted.mock.lastCall![1]).toContain('ShowMoreFields');
  expect([page.setmoreStatus, page.bill.groups![0]!.fields[0]!.nshow]).toEqual([1, true]);
  await page.setMore();
  expect([page.setmoreStatus, page.bill.groups![0]!.fields[0]!.visible]).toEqual([0, false]);

  // Leaves all fields shown, so that the 0 at the end must come from the new document.
  posted.mockResolvedValueOnce(layouts(true)).mockResolvedValueOnce(answer('A'));
  await page.setMore();
  await page.billdoReresh();
  expect(page.setmoreStatus).toBe(0);
});

test('a bill is deleted when the user agrees', async () => {
  const { page } = openDetail({ caption: '供应商详情', groups: [group('', [{ dbname: 'a', value: 1 }])] });
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  page.topBarClick({ dbname: 'bill.dodelete', cmdkey: 'bill.dodelete', title: '删除', url: 'del.ashx' });
  expect(creatDialog.mock.lastCall![0].title).toBe('确定要删除当前内容吗？');
  // Drops the waiting tool, so agreeing afterwards has nothing to run.
  page.cancel();
  await page.sure();
  expect(posted).not.toHaveBeenCalled();

  page.topBarClick({ dbname: 'bill.dodelete', cmdkey: 'bill.dodelete', title: '删除', url: 'del.ashx' });
  await page.sure();
  // The key sent differs from that of the tool, and the pairs must match in full: field a of the
  // bill is not sent.
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/sysn/view/del.ashx',
    cmdkey: 'SysBillDelete',
    pairs: [['ClientHostUrl', expect.anything()]],
  });
});

const choice = { selectId: [5], selectData: [], selectName: [], datas: {} };
const fields = [{ id: 'level' }, { id: 'approver' }];

test.each<[what: string, run: (page: DetailPage) => unknown]>([
  ['a command', (page) => page.sure()],
  ['an approval', (page) => page.confirmSp(choice)],
  ['a product for a contract', (page) => page.addToContract({ url: 'add.ashx' })],
  ['a stage', (page) => page.toHandleStageExecution('a.asp')],
  ['a link', (page) => page.toOtherPage({ url: 'a.ashx' })],
  ['more about a row', (page) => page.viewDetails('a.ashx')],
])('the server may ask about %s first', async (_, run) => {
  const { page } = openDetail({});
  // Prepared for the row that calls sure; the panel below is for the approval.
  page.curData = { url: 'delete.ashx' };
  page.panelCallback({ header: {}, body: { panel: { groups: [{ fields }] } } });
  // The first reply asks a question under the key s. After consent the request goes out a second
  // time, with sysbreakscriptitem_s set to 1.
  posted.mockResolvedValueOnce(question('?', 's')).mockResolvedValueOnce({ header: {}, body: {} });
  ui.confirm = vi.fn().mockResolvedValue('confirm');
  await run(page);
  expect(posted).toHaveBeenCalledTimes(2);
  expect(valueOf('sysbreakscriptitem_s')).toBe('1');
});
