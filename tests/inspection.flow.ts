import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const open = 'SYSN/view/store/caigouQC/caigouQCMobileBatchAdd.ashx';

flow('a delivery is inspected: some of it fails, and the rest is stocked in', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.tap(phone.field('关联采购').getByText('请选择'));
  await phone.tap(phone.card('液压气动办公采购'));
  await phone.sees('质检总数：1251.00');

  // What isn't inspected leaves: one product, and then several.
  const blade = phone.card('硬质合金刀片');
  const name = blade.getByRole('heading');
  const { x } = (await name.boundingBox())!;
  await phone.swipe(name);
  expect((await blade.locator('.swipe-buttons').boundingBox())!.width).toBe(110);
  expect((await name.boundingBox())!.x).toBeCloseTo(x, 0);
  await phone.tap(blade.getByText('删除'));
  await phone.sees('质检总数：1250.00');
  await phone.tap(page.locator('.group-title').getByText('编辑'));
  await phone.tap(phone.card('透明封箱胶带').getByRole('checkbox'));
  await phone.tap(phone.card('塑壳断路器').getByRole('checkbox'));
  await phone.sees('已选2个');
  await phone.tap(page.locator('.edit-bar').getByText('删除'));
  await phone.tap('确定');
  await phone.tap('取消编辑');
  await phone.sees('质检总数：590.00');

  // Only a sample is taken of them, and then everything is looked at after all. What failed stays.
  await phone.tap('抽检');
  await phone.tap('保存');
  await phone.isTold('抽检数量不正确');
  const bearing = phone.card('深沟球轴承');
  await phone.tap('全检');
  await bearing.getByLabel('抽检比例').waitFor({ state: 'hidden' });
  // Whoever types while the cards are made anew loses no digit.
  const goOn = await phone.hold('ModeChange');
  await phone.tap('抽检');
  const failed = bearing.getByLabel('不合格数量');
  await failed.fill('1');
  goOn(0);
  await bearing.getByLabel('抽检比例').waitFor();
  await phone.window.keyboard.type('2');
  expect(await failed.inputValue()).toBe('12');
  await bearing.getByLabel('抽检比例').fill('10');
  await failed.fill('3');
  await bearing.getByText('94.74').waitFor();
  const filter = phone.card('气源处理三联件');
  for (const numbers of [['YX-10039-7', 'YX-10039-9'], ['YX-10039-8']]) {
    await phone.tap(filter.getByRole('button', { name: /序列号$|YX/ }));
    for (const number of numbers) await phone.tap(number);
    await phone.tap('确认');
  }
  await phone.tap('全检');
  await bearing.getByText('99.47').waitFor();
  await phone.sees('YX-10039-7,YX-10039-8,YX-10039-9');

  // What failed is split up: one piece is taken as it is, the others go back.
  await phone.swipe(bearing.getByRole('heading'));
  await phone.tap(bearing.getByText('编辑', { exact: true }));
  await phone.tap(phone.field('不合格').getByLabel('编辑'));
  await phone.tap('添加明细');
  for (const [part, quantity, reason, handling, grade] of [
    [0, '1', '外观划伤', '让步接收', '等外品'],
    [1, '2', '尺寸超差', '退货', ''],
  ] as const) {
    const card = page.locator('[data-group]').nth(part);
    const choose = async (label: string, option: string) => {
      await phone.tap(card.locator('.field').filter({ hasText: label }).getByText('请选择'));
      await phone.tap(option);
    };
    await card.getByLabel('不合格', { exact: true }).fill(quantity);
    await choose('不合格原因', reason);
    await phone.tap('确定');
    await choose('处理结果', handling);
    if (grade) await choose('质检等级', grade);
  }
  await phone.tap('保存');
  await phone.tap('确定');
  await phone.isTold('保存成功');
  await phone.sees('质检总数：590.00');
  await phone.sees('YX-10039-7,YX-10039-8,YX-10039-9');

  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap('保存');
  await phone.isTold('服务器繁忙');
  await phone.tap('保存');
  await phone.tap('杨语晨（质检部）');
  await phone.tap('确认');
  await phone.sees('申请明细入库');
  expect(await phone.card('深沟球轴承').getByRole('textbox').first().inputValue()).toBe('567.00');
});
