import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import type { ListView, PageDocument } from '../src/shell/page-document.ts';
import { flow } from './harness/flow.ts';
import { loseAnswer, type Phone } from './harness/phone.ts';

const open = 'sysn/view/store/caigou/caigoubill.ashx';
const stockIn = 'sysn/view/store/kuin/DirectKuin.ashx';

const [bolt, nut, washer, screw, unknown] = [
  '2006800000019',
  '2006800000026',
  '2006800000033',
  '2006800000040',
  '2009999999998',
] as const;

flow('three products scanned with the camera become lines of the order', async ({ phone }) => {
  await phone.start({ open });
  await phone.tap(phone.page.getByLabel('更多'));
  await phone.tap('扫一扫');
  await phone.sees('扫描完毕(0)');
  await phone.scan(bolt);
  await phone.sees('内六角圆柱头螺栓');
  await phone.tap(phone.page.getByLabel('增加'));
  await phone.scan(unknown);
  await phone.isTold('没有登记的条码');
  await phone.scan(nut);
  await phone.sees('六角法兰面螺母');
  await phone.scan(washer);
  await phone.sees('弹簧垫圈');
  await phone.tap('扫描完毕(3)');

  await phone.sees('数量 4.00');
  await phone.sees('2.15');
  await phone.scrollTo('弹簧垫圈');
});

flow("codes from the terminal's scanner go into the order, however slow the server is", async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.trouble({ delay: 400 });
  for (const code of [bolt, nut, nut, washer, unknown]) await phone.scan(code);
  await phone.isTold('没有登记的条码');
  await phone.sees('数量 4.00');
  await phone.sees('1.85');
  await phone.scrollTo('弹簧垫圈');
});

flow('what is typed while a code is being answered stands', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan(bolt);
  await phone.sees('数量 1.00');

  const goOn = await phone.hold(bolt);
  const line = phone.card('内六角圆柱头螺栓');
  // What is typed before a code is read would count beside its piece.
  const sent = phone.window.waitForRequest('**/CaiGouBillScan**');
  await phone.scan(bolt);
  await sent;
  await line.getByRole('textbox').first().fill('55');
  await phone.scan(nut);
  // An input that is typed into keeps the focus, and what it holds so far.
  const price = line.getByRole('textbox').nth(1);
  await price.click();
  await price.pressSequentially('0.2');
  goOn(0);
  await phone.sees('数量 56.00');
  await phone.window.keyboard.type('5');
  await phone.sees('13.75');
  // The amount follows the typed price and the quantity that the scan brings.
  await phone.scan(bolt);
  await price.fill('0.5');
  await phone.sees('数量 57.00');
  await phone.sees('28.00');
  // A step counts beside the piece that is scanned.
  await phone.scan(bolt);
  await phone.tap(line.getByLabel('增加'));
  await phone.sees('数量 59.00');
});

type Line = NonNullable<ListView['rows']>[number];

/** Has the server send the lines of the form in another way. */
async function changeLines({ window }: Phone, change: (lines: Line[]) => Line[]): Promise<void> {
  await window.route('**/DirectKuin.ashx', async (route) => {
    const response = await route.fetch();
    const json = (await response.json()) as PageDocument;
    const groups = json.body?.callback?.newbill?.groups ?? [];
    for (const { listview } of groups.flatMap(({ fields }) => fields)) {
      if (listview?.rows) listview.rows = change(listview.rows);
    }
    await route.fulfill({ response, json });
  });
}

