import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

flow('journeys are searched and sorted, and one is followed to its end', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysn/view/office/pages/journey/LineList.ashx' });
  await phone.sees('共64条');
  await phone.tap(page.getByPlaceholder('搜索内容'));
  await page.getByPlaceholder('搜索', { exact: true }).fill('秦子墨');
  await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
  await phone.sees('共3条');
  const cards = page.getByRole('article');
  const latestFirst = await cards.allTextContents();
  await phone.tap(page.getByRole('button', { name: '出发时间' }));
  await expect.poll(() => cards.allTextContents()).toEqual(latestFirst.toReversed());

  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap(cards.last());
  await phone.isTold('访问不太顺畅');
  await phone.tap('加载失败，点击重试');
  const sheet = page.getByRole('dialog', { name: '轨迹信息' });
  const points = sheet.getByRole('listitem');
  await points.first().getByText('上海市嘉定区曹安公路4800号').waitFor();
  await points.nth(1).getByText('(客户不在，约好下午再来)').waitFor();
  await phone.tap(points.nth(3).getByLabel('查看图片2'));
  const shown = phone.display.getByRole('dialog', { name: '图片' }).locator('img').last();
  await shown.evaluate((image: HTMLImageElement) => image.decode());
  await phone.goBack();
  await phone.tap(sheet.getByText('关闭'));
  await sheet.waitFor({ state: 'hidden' });
});
