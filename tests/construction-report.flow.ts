import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';

flow('workers, materials and machines of a construction are reported together', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysn/view/sales/construction/ConstructionReport.ashx' });
  await phone.sees('人工3');
  await phone.card('人工2').getByLabel('工作时长').fill('7.5');
  await phone.card('电缆桥架').getByLabel('本次用量').fill('12');
  // One of the machines wasn't there.
  await phone.scrollToEnd();
  await phone.card('设备1').getByLabel('删除').click();
  await phone.tap('确定');
  await expect.poll(() => page.getByText('设备2').count()).toBe(0);
  await phone.card('电焊机').getByLabel('使用台班').fill('1');
  await phone.tap('保存');
  await phone.isTold('汇报成功');
  const amounts = (list: string) => readList(String(phone.saved[list])).map(({ amount }) => Number(amount));
  expect(amounts('ConstructionReportLaborCost')).toEqual([0, 7.5, 0]);
  expect(amounts('ConstructionReportMaterialList')).toEqual([0, 12]);
  expect(amounts('ConstructionMachinerysList')).toEqual([1]);
});
