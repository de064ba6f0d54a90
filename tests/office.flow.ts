import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

flow('an employee looks at his wages, and appeals a wrong clock time', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysn/view/hrm/HrWagesList.ashx' });
  await phone.tap(phone.card('1463.20').getByRole('heading'));
  await phone.sees('加班费');

  await phone.start({ open: 'sysn/view/attendance/myattendance/AddAppeal.ashx' });
  await phone.sees(/08:47—17:32/);
  await page.getByLabel('申诉原因').fill('上午在供应商处验货');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('提交成功');
  expect(phone.saved).toMatchObject({ Reason: '上午在供应商处验货', AppealEndDate: '17:32' });
});
