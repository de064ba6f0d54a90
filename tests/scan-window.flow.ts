import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const open = 'sysn/view/producev2/procedureprogres/ScanProcedureTask_Mobile.ashx';

async function allocate(phone: Phone, code: string, product: string): Promise<void> {
  const { page } = phone;
  await phone.scan(code);
  await phone.sees(product);
  await phone.tap(page.getByText('请选择').first());
  await phone.tap('车削');
  await phone.tap(page.getByText('请选择').first());
  await phone.tap(page.getByRole('radio').first());
  await page.getByLabel('分配数量').fill('20');
}

flow("tasks are given out over the camera's picture, one after the other", async ({ phone }) => {
  await phone.start({ open });
  await phone.tap('请选择');
  await phone.isTold('请先扫描派工单码/返工单码');
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.scan('2006800000019');
  await phone.sees('扫描失败');
  await allocate(phone, '2006800000019', '内六角圆柱头螺栓');
  await phone.page.getByText('扫描失败').waitFor({ state: 'hidden' });
  await phone.tap('保存并继续分配');
  await phone.isTold('分配成功');
  await phone.page.getByText('分配信息').waitFor({ state: 'hidden' });
  await allocate(phone, '2006800000026', '六角法兰面螺母');
  await phone.tap('保存');
  await phone.isTold('分配成功');
});

flow(
  'on a terminal the same form fills the screen, and takes the codes of its scanner',
  async ({ phone }) => {
    await phone.start({ open, vendor: 'alps' });
    await phone.sees('请按两侧快捷键或者中间键扫码分配');
    await phone.scannerIsReady();
    await allocate(phone, '2006800000019', '内六角圆柱头螺栓');
  },
);
