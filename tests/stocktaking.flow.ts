import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';

const open = 'sysn/view/store/kupd/StocktakingAdd.ashx';

flow('a warehouse is counted by hand and by scanning, and its stock follows', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.sees('未盘点(6)');
  await phone.tap('盘点结束');
  await phone.isTold('存在未盘点产品，请全部盘点后结束');

  // A line leaves as its quantity is entered; a repeated scan counts on.
  const tools = ['套筒扳手组', '直柄麻花钻头', '硬质合金刀片', '角磨切割片', '预置式扭力扳手'];
  for (const [place, tool] of tools.entries()) {
    await phone
      .card(tool)
      .getByLabel('实盘数量')
      .fill(String(place * 40));
    await phone.page.getByLabel('备注').focus();
    await phone.card(tool).waitFor({ state: 'detached' });
  }
  for (let time = 0; time < 3; time++) await phone.scan('YX-10045');
  await phone.sees('已盘点(6)');
  // The books don't know this one here.
  await phone.scan('YX-10060');
  await phone.tap('已盘点(7)');
  const calliper = phone.card('数显卡尺');
  expect(await calliper.getByLabel('实盘数量').inputValue()).toBe('3.00');
  await phone.scrollTo('塑壳断路器');
  const tabs = phone.page.getByRole('tablist');
  expect(await tabs.evaluate((strip) => strip.getBoundingClientRect().top)).toBeGreaterThan(0);
  const surplus = phone.card('塑壳断路器');
  await surplus.getByLabel('批号').fill('P9');
  await phone.tap(surplus.getByText('请选择序列号'));
  await phone.sees('编辑序列号');
  for (const number of ['SN-1', 'SN-2']) await phone.scan(number);
  await phone.isTold('序列号数量不可超过盘盈数量');
  await phone.tap(phone.page.getByLabel('确定'));
  await surplus.getByText('SN-1').waitFor();

  await phone.tap('盘点结束');
  await phone.isTold('盘点结果已保存');
  const rows = readList(phone.saved.detailInfoListView as string);
  expect(rows.map(({ num2, ph }) => [Number(num2), ph]).slice(-2)).toEqual([[160, ''], [1, 'P9']]); // prettier-ignore

  await phone.start({ open });
  await phone.scrollTo('数显卡尺');
  expect(await phone.card('数显卡尺').textContent()).toContain('账面数量3.00');
});

flow('the tap that ends the typing does what it was aimed at', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.sees('未盘点(6)');
  const drill = phone.card('直柄麻花钻头');
  await drill.getByLabel('实盘数量').fill('3');
  await phone.swipe(drill.getByRole('heading'));
  await phone.tap(drill.getByText('删除'));
  await phone.tap('确定');
  await phone.sees('未盘点(5)');
  await phone.sees('已盘点(0)');

  for (const left of [4, 3, 2]) {
    await page.getByLabel('实盘数量').first().fill('1');
    await page.getByLabel('备注').focus();
    await phone.sees(`未盘点(${left})`);
  }
  await page.getByLabel('实盘数量').last().fill('7');
  await phone.tap('已盘点(3)');
  await phone.sees('已盘点(4)');
  expect(await page.getByLabel('实盘数量').last().inputValue()).toBe('7.00');
});

flow('another warehouse or type begins the count anew, once the user agrees', async ({ phone }) => {
  await phone.start({ open });
  await phone.sees('未盘点(6)');
  await phone.tap('精确盘点');
  await phone.sees('切换盘点类型将会清空盘点明细信息，确定要切换吗？');
  await phone.tap('取消');
  expect(await phone.page.getByRole('radio', { name: '汇总盘点' }).isChecked()).toBe(true);
  await phone.sees('未盘点(6)');
  await phone.tap('工具仓');
  await phone.sees('切换盘点仓库将会清空盘点明细信息，确定要切换吗？');
  await phone.tap('确定');
  await phone.tap('成品仓');
  await phone.tap('一号成品仓');
  await phone.sees('盘点明细');
  expect(await phone.page.getByRole('article').count()).toBe(0);

  // Over the camera.
  await phone.tap('扫描');
  await phone.sees('扫描完毕');
  await phone.scan('YX-10045');
  await phone.sees('数显卡尺');
  await phone.scan('YX-10045');
  await phone.sees('2.00');
  await phone.tap('扫描完毕');
  await phone.tap('已盘点(1)');
  expect(await phone.card('数显卡尺').getByLabel('实盘数量').inputValue()).toBe('2.00');
});

flow(
  'products are picked for a count from the list of its warehouse, and edited there',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open });
    await phone.tap('手动添加');
    for (const notice of ['加入盘点成功！', '不可重复添加！']) {
      await phone.tap(phone.card('深沟球轴承').getByRole('button'));
      await phone.isTold(notice);
    }
    await phone.tap('选好了');
    await phone.sees('未盘点(7)');
    await phone.scrollTo('深沟球轴承');
    const bearing = phone.card('深沟球轴承');
    await phone.swipe(bearing.getByRole('heading'));
    await phone.tap(bearing.getByText('编辑'));
    await phone.sees('盘点明细编辑');
    await page.getByLabel('实盘数量').fill('500');
    // A surplus may have a batch of its own.
    await page.getByLabel('实盘数量').blur();
    await page.getByLabel('批号').fill('P1');
    await phone.tap(page.getByRole('button', { name: '保存' }).last());
    await phone.tap('已盘点(1)');
    expect(await bearing.getByLabel('实盘数量').inputValue()).toBe('500.00');
    expect(await bearing.getByLabel('批号').inputValue()).toBe('P1');

    // A quantity can be taken back; a tap alone leaves it.
    const counted = bearing.getByLabel('实盘数量');
    await counted.focus();
    await counted.blur();
    expect(await counted.inputValue()).toBe('500.00');
    await counted.fill('3');
    await counted.fill('');
    await counted.blur();
    await phone.tap('未盘点(7)');
    await phone.scrollTo('深沟球轴承');
    expect(await bearing.textContent()).toContain('盈亏数量0.00');

    await phone.swipe(bearing.getByRole('heading'));
    await phone.tap(bearing.getByText('删除'));
    await phone.tap('确定');
    await phone.sees('未盘点(6)');
  },
);

flow(
  'a product that is picked last joins the count, also when the user goes back at once',
  async ({ phone }) => {
    await phone.start({ open });
    await phone.tap('手动添加');
    await phone.tapAndLeave(phone.card('深沟球轴承').getByRole('button'));
    await phone.sees('未盘点(7)');
  },
);
