import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const openFromSettings = ({ window }: Phone, name: string) =>
  window.getByRole('navigation', { name: '主机菜单' }).getByText(name).click();

flow('a user sends a suggestion, and goes back to where he was', async ({ phone }) => {
  const { page, window } = phone;
  const told: string[] = [];
  window.on('dialog', (dialog) => {
    told.push(dialog.message());
    void dialog.accept();
  });
  await phone.start();
  await phone.sees('采购');
  await openFromSettings(phone, '意见反馈');
  const form = page.frameLocator('iframe');
  await form.getByLabel('您的姓名').fill('陈建国');
  await form.getByLabel('建议内容').fill('希望列表能记住筛选条件');
  await form.getByText('提交').click();
  expect(told).toEqual(['请填写联系电话！']);

  await form.getByLabel('联系电话').fill('138 0013 8001');
  const answers = '**/quorvel_advice_cus.asp?*';
  await window.route(answers, (route) => route.abort(), { times: 1 });
  await form.getByText('提交').click();
  await until(() => expect(told[1]).toBe('网络连接失败，请稍候重试'));
  const sent = window.waitForRequest(answers);
  await form.getByText('提交').click();
  expect((await sent).url()).toMatch(
    /\?uid=example&name=%u9648%u5EFA%u56FD&company=&phone=138%200013%208001&/,
  );
  await form.getByText('感谢您的建议').waitFor();
  await page.getByRole('button', { name: '返回' }).click();
  await phone.sees('采购');
});

flow('a user reads the privacy policy', async ({ phone }) => {
  await phone.start();
  await phone.sees('采购');
  await openFromSettings(phone, '关于');
  const opened = phone.window.context().waitForEvent('page');
  await phone.tap('隐私保护政策');
  const policy = await opened;
  await policy.getByRole('heading', { name: '隐私保护政策' }).waitFor();
  await policy.close();
  await phone.tap(phone.page.getByRole('button', { name: '返回' }));
  await phone.sees('采购');
});
