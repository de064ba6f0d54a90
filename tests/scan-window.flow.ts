import type { Route } from 'playwright-core';
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const open = 'sysn/view/producev2/procedureprogres/ScanProcedureTask_Mobile.ashx';

/** Scans a process, and who does it at which machine. */
async function allocate(phone: Phone, code: string, process: string): Promise<void> {
  await phone.scan(code);
  await phone.sees(process);
  await phone.scan('RY001');
  await phone.scan('SB003');
  await phone.sees('数控车床 C-07');
  await phone.page.getByLabel('分配数量').fill('20');
}

flow("tasks are given out over the camera's picture, one after the other", async ({ phone }) => {
  await phone.start({ open });
  await phone.tap('请选择');
  await phone.isTold('请先扫描派工单码/返工单码');
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.scan('GX002');
  await phone.sees('扫描失败');
  await allocate(phone, 'GX002', '转子压装');
  await phone.page.getByText('扫描失败').waitFor({ state: 'hidden' });
  await phone.tap(phone.field('指定用具'));
  await phone.tap('确认');
  await phone.sees('已指定');
  await phone.tap('保存并继续分配');
  await phone.isTold('分配成功');
  await phone.page.getByText('分配信息').waitFor({ state: 'hidden' });
  await phone.scan('PG00002');
  await phone.tap(phone.field('工序'));
  await phone.tap(phone.card('电机装配'));
  await allocate(phone, 'RY002', '电机装配');
  await phone.tap('保存');
  await phone.isTold('分配成功');
});

flow(
  'on a terminal the same form fills the screen, and takes the codes of its scanner',
  async ({ phone }) => {
    await phone.start({ open, vendor: 'alps' });
    await phone.sees('请按两侧快捷键或者中间键扫码分配');
    await phone.scannerIsReady();
    await allocate(phone, 'GX002', '转子压装');
    // Whoever scans another machine and saves at once means that one.
    const goOn = await phone.hold('SB002');
    await phone.scan('SB002');
    await phone.tap('保存');
    goOn();
    await phone.isTold('分配成功');
    expect(phone.saved.MachineID).toBe('2');
  },
);

/** What asks for a form has no command. */
const loseForm = (route: Route) =>
  route.request().postData()?.includes('"cmdkey"') ? route.fallback() : route.abort();

flow('a task is given out once, also when the form of the next one is lost', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await allocate(phone, 'GX002', '转子压装');
  const saves = () => phone.posted.filter(({ cmdkey }) => cmdkey === 'SysBillSave').length;
  await phone.window.route('**/ScanProcedureTask_Mobile.ashx', loseForm);
  await phone.tap('保存并继续分配');
  await phone.isTold('网络连接失败');
  // What is scanned now can only belong to the next task.
  await phone.scan('GX003');
  await phone.sees('扫描失败');
  await phone.window.unroute('**/ScanProcedureTask_Mobile.ashx', loseForm);

  await phone.tap('保存');
  await phone.isTold('数据正在加载中');
  await phone.page.getByText('分配信息').waitFor({ state: 'hidden' });
  await phone.tap('重试');
  await phone.sees('总装');
  expect(saves()).toBe(1);
});

flow('what is scanned right after a save belongs to the next task', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await allocate(phone, 'GX002', '转子压装');
  const goOn = await phone.hold();
  await phone.scan('SB002');
  await phone.tap('保存并继续分配');
  await phone.scan('GX003');
  goOn();
  await phone.sees('总装');
  expect(phone.saved.MachineID).toBe('2');
  expect(phone.posted.at(-1)!.values).toMatchObject({ __currcodetext: 'GX003', WAtitle: '', MachineID: '' });
});
