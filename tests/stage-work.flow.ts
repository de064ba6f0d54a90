import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

flow('the work on a stage of a sales project is started, and finished', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysn/view/sale/chance/ProcNodeList.ashx' });
  await phone.tap(phone.card('待启动').getByText('启动', { exact: true }));
  await phone.sees('确定启动此工作？');
  await phone.tap('确定');
  await phone.isTold('启动成功');

  const waiting = page.getByRole('article').filter({ hasText: '待审核' });
  const before = await waiting.count();
  await phone.tap(phone.card('执行中').getByText('执行', { exact: true }));
  await phone.sees('阶段工作');
  const completion = page.getByText('%', { exact: true });
  await completion.waitFor();
  await phone.tap(page.getByText('执行中'));
  await phone.tap('执行完毕');
  await completion.waitFor({ state: 'hidden' });
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('保存成功');
  await until(async () => (await waiting.count()) === 1 + before);
});
