import { expect } from 'vitest';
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

flow('who saves and goes back at once leaves a saved report, or reads why it is none', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan('GX002');
  await phone.sees('转子压装');
  await page.getByLabel('合格数量').fill('500');
  await phone.tapAndLeave('提交');
  await phone.isTold('汇报数量超过待汇报数量');
  await page.getByLabel('合格数量').fill('50');
  await phone.tapAndLeave('提交');
  await phone.sees('采购单');
  expect(phone.saved).toMatchObject({ hgNum: '50.00' });
});

flow(
  'a report is put together from lines, with its tools, and the next process follows',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open });
    await phone.sees('请扫派工单码、工序码或人员码');
    await phone.scan('PG00001');
    await phone.sees('定子嵌线');
    await phone.tap('扫描');
    await phone.sees('请扫派工单码、工序码或人员码');
    await phone.scan('RY002');
    await phone.sees('秦子墨');
    await phone.tap(phone.field('生产设备'));
    await phone.tap(phone.card('绕线机'));
    await page.getByLabel('合格数量').fill('20');
    await phone.tap('保存到汇总');
    await phone.sees('合格：20.00');
    await page.getByLabel('报废数量').fill('2');
    await phone.tap('保存到汇总');
    await phone.sees('总数：22.00');
    await phone.tap('查看明细');
    await phone.tap(phone.card('报废').getByLabel('减少'));
    await phone.sees('合计：21.00');
    // The report learns of it, also when the user goes back at once.
    await phone.tapAndLeave('保存');
    await phone.sees('总数：21.00');
    await phone.scrollTo('指定用具');
    await phone.tap(phone.field('指定用具'));
    await phone.card('直柄麻花钻头').getByLabel('定额数量').fill('3');
    await phone.tapAndLeave('保存');
    await phone.sees('已指定');
    await phone.tap('汇报下道工序');
    await phone.isTold('保存成功');
    await phone.sees('转子压装');
    await phone.sees('秦子墨');
    expect(phone.saved).toMatchObject({ CateName: '2', machineTitle: '3', callctrldata: '汇报下道工序' });
  },
);

flow('the user decides what the server asks', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.sees('请扫派工单码、工序码或人员码');
  await phone.scan('PG00003');
  await phone.tap(phone.field('工序'));
  await phone.tap('气密测试');
  await phone.sees('前道工序尚未汇报，是否继续？');
  await phone.tap('取消');
  await phone.sees('缸筒珩磨');
  await page.getByLabel('合格数量').fill('8');
  await page.getByLabel('报废数量').fill('2');
  await phone.tap('保存并继续');
  await phone.sees('报废数量超过一成，确定提交？');
  await phone.tap('去核验');
  await phone.sees('物料未上料');
  await phone.tap('确定');
  await phone.sees('报废数量超过一成，确定提交？');
  await phone.tap('去核验');
  await phone.isTold('保存成功');
});

flow('more fields tell which pieces were made', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan('GX002');
  await phone.scrollTo('显示全部');
  await phone.tap('显示全部');
  await phone.tap(phone.field('序列号'));
  await phone.tap(phone.card('SN2406002'));
  await phone.holds('合格数量', '1.00');
  await phone.tap('提交');
  await phone.isTold('保存成功');
  expect(phone.saved).toMatchObject({
    OriSeralNumber: '2',
    OriSeralNumberTxt: 'SN2406002',
    BatchID: 'B24-03',
  });
});

flow(
  'a report holds what its user has seen, and what he types after the tap is for the next',
  async ({ phone }) => {
    const { page } = phone;
    const good = page.getByLabel('合格数量');
    await phone.start({ open, vendor: 'alps' });
    await phone.scannerIsReady();
    await phone.scan('GX002');
    await phone.sees('转子压装');
    let goOn = await phone.hold();
    await good.fill('2');
    // Leaving the input has the server reckon the working time, which takes no tap from the user.
    await page.getByText('保存到汇总').tap();
    expect(await good.isDisabled()).toBe(true);
    goOn(0);
    await phone.sees('合格：2.00');
    goOn = await phone.hold();
    await good.fill('3');
    await page.getByText('保存并继续').tap();
    await phone.window.keyboard.type('5');
    goOn(0);
    await good.fill('4');
    expect(phone.saved).toMatchObject({ hgNum: '3.00', Wtime: '0.3' });

    goOn = await phone.hold('OnProcessChange');
    await phone.tap(phone.field('工序'));
    await phone.tap('定子嵌线');
    await page.getByText('提交').tap();
    goOn();
    await phone.isTold('合格数量 已变更，请核对后重试');
    expect(phone.saved).toMatchObject({ hgNum: '3.00' });
  },
);
