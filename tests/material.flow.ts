import type { Route } from 'playwright-core';
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const requisition = 'sysn/view/produceV2/Material/MobileOrdersAdd.ashx';
const returns = 'sysn/uview/produce/Pages/Material/MobileReturnMaterialAdd.ashx';
const bearing = '2006800000071';
const nut = '2006800000026';

/** Chooses the first of those who may approve, and waits until it is saved. */
async function approve(phone: Phone, told: string): Promise<void> {
  await phone.tap('李丽华（总经办）');
  await phone.tap('确认');
  await phone.isTold(told);
}

flow('material is requisitioned from a list and by scanning; what is left goes back', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: requisition });
  await phone.tap(phone.field('来源单据').getByText('请选择'));
  await phone.tap('PG00001 三相异步电动机');
  await phone.tap('确定');
  await phone.sees('申请领料(4)');

  // Two processes need bearings: for one of them, fewer are taken.
  await phone.scrollTo('查看明细');
  await phone.tap('查看明细');
  await phone.sees('未领料数量');
  const taken = page.getByLabel('领料数量').first();
  await taken.fill('150');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('超过未领料数量');
  await taken.fill('40');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('申请领料(4)');
  expect(await phone.card('深沟球轴承').getByRole('textbox').inputValue()).toBe('140.00');

  // A code of another order brings that, too.
  await phone.scanByCamera('PG00003', page.getByText('扫描添加'));
  await phone.sees('标准气缸');
  await phone.tap('扫描完毕(1)');
  await phone.sees('申请领料(6)');

  // The materials follow the number of products.
  const motor = phone.card('三相异步电动机').getByRole('textbox');
  await motor.fill('20');
  await motor.blur();
  const screws = phone.card('内六角圆柱头螺栓').getByRole('textbox');
  expect(await screws.inputValue()).toBe('84.00');
  await screws.fill('7');
  await motor.focus();
  await motor.blur();
  expect(await screws.inputValue()).toBe('7.00');
  await phone.tap('申请领料(6)');
  await approve(phone, '领料成功');

  // A code may stand for the bearings of several requisitions.
  await phone.start({ open: returns });
  await phone.scanByCamera(bearing, page.getByText('扫描添加'));
  await phone.sees('领料剩余数量');
  const latest = page.getByRole('listitem').last();
  await phone.tap(latest.getByRole('checkbox'));
  await latest.getByRole('textbox').fill('30');
  await phone.tap('确定');
  await phone.goBack();
  await phone.sees('退料添加(1)');
  expect(await phone.card('深沟球轴承').getByRole('textbox').inputValue()).toBe('30.00');
  await phone.tap('手动添加');
  await phone.tap(phone.card('六角法兰面螺母').getByRole('button'));
  await phone.tap('选好了(1)');
  await phone.sees('退料添加(2)');
  await phone.tap('退料添加(2)');
  await approve(phone, '退料成功');
});

flow('whoever is quicker than the server loses nothing', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: requisition, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan('PG00001');
  await phone.sees('申请领料(4)');
  await phone.scrollTo('查看明细');
  await phone.tap('查看明细');
  await phone.sees('未领料数量');
  await page.getByLabel('领料数量').first().fill('40');
  await phone.tapAndLeave(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('数量 529.25');

  // The form isn't saved before the chosen lines are in it.
  await phone.start({ open: returns, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan(bearing);
  await phone.tap('全选');
  const goOn = await phone.hold('MobileWasteAddScanf');
  await phone.tap('确定');
  await phone.tap('退料添加(0)');
  goOn();
  await approve(phone, '退料成功');
});

const failDeletion = (route: Route) =>
  route.request().postData()?.includes('handlebtnclick') ? route.abort() : route.fallback();

flow('a line that is deleted while a code is on its way is not saved', async ({ phone }) => {
  const open = 'sysn/view/produceV2/ManuPlansPre/MobileManuPlanPreAdd.ashx';
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan(bearing);
  const line = phone.card('深沟球轴承');
  await line.waitFor();
  const saves = () => phone.posted.filter(({ cmdkey }) => cmdkey === 'SysBillSave').length;
  const deleteAndSave = async () => {
    const goOn = await phone.hold(nut);
    await phone.scan(nut);
    await phone.swipe(line.getByRole('heading'));
    await phone.tap(line.getByText('删除'));
    await phone.tap('确定');
    await phone.tap(phone.page.getByText(/^选好了/));
    goOn();
  };

  // The deletion fails: the line stays, and isn't saved before the user has seen that.
  await phone.window.route(`**/${open}`, failDeletion);
  await deleteAndSave();
  await phone.isTold('网络连接失败');
  expect([saves(), await line.count()]).toEqual([0, 1]);
  await phone.window.unroute(`**/${open}`, failDeletion);

  await deleteAndSave();
  await phone.sees('李丽华（总经办）');
  expect(saves()).toBe(1);
  expect(JSON.stringify(phone.saved)).toContain('六角法兰面螺母');
  expect(JSON.stringify(phone.saved)).not.toContain('深沟球轴承');
});

flow('of two requisitions that lie over each other, each has its own merged lines', async ({ phone }) => {
  const { page } = phone;
  const choose = async () => {
    await phone.tap(phone.field('来源单据').getByText('请选择'));
    await phone.tap('PG00001 三相异步电动机');
    await phone.tap('确定');
    await phone.sees('申请领料(4)');
  };
  const bearings = () => phone.card('深沟球轴承').getByRole('textbox').inputValue();
  await phone.start({ open: requisition });
  await choose();
  await page.locator('body').evaluate((_, path) => app.OpenUrl(path), requisition);
  await phone.sees('申请领料(0)');
  await choose();
  await phone.scrollTo('查看明细');
  await phone.tap('查看明细');
  await phone.sees('未领料数量');
  await page.getByLabel('领料数量').first().fill('40');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('申请领料(4)');
  expect(await bearings()).toBe('140.00');
  await phone.goBack();
  // Both look alike, and the upper one may still be closing.
  await until(async () => (await bearings()) === '200.00');
});
