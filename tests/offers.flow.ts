import { flow } from './harness/flow.ts';

const bearing = '2006800000071';

flow('an offer is scanned, and one of its lines is priced against the suggested price', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('销售');
  await phone.tap('参考价报价');
  await page.getByLabel('报价主题').fill('轴承备件');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕');
  await phone.scan(bearing);
  await phone.sees('￥13.00');
  await phone.tap(page.getByLabel('增加'));
  await phone.tap(page.getByRole('button', { name: '扫描完毕' }));
  await phone.sees('数量 2.00');

  const line = phone.card('深沟球轴承');
  await line.getByLabel('含税单价').fill('15');
  await phone.sees('￥30.00');
  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.holds('调整金额', '2.00');
  await page.getByLabel('调整比例(%)').fill('90');
  await phone.holds('含税单价', '13.70');
  await page.getByLabel('含税单价').fill('12');
  await phone.holds('调整金额', '0.30');
  await page.getByLabel('调整金额').fill('-1.7');
  await phone.holds('含税单价', '10.00');
  await phone.tap('保存');
  await phone.sees('￥20.00');
  await phone.tap('去确认');
  await phone.tap('提交审批');
  await phone.isTold('提交成功');
});
