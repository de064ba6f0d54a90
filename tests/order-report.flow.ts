import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const open = 'sysn/view/produceV2/ProcedureProgres/ProcessReportWAReport_Mobile.ashx';

flow('the work on an order is reported, without one task and with a quantity in lines', async ({ phone }) => {
  await phone.start({ open });
  await phone.tap('扫描');
  await phone.sees('请扫派工单码');
  await phone.scan('PG00001');
  await phone.sees('工序1');
  const cards = phone.page.getByRole('article');
  expect(await cards.count()).toBe(5);
  const deletesTask = cards.nth(1).getByLabel('删除').filter({ visible: true });

  // The second task of the first process wasn't done.
  await phone.tap(deletesTask);
  await phone.tap('确定');
  await phone.tap(phone.card('工序1').getByText('添加任务'));
  await phone.sees('任务2');
  await phone.tap(deletesTask);
  await phone.tap('确定');

  await phone.tap(phone.card('定子嵌线').getByLabel('编辑').first());
  await phone.sees('合格数量：25');
  await phone.card('合格数量').getByLabel('合格数量').fill('18.5');
  await phone.tap('新增明细');
  await phone.sees('合格数量：19.5');
  await phone.page.getByRole('article').nth(1).getByLabel('合格数量').fill('31.5');
  await phone.sees('合格数量：50');
  await phone.tap('保存');
  await phone.sees('工序1');
  await phone.holds('合格数量', '50.00');

  const scrap = phone.card('定子嵌线').getByLabel('报废数量');
  await scrap.fill('3');
  await phone.tap('提交');
  await phone.isTold('汇报数量超过待汇报数量：定子嵌线');
  await phone.card('定子嵌线').getByLabel('合格数量').fill('47');
  await phone.tap('提交');
  await phone.sees('有报废产品，是否已经核验？');
  await phone.tap('取消');
  await phone.tap('提交');
  await phone.tap('去核验');
  await phone.isTold('保存成功');
  expect(phone.saved.wplvw).toContain('工序1，任务1');
});

flow(
  'another order is reported once the user has agreed to it, and has seen its processes',
  async ({ phone }) => {
    await phone.start({ open });
    await phone.tap('扫描');
    await phone.sees('请扫派工单码');
    await phone.scan('PG00001');
    await phone.sees('工序1');
    const order = phone.field('派工/返工单');
    const choose = async () => {
      await phone.tap(order);
      await phone.tap(phone.card('PG00002'));
      await phone.sees('工序1');
    };
    const body = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("该单已超期，继续吗？")?1:0);</ajaxscript>`;
    await phone.tap(order);
    await phone.sees('PG00002');
    await phone.window.route('**/ProcessReportWAReport_Mobile**', (route) => route.fulfill({ body }), {
      times: 1,
    });
    await phone.tap(phone.card('PG00002'));
    await phone.sees('该单已超期，继续吗？');
    await phone.tap('取消');
    await order.getByText('PG00001').waitFor();

    const goOn = await phone.hold('OnWorkAssignChange');
    await choose();
    await phone.tap('提交');
    goOn();
    await phone.tap('替换');
    await phone.isTold('已变更，请核对后重试');
    await phone.tap('提交');
    await phone.isTold('保存成功');
    expect(phone.saved.workassignTitle).toBe('PG00002');
  },
);
