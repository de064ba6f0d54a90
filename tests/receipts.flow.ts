import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { loseAnswer, type Phone } from './harness/phone.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSure';

async function choose(phone: Phone, card: string, account: string): Promise<void> {
  await phone.tap(phone.card(card).getByText('收款账户', { exact: true }));
  await phone.tap(account);
}

const posted = (phone: Phone, list: string, ...columns: string[]) =>
  readList(String(phone.saved[list])).map((row) => columns.map((column) => row[column]));

flow('a payment is split over accounts, and settles the instalments of its customer', async ({ phone }) => {
  await phone.start({ open: `${folder}AddFirst.ashx` });
  await choose(phone, '账户1', '建设银行基本户');
  const amount = phone.card('账户1').getByLabel('收款金额');
  await amount.fill('20000.1');
  // The server is still to hear of the amount.
  await phone.tap('添加账户');
  await phone.holds('收款金额', '37799.90');
  await phone.field('本次收款').getByText('57800.00').waitFor();
  // Only this account has a charge.
  await choose(phone, '账户2', '在线支付平台');
  await phone.card('账户2').getByLabel('手续费').fill('12.5');
  expect(await phone.card('账户1').getByLabel('手续费').isVisible()).toBe(false);
  await phone.tap('添加账户');
  await phone.tap(phone.card('账户1').getByLabel('删除'));
  await phone.tap('确定');
  await phone.card('账户3').waitFor({ state: 'detached' });
  await phone.field('剩余应收').getByText('20000.10').waitFor();
  await choose(phone, '账户2', '招商银行一般户');
  await phone.tap('下一步');
  await phone.sees('收款金额必须大于0');
  await phone.tap(phone.card('账户2').getByLabel('删除'));
  await phone.tap('确定');
  await phone.card('账户2').waitFor({ state: 'detached' });
  await phone.tap('下一步');
  await phone.card('计划1').waitFor();
  expect(posted(phone, 'DirectMoneyGroupList', 'Account', 'Bank', 'DirectMoney', 'ServerMoney')).toEqual([
    ['账户1', '3', '37799.90', '12.50'],
  ]);

  // The first instalment is settled; the second isn't.
  expect(await phone.card('计划1').getByText('下次收款日期').isVisible()).toBe(false);
  await phone.tap('上一步');
  await phone.field('本次收款').getByText('37799.90').waitFor();
  await phone.tap('下一步');
  const part = phone.card('计划1').getByLabel('本次收款');
  await part.fill('10000');
  await part.blur();
  await phone.card('计划1').getByText('7340.00', { exact: true }).waitFor();
  await phone.card('计划1').getByText('下次收款日期').waitFor();
  await phone.tap('确认收款');
  await phone.isTold('各计划的收款之和必须等于本次收款');
  await phone.card('计划2').getByLabel('本次收款').fill('27799.9');
  await phone.tap('确认收款');
  await phone.isTold('收款确认成功');
});

flow('bills offset a part of a payment, and the rest comes in on an account', async ({ phone }) => {
  await phone.start({ open: `${folder}AddFirst.ashx` });
  await choose(phone, '账户1', '建设银行基本户');
  await phone.tap('承兑汇票');
  await phone.tap('编辑');
  for (const bill of ['PJB-25-24', 'PJB-25-22']) {
    await phone.tap(phone.card(bill).getByText('收票金额'));
  }
  await phone.tap('选好了');
  await phone.field('本次收款').getByText('58948.10').waitFor();
  await phone.tap('下一步');
  await phone.isTold('收款金额不能超过应收总额');
  await phone.card('账户1').getByLabel('收款金额').fill('56651.9');
  // The server hears of the amount while the form goes out.
  await phone.tap('下一步');
  await phone.card('计划1').waitFor();
  expect(phone.saved).toMatchObject({ BABalanceMoney1: '1148.10', ShouldMoney: '57800.00' });
});

