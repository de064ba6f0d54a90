import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const folder = 'sysa/mobilephone/statisticsManage/';

const chartOf = ({ page }: Phone) => page.getByRole('img', { name: '采购统计' });

/** What was asked last, without the host's address. */
const lastList = ({ posted }: Phone) => posted.findLast(({ page }) => page === 'purchase')!.values;

flow('sales are seen by day, week and month, and a column leads to its contracts', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}sales.asp` });
  const chart = page.getByRole('img', { name: '销售统计' });
  const seen: (string | null)[] = [];
  for (const period of ['日', '周', '月']) {
    await phone.tap(page.getByRole('tab', { name: period, exact: true }));
    await until(async () => expect(seen).not.toContain(await page.getByText(/ ~ /).textContent()));
    seen.push(await page.getByText(/ ~ /).textContent());
  }
  const picture = () => chart.screenshot().then((image) => image.toString('base64'));
  const before = await picture();
  await phone.swipe(chart, 'right');
  await until(async () => (await picture()) !== before);

  const { width, height } = (await chart.boundingBox())!;
  await chart.tap({ position: { x: width * 0.35, y: height * 0.85 } });
  await phone.sees('合同明细');
  await phone.sees(/共\d+条/);
  const dates = await page.getByText(/^\d+-\d+-\d+$/).allTextContents();
  expect(new Set(dates.map((date) => date.slice(0, 7))).size).toBe(1);
  await phone.goBack();

  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap(page.getByRole('tab', { name: '年' }));
  await phone.isTold('服务器繁忙，请稍后再试');
  await phone.tap('加载失败，点击重试');
  await chart.waitFor();
});

flow(
  'a ranking is narrowed, goes on page by page, and leads to the records of an entry',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open: `${folder}purchase.asp` });
    await phone.tap('采购排行');
    await phone.sees('共40条');
    await phone.scrollTo('没有更多数据了~');
    expect(await page.getByRole('button', { name: /^40/ }).count()).toBe(1);

    await phone.tap(page.getByRole('button', { name: '筛选' }));
    await phone.tap('办公采购');
    await phone.tap('确定');
    await until(() => expect(lastList(phone)).toMatchObject({ kind: '4', searchMode: 1 }));
    await phone.tap(page.getByRole('listitem').first().getByRole('button'));
    await phone.sees('统计明细');
    const orders = page.getByRole('article');
    await orders.first().waitFor();
    expect(await orders.filter({ hasNotText: '办公采购' }).count()).toBe(0);
  },
);

flow('the pages for products and expenses show a statistic by the places of its tabs', async ({ phone }) => {
  await phone.start({ open: `${folder}purchase.asp` });
  /** Opens the statistic of the page in front on another page, as a host may. */
  const openOn = async (path: string) => {
    await phone.sees(/^总计/);
    await phone.page.locator('body').evaluate((_, path) => {
      const { qvml, url } = window.host!.webview.currentWebview() as { qvml?: object; url?: string };
      window.host!.webview.create(`../${path}.html`, path, { zindex: 1 }, { qvml, url });
    }, path);
  };
  await openOn('view/sta-cptj');
  await phone.sees(/^总计/);
  await phone.tap('毛利排行');
  await phone.sees('共60条');
  await phone.goBack();
  await openOn('view/sta-fytj');
  await phone.tap(phone.page.getByRole('tab', { name: '年' }));
  await phone.sees(/~ \d+-12-31/);
  await chartOf(phone).waitFor();
});
