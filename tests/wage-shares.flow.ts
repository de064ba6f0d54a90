import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const folder = 'sysn/view/produceV2/ProcedureProgres/';

flow('people who report a process together share its wages by their hours', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}ProcessReport_Mobile.ashx?process=2&worker=1` });
  await phone.tap(phone.field('生产人员'));
  await phone.tap('生产部');
  await phone.tap('装配车间');
  await phone.tap(page.getByRole('checkbox', { name: '吴承泽' }));
  await phone.tap('确定');
  await phone.tap(phone.field('工资分摊'));
  await phone.tap('按工作时长');
  await phone.tap('设置');
  await phone.sees('分摊明细');

  // Another rule brings other entries, even if the answer is late. The first one is what they want.
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap(phone.field('工资分摊'));
  await phone.tap('手动填写比例');
  await phone.isTold('访问不太顺畅');
  await phone.tap('保存');
  await phone.isTold('分摊明细 已变更，请核对后重试');
  await phone.card('吴承泽').getByLabel('分摊比例').fill('30');
  await phone.tap('保存');
  await phone.isTold('分摊比例之和必须为100%');
  await phone.tap(phone.field('工资分摊'));
  await phone.tap('按工作时长');
  await phone.card('吴承泽').getByLabel('工作时长').fill('2');
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap('保存');
  await phone.isTold('访问不太顺畅');
  await phone.tap('保存');
  await phone.isTold('保存成功');

  await phone.card('转子压装').getByLabel('合格数量').fill('20');
  await phone.tap('提交汇报');
  await phone.isTold('汇报成功');
});

flow('a report of a whole order takes over the rule on which people have agreed', async ({ phone }) => {
  await phone.start({ open: `${folder}ProcessReportWAReport_Mobile.ashx` });
  await phone.tap('扫描');
  await phone.sees('请扫派工单码');
  await phone.scan('PG00001');
  const process = phone.card('转子压装');
  await phone.tap(process.getByText('生产人员'));
  await phone.tap('采购部');
  await phone.tap(phone.page.getByRole('checkbox', { name: '王若溪' }));
  await phone.tap('确定');
  await phone.tap(process.getByText('工资分摊'));
  await phone.tap('按工作时长');
  await phone.tap('设置');
  await phone.sees('分摊明细');
  await phone.tap(phone.field('工资分摊'));
  await phone.tap('手动填写比例');
  await phone.sees('分摊比例（%）');
  await phone.tap('保存');
  await phone.isTold('保存成功');
  await process.getByText('手动填写比例').waitFor();
});

flow('reports are looked up and checked; each shows how its wages are shared', async ({ phone }) => {
  await phone.start({ open: `${folder}ProcessReportList_Summary_Mobile.ashx` });
  await phone.tap(phone.card('缸筒珩磨'));
  await phone.sees('待审核');
  await phone.tap('按工作时长');
  await phone.sees('37.50');
  expect(await phone.page.getByText('保存', { exact: true }).count()).toBe(0);
  await phone.goBack();
  await phone.sees('工序汇报详情');
  await phone.goBack();

  await phone.tap('批量审核');
  await phone.tap(phone.card('缸筒珩磨').getByRole('checkbox'));
  await phone.tap('审核');
  await phone.sees('缸筒珩磨（24）');
  await phone.tap('保存');
  await phone.isTold('审核成功');
  await phone.tap(phone.card('缸筒珩磨'));
  await phone.sees('已审核');
});
