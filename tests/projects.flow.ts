import { flow } from './harness/flow.ts';

flow('work on a site is reviewed on its card, and opened from there', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/construction/ConstructionReportList.ashx' });
  const report = phone.card('电缆桥架安装');
  await phone.tap(report.getByText('审核'));
  await phone.tap('取消');
  await phone.tap(report.getByText('审核'));
  await phone.tap('确定');
  await phone.isTold('审核成功');
  await report.getByText('审批通过').waitFor();

  await phone.tap(report.getByText('查看'));
  await phone.sees('施工记录详情');
  await phone.sees('36.5 米');
});

flow('a worker finishes a task, and reads what it was about', async ({ phone }) => {
  await phone.start({
    open: 'sysn/view/sales/pages/engineeringprojects/construction/ConstructionMobileTaskList.ashx',
  });
  const task = phone.card('电缆桥架安装');
  await phone.tap(task.getByText('完成', { exact: true }));
  await phone.sees('确定要完成该阶段吗？');
  await phone.tap('确定');
  await phone.isTold('完成成功');
  await task.getByText('100.00%').waitFor();

  await phone.tap(task.getByText('电缆桥架安装'));
  await phone.sees('施工任务详情');
});

flow('a phase that is reported as finished has come all the way', async ({ phone }) => {
  const folder = 'sysn/view/sales/pages/engineeringproject/project/';
  await phone.start({ open: `${folder}ProjectStageReportAdd.ashx?ord=1&phase=4` });
  await phone.holds('完成百分比', '60.00');
  await phone.field('完成百分比').getByRole('textbox').fill('75');
  await phone.tap('已完成');
  await phone.field('完成百分比').getByText('100.00').waitFor();
  await phone.tap('执行中');
  await phone.holds('完成百分比', '75.00');
  await phone.tap('已完成');
  await phone.field('完成百分比').getByText('100.00').waitFor();
  await phone.tap('保存');
  await phone.isTold('汇报成功');
});

flow(
  'the phases of a project lie in one another; each is reported and read from its card',
  async ({ phone }) => {
    await phone.start({
      open: 'sysn/view/sales/pages/engineeringproject/project/ProjectsEngineeringList.ashx',
    });
    await phone.tap(phone.card('远岫二号').getByText('项目阶段'));
    const phase = phone.page.getByRole('article').filter({ hasText: '主机就位' }).last();
    await phone.tap(phase.getByText('汇报', { exact: true }));
    await phone.sees('汇报时间');
    await phone.goBack();
    await phone.tap(phase.getByText('主机就位'));
    await phone.sees('阶段详情');
  },
);
