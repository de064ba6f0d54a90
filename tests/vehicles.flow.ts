import { setTimeout } from 'node:timers/promises';
import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const folder = 'sysn/view/office/pages/vehicle/';

flow('an employee applies for two vehicles, each of which he picks from the list', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}CarUseMobileAdd.ashx` });
  await phone.field('用车事由').getByRole('textbox').fill('送货至无锡');
  await phone.tap('用车车辆');
  await phone.tap('用车车辆');

  const pick = async (item: string, plate: string) => {
    await phone.tap(phone.card(item).getByText('用车', { exact: true }));
    await phone.sees('选用车辆');
    // Only the button chooses.
    await phone.tap(phone.card(plate).getByText(plate));
    await phone.tap(phone.card(plate).getByRole('button', { name: '选用' }));
    await phone.card(item).getByText(plate).waitFor();
  };
  await pick('车辆1', '苏E·D6018');
  await pick('车辆2', '苏E·K6055');
  await pick('车辆3', '苏E·M6092');
  await phone.tap(phone.card('车辆2').getByLabel('删除'));
  await phone.tap('确定');
  await page.getByText('车辆3').waitFor({ state: 'detached' });
  await phone.card('车辆2').getByText('苏E·M6092').waitFor();

  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap('保存');
  await phone.isTold('访问不太顺畅');
  await phone.tap('保存');
  await phone.isTold('提交成功');
  const rows = readList(String(phone.saved.VehicleDetailsLvw));
  const drivers = rows.map(({ UseDriver }) => UseDriver);
  expect(rows.map(({ CarId, CarCode }) => [CarId, CarCode])).toEqual([
    ['1', '苏E·D6018'],
    ['3', '苏E·M6092'],
  ]);
  expect(drivers.every(Number) && drivers[0] !== drivers[1]).toBe(true);
});

flow('he sees which vehicles are free next week, and looks through those of a kind', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}CarUseMobileSearchList.ashx` });
  await phone.sees('共64条');
  // The weeks beside it are seen, too, while the finger moves them.
  const days = page.locator('.calendar-side:not(.beside) .car-week > button');
  const before = await days.last().getAttribute('aria-label');
  await phone.swipe(days.nth(5));
  await until(async () =>
    expect(Date.parse((await days.last().getAttribute('aria-label'))!)).toBe(
      Date.parse(before!) + 7 * 86_400_000,
    ),
  );
  await phone.tap(days.nth(1));
  const seesUseOn = async (place: number) => {
    const day = (await days.nth(place).getAttribute('aria-label'))!;
    await page.locator(`.car-timebar[aria-label^="${day}"]`).first().waitFor();
  };
  await seesUseOn(1);
  const filter = async () => {
    await phone.tap('筛选');
    await phone.tap(page.getByRole('dialog').getByText('轿车'));
    await phone.tap('确定');
    await phone.sees('共39条');
  };
  await filter();
  // One day is looked up within a second.
  await setTimeout(1000);
  await phone.tap(days.nth(2));
  await seesUseOn(2);

  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap(page.getByRole('tab', { name: '车辆信息' }));
  await phone.isTold('访问不太顺畅');
  await page.getByRole('tab', { name: '用车情况', selected: true }).waitFor();
  await phone.tap(page.getByRole('tab', { name: '车辆信息' }));
  await phone.sees('上次保养');
  await filter();
  await phone.scrollTo('没有更多数据了~');
  expect(await page.getByRole('article').filter({ hasText: '商务车' }).count()).toBe(0);
});
