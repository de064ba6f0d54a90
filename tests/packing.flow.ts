import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

async function choose(phone: Phone, field: string, choice: string | RegExp): Promise<void> {
  await phone.tap(phone.field(field).getByText('请选择'));
  await phone.tap(phone.page.getByText(choice).first());
}

async function begin(phone: Phone): Promise<void> {
  await choose(phone, '入库单', /^RK\d+$/);
  await choose(phone, '入库包装单位', '木箱');
}

/** Adds the first goods that the list offers. */
async function addByHand(phone: Phone): Promise<void> {
  await phone.tap('手动添加');
  await phone.tap(phone.page.getByRole('article').first());
  await phone.tap('选好了');
  await phone.sees('保存并继续');
}

flow('goods that come in are packed with a terminal, package by package', async ({ phone }) => {
  await phone.start({ open: 'sysn/uview/stock/Pages/InPackManage/PackWork_Mobile.ashx', vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan('YX-10016');
  await phone.isTold('请选择入库单');
  await begin(phone);

  await phone.scan('YX-10016');
  await phone.isTold('加入成功');
  const motor = phone.card('微型减速电机');
  const quantity = motor.getByLabel('数量', { exact: true });
  await phone.tap(motor.getByLabel('增加'));
  await phone.isTold('不可高于上限:上限为100');
  await quantity.fill('2');
  await phone.tap(motor.getByText('请选择序列号'));
  await phone.sees('序列号录入');
  for (const number of ['S1', 'S2']) {
    await phone.scan(number);
    await phone.page.locator('main').getByText(number, { exact: true }).waitFor();
  }
  await phone.tap(phone.page.getByLabel('确定'));
  await motor.getByText('S1,S2').waitFor();

  await addByHand(phone);
  const bearing = phone.card('直线轴承');
  await phone.swipe(bearing.getByRole('heading'));
  await phone.tap(bearing.getByText('删除'));
  await phone.tap('确定');
  await bearing.waitFor({ state: 'detached' });

  await phone.scanByCamera('BZ90000002');
  await phone.holds('包装码', 'BZ90000002');
  await phone.tap('保存并继续');
  await phone.isTold('保存成功');
  const { PackCode, lvw } = phone.saved;
  expect([PackCode, readList(String(lvw))]).toMatchObject(['BZ90000002', [{ Num1: '2.00', xlh: 'S1,S2' }]]);
  await motor.waitFor({ state: 'detached' });
  await until(async () => (await phone.log()).some((line) => line.includes('BluetoothPrint.print')));

  // The next package, of what is left of the bill; then another bill, and another job.
  await phone.scan('YX-10016');
  await motor.waitFor();
  expect(await quantity.inputValue()).toBe('98.00');
  // A number that only the tap cuts isn't saved unseen: the page stays.
  await quantity.fill('99');
  await phone.tap('保存');
  await phone.isTold('不可高于上限:上限为98');
  await phone.tap(phone.field('入库单').getByText(/^RK/));
  await phone.tap('确定');
  await phone.tap(phone.page.getByText(/^RK\d+$/).first());
  await motor.waitFor({ state: 'detached' });
  await choose(phone, '入库包装单位', '木箱');
  await addByHand(phone);
  await phone.page.getByRole('article').waitFor();
  await phone.tap('绑定父级包装');
  await phone.tap('确定');
  await phone.page.getByRole('article').waitFor({ state: 'detached' });

  await begin(phone);
  await addByHand(phone);
  await phone.card('BZ').waitFor();
  await phone.tap('保存');
  await phone.isTold('保存成功');
});
