/*
 * Opens a list page with one row, taps its card or buttons, and compares the requests sent and the
 * effects on the app. The function that posts is mocked: replies are queued before the tap and
 * used up in order, so a test has to queue them in the order in which the page asks. `openCard`
 * gives the page, its card and a spy for the dialogs, while `answer`, `done` and `script` build
 * the documents of the server. `effects()` gives only what has happened since it was last called,
 * so each call also clears the way for the next step.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CardItem, ListCard } from '@/cards/card';
import { listScript } from '@/cards/list-script';
import { TopBar } from '@/frame/top-bar';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { isOnWay } from '@/shell/leaving';
import { currentWindow } from '@/shell/surface';
import type { Cell, PageDocument } from '@/shell/page-document';
import { listOf, openList, posted } from './fake-list';

// Replaces `post` alone and keeps the rest of the module. Vitest moves this call above the
// imports, so the page gets the mock too.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/**
 * Lives outside the hook so that it only grows: each test starts 100,000 ms after the start of the
 * one before.
 */
let now = Date.now();

beforeEach(() => {
  // Long after the last test, whose page may have been closing.
  vi.useFakeTimers({ now: (now += 100_000) });
  // Also drops replies that a test has queued but not used, which the next one would otherwise
  // receive.
  posted.mockReset();
});
afterEach(() => {
  vi.useRealTimers();
  // These are left on `window` by scripts, by the page or by a test, and would change where the
  // buttons of the next test go.
  for (const hook of ['buttonRequest', 'dealButtons', 'dealPageData1', 'msgData', 'buttonConfirmData']) {
    delete (window as unknown as Record<string, unknown>)[hook];
  }
});

const columns = [
  { dbname: 'title', title: '主题', mobileui: { linkurl: 'order.ashx?ord={@ord}', linkpower: 'power' } },
  ...['ord', 'power', 'ptype'].map((dbname) => ({ dbname })),
];

/** Opens a list with one row and gives its card. */
async function openCard(cells: Cell[] = ['a', 7, 1], options: Parameters<typeof openList>[1] = {}) {
  // Opening the list uses up one post, which the counts of calls below include.
  const list = openList(listOf([cells], columns, { page: { recordcount: 1, pagecount: 1 } }), options);
  await vi.advanceTimersByTimeAsync(0);
  const dialog = { creatDialog: vi.fn() };
  // Both dialogs share one spy that only records what it is asked. It keeps no title or address,
  // so tests copy these over before they agree.
  list.page.$refs.dialog = list.page.$refs.deleteDialog = dialog;
  return { ...list, card: list.page.list[0]!, ask: dialog.creatDialog };
}

const answer = (body: PageDocument['body']): PageDocument => ({ header: { status: 0 }, body });
const done = (text = '操作成功', more = {}) => answer({ model: 'message', message: { text, ...more } });
const script = (scripttext: string) => answer({ callback: { scripttext } });

test('a tap opens the document of the row, unless the user may not see it', async () => {
  const { page, card, effects } = await openCard();
  posted.mockResolvedValueOnce(answer({ model: 'bill' }));
  await page.liClick(card);
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/sysn/view/order.ashx?ord=7',
    model: 'report',
    action: 'init',
  });
  expect(effects()).toEqual([['page', 'http://erp/sysn/view/order.ashx?ord=7']]);

  // All of these mean that there is no permission, including the texts "false" and "0", which
  // JavaScript takes for true.
  for (const power of [false, 'false', '_none', 0, '0']) {
    card.sourceData.hasPower = power;
    await page.liClick(card);
    expect(effects()).toEqual([['toast', '无详情查看权限']]);
  }
  listScript({ hooks: { dealPageData1: true } });
  // The fourth cell is `ptype`. `hasPower` is still "0" from the loop, yet with this hook the tap
  // does not even give the toast.
  card.sourceData.row = ['a', 7, 0, 1];
  await page.liClick(card);
  expect(effects()).toEqual([]);
});

test.each([
  ['cbName=link1', [['message', 'link1', { cbModel: 'listCb' }], ['close']]],
  ['selectBjCb=part1', [['message', 'part1', { headers: [{ text: 'a' }] }], ['close']]],
  ['a=1&fromPage=native&attendance=report', [['close']]],
])('a list opened with %s answers with the card, once', async (query, effects) => {
  const list = await openCard(undefined, { url: `http://erp/sysn/view/list.ashx?${query}` });
  await list.page.liClick(list.card);
  // The second tap must add no effect: the callback is sent and the page closed just once.
  await list.page.liClick(list.card);
  expect(list.effects()).toMatchObject(effects);
});

