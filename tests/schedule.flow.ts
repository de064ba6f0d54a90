import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const home = 'sysa/mobilephone/officemanage/plan/schedule.asp';

/** Shows another view of the schedule. */
async function choose(phone: Phone, ...names: string[]): Promise<void> {
  await phone.tap(phone.page.getByLabel('按视图'));
  for (const name of names) await phone.tap(name);
}

flow('a day is picked in the calendar, and one of its plans opened, another deleted', async ({ phone }) => {
  const { page } = phone;
  const days = page.locator('.calendar-side:not(.beside) .calendar-day');
  const title = page.locator('.calendar-period');
  const plans = page.getByRole('listitem');
  await phone.start({ open: home });
  await phone.sees('部门晨会');
  await phone.tap(page.getByLabel('展开月'));
  const today = await title.textContent();
  await phone.swipe(days.nth(17));
  await until(async () => (await title.textContent()) !== today);
  await phone.tap(days.filter({ hasText: /^15$/ }));
  const rack = plans.filter({ hasText: '号货架' }).first();
  await phone.tap(rack.getByRole('button').first());
  await phone.sees('日计划详情');
  await phone.goBack();
  await rack.waitFor();
  const count = await plans.count();
  await phone.tap(page.getByLabel('删除').first());
  await phone.tap('确定');
  await until(async () => (await plans.count()) === count - 1);
  await phone.tap(page.getByRole('tab', { name: '周' }));
  await phone.sees('本周目标');
});

flow('plans are seen by how urgent they are, also the next time', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: home });
  await choose(phone, '四象限', '今天');
  await phone.tap(page.getByLabel('放大').first());
  await phone.sees(/^核对本周到货计划/);
  expect(await page.getByText('III 不重要紧急').isVisible()).toBe(false);
  await phone.start({ open: home });
  await phone.sees('III 不重要紧急');
  await phone.sees('部门晨会');
});

flow('a manager goes through the reports, filters them and writes a review', async ({ phone }) => {
  const { page } = phone;
  const cards = page.getByRole('article');
  const count = async () => Number(/\d+/.exec((await page.getByText(/^共\d+条$/).textContent())!)![0]);
  await phone.start({ open: home });
  await choose(phone, '列表', '日报');
  await phone.tap(page.getByRole('tab', { name: '待点评' }));
  await cards.first().waitFor();
  const waiting = await count();
  const name = (await cards.first().locator('.card-value').first().textContent())!.trim();
  await phone.tap('筛选');
  await phone.tap(page.getByRole('dialog').getByText(name));
  await phone.tap('确定');
  await until(async () => (await cards.filter({ hasNotText: name }).count()) === 0);

  await phone.tap(page.getByText('点评', { exact: true }).first());
  const text = page.getByPlaceholder('请输入评定内容');
  await phone.tap('保存');
  await phone.sees('内容不能为空');
  await text.fill('资料很完整');
  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap('保存');
  await phone.isTold('服务器繁忙，请稍后再试');
  expect(await text.inputValue()).toBe('资料很完整');
  await phone.tap('保存');
  await until(async () => (await count()) === waiting - 1);
});
