import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import { loseAnswer } from './harness/phone.ts';

/** Whole journeys of users whose answers get lost, and who don't wait. */

const bolt = '2006800000019';

flow('a buyer orders, has it approved, receives the goods and finds them in stock', async ({ phone }) => {
  const { page } = phone;
  const told = '网络连接失败';
  await phone.start();
  await phone.tap('采购添加');
  await page.getByLabel('采购主题').fill('检修备件');
  await phone.tap('供应商');
  await phone.tap('梧溪五金工具厂');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('扫一扫');
  await page.locator('#img-scanf').waitFor();
  await phone.trouble({ delay: 300 });
  for (let time = 0; time < 3; time++) await phone.scan(bolt);
  await phone.goBack();
  await phone.sees('数量 3.00');
  await phone.tap('去结算');
  await phone.tap('审批人');
  await phone.tap('李丽华（总经办）');
  await phone.window.route('**/caigoubill**', loseAnswer, { times: 1 });
  await phone.tap('提交审批');
  await phone.isTold(told);
  await phone.tap('提交审批');
  await phone.isTold('该采购单已提交');
  await phone.goBack();
  await phone.goBack();

  await phone.tap('待审批');
  await phone.sees('共19条');
  await phone.tap(phone.card('检修备件').getByText('审批', { exact: true }));
  await phone.tap('同意');
  await phone.window.route('**/CaiGouApprove**', loseAnswer, { times: 1 });
  await phone.tap('确认');
  await phone.isTold(told);
  await phone.tap('确认');
  await phone.isTold('该采购单已处理');
  // The list tells what has become of it.
  await phone.sees('共18条');

  await phone.start({ open: 'SYSN/uview/buy/shouhuo/MobileGoodsAdd.ashx?GYS=39' });
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.scan(bolt);
  await phone.tap('扫描完毕(1)');
  const line = phone.card('内六角圆柱头螺栓');
  await phone.tap(line.getByText('请选择'));
  await phone.tap('成品仓');
  await phone.tap('一号成品仓');
  await phone.tap('确认收货');
  await phone.isTold('收货成功');
  await phone.start({ open: 'SYSN/view/store/caigouQC/CaigouQCMobileTaskList.ashx' });
  await phone.tap(phone.card('检修备件').getByText('质检', { exact: true }));
  await phone.sees('质检总数：3.00');
  await phone.tap('保存');
  await phone.tap(line.getByRole('checkbox'));
  await phone.tap('申请入库(1)');
  await phone.isTold('入库成功');
  await phone.start({ open: 'sysa/mobilephone/storeManage/store/list.asp' });
  await phone.card('内六角圆柱头螺栓').getByText('816个').waitFor();
});

flow(
  'a salesman looks at a project, prices a contract, and changes another in a hurry',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start();
    await phone.tap('销售');
    await phone.tap('项目添加');
    await phone.sees('项目明细');
    await phone.goBack();
    await phone.tap('合同添加');
    await phone.tap('扫描添加');
    await phone.sees('扫描完毕');
    await phone.scan('YX-10011');
    await phone.sees('1.00');
    await phone.tap('扫描完毕');
    await phone.card('直线轴承').getByLabel('数量').fill('100');
    // Whoever takes many pays less for each.
    await phone.sees('￥1524.00');
    await phone.goBack();

    await phone.tap('合同');
    await phone.tap(page.getByRole('article').first().getByRole('heading').first());
    await phone.tap(page.getByLabel('更多'));
    await phone.tap('修改');
    await phone.sees('合同明细');
    await page.getByLabel('合同主题').fill('改过的合同');
    await page.getByRole('article').first().getByLabel('数量').fill('100');
    await phone.tap('去结算');
    await phone.goBack();
    await phone.isTold('保存成功');
    await phone.sees('改过的合同');
    await phone.goBack();
    await phone.card('改过的合同').waitFor();
  },
);

