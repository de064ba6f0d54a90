import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const list = 'sysa/mobilephone/officemanage/interaction/list.asp';
const topic = '新到的轴承和传感器已上架';

flow('colleagues’ posts are read and answered', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: list });
  const card = phone.card(topic);
  await phone.tap(card.locator('.rich-content img').nth(1));
  const viewer = phone.display.getByRole('dialog', { name: '图片' });
  await viewer.getByText('2 / 3').waitFor();
  await viewer.tap();

  await phone.tap(card.getByRole('button', { name: '互动评论' }));
  const box = page.getByRole('textbox', { name: '请输入评论内容' });
  // Whatever a comment is made of, it covers nothing else.
  const reply = '<p style="margin-top:-3rem;padding-bottom:3rem;opacity:0.9">周一来取</p>';
  await box.fill(reply);
  // The answer gets lost, and the reply stands.
  await phone.trouble({ fail: 'status', times: 1, page: 'interaction/add' });
  await phone.tap(page.getByRole('button', { name: '发送' }));
  await phone.isTold('访问不太顺畅，请稍后再试');
  expect(await box.textContent()).toBe(reply);
  await phone.tap(page.getByRole('button', { name: '发送' }));
  await card.getByText('周一来取').waitFor();

  await phone.tap(card.getByRole('button', { name: '互动查看' }));
  await phone.tap(page.getByRole('tab', { name: '已读' }));
  await phone.sees(/^\d{4}-\d\d-\d\d 10:20$/);
  await phone.tap('关闭');

  await phone.tap(topic);
  await phone.tap(page.getByRole('button', { name: '回复' }).first());
  await page.getByRole('textbox', { name: '请输入回复内容' }).fill('收到');
  await phone.tapAndLeave(page.getByRole('button', { name: '发送' }));
  await phone.goBack();
  await card.getByText('收到').waitFor();
});

flow('an own post is published, changed and deleted', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: list });
  await phone.tap(page.getByRole('button', { name: '添加' }));
  await page.getByLabel('互动主题').fill('周六团建');
  await page.locator('.ql-editor').fill('九点在大门口集合');
  await phone.tap('#喜报#');
  await phone.tap(page.getByRole('radio', { name: '部分' }));
  for (const name of ['采购部', '物料采购组']) await phone.tap(name);
  await phone.tap(page.getByRole('checkbox', { name: '孙海川' }));
  await phone.tap('确定');
  await phone.sees('部分可见');
  await phone.tap('发表');

  await phone.tap('周六团建');
  await phone.tap(page.getByRole('button', { name: '更多' }));
  await phone.tap('修改');
  await page.locator('.ql-editor').fill('改到八点');
  await phone.tap('发表');
  await phone.sees('改到八点');
  await phone.tap(page.getByRole('button', { name: '更多' }));
  await phone.tap('删除');
  await phone.tap('确定');
  await phone.card(topic).waitFor();
  await page.getByText('周六团建').waitFor({ state: 'detached' });
});