test('a project is handed over only when the server has linked it', async () => {
  const url = 'http://erp/sysn/view/list.ashx?onlytype=1&fromprice=31&cbName=link1';
  const { page, card, effects } = await openCard(undefined, { url });
  // The first question is declined and the later ones are agreed to, unless a test step queues
  // another answer.
  const confirm = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValue('confirm');
  posted.mockResolvedValueOnce('该项目已关联其他报价');
  await page.liClick(card);
  expect(confirm).toHaveBeenCalledWith('该项目已关联其他报价', expect.anything());
  // The first reply answers the check, the second the saving of the link, which fails here.
  posted.mockResolvedValueOnce('OK').mockRejectedValueOnce('refused');
  const linking = page.liClick(card);
  // Who goes back at once stays to read why.
  expect(isOnWay()).toBe(true);
  await linking;
  confirm.mockResolvedValueOnce('cancel');
  // The check passes, but the server asks while saving, and the user declines.
  posted.mockResolvedValueOnce('OK').mockResolvedValueOnce(question);
  await page.liClick(card);
  // Neither the declined warning, nor the failed saving, nor the declined question may tell the
  // form or close the page.
  expect(effects()).toEqual([]);
  // "ok" in small letters counts as well, and an empty answer to the saving is a success.
  posted.mockResolvedValueOnce('ok').mockResolvedValueOnce(undefined);
  await page.liClick(card);
  // The price comes from `fromprice=31` in the address of the list.
  expect(posted.mock.lastCall?.[2]?.params).toMatchObject({ __msgid: 'SaveContractID', PriceID: '31' });
  expect(effects()).toMatchObject([['message', 'send2server_event', {}], ['close']]);
});

test('a button that asks posts its values once the user agrees', async () => {
  const { page, ask, effects } = await openCard();
  const button: CardItem = { text: '领用', type: 'message', url: 'take.ashx', params: { ord: 7 } };
  await page.toOtherPage(button);
  expect(ask.mock.lastCall?.[0]).toMatchObject({
    title: '确认领用?',
    urlSp: 'take.ashx',
    cancelButtontxt: '取消',
  });
  // The one call is that of opening the list: asking sends nothing.
  expect(posted).toHaveBeenCalledTimes(1);

  // `sure` reads the address, values and title from the dialog, so the spy's argument is put there
  // by hand.
  Object.assign(page.$refs.dialog!, ask.mock.lastCall?.[0]);
  posted.mockResolvedValueOnce(done());
  await page.sure();
  expect([lastRequest().url, valueOf('ord')]).toEqual(['http://erp/sysn/view/take.ashx', 7]);
  // The false says that the address does not contain "Remind". The message is that for lists,
  // since the title does not speak of 加入合同.
  expect(effects()).toEqual([
    ['refresh', 2100, false],
    ['message', 'RefreshBillPageList'],
    ['success', '操作成功'],
  ]);

  posted.mockResolvedValueOnce(done('操作成功', { target: 'self' }));
  await page.sure();
  // Lists are refreshed only after a delay, which the fake clock has to pass before the two
  // messages are there.
  await vi.advanceTimersByTimeAsync(1000);
  expect(effects().map(([what, name]) => [what, name])).toEqual([
    ['success', '操作成功'],
    ['page', 'http://erp/sysn/view/take.ashx'],
    ['message', 'onRefreshMessage'],
    ['message', 'SysRefreshOpenerPage'],
  ]);
});

