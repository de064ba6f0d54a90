import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const folder = 'sysn/view/attendance/attendancemanage/';

async function pickDate(phone: Phone, label: string, date: string): Promise<void> {
  await phone.tap(label);
  const sheet = phone.display.getByRole('dialog', { name: label });
  await sheet.locator('input').fill(date);
  await sheet.getByText('确定').click();
  await phone.field(label).getByText(date).waitFor();
}

flow('an employee applies for leave, and finds it in his list', async ({ phone }) => {
  await phone.start({ open: `${folder}MyApply.ashx` });
  await phone.sees('共7条');
  await phone.tap(phone.page.getByRole('button', { name: '添加' }));
  await phone.tap('申请类型');
  await phone.tap('请假');
  await phone.tap('请假类型');
  await phone.tap('年假');
  await pickDate(phone, '开始日期', '2027-05-12');
  await pickDate(phone, '结束日期', '2027-05-10');
  await phone.tap('保存');
  await phone.isTold('开始日期不能大于结束日期');
  await pickDate(phone, '结束日期', '2027-05-13');
  await phone.field('时长').getByText('16').waitFor();
  await phone.page.getByRole('textbox').last().fill('带父母体检');

  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap('保存');
  await phone.isTold('服务器繁忙，请稍后再试');
  await phone.tap('保存');
  await phone.tap(phone.page.getByRole('dialog').getByRole('radio').first());
  await phone.tap('确认');
  await phone.isTold('提交成功');
  await phone.sees('共8条');
  await phone.card('带父母体检').getByText('待审批').waitFor();
});

flow('a manager looks for an application, and approves it', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}ApplyManagement.ashx` });
  await phone.sees('共24条');
  await phone.tap(page.getByPlaceholder('搜索内容'));
  await page.getByPlaceholder('搜索', { exact: true }).fill('客户现场');
  await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
  const cards = page.getByRole('article');
  await until(async () => expect(await cards.filter({ hasNotText: '客户现场' }).count()).toBe(0));
  await phone.tap('筛选');
  await phone.tap('外勤');
  await phone.tap('确定');
  await until(async () => expect(await cards.filter({ hasNotText: '外勤' }).count()).toBe(0));
  const waiting = await cards.count();

  await phone.tap(cards.first());
  await phone.sees('苏州工业园区');
  await phone.tap(page.getByRole('button', { name: '更多' }));
  await phone.tap('审批');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('审批成功');
  await phone.sees('审批通过');
  await phone.goBack();
  await until(async () => expect(await cards.count()).toBe(waiting - 1));
  await phone.tap(page.getByRole('tab', { name: '已审批' }));
  await phone.sees('审批通过');
});

flow('the board tells who is late or absent, in one department and this week', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'statistic/attendance_board.html' });
  await phone.tap('周');
  // On each working day, 53 people are to come.
  const workingDays = Math.min(new Date().getDay() || 7, 5);
  await phone.sees(new RegExp(`/${53 * workingDays}$`));
  await phone.tap(page.getByRole('button', { name: '高级检索' }));
  await phone.tap('选择部门');
  await phone.tap(page.getByRole('button', { name: '生产部', expanded: false }));
  await phone.tap('装配车间');
  await phone.tap('确定');
  await phone.sees('装配车间');
  await phone.tap('旷工');
  await phone.tap('请假');
  await phone.tap('年假');
  await phone.tap('病假');
  await phone.sees('病假');
});
