import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const open = 'sysn/view/produceV2/ProcedureProgres/ProcessReportScanf_Mobile.ashx';

flow('a process is scanned, and the work on it reported', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.tap(page.getByRole('button', { name: '扫一扫' }).first());
  await phone.sees('手动输入');
  await phone.scan('GX002');
  await phone.sees('转子压装（PG00001）');
  await phone.trouble({ delay: 800, times: 2 });
  await phone.tap('下一步');
  await phone.sees('待汇报数量');
  await phone.hasPages(2);
  await phone.card('转子压装').getByLabel('合格数量').fill('20');
  await phone.tap('提交汇报');
  await phone.isTold('汇报成功');
});

flow('a process is picked from the plans; what is wrong with the quantities is told', async ({ phone }) => {
  await phone.start({ open });
  await phone.tap('手动添加');
  await phone.tap(phone.card('齿轮箱装配'));
  await phone.sees('微型减速电机 × 120');
  await phone.card('齿轮箱装配').getByLabel('合格数量').fill('100');
  await phone.card('齿轮箱装配').getByLabel('返工数量').fill('5');
  await phone.scrollTo('手动添加');
  await phone.tap('手动添加');
  await phone.card('电机装配').getByLabel('合格数量').fill('121');
  await phone.sees('22.6');
  await phone.tap('提交汇报');
  await phone.isTold('汇报数量超过待汇报数量');
  await phone.card('电机装配').getByLabel('合格数量').fill('120');
  await phone.tap('提交汇报');
  await phone.isTold('汇报成功');
});

flow('a report says which tools were needed, and how many of each', async ({ phone }) => {
  await phone.start({
    open: 'sysn/view/produceV2/ProcedureProgres/ProcessReport_Mobile.ashx?process=2&worker=1',
  });
  await phone.sees('未指定');
  await phone.tap(phone.field('指定用具'));
  await phone.tap(phone.card('硬质合金刀片').getByLabel('增加'));
  await phone.tap('添加用具');
  await phone.tap('工具');
  const wrench = phone.card('扭力扳手').getByRole('button');
  await phone.tap(wrench);
  await phone.tap(wrench);
  await phone.tap('选好了(2)');
  await phone.sees('共3条');
  await phone.tap(phone.card('数显卡尺').getByRole('checkbox'));
  await phone.trouble({ fail: 'refuse', times: 1, page: 'ToolsAppoint' });
  await phone.tap('确认');
  await phone.isTold('服务器繁忙，请稍后再试');
  await phone.tap('确认');
  await phone.sees('已指定');
  // What was assigned is there again.
  await phone.tap(phone.field('指定用具'));
  await phone.sees('共2条');
  expect(await phone.card('扭力扳手').getByLabel('定额数量').inputValue()).toBe('2.00');
});
