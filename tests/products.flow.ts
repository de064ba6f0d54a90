import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

flow('products show their stock by the box, and three go into a quotation', async ({ phone }) => {
  await phone.start({ open: 'sysa/mobilephone/salesManage/product/billlist.asp' });
  const anchor = phone.card('膨胀锚栓');
  const stock = await anchor.getByText('库存数量').locator('xpath=..').textContent();
  await phone.tap(anchor.getByRole('button', { name: '个' }));
  await phone.tap('箱');
  const boxes = anchor.getByRole('button', { name: '箱' }).locator('xpath=..');
  await until(async () => expect(parseFloat((await boxes.textContent())!)).toBeGreaterThan(0));
  expect(parseFloat((await boxes.textContent())!)).toBeCloseTo(parseInt(/\d+/.exec(stock!)![0], 10) / 50);

  await phone.tap('报价添加');
  await phone.tap('手动添加');
  const titles = ['弹簧垫圈', '膨胀锚栓', '深沟球轴承'];
  for (const title of titles) {
    await phone.tap(phone.card(title).getByRole('button', { name: '加入报价' }));
    await phone.isTold('加入报价成功');
  }
  await phone.tap('选好了');
  for (const title of titles) await phone.card(title).waitFor();
  await phone.sees('数量 3.00');
});

flow('a scanned product shows which documents it has been through', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/product/ProductLifeCycleMobileList.ashx' });
  await phone.scanByCamera('YX-10008', phone.page.getByRole('button', { name: '扫一扫' }));
  const cards = phone.page.locator('.report-card');
  await until(async () => {
    const texts = await cards.allTextContents();
    expect(texts.length).toBeGreaterThan(1);
    expect(texts.filter((text) => !text.includes('圆锥滚子轴承'))).toEqual([]);
  });
  await phone.tap(phone.card('已收货'));
  await phone.sees('采购详情');
});
