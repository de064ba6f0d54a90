import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const folder = 'sysa/mobilephone/';

flow('lines are ticked for a claim, and gone with it when they are deleted', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}financeManage/expenditure/add.asp` });
  await phone.sees('1244.50');
  await phone.tap('编辑');
  await phone.sees('总计：1244.5');
  await phone.tap(phone.card('办公费'));
  await phone.goBack();
  // The server has the tick, and so does the form.
  await phone.sees('1483.50');
  await phone.tap('编辑');
  await phone.tap(phone.card('交通费'));
  await phone.sees('总计：1419.5');
  await phone.tap('确定');
  await phone.sees('费用报销单');
  await phone.sees('办公费');
  await phone.sees('1419.50');

  await phone.tap('编辑');
  await phone.tap(page.getByAltText('保存'));
  await phone.tap('删除');
  await phone.isTold('删除成功');
  await phone.card('办公费').waitFor({ state: 'detached' });
  expect(await page.getByRole('article').count()).toBe(1);
});

flow('a repair takes parts, each with its quantity', async ({ phone }) => {
  await phone.start({ open: `${folder}salesManage/repair/DealWith.asp?repID=18` });
  await phone.tap('编辑');
  const bearing = phone.card('深沟球轴承');
  await phone.tap(bearing.getByRole('checkbox'));
  await phone.sees('总计：2');
  const quantity = bearing.getByLabel('数量');
  for (let tap = 0; tap < 3; tap++) await bearing.getByLabel('增加').tap();
  await quantity.press('End');
  await quantity.pressSequentially('.5');
  expect(await quantity.inputValue()).toBe('4.5');
  // The command waits for what was typed.
  await phone.tap('确定');
  await phone.sees('维修单处理');
  await phone.sees('4.5套');

  await phone.tap('编辑');
  await phone.tap(bearing.getByLabel('增加'));
  await phone.goBack();
  await phone.sees('5.5套');
});

flow('a list goes on once the server has the quantity that it shows', async ({ phone }) => {
  await phone.start({ open: `${folder}salesManage/repair/DealWith.asp?repID=18` });
  await phone.tap('编辑');
  const bearing = phone.card('深沟球轴承');
  await phone.tap(bearing.getByRole('checkbox'));
  await phone.sees('总计：2');
  await phone.trouble({ fail: 'status' });
  await bearing.getByLabel('数量').fill('15');
  await phone.tap('确定');
  await phone.isTold('访问不太顺畅');
  await phone.takesTaps(bearing);
  await phone.trouble({});
  expect(await bearing.getByLabel('数量').inputValue()).toBe('15');
  await phone.tap('确定');
  await phone.sees('维修单处理');
  await phone.sees('15套');
});

flow('lines of a contract get another unit, quantity and price', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}salesManage/contract/contractlist.asp?ord=46` });
  const boxes = phone.card('五层瓦楞纸箱');
  const drills = phone.card('直柄麻花钻头');
  await phone.tap(boxes.getByRole('button', { name: '个' }));
  await phone.tap('箱');
  await boxes.getByRole('button', { name: '箱' }).waitFor();

  // The lines come anew after each change; what is typed meanwhile stays.
  await drills.getByLabel('产品单价').fill('8');
  for (let tap = 0; tap < 3; tap++) await drills.getByLabel('增加').tap();
  await boxes.getByLabel('数量').pressSequentially('2', { delay: 600 });
  await phone.tap(phone.card('可编程控制器').getByRole('checkbox'));
  // The server writes amounts with their decimals.
  for (const amount of ['344.00', '863.00', '总计：1207.00']) await phone.sees(amount);

  await phone.tap(page.getByAltText('编辑'));
  await phone.sees('已选45.00个');
  await phone.tap('删除');
  await phone.isTold('删除成功');
  await phone.sees('共1条');
});
