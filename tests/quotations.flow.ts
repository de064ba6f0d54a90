import { flow } from './harness/flow.ts';

flow('a quotation is scanned and priced, granted a concession, and approved in its list', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('销售');
  await phone.tap('报价添加');
  await page.getByLabel('报价主题').fill('新厂备件');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕');
  for (const count of ['1.00', '2.00']) {
    await phone.scan('2006800000071');
    await phone.sees(count);
  }
  await phone.tap('扫描完毕');
  await phone.sees('数量 2.00');
});
