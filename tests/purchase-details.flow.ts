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

flow('a reply is written from a new template, with a day for the next one', async ({ phone }) => {
  await phone.start({ open: `${list}?state=审批通过` });
  await phone.tap(phone.card('电控元件生产采购'));
  await phone.sees('剩余预算');
  await phone.tap(phone.page.getByLabel('更多').first());
  await phone.tap('添加洽谈');
  await phone.tap('添加模版');
  await phone.page.getByLabel('模板内容').fill('请尽快确认交期');
  await phone.tap('保存');
  await phone.tap('请尽快确认交期');
  await phone.tap('添加');
  await phone.sees('日程内容');
  expect(await phone.page.getByLabel('日程内容').inputValue()).toBe('请尽快确认交期');

  await phone.tap('自由填写');
  await phone.tap('保存');
  await phone.isTold('自由填写不可为空');
  await phone.tap('选择模板');
  await phone.tap('下次联系');
  await phone.tap(phone.display.getByRole('dialog', { name: '下次联系' }).getByText('确定'));
  await phone.tap('保存');
  await phone.isTold('保存成功');
  await phone.sees('采购详情');
  await phone.tap(phone.page.getByRole('tab', { name: '洽谈进展' }));
  await phone.sees(/请尽快确认.*下次联系/);
});

flow('a phase of a project is finished where it is read, when the user agrees', async ({ phone }) => {
  await phone.start({
    open: 'sysn/view/sales/pages/engineeringproject/project/ProjectDetails.ashx?ord=1',
  });
  const phase = phone.page.locator('.child').filter({ hasText: '主机就位' });
  await phone.tap(phase.getByText('完成', { exact: true }));
  await phone.tap('取消');
  await phone.isTold('操作已取消');
  await phone.tap(phase.getByText('完成', { exact: true }));
  await phone.tap('确定');
  await phone.isTold('完成成功');
  await phase.getByText('100%').waitFor();
});
