import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { loseAnswer } from './harness/phone.ts';
import { until } from './harness/until.ts';

const bearing = '2006800000071';

flow(
  'a price is looked at again when another customer gets a new one during a save; one typed since stands',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open: 'sysn/view/sales/contract/ContractBill.ashx?ord=48' });
    await phone.sees('合同明细');
    const price = page.getByRole('article').first().getByLabel('含税单价');
    const usual = await price.inputValue();
    const choose = async (place: number) => {
      await phone.tap('客户');
      await phone.tap(page.getByRole('article').nth(place));
      await phone.sees('合同明细');
    };
    const line = page.getByRole('article').first();
    const typeOnItsPage = async () => {
      await phone.swipe(line.getByRole('heading'));
      await phone.tap(line.getByText('编辑'));
      await phone.sees('明细编辑');
      await page.getByLabel('含税单价').fill('333');
      await phone.tap('保存');
      await phone.sees('合同明细');
      await until(async () => expect(await price.inputValue()).toBe('333.00'));
    };
    // The answer may be there after the save has begun, or before.
    for (const [customer, time, enter] of [
      [1, 2000, typeOnItsPage],
      [3, 200, () => price.fill('333')],
    ] as const) {
      await enter();
      const goOn = await phone.hold('CompanyChange');
      await choose(customer);
      await phone.tap('去结算');
      goOn(time);
      await phone.isTold('合同明细 已变更，请核对后重试');
      expect(await price.inputValue()).toBe(usual);
    }

    await phone.trouble({ fail: 'status', times: 1, page: 'ContractBill' });
    await choose(2);
    await price.fill('444');
    await phone.tap('去结算');
    await phone.isTold('保存成功');
    expect(readList(String(phone.saved.contractlist))[0]!.PriceIncludeTax).toBe('444.00');
  },
);

flow(
  'a contract is scanned and priced, changed in one line, and split into instalments',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start();
    await phone.tap('销售');
    await phone.tap('合同添加');
    await page.getByLabel('合同主题').fill('年度备件供应');
    await phone.tap('客户');
    await phone.tap(page.getByRole('article').first());
    await phone.tap('扫描添加');
    await phone.sees('扫描完毕');
    for (const count of ['1.00', '2.00']) {
      await phone.scan(bearing);
      await phone.sees(count);
    }
    await phone.tap('扫描完毕');
    await phone.sees('数量 2.00');

    // The price after the discount, the amount and the total follow each key.
    const line = phone.card('深沟球轴承');
    await line.getByLabel('含税单价').fill('20');
    await line.getByText('40.00').waitFor();
    await phone.sees('￥40.00');
    await phone.tap('优惠');
    await page.locator('.bar-discount input[inputmode]').fill('10');
    await phone.sees('￥30.00');

    await phone.swipe(line.getByRole('heading'));
    await phone.tap(line.getByText('编辑'));
    await phone.sees('明细编辑');
    await page.getByLabel('折扣').fill('0.5');
    await phone.holds('优惠后总额', '20.00');
    await page.getByLabel('优惠金额').fill('4');
    await phone.holds('优惠后单价', '8.00');
    await phone.tap('保存');
    await phone.sees('￥6.00');
    expect(await line.getByText('16.00').count()).toBe(1);

    // It is paid in two instalments.
    await phone.tap('去结算');
    await phone.tap('收款计划');
    await phone.tap('分期回款');
    await phone.tap('分期计划');
    await phone.tap('新增期次');
    await page.getByLabel('回款比例').fill('50');
    await phone.sees('3.00');
    // The second one is deleted, by a swipe that begins on a field, and added once more.
    const second = phone.card('回款第2期');
    await phone.tap('新增期次');
    await phone.swipe(second.getByLabel('回款金额'));
    await phone.tap(second.getByText('删除'));
    await phone.tap('确定');
    await second.waitFor({ state: 'detached' });
    await phone.tap('新增期次');
    await second.waitFor();
    await phone.tap('保存');
    await phone.sees('按合同分期');
    await phone.tap('审批人');
    await phone.tap('李丽华（总经办）');
    await phone.tap('提交审批');
    await phone.isTold('提交成功');

    // Once it is approved, both are to come in.
    await phone.tap('合同');
    await phone.tap('年度备件供应');
    await phone.tap(page.getByLabel('更多'));
    await phone.tap('审批');
    const decision = page.getByRole('dialog');
    await phone.tap(decision.getByText('同意', { exact: true }));
    await phone.tap(decision.getByText('确认', { exact: true }));
    await phone.isTold('审批成功');
    await phone.start({ open: 'sysa/mobilephone/financeManage/moneyback/list.asp' });
    const instalments = page.getByRole('article').filter({ hasText: 'HT0049' });
    await instalments.nth(1).getByText('￥ 3.00').waitFor();
  },
);

flow('a code of a contract counts once, though its answer is lost', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/contract/MobilContract.ashx' });
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕');
  await phone.scan(bearing);
  await phone.sees('1.00');
  await phone.window.route('**/ContractBillScan**', loseAnswer, { times: 1 });
  await phone.scan(bearing);
  await phone.sees('2.00');
  // One that hasn't reached the server is sent again.
  await phone.window.route('**/ContractBillScan**', (route) => route.abort(), { times: 1 });
  await phone.scan(bearing);
  await phone.tap('重试');
  await phone.sees('3.00');
  await phone.tap('扫描完毕');
  await phone.sees('数量 3.00');
});

flow('goods come back at their price, and the return is approved in its list', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('销售');
  await phone.tap('销售退货');
  await phone.tap(page.getByRole('button', { name: '添加', exact: true }));
  await phone.tap('选择合同');
  await phone.tap(phone.card('旋转编码器').getByRole('button', { name: '加入退货' }));
  await phone.isTold('加入退货成功');
  await phone.goBack();
  const line = phone.card('旋转编码器');
  await line.getByLabel('含税单价').fill('150');
  await phone.tap(line.getByLabel('增加'));
  await line.getByText('300.00').waitFor();
  await phone.sees('￥300.00');

  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.sees('明细编辑');
  await page.getByLabel('未税单价').fill('100');
  await phone.holds('含税总额', '226.00');
  await phone.tap('保存');
  await phone.sees('￥226.00');
  await phone.tap('去结算');
  await phone.isTold('保存成功');
  const card = phone.card('￥226.00');
  await phone.tap(card.getByRole('button', { name: '审批' }));
  await phone.isTold('审批成功');
  await card.getByText('审批通过').waitFor();
  await phone.start({ open: 'sysn/view/store/kuin/MobileKuinList.ashx' });
  await phone.tap(page.getByRole('article').first());
  await phone.card('旋转编码器').waitFor();
});
