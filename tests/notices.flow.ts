import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const add = 'sysa/mobilephone/officeManage/notice/add.asp';

flow('a notice is written for some colleagues', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: add });
  await phone.tap(page.getByText('请选择'));
  await phone.tap('制度');
  await page.getByLabel('公告主题').fill('叉车使用规定');
  await page.locator('.ql-editor').fill('持证上岗');
  await phone.tap(page.getByRole('radio', { name: '部分' }));
  await phone.tap('采购部');
  await phone.tap(page.getByRole('checkbox', { name: '孙海川' }));
  await phone.tap('确定');
  await phone.sees('部分可见');
  await phone.tap(page.getByRole('button', { name: '发布' }).last());
  await phone.isTold('保存成功');
  const { title, intro, share, member } = phone.posted.findLast(({ values }) => 'intro' in values)!.values;
  expect([title, intro, member]).toEqual(['叉车使用规定', '持证上岗', 1]);
  expect(share).toMatch(/^0\|\|\d+$/);
});
