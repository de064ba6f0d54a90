import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const bearing = '2006800000071';

flow(
  'a sales project is scanned, its line corrected, and the phases of its workflow are planned',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start();
    await phone.tap('销售');
    await phone.tap('项目添加');
    await page.getByLabel('项目主题').fill('新厂轴承配套');
    await phone.tap('客户');
    await phone.tap(page.getByRole('article').first());
    await phone.tap('扫描添加');
    await phone.sees('扫描完毕');
    await phone.scan(bearing);
    await phone.sees('深沟球轴承');
    await phone.tap(page.getByLabel('增加'));
    await phone.tap(page.getByRole('button', { name: '扫描完毕' }));
    await phone.sees('数量 2.00');

    // Total and bar follow each key; so does the page of the line, from where the row comes back whole.
    const line = phone.card('深沟球轴承');
    await line.getByLabel('未税单价').fill('10');
    await phone.sees('￥20.00');
    await phone.swipe(line.getByRole('heading'));
    await phone.tap(line.getByText('编辑'));
    await phone.sees('编辑明细项');
    await page.getByLabel('数量').fill('8');
    await phone.holds('金额', '80.00');
    await page.getByLabel('金额').fill('100');
    await phone.holds('未税单价', '12.50');
    await phone.tap('保存');
    await phone.sees('￥100.00');

    // The project takes the workflow once its phases are saved.
    await phone.tap('项目流程');
    await phone.tap('标准流程');
    await phone.sees('阶段工作');
    await phone.goBack();
    await phone.tap('确定');
    await phone.sees('项目添加');
    expect(await phone.field('项目流程').textContent()).toContain('请选择');
    await phone.tap('项目流程');
    await phone.tap('标准流程');
    await page.getByLabel('计划工期').nth(1).fill('4');
    await phone.tap('保存');
    await phone.isTold('子阶段的工期超出计划工期：需求确认');
    await page.getByLabel('计划工期').first().fill('7');
    await phone.tap('保存');
    await phone.sees('标准流程');

    await phone.tap('去确认');
    await phone.isTold('保存成功');
    expect(phone.saved).toMatchObject({ ProcId: '1' });
  },
);
