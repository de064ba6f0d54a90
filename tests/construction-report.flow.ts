import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';

flow('workers, materials and machines of a construction are reported together', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysn/view/sales/construction/ConstructionReport.ashx' });
  await phone.card('人工1').getByLabel('工作时长').fill('7.5');

  // Somebody has joined them.
  await phone.tap('添加明细');
  const added = phone.card('人工4');
  await phone.tap(added.getByText('施工人员'));
  await phone.tap('曹嘉禾');
  await phone.tap(added.getByText('工价'));
  await phone.tap('HG-02 管道焊接');
  await added.getByText('焊工').waitFor();
  // There are 12 hours left.
  await added.getByLabel('工作时长').pressSequentially('50');
  await added.getByLabel('工作时长').blur();
  await phone.isTold('不可高于上限:12');
  await added.getByText('960.00').waitFor();

  await phone.tap('添加设备');
  await phone.tap('设备');
  await phone.tap('高空作业车');
  await phone.tap('确定');
  await phone.tap('选好了');
  await phone.card('设备3').getByLabel('使用台班').fill('1');
  await phone.tap('添加材料');
  await phone.tap('材料');
  await phone.tap('膨胀螺栓 M10');
  await phone.tap('确定');
  await phone.tap('选好了');
  await phone.card('膨胀螺栓').getByLabel('本次用量').fill('12');

  // Two of those from yesterday weren't there.
  await phone.tap('保存');
  await phone.isTold('请检查人工明细');
  await phone.card('人工2').getByText('请填写工作时长').waitFor();
  for (let gone = 0; gone < 2; gone++) {
    await phone.card('人工2').getByLabel('删除').click();
    await phone.tap('确定');
  }
  await page.getByText('人工3').waitFor({ state: 'detached' });
  await phone.tap('保存');
  await phone.isTold('汇报成功');
  const cells = (list: string, column: string) =>
    readList(String(phone.saved[list])).map((row) => Number(row[column]));
  expect(cells('ConstructionReportLaborCost', 'WorkHour')).toEqual([7.5, 12]);
  expect(cells('ConstructionReportLaborCost', 'TotalPrice')).toEqual([487.5, 960]);
  expect(cells('ConstructionReportMaterialList', 'Num')).toEqual([0, 0, 12]);
  expect(cells('ConstructionMachinerysList', 'amount')).toEqual([0, 0, 1]);
  await phone.start({ open: 'sysn/view/sales/construction/ConstructionReportList.ashx' });
  await phone.card('HG-02 管道焊接').getByText('19.50').waitFor();
});

flow('whoever goes back while a report is being saved stays when it is refused', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/construction/ConstructionReport.ashx' });
  const hours = (worker: string) => phone.card(worker).getByLabel('工作时长');
  await hours('人工1').fill('7.5');
  await phone.tapAndLeave('保存');
  await phone.isTold('请检查人工明细');
  await hours('人工2').fill('1');
  await hours('人工3').fill('1');
  await phone.tapAndLeave('保存');
  await phone.sees('采购单');
  const [first] = readList(String(phone.saved.ConstructionReportLaborCost));
  expect(Number(first!.WorkHour)).toBe(7.5);
});
