import { flow } from './harness/flow.ts';

const open = 'sysn/view/produceV2/ProcedureProgres/ProcessReportScanfReport_Mobile.ashx';

flow('work is reported by scanning its order, one process after the other', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.sees('请扫派工单码、工序码或人员码');
  await phone.scan('0815');
  await phone.isTold('没有可汇报的工序');
  await phone.tap('忽略');
  await phone.tap('扫描');
  await phone.sees('请扫派工单码、工序码或人员码');
  await phone.scan('PG00001');
  await phone.sees('定子嵌线');
  await page.getByLabel('合格数量').fill('20');
  await phone.tap('汇报下道工序');
  await phone.isTold('保存成功');
  await phone.sees('转子压装');
  await page.getByLabel('合格数量').fill('60');
  await phone.tap('提交');
  await phone.isTold('汇报数量超过待汇报数量');
  await page.getByLabel('合格数量').fill('50');
  await phone.tap('提交');
  await phone.isTold('保存成功');
});

flow('a terminal scans into the report itself', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan('GX003');
  await phone.sees('总装');
  await phone.scan('RY002');
  await phone.sees('秦子墨');
});
