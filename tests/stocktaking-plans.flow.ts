import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

flow('a count is planned, found in the list, and carried out', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/store/kupd/StocktakingList.ashx' });
  await phone.sees('待盘点');
  await phone.tap(phone.page.getByRole('button', { name: '添加' }));
  await phone.sees('盘点计划添加');
  await phone.page.getByLabel('盘点主题').fill('轴承抽盘');
  await phone.tap('部分产品');
  await phone.tap('手动选择');
  await phone.tap('手动添加');
  await phone.isTold('请选择仓库');
  await phone.tap('请选择');
  await phone.tap('辅料仓');
  await phone.tap('工具仓');

  // Products are chosen one after the other.
  await phone.tap('手动添加');
  await phone.sees('深沟球轴承');
  const add = (title: string) => phone.tap(phone.card(title).getByRole('button').last());
  await add('弹簧垫圈');
  await phone.isTold('加入盘点成功！');
  await add('膨胀锚栓');
  await phone.isTold('加入盘点成功！');
  await add('弹簧垫圈');
  await phone.isTold('不可重复添加！');
  await phone.tap('选好了');
  await phone.scrollTo('膨胀锚栓');

  await phone.swipe(phone.card('弹簧垫圈'));
  await phone.tap('删除');
  await phone.tap('确定');
  await phone.card('弹簧垫圈').waitFor({ state: 'detached' });
  await phone.swipe(phone.card('膨胀锚栓'));
  await phone.tap('编辑');
  await phone.sees('盘点明细编辑');
  await phone.page.getByLabel('备注').fill('靠门');
  await phone.tap('保存');
  await phone.sees('盘点计划添加');
  await phone.scrollTo('膨胀锚栓');
  await expect.poll(() => phone.card('膨胀锚栓').getByLabel('备注').inputValue()).toBe('靠门');
  await phone.tap('保存');
  await phone.isTold('保存成功');

  const plan = phone.card('轴承抽盘');
  await plan.getByText('待盘点').waitFor();
  await phone.tap(plan.getByRole('button', { name: '修改' }));
  await phone.sees('盘点计划修改');
  await phone.scrollTo('膨胀锚栓');
  expect(await phone.card('膨胀锚栓').getByLabel('备注').inputValue()).toBe('靠门');
  await phone.goBack();
  await phone.tap(plan.getByRole('button', { name: '盘点' }));
  await phone.sees('未盘点(1)');
  await phone.card('膨胀锚栓').getByLabel('实盘数量').fill('7');
  await phone.page.getByLabel('备注').focus();
  await phone.tap('盘点结束');
  await phone.isTold('盘点结果已保存');
  await plan.getByText('盘点结束').waitFor();
  expect(await plan.getByRole('button').count()).toBe(0);
});
