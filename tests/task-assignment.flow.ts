import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

flow(
  'a dispatch is found by its code, and a part of it given out with a machine and tools',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open: 'sysn/view/producev2/WorkAssign/MobileWorkAssignList.ashx' });
    await phone.tap('未开始 2');
    await phone.sees('共1条');
    await phone.tap(page.getByLabel('扫一扫').first());
    await phone.sees('请扫派工单码/产品码');
    await phone.scan('PG00002');
    await phone.sees('生产派工详情');

    await phone.tap(phone.card('齿轮箱装配').getByText('分配任务'));
    await phone.tap(phone.field('生产人员'));
    await phone.tap('生产部');
    await phone.tap('装配车间');
    await phone.tap('吴承泽');
    await phone.tap(phone.field('工作中心'));
    await phone.tap(phone.card('机加工段'));
    await phone.tap(phone.field('设备'));
    await phone.tap(phone.card('液压机'));
    await phone.tap(phone.field('指定用具'));
    await phone.sees('共2条');
    await phone.tap('确认');
    await phone.sees('已指定');

    await page.getByLabel('分配数量').fill('0');
    await phone.tap('保存');
    await phone.isTold('分配数量不可低于下限:下限为0');
    await page.getByLabel('分配数量').fill('12.50');
    await phone.trouble({ fail: 'refuse', times: 1, page: 'AddProcedureTask' });
    await phone.tap('保存');
    await phone.isTold('服务器繁忙，请稍后再试');
    await phone.tap('保存');
    await phone.isTold('分配成功');
    expect(phone.saved.Num).toBe('12.5');
    await phone.sees('生产派工详情');
    await phone.sees('59.50台');
  },
);
