import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

flow('a contract is followed down to the processes of one dispatch', async ({ phone }) => {
  const { page } = phone;
  const cards = page.getByRole('article');
  await phone.start();
  await phone.tap('生产');
  await phone.tap('生产进度追踪');
  await phone.sees('三相异步电动机');
  expect(await cards.count()).toBe(3);

  // The server has trouble with the second page: whoever scrolls on gets it.
  await phone.tap('查看更多 >>');
  await phone.sees('第 1/2 页');
  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.scrollTo('第 2/2 页');
  await phone.isTold('服务器繁忙，请稍后再试');
  expect(await cards.count()).toBe(12);

  await phone.tap('微型减速电机');
  await phone.sees('生产进度——微型减速电机');
  expect(await cards.count()).toBe(10);
  for (const count of [20, 23]) {
    await cards.last().scrollIntoViewIfNeeded();
    await until(async () => (await cards.count()) === count);
  }
  await phone.tap(cards.filter({ hasText: 'PG00002' }));
  await phone.sees('加工工序');
  await page.getByRole('img', { name: '加工工序' }).locator('canvas').waitFor();
});

flow('another contract is searched, and takes the place of the first', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysa/mobilephone/salesManage/contract/content.asp?ord=43' });
  await phone.tap(page.getByRole('button', { name: '更多' }));
  await phone.tap('生产进度');
  await phone.sees('订单生产进度追踪');
  await phone.sees('三相异步电动机');
  await page.getByRole('searchbox').fill('');
  await phone.tap('搜索');
  const chosen = phone.card('HT0030');
  const title = await chosen.getByText('供货合同').textContent();
  await phone.tap(chosen);
  await until(async () => (await page.getByRole('searchbox').inputValue()) === title);
  expect(await page.getByText('三相异步电动机').count()).toBe(0);
});

flow('a production order shows its output, and leads to its processes', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/produce/ProductionOrderProgressList.ashx', language: 'en' });
  await phone.tap(phone.page.getByRole('article').nth(1));
  await phone.sees('Approved output');
  await phone.tap('PG00002');
  await phone.sees('Progress of the processes');
  await phone.sees('齿轮加工');
  await phone.goBack();
  await phone.tap(phone.page.getByRole('button', { name: '0.00%' }));
  await phone.sees('Reported work');
});
