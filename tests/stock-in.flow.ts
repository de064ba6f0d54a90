import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const folder = 'sysn/view/store/kuin/';
const apply = 'sysn/view/stock/pages/kuin/MobileKuinApply.ashx';
const [bolt, nut, washer, unknown] = [
  '2006800000019',
  '2006800000026',
  '2006800000033',
  '2009999999998',
] as const;

flow('goods are applied for, among them a device with two codes', async ({ phone }) => {
  await phone.start({ open: apply, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scanByCamera('CK1');
  await phone.sees('五金原料仓');
  await phone.scan(bolt);
  await phone.scan(`01${nut}`);
  await phone.isTold('请扫描产品的序列号');
  await phone.scan('SN-7781');
  await phone.sees('数量 2.00');
  await phone.scrollTo('SN-7781');

  await phone.tap(phone.card('内六角圆柱头螺栓').getByText('请选择序列号'));
  await phone.sees('共0个');
  for (const number of ['SN-1', 'SN-1']) await phone.scan(number);
  await phone.isTold('序列号数量不可超过编辑数量');
  await phone.tap(phone.page.getByLabel('确定'));
  await phone.sees('SN-1');

  await phone.swipe(phone.card('内六角圆柱头螺栓').getByRole('heading'));
  await phone.tap(phone.card('内六角圆柱头螺栓').getByText('编辑'));
  await phone.sees('辅助单位比例');
  await phone.scanByCamera('KW2C03');
  await phone.isTold('该库位不在所选仓库');
  await phone.scanByCamera('KW1C03');
  await phone.sees('五金原料仓 C03');
  await phone.page.getByLabel('数量').first().fill('40');
  await phone.sees('0.80');
  await phone.tap('保存');
  await phone.sees('数量 41.00');
  await phone.tap('确认');
  await phone.isTold('入库申请成功');
});

flow('goods come in at once, and the stock grows', async ({ phone }) => {
  await phone.start();
  await phone.tap('库存');
  await phone.tap('直接入库');
  await phone.sees('入库明细');
  await phone.scanByCamera('CK2');
  await phone.sees('电气原料仓');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.scan(bolt);
  await phone.sees('内六角圆柱头螺栓');
  await phone.tap(phone.page.getByLabel('增加'));
  await phone.scan(washer);
  await phone.sees('弹簧垫圈');
  await phone.tap('扫描完毕(2)');
  await phone.sees('数量 3.00');
  await phone.tap('确认入库');
  await phone.isTold('入库成功');
  await phone.sees('待入库');
  await phone.goBack();
  await phone.tap('产品');
  await phone.card('内六角圆柱头螺栓').getByText('815').waitFor();
});

flow('what is typed over the camera comes in, though the form cannot have it at first', async ({ phone }) => {
  await phone.start({ open: `${folder}DirectKuin.ashx` });
  await phone.scanByCamera('CK2');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  const title = '内六角圆柱头螺栓';
  const isInForm = phone.window.waitForResponse(
    async (answer) => answer.url().endsWith('/DirectKuin.ashx') && (await answer.text()).includes(title),
  );
  await phone.scan(bolt);
  await phone.page.getByLabel('数量').fill('42');
  await isInForm;
  await phone.trouble({ fail: 'status', times: 2, page: 'DirectKuin.ashx' });
  await phone.tap('扫描完毕(1)');
  for (let time = 0; time < 2; time++) await phone.isTold('访问不太顺畅，请稍后再试');
  await phone.tap('确认入库');
  await phone.isTold('入库明细 已变更，请核对后重试');
  await phone.sees('数量 42.00');
  await phone.tap('确认入库');
  await phone.isTold('入库成功');
  expect(savedLines(phone)).toEqual([[1, 42]]);
});

flow('some lines of an application come in, the others wait', async ({ phone }) => {
  await phone.start({ open: `${folder}MobileKuinList.ashx` });
  await phone.tap(phone.page.getByText(/^RK/).first());
  await phone.sees('申请入库(0)');
  const line = phone.card('不锈钢抽芯铆钉');
  await phone.tap(line.getByRole('checkbox'));
  await phone.tap('申请入库(1)');
  await phone.isTold('入库成功');
  await phone.sees('待入库');
  await phone.tap(phone.page.getByText(/^RK/).first());
  await phone.sees('申请入库(0)');
  await phone.sees('直线轴承');
});

const savedLines = ({ saved }: Phone) =>
  readList(saved.kuinlist as string).map(({ ProductID, num1 }) => [Number(ProductID), Number(num1)]);

flow('a save waits for the products that were scanned before, and counts each piece', async ({ phone }) => {
  await phone.start({ open: `${folder}add.ashx`, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan(bolt);
  await phone.card('内六角圆柱头螺栓').waitFor();
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.scan(washer);
  await phone.sees(`扫描失败 ${washer}`);
  await phone.tap('确认入库');
  await phone.isTold(`扫描失败 ${washer}`);
  const goOn = await phone.hold();
  await phone.tap('重试');
  for (const code of [nut, unknown, bolt]) await phone.scan(code);
  await phone.tap('确认入库');
  goOn();
  await phone.isTold('入库成功');
  expect(savedLines(phone)).toEqual([
    [1, 2],
    [3, 1],
    [2, 1],
  ]);
});

flow('a piece that is scanned into a ticked line comes in with it', async ({ phone }) => {
  await phone.start({ open: `${folder}MobileKuinList.ashx` });
  await phone.tap(phone.page.getByText(/^RK/).first());
  await phone.sees('申请入库(0)');
  await phone.tap(phone.card('内六角圆柱头螺栓').getByRole('checkbox'));
  await phone.tap('扫描添加');
  await phone.page.locator('#img-scanf').waitFor();
  const goOn = await phone.hold(bolt);
  await phone.scan(bolt);
  await phone.tap('申请入库(1)');
  goOn();
  await phone.isTold('入库成功');
  expect(savedLines(phone)).toEqual([[1, 46]]);
});
