/*
 * Runs the lists of counts, of stocktakings and of products to choose against prepared answers
 * instead of a server. Each test imports the script of its list before it opens the list, then
 * waits until the cards are there. In the tests of the product choice, effects() returns what has
 * happened since it was last called, so a bare call clears the record before the step that
 * matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { TopBar } from '@/frame/top-bar';
import { lastRequest, valueOf } from '@/shell/fake-post';
import { currentWindow } from '@/shell/surface';
import { listOf, openList, posted, receive, rowOf } from '@/list/fake-list';

// Only post is replaced; everything else in the module stays real.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

test('counts are listed with who counts, their states and their buttons', async () => {
  await import('./scripts/view/store/kupd/stocktakinglist');
  // The keys are the places of the columns. The empty state in column 3 yields no label, the bar
  // in column 4 parts two of them, and the null among the buttons is dropped.
  const answer = rowOf({
    0: ['主题', '年终盘点'],
    2: ['盘点人', '李敏'],
    3: ['审批状态', ''],
    4: ['状态', '盘点中|审批中'],
    5: ['仓库', ''],
    10: ['操作', '[null,{"text":"继续盘点","url":"a.ashx?ord=1"}]'],
  });
  const { page } = openList(answer);
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  const [card] = page.list;
  expect(card!.headers.map(({ text }) => text)).toEqual(['年终盘点', '李敏']);
  expect(card!.status.map(({ text }) => text)).toEqual(['盘点中', '审批中']);
  expect(card!.buttons).toEqual([{ caption: '操作', text: '继续盘点', url: 'a.ashx?ord=1' }]);
  expect(card!.fields.map(({ caption }) => caption)).toEqual(['盘点人', '仓库']);
});

test('stocktakings are listed with the text of their link as a button', async () => {
  await import('./scripts/view/store/pandian/inventorylist');
  // The button gets the bare text of the link: without tags and outer spaces, and with the entity
  // turned into a plain ampersand.
  const link = '<a onclick="x()"> 修改&amp;删除 </a>';
  const { page } = openList(rowOf({ 1: ['编号', 'PD1'], 5: ['状态', '完成|'], 27: ['', link] }));
  await vi.waitFor(() => expect(page.list).toHaveLength(1));
  const [{ status, buttons, fields }] = page.list as [(typeof page.list)[0]];
  expect([status.length, buttons.map(({ text }) => text), fields]).toEqual([2, ['修改&删除'], []]);
});

/**
 * One quantity is a number and the other a text, and one is zero. Both must be shown with the
 * places that the header asks for.
 */
const products = listOf(
  [
    ['螺栓', 'B1', 0, ''],
    ['螺母', 'B2', '5', ''],
  ],
  [
    { dbname: 'title', title: '产品名称' },
    { dbname: 'order1', title: '编号' },
    { dbname: 'num', title: '库存数量' },
    { dbname: 'add', title: '操作' },
  ],
);

/**
 * This is the form that opened the list, with a field for each way to find a value: a number, a
 * default that goes before the text, children in place of their parent, and a number box that
 * isn't posted.
 */
const plan = {
  ui: { title: '盘点计划添加' },
  groups: [
    {
      dbname: 'base',
      visible: true,
      fields: [
        { dbname: 'PdForm', value: 0, visible: true },
        { dbname: 'title', value: '', defvalue: '年终', text: 'x' },
        { dbname: 'sn', uitype: 'autosnbox', value: '1' },
        { dbname: 'dates', children: [{ dbname: 'from', text: '12-01' }] },
        { dbname: 'detailInfoListView', uitype: 'listview', listview: listOf([['a', 1]]) },
      ],
    },
  ],
};

const back = () => new TopBar({}, vi.fn()).back();

