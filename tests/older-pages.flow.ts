import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const button = ({ page }: Phone, name: string) => page.getByRole('button', { name }).first();

/** A page that has just opened takes no taps on its links. */
const pause = ({ window }: Phone) => window.waitForTimeout(600);

flow("older pages of the host: a form is saved, and a customer's number kept", async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'report/report.html' });
  await phone.sees('张晨曦');
  await pause(phone);
  await button(phone, '添加').click();
  await page.getByLabel('姓名').fill('赵敏');
  await page.getByLabel('手机').fill('13612345678');
  await pause(phone);
  await button(phone, '保存').click();
  await page.getByText('确定要保存吗？').waitFor();
  await button(phone, '确定').click();
  await phone.isTold('保存成功');

  await button(phone, '13612345678').click();
  await button(phone, '保存至联系人').click();
  await phone.isTold('添加成功');
});

flow('a form that is open beneath a list comes to the front with the record asked for', async ({ phone }) => {
  const { page } = phone;
  const name = page.getByLabel('姓名');
  const names = (value: string) => until(async () => (await name.inputValue()) === value);
  await phone.start({ open: 'report/report.html' });
  const [first, second] = ['张晨曦', '严志远'];
  await phone.sees(first);
  await pause(phone);
  await button(phone, first).click();
  await names(first);
  await name.evaluate("ui.OpenURL('../report/report.html')");
  await phone.sees(second);
  await pause(phone);
  await button(phone, second).click();
  await names(second);

  await name.fill('严志');
  await pause(phone);
  await button(phone, '保存').click();
  await button(phone, '确定').click();
  await phone.isTold('保存成功');
  await phone.sees('严志');
  await phone.sees(first);
});
