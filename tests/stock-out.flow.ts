import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const [bolt, nut] = ['2006800000019', '2006800000026'] as const;

flow('goods go out at once, and the stock shrinks', async ({ phone }) => {
  await phone.start();
  await phone.tap('库存');
  await phone.tap('直接出库');
  await phone.sees('出库明细');
  await phone.scanByCamera('CK2');
  await phone.sees('电气原料仓');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.scan(bolt);
  await phone.sees('辅助单位：箱');
  for (const more of await phone.page.getByLabel('增加').all()) await phone.tap(more);
  await phone.tap('扫描完毕(1)');
  await phone.sees('数量 2.00');
  const line = phone.card('内六角圆柱头螺栓');
  const hasBoxes = (boxes: string) =>
    until(async () => expect(await line.getByLabel('辅助数量').inputValue()).toBe(boxes));
  await hasBoxes('1.04');
  await line.getByLabel('数量', { exact: true }).fill('40');
  await hasBoxes('0.80');
  await phone.tap('确认出库');
  await phone.isTold('出库成功');
  await phone.sees('待出库');
  await phone.goBack();
  await phone.tap('产品');
  await phone.card('内六角圆柱头螺栓').getByText('773').waitFor();
});

flow('goods are applied for; price and amount of a line follow each other', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/stock/Pages/Kuout/MobileKuout.ashx', vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scanByCamera('CK1');
  await phone.sees('五金原料仓');
  for (const code of [bolt, nut]) await phone.scan(code);
  await phone.sees('数量 2.00');
  const line = phone.card('内六角圆柱头螺栓');
  // A number is typed to its end while scanned lines arrive, those of its own product, too.
  for (const [code, begun, rest, total] of [
    [nut, '3', '0', 32],
    [bolt, '30', '5', 307],
  ] as const) {
    const goOn = await phone.hold(code);
    const answered = phone.window.waitForResponse(/MobileKuout\.ashx/);
    await phone.scan(code);
    await line.getByLabel('数量', { exact: true }).click();
    await phone.window.keyboard.type(begun);
    goOn(0);
    await answered;
    await phone.window.keyboard.type(rest);
    await phone.sees(`数量 ${total}.00`);
    await phone.window.keyboard.press('Enter');
  }
  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.sees('明细编辑');
  await phone.page.getByLabel('数量').first().fill('40');
  await phone.tap('保存');
  await phone.sees('数量 42.00');
  await phone.tap('确认');
  await phone.isTold('出库申请成功');
});

flow('what is typed over the camera after the last code stands in the application', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/stock/Pages/Kuout/MobileKuout.ashx' });
  await phone.scanByCamera('CK1');
  await phone.sees('五金原料仓');
  await phone.tap('扫描添加');
  await phone.sees('扫码完毕');
  for (const [code, title] of [
    [bolt, '内六角圆柱头螺栓'],
    [nut, '六角法兰面螺母'],
  ] as const) {
    // prettier-ignore
    await phone.scan(code);
    await phone.sees(title);
  }
  await phone.page.getByLabel('数量').fill('5');
  await phone.tap('扫码完毕');
  await phone.sees('数量 6.00');
  await phone.tap('确认');
  await phone.isTold('出库申请成功');
  const lines = readList(phone.saved.kuoutlist as string);
  expect(lines.map(({ num1 }) => Number(num1))).toEqual([1, 5]);
});

flow('goods of a contract go out: those that are ticked', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysa/mobilephone/salesManage/contract/content.asp?ord=30' });
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('出库申请');
  const sensor = phone.card('铂电阻温度传感器');
  await sensor.getByRole('checkbox').tap();
  await phone.tap('请选择');
  await phone.tap('成品仓');
  await phone.tap('二号成品仓');
  await phone.swipe(sensor.getByRole('heading'));
  await phone.tap(sensor.getByText('编辑'));
  await phone.sees('出库明细编辑');
  await page.getByLabel('数量').first().fill('5');
  await page.getByLabel('备注').fill('轻放');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await sensor.getByText('轻放').waitFor();
  await phone.tap(page.getByRole('button', { name: '申请出库' }).last());
  await phone.isTold('出库申请成功');
  await phone.sees('合同详情');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('出库申请');
  await sensor.getByText('未出库数量23').waitFor();
});