flow('an advance is offset once, also when an answer is lost', async ({ phone }) => {
  await phone.start({ open: `${folder}AddFirst.ashx` });
  await phone.tap('直接收款');
  await phone.page.getByText('收款账户明细').waitFor({ state: 'hidden' });
  await phone.tap('预收款');
  const offset = async (amount: string) => {
    await phone.tap('编辑');
    await phone.card('YSK-25-01').getByLabel('抵扣金额').fill(amount);
    await phone.tap('确定');
    await phone.field('本次收款').getByText(amount).waitFor();
    await phone.tap('下一步');
    await phone.card('计划1').waitFor();
  };
  await offset('2000.00');
  await phone.window.route('**/*AddSecond*', loseAnswer, { times: 1 });
  await phone.tap('确认收款');
  await phone.isTold('网络');
  await phone.tap('确认收款');
  await phone.isTold('页面已过期');
  // The form below still has the advance.
  await phone.tap('上一步');
  await phone.tap('下一步');
  await phone.card('计划1').waitFor();
  await phone.tap('确认收款');
  await phone.isTold('抵扣金额不能超过可抵扣金额');
  await phone.tap('上一步');
  await offset('1000.00');
  await phone.tap('确认收款');
  await phone.isTold('收款确认成功');
});

flow('a payment is left with both of its steps, or with none', async ({ phone }) => {
  await phone.start({ open: `${folder}AddFirst.ashx` });
  await choose(phone, '账户1', '建设银行基本户');
  // The rest has a date of its own, which comes into sight while the form goes out.
  await phone.card('账户1').getByLabel('收款金额').fill('20000');
  await phone.tap('下一步');
  await phone.card('计划1').waitFor();
  await phone.goBack();
  await phone.sees('收款未保存，确定离开吗？');
  await phone.tap('取消');
  await phone.tap(phone.page.getByLabel('返回'));
  await phone.tap('确认');
  await phone.page.getByText('财务').waitFor();
});

flow('without accounts nothing is received directly, until that is ticked again', async ({ phone }) => {
  await phone.start({ open: `${folder}AddFirst.ashx` });
  const comesBack = async () => {
    await phone.tap('直接收款');
    await phone.holds('收款金额', '57800.00');
  };
  const goes = async () => {
    await phone.tap(phone.card('账户1').getByLabel('删除'));
    await phone.tap('确定');
  };
  const charge = phone.card('账户1').getByLabel('手续费');
  await choose(phone, '账户1', '在线支付平台');
  await charge.fill('12.5');
  await goes();
  await phone.page.getByText('收款账户明细').waitFor({ state: 'hidden' });
  await phone.tap('下一步');
  await phone.isTold('请填写收款金额');
  // It is as it was at first, without a charge.
  await comesBack();
  expect(await charge.isVisible()).toBe(false);

  await phone.trouble({ fail: 'status', times: 1 });
  await goes();
  await phone.isTold('访问不太顺畅');
  await phone.tap('下一步');
  await phone.isTold('请填写收款金额');
  await comesBack();
});

flow('several payments are confirmed at once', async ({ phone }) => {
  await phone.start({ open: `${folder}BatchAdd.ashx?paybackIds=1,3,5` });
  await phone.tap(phone.card('计划2').getByLabel('删除'));
  await phone.tap('确定');
  await phone.card('计划3').waitFor({ state: 'detached' });
  await choose(phone, '计划1', '在线支付平台');
  await phone.card('计划1').getByLabel('手续费').fill('8');
  // Here the payment comes in as a whole.
  await choose(phone, '计划1', '建设银行基本户');
  await choose(phone, '计划2', '在线支付平台');
  await phone.card('计划2').getByLabel('手续费').fill('3');
  await phone.tap('确认收款');
  await phone.isTold('收款确认成功');
  expect(posted(phone, 'payBackSureList', '@indexcol', 'id', 'Bank', 'SMoney')).toEqual([
    ['计划1', '1', '1', '0.00'],
    ['计划2', '5', '3', '3.00'],
  ]);
});
