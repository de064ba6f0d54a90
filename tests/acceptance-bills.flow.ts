import { flow } from './harness/flow.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSure';

flow('acceptance bills are chosen for a payment, also when an answer is lost', async ({ phone }) => {
  await phone.start({ open: `${folder}AddFirst.ashx` });
  await phone.tap('承兑汇票');
  await phone.tap('编辑');
  await phone.card('PJB-25-24').waitFor();
  await phone.tap(phone.card('PJB-25-24').getByText('收票金额'));
  await phone.tap(phone.card('PJB-25-22').getByRole('checkbox'));
  await phone.sees('合计:2张 1148.10');
  // Further bills leave the ticks alone.
  await phone.scrollTo('PJB-25-01');
  await phone.sees('合计:2张 1148.10');
  await phone.tap(phone.card('PJB-25-01').getByText('收票金额'));
  await phone.sees('合计:3张 2348.10');

  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap('选好了');
  await phone.isTold('访问不太顺畅');
  // Who goes back at once has chosen all the same.
  await phone.tapAndLeave('选好了');
  await phone.field('本次收款').getByText('60148.10').waitFor();
  await phone.sees('2348.10');
});

flow(
  'from the second step of a payment, its products are looked at and its payer is changed',
  async ({ phone }) => {
    await phone.start({ open: `${folder}AddFirst.ashx` });
    await phone.tap(phone.card('账户1').getByText('收款账户', { exact: true }));
    await phone.tap('建设银行基本户');
    await phone.tap('下一步');
    await phone.tap(phone.card('计划2').getByText('查看'));
    await phone.sees('合同产品');
    await phone.goBack();
    await phone.tap('编辑');
    await phone.card('账户1').waitFor();
  },
);
