import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const sales = 'sysa/mobilephone/salesManage/';

flow('a document is shared: some may look at it, others may download it, too', async ({ phone }) => {
  const { page } = phone;
  const document = 'sysn/view/office/document/DocumentShare.ashx?ord=1';
  await phone.start({ open: document });
  await phone.tap(page.getByRole('checkbox', { name: '王若溪' }));
  await phone.tap('已选 3 个');
  const rights = page.getByRole('listitem').filter({ hasText: '王若溪' }).last();
  await phone.tap(rights.getByLabel('下载'));
  await phone.tap(page.getByRole('dialog').getByRole('button', { name: '确定' }));
  await phone.tap('确定');
  await phone.isTold('共享成功');

  await phone.start({ open: document });
  await phone.tap('已选 3 个');
  expect(await rights.getByLabel('浏览').isChecked()).toBe(true);
  expect(await rights.getByLabel('下载').isChecked()).toBe(false);
});

flow('a contract is shared with colleagues, who are ticked when it is opened again', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('销售');
  await phone.tap('合同');
  await phone.tap(phone.card('HT0047').getByText('共享'));
  await phone.tap('共享给以下用户');
  await phone.tap(page.getByRole('checkbox', { name: '总经办' }));
  await phone.sees('已选择（5）');
  await phone.tap('总经办');
  await phone.tap(page.getByRole('checkbox', { name: '李丽华' }));
  await phone.trouble({ fail: 'status', times: 1, page: 'share' });
  await phone.tap(page.getByRole('button', { name: '确定' }).last());
  await phone.isTold('访问不太顺畅');
  await phone.tap(page.getByRole('button', { name: '确定' }).last());
  await phone.isTold('共享成功');

  await phone.tap(phone.card('HT0047'));
  await phone.sees('秦子墨、周子墨、曹嘉禾');
  await phone.start({ open: `${sales}contract/share.asp?ord=47` });
  await phone.tap('总经办');
  expect(await page.getByRole('checkbox', { name: '秦子墨' }).isChecked()).toBe(true);
  expect(await page.getByRole('checkbox', { name: '李丽华' }).isChecked()).toBe(false);
});

flow('a customer whom nobody looks after is handed over to a colleague', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('销售');
  await phone.tap('客户池');
  await phone.sees('共9条');
  await phone.tap(phone.card('KH0004').getByText('指派'));
  await phone.tap(page.getByRole('button', { name: '确定' }));
  await phone.isTold('请选择指派人员');
  await phone.tap('采购部');
  await phone.tap(page.getByRole('radio', { name: '王若溪' }));
  await phone.tap(page.getByRole('button', { name: '确定' }));
  await phone.isTold('指派成功');
  await phone.sees('共8条');
  await phone.start({ open: `${sales}custom/list.asp` });
  await phone.card('砚北轨道交通有限公司').getByText('王若溪').waitFor();
});

flow('a repair order takes what the customer has asked for, and its engineer', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${sales}repair/deallist.asp` });
  await phone.tap(page.getByRole('button', { name: '添加' }));
  await phone.tap(phone.field('工程师').getByRole('button'));
  await phone.tap('技术部');
  await phone.tap('卫若溪');
  await phone.field('工程师电话').getByText('19900001043').waitFor();
  await phone.tap(phone.field('受理单').getByRole('button'));
  await phone.tap(phone.card('SH0022'));
  await phone.field('联系电话').getByText(/^199/).waitFor();
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('保存成功');
  await phone.sees('共19条');
});