/** Opens a form with a line of bolts and one of nuts. */
async function openStockIn(phone: Phone): Promise<void> {
  await phone.start({ open: stockIn, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scanByCamera('CK2');
  await phone.sees('电气原料仓');
  for (const code of [bolt, nut]) await phone.scan(code);
  await phone.sees('数量 2.00');
  await phone.trouble({ delay: 300 });
}

/** Types into an input, and scans a code before the last key. */
async function typeAround(phone: Phone, label: string, text: string, code: string): Promise<void> {
  const { window } = phone;
  await phone.card('内六角圆柱头螺栓').getByLabel(label, { exact: true }).click();
  await window.keyboard.type(text.slice(0, -1));
  const answered = window.waitForResponse('**/DirectKuin.ashx');
  await phone.scan(code);
  await answered;
  await phone.card(code === washer ? '弹簧垫圈' : '六角法兰面螺母').waitFor();
  await window.keyboard.type(text.slice(-1));
}

async function savedLines(phone: Phone): Promise<unknown[][]> {
  await phone.tap('确认入库');
  await phone.isTold('入库成功');
  const lines = readList(phone.saved.kuinlist as string);
  return lines.map(({ ProductID, num1, ph }) => [Number(ProductID), Number(num1), ph]);
}

flow(
  'an input keeps its cursor, and its line what is typed, while others come above it',
  async ({ phone }) => {
    await openStockIn(phone);
    // Both the line that is typed into and the others change their places.
    await changeLines(phone, (lines) => lines.toReversed());
    await typeAround(phone, '数量', '30', washer);
    await typeAround(phone, '批号', 'P7', nut);
    // It also stays where the user sees it.
    const typed = phone.page.locator(':focus');
    const { y } = (await typed.boundingBox())!;
    await phone.scan(screw);
    await phone.sees('数量 34.00');
    expect((await typed.boundingBox())!.y).toBeCloseTo(y, -1);
    expect(await savedLines(phone)).toEqual([
      [4, 1, ''],
      [3, 1, ''],
      [2, 2, ''],
      [1, 30, 'P7'],
    ]);
  },
);

flow('what is typed into a line that leaves the form goes with it', async ({ phone }) => {
  await openStockIn(phone);
  await changeLines(phone, ([, ...others]) => others);
  await typeAround(phone, '数量', '30', washer);
  expect(await savedLines(phone)).toEqual([
    [2, 1, ''],
    [3, 1, ''],
  ]);
});

flow('an input keeps its cursor while a long list is scrolled', async ({ phone }) => {
  await openStockIn(phone);
  await changeLines(phone, (lines) => [
    ...lines,
    ...Array.from({ length: 100 }, (_, place) => [9000 + place, ...lines[1]!.slice(1)]),
  ]);
  const line = phone.card('内六角圆柱头螺栓');
  await typeAround(phone, '数量', '30', washer);
  await phone.scrollToEnd();
  expect(await phone.page.getByRole('article').count()).toBeLessThan(30);
  await phone.window.keyboard.type('5');
  await phone.sees('数量 407.00');
  expect(await line.getByRole('textbox').first().inputValue()).toBe('305');
});

flow('a save waits for the line of a code that got lost on its way back', async ({ phone }) => {
  const { page, window } = phone;
  await openStockIn(phone);
  const isLost = window.waitForEvent('requestfailed');
  await window.route('**/DirectKuin.ashx', loseAnswer, { times: 1 });
  await phone.scan(washer);
  await isLost;
  await page.getByText('确认入库').tap();
  await phone.isTold('入库成功');
  expect(readList(phone.saved.kuinlist as string)).toHaveLength(3);
});

flow('whoever has to log in again gets the lines of a code that was taken', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  const loggedOut = { json: { header: { status: 2, message: '请重新登录' }, body: {} } };
  await phone.window.route('**/caigoubill.ashx', (route) => route.fulfill(loggedOut), { times: 1 });
  await phone.scan(bolt);
  await phone.display.getByRole('button', { name: '重新登录' }).tap();
  await phone.sees(`扫描失败 ${bolt}`);
  await phone.tap('重试');
  await phone.sees('数量 1.00');
});

flow('a code that the server has not taken is named, and sent again', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  const faults = ['refuse', 'html', 'status', 'logout'] as const;
  for (const fail of faults) {
    // The form also looks for its lines now and then.
    await phone.trouble({ fail, times: 1, page: 'CaiGouBillScan' });
    await phone.scan(bolt);
    if (fail === 'logout') await phone.display.getByRole('button', { name: '重新登录' }).tap();
    await phone.sees(`扫描失败 ${bolt}`);
    if (fail === 'html') await phone.tap('确定');
    await phone.tap('重试');
    await phone.sees(`数量 ${faults.indexOf(fail) + 1}.00`);
  }
});

flow(
  'a code of the camera that has failed counts once, though the server had taken it',
  async ({ phone }) => {
    await phone.start({ open });
    await phone.tap(phone.page.getByLabel('更多'));
    await phone.tap('扫一扫');
    await phone.sees('扫描完毕(0)');
    await phone.window.route('**/CaiGouBillScan**', loseAnswer, { times: 1 });
    await phone.scan(bolt);
    await phone.tap('重试');
    await phone.sees('内六角圆柱头螺栓');
    await phone.tap('扫描完毕(1)');
    await phone.sees('数量 1.00');
  },
);

/** As fast as the hand allows. */
async function scanThirty(phone: Phone): Promise<void> {
  for (let count = 0; count < 30; count++) await phone.scan([bolt, nut, washer][count % 3]!);
}

const SLOW = 150;

flow('thirty codes of the camera each count once, however slow the server is', async ({ phone }) => {
  await phone.start({ open: stockIn });
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.trouble({ delay: SLOW });
  await scanThirty(phone);
  // The scan ends when the server has them all.
  await phone.tap(phone.page.getByRole('button', { name: /^扫描完毕/ }));
  await phone.sees('数量 30.00');
});

flow('thirty codes of the terminal each count once, however slow the server is', async ({ phone }) => {
  await phone.start({ open: stockIn, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.trouble({ delay: SLOW });
  await scanThirty(phone);
  await phone.sees('数量 30.00');
});
