import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const list = 'sysn/view/store/caigou/CaiGouList.ashx';

flow('an approved order is read: its lines, approval and files, and its supplier', async ({ phone }) => {
  await phone.start({ open: `${list}?state=审批通过` });
  await phone.tap(phone.card('电控元件生产采购'));
  await phone.sees('采购详情');
  await phone.card('导轨开关电源').getByText('1,220.40').waitFor();

  await phone.tap('审批记录');
  await phone.sees('总经理审批(李丽华)');
  await phone.tap('附件');
  await phone.tap('采购合同.txt');
  await phone.display.getByText('远岫精工制造有限公司').waitFor();
  await phone.goBack();

  await phone.tap('青麓机电设备有限公司');
  await phone.sees('供应商详情');
  await phone.goBack();
  await phone.sees('采购详情');
});

flow('an order that is approved on its page leaves the list of those that wait', async ({ phone }) => {
  await phone.start({ open: `${list}?state=待审批` });
  await phone.sees('共18条');
  await phone.tap(phone.card('工具生产采购'));
  await phone.tap(phone.page.getByLabel('更多'));
  await phone.tap('审批');
  await phone.tap(phone.page.getByRole('dialog').getByText('同意'));
  await phone.tap('确认');
  await phone.isTold('审批成功');
  await phone.sees('共17条');
  expect(await phone.card('工具生产采购').count()).toBe(0);
});
