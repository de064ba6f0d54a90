import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const record = 'sysn/view/sales/customer/CustomerTalks.ashx?ord=3';

const customer = 'sysn/view/sales/customer/CustomerContent.ashx?ord=3';

async function open(phone: Phone, records: '通话' | '短信'): Promise<void> {
  await phone.tap('19900003006');
  await phone.tap(`导入${records}记录`);
}

const button = (phone: Phone, name: RegExp) => phone.page.getByRole('button', { name });

flow("calls and messages of the phone come into a customer's record", async ({ phone }) => {
  await phone.start({ open: customer });
  await open(phone, '通话');
  await phone.sees('126秒');
  await phone.tap(button(phone, /全.+选/));
  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap(button(phone, /导.+入/));
  await phone.isTold('服务器繁忙，请稍后再试');
  await phone.tap(phone.page.getByText('48秒'));
  await phone.tap(button(phone, /导.+入/));
  await phone.isTold('导入成功');

  await open(phone, '通话');
  await phone.sees('48秒');
  await phone.page.getByText('126秒').waitFor({ state: 'hidden' });
  await phone.goBack();

  await open(phone, '短信');
  await phone.tap('合同已收到，周五前付款。');
  await phone.tap(button(phone, /导.+入/));
  await phone.isTold('导入成功');

  await phone.start({ open: record });
  await phone.card('合同已收到').getByText('收到短信').waitFor();
  await phone.card('通话126秒').getByText('来电').waitFor();
  await phone.card('未接通').waitFor();
});