flow(
  'a worker who scans on while his count is being saved reads that it lacks the code',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open: 'sysn/view/store/kupd/StocktakingList.ashx', vendor: 'alps' });
    await phone.tap(page.getByRole('article').first().getByRole('button', { name: '盘点' }));
    for (let left = 4; left; left--) {
      await phone.sees(`未盘点(${left})`);
      await page.getByLabel('实盘数量').first().fill('5');
      await page.getByLabel('备注').first().focus();
    }
    await phone.sees('未盘点(0)');
    const goOn = await phone.hold();
    await phone.tap('盘点结束');
    await phone.scan(bolt);
    goOn();
    await phone.isTold('盘点结果已保存');
    await phone.sees('扫描失败');
    await phone.sees('盘点单');
    expect(phone.posted.some(({ values }) => '__currcodetext' in values)).toBe(false);
  },
);

flow('an employee files a claim once, though he hears of it late', async ({ phone }) => {
  const { page } = phone;
  const claims = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';
  await phone.start({ open: `${claims}List.ashx` });
  await phone.sees('共46条');
  await phone.start({ open: `${claims}DetailInfoAdd.ashx` });
  await phone.sees('￥ 1500.50');

  // What has become of its lines shows, though nobody has said so.
  const meal = phone.card('招待费');
  await phone.swipe(meal.getByRole('heading'));
  await phone.tap(meal.getByText('删除'));
  await phone.window.route('**/DetailInfoAdd**', loseAnswer, { times: 1 });
  await phone.tap('确定');
  await phone.sees('￥ 1200.50');
  await phone.tap('手动添加');
  await phone.tap('请选择');
  await phone.tap('交通费');
  await page.getByLabel('报销金额').fill('88.8');
  await phone.window.route('**/ListAdd**', loseAnswer, { times: 1 });
  await phone.tap(page.getByRole('button', { name: '生成单据' }).last());
  await phone.isTold('网络连接失败');
  await phone.goBack();
  await phone.tap('确定');
  await phone.sees('￥ 1289.30');

  await phone.window.route('**/DetailInfoAdd**', loseAnswer, { times: 1 });
  for (const notice of ['网络连接失败', '该报销单已提交']) {
    await phone.tap(page.getByLabel('更多'));
    await phone.tap('提交');
    await phone.isTold(notice);
  }
  await phone.start({ open: `${claims}List.ashx` });
  await phone.sees('共47条');
});

flow('a payment whose rules were lost on their way is entered once they are there', async ({ phone }) => {
  const { window } = phone;
  const rules = '**/mobilepaybacksureaddfirst.js';
  const told = '加载失败，点击重试';
  await phone.start();
  await phone.tap('财务');
  await window.route(rules, (route) => route.abort());
  await phone.tap('收款确认');
  await phone.sees(told);
  await phone.goBack();
  await phone.tap('收款确认');
  await phone.sees(told);
  await window.context().setOffline(true);
  for (let time = 0; time < 3; time++) await phone.tap('确定');
  await phone.sees(told);
  await window.context().setOffline(false);
  await window.unroute(rules);
  await phone.tap('确定');
  const amount = phone.card('账户1').getByLabel('收款金额');
  await amount.fill('100');
  await amount.blur();
  await phone.field('本次收款').getByText('100.00').waitFor();
});

flow('a page whose script or style was lost can be left, and is loaded again by a tap', async ({ phone }) => {
  const { window } = phone;
  const told = '加载失败，点击重试';
  await phone.start();
  await phone.sees('采购单');
  await window.route('**/rooms/list-*.js', (route) => route.abort());
  await phone.tap('采购单');
  await phone.sees(told);
  await phone.tap('返回');
  await phone.hasPages(2);
  await window.unroute('**/rooms/list-*.js');
  await window.route('**/rooms/*.css', (route) => route.abort(), { times: 1 });
  await phone.tap('采购单');
  await phone.tap(told);
  await phone.sees('共300条');
});
