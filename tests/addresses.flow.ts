import { flow } from './harness/flow.ts';

flow('an address is edited, another deleted, and a third chosen for a delivery', async ({ phone }) => {
  const { page } = phone;
  const card = (name: string) => page.getByRole('button', { name });
  await phone.start({ open: 'sysn/view/sales/delivery/Delivery.ashx' });
  await phone.tap(card('陈建国'));

  await phone.swipe(card('周文博'));
  await phone.tap(page.getByRole('button', { name: '编辑' }).nth(2));
  await page.getByLabel('手机').fill('13900002013');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('13900002013/0571-88230045');

  await phone.swipe(card('林晓燕'));
  await phone.tap(page.getByRole('button', { name: '删除' }).nth(1));
  await phone.tap('确定');
  await phone.isTold('删除成功');
  await card('林晓燕').waitFor({ state: 'detached' });

  await phone.tap(card('周文博'));
  await phone.sees('发货登记');
  await card('周文博').waitFor();
});
