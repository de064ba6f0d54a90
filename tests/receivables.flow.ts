import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const older = 'sysa/mobilephone/financeManage/';

const tick = (phone: Phone, due: string) => phone.tap(phone.card(due).getByRole('checkbox'));

flow('ticked receivables are paid together, and an advance is deducted', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${older}moneyback/list.asp` });
  await phone.tap('多选');
  await phone.tap('合并收款');
  await phone.isTold('无可合并收款的数据');
  await tick(phone, '￥ 17340.00');
  await tick(phone, '￥ 14760.00');
  await phone.tap('合并收款');
  await phone.isTold('只能合并同一客户的收款');
  await tick(phone, '￥ 14760.00');
  await tick(phone, '￥ 40460.00');
  await phone.sees('合计:2条');
  await phone.tap('合并收款');
  await phone.field('应收总额').getByText('57800.00').waitFor();

  await phone.tap('预收款');
  await phone.tap('编辑');
  const enter = async (advance: string, amount: string) => {
    const box = phone.card(advance).getByLabel('抵扣金额');
    await box.fill(amount);
    await box.blur();
  };
  await enter('YSK-25-01', '3000');
  await enter('YSK-25-02', '2000.5');
  const total = page.locator('.editor-strip');
  await total.getByText('5000.50').waitFor();
  await phone.tap('确定');
  await phone.card('YSK-25-02').getByText('抵扣金额不能超过可抵扣金额').waitFor();
  await enter('YSK-25-02', '800.1');
  await total.getByText('3800.10').waitFor();
  await phone.tap('确定');
  await phone.sees('3800.10');
  const received = phone.card('账户1').getByLabel('收款金额');
  await received.fill('53999.9');
  await received.blur();
  await phone.field('本次收款').getByText('57800.00').waitFor();

  await phone.tap(phone.card('账户1').getByText('收款账户', { exact: true }));
  await phone.tap('建设银行基本户');
  await phone.tap('下一步');
  await phone.card('计划2').waitFor();
  await phone.tap('确认收款');
  await phone.isTold('收款确认成功');
  // Both have left the list of what is open.
  await phone.sees('共48条');
});

flow('what has moved the money of an account is filtered from the top bar', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${older}banklist.asp` });
  await phone.tap('招商银行一般户');
  await phone.sees('共18条');
  await phone.tap(page.getByRole('button', { name: '筛选' }));
  await phone.tap(page.getByRole('checkbox', { name: '付款' }));
  await phone.tap(page.getByRole('dialog').getByRole('button', { name: '确定' }));
  await phone.sees('共9条');
  await phone.tap('-4200.50');
  await phone.sees('往来单位');
});
