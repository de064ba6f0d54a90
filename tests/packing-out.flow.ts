import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const motor = '2006800000170';

/** Nothing is packed before the station knows the bill and the unit. */
async function begin(phone: Phone): Promise<void> {
  await phone.tap(phone.field('出库单').getByText('请选择'));
  await phone.tap(phone.page.getByText(/^CK\d+$/).first());
  await phone.tap(phone.field('出库包装单位').getByText('请选择'));
  await phone.tap('纸箱');
}

flow('goods that go out are packed, and the server knows their serial numbers', async ({ phone }) => {
  await phone.start({ open: 'sysn/uview/stock/Pages/OutPackManage/PackWork_Mobile.ashx' });
  await phone.tap('扫描添加');
  await phone.isTold('请选择出库单');
  await begin(phone);
  await phone.tap('扫描添加');
  await phone.page.locator('#img-scanf').waitFor();
  await phone.scan(motor);
  await phone.isTold('加入成功');
  const line = phone.card('直流无刷电机');
  await line.getByLabel('数量', { exact: true }).fill('2');
  await phone.scanByCamera('BZ90000001');
  await phone.holds('包装码', 'BZ90000001');

  await phone.tap(line.getByText('请选择序列号'));
  for (const number of ['YX-10017-003', 'X9']) {
    await phone.page.getByLabel('序列号').fill(number);
    await phone.tap('添加');
  }
  await phone.tap(phone.page.getByLabel('确定'));
  await phone.isTold('库存中没有序列号：X9');
  await line.getByText('YX-10017-003', { exact: true }).waitFor();
  await line.getByLabel('数量', { exact: true }).fill('1');

  await phone.tap('手动添加');
  await phone.tap(phone.card('圆锥滚子轴承'));
  await phone.sees('已选1个');
  await phone.tap('选好了');
  await phone.card('圆锥滚子轴承').waitFor();
  await phone.tap('保存并继续');
  await phone.isTold('保存成功');
  expect(phone.saved).toMatchObject({ PackCode: 'BZ90000001' });
  await line.waitFor({ state: 'detached' });
});
