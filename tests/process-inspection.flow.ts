import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const folder = 'sysn/view/produceV2/QualityControl/';

flow('a process is inspected line by line, and the result approved', async ({ phone }) => {
  await phone.start({ open: `${folder}Procedure/MobileAddQC.ashx` });
  await phone.tap(phone.page.getByText('请选择').first());
  await phone.tap(phone.card('定子嵌线（PG00001）'));
  await phone.sees('送检数量');
  // No more can be sent than there is.
  await phone.page.getByLabel('送检数量').fill('60');
  await phone.page.getByLabel('质检数量').fill('40');
  await phone.page.getByLabel('质检数量').blur();
  await phone.sees('抽检');
  expect(await phone.page.getByLabel('送检数量').inputValue()).toBe('50.00');
  await phone.tap('按明细录入');
  await phone.page.getByText('抽检').waitFor({ state: 'hidden' });
  await phone.tap('质检明细');
  await phone.sees('添加明细');

  const sent = phone.page.getByLabel('送检数量');
  await sent.first().fill('20');
  await phone.tap('添加明细');
  await phone.sees('明细2');
  await sent.nth(1).fill('5');
  await phone.page.getByLabel('合格数量').nth(1).fill('4');
  await phone.tap('保存');
  await phone.isTold('合格、返工、报废数量之和应等于质检数量');
  await phone.page.getByLabel('报废数量').nth(1).fill('1');
  await phone.tap('保存');
  await phone.sees('96.00');
  await phone.trouble({ fail: 'refuse', times: 1, page: 'MobileAddQC' });
  await phone.tap('保存');
  await phone.isTold('服务器繁忙，请稍后再试');
  await phone.tap('保存');
  await phone.sees('审批人');
  await phone.tap(phone.page.getByRole('checkbox').first());
  await phone.tap(phone.page.getByRole('dialog').getByText('确认', { exact: true }));
  await phone.isTold('保存成功');
  expect(phone.saved).toMatchObject({ SJID: '1', SerialNumber: '25.00', QTConform: '24.00' });

  await phone.start({ open: `${folder}Procedure/MobileQCList.ashx` });
  await phone.tap(phone.card('转子压装').getByText('审批', { exact: true }));
  await phone.sees('外观,尺寸');
  await phone.sees('首件尺寸 < 公差上限，表面有轻微划痕');
  await phone.tap('提交');
  await phone.isTold('审批成功');
  await phone.sees('审批通过');
});

flow('what is not sent with a line of a work order becomes one of its own', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}WorkOrder/MobileOneSelfQualityTestingTaskList.ashx` });
  await phone.tap(phone.card('标准气缸').getByText('质检', { exact: true }));
  await phone.tap('按明细录入');
  await phone.tap('质检明细');
  await phone.sees('明细1');
  await page.getByLabel('送检数量').fill('50');
  await page.getByLabel('送检数量').blur();
  await phone.sees('明细2');
  expect(await page.getByLabel('送检数量').nth(1).inputValue()).toBe('30.00');
  // No more can be inspected than was sent.
  await page.getByLabel('质检数量').nth(1).fill('35');
  await page.getByLabel('质检数量').first().fill('40');
  await page.getByLabel('合格数量').first().fill('33');
  await page.getByLabel('返工数量').first().fill('7');
  await phone.tap('保存');
  await phone.sees('90.00');
  await phone.sees('抽检');
  await phone.tap('保存');
  await phone.sees('审批人');
  expect(phone.saved).toMatchObject({ SerialNumber: '80.00', NumTesting: '70.00', QTConform: '63.00' });
});
