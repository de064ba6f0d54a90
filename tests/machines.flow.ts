import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const server = 'extrasys/mesb/';

flow('the day’s inspections and repairs begin with a scan of the machine', async ({ phone }) => {
  await phone.start({ open: `${server}appMinOrIns/insTask` });
  await phone.card('冷却系统点检').waitFor();
  // There are two things to inspect on this machine: the list shows them.
  await phone.scanByCamera('SB0001');
  await phone.sees('共2条');
  await phone.tap('导轨清洁点检');
  await phone.sees('点检处理');
  const sound = phone.card('运行声音');
  await phone.tap(sound.getByText('完好'));
  await phone.tap('异常');
  await phone.tap('完成点检');
  await phone.isTold('请说明异常情况');
  await sound.getByRole('textbox').fill('有杂音');
  await phone.tap('完成点检');
  await phone.isTold('保存成功');
  await phone.card('导轨清洁点检').getByText('异常').waitFor();

  await phone.start({ open: `${server}appRepair/repairList` });
  await phone.card('油缸漏油').waitFor();
  await phone.tap(phone.page.getByLabel('扫一扫').last());
  await phone.page.locator('#img-scanf').waitFor();
  await phone.scan('../../../sysn/view/mobilephone/home.ashx');
  await phone.isTold('请扫描正确识别码');
  await phone.scan('SB9999');
  await phone.isTold('没有登记的设备');
  // The only repair of this machine opens at once.
  await phone.scan('SB0003');
  await phone.sees('切割头不出光');
  await phone.sees('维修处理');
  await phone.field('处理结果').getByRole('textbox').fill('已更换镜片');
  await phone.tap('完成维修');
  await phone.isTold('保存成功');
  await phone.card('切割头不出光').getByText('已完成').waitFor();
});

flow('an andon call is for the machine that was scanned', async ({ phone }) => {
  await phone.start({ open: `${server}appAndEng/andEngList` });
  await phone.tap(phone.page.getByRole('button', { name: '添加' }));
  await phone.sees('异常类型');
  await phone.scanByCamera('SB0002', phone.page.getByRole('button', { name: '扫描' }));
  await phone.sees('立式加工中心');
  await phone.tap(phone.field('异常类型').getByText('请选择'));
  await phone.tap('设备故障');
  await phone.tap('呼叫');
  await phone.isTold('呼叫成功');
  // The first form has given way to that of the machine.
  await phone.card('设备故障').getByText('待响应').waitFor();
});

flow('parts are scanned into a repair, corrected and deleted', async ({ phone }) => {
  await phone.start({ open: `${server}appRepair/repair` });
  await phone.tap('扫描添加');
  await phone.scan('2006800000019');
  await phone.isTold('该设备没有此部件');
  await phone.scan('2006800000446');
  await phone.card('直柄麻花钻头').waitFor();
  await phone.tap('手动添加');
  await phone.tap(phone.card('标准气缸'));
  const part = phone.card('标准气缸');
  await phone.tap('手动添加');
  await phone.tap(phone.card('珍珠棉护角'));
  await phone.card('珍珠棉护角').waitFor();

  await phone.swipe(part.getByRole('heading'));
  await phone.tap(part.getByText('删除'));
  await until(async () => expect(await part.count()).toBe(0));
  const quantity = phone.card('珍珠棉护角').getByRole('textbox');
  await quantity.fill('3');
  await quantity.blur();
  await phone.tap('保存');
  await phone.isTold('保存成功');
  expect(readList(String(phone.saved.bjlist)).map(({ num1 }) => Number(num1))).toEqual([8, 3]);
  await phone.start({ open: `${server}appRepair/repairList` });
  await phone.card('珍珠棉护角 3个').getByText('待维修').waitFor();
});
