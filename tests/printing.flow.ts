import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const order = 'sysn/view/store/caigou/caigoubill.ashx?ord=200';

flow('an order is sealed, looked at and printed once, however slow the server is', async ({ phone }) => {
  await phone.start({ open: order });
  await phone.tap(phone.page.getByLabel('更多'));
  await phone.tap('远程打印');
  await phone.page.getByLabel('预览').waitFor();

  await phone.tap('采购单（一份）');
  await phone.tap('采购合同（一式两份）');
  await phone.tap('请选择');
  await phone.tap('采购专用章');
  await phone.tap('骑缝章');
  await phone.tap('左对齐');
  const password = phone.page.getByLabel('密码验证');
  await password.fill("13'57");
  await phone.tap('确定');
  await phone.sees('密码不正确');
  await password.fill('246810');
  await phone.tap('确定');
  await password.waitFor({ state: 'hidden' });
  const log = async () => (await phone.log()).join();
  await until(async () => (await log()).includes('password='));
  expect(await log()).not.toMatch(/246810|13(?:'|%27)57/);
  await phone.tap(phone.page.getByLabel('预览'));
  await phone.display.getByRole('dialog', { name: '图片' }).click();

  await phone.tap(phone.page.getByRole('button', { name: '远程打印' }));
  await phone.sees('采购部激光打印机');
  const goOn = await phone.hold();
  await phone.tap('采购部激光打印机');
  const confirm = phone.page.getByText('确认', { exact: true });
  await phone.tap(confirm);
  await confirm.tap({ force: true });
  goOn();
  await phone.isTold('发送成功');
  expect(phone.posted.filter(({ values }) => values.printerid === 'office')).toHaveLength(1);
});

flow('a failing server and an ended log-in keep no one from printing', async ({ phone }) => {
  await phone.start({ open: order });
  await phone.tap(phone.page.getByLabel('更多'));
  await phone.trouble({ fail: 'half', times: 2 });
  await phone.tap('远程打印');
  await phone.isTold('访问不太顺畅，请稍后再试');
  await phone.trouble({ fail: 'logout', times: 2 });
  await phone.tap('加载失败，点击重试');
  await phone.display.getByText('重新登录', { exact: true }).click();
  await phone.tap('加载失败，点击重试');
  await phone.tap(phone.page.getByRole('button', { name: '远程打印' }));
  await phone.sees('采购部激光打印机');
});