test('an added product is told to the form that counts them', async () => {
  const dealButtons = vi.fn();
  // The categories are asked for before the rows.
  posted.mockResolvedValueOnce(undefined);
  const { page, effects } = await openCard(undefined, {
    url: 'http://erp/sysa/product/billlist.asp?selectProCb=add1',
    more: { upPageParams: { listData: '[1]' } },
  });
  listScript({ hooks: { dealButtons } });
  const button = { text: '加入合同', type: 'message', url: 'add.asp' };
  // The first reply is for the button; the second is for the buttons of the list, which are
  // renewed after an addition.
  posted.mockResolvedValueOnce(done('加入成功')).mockResolvedValueOnce(answer({}));
  // This button posts at once although its type is "message": 加入合同 is exempt from the question.
  await page.toOtherPage(button);
  expect(effects()).toEqual([
    ['toast', '加入成功'],
    ['message', 'add1', ''],
  ]);
  expect(dealButtons).toHaveBeenCalledTimes(1);

  // Goes before the "[1]" that the page was opened with, as `valueOf('listData')` shows below.
  window.msgData = '[1,2]';
  // Data that contains "buttonTxt" ends the handling once the form is told. The buttons are not
  // renewed, so the count of `dealButtons` stays at 1.
  const data = '[{"totalNum":2,"buttonTxt":"选好了(2)"}]';
  posted.mockResolvedValueOnce(done('加入成功', { data }));
  // Not awaited, so that going back falls into the time when the answer is still on its way.
  const added = page.toOtherPage(button);
  const close = vi.spyOn(currentWindow()!, 'close').mockImplementation(() => ui.toast('closed'));
  // Whoever has what he needs goes back at once.
  new TopBar({}, vi.fn()).back();
  expect(close).not.toHaveBeenCalled();
  await added;
  expect(valueOf('listData')).toBe('[1,2]');
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  // Closing comes last: had the page closed at once, the form would not have learned of the
  // product.
  expect(effects()).toEqual([
    ['toast', '加入成功'],
    ['message', 'add1', data],
    ['toast', 'closed'],
  ]);
  expect(dealButtons).toHaveBeenCalledTimes(1);
});

test('an answer that only refreshes is run, not shown as a page', async () => {
  const { page, effects } = await openCard();
  app.RefreshPage = vi.fn();
  // The call of `app.RefreshPage(` in the text is what marks the answer; its script is run and the
  // steps that would open a page are not reached.
  posted.mockResolvedValueOnce(script('ui.toast("已被修改");app.RefreshPage("self")'));
  await page.toOtherPage({ text: '审核', url: 'a.ashx' });
  expect([effects(), vi.mocked(app.RefreshPage).mock.calls]).toEqual([[['toast', '已被修改']], [['self']]]);
});

test('an approver is chosen in a layer and posted to the address of the panel', async () => {
  const { page, effects } = await openCard();
  const panel = {
    caption: '审批结果',
    groups: [{ fields: [{ id: 'result', source: { options: [{ n: '同意', v: 1 }] } }] }],
    tools: [{ caption: '取消' }, { caption: '确定', url: 'approve.ashx?ord=7' }],
  };
  // The answer is kept by the page, and the three tries below take the address and the name of the
  // value from it.
  posted.mockResolvedValueOnce(answer({ model: 'panel', panel }));
  await page.toOtherPage({ text: '审批', url: 'approve.ashx?ord=7' });
  expect([page.showSpLayer, page.layerData]).toMatchObject([true, { title: '审批结果', isRadio: true }]);

  // The answer to an earlier try was lost: the list still shows the bill as waiting.
  posted.mockRejectedValueOnce('该采购单已处理');
  await page.confirmSp({ selectId: [1], selectData: [], selectName: [], datas: {} });
  // A text in place of a document says what is wrong.
  posted.mockResolvedValueOnce('审批失败');
  await page.confirmSp({ selectId: [1], selectData: [], selectName: [], datas: {} });
  // One message for two tries: the rejected one has sent it, and the plain text adds nothing. The
  // layer is open after both.
  expect([page.showSpLayer, effects()]).toEqual([true, [['message', 'onRefreshMessage']]]);

  posted.mockResolvedValueOnce(done('审批成功', { target: 'self' }));
  await page.confirmSp({ selectId: [1], selectData: [], selectName: [], datas: {} });
  // The value is named after the field's `id`, and the address is that of the second tool.
  expect([lastRequest().url, valueOf('result')]).toEqual(['http://erp/sysn/view/approve.ashx?ord=7', 1]);
  expect([page.showSpLayer, effects()]).toEqual([false, [['success', '审批成功']]]);
});

test('only registered actions run for the rows of a product choice', async () => {
  const action = vi.fn();
  listScript({ rowActions: { SysAddNetListItemNoEdit: action } });
  const { page } = await openCard(undefined, { report: { title: '选择盘点产品' } });
  const data = listOf([]);
  vi.spyOn(ui, 'close');
  // "ui.close" does not fit the pattern because of its dot; "close" fits but was never registered.
  // Neither may reach the real `ui.close`.
  for (const name of ['SysAddNetListItemNoEdit', 'ui.close', 'close']) {
    await page.toOtherPage({ text: '&nbsp;', formathtml: `window.${name}(lvw,rowindex)`, data, rowIndex: 2 });
  }
  expect([action.mock.calls, vi.mocked(ui.close).mock.calls]).toEqual([[[data, 2]], []]);
});

