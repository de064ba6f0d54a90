import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

flow('a quotation is priced, confirmed with a concession, and approved in its list', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('销售');
  await phone.tap('报价');
  await phone.tap(page.getByRole('button', { name: '添加', exact: true }));
  await page.getByLabel('报价主题').fill('新厂备件');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.scan('YX-10011');
  await phone.tap('扫描完毕(1)');
  await phone.sees('数量 1.00');

  // Whoever takes many pays less for each, unless the price is made for him.
  const line = phone.card('直线轴承');
  await line.getByLabel('数量').fill('100');
  await phone.sees('￥1524.00');
  await line.getByLabel('折后单价').fill('15');
  await phone.sees('￥1500.00');

  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.sees('编辑明细项');
  await page.getByLabel('折扣').fill('0.9');
  await phone.holds('折后单价', '13.50');
  await page.getByLabel('税率').fill('0');
  await page.getByLabel('含税单价').fill('20');
  await phone.holds('未税单价', '20.00');
  await phone.holds('含税总额', '1800.00');
  await phone.window.route('**/Price.ashx', (route) => route.abort(), { times: 1 });
  await phone.tap('保存');
  await phone.isTold('网络连接失败');
  await phone.tap('保存');
  await phone.goBack();
  await phone.sees('￥1800.00');
  expect(await line.getByLabel('折后单价').inputValue()).toBe('18.00');

  await phone.tap('去确认');
  await phone.sees('确认报价');
  const discount = phone.field('优惠').getByRole('textbox');
  await discount.fill('100');
  await phone.sees('1700.00');
  await phone.tap('折扣');
  await phone.sees('1800.00');
  await discount.fill('0.8');
  await phone.sees('1440.00');
  await phone.tap('提交审批');
  await phone.isTold('提交成功');

  const card = phone.card('新厂备件');
  await card.getByText('1440.00').waitFor();
  await phone.tap(card.getByText('审批', { exact: true }));
  await phone.tap('同意');
  await phone.tap('确认');
  await card.getByText('审批通过').waitFor();
});

flow('a terminal counts on from what the quotation holds', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/price/Price.ashx', vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan('YX-10011');
  await phone.tap(phone.card('直线轴承').getByLabel('增加'));
  await phone.sees('数量 2.00');
  await phone.scan('YX-10011');
  await phone.sees('数量 3.00');

  // The price that was typed gives way to that of another quantity, which the user has to see.
  const price = phone.card('直线轴承').getByLabel('折后单价');
  await price.fill('7');
  const goOn = await phone.hold('YX-10011');
  await phone.scan('YX-10011');
  await until(() => expect(phone.posted.at(-1)!.values.__currcodetext).toBe('YX-10011'));
  await phone.tap('去确认');
  goOn();
  await phone.isTold('报价明细 已变更，请核对后重试');
  await phone.sees('数量 4.00');
  expect(await price.inputValue()).toBe('16.05');
  await phone.tap('去确认');
  await phone.sees('确认报价');
});
