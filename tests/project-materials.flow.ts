import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const folder = 'sysn/view/sales/construction';

flow('material is requisitioned for a project, and what is left is returned', async ({ phone }) => {
  const lines = () => readList(String(phone.saved.lllvw)).map(({ id, num1 }) => [Number(id), Number(num1)]);
  await phone.start({ open: `${folder}/MaterialOrderList.ashx` });
  await phone.tap(phone.page.getByRole('button', { name: '添加', exact: true }));
  const pick = async (...names: string[]) => {
    await phone.tap('添加材料');
    for (const name of names) await phone.tap(name);
    await phone.tap('确定');
    await phone.sees('添加材料');
  };
  await pick('六角法兰面螺母', '弹簧垫圈');
  // Whoever picks a material again has it once.
  await phone.card('弹簧垫圈').waitFor();
  await pick('弹簧垫圈', '膨胀锚栓');
  await phone.card('膨胀锚栓').waitFor();
  expect(await phone.page.getByRole('article').count()).toBe(3);

  const washers = phone.card('弹簧垫圈');
  await phone.swipe(washers.getByRole('heading'));
  await phone.tap(washers.getByText('编辑'));
  await phone.sees('领料明细编辑');
  await phone.field('数量').getByRole('textbox').fill('12.5');
  await phone.tap('确定');
  await until(async () => Number(await washers.getByRole('textbox').inputValue()) === 12.5);
  await phone.tap('保存');
  await phone.isTold('保存成功');
  expect(lines()).toEqual([[102, 35], [103, 12.5], [202, 35]]); // prettier-ignore
  await washers.getByText('12.5 个').waitFor();
  await phone.tap(washers.getByText('出库', { exact: true }));
  await phone.isTold('操作成功');
  const store = 'sysa/mobilephone/storeManage/store/list.asp';
  await phone.start({ open: store });
  await washers.getByText('848.5个').waitFor();

  await phone.start({ open: `${folder}/MaterialReturn.ashx` });
  await pick('12.50 个');
  await phone.tap('保存');
  await phone.isTold('保存成功');
  expect(readList(String(phone.saved.lllvw)).map(({ num1 }) => Number(num1))).toEqual([12.5]);
  await phone.start({ open: `${folder}/MaterialReturnList.ashx` });
  await phone.tap(washers.getByText('入库', { exact: true }));
  await phone.isTold('操作成功');
  await phone.start({ open: store });
  await washers.getByText('861个').waitFor();
});

flow('of the material that waits for a task, what is ticked is taken', async ({ phone }) => {
  await phone.start({ open: `${folder}/MaterialOrder.ashx?task=1` });
  await phone.tap('确认领料');
  await phone.isTold('请选择材料');
  await phone.card('弹簧垫圈').getByRole('checkbox').check();
  await phone.tap('确认领料');
  await phone.isTold('保存成功');
  expect(readList(String(phone.saved.lllvw)).map(({ id }) => id)).toEqual(['103']);
});