/**
 * The sign "s1" names the value that carries the consent, `sysbreakscriptitem_s1`. The semicolon
 * inside the question checks that its text is not cut off there.
 */
const question = `<ajaxscript>var breakcallbacksign='s1';var r=(window.confirm("删除; 继续?")?1:0);</ajaxscript>`;

test('a button is posted with its row, and again when the user agrees to the question of the server', async () => {
  const { page, ask } = await openCard();
  const button = {
    text: 'Delete',
    commitText: '删除',
    url: 'callback',
    callback: 'msg',
    itemId: { val: 7 },
    itemIdIndex: 1,
  };
  posted.mockResolvedValueOnce(question);
  await page.toOtherPage(button);
  // The text sent is `commitText`, not the label "Delete", and the key is the value of `itemId`.
  // The row goes as an object by column name, without `ptype`, which has no cell.
  const values = [
    ['buttontext', '删除'],
    ['listviewid', 'list'],
    ['currrowdata', '{"title":"a","ord":7,"power":1}'],
    ['keyfieldvalue', 7],
    ['__msgid', 'msg'],
    ['__syscurr_cmd_text', '删除'],
  ];
  expect(lastRequest().pairs.slice(1)).toEqual(values);
  expect(ask.mock.lastCall?.[0]).toMatchObject({ title: '删除; 继续?' });

  posted.mockResolvedValueOnce(undefined);
  await page.sure();
  // Agreeing repeats the same values and adds the consent at the end. The remembered button is
  // then gone, so a later dialog cannot post it again.
  expect(lastRequest().pairs.slice(1)).toEqual([...values, ['sysbreakscriptitem_s1', '1']]);
  expect(window.buttonConfirmData).toBeUndefined();

  posted.mockResolvedValueOnce(question);
  await page.toOtherPage(button);
  // Declining must clear both the button and the sign, as `sure` would otherwise still take the
  // question for open.
  page.cancel();
  expect([window.buttonConfirmData, window.sysbreakscriptitem_]).toEqual([undefined, '']);
});

test('the server may ask about any other button, too', async () => {
  const { page, effects } = await openCard();
  vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  Object.assign(page.$refs.dialog!, { urlSp: 'a.ashx', title: '确认撤回?' });
  // The keys are the kinds of effect expected: a button shows its result as a toast, an agreed
  // dialog as a success.
  const taps = { toast: () => page.toOtherPage({ text: '撤回', url: 'a.ashx' }), success: () => page.sure() };
  for (const [notice, tap] of Object.entries(taps)) {
    // Each tap takes two replies: the question, then the result of the repeated post with the
    // consent.
    posted.mockResolvedValueOnce(question).mockResolvedValueOnce(done());
    await tap();
    expect(valueOf('sysbreakscriptitem_s1')).toBe('1');
    expect(effects()).toContainEqual([notice, '操作成功']);
  }
});

test('the button of a private script goes to the script, with its consent', async () => {
  const { page, card } = await openCard();
  const buttonRequest = vi.fn();
  listScript({ hooks: { buttonRequest } });
  const button = { text: '修改', url: 'callback' };
  await page.toOtherPage(button);
  // Puts the page in the state in which a question of the script is open, so that `sure` goes to
  // the hook with this sign.
  Object.assign(window, { buttonConfirmData: button, sysbreakscriptitem_: 's2' });
  await page.sure();
  expect(buttonRequest.mock.calls).toEqual([
    [button, undefined],
    [button, { id: 's2', value: '1' }],
  ]);
  // Still only the post that opened the list: the hook takes the place of the request.
  expect([posted.mock.calls.length, card.checked]).toEqual([1, undefined]);

  // The script has left its question open. Another one is about something else.
  await page.toOtherPage({ text: '删除', type: 'message', url: 'delete.ashx' });
  await page.sure();
  expect([buttonRequest.mock.calls.length, posted.mock.calls.length]).toEqual([2, 2]);
});