test('a list that is left waits for the product that was tapped last; one that fails keeps it open', async () => {
  await import('./scripts/view/store/kupd/inventoryproductchoose');
  posted.mockResolvedValue(products);
  const { page, effects } = openList(undefined, {
    report: { title: '选择盘点产品' },
    url: 'http://erp/sysn/view/store/kupd/InventoryProductChoose.ashx?IsAdd=true',
    querystring: plan,
  });
  await vi.waitFor(() => expect(page.list).toHaveLength(2));
  effects();
  // Closing leaves a message instead, so that its order among the other effects can be checked.
  const close = vi.spyOn(currentWindow()!, 'close').mockImplementation(() => app.sendMessage('closed'));
  // Taps the first product and returns what settles its request: with an answer it succeeds,
  // without one it fails. The tap has to call post at once, or settle would still be unset when it
  // is returned.
  const pick = () => {
    let settle!: (answer?: object) => void;
    posted.mockImplementationOnce(
      () =>
        new Promise(
          (resolve, fail) => (settle = (answer) => (answer ? resolve(answer as never) : fail('no'))),
        ),
    );
    page.toOtherPage(page.list[0]!.buttons[0]!);
    return settle;
  };
  const fail = pick();
  back();
  fail();
  // That nothing happens can't be waited for, so a timer lets the pending promises run out first.
  await new Promise((done) => void setTimeout(done));
  expect(effects()).toEqual([]);

  const settle = pick();
  back();
  settle({ header: {}, body: {} });
  await vi.waitFor(() => expect(close).toHaveBeenCalled());
  // The product must reach the form before the window closes.
  expect(effects().map(([, name]) => name)).toEqual(['pandian_add_row', 'closed']);

  // The count of 1 comes from the closing above: the first step back only waits, and the second
  // closes the window although the request is still open.
  const insisted = pick();
  for (const closings of [1, 2]) {
    back();
    expect(close).toHaveBeenCalledTimes(closings);
  }
  insisted();
});

// The last two columns are the cell and the key that the server is told, which differ between a
// plan and a count.
test.each([
  ['plan', 'kupd/InventoryProductChoose.ashx?IsAdd=true', 'StocktakingPlanAdd.ashx', 3, ''],
  ['count', 'pandian/InventoryChooseProductList.ashx', 'StocktakingAdd.ashx', 1, 1],
])('a product joins the %s at a tap', async (kind, list, form, cell, key) => {
  if (kind === 'plan') await import('./scripts/view/store/kupd/inventoryproductchoose');
  else await import('./scripts/view/store/pandian/inventorychooseproductlist');
  posted.mockResolvedValue(products);
  // The categories are asked for first.
  const { page, effects } = openList(undefined, {
    report: { title: '选择盘点产品' },
    header: { numberbit: 2 },
    url: `http://erp/sysn/view/store/${list}`,
    querystring: plan,
  });
  await vi.waitFor(() => expect(page.list).toHaveLength(2));
  expect(page.list.map(({ fields }) => fields[0]!.text)).toEqual(['0.00', '5.00']);
  expect(page.bottomBtns).toMatchObject({ proInfo: { nums: 0 }, btn: { caption: '选好了' } });
  effects();

  const answer = { header: {}, body: { callback: { scripttext: '' } } };
  posted.mockResolvedValue(answer);
  page.toOtherPage(page.list[1]!.buttons[0]!);
  await vi.waitFor(() => expect(effects()).toEqual([['message', 'pandian_add_row', answer]]));
  const { url, cmdkey, values } = lastRequest();
  // Both forms lie under kupd, even when the list itself is under pandian.
  expect([url, cmdkey]).toEqual([`http://erp/sysn/view/store/kupd/${form}`, 'ListViewRowAdd']);
  // PdForm was the number 0 and must not get lost as an empty value. The lines are posted empty
  // although the form has one. Row 1 is the second product.
  expect(values).toMatchObject({
    PdForm: '0',
    title: '年终',
    from: '12-01',
    detailInfoListView: '',
    __lvwrowindex: 1,
    __lvwcellindex: cell,
    __lvwcurrowKeyValue: key,
  });
  // The row goes along under the names of its columns, with the 5 as it came and not as 5.00.
  expect(JSON.parse(valueOf('__lvwcurrowdata') as string)).toEqual([
    { title: '螺母', order1: 'B2', num: '5', add: '' },
  ]);
  expect([valueOf('sn'), valueOf('dates')]).toEqual([undefined, undefined]);

  // The next one needn't wait for the answer; only the list stays open until it is there.
  posted.mockClear().mockReturnValue(new Promise(() => {}));
  // Two taps make two requests although neither is answered. Confirming then neither sends nor
  // closes anything.
  for (const { buttons } of page.list) page.toOtherPage(buttons[0]!);
  page.selectProConfirm();
  expect([posted.mock.calls.length, effects()]).toEqual([2, []]);
  // The number chosen rises with this message from the form, not with the tap, and is shown with
  // two places as well.
  receive('pdplanIsAdd', false);
  expect(page.bottomBtns.proInfo!.nums).toBe('1.00');
});
