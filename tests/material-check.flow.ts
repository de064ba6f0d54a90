import { flow } from './harness/flow.ts';

const open = 'sysn/view/produce/pages/Material/MobileMaterialCheck.ashx';

flow("materials are scanned over the camera's picture, and a wrong scan is taken back", async ({ phone }) => {
  await phone.start({ open });
  await phone.sees('待核验');
  await phone.scan('2006800000019');
  await phone.isTold('请先扫描派工单码');
  await phone.tap('忽略');
  await phone.scan('PG00001');
  await phone.sees('三相异步电动机 × 50');
  await phone.scan('2006800000019');
  await phone.sees('内六角圆柱头螺栓');
  await phone.scan('2006800000019');
  await phone.sees('该物料已核验，是否取消核验？');
  await phone.tap('确定');
  await phone.isTold('已取消核验');
  await phone.page.getByText('M8×40').waitFor({ state: 'detached' });
  await phone.tap('核验明细');
  await phone.sees('弹簧垫圈');
});

flow('a terminal has the whole screen for the check', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.tap('请选择');
  await phone.tap('PG00002 微型减速电机');
  await phone.sees('微型减速电机 × 120');
  await phone.scan('2006800000040');
  await phone.sees('十字槽自攻螺钉');
});
