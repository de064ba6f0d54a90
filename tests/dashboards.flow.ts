import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

/** What was asked for last. */
const lastAsked = ({ posted }: Phone) => posted[posted.length - 1]!.values;

/** The figures that the dashboard asks for together. */
const FIGURES = 15;

flow('the dashboard refreshes itself, and shows the year or the month', async ({ phone }) => {
  /** That of the last refresh. */
  const time = phone.page.locator('time');
  // The hours of the dashboard pass in moments.
  await phone.window.addInitScript(() => {
    const { setInterval } = window;
    window.setInterval = ((task: () => void, delay: number) =>
      setInterval(task, delay > 60_000 ? 1500 : delay)) as typeof window.setInterval;
  });
  await phone.start({ open: 'view/statistics/business.html' });
  await phone.sees('本年利润率');
  const before = await time.textContent();
  await until(async () => (await time.textContent()) !== before);

  await phone.tap('本月');
  await phone.sees('本月利润率');
  // What a server with trouble doesn't answer comes with the next refresh.
  await phone.trouble({ fail: 'html', times: FIGURES });
  await phone.tap('本年');
  await phone.isTold('访问不太顺畅，请稍后再试');
  await phone.sees('本年利润率');
});

flow(
  'quick taps lead back through the years of a company, and its subsidiaries are compared',
  async ({ phone }) => {
    const { page } = phone;
    const year = new Date().getFullYear();
    await phone.start({ open: 'view/analysis/fx.html' });
    await phone.tap('全集团');
    await phone.tap('远岫物流有限公司');
    await phone.sees('月度走势');
    await phone.trouble({ delay: 300 });
    const back = page.getByRole('button', { name: '上一年' });
    for (let taps = 0; taps < 3; taps++) await back.tap();
    await phone.sees(`${year - 3}年`);
    await until(async () => String(lastAsked(phone).CurrYear).startsWith(`${year - 3}-`));
    await phone.trouble({});

    await phone.tap('查看子公司对比数据');
    const total = page.getByText(/^销售总额/);
    const byContract = await total.textContent();
    await phone.tap('按回款');
    await until(async () => (await total.textContent()) !== byContract);
    await phone.goBack();
    await phone.sees(`${year - 3}年`);
  },
);
