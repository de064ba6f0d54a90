import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const folder = 'sysn/view/produceV2/QualityControl/Procedure/';

flow('a process is inspected line by line, and the result approved', async ({ phone }) => {
  await phone.start({ open: `${folder}MobileAddQC.ashx` });
  await phone.tap(phone.page.getByText('请选择').first());
  await phone.tap(phone.card('定子嵌线（PG00001）'));
  await phone.sees('送检数量');
  await phone.tap('按明细录入');
  await phone.tap('质检明细');
  await phone.sees('添加明细');

  const sent = phone.page.getByLabel('送检数量');
  await sent.first().fill('20');
  await phone.tap('添加明细');
  await phone.sees('明细2');
  await sent.nth(1).fill('5');
  await phone.tap('保存');
  await phone.sees('100.00');
  await phone.tap('保存');
  await phone.sees('审批人');
  await phone.tap(phone.page.getByRole('checkbox').first());
  await phone.tap(phone.page.getByRole('dialog').getByText('确认', { exact: true }));
  await phone.isTold('保存成功');
  expect(phone.saved).toMatchObject({ SJID: '1', SerialNumber: '25.00', QTConform: '25.00' });

  await phone.start({ open: `${folder}MobileApprovalQC.ashx?ord=1` });
  await phone.sees('外观,尺寸');
  await phone.sees('首件尺寸 < 公差上限，表面有轻微划痕');
  await phone.tap('提交');
  await phone.isTold('审批成功');
});
