import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

/** Waits until the list has orders, and all that are on the screen hold the texts. */
async function allHold({ page }: Phone, ...texts: string[]): Promise<void> {
  await until(async () => {
    const cards = await page.getByRole('article').allTextContents();
    expect(cards.length).toBeGreaterThan(0);
    expect(cards.filter((card) => !texts.every((text) => card.includes(text)))).toEqual([]);
  });
}

/** The amounts of the orders on the screen, from above. */
const amounts = async ({ page }: Phone) =>
  (await page.getByText(/^￥[\d.]+$/).allTextContents()).map((text) => Number(text.slice(1)));

const dayBefore = (days: number) => new Date(Date.now() - days * 86_400_000).toLocaleDateString('sv');

flow(
  'purchase orders are found by every kind of condition, and stay so after a look at one',
  async ({ phone }) => {
    await phone.start();
    await phone.tap('采购单');
    await phone.sees('共300条');
    const { page, display } = phone;
    await phone.tap('筛选');
    await phone.tap('逾期未到');
    await phone.sees('到货情况');
    expect(await page.getByText('共300条').count()).toBe(0);
    await phone.tap('清空');
    await phone.sees('共300条');

    await phone.tap('筛选');
    const sheet = page.getByRole('dialog', { name: '高级检索' });
    await phone.tap(sheet.getByRole('button', { name: '全部' }).first());
    await phone.tap(sheet.getByRole('checkbox', { name: '部分收货' }));
    await phone.tap(sheet.getByRole('checkbox', { name: '已收货' }));
    await phone.tap(sheet.getByRole('radio', { name: '项目采购' }));
    await phone.tap(sheet.getByRole('radio', { name: '人民币' }));
    await sheet.getByLabel('供应商').fill('有限公司');
    await phone.tap(sheet.getByText('请选择'));
    for (const name of ['采购部', '物料采购组']) await phone.tap(name);
    await phone.tap(page.getByRole('checkbox', { name: '孙海川' }));
    await phone.tap('确定');
    await phone.tap(sheet.getByRole('button', { name: '开始时间' }));
    await display.locator('input').fill(dayBefore(170));
    await phone.tap(display.getByRole('button', { name: '确定' }));
    await sheet.getByLabel('采购金额 最小值').fill('1000');
    await sheet.getByLabel('运费 最大值').fill('350');
    await phone.tap(sheet.getByRole('button', { name: '确定' }));
    await allHold(phone, '项目采购', '有限公司', '孙海川', '收货', '￥');
    await phone.sees('部分收货、已收货');
    await phone.sees(`≥ ${dayBefore(170)}`);
    expect(Math.min(...(await amounts(phone)))).toBeGreaterThanOrEqual(1000);

    await phone.tap(page.getByRole('button', { name: '采购金额' }));
    const isRising = async () => {
      const shown = await amounts(phone);
      return shown.every((amount, place) => place === 0 || amount >= shown[place - 1]!);
    };
    await until(isRising);
    const found = await amounts(phone);
    await phone.tap(page.getByRole('article').nth(1));
    await phone.sees('基本信息');
    await phone.goBack();
    await phone.sees('部分收货、已收货');
    expect(await amounts(phone)).toEqual(found);
  },
);

flow('a keyword is typed, taken from earlier searches, or spoken', async ({ phone }) => {
  await phone.start();
  await phone.tap('采购单');
  const bar = phone.page.getByPlaceholder('搜索内容');
  await phone.tap(bar);
  await phone.page.getByPlaceholder('搜索', { exact: true }).fill('轴承');
  await phone.page.getByPlaceholder('搜索', { exact: true }).press('Enter');
  await allHold(phone, '轴承');
  await phone.tap(phone.page.getByLabel('清空'));
  await phone.sees('共300条');

  await phone.tap(phone.page.getByLabel('语音输入'));
  await phone.display.getByPlaceholder('请输入要说的话').fill('阀门');
  await phone.tap(phone.display.getByRole('button', { name: '确定' }));
  await allHold(phone, '阀门');
  await phone.tap(bar);
  await phone.tap('轴承');
  await allHold(phone, '轴承');
});

flow(
  'tabs and categories keep what was asked of them, and a look at an order changes nothing',
  async ({ phone }) => {
    await phone.start();
    await phone.tap('采购单');
    await phone.sees('共300条');
    const { page } = phone;
    const tab = (name: string) => phone.tap(page.getByRole('tab', { name }));
    await tab('待收货');
    await phone.tap('筛选');
    await phone.tap(page.getByRole('checkbox', { name: '部分收货' }));
    await phone.tap(page.getByRole('dialog').getByRole('button', { name: '确定' }));
    await allHold(phone, '部分收货');
    await tab('已收货');
    await allHold(phone, '已收货');
    await tab('待收货');
    await allHold(phone, '部分收货');

    const list = page.locator('.scroll-box');
    await list.evaluate((box) => box.scrollTo(0, 900));
    const place = await list.evaluate((box) => box.scrollTop);
    await phone.tap(page.getByRole('article').filter({ visible: true }).nth(6));
    await phone.sees('基本信息');
    await phone.goBack();
    await allHold(phone, '部分收货');
    expect(await list.evaluate((box) => box.scrollTop)).toBe(place);
    await phone.goBack();

    await phone.tap('产品');
    await phone.tap(page.getByRole('button', { name: '轴承' }));
    await phone.sees('共6条');
    await allHold(phone, '轴承');
  },
);

flow(
  'a tab that comes slowly takes the filter and the order that its user sets meanwhile',
  async ({ phone }) => {
    await phone.start();
    await phone.tap('采购单');
    await phone.sees('共300条');
    const { page } = phone;
    const late = { delay: 1500, page: 'CaiGouList' };
    await phone.trouble({ ...late, times: 1 });
    await phone.tap(page.getByRole('tab', { name: '待收货' }));
    await phone.tap('筛选');
    const sheet = page.getByRole('dialog', { name: '高级检索' });
    await phone.tap(sheet.getByRole('checkbox', { name: '部分收货' }));
    await sheet.getByLabel('供应商').click();
    await phone.window.keyboard.type('线缆');
    await phone.sees(/^共\d\d条$/);
    await phone.window.keyboard.type('有限');
    await phone.tap(sheet.getByRole('button', { name: '确定' }));
    await allHold(phone, '部分收货', '线缆有限');

    await phone.trouble({ ...late, times: 2 });
    await phone.tap(page.getByRole('tab', { name: '已收货' }));
    await phone.tap(page.getByRole('button', { name: '采购金额' }));
    await allHold(phone, '已收货');
    const [first, second] = await amounts(phone);
    expect(first).toBeLessThan(second!);
    await page.getByRole('button', { name: '采购金额', pressed: true }).waitFor();
  },
);