test('the cards of a product list show stock and price in another unit, also when the server fails', async () => {
  const { page, card } = await openCard();
  const unit: CardItem = { dbname: 'unit', ord: 9, value: '个', canChange: true, text: { 1: '个', 2: '箱' } };
  // `text` maps a unit to what is shown: the price is 3 in unit 1 and 30 in unit 2.
  card.fields = [{ dbname: '{@unitPrices}', value: 3, text: { 1: 3, 2: 30 } }, unit];
  card.buttons = [{ text: '+', url: 'add.asp?unit=1&ord=9' }];
  page.openUnitList(card.fields[1]!, 0, 1, card.fields);
  expect(page.showUnitList).toBe(true);
  // The stock is matched by `idInventory` 9 to the `ord` of the unit field, and becomes its
  // `kcNum`.
  posted.mockResolvedValueOnce({ body: { json: '[{"idInventory":9,"idUnit":2,"unitQuantity":"4"}]' } });
  await page.selectUnit('2', '箱');
  expect(lastRequest().url).toContain('http://erp/SYSN/view/sales/ladderPrice/MobileProduct.ashx');
  expect([card.fields, card.buttons]).toMatchObject([
    [{ value: 30 }, { value: '箱', kcNum: '4' }],
    [{ url: 'add.asp?unit=2&ord=9' }],
  ]);
  posted.mockRejectedValueOnce('down');
  await page.selectUnit('1', '个');
  // Price and unit come from the card itself and change even when the request fails; the stock is
  // emptied, as the 4 belonged to the other unit.
  expect(card.fields).toMatchObject([{ value: 3 }, { value: '个', kcNum: '' }]);
});

test('a folder of invoices is deleted, and the list is shorter by one', async () => {
  const { page, card, ask, effects } = await openCard();
  page.list.push({ ...card });
  page.page = { recordcount: 30 };
  page.deleteItem({ editurl: 'a', deleteurl: '' }, 0);
  expect(ask).not.toHaveBeenCalled();
  page.deleteItem({ editurl: 'a', deleteurl: 'sysn/del.ashx?id=3' }, 0);
  // A code other than 200 is a refusal even though the post succeeds: the message is shown and
  // both rows stay.
  posted.mockResolvedValueOnce({ Code: 500, Msg: '已使用' });
  await page.sureDelete();
  expect([effects(), page.list.length]).toEqual([[['toast', '已使用']], 2]);
  posted.mockResolvedValueOnce({ Code: 200 });
  // No new question is needed, since the address and the row are still remembered after the
  // refusal. Now the row goes and the count falls from 30 to 29.
  await page.sureDelete();
  expect([lastRequest().url, page.list.length, page.page]).toEqual([
    'http://erp/sysn/del.ashx?id=3',
    1,
    { recordcount: 29 },
  ]);
});

test('parents and children are ticked together, and the ticked ones are handed over', async () => {
  const { page, card, effects } = await openCard();
  const level = (parentId: number, childs?: ListCard[]): ListCard => ({
    ...card,
    isLevel: true,
    parentId,
    childs,
    checked: false,
  });
  // Both children carry the `parentId` of their parent. The last card has no level and is ticked
  // from the start, so it must come through the taps unchanged.
  page.list = [level(1, [level(1), level(1)]), { ...card, checked: true }];
  page.showListItemCheck = true;
  const [parent] = page.list;
  // Ticking is done before `liClick` returns, so nothing has to be awaited before the checks.
  void page.liClick(parent!.childs![0]!);
  // One of two children is not enough; the parent is ticked with the second and loses its tick as
  // soon as one child does.
  expect(parent!.checked).toBe(false);
  void page.liClick(parent!.childs![1]!);
  expect(parent!.checked).toBe(true);
  void page.liClick(parent!.childs![1]!);
  expect(parent!.checked).toBe(false);
  void page.liClick(parent!);
  page.cfmBtnEvent();
  const row = { title: 'a', ord: 7, power: 1 };
  // The cards share the same cells, so the three equal rows tell how many are handed over, not
  // which.
  expect(effects()).toEqual([['message', 'sd-select-product', JSON.stringify([row, row, row])], ['close']]);
});

test('ticked reports are reviewed together', async () => {
  const { page, card } = await openCard();
  // Eight empty cells put the key in the ninth, where the review looks for it.
  page.list = [3, 4].map((key) => ({ ...card, sourceData: { cols: [], row: [...Array(8), key] } }));
  window.selectAllData();
  expect(page.selectNum).toBe(2);
  // Takes the tick from the first report, so only key 4 is left to send.
  page.checkClick(page.list[0]!);
  vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  // The question answers the first post, the empty reply the second, which carries the consent.
  posted.mockResolvedValueOnce(question).mockResolvedValueOnce(undefined);
  window.shenhe();
  expect(lastRequest().pairs.map(([name]) => name)[0]).toBe('__BatCommandKey');
  // Lets the confirmation and the repeated post run, so the values read next are those of the
  // second request.
  await vi.advanceTimersByTimeAsync(0);
  expect([valueOf('__SelectKeyValues'), valueOf('sysbreakscriptitem_s1')]).toEqual(['[4]', '1']);
});
